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
inline constexpr TFrameMsg<UiBagAdded> UI_MSG_BAG_ADDED;
// Items have moved up into empty slots.
inline constexpr TFrameMsg<UiBag> UI_MSG_BAG_CONTENTS;
inline constexpr TFrameMsg<UiBagsSwapped> UI_MSG_BAGS_SWAPPED;
inline constexpr TFrameMsg<UiBag> UI_MSG_BAG_REMOVED;
inline constexpr TFrameMsg<UiBagResized> UI_MSG_BAG_RESIZED;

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
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_ACTIVE;
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_REFUSED;  // inventory is 0
inline constexpr TFrameMsg<UiWeaponSet> UI_MSG_WEAPON_SET_ITEMS;
inline constexpr TFrameMsg<UiGold> UI_MSG_GOLD_CHANGED;
inline constexpr TFrameMsg<UiGold> UI_MSG_STORAGE_GOLD_CHANGED;
inline constexpr TFrameMsg<UiItemSetMask> UI_MSG_ITEM_SET_MASK;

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
inline constexpr TFrameMsg<UiItemInBag> UI_MSG_ITEM_IN_BAG;
// Also when an equipped item is hidden, or shown again.
inline constexpr TFrameMsg<UiItemEquipped> UI_MSG_ITEM_EQUIPPED;
// For equipment, bagSlot is ITEM_BAG_SLOTS.
inline constexpr TFrameMsg<UiItemInBag> UI_MSG_ITEM_OUT_OF_BAG;
inline constexpr TFrameMsg<UiItemEquipped> UI_MSG_ITEM_UNEQUIPPED;

// Items themselves
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_REFRESHED;
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_ADDED;
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_DELETED;
// The server has replaced the item by itself.
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_KEPT;
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_CHANGED;
inline constexpr TFrameMsg<ItemId> UI_MSG_ITEM_FILES_ARRIVED;
inline constexpr TFrameMsg<InventoryId> UI_MSG_PVP_LOADOUT;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKET_PAGE;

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
inline constexpr TFrameMsg<FileId> UI_MSG_ITEM_BOOK_CLOSE;  // the sound to play
inline constexpr TFrameMsg<UiBookOpen> UI_MSG_ITEM_BOOK_OPEN;
inline constexpr TFrameMsg<UiTomeOpen> UI_MSG_SKILL_TOME_OPEN;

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
inline constexpr TFrameMsg<UiItemOffer> UI_MSG_SALVAGE_OFFER;
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_CLOSE;
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_CANCELLED;
// The server waits for ItemCliSalvageContinue after either.
inline constexpr TFrameMsg<> UI_MSG_SALVAGE_DONE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_SALVAGE_FAILED;
// The offer's item is the preview. The server waits for ItemCliApplyUpgrade.
inline constexpr TFrameMsg<UiItemOffer> UI_MSG_UPGRADE_OFFER;
inline constexpr TFrameMsg<UiUpgradeReady> UI_MSG_UPGRADE_READY;
inline constexpr TFrameMsg<> UI_MSG_UPGRADE_CLOSE;
inline constexpr TFrameMsg<> UI_MSG_UPGRADE_DONE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_UPGRADE_FAILED;
