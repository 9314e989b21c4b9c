// The client's window, where and how the player had it last, and the frame rate that suits it.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> MainWindowOpen();
