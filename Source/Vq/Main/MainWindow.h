// The client's window, where and how the player had it last, and the frame rate that suits it.
#pragma once

#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Main/Modules.h"

Result<ModuleState> MainWindowOpen();
// While the window is open.
const HGrDevice& MainWindowGetDevice();
