// Which skills the deck builder offers to a character. On the interactive thread.
//
//     for (const uint32_t skill : GmDeckGetChoice(agent, GmSkGetSealedDeckSettings())) Add(GmSkGetShown(skill));
#pragma once

#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

// The skills as bars hold them, once for each copy. None for anybody but the player's character and heroes.
TArray<uint32_t> GmDeckGetChoice(AgentId agent, const UiSealedDeckSettings& sealed);
