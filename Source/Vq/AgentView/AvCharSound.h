// On the interactive thread.
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Agent/World/AgentTypes.h"

// Where that character stands; nothing for one who isn't shown. The type is one of ESndFlags.
void AvCharPlaySound(AgentId agent, FileId file, uint32_t soundType);
