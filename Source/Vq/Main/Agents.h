// The agents as a module of the client: their frame, and the game connection for their reports.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> AgentsStart();
