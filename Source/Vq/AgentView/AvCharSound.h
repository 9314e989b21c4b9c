// Sounds at a character's position. On the interactive thread.
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Agent/World/AgentTypes.h"

// Does nothing if the character isn't shown, or is still speaking. The type is one of ESndFlags.
void AvCharPlaySound(AgentId agent, FileId file, uint32_t soundType);
