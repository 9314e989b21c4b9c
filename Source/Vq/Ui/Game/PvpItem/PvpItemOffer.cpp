#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"

#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"

EItemEquipSlot PvpItemGetSlot(EPvpItemPage page) {
    constexpr EItemEquipSlot SLOTS[PVP_ITEM_PAGES] = {
        ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND, ITEM_EQUIP_HELM,
        ITEM_EQUIP_CHEST,        ITEM_EQUIP_GLOVES,       ITEM_EQUIP_LEGS,           ITEM_EQUIP_BOOTS};
    return SLOTS[page];
}

EPvpItemPage PvpItemFindPage(uint32_t itemType) {
    switch (itemType) {
        case ITEM_TYPE_BOW:
        case ITEM_TYPE_GLAIVE:
        case ITEM_TYPE_STAFF:
        case ITEM_TYPE_KNIVES:
        case ITEM_TYPE_FLAIL: return PVP_ITEM_PAGE_TWO_HANDED;
        case ITEM_TYPE_HAMMER:
        case ITEM_TYPE_ROD:
        case ITEM_TYPE_SWORD:
        case ITEM_TYPE_THROWN:
        case ITEM_TYPE_JAVELIN: return PVP_ITEM_PAGE_ONE_HANDED;
        case ITEM_TYPE_FOCUS:
        case ITEM_TYPE_SHIELD:
        case ITEM_TYPE_ANY_OFFHAND: return PVP_ITEM_PAGE_OFF_HAND;
        case ITEM_TYPE_HELM: return PVP_ITEM_PAGE_HEAD;
        case ITEM_TYPE_CHEST: return PVP_ITEM_PAGE_CHEST;
        case ITEM_TYPE_GLOVES: return PVP_ITEM_PAGE_HANDS;
        case ITEM_TYPE_LEGS: return PVP_ITEM_PAGE_LEGS;
        case ITEM_TYPE_BOOTS: return PVP_ITEM_PAGE_FEET;
        default: return PVP_ITEM_PAGES;
    }
}

static bool IsFor(ECharProfession wanted, ECharProfession profession) {
    return wanted == CHAR_PROFESSION_ANY || wanted == profession;
}

TArray<uint32_t> PvpItemListPieces(EPvpItemPage page, AgentId agent) {
    const ECharProfession profession = CharCliAgentGetPrimaryProfession(agent);
    TArray<uint32_t> rows;
    for (uint32_t row = 1; row < ITEM_PVP_ITEM_COUNT; ++row) {
        const ItemPvpItem& piece = ConstItemPvpGetItem(row);
        if (piece.name != TEXT_ID_NONE && PvpItemFindPage(piece.type) == page &&
            IsFor(piece.profession, profession))
            rows.Add(row);
    }
    std::ranges::stable_partition(rows, [&](uint32_t row) { return PvpItemMeetsRequirement(row, agent); });
    return rows;
}

bool PvpItemMeetsRequirement(uint32_t row, AgentId agent) {
    const ItemRequirement required = ItemCliPvpItemGetInfo(row);
    return required.attribute == ATTRIB_NONE ||
           CharCliAttribGet(agent, ECharAttrib(required.attribute)).value >=
               static_cast<int32_t>(required.rank);
}

TArray<uint32_t> PvpItemListUpgrades(uint32_t upgradeFlag, EItemType type, ECharProfession profession) {
    TArray<uint32_t> rows;
    for (uint32_t row = 1; row < ITEM_PVP_UNLOCK_COUNT; ++row) {
        const ItemPvpUnlock& unlock = ConstItemPvpGetUnlock(row);
        if (unlock.name != TEXT_ID_NONE && !unlock.isHidden && unlock.flags & upgradeFlag &&
            IsFor(unlock.profession, profession) &&
            (type == ITEM_TYPE_NONE || ItemTypeAcceptsUpgrade(unlock.targetType, type)))
            rows.Add(row);
    }
    std::ranges::stable_sort(rows, {}, [](uint32_t row) {
        return std::pair(PvpItemIsLocked(row), ConstItemPvpGetUnlock(row).sortKey);
    });
    return rows;
}

bool PvpItemIsLocked(uint32_t unlock) { return !AccountCliUnlockGetUpgradeBits().Test(unlock); }

bool PvpItemIsFixed(ItemId worn) {
    constexpr uint32_t fixed = ITEM_FLAG_PVP | ITEM_FLAG_UNIQUE;
    return worn && (ItemCliGetData(worn).flags & fixed) == fixed;
}
