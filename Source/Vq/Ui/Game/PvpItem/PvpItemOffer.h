// The equipment that can be made for matches, by the pages of the window, in the order of its lists.
//
//     for (const uint32_t row : PvpItemListPieces(PVP_ITEM_PAGE_HEAD, agent)) Add(ConstItemPvpGetItem(row));
#pragma once

#include "Base/Rtl/Array.h"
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
// PVP_ITEM_PAGES for a type that isn't made for matches.
EPvpItemPage PvpItemFindPage(uint32_t itemType);

// Rows of ConstItemPvpGetItem. Those whose requirement the agent doesn't meet come last.
TArray<uint32_t> PvpItemListPieces(EPvpItemPage page, AgentId agent);
bool PvpItemMeetsRequirement(uint32_t row, AgentId agent);

// Rows of ConstItemPvpGetUnlock for one of ITEM_UPGRADE_FLAGS, locked ones last. ITEM_TYPE_NONE stands for
// all types.
TArray<uint32_t> PvpItemListUpgrades(uint32_t upgradeFlag, EItemType type, ECharProfession profession);
bool PvpItemIsLocked(uint32_t unlock);

// Whether a worn item can't be changed. False for 0.
bool PvpItemIsFixed(ItemId worn);
