// Starts the frame engine in the main window, with the game's fonts and as the player wants it. From then on
// it draws and ends every frame.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> FramesStart();
