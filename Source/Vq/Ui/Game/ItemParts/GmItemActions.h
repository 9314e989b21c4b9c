// What panels do with items: put one on somebody, and move one into a bag, off a body too. All ways to do so
// sound alike and ask the server for the same. Ids come from drags and broadcasts, so an item, a bag or a
// hero may have gone: then nothing happens. On the interactive thread.
//
//     GmItemMoveToBag(drop.item, ItemCliGetQuantity(drop.item), m_bagSlot, place);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemDefs.h"

void GmItemUseOnAgent(ItemId item, AgentId agent);
// The bag slot and the slot may be ITEM_BAG_SLOT_ANY and ITEM_SLOT_ANY. What is worn moves as a whole, and a
// bag in use only while it is empty.
void GmItemMoveToBag(ItemId item, uint32_t quantity, uint32_t bagSlot, uint32_t slot);
void GmItemUnequipToBag(AgentId agent, EItemEquipSlot equipSlot, uint32_t bagSlot, uint32_t slot);
