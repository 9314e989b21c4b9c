// Starts the model module, after the graphics device.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> ModelsStart();
