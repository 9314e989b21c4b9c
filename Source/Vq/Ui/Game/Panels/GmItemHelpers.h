// Small questions that panels have about items. On the interactive thread.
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

// Who has which inventory: the controlled character, or a hero. Both take any id, and give 0 for others.
InventoryId GmItemGetAgentInventory(AgentId agent);
AgentId GmItemGetInventoryAgent(InventoryId inventory);

// Whether the player may dye it: what belongs to his own character.
bool GmDyeIsDyeable(ItemId item);
// Of an item that exists: whether there are materials in it, and of a bag: whether it can be thrown away.
// That is never the backpack, and only an empty one.
bool GmItemHasMaterials(ItemId item);
bool GmItemIsSpareBag(ItemId bag);

// What kind of upgrade an item of the type takes, or is; TEXT_ID_NONE for none.
TextId GmApiGetItemTypeText(uint32_t itemType, uint32_t itemFlags);
