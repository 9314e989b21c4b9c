#include "Vq/Item/ItemType.h"

#include <algorithm>

#include "Engine/Text/Text.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Assets.h"

namespace {

enum EAccepts : uint32_t {
    // Groups that the type belongs to.
    HELD = 0x1,
    ARMOR = 0x2,
    CASTER = 0x4,
    MARTIAL = 0x8,
    OFFHAND = 0x10,
    WEAPON = 0x20,
    // Places for upgrades.
    INSCRIPTION = 0x40,
    PREFIX = 0x80,
    SUFFIX = 0x100,
    SUFFIX_IF_FITTED = 0x200,
};
constexpr uint32_t AS_ARMOR = ARMOR | PREFIX | SUFFIX;
constexpr uint32_t AS_WEAPON = HELD | WEAPON | INSCRIPTION | SUFFIX;
constexpr uint32_t AS_MARTIAL = AS_WEAPON | MARTIAL | PREFIX;
constexpr uint32_t AS_OFFHAND = HELD | OFFHAND | INSCRIPTION | SUFFIX | SUFFIX_IF_FITTED;

struct TypeRow {
    EItemEquipSlot slot = ITEM_EQUIP_NONE;
    TextId text = TEXT_ID_NONE;
    uint32_t accepts = 0;
};

constexpr auto s_types = [] {
    constexpr EItemEquipSlot HAND = ITEM_EQUIP_PRIMARY_HAND, NONE = ITEM_EQUIP_NONE;
    // Without the braces, g++ 12 leaves zeros in rows that aren't set.
    std::array<TypeRow, ITEM_TYPES> rows{};
    rows[ITEM_TYPE_ANY_ARMOR] = {ITEM_EQUIP_CHEST, TEXT_ITEM_TYPE_ANY_ARMOR};
    rows[ITEM_TYPE_CLAWS] = rows[ITEM_TYPE_BUNDLE] = {HAND};
    rows[ITEM_TYPE_HIDE] = {ITEM_EQUIP_CHEST};

    rows[ITEM_TYPE_HAMMER] = {HAND, TEXT_ITEM_TYPE_HAMMER, AS_MARTIAL};
    rows[ITEM_TYPE_BOW] = {HAND, TEXT_ITEM_TYPE_BOW, AS_MARTIAL};
    rows[ITEM_TYPE_GLAIVE] = {HAND, TEXT_ITEM_TYPE_GLAIVE, AS_MARTIAL};
    rows[ITEM_TYPE_SWORD] = {HAND, TEXT_ITEM_TYPE_SWORD, AS_MARTIAL};
    rows[ITEM_TYPE_KNIVES] = {HAND, TEXT_ITEM_TYPE_KNIVES, AS_MARTIAL};
    rows[ITEM_TYPE_FLAIL] = {HAND, TEXT_ITEM_TYPE_FLAIL, AS_MARTIAL};
    rows[ITEM_TYPE_JAVELIN] = {HAND, TEXT_ITEM_TYPE_JAVELIN, AS_MARTIAL};
    rows[ITEM_TYPE_ROD] = {HAND, TEXT_ITEM_TYPE_ROD, AS_WEAPON | CASTER | SUFFIX_IF_FITTED};
    rows[ITEM_TYPE_STAFF] = {HAND, TEXT_ITEM_TYPE_STAFF, AS_WEAPON | CASTER | PREFIX};
    rows[ITEM_TYPE_THROWN] = {HAND, TEXT_ITEM_TYPE_THROWN};
    rows[ITEM_TYPE_SLING] = {HAND, TEXT_ITEM_TYPE_SLING};
    rows[ITEM_TYPE_FOCUS] = {ITEM_EQUIP_SECONDARY_HAND, TEXT_ITEM_TYPE_FOCUS, AS_OFFHAND};
    rows[ITEM_TYPE_SHIELD] = {ITEM_EQUIP_SECONDARY_HAND, TEXT_ITEM_TYPE_SHIELD, AS_OFFHAND};

    rows[ITEM_TYPE_CHEST] = {ITEM_EQUIP_CHEST, TEXT_ITEM_TYPE_CHEST, AS_ARMOR};
    rows[ITEM_TYPE_LEGS] = {ITEM_EQUIP_LEGS, TEXT_ITEM_TYPE_LEGS, AS_ARMOR};
    rows[ITEM_TYPE_HELM] = {ITEM_EQUIP_HELM, TEXT_ITEM_TYPE_HELM, AS_ARMOR};
    rows[ITEM_TYPE_BOOTS] = {ITEM_EQUIP_BOOTS, TEXT_ITEM_TYPE_BOOTS, AS_ARMOR};
    rows[ITEM_TYPE_GLOVES] = {ITEM_EQUIP_GLOVES, TEXT_ITEM_TYPE_GLOVES, AS_ARMOR};
    rows[ITEM_TYPE_COSTUME] = {ITEM_EQUIP_COSTUME, TEXT_ITEM_TYPE_COSTUME, ARMOR};
    rows[ITEM_TYPE_COSTUME_HAT] = {ITEM_EQUIP_COSTUME_HAT, TEXT_ITEM_TYPE_COSTUME_HAT, ARMOR};

    rows[ITEM_TYPE_COMPONENT] = {NONE, TEXT_ITEM_TYPE_COMPONENT};
    rows[ITEM_TYPE_USABLE] = {NONE, TEXT_ITEM_TYPE_USABLE};
    rows[ITEM_TYPE_DYE] = {NONE, TEXT_ITEM_TYPE_DYE};
    rows[ITEM_TYPE_MATERIAL] = {NONE, TEXT_ITEM_TYPE_MATERIAL};
    rows[ITEM_TYPE_PARCEL] = {NONE, TEXT_ITEM_TYPE_PARCEL};
    rows[ITEM_TYPE_KEY] = {NONE, TEXT_ITEM_TYPE_KEY};
    rows[ITEM_TYPE_GOLD] = {NONE, TEXT_ITEM_TYPE_GOLD};
    rows[ITEM_TYPE_QUEST] = {NONE, TEXT_ITEM_TYPE_QUEST};
    rows[ITEM_TYPE_KIT] = {NONE, TEXT_ITEM_TYPE_KIT};
    rows[ITEM_TYPE_TROPHY] = {NONE, TEXT_ITEM_TYPE_TROPHY};
    rows[ITEM_TYPE_SCROLL] = {NONE, TEXT_ITEM_TYPE_SCROLL};
    rows[ITEM_TYPE_FIGURINE] = {NONE, TEXT_ITEM_TYPE_FIGURINE};
    rows[ITEM_TYPE_BOOK] = {NONE, TEXT_ITEM_TYPE_BOOK};
    rows[ITEM_TYPE_ANY_WEAPON] = {NONE, TEXT_ITEM_TYPE_ANY_WEAPON};
    rows[ITEM_TYPE_ANY_MARTIAL] = {NONE, TEXT_ITEM_TYPE_ANY_MARTIAL};
    rows[ITEM_TYPE_ANY_OFFHAND] = {NONE, TEXT_ITEM_TYPE_ANY_OFFHAND};
    rows[ITEM_TYPE_ANY_HELD] = {NONE, TEXT_ITEM_TYPE_ANY_HELD};
    rows[ITEM_TYPE_ANY_CASTER] = {NONE, TEXT_ITEM_TYPE_ANY_CASTER};
    return rows;
}();

bool Accepts(uint32_t type, EAccepts what) { return type < ITEM_TYPES && s_types[type].accepts & what; }

}  // namespace

EItemEquipSlot ItemTypeGetEquipSlot(uint32_t type) {
    return type < ITEM_TYPES ? s_types[type].slot : ITEM_EQUIP_NONE;
}

uint32_t ItemTypeGetSlotBit(uint32_t type) {
    const EItemEquipSlot slot = ItemTypeGetEquipSlot(type);
    return slot == ITEM_EQUIP_NONE ? 0 : 1u << slot;
}

TextId ItemTypeGetText(uint32_t type) {
    ASSERT(type < ITEM_TYPES);
    return s_types[type].text;
}

bool ItemTypeAcceptsUpgrade(uint32_t target, uint32_t type) {
    if (target == type) return true;
    switch (target) {
        case ITEM_TYPE_ANY_ARMOR: return Accepts(type, ARMOR);
        case ITEM_TYPE_ANY_WEAPON: return Accepts(type, WEAPON);
        case ITEM_TYPE_ANY_MARTIAL: return Accepts(type, MARTIAL);
        case ITEM_TYPE_ANY_OFFHAND: return Accepts(type, OFFHAND);
        case ITEM_TYPE_ANY_HELD: return Accepts(type, HELD);
        case ITEM_TYPE_ANY_CASTER: return Accepts(type, CASTER);
        default: return false;
    }
}

bool ItemTypeAcceptsComponent(uint32_t componentFlags, uint32_t type, uint32_t itemFlags, bool isStrict) {
    constexpr uint32_t LOOTED_ARMOR = ITEM_FLAG_ARMOR | ITEM_FLAG_LOOT_DEF;
    const bool mustBeFitted = isStrict && !(itemFlags & ITEM_FLAG_FITTED);
    switch (componentFlags & ITEM_FLAGS_UPGRADED) {
        case ITEM_FLAG_INSCRIPTION: return itemFlags & ITEM_FLAG_INSCRIBABLE && Accepts(type, INSCRIPTION);
        case ITEM_FLAG_PREFIX:
            if (mustBeFitted && (itemFlags & LOOTED_ARMOR) == LOOTED_ARMOR) return false;
            return !(itemFlags & ITEM_FLAG_NO_PREFIX) && Accepts(type, PREFIX);
        case ITEM_FLAG_SUFFIX:
            if (mustBeFitted && Accepts(type, SUFFIX_IF_FITTED)) return false;
            return !(itemFlags & ITEM_FLAG_NO_SUFFIX) && Accepts(type, SUFFIX);
        default: return false;
    }
}

bool ItemComponentFits(const ItemData& component, ItemCodes componentCodes, const ItemData& item) {
    return component.type == ITEM_TYPE_COMPONENT &&
           ItemTypeAcceptsComponent(component.flags, item.type, item.flags, true) &&
           std::ranges::any_of(componentCodes, [&](ItemCode code) {
               return code.GetMod() == ITEM_MOD_UPGRADE_TARGET &&
                      ItemTypeAcceptsUpgrade(code.GetA(), item.type);
           });
}

CodedView ItemFormatGold(uint64_t amount, bool isLong) {
    const uint64_t platinum = amount / GOLD_PER_PLATINUM, gold = amount % GOLD_PER_PLATINUM;
    if (!platinum) return TextEncodeId(TEXT_GOLD, gold);
    if (!gold) return TextEncodeId(TEXT_PLATINUM, platinum);
    return TextEncodeId(isLong ? TEXT_PLATINUM_AND_GOLD : TEXT_PLATINUM_AND_GOLD_SHORT, platinum, gold);
}
