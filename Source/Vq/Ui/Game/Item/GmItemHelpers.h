// Small questions that panels have about items.
#pragma once

#include "Base/Rtl/Assert.h"
#include "Engine/Agent/World/AgentTypes.h"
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

// That of the controlled character, or of a hero; otherwise 0.
uint32_t GmItemGetAgentInventory(AgentId agent);
