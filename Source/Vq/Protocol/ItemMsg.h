// Items, the inventories and bags that hold them, and the player's commands. An item's details must be sent
// before other messages refer to the item.
#pragma once

#include <algorithm>

#include "Vq/Const/ConstItemCode.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Protocol/GameFields.h"

constexpr bool ItemMsgIsId(uint32_t id) { return id != 0; }
using ItemMsgItem = TMsgChecked<uint32_t, ItemMsgIsId>;
using ItemMsgInventory = TMsgChecked<uint16_t, ItemMsgIsId, uint32_t>;
using ItemMsgBag = TMsgChecked<uint16_t, ItemMsgIsId, uint32_t>;
using ItemMsgAgent = TMsgBelow<uint16_t, 0x10000, AgentId>;
using ItemMsgQuantity = TMsgBelow<uint32_t, 0x10000>;
using ItemMsgBasicBagSlot = TMsgBelow<uint8_t, ITEM_BAG_SLOT_BASIC_LAST + 1, uint32_t>;
using ItemMsgEquipSlot = TMsgBelow<uint8_t, ITEM_EQUIP_SLOTS, uint32_t>;
using ItemMsgSet = TMsgBelow<uint8_t, ITEM_PLAYER_EQUIP_SETS, uint32_t>;
using ItemMsgPage = TMsgBelow<uint8_t, ITEM_BOOK_PAGES, uint32_t>;
using ItemMsgPvpItem = TMsgBelow<uint16_t, ITEM_PVP_ITEM_COUNT, uint32_t>;
using ItemMsgUnlock = TMsgBelow<uint16_t, ITEM_PVP_UNLOCK_COUNT, uint32_t>;

// Items

constexpr uint32_t ITEM_MSG_FETCH_FILE = 0x80000000;

struct ItemMsgGeneral {
    uint32_t file;  // with ITEM_MSG_FETCH_FILE if the client should request it now
    TMsgBelow<uint8_t, ITEM_TYPES, EItemType> type;
    uint8_t material;
    uint16_t dye;
    TMsgBelow<uint16_t, ITEM_FORMULAS + 1, uint32_t> formulaPlusOne;
    uint8_t formulaArg;
    uint32_t flags, value;
};
struct ItemMsgDetail {
    uint32_t defId;
    ItemMsgQuantity quantity;
    TGameMsgCoded<64> name;
    TMsgRecords<uint32_t, ITEM_CODES_MAX> codes;

    bool IsValid() const { return !name->IsEmpty() && !std::ranges::count(codes, ITEM_CODE_TERMINATOR); }
};

// ItemMsgUpdateGeneral and ItemMsgUpdate keep an existing item in its place, but remove its details and
// custom text.
MSG_TO_CLIENT(GAME, 0x15e, ItemMsgUpdateGeneral) {
    ItemMsgItem item;
    ItemMsgGeneral general;
};
MSG_TO_CLIENT(GAME, 0x161, ItemMsgUpdate) {
    ItemMsgItem item;
    ItemMsgGeneral general;
    ItemMsgDetail detail;
};
// ItemMsgCreateGeneral and ItemMsgCreate first delete an existing item.
MSG_TO_CLIENT(GAME, 0x15f, ItemMsgCreateGeneral) {
    ItemMsgItem item;
    ItemMsgGeneral general;
};
MSG_TO_CLIENT(GAME, 0x162, ItemMsgCreate) {
    ItemMsgItem item;
    ItemMsgGeneral general;
    ItemMsgDetail detail;
};
MSG_TO_CLIENT(GAME, 0x160, ItemMsgSetDetail) {
    ItemMsgItem item;
    ItemMsgDetail detail;
};
MSG_TO_CLIENT(GAME, 0x139, ItemMsgSetQuantity) {
    ItemMsgItem item;
    ItemMsgQuantity quantity;
};
// The name of the character for whom the item has been customized.
MSG_TO_CLIENT(GAME, 0x13a, ItemMsgSetCustomText) {
    ItemMsgItem item;
    TMsgText<32> text;
};
MSG_TO_CLIENT(GAME, 0x13b, ItemMsgFetchFile) {
    ItemMsgItem item;
    uint32_t file;
};
MSG_TO_CLIENT(GAME, 0x155, ItemMsgSetQuote) {
    ItemMsgItem item;
    uint32_t gold;
};
MSG_TO_CLIENT(GAME, 0x156, ItemMsgClearQuote) { ItemMsgItem item; };
MSG_TO_CLIENT(GAME, 0x15a, ItemMsgSetProfession) {
    ItemMsgItem item;
    TMsgBelow<uint8_t, CHAR_PROFESSIONS + 1, ECharProfession> profession;
};
// If both ids are equal, the item has changed in its place.
MSG_TO_CLIENT(GAME, 0x15b, ItemMsgRefresh) { ItemId item, same; };
// Deletes the old item. Either id may be 0.
MSG_TO_CLIENT(GAME, 0x15d, ItemMsgReplace) { ItemId newItem, oldItem; };
MSG_TO_CLIENT(GAME, 0x13d, ItemMsgRetired) {
    uint32_t first;
    uint16_t second;
    uint8_t third;
};

// On the ground

MSG_TO_CLIENT(GAME, 0x135, ItemMsgAssign) {
    ItemMsgItem item;
    ItemMsgAgent owner;
    GameMsgSeconds seconds;
};
MSG_TO_CLIENT(GAME, 0x159, ItemMsgPickedUp) {
    ItemMsgItem item;
    ItemMsgAgent picker;
};
// Comes before the item's agent is created.
MSG_TO_CLIENT(GAME, 0x168, ItemMsgDropFrom) { ItemMsgAgent itemAgent, source; };

// Inventories

MSG_TO_CLIENT(GAME, 0x144, ItemMsgInventoryCreate) {
    ItemMsgInventory inventory;
    uint8_t isOther;  // not the player's own
};
MSG_TO_CLIENT(GAME, 0x142, ItemMsgInventoryDestroy) { ItemMsgInventory inventory; };
MSG_TO_CLIENT(GAME, 0x145, ItemMsgInventoryForget) { ItemMsgInventory inventory; };

struct ItemMsgGold {
    ItemMsgInventory inventory;
    int32_t amount;
};
MSG_TO_CLIENT(GAME, 0x140, ItemMsgGoldAdd) { ItemMsgGold gold; };
MSG_TO_CLIENT(GAME, 0x14f, ItemMsgGoldSubtract) { ItemMsgGold gold; };
MSG_TO_CLIENT(GAME, 0x141, ItemMsgStorageGoldAdd) { ItemMsgGold gold; };
MSG_TO_CLIENT(GAME, 0x150, ItemMsgStorageGoldSubtract) { ItemMsgGold gold; };

MSG_TO_CLIENT(GAME, 0x147, ItemMsgWeaponSet) {
    ItemMsgInventory inventory;
    ItemMsgSet set;
    ItemId mainHand, offHand;
};
MSG_TO_CLIENT(GAME, 0x148, ItemMsgActiveSet) {
    ItemMsgInventory inventory;
    ItemMsgSet set;
};
constexpr uint8_t ITEM_REFUSED_WEAPON_SET = 3;
MSG_TO_CLIENT(GAME, 0x13c, ItemMsgRefused) {
    uint8_t kind;
    uint32_t value;

    bool IsValid() const { return kind != ITEM_REFUSED_WEAPON_SET || value < ITEM_PLAYER_EQUIP_SETS; }
};
MSG_TO_CLIENT(GAME, 0x151, ItemMsgSetBundle) {
    ItemMsgInventory inventory;
    ItemId item;
};

struct ItemMsgSpecEntry {
    ItemMsgEquipSlot equipSlot;
    ItemMsgPvpItem pvpItem;
    TMsgBelow<uint8_t, ITEM_UPGRADE_SLOTS + 1, uint32_t> unlockCount;
    std::array<uint16_t, ITEM_UPGRADE_SLOTS> unlocks;
    TMsgBelow<uint16_t, ITEM_COLORS, uint32_t> color;

    bool IsValid() const {
        const size_t count = std::min<size_t>(*unlockCount, unlocks.size());
        return std::ranges::all_of(std::span(unlocks).first(count), MsgIsBelow<ITEM_PVP_UNLOCK_COUNT>);
    }
};
MSG_TO_CLIENT(GAME, 0x15c, ItemMsgEquipSpec) {
    ItemMsgInventory inventory;
    TMsgRecords<ItemMsgSpecEntry, 7> entries;
};

// Bags

constexpr bool ItemMsgIsBagType(uint32_t type) {
    return type >= ITEM_BAG_TYPE_BASIC && type <= ITEM_BAG_TYPE_EXTRA;
}
MSG_TO_CLIENT(GAME, 0x13f, ItemMsgBagAdd) {
    ItemMsgInventory inventory;
    TMsgChecked<uint8_t, ItemMsgIsBagType, EItemBagType> type;
    uint8_t bagSlot;  // of a basic or storage bag
    ItemMsgBag bag;
    uint8_t slotCount;
    ItemId bagItem;
};
// Turns an item into a bag, and removes it from its slot.
MSG_TO_CLIENT(GAME, 0x146, ItemMsgBagEquipped) {
    ItemMsgInventory inventory;
    ItemMsgBasicBagSlot bagSlot;
    ItemMsgBag bag;
    uint8_t slotCount;
    ItemMsgItem bagItem;
};
MSG_TO_CLIENT(GAME, 0x14e, ItemMsgBagRemove) {
    ItemMsgInventory inventory;
    ItemMsgBag bag;
};
MSG_TO_CLIENT(GAME, 0x143, ItemMsgBagCompact) {
    ItemMsgInventory inventory;
    ItemMsgBag bag;
};
MSG_TO_CLIENT(GAME, 0x149, ItemMsgBagResize) {
    ItemMsgInventory inventory;
    ItemMsgBag bag;
    uint8_t slotCount;
};
MSG_TO_CLIENT(GAME, 0x14c, ItemMsgBagsSwapped) {
    ItemMsgInventory inventory;
    ItemMsgBasicBagSlot first, second;
};

struct ItemMsgPlacing {
    ItemMsgInventory inventory;
    ItemMsgItem item;
    ItemMsgBag bag;
    uint8_t slot;
};
MSG_TO_CLIENT(GAME, 0x13e, ItemMsgPlaced) { ItemMsgPlacing to; };
MSG_TO_CLIENT(GAME, 0x14b, ItemMsgMoved) { ItemMsgPlacing to; };
MSG_TO_CLIENT(GAME, 0x153, ItemMsgBagUnequipped) { ItemMsgPlacing to; };
MSG_TO_CLIENT(GAME, 0x14d, ItemMsgRemoved) {
    ItemMsgInventory inventory;
    ItemId item;
};
MSG_TO_CLIENT(GAME, 0x152, ItemMsgSwapped) {
    ItemMsgInventory inventory;
    ItemMsgItem first, second;
};

// Books, tomes and the market

MSG_TO_CLIENT(GAME, 0x138, ItemMsgBookPage) {
    TMsgBelow<uint32_t, ITEM_BOOKS> book;
    ItemMsgPage page;
    TGameMsgCoded<8> title, titleWhileMissing, body, cipher;
};
MSG_TO_CLIENT(GAME, 0x137, ItemMsgBookOpen) {
    ItemMsgItem item;
    uint32_t sound;
};
MSG_TO_CLIENT(GAME, 0x136, ItemMsgBookClose) { uint32_t sound; };
MSG_TO_CLIENT(GAME, 0x154, ItemMsgTomeOpen) {
    ItemMsgItem item;
    GameMsgProfession profession;
    uint8_t isElite;
};

constexpr uint32_t ITEM_MARKET_PAGES = 6;
MSG_TO_CLIENT(GAME, 0x157, ItemMsgMarketEntry) {
    ItemId item;
    uint32_t quantity, price, ageSeconds;
};
// Makes a page of the entries since the last one.
MSG_TO_CLIENT(GAME, 0x158, ItemMsgMarketPage) {
    TMsgBelow<uint8_t, ITEM_MARKET_PAGES, uint32_t> page;
    uint8_t value;
};

// Salvaging and upgrading

struct ItemMsgOffer {
    uint16_t inventory;
    ItemMsgItem item;
    TMsgList<ItemId, ITEM_UPGRADE_SLOTS> components;  // components in the item, indexed by place
};
MSG_TO_CLIENT(GAME, 0x163, ItemMsgSalvageOffer) { ItemMsgOffer offer; };
MSG_TO_CLIENT(GAME, 0x164, ItemMsgSalvageClose){};
MSG_TO_CLIENT(GAME, 0x165, ItemMsgSalvageCancelled){};
MSG_TO_CLIENT(GAME, 0x166, ItemMsgSalvageDone){};
MSG_TO_CLIENT(GAME, 0x167, ItemMsgSalvageFailed) { uint8_t reason; };
// The item is a copy of the target. It shows the result once the upgrade has been chosen.
MSG_TO_CLIENT(GAME, 0x16a, ItemMsgUpgradeOffer) { ItemMsgOffer offer; };
MSG_TO_CLIENT(GAME, 0x169, ItemMsgUpgradeReady) {
    uint8_t choice;
    ItemId preview;
};
MSG_TO_CLIENT(GAME, 0x16b, ItemMsgUpgradeClose){};
MSG_TO_CLIENT(GAME, 0x16c, ItemMsgUpgradeDone){};
MSG_TO_CLIENT(GAME, 0x16d, ItemMsgUpgradeFailed) { uint8_t reason; };

// Commands. With a bag of 0 and ITEM_SLOT_ANY, the server chooses the place.

MSG_TO_SERVER(GAME, 0x72, ItemMsgMove) {
    ItemId item;
    uint16_t bag;
    uint8_t slot;
};
MSG_TO_SERVER(GAME, 0x75, ItemMsgMoveQuantity) {
    ItemId item;
    uint32_t quantity;
    uint16_t bag;
    uint8_t slot;
};
MSG_TO_SERVER(GAME, 0x69, ItemMsgDestroy) { ItemId item; };
MSG_TO_SERVER(GAME, 0x73, ItemMsgAcceptAll) { uint16_t bag; };
MSG_TO_SERVER(GAME, 0x7c, ItemMsgSetGold) { uint32_t gold, storageGold; };

MSG_TO_SERVER(GAME, 0x6b, ItemMsgEquipBag) {
    ItemId item;
    uint8_t bagSlotPlusOne;
};
MSG_TO_SERVER(GAME, 0x7d, ItemMsgUnequipBag) {
    ItemId item;
    uint16_t bag;
    uint8_t slotPlusOne;
};
MSG_TO_SERVER(GAME, 0x74, ItemMsgSwapBags) { uint8_t first, second; };

MSG_TO_SERVER(GAME, 0x70, ItemMsgUse) { ItemId item; };
MSG_TO_SERVER(GAME, 0x7e, ItemMsgOpen) { ItemId item; };
MSG_TO_SERVER(GAME, 0x6c, ItemMsgApplyKit) { ItemId kit, target; };
MSG_TO_SERVER(GAME, 0x6d, ItemMsgUseTome) {
    ItemId tome;
    uint32_t skill;
};
MSG_TO_SERVER(GAME, 0x6a, ItemMsgDye) {
    ItemId target;
    TMsgList<ItemId, ITEM_DYE_MIX_MAX> dyes;
};

MSG_TO_SERVER(GAME, 0x65, ItemMsgBookAction) { ItemId book; };
MSG_TO_SERVER(GAME, 0x66, ItemMsgBookAddPage) {
    ItemId book, pageItem;
    ItemMsgPage page;
};
MSG_TO_SERVER(GAME, 0x67, ItemMsgBookTakePage) {
    ItemId book;
    ItemMsgPage page;
    uint16_t bag;
    uint8_t slot;
};

MSG_TO_SERVER(GAME, 0x77, ItemMsgSalvage) {
    ItemMsgInventory inventory;
    ItemId kit, target;
};
MSG_TO_SERVER(GAME, 0x78, ItemMsgSalvageCancel){};
MSG_TO_SERVER(GAME, 0x79, ItemMsgSalvageContinue){};
MSG_TO_SERVER(GAME, 0x7a, ItemMsgSalvageMaterials){};
MSG_TO_SERVER(GAME, 0x7b, ItemMsgSalvageComponent) {
    TMsgBelow<uint8_t, ITEM_UPGRADE_SLOTS, uint32_t> place;
};

MSG_TO_SERVER(GAME, 0x80, ItemMsgUpgradeTarget) {
    ItemMsgInventory inventory;
    ItemId target;
};
MSG_TO_SERVER(GAME, 0x7f, ItemMsgUpgradeApply) {
    uint8_t choice;
    ItemId upgrade;
};
MSG_TO_SERVER(GAME, 0x81, ItemMsgUpgradeCancel){};
MSG_TO_SERVER(GAME, 0x82, ItemMsgUpgradeConfirm){};

// For a character that is being made.
MSG_TO_SERVER(GAME, 0x84, ItemMsgEquipColor) {
    ItemMsgEquipSlot equipSlot;
    TMsgBelow<uint8_t, ITEM_COLORS, uint32_t> color;
};
MSG_TO_SERVER(GAME, 0x85, ItemMsgAskEquipSpec) { ItemMsgInventory inventory; };
MSG_TO_SERVER(GAME, 0x86, ItemMsgPvpCreate) {
    ItemMsgInventory inventory;
    ItemMsgPvpItem pvpItem;
    TMsgList<ItemMsgUnlock, 4> unlocks;
    uint8_t color;
    TMsgBelow<uint8_t, ITEM_EQUIP_SLOTS + 1, uint32_t> equipSlot;  // ITEM_EQUIP_SLOTS puts it into the bags
    uint8_t option;
};

// Messages that servers must accept, though this client never sends them.
MSG_TO_SERVER(GAME, 0x68, ItemMsgSpare68) { uint16_t value; };
MSG_TO_SERVER(GAME, 0x6e, ItemMsgSpare6e) { uint32_t first, second; };
MSG_TO_SERVER(GAME, 0x6f, ItemMsgSpare6f) { uint32_t first, second; };
struct ItemMsgSparePair {
    uint8_t key;
    uint32_t value;
};
MSG_TO_SERVER(GAME, 0x71, ItemMsgSpare71) {
    uint8_t value;
    TMsgRecords<ItemMsgSparePair, 6> pairs;
};
MSG_TO_SERVER(GAME, 0x83, ItemMsgSpare83) { uint8_t value; };
MSG_TO_SERVER(GAME, 0x87, ItemMsgSpare87) { uint8_t first, second, third; };
