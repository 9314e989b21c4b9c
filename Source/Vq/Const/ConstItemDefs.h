// Basic definitions for items, shared by tables, messages, clients and servers: types, flags, slots and bags.
#pragma once

#include "Vq/Const/ConstItemColor.h"

using ItemId = uint32_t;       // 0 for none; valid for one game
using InventoryId = uint32_t;  // 0 for none; valid for one game

enum EItemType : uint8_t {
    ITEM_TYPE_ANY_ARMOR,  // for an item: remains that can only be salvaged
    ITEM_TYPE_CLAWS,      // a creature's own weapon
    ITEM_TYPE_HAMMER,
    ITEM_TYPE_BAG,
    ITEM_TYPE_BOOTS,
    ITEM_TYPE_BOW,
    ITEM_TYPE_BUNDLE,  // carried instead of the weapons
    ITEM_TYPE_CHEST,
    ITEM_TYPE_COMPONENT,  // an upgrade for another item
    ITEM_TYPE_USABLE,
    ITEM_TYPE_DYE,
    ITEM_TYPE_MATERIAL,
    ITEM_TYPE_FOCUS,
    ITEM_TYPE_GLOVES,
    ITEM_TYPE_CHARTER,
    ITEM_TYPE_GLAIVE,
    ITEM_TYPE_HELM,
    ITEM_TYPE_PARCEL,
    ITEM_TYPE_KEY,
    ITEM_TYPE_LEGS,
    ITEM_TYPE_GOLD,
    ITEM_TYPE_QUEST,
    ITEM_TYPE_ROD,
    ITEM_TYPE_SHIELD = 24,
    ITEM_TYPE_HIDE,  // a creature's own armour
    ITEM_TYPE_STAFF,
    ITEM_TYPE_SWORD,
    ITEM_TYPE_THROWN,
    ITEM_TYPE_KIT,
    ITEM_TYPE_TROPHY,
    ITEM_TYPE_SCROLL,
    ITEM_TYPE_KNIVES,
    ITEM_TYPE_GIFT,
    ITEM_TYPE_FIGURINE,
    ITEM_TYPE_FLAIL,
    ITEM_TYPE_JAVELIN,
    // The ITEM_TYPE_ANY_… are targets of upgrades that fit several types.
    ITEM_TYPE_ANY_WEAPON,
    ITEM_TYPE_ANY_MARTIAL,
    ITEM_TYPE_ANY_OFFHAND,
    ITEM_TYPE_ANY_HELD,
    ITEM_TYPE_ANY_CASTER,
    ITEM_TYPE_SLING,
    ITEM_TYPE_BOOK,
    ITEM_TYPE_COSTUME,
    ITEM_TYPE_COSTUME_HAT,
    ITEM_TYPES,
    ITEM_TYPE_NONE = ITEM_TYPES,
};

// Item flags. ITEM_FLAG_DYED (ConstItemColor.h) is another.
constexpr uint32_t ITEM_FLAG_SHOWS_VALUE = 0x1;
constexpr uint32_t ITEM_FLAG_ARMOR = 0x2;
constexpr uint32_t ITEM_FLAG_COMPOSITE = 0x4;  // the file id is a composite id
constexpr uint32_t ITEM_FLAG_QUIET = 0x8;      // no name tag on the ground unless the pointer is on the item
constexpr uint32_t ITEM_FLAG_UNIQUE = 0x10;
constexpr uint32_t ITEM_FLAG_RARE_MATERIAL = 0x20;
constexpr uint32_t ITEM_FLAG_LOOT_DEF = 0x40;
constexpr uint32_t ITEM_FLAG_NO_CUSTOMIZE = 0x80;
constexpr uint32_t ITEM_FLAG_BOUND = 0x100;  // can't be traded, dropped or salvaged
constexpr uint32_t ITEM_FLAG_NO_DYE = 0x200;
constexpr uint32_t ITEM_FLAG_FITTED = 0x400;  // takes upgrades that other items of its type refuse
constexpr uint32_t ITEM_FLAG_NO_SALVAGE = 0x1000;
constexpr uint32_t ITEM_FLAG_NO_GROUND_MARKER = 0x2000;  // until it has been picked up
constexpr uint32_t ITEM_FLAG_NO_PREFIX = 0x4000, ITEM_FLAG_NO_SUFFIX = 0x8000;
// For an item: it has an upgrade in this place. For a component: it belongs there.
constexpr uint32_t ITEM_FLAG_PREFIX = 0x10000, ITEM_FLAG_SUFFIX = 0x100000, ITEM_FLAG_INSCRIPTION = 0x4000000;
constexpr uint32_t ITEM_FLAG_RARE = 0x20000, ITEM_FLAG_UNCOMMON = 0x400000;
constexpr uint32_t ITEM_FLAG_STACKABLE = 0x80000;
constexpr uint32_t ITEM_FLAG_TWO_HANDED = 0x200000;
constexpr uint32_t ITEM_FLAG_UNIDENTIFIED = 0x800000;
constexpr uint32_t ITEM_FLAG_USABLE = 0x1000000;
constexpr uint32_t ITEM_FLAG_WEAPON = 0x2000000;  // a weapon that can be customized
constexpr uint32_t ITEM_FLAG_INSCRIBABLE = 0x8000000;
constexpr uint32_t ITEM_FLAG_PVP = 0x10000000;
constexpr uint32_t ITEM_FLAG_DEDICATED = 0x40000000;  // has served its purpose, so buyers are warned

constexpr uint32_t ITEM_UPGRADE_SLOTS = 3;
constexpr uint32_t ITEM_UPGRADE_FLAGS[ITEM_UPGRADE_SLOTS] = {ITEM_FLAG_PREFIX, ITEM_FLAG_SUFFIX,
                                                             ITEM_FLAG_INSCRIPTION};
constexpr uint32_t ITEM_FLAGS_UPGRADED = ITEM_FLAG_PREFIX | ITEM_FLAG_SUFFIX | ITEM_FLAG_INSCRIPTION;

enum EItemEquipSlot : uint8_t {
    ITEM_EQUIP_PRIMARY_HAND,
    ITEM_EQUIP_SECONDARY_HAND,
    ITEM_EQUIP_CHEST,
    ITEM_EQUIP_LEGS,
    ITEM_EQUIP_HELM,
    ITEM_EQUIP_BOOTS,
    ITEM_EQUIP_GLOVES,
    ITEM_EQUIP_COSTUME,
    ITEM_EQUIP_COSTUME_HAT,
    ITEM_EQUIP_SLOTS,
    ITEM_EQUIP_NONE = ITEM_EQUIP_SLOTS,
};
constexpr uint32_t ITEM_PLAYER_EQUIP_SETS = 4;

enum EItemBagType : uint8_t {
    ITEM_BAG_TYPE_BASIC = 1,
    ITEM_BAG_TYPE_EQUIP,
    ITEM_BAG_TYPE_AUX,  // items that the player has yet to accept
    ITEM_BAG_TYPE_STORAGE,
    ITEM_BAG_TYPE_EXTRA,  // the materials in storage, a slot for each element
};

// Places of bags in an inventory.
constexpr uint32_t ITEM_BAG_SLOT_BASIC_FIRST = 0, ITEM_BAG_SLOT_BASIC_LAST = 4;
constexpr uint32_t ITEM_BAG_SLOT_EXTRA = 5, ITEM_BAG_SLOT_AUX = 6, ITEM_BAG_SLOT_STORAGE_FIRST = 7;
constexpr uint32_t ITEM_BAG_SLOTS = 21;  // also stands for the equipment bag, and for none
// In commands: any bag or slot with room.
constexpr uint32_t ITEM_BAG_SLOT_ANY = UINT32_MAX, ITEM_SLOT_ANY = 255;

constexpr uint32_t ITEM_DYE_MIX_MAX = 4;

// The function of a kit.
enum EItemTool : uint8_t {
    ITEM_TOOL_IDENTIFY,
    ITEM_TOOL_DYE_REMOVER,
    ITEM_TOOL_SALVAGE_EXPERT,
    ITEM_TOOL_SALVAGE,  // materials only
    ITEM_TOOL_WHETSTONE,
    ITEM_TOOL_POLISH,
    ITEM_TOOL_SALVAGE_UPGRADES,  // upgrades only
    ITEM_TOOL_BY_ITSELF,         // needs no target
    ITEM_TOOLS = 10,             // also stands for none
};

// The sizes of the tables in ConstItem.h. Where a table can be asked for no row, the size stands for that.
constexpr uint32_t ITEM_PVP_ITEM_COUNT = 340, ITEM_PVP_UNLOCK_COUNT = 390;
constexpr uint32_t ITEM_ATTRIBUTES = 559, ITEM_DESCRIPTIONS = 356;
constexpr uint32_t ITEM_BOOKS = 33, ITEM_BOOK_PAGES = 18, ITEM_ELEMENTS = 41, ITEM_FORMULAS = 1498;
