// The network client as one of the client's modules. It also sends the account's preferences to the server.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> NetworkStart(const ModuleDesc& desc);
