// How the items in a character's hands change its look, and the weapons that a status conjures up instead.
#pragma once

#include "Vq/AgentView/Char/AvLinks.h"
#include "Vq/Const/ConstItemDefs.h"

struct AvHeldItem {
    AvHeldItem() = default;
    // Id 0 if the item client doesn't know the item.
    explicit AvHeldItem(uint32_t item);

    uint32_t id = 0;
    EItemType type = ITEM_TYPE_NONE;
};

struct AvWeaponLink {
    FileId file = 0;  // 0 to show the item itself
    EAvLinkType type = AV_LINK_RIGHT_HAND;
};
struct AvWeaponLook {
    EAvStyle style = AV_STYLE_UNARMED;
    uint32_t soundClass = 0;
    AvWeaponLink weapon = {}, offhand = {};
};
AvWeaponLook AvWeaponsGetLook(AvHeldItem weapon, AvHeldItem offhand, uint32_t status);

// Streak classes (ConstEffect.h).
struct AvStreaks {
    uint8_t weapon, projectile;
};
constexpr AvStreaks AV_STREAKS_PLAIN = {1, 2};
AvStreaks AvWeaponsGetStreaks(EItemType weapon, uint32_t status);
