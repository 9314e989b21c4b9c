// Small functions about items, for several panels. On the interactive thread.
//
//     const ItemId worn = ItemCliInventoryGetEquipped(GmItemGetAgentInventory(agent), slot).item;
#pragma once

#include "Base/Rtl/Assert.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstItemDefs.h"

// A bit for each EItemEquipSlot.
constexpr uint32_t EQUIP_MASK_ALL = (1 << ITEM_EQUIP_SLOTS) - 1;
constexpr uint32_t EQUIP_MASK_HANDS = 1 << ITEM_EQUIP_PRIMARY_HAND | 1 << ITEM_EQUIP_SECONDARY_HAND;

constexpr bool GmItemIsHandMask(uint32_t equipMask) {
    ASSERT(equipMask == (equipMask & EQUIP_MASK_ALL));
    return equipMask & EQUIP_MASK_HANDS;
}
constexpr bool GmItemIsArmorMask(uint32_t equipMask) {
    ASSERT(equipMask == (equipMask & EQUIP_MASK_ALL));
    return equipMask & ~EQUIP_MASK_HANDS;
}

// Converts between an agent and his inventory, for the controlled character and his heroes. Takes any id, and
// returns 0 for others.
InventoryId GmItemGetAgentInventory(AgentId agent);
AgentId GmItemGetInventoryAgent(InventoryId inventory);

// Whether the player may dye the item. It must be his own character's.
bool GmDyeIsDyeable(ItemId item);
// The item must exist. GmItemHasMaterials says whether materials can be salvaged from it, GmItemIsSpareBag
// whether a bag can be thrown away: it must be empty, and not the backpack.
bool GmItemHasMaterials(ItemId item);
bool GmItemIsSpareBag(ItemId bag);
// Whether the player wears the item, or has it in a weapon set.
bool GmItemIsInUse(ItemId item);
// Whether he should be asked before he parts with it: it is in use, precious, or made out to him.
bool GmItemIsDear(ItemId item);

// The name for the upgrades that items of the type take, or for the kind of upgrade that they are.
// TEXT_ID_NONE for none.
TextId GmApiGetItemTypeText(uint32_t itemType, uint32_t itemFlags);
