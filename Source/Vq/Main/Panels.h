// The table of the game view's panels.
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

GmPanels ModulesGetPanels();
