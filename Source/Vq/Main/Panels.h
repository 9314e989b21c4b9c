// The game view's panels, as this client has them.
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

GmPanels ModulesGetPanels();
