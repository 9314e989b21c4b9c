// What follows from the items in a character's hands, and from a status that puts others in their place.
#pragma once

#include "Vq/AgentView/Char/AvLinks.h"
#include "Vq/Const/ConstItemDefs.h"

struct AvHeldItem {
    AvHeldItem() = default;
    // Nothing, for an item that the item client doesn't know.
    explicit AvHeldItem(uint32_t item);

    uint32_t id = 0;
    EItemType type = ITEM_TYPE_NONE;
};

struct AvWeaponLink {
    FileId file = 0;  // 0: the item itself is shown
    EAvLinkType type = AV_LINK_RIGHT_HAND;
};
struct AvWeaponLook {
    EAvStyle style = AV_STYLE_UNARMED;
    uint32_t soundClass = 0;
    AvWeaponLink weapon = {}, offhand = {};
};
AvWeaponLook AvWeaponsGetLook(AvHeldItem weapon, AvHeldItem offhand, uint32_t status);

// Classes of streaks.
struct AvStreaks {
    uint8_t weapon, projectile;
};
constexpr AvStreaks AV_STREAKS_PLAIN = {1, 2};
AvStreaks AvWeaponsGetStreaks(EItemType weapon, uint32_t status);
