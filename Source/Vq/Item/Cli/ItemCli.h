// The item client: what the game server has said about items, bags and gold, and the player's commands. It
// tells the interface of changes (UiMsgItem.h). A command only asks: things change when the server answers.
//
//     if (ItemCliValidate(item)) CtlTextSetCodedText(label, ItemCliGetName(item, ITEM_NAME_FULL));
//     ItemCliMoveItem(item, ITEM_BAG_SLOT_ANY, ITEM_SLOT_ANY);
//
// The state belongs to the current context, on the interactive thread. An id must name an item or inventory
// unless a function says otherwise. The server may take an item's details back at any time: then the item has
// no codes, and "?" as its name. References and texts are valid until the next message or the end of the
// frame.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Item/ItemName.h"
#include "Vq/Item/ItemType.h"

// Gives the state to each context that is made afterwards, and message handlers to the game channel. Call it
// at start-up, where agents are registered.
void ItemCliRegister();
// Call it when the player leaves a game.
void ItemCliReset();
// From now until the reset, UI_MSG_ITEM_FILES_ARRIVED follows the download of an item's files.
void ItemCliFileTableSetNotify();
// `onChange` is called with each item whose data change: the composites keep copies of them. May be null.
using ItemChangeFunc = void (*)(ItemId item);
void ItemCliSetOnChange(ItemChangeFunc onChange);

// Items

bool ItemCliValidate(ItemId item);  // takes any id
const ItemData& ItemCliGetData(ItemId item);
uint32_t ItemCliGetQuantity(ItemId item);
uint32_t ItemCliGetFormula(ItemId item);     // ITEM_FORMULAS for none
uint32_t ItemCliGetFormulaArg(ItemId item);  // multiplies the formula's materials
ECharProfession ItemCliGetProfession(ItemId item);
bool ItemCliHasCustomText(ItemId item);
bool ItemCliIsCustomizable(ItemId item);
bool ItemCliIsEquippable(ItemId item);
uint32_t ItemCliGetTypeClass(ItemId item);  // the bit of the equipment slot for the item's type
// An item has either an item definition or a loot definition. Both functions take any id.
std::optional<uint32_t> ItemCliGetItemDef(ItemId item);
std::optional<uint32_t> ItemCliGetLootDef(ItemId item);
// The item that an agent on the ground stands for; 0 for any other agent, or if the item has been deleted.
ItemId ItemCliGetAgentItem(AgentId agent);

// Properties from the item's codes. A value outside its table counts as none.
std::optional<uint32_t> ItemCliGetComponents(ItemId item);  // a dye's colours, one in each nibble
uint32_t ItemCliGetDamageType(ItemId item);                 // CHAR_DAMAGES for none
uint32_t ItemCliGetElement(ItemId item);                    // ITEM_ELEMENTS for none
bool ItemCliIsCarriedInBothHands(ItemId item);              // for a bundle
EItemType ItemCliGetUpgradeTargetType(ItemId item);
EItemTool ItemCliGetTool(ItemId item);
uint32_t ItemCliGetUnlockCost(ItemId item);
uint32_t ItemCliGetPvpItemIndex(ItemId item);  // 0 for none
bool ItemCliCanApplyComponent(ItemId baseItem, ItemId componentItem);

uint32_t ItemCliGetBook(ItemId item);  // ITEM_BOOKS for none
uint32_t ItemCliGetBookPageMask(ItemId item);
struct ItemBookPageTexts {
    CodedString title, titleWhileMissing, body, cipher;
};
const ItemBookPageTexts* ItemCliGetBookPageTexts(ItemId item, uint32_t page);  // null when none have come

// Names. The styles are those of EItemNameStyle. A quantity of 0 stands for the item's own.

struct ItemTexts {
    CodedView name;
    CodedView tooltip;  // may be empty
};
CodedView ItemCliGetName(ItemId item, uint32_t style, uint32_t quantity = 0);
ItemTexts ItemCliGetTexts(ItemId item, uint32_t style, uint32_t quantity = 0, uint32_t level = 0);
CodedView ItemCliGetTooltip(ItemId item, uint32_t style, uint32_t level = 0);
CodedView ItemCliGetElementName(uint32_t element);

ItemTexts ItemCliPvpItemGetName(uint32_t pvpItemIndex, uint32_t style);
ItemTexts ItemCliPvpUnlockGetDescription(uint32_t unlockIndex, uint32_t style, ItemCodes codes);
struct ItemRequirement {
    uint32_t attribute = ATTRIB_NONE, rank = 0;
    bool isOfItem = false;  // not only of one of its modifiers
};
ItemRequirement ItemCliPvpItemGetInfo(uint32_t pvpItemIndex);

// Where an item is

bool ItemCliIsInInventory(ItemId item);
InventoryId ItemCliGetInventoryOf(ItemId item);    // takes any id; 0 for none
uint32_t ItemCliGetContainerBagSlot(ItemId item);  // the bag that holds the item, or ITEM_BAG_SLOTS
uint32_t ItemCliGetSlot(ItemId item);              // the slot in that bag
EItemEquipSlot ItemCliGetEquipSlot(ItemId item);   // ITEM_EQUIP_NONE unless it is worn
uint32_t ItemCliGetEquipSetMask(ItemId item);      // a bit for each weapon set that has it
struct ItemBagInUse {
    uint32_t bagSlot = ITEM_BAG_SLOTS, itemCount = 0;
};
ItemBagInUse ItemCliGetBagSlot(ItemId item);  // for an item that is itself a bag

// Any inventory

struct ItemEquipped {
    ItemId item = 0;
    bool isVisible = false;  // false while put away for a bundle or a two-handed weapon
};
bool ItemCliInventoryValidate(InventoryId inventory);                                 // takes any id
ItemEquipped ItemCliInventoryGetEquipped(InventoryId inventory, uint32_t equipSlot);  // takes any id
// The items in the inventory's basic bags, then those that are worn.
TArray<ItemId> ItemCliCollectItemIds(InventoryId inventory, size_t maxCount = SIZE_MAX);
// Takes any id. Null until the answer to ItemCliRequestEquipSpec has come.
const ItemEquipSpec* ItemCliInventoryGetEquipSpec(InventoryId inventory);

// The player's inventory. The server may take it away: then there are no bags, items or gold.

InventoryId ItemCliGetPlayerInventoryId();  // 0 without one
inline bool ItemCliHasPlayerInventory() { return ItemCliGetPlayerInventoryId() != 0; }
uint32_t ItemCliGetGold();
uint32_t ItemCliGetStorageGold();
uint32_t ItemCliGetStoragePaneCount();

struct ItemWeaponSet {
    ItemId mainHand = 0, offHand = 0;  // no off hand beside a two-handed weapon
};
uint32_t ItemCliGetActiveWeaponSet();
ItemWeaponSet ItemCliGetWeaponSet(uint32_t set);

// All return 0 or nothing for a bag slot without a bag.
uint32_t ItemCliBagGetId(uint32_t bagSlot);  // also takes ITEM_BAG_SLOT_ANY
ItemId ItemCliBagGetItemId(uint32_t bagSlot);
uint32_t ItemCliBagGetItemCount(uint32_t bagSlot);
uint32_t ItemCliBagGetSlotCount(uint32_t bagSlot);
std::span<const ItemId> ItemCliBagGetItems(uint32_t bagSlot);  // indexed by slot
constexpr bool ItemCliIsBasicBagSlot(uint32_t bagSlot) { return bagSlot <= ITEM_BAG_SLOT_BASIC_LAST; }
// Goes through the basic bags: start with a previous item of 0, and end at a result of 0.
ItemId ItemCliFindNextByDef(uint32_t defId, ItemId prevItem);

// Commands. Bag slots may be ITEM_BAG_SLOT_ANY, and slots ITEM_SLOT_ANY.

// Return false, and send nothing, if the item is there already, or there is no such bag or no room.
bool ItemCliMoveItem(ItemId item, uint32_t bagSlot, uint32_t slot);
bool ItemCliMoveItemQuantity(ItemId item, uint32_t quantity, uint32_t bagSlot, uint32_t slot);
void ItemCliDestroyItem(ItemId item);
void ItemCliAcceptAll(uint32_t bagSlot = ITEM_BAG_SLOT_AUX);
void ItemCliSetGold(uint32_t gold, uint32_t storageGold);

void ItemCliEquipBag(ItemId bagItem, uint32_t bagSlot);
void ItemCliUnequipBag(ItemId bagItem, uint32_t bagSlot, uint32_t slot);
void ItemCliSwapBags(uint32_t bagSlot, uint32_t otherBagSlot);

void ItemCliUseItem(ItemId item);
void ItemCliOpenItem(ItemId item);  // as a double click does
void ItemCliApplyKit(ItemId kit, ItemId target);
void ItemCliUseTome(ItemId tome, uint32_t skill);
void ItemCliDyeItem(ItemId target, std::span<const ItemId> dyes);  // one to ITEM_DYE_MIX_MAX

void ItemCliBookAction(ItemId book);
void ItemCliBookAddPage(ItemId book, ItemId pageItem, uint32_t page);
void ItemCliBookTakePage(ItemId book, uint32_t page, uint32_t bagSlot, uint32_t slot);

// Salvaging: UI_MSG_SALVAGE_OFFER answers ItemCliSalvageItem, and the server then waits for one of the next
// three. It waits for ItemCliSalvageContinue after UI_MSG_SALVAGE_DONE and UI_MSG_SALVAGE_FAILED.
void ItemCliSalvageItem(InventoryId targetInventory, ItemId kit, ItemId target);
void ItemCliSalvageMaterials();
void ItemCliSalvageComponent(uint32_t place);
void ItemCliSalvageCancel();
void ItemCliSalvageContinue();

// Upgrading: UI_MSG_UPGRADE_OFFER answers ItemCliSelectUpgradeTarget, and UI_MSG_UPGRADE_READY answers
// ItemCliApplyUpgrade. Then confirm or cancel.
void ItemCliSelectUpgradeTarget(InventoryId targetInventory, ItemId target);
void ItemCliApplyUpgrade(uint32_t choice, ItemId upgrade);
void ItemCliUpgradeConfirm();
void ItemCliUpgradeCancel();

// While a character is being made.
void ItemCliSendEquipColor(uint32_t equipSlot, uint32_t color);
// UI_MSG_PVP_LOADOUT follows.
void ItemCliRequestEquipSpec(InventoryId inventory);
// The new item goes into the bags if `equipSlot` is ITEM_EQUIP_NONE.
void ItemCliPvpItemCreate(InventoryId inventory, uint32_t pvpItemIndex, std::span<const uint32_t> unlockIds,
                          uint32_t color, uint32_t equipSlot, uint8_t option);
