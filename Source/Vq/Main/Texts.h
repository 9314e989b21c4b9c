// Lets the text module work in every frame, in the player's language.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> TextsStart();
