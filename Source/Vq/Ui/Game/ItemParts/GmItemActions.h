// What panels do with items: equip them, move them into bags and take them off. All panels do so with the
// same sounds and requests. Ids come from drags and broadcasts: if the item, bag or hero has gone, nothing
// happens. On the interactive thread.
//
//     GmItemMoveToBag(drop.item, ItemCliGetQuantity(drop.item), m_bagSlot, place);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemDefs.h"

void GmItemUseOnAgent(ItemId item, AgentId agent);
// The bag slot and the slot may be ITEM_BAG_SLOT_ANY and ITEM_SLOT_ANY. Worn items move as whole stacks, and
// a bag in use only while it is empty.
void GmItemMoveToBag(ItemId item, uint32_t quantity, uint32_t bagSlot, uint32_t slot);
void GmItemUnequipToBag(AgentId agent, EItemEquipSlot equipSlot, uint32_t bagSlot, uint32_t slot);
