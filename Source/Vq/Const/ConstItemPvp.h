// The equipment that every player can create for PvP, and the upgrades that an account unlocks for it. Both
// tables are composed from a few types of arms and upgrades. Unused rows have no file and no name.
//
//     const ItemPvpItem& row = ConstItemPvpGetItem(index);
//     if (row.fileId) Offer(ItemCliPvpItemGetName(index, style));
#pragma once

#include "Vq/Const/ConstAttrib.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Const/ConstOutfit.h"

// A row's codes, stored in place.
class CItemCodeList {
public:
    constexpr CItemCodeList(std::initializer_list<ItemCode> codes = {}) {
        for (const ItemCode code : codes) Add(code);
    }
    constexpr void Add(ItemCode code) { m_codes.at(m_count++) = code; }

    // Lower-case names, as needed for conversion to ItemCodes and for range loops.
    constexpr const ItemCode* data() const { return m_codes.data(); }
    constexpr size_t size() const { return m_count; }
    constexpr const ItemCode* begin() const { return data(); }
    constexpr const ItemCode* end() const { return data() + m_count; }

private:
    std::array<ItemCode, 6> m_codes = {};
    uint32_t m_count = 0;
};

// Weapons and offhand items, with their best values.
struct ItemArms {
    EItemType type;
    EItemModel model;
    uint32_t flags;
    ECharAttrib attribute;  // the usual requirement
    uint8_t damageType;
    uint8_t low, high;  // damage; for a shield or lantern, `high` is its armour or energy
};
constexpr uint32_t ITEM_ARMS = 11;
std::span<const ItemArms, ITEM_ARMS> ConstItemGetArms();
// The codes of such an item with `percent` of its best values. ATTRIB_NONE leaves out the requirement.
CItemCodeList ConstItemGetArmsCodes(const ItemArms& arms, uint32_t percent, ECharAttrib attribute,
                                    uint32_t rank);

constexpr EItemType ITEM_OUTFIT_TYPES[OUTFIT_PIECES] = {ITEM_TYPE_BOOTS, ITEM_TYPE_LEGS, ITEM_TYPE_GLOVES,
                                                        ITEM_TYPE_CHEST, ITEM_TYPE_HELM};
uint32_t ConstItemGetBestArmor(uint32_t profession);
TextId ConstItemGetOutfitName(uint32_t profession, EOutfitGrade grade, EOutfitPiece piece);

struct ItemPvpItem {
    FileId fileId = 0;  // or a composite id
    TextId name = TEXT_ID_NONE;
    EItemType type = ITEM_TYPE_NONE;
    uint8_t material = 0;
    ECharProfession profession = CHAR_PROFESSION_ANY;
    uint8_t chapter = 0;
    uint32_t flags = 0;
    CItemCodeList codes = {};
};
const ItemPvpItem& ConstItemPvpGetItem(uint32_t index);

struct ItemPvpUnlock {
    FileId fileId = 0;
    TextId name = TEXT_ID_NONE;
    bool isHidden = true;
    uint32_t flags = 0;  // the item's, with one of ITEM_UPGRADE_FLAGS
    ECharProfession profession = CHAR_PROFESSION_ANY;
    EItemType targetType = ITEM_TYPE_NONE;
    uint32_t sortKey = 0;
    uint32_t cost = 0;  // in reward points
    // The effect on an item. The last code says which items the upgrade fits.
    CItemCodeList codes = {};
};
const ItemPvpUnlock& ConstItemPvpGetUnlock(uint32_t unlockIndex);

// For each type of arms a plain name, a better one, and one for PvP.
constexpr uint32_t ITEM_ARMS_GRADES = 3;
constexpr ConstTextRun CONST_TEXTS_ITEM_ARMS = {17'200, ITEM_ARMS* ITEM_ARMS_GRADES};
constexpr ConstTextRun CONST_TEXTS_ITEM_OUTFIT =
    CONST_TEXTS_ITEM_ARMS.Then((CHAR_PROFESSIONS - 1) * OUTFIT_GRADES * OUTFIT_PIECES);
// A prefix and a suffix for each type of arms, followed by a lining, a seal and a motto's plaque.
constexpr ConstTextRun CONST_TEXTS_ITEM_UPGRADE = CONST_TEXTS_ITEM_OUTFIT.Then(2 * ITEM_ARMS + 3);
