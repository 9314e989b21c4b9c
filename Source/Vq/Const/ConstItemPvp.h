// The equipment that anybody may have made for matches, and the upgrades that an account unlocks for it. Both
// are composed from a few kinds of arms and of upgrades. Rows that aren't used have no file and no name.
//
//     const ItemPvpItem& row = ConstItemPvpGetItem(index);
//     if (row.fileId) Offer(ItemCliPvpItemGetName(index, style));
#pragma once

#include "Vq/Const/ConstAttrib.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Const/ConstOutfit.h"

// The few codes of a row.
class CItemCodeList {
public:
    constexpr CItemCodeList(std::initializer_list<ItemCode> codes = {}) {
        for (const ItemCode code : codes) Add(code);
    }
    constexpr void Add(ItemCode code) { m_codes.at(m_count++) = code; }

    // The lower-case names make ItemCodes and loops work.
    constexpr const ItemCode* data() const { return m_codes.data(); }
    constexpr size_t size() const { return m_count; }
    constexpr const ItemCode* begin() const { return data(); }
    constexpr const ItemCode* end() const { return data() + m_count; }

private:
    std::array<ItemCode, 6> m_codes = {};
    uint32_t m_count = 0;
};

// What is held in a hand, at its best.
struct ItemArms {
    EItemType type;
    EItemModel model;
    uint32_t flags;
    ECharAttrib attribute;  // that it usually requires
    uint8_t damageType;
    uint8_t low, high;  // damage; of a shield or lantern, `high` is its armour or energy
};
constexpr uint32_t ITEM_ARMS = 11;
std::span<const ItemArms, ITEM_ARMS> ConstItemGetArms();
// What such an item does at `percent` of its best. With ATTRIB_NONE it requires nothing.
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
    // What it does to an item, and last what it fits.
    CItemCodeList codes = {};
};
const ItemPvpUnlock& ConstItemPvpGetUnlock(uint32_t unlockIndex);

// By kind of arms: plain, better and for matches.
constexpr uint32_t ITEM_ARMS_GRADES = 3;
constexpr ConstTextRun CONST_TEXTS_ITEM_ARMS = {17'200, ITEM_ARMS* ITEM_ARMS_GRADES};
constexpr ConstTextRun CONST_TEXTS_ITEM_OUTFIT =
    CONST_TEXTS_ITEM_ARMS.Then((CHAR_PROFESSIONS - 1) * OUTFIT_GRADES * OUTFIT_PIECES);
// A prefix and a suffix for each kind of arms; then a lining, a seal and a motto's plaque.
constexpr ConstTextRun CONST_TEXTS_ITEM_UPGRADE = CONST_TEXTS_ITEM_OUTFIT.Then(2 * ITEM_ARMS + 3);
