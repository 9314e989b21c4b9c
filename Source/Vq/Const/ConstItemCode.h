// An item's code words. Each is a modifier with two arguments or one value, and describes what the item does.
// The tooltip's lines are made from them. Modifiers up to a word that ends a group share a line.
//
//     const ItemCode codes[] = {ItemCode(ITEM_MOD_DAMAGE_RANGE, 22, 15).EndingGroup()};
//     const uint32_t book = ItemCodeFindValue(codes, ITEM_MOD_BOOK, ITEM_BOOKS);
#pragma once

#include <cstdint>
#include <span>

// In the comments, a and b are the arguments and v is the value; ±a and ±v are signed.
enum EItemMod : uint16_t {
    // Conditions for the other modifiers of the group.
    ITEM_MOD_IF_ATTRIB = 1,  // attribute a has rank b
    ITEM_MOD_IF_ATTACKING = 3,
    ITEM_MOD_IF_CASTING,
    ITEM_MOD_IF_DAMAGE_TYPE,  // a
    ITEM_MOD_IF_LEVEL,        // a
    ITEM_MOD_NAME_MARKER,     // see ItemCode::Marker
    ITEM_MOD_IF_KIND,         // a
    ITEM_MOD_IF_ELEMENTAL,
    ITEM_MOD_IF_COMPANION,
    ITEM_MOD_IF_SKILL_TYPE_ACTIVE,  // a
    ITEM_MOD_IF_STANDING,
    ITEM_MOD_IF_SUFFERING,
    ITEM_MOD_IF_ATTRIB_AT_LEAST,  // a, b
    ITEM_MOD_IF_BOONS,            // a
    ITEM_MOD_IF_RECHARGING,       // a
    ITEM_MOD_IF_GUARDING,
    ITEM_MOD_IF_CARRYING,
    ITEM_MOD_IF_UNBURDENED,
    ITEM_MOD_IF_SKILL_TYPE_ABSENT,  // a

    // Reductions, by b unless stated otherwise.
    ITEM_MOD_ARMOR_DOWN_ELEMENTAL = 513,
    ITEM_MOD_ARMOR_DOWN_PHYSICAL,
    ITEM_MOD_ATTACK_TIME,   // a per cent of the normal time
    ITEM_MOD_CASTING_TIME,  // a per cent of the normal time
    ITEM_MOD_SPEED_DOWN,
    ITEM_MOD_DAMAGE_DOWN,
    ITEM_MOD_ABSORB_BY_CHANCE,  // a per cent
    ITEM_MOD_ABSORB_WITH_BOON,
    ITEM_MOD_ABSORB_WITH_BURDEN,
    ITEM_MOD_ABSORB_GUARDING,
    ITEM_MOD_ENERGY_DOWN,
    ITEM_MOD_ENERGY_REGEN_DOWN,
    ITEM_MOD_HEALTH_DOWN,
    ITEM_MOD_HEALTH_REGEN_DOWN,

    ITEM_MOD_ARMOR_SIGNED,  // ±a
    // Armour bonuses of b.
    ITEM_MOD_ARMOR_UP,
    ITEM_MOD_ARMOR_VS_DAMAGE_TYPE,  // a
    ITEM_MOD_ARMOR_ATTACKING,
    ITEM_MOD_ARMOR_STRIKING,
    ITEM_MOD_ARMOR_VS_KIND,  // a
    ITEM_MOD_ARMOR_CASTING,
    ITEM_MOD_ARMOR_CHANNELLING,
    ITEM_MOD_ARMOR_VS_ELEMENTAL,
    ITEM_MOD_ARMOR_VS_PHYSICAL,
    ITEM_MOD_ARMOR_WITH_BOON,
    ITEM_MOD_ARMOR_HEALTH_ABOVE,  // a per cent
    ITEM_MOD_ARMOR_HEALTH_BELOW,
    ITEM_MOD_ARMOR_WITH_BURDEN,

    ITEM_MOD_ATTACK_TIME_UP,        // a per cent
    ITEM_MOD_ATTRIB_BEST,           // attribute a by b; only the best modifier counts
    ITEM_MOD_ATTRIB_STACKING,       // attribute a by b; all modifiers count
    ITEM_MOD_QUICK_CAST,            // in a per cent of all cases
    ITEM_MOD_QUICK_CAST_OF_ATTRIB,  // b
    ITEM_MOD_BLOW_SIGNED,           // ±a
    ITEM_MOD_DAMAGE_UP,             // b per cent, also in the ITEM_MOD_DAMAGE_… below
    ITEM_MOD_BLOW_PERCENT_SIGNED,   // ±a
    ITEM_MOD_DAMAGE_VS_BURDENED,
    ITEM_MOD_DAMAGE_WITH_BOON,
    ITEM_MOD_DAMAGE_HEALTH_ABOVE,  // a per cent
    ITEM_MOD_DAMAGE_HEALTH_BELOW,
    ITEM_MOD_DAMAGE_WITH_BURDEN,
    ITEM_MOD_DAMAGE_GUARDING,
    ITEM_MOD_LONGER_BOONS,  // b per cent

    ITEM_MOD_BASE_ENERGY,          // ±a
    ITEM_MOD_ENERGY_UP,            // b
    ITEM_MOD_ENERGY_REGEN_SIGNED,  // ±a
    ITEM_MOD_ENERGY_WITH_BOON,     // b
    ITEM_MOD_ENERGY_HEALTH_ABOVE,  // a per cent, b
    ITEM_MOD_ENERGY_HEALTH_BELOW,
    ITEM_MOD_ENERGY_WITH_BURDEN,   // b
    ITEM_MOD_HEALTH_SIGNED,        // ±a
    ITEM_MOD_HEALTH_UP,            // a
    ITEM_MOD_HEALTH_REGEN_SIGNED,  // ±a
    ITEM_MOD_HEALTH_WITH_BOON,     // a
    ITEM_MOD_HEALTH_WITH_BURDEN,
    ITEM_MOD_HEALTH_GUARDING,

    ITEM_MOD_QUICK_RECHARGE_OF_ATTRIB,  // b, in a per cent of cases
    ITEM_MOD_QUICK_RECHARGE,            // b is 1 for the item's own skills
    ITEM_MOD_DOUBLE_ADRENALINE,         // in b per cent of cases
    ITEM_MOD_BASE_ARMOR,                // a
    ITEM_MOD_ARMOR_BY_LEVEL,            // from b to a at level 20
    ITEM_MOD_PIERCING,                  // b per cent
    ITEM_MOD_PIERCING_BY_CHANCE,        // in a per cent of cases
    ITEM_MOD_ATTRIB_BY_CHANCE = 577,    // a, in b per cent of cases
    ITEM_MOD_ATTRIB_FOR_SKILL,          // v; the next modifier has the amount
    ITEM_MOD_ATTRIB_FOR_SKILL_AMOUNT,   // a by b
    ITEM_MOD_BAG_SLOTS,                 // a
    ITEM_MOD_CHARGES,                   // v
    ITEM_MOD_LONGER_CONDITION,          // the condition that skill v shows
    ITEM_MOD_SHORTER_CONDITION,
    ITEM_MOD_DAMAGE_RANGE,       // from b to a
    ITEM_MOD_CUSTOMIZED,         // a per cent of the damage
    ITEM_MOD_DAMAGE_TYPE = 587,  // a
    ITEM_MOD_DYE_COLOR = 589,    // a
    ITEM_MOD_DYE_MIX,            // v has a colour in each nibble
    ITEM_MOD_ELEMENT = 592,      // a
    ITEM_MOD_ENERGY_ON_HIT,      // b
    ITEM_MOD_POINTS,             // a
    ITEM_MOD_NAME_MARKER_OF_UPGRADE,
    ITEM_MOD_LIFE_DRAIN,                   // b per cent
    ITEM_MOD_CARRIED_IN_BOTH_HANDS = 598,  // v
    ITEM_MOD_SKILL = 600,                  // v
    ITEM_MOD_SKILL_RANK,                   // v + 1, for the ITEM_MOD_SKILL before it
    ITEM_MOD_DOUBLE_STRIKE,                // in b per cent of cases
    ITEM_MOD_UPGRADE_TARGET,               // item type a
    ITEM_MOD_TOOL = 606,                   // a
    ITEM_MOD_EASY_SALVAGE,
    ITEM_MOD_PRIZED,
    ITEM_MOD_BOW_KIND,  // a
    ITEM_MOD_TWICE_FIRED,
    ITEM_MOD_NOTE,                 // a
    ITEM_MOD_ENERGY_SIGNED = 613,  // ±a
    ITEM_MOD_UNLOCK_COST,          // v
    ITEM_MOD_TOOL_USES,            // a, with text b of the tools'
    ITEM_MOD_TAKEN_SIGNED = 619,   // ±a

    // Modifiers of armour pieces.
    ITEM_MOD_ENERGY_BY_PIECE,  // b
    ITEM_MOD_HEALTH_BY_PIECE,  // a
    ITEM_MOD_ARMOR_PER_BOON,   // a, also for the next six
    ITEM_MOD_ARMOR_PER_RECHARGING,
    ITEM_MOD_ARMOR_PER_WEAVER_ATTRIB,  // that has rank b
    ITEM_MOD_ARMOR_PER_SKILL_OF_TYPE,  // b
    ITEM_MOD_ARMOR_PER_COMPANION,
    ITEM_MOD_ARMOR_PER_WOUND,
    ITEM_MOD_ARMOR_AFTER_MOVING,
    ITEM_MOD_ABSORB_BY_PIECE,  // a, of damage type b

    ITEM_MOD_PVP_ITEM,            // v
    ITEM_MOD_SHORTER_CONDITIONS,  // a and b
    ITEM_MOD_DESCRIPTION,         // v
    ITEM_MOD_REQUIREMENT,         // attribute a at rank b
    // Modifiers that need ITEM_MOD_REQUIREMENT.
    ITEM_MOD_REQUIRED_DAMAGE_RANGE,  // from b to a
    ITEM_MOD_REQUIRED_ARMOR,         // a
    ITEM_MOD_REQUIRED_ENERGY,        // ±a
    ITEM_MOD_REQUIRED_HEALTH,        // ±a
    ITEM_MOD_SKILL_WITH_RANK,        // v has the skill in its lower 16 bits, and above them the rank less 1
    ITEM_MOD_ABSORB,                 // a
    ITEM_MOD_REQUIRED_QUICK_CAST,    // in a per cent of cases
    ITEM_MOD_REQUIRED_ARMOR_SIGNED,  // ±a
    ITEM_MOD_REQUIRED_QUICK_RECHARGE,
    ITEM_MOD_REQUIRED_ATTRIB_BY_CHANCE,
    ITEM_MOD_ATTRIB_OF_UPGRADE,           // by b; a later ITEM_MOD_ATTRIB_BEST names the attribute
    ITEM_MOD_SHORTER_CONDITION_STACKING,  // a
    ITEM_MOD_ABSORB_BY_PIECE_STACKING,
    ITEM_MOD_BOOK,          // v
    ITEM_MOD_BOOK_PAGES,    // v: a bit for each
    ITEM_MOD_HEALTH_WIDE,   // ±v
    ITEM_MOD_ATTRIB_FLOOR,  // a counts as at least b
};
static_assert(ITEM_MOD_IF_SKILL_TYPE_ABSENT == 20 && ITEM_MOD_PIERCING_BY_CHANCE == 575 &&
              ITEM_MOD_ATTRIB_FLOOR == 650);

// The part of an item's name to which a marker adds.
enum EItemNamePart : uint32_t { ITEM_NAME_PREFIX = 0, ITEM_NAME_POSTFIX = 1, ITEM_NAME_MOTTO = 0x20000 };

struct ItemCode {
    enum EKind : uint32_t { KIND_PLAIN, KIND_CONDITION = 2, KIND_UNSHOWN };
    static constexpr uint32_t HIDDEN = 1 << 18, ENDS_GROUP = 1 << 19;

    uint32_t word = 0;

    constexpr ItemCode() = default;
    constexpr explicit ItemCode(uint32_t from) : word(from) {}
    constexpr ItemCode(EItemMod mod, int32_t a, uint32_t b = 0)
        : word(static_cast<uint32_t>(mod) << 20 | (static_cast<uint32_t>(a) & 0x3FF) << 8 | (b & 0xFF)) {}
    static constexpr ItemCode OfValue(EItemMod mod, uint32_t value) {
        return ItemCode(ItemCode(mod, 0).word | (value & 0x3FFFF));
    }
    // Adds an attribute's text to the item's name, or the text of the modifier behind the marker.
    static constexpr ItemCode Marker(EItemNamePart part, uint32_t text, EItemMod mod = ITEM_MOD_NAME_MARKER) {
        return OfValue(mod, text << 1 | part);
    }
    constexpr ItemCode EndingGroup() const { return ItemCode(word | ENDS_GROUP); }

    constexpr EKind GetKind() const { return static_cast<EKind>(word >> 30); }
    constexpr EItemMod GetMod() const { return static_cast<EItemMod>(word >> 20 & 0x3FF); }
    constexpr uint32_t GetA() const { return word >> 8 & 0x3FF; }
    constexpr uint32_t GetB() const { return word & 0xFF; }
    constexpr uint32_t GetValue() const { return word & 0x3FFFF; }
    constexpr int32_t GetSignedValue() const { return static_cast<int32_t>(word << 14) >> 14; }
    constexpr int32_t GetSignedA() const { return GetSignedValue() >> 8; }
    constexpr bool IsShown() const { return GetKind() != KIND_UNSHOWN && !(word & HIDDEN); }
    constexpr bool EndsGroup() const { return word & ENDS_GROUP; }
    constexpr bool operator==(const ItemCode&) const = default;
};
using ItemCodes = std::span<const ItemCode>;

// Ends a stored list that has no count, so it can't be in a list itself.
constexpr uint32_t ITEM_CODE_TERMINATOR = 0xC0000000;
constexpr uint32_t ITEM_CODES_MAX = 64;

// The first code with this modifier, or null.
constexpr const ItemCode* ItemCodeFind(ItemCodes codes, EItemMod mod) {
    for (const ItemCode& code : codes)
        if (code.GetMod() == mod) return &code;
    return nullptr;
}
constexpr uint32_t ItemCodeFindArg(ItemCodes codes, EItemMod mod, uint32_t otherwise) {
    const ItemCode* code = ItemCodeFind(codes, mod);
    return code ? code->GetA() : otherwise;
}
constexpr uint32_t ItemCodeFindValue(ItemCodes codes, EItemMod mod, uint32_t otherwise) {
    const ItemCode* code = ItemCodeFind(codes, mod);
    return code ? code->GetValue() : otherwise;
}
