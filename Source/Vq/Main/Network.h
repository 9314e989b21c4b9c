// The network client as one of the client's modules. It keeps the server told of the text language, and takes
// the account's preferences there.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> NetworkStart();
