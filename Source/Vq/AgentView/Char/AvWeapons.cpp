#include "Vq/AgentView/Char/AvWeapons.h"

#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharEventMsg.h"

namespace {

enum EKind : uint32_t {
    KIND_JAVELIN = 1,
    KIND_BLADE_AND_SHIELD,
    KIND_GUARDING_BLADE,
    KIND_BLADE_AND_KNIFE,
    KIND_BLADE,  // also for empty hands
    // The kinds from here to KIND_LAST_TINT only colour the streaks.
    KIND_FIRST_TINT,
    KIND_LAST_TINT = 14,
    KIND_PALE,
};
enum EForm : uint32_t { FORM_CHARM = 1, FORM_HEAVY };
constexpr uint8_t STREAK_HEAVY_FLAIL = 9, STREAK_HEAVY_POINT = 10, STREAK_HEAVY_GLAIVE = 11, STREAK_PALE = 12,
                  STREAK_FIRST_TINT = 13;

uint32_t GetField(uint32_t status, uint32_t mask) { return (status & mask) >> std::countr_zero(mask); }

struct WeaponRow {
    EItemType type;
    EAvStyle style;
    uint32_t soundClass;
    AvWeaponLink kindled = {};
};
constexpr uint32_t BY_DAMAGE = ~0u;
constexpr WeaponRow WEAPONS[] = {
    {ITEM_TYPE_BOW, AV_STYLE_BOW, 1, {AV_FILE_KINDLED_BOW, AV_LINK_LEFT_HAND}},
    {ITEM_TYPE_HAMMER, AV_STYLE_ONE_HAND, 2, {AV_FILE_KINDLED_HAMMER}},
    {ITEM_TYPE_GLAIVE, AV_STYLE_TWO_HANDS, 3, {AV_FILE_KINDLED_GLAIVE, AV_LINK_LEFT_HAND}},
    {ITEM_TYPE_KNIVES, AV_STYLE_PAIR, 4, {AV_FILE_KINDLED_KNIFE, AV_LINK_BOTH_HANDS}},
    {ITEM_TYPE_FLAIL, AV_STYLE_SWEEPING, 5, {AV_FILE_KINDLED_FLAIL, AV_LINK_LEFT_HAND}},
    {ITEM_TYPE_JAVELIN, AV_STYLE_JAVELIN, 6, {AV_FILE_KINDLED_JAVELIN}},
    {ITEM_TYPE_SWORD, AV_STYLE_ONE_HAND, 7, {AV_FILE_KINDLED_SWORD}},
    {ITEM_TYPE_ROD, AV_STYLE_ROD, BY_DAMAGE, {AV_FILE_KINDLED_ROD}},
    {ITEM_TYPE_STAFF, AV_STYLE_STAFF, BY_DAMAGE, {AV_FILE_KINDLED_STAFF}},
    {ITEM_TYPE_BUNDLE, AV_STYLE_CARRYING, 0},
    {ITEM_TYPE_THROWN, AV_STYLE_THROWN, 0},
    {ITEM_TYPE_SLING, AV_STYLE_THROWN, 0},
};

WeaponRow GetWeaponRow(EItemType type) {
    const auto* row = std::ranges::find(WEAPONS, type, &WeaponRow::type);
    return row == std::end(WEAPONS) ? WeaponRow{type, AV_STYLE_UNARMED, 0} : *row;
}

void ApplyStatusWeapons(AvWeaponLook& look, EItemType weapon, uint32_t kind, uint32_t form) {
    const auto wield = [&](EAvStyle style, FileId file, AvWeaponLink offhand = {}) {
        look = {style, look.soundClass, {file}, offhand};
    };
    switch (kind) {
        case KIND_JAVELIN: wield(AV_STYLE_JAVELIN, AV_FILE_CONJURED_JAVELIN); break;
        case KIND_BLADE_AND_SHIELD:
            wield(AV_STYLE_SHIELD, AV_FILE_CONJURED_BLADE, {AV_FILE_CONJURED_SHIELD, AV_LINK_SHIELD});
            break;
        case KIND_GUARDING_BLADE:
            if (weapon != ITEM_TYPE_HAMMER && weapon != ITEM_TYPE_SWORD) return;
            wield(AV_STYLE_SHIELD, AV_FILE_BORROWED_BLADE);
            break;
        case KIND_BLADE_AND_KNIFE:
            wield(AV_STYLE_PAIR, AV_FILE_BORROWED_BLADE, {AV_FILE_BORROWED_KNIFE, AV_LINK_LEFT_HAND});
            break;
        case KIND_BLADE: wield(AV_STYLE_ONE_HAND, AV_FILE_BORROWED_BLADE); break;
    }
    if (form == FORM_CHARM) look.offhand = {AV_FILE_OFFHAND_CHARM, AV_LINK_LEFT_HAND};
    if (form == FORM_HEAVY && weapon == ITEM_TYPE_HAMMER) {
        look.offhand = {AV_FILE_SECOND_HAMMER, AV_LINK_LEFT_HAND};
        look.style = AV_STYLE_PAIR;
    }
}

}  // namespace

AvHeldItem::AvHeldItem(uint32_t item) {
    if (!ItemCliValidate(item)) return;
    id = item;
    type = ItemCliGetData(item).type;
}

AvWeaponLook AvWeaponsGetLook(AvHeldItem weapon, AvHeldItem offhand, uint32_t status) {
    const WeaponRow row = GetWeaponRow(weapon.type);
    AvWeaponLook look = {row.style, row.soundClass};
    // The item may have been destroyed since the character took it.
    const bool isKnown = ItemCliValidate(weapon.id);
    if (row.soundClass == BY_DAMAGE)
        look.soundClass =
            AvSoundImpactClassOfItemType(isKnown ? ItemCliGetDamageType(weapon.id) : CHAR_DAMAGES);
    if (weapon.type == ITEM_TYPE_BUNDLE && isKnown && ItemCliIsCarriedInBothHands(weapon.id))
        look.style = AV_STYLE_TWO_HANDS;
    if (offhand.type == ITEM_TYPE_SHIELD && weapon.type != ITEM_TYPE_ROD && weapon.type != ITEM_TYPE_JAVELIN)
        look.style = AV_STYLE_SHIELD;
    if (weapon.type == ITEM_TYPE_BUNDLE) return look;

    const uint32_t kind = GetField(status, CHAR_STATUS_WEAPON_KIND),
                   form = GetField(status, CHAR_STATUS_WEAPON_FORM);
    if (kind || form) {
        if (weapon.id || offhand.id || kind == KIND_BLADE) ApplyStatusWeapons(look, weapon.type, kind, form);
    } else if (status & CHAR_STATUS_KINDLED) {
        look.weapon = row.kindled;
    }
    return look;
}

AvStreaks AvWeaponsGetStreaks(EItemType weapon, uint32_t status) {
    const uint32_t kind = GetField(status, CHAR_STATUS_WEAPON_KIND);
    if (kind == KIND_PALE) return {STREAK_PALE, STREAK_PALE};
    if (kind >= KIND_FIRST_TINT && kind <= KIND_LAST_TINT) {
        const auto tint = static_cast<uint8_t>(STREAK_FIRST_TINT + kind - KIND_FIRST_TINT);
        return {tint, tint};
    }
    if (GetField(status, CHAR_STATUS_WEAPON_FORM) != FORM_HEAVY) return AV_STREAKS_PLAIN;
    switch (weapon) {
        case ITEM_TYPE_JAVELIN: return {STREAK_HEAVY_POINT, STREAK_HEAVY_POINT};
        case ITEM_TYPE_SWORD: return {STREAK_HEAVY_POINT, AV_STREAKS_PLAIN.projectile};
        case ITEM_TYPE_FLAIL: return {STREAK_HEAVY_FLAIL, AV_STREAKS_PLAIN.projectile};
        case ITEM_TYPE_GLAIVE: return {STREAK_HEAVY_GLAIVE, AV_STREAKS_PLAIN.projectile};
        default: return AV_STREAKS_PLAIN;
    }
}
