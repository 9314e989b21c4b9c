// What equipment for matches there is, by the window's pages, and in the order in which it is listed.
//
//     for (const uint32_t row : PvpItemListPieces(PVP_ITEM_PAGE_HEAD, agent)) Add(ConstItemPvpGetItem(row));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemPvp.h"

enum EPvpItemPage : uint8_t {
    PVP_ITEM_PAGE_TWO_HANDED,
    PVP_ITEM_PAGE_ONE_HANDED,
    PVP_ITEM_PAGE_OFF_HAND,
    PVP_ITEM_PAGE_HEAD,
    PVP_ITEM_PAGE_CHEST,
    PVP_ITEM_PAGE_HANDS,
    PVP_ITEM_PAGE_LEGS,
    PVP_ITEM_PAGE_FEET,
    PVP_ITEM_PAGES,
};
constexpr bool PvpItemIsArmorPage(EPvpItemPage page) { return page >= PVP_ITEM_PAGE_HEAD; }
EItemEquipSlot PvpItemGetSlot(EPvpItemPage page);
// PVP_ITEM_PAGES for what isn't made for matches.
EPvpItemPage PvpItemFindPage(uint32_t itemType);

// Rows of ConstItemPvpGetItem. Those come last whose requirement the agent doesn't meet.
TArray<uint32_t> PvpItemListPieces(EPvpItemPage page, AgentId agent);
bool PvpItemMeetsRequirement(uint32_t row, AgentId agent);

// Rows of ConstItemPvpGetUnlock for one of ITEM_UPGRADE_FLAGS. The locked ones come last. ITEM_TYPE_NONE
// takes them all.
TArray<uint32_t> PvpItemListUpgrades(uint32_t upgradeFlag, EItemType type, ECharProfession profession);
bool PvpItemIsLocked(uint32_t unlock);

// Whether what somebody wears stays as it was made. None isn't fixed.
bool PvpItemIsFixed(ItemId worn);
