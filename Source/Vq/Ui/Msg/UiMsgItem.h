// Broadcasts of the item client. Each comes after the change, so receivers may ask for more.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstItemDefs.h"

// Bags. Only basic bags are announced, but any bag may be resized.
struct UiBag {
    InventoryId inventory;
    uint32_t bagSlot;
};
struct UiBagAdded {
    InventoryId inventory;
    uint32_t bagSlot;
    ItemId bagItem;
};
struct UiBagsSwapped {
    InventoryId inventory;
    uint32_t first, second;
};
struct UiBagResized {
    InventoryId inventory;
    uint32_t bagSlot, slotCount;
};
inline constexpr TFrameMsg<UiBagAdded> UI_MSG_BAG_ADDED{UI_MSG_FIRST + 0xE3};
// Items have moved up into empty slots.
inline constexpr TFrameMsg<UiBag> UI_MSG_BAG_CONTENTS{UI_MSG_FIRST + 0xE4};
inline constexpr TFrameMsg<UiBagsSwapped> UI_MSG_BAGS_SWAPPED{UI_MSG_FIRST + 0xE5};
inline constexpr TFrameMsg<UiBag> UI_MSG_BAG_REMOVED{UI_MSG_FIRST + 0xE6};
inline constexpr TFrameMsg<UiBagResized> UI_MSG_BAG_RESIZED{UI_MSG_FIRST + 0xE7};

// Weapon sets and gold
struct UiWeaponSet {
    InventoryId inventory;
    uint32_t set;
};
struct UiItemSetMask {
    InventoryId inventory;
    ItemId item;
    uint32_t setMask;
};
struct UiGold {
    InventoryId inventory;
    uint32_t gold;
};
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_ACTIVE{UI_MSG_FIRST + 0xE9};
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_REFUSED{UI_MSG_FIRST + 0xEA};  // inventory is 0
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_ITEMS{UI_MSG_FIRST + 0xEB};
inline constexpr TFrameMsg<UiGold> UI_MSG_GOLD_CHANGED{UI_MSG_FIRST + 0xEC};
inline constexpr TFrameMsg<UiGold> UI_MSG_STORAGE_GOLD_CHANGED{UI_MSG_FIRST + 0xED};
inline constexpr TFrameMsg<UiItemSetMask> UI_MSG_ITEM_SET_MASK{UI_MSG_FIRST + 0xF0};

// Items in their slots
struct UiItemInBag {
    InventoryId inventory;
    ItemId item;
    uint32_t bagSlot, slot;
};
struct UiItemEquipped {
    InventoryId inventory;
    ItemId item;
    uint32_t equipSlot;
    bool isVisible = false;
};
inline constexpr TFrameMsg<UiItemInBag> UI_MSG_ITEM_IN_BAG{UI_MSG_FIRST + 0xEE};
// Also when an equipped item is hidden, or shown again.
inline constexpr TFrameMsg<UiItemEquipped> UI_MSG_ITEM_EQUIPPED{UI_MSG_FIRST + 0xEF};
// For equipment, bagSlot is ITEM_BAG_SLOTS.
inline constexpr TFrameMsg<UiItemInBag> UI_MSG_ITEM_OUT_OF_BAG{UI_MSG_FIRST + 0xF1};
inline constexpr TFrameMsg<UiItemEquipped> UI_MSG_ITEM_UNEQUIPPED{UI_MSG_FIRST + 0xF2};

// Items themselves
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_REFRESHED{UI_MSG_FIRST + 0xF7};
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_ADDED{UI_MSG_FIRST + 0xF8};
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_DELETED{UI_MSG_FIRST + 0xF9};
// The server has replaced the item by itself.
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_KEPT{UI_MSG_FIRST + 0xFB};
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_CHANGED{UI_MSG_FIRST + 0x106};
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_FILES_ARRIVED{UI_MSG_FIRST + 0x107};
inline constexpr TFrameMsg<InventoryId> UI_MSG_PVP_LOADOUT{UI_MSG_FIRST + 0xFA};
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKET_PAGE{UI_MSG_FIRST + 0xF5};

// Books and tomes
struct UiBookOpen {
    ItemId item;
    FileId sound;
};
struct UiTomeOpen {
    ItemId item;
    ECharProfession profession;
    bool isElite;
};
inline constexpr TFrameMsg<FileId> UI_MSG_ITEM_BOOK_CLOSE{UI_MSG_FIRST + 0xF3};  // the sound to play
inline constexpr TFrameMsg<UiBookOpen> UI_MSG_ITEM_BOOK_OPEN{UI_MSG_FIRST + 0xF4};
inline constexpr TFrameMsg<UiTomeOpen> UI_MSG_SKILL_TOME_OPEN{UI_MSG_FIRST + 0x103};

// Salvaging and upgrading
struct UiItemOffer {
    InventoryId inventory;
    ItemId item;
    std::array<ItemId, ITEM_UPGRADE_SLOTS> components;
};
struct UiUpgradeReady {
    uint32_t choice;
    ItemId preview;
};
inline constexpr TFrameMsg<UiItemOffer> UI_MSG_SALVAGE_OFFER{UI_MSG_FIRST + 0xFD};
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_CLOSE{UI_MSG_FIRST + 0xFE};
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_CANCELLED{UI_MSG_FIRST + 0xFF};
// The server waits for ItemCliSalvageContinue after either.
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_DONE{UI_MSG_FIRST + 0x100};
inline constexpr TFrameMsg<uint32_t> UI_MSG_SALVAGE_FAILED{UI_MSG_FIRST + 0x101};
// The offer's item is the preview. The server waits for ItemCliApplyUpgrade.
inline constexpr TFrameMsg<UiItemOffer> UI_MSG_UPGRADE_OFFER{UI_MSG_FIRST + 0x108};
inline constexpr TFrameMsg<UiUpgradeReady> UI_MSG_UPGRADE_READY{UI_MSG_FIRST + 0x109};
inline constexpr TFrameMsg<> UI_MSG_UPGRADE_CLOSE{UI_MSG_FIRST + 0x10A};
inline constexpr TFrameMsg<> UI_MSG_UPGRADE_DONE{UI_MSG_FIRST + 0x10B};
inline constexpr TFrameMsg<uint32_t> UI_MSG_UPGRADE_FAILED{UI_MSG_FIRST + 0x10C};
