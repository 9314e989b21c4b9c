#include "Vq/Item/Cli/ItemCli.h"

#include "Engine/Text/Text.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Item/Cli/Assets.h"
#include "Vq/Item/Cli/ItemContext.h"
#include "Vq/Protocol/AgentDefs.h"

namespace {

const Item& Get(ItemId item) { return ItemContextGet().items.Get(item); }
ItemCodes GetCodes(ItemId item) { return Get(item).detail.codes; }

// `count` is the size of the table that the code's argument indexes. It also stands for none.
uint32_t GetRow(ItemId item, EItemMod mod, uint32_t count) {
    return std::min(ItemCodeFindArg(GetCodes(item), mod, count), count);
}

std::optional<uint32_t> GetDef(ItemId id, bool isLoot) {
    const Item* item = ItemContextGet().items.Find(id);
    if (!item || !item->IsDetailed() || bool(item->data.flags & ITEM_FLAG_LOOT_DEF) != isLoot)
        return std::nullopt;
    return item->detail.defId;
}

// `fitsCache` says that `style` has all flags of the cached names that affect the wanted text.
ItemNames GetNames(const Item& item, bool fitsCache, uint32_t style, uint32_t quantity, uint32_t level) {
    if (fitsCache && style <= ITEM_NAME_FULL && !quantity && !level && item.IsDetailed())
        return {item.detail.name, item.detail.singular, item.detail.tooltip};
    return item.Compose(style, quantity ? quantity : item.quantity, level);
}

bool HasAll(uint32_t style, uint32_t wanted) { return (style & wanted) == wanted; }
CodedView PickName(const ItemNames& names, uint32_t style) {
    return style & ITEM_NAME_WITH_QUANTITY ? names.name : names.singular;
}

CodedView AddOwnLines(CodedView tooltip, const Item& item, uint32_t style) {
    const auto add = [&](CodedView line) {
        tooltip = tooltip.IsEmpty() ? line : TextConcatCoded(TextConcatId(tooltip, TEXT_ID_LINE_BREAK), line);
    };
    if (style & ITEM_NAME_CUSTOM_TEXT && item.customText)
        add(TextEncodeId(TEXT_ITEM_CUSTOM_TEXT, *item.customText));
    if (style & ITEM_NAME_DEDICATION && item.data.flags & ITEM_FLAG_DEDICATED)
        add(TextEncodeId(TEXT_ITEM_DEDICATED));
    return tooltip;
}

ItemTexts ComposeRow(TextId name, EItemType type, uint32_t flags, ItemCodes codes, uint32_t style) {
    const ItemNames names =
        ItemNameCompose({.baseName = TextEncodeId(name == TEXT_ID_NONE ? TEXT_ID_UNKNOWN : name),
                         .type = type,
                         .style = style,
                         .flags = flags & ~ITEM_FLAG_SHOWS_VALUE,
                         .codes = codes});
    return {names.name, names.tooltip};
}

CItemInventories& Inventories() { return ItemContextGet().inventories; }
const ItemInventory& GetInventory(InventoryId id) {
    const ItemInventory* inventory = Inventories().Find(id);
    ASSERT(inventory);
    return *inventory;
}
const ItemBag* FindParent(ItemId item) { return Inventories().FindBag(Get(item).bagParent); }
const ItemBag* FindPlayerBag(uint32_t bagSlot) {
    ASSERT(bagSlot < ITEM_BAG_SLOTS);
    return Inventories().FindBagAt(Inventories().FindPlayer(), bagSlot);
}

}  // namespace

bool ItemCliValidate(ItemId item) { return ItemContextGet().items.Find(item); }
const ItemData& ItemCliGetData(ItemId item) { return Get(item).data; }
uint32_t ItemCliGetQuantity(ItemId item) { return Get(item).quantity; }
uint32_t ItemCliGetFormula(ItemId item) { return Get(item).formula; }
uint32_t ItemCliGetFormulaArg(ItemId item) { return Get(item).formulaArg; }
ECharProfession ItemCliGetProfession(ItemId item) { return Get(item).profession; }
bool ItemCliHasCustomText(ItemId item) { return Get(item).customText.has_value(); }
uint32_t ItemCliGetTypeClass(ItemId item) { return ItemTypeGetSlotBit(Get(item).data.type); }
std::optional<uint32_t> ItemCliGetItemDef(ItemId item) { return GetDef(item, false); }
std::optional<uint32_t> ItemCliGetLootDef(ItemId item) { return GetDef(item, true); }

bool ItemCliIsCustomizable(ItemId id) {
    const Item& item = Get(id);
    return item.quantity <= 1 && !item.customText && !(item.data.flags & ITEM_FLAG_NO_CUSTOMIZE);
}

bool ItemCliIsEquippable(ItemId item) {
    return ItemCliGetContainerBagSlot(item) != ITEM_BAG_SLOT_AUX && ItemCliGetTypeClass(item) &&
           Get(item).data.type != ITEM_TYPE_ANY_ARMOR;
}

ItemId ItemCliGetAgentItem(AgentId agent) {
    const auto [def, object] = AgentGetDef(agent);
    const ItemId item = def == VQ_AGENTDEF_ITEM && object ? static_cast<ItemAgent*>(object)->item : 0;
    return ItemCliValidate(item) ? item : 0;
}

std::optional<uint32_t> ItemCliGetComponents(ItemId item) {
    const ItemCode* code = ItemCodeFind(GetCodes(item), ITEM_MOD_DYE_MIX);
    if (!code || code->GetValue() >> 4 * ITEM_DYE_MIX_MAX) return std::nullopt;
    for (uint32_t rest = code->GetValue(); rest; rest >>= 4)
        if ((rest & 0xF) >= ITEM_COLORS) return std::nullopt;
    return code->GetValue();
}

uint32_t ItemCliGetDamageType(ItemId item) { return GetRow(item, ITEM_MOD_DAMAGE_TYPE, CHAR_DAMAGES); }
uint32_t ItemCliGetElement(ItemId item) { return GetRow(item, ITEM_MOD_ELEMENT, ITEM_ELEMENTS); }
EItemTool ItemCliGetTool(ItemId item) {
    return static_cast<EItemTool>(GetRow(item, ITEM_MOD_TOOL, ITEM_TOOLS));
}
uint32_t ItemCliGetUnlockCost(ItemId item) {
    return ItemCodeFindValue(GetCodes(item), ITEM_MOD_UNLOCK_COST, 0);
}
bool ItemCliIsCarriedInBothHands(ItemId item) {
    return ItemCodeFindValue(GetCodes(item), ITEM_MOD_CARRIED_IN_BOTH_HANDS, 0);
}

EItemType ItemCliGetUpgradeTargetType(ItemId item) {
    if (Get(item).data.type != ITEM_TYPE_COMPONENT) return ITEM_TYPE_NONE;
    return static_cast<EItemType>(GetRow(item, ITEM_MOD_UPGRADE_TARGET, ITEM_TYPES));
}

uint32_t ItemCliGetPvpItemIndex(ItemId item) {
    const uint32_t index = ItemCodeFindValue(GetCodes(item), ITEM_MOD_PVP_ITEM, 0);
    const bool isPvp = Get(item).data.flags & ITEM_FLAG_PVP;
    return isPvp && index < ITEM_PVP_ITEM_COUNT && ConstItemPvpGetItem(index).fileId ? index : 0;
}

bool ItemCliCanApplyComponent(ItemId baseItem, ItemId componentItem) {
    const Item &base = Get(baseItem), &component = Get(componentItem);
    return (component.profession == CHAR_PROFESSION_ANY || component.profession == base.profession) &&
           ItemComponentFits(component.data, component.detail.codes, base.data);
}

uint32_t ItemCliGetBook(ItemId item) {
    const uint32_t book = ItemCodeFindValue(GetCodes(item), ITEM_MOD_BOOK, ITEM_BOOKS);
    return book < ITEM_BOOKS ? ConstItemGetBook(book).book : ITEM_BOOKS;
}

uint32_t ItemCliGetBookPageMask(ItemId item) {
    const uint32_t book = ItemCliGetBook(item);
    const size_t pageCount = book == ITEM_BOOKS ? 0 : ConstItemGetBook(book).pages.size();
    return ItemCodeFindValue(GetCodes(item), ITEM_MOD_BOOK_PAGES, 0) & ((1u << pageCount) - 1);
}

const ItemBookPageTexts* ItemCliGetBookPageTexts(ItemId item, uint32_t page) {
    const auto& texts = ItemContextGet().bookTexts;
    const auto found = texts.find({ItemCliGetBook(item), page});
    return found == texts.end() ? nullptr : &found->second;
}

// Names

CodedView ItemCliGetName(ItemId item, uint32_t style, uint32_t quantity) {
    const bool fitsCache = HasAll(style, ITEM_NAME_COLORED | ITEM_NAME_WITH_QUANTITY);
    return PickName(GetNames(Get(item), fitsCache, style, quantity, 0), style);
}

ItemTexts ItemCliGetTexts(ItemId id, uint32_t style, uint32_t quantity, uint32_t level) {
    const Item& item = Get(id);
    const ItemNames names =
        GetNames(item, HasAll(style, ITEM_NAME_FULL & ~ITEM_NAME_WITH_QUANTITY), style, quantity, level);
    return {PickName(names, style), AddOwnLines(names.tooltip, item, style)};
}

CodedView ItemCliGetTooltip(ItemId id, uint32_t style, uint32_t level) {
    constexpr uint32_t CACHED =
        ITEM_NAME_COLORED | ITEM_NAME_CUSTOM_TEXT | ITEM_NAME_USAGE | ITEM_NAME_KIND | ITEM_NAME_VALUE;
    const Item& item = Get(id);
    return AddOwnLines(GetNames(item, HasAll(style, CACHED), style, 0, level).tooltip, item, style);
}

CodedView ItemCliGetElementName(uint32_t element) { return TextEncodeId(ConstItemGetElement(element).name); }

ItemTexts ItemCliPvpItemGetName(uint32_t pvpItemIndex, uint32_t style) {
    const ItemPvpItem& row = ConstItemPvpGetItem(pvpItemIndex);
    return ComposeRow(row.name, row.type, row.flags, row.codes, style);
}

ItemTexts ItemCliPvpUnlockGetDescription(uint32_t unlockIndex, uint32_t style, ItemCodes codes) {
    const ItemPvpUnlock& row = ConstItemPvpGetUnlock(unlockIndex);
    return ComposeRow(row.name, ITEM_TYPE_COMPONENT, row.flags, codes, style);
}

ItemRequirement ItemCliPvpItemGetInfo(uint32_t pvpItemIndex) {
    ItemRequirement requirement;
    for (const ItemCode code : ConstItemPvpGetItem(pvpItemIndex).codes) {
        if (code.GetMod() == ITEM_MOD_REQUIREMENT) return {code.GetA(), code.GetB(), true};
        if (code.GetMod() == ITEM_MOD_IF_ATTRIB) requirement = {code.GetA(), code.GetB()};
    }
    return requirement;
}

// Where an item is

bool ItemCliIsInInventory(ItemId item) { return Get(item).IsInInventory(); }
uint32_t ItemCliGetSlot(ItemId item) { return Get(item).slot; }
uint32_t ItemCliGetEquipSetMask(ItemId item) { return Inventories().GetSetMask(Get(item).id); }

InventoryId ItemCliGetInventoryOf(ItemId id) {
    const Item* item = ItemContextGet().items.Find(id);
    const ItemBag* bag =
        item ? Inventories().FindBag(item->bagParent ? item->bagParent : item->bag) : nullptr;
    return bag ? bag->inventory : 0;
}

uint32_t ItemCliGetContainerBagSlot(ItemId item) {
    const ItemBag* bag = FindParent(item);
    return bag ? bag->bagSlot : ITEM_BAG_SLOTS;
}

EItemEquipSlot ItemCliGetEquipSlot(ItemId item) {
    const ItemBag* bag = FindParent(item);
    return bag && bag->type == ITEM_BAG_TYPE_EQUIP ? static_cast<EItemEquipSlot>(Get(item).slot)
                                                   : ITEM_EQUIP_NONE;
}

ItemBagInUse ItemCliGetBagSlot(ItemId id) {
    const Item& item = Get(id);
    const ItemBag* bag = item.data.type == ITEM_TYPE_BAG ? Inventories().FindBag(item.bag) : nullptr;
    return bag ? ItemBagInUse{bag->bagSlot, bag->GetItemCount()} : ItemBagInUse{};
}

// Inventories

bool ItemCliInventoryValidate(InventoryId inventory) { return Inventories().Find(inventory); }

ItemEquipped ItemCliInventoryGetEquipped(InventoryId id, uint32_t equipSlot) {
    ASSERT(equipSlot < ITEM_EQUIP_SLOTS);
    const ItemInventory* inventory = Inventories().Find(id);
    return inventory ? Inventories().GetEquipped(*inventory, equipSlot) : ItemEquipped{};
}

TArray<ItemId> ItemCliCollectItemIds(InventoryId id, size_t maxCount) {
    const ItemInventory& inventory = GetInventory(id);
    TArray<ItemId> items;
    for (uint32_t bagSlot = 0; bagSlot <= ITEM_BAG_SLOTS; ++bagSlot) {
        const ItemBag* bag = Inventories().FindBagAt(&inventory, bagSlot);
        if (!bag || (bag->type != ITEM_BAG_TYPE_BASIC && bag->type != ITEM_BAG_TYPE_EQUIP)) continue;
        for (const ItemId item : bag->slots)
            if (item && items.Count() < maxCount) items.Add(item);
    }
    return items;
}

const ItemEquipSpec* ItemCliInventoryGetEquipSpec(InventoryId id) {
    const ItemInventory* inventory = Inventories().Find(id);
    return inventory && inventory->equipSpec ? &*inventory->equipSpec : nullptr;
}

static uint32_t GetOfPlayer(uint32_t ItemInventory::*field) {
    const ItemInventory* inventory = Inventories().FindPlayer();
    return inventory ? inventory->*field : 0;
}
InventoryId ItemCliGetPlayerInventoryId() { return GetOfPlayer(&ItemInventory::id); }
uint32_t ItemCliGetGold() { return GetOfPlayer(&ItemInventory::gold); }
uint32_t ItemCliGetStorageGold() { return GetOfPlayer(&ItemInventory::storageGold); }
uint32_t ItemCliGetActiveWeaponSet() { return Inventories().GetActiveSet(); }

uint32_t ItemCliGetStoragePaneCount() {
    uint32_t count = 0;
    for (uint32_t bagSlot = ITEM_BAG_SLOT_STORAGE_FIRST; bagSlot < ITEM_BAG_SLOTS; ++bagSlot)
        count += FindPlayerBag(bagSlot) != nullptr;
    return count;
}

ItemWeaponSet ItemCliGetWeaponSet(uint32_t set) {
    ASSERT(set < ITEM_PLAYER_EQUIP_SETS);
    ItemWeaponSet items = Inventories().GetSet(set);
    if (items.mainHand && Get(items.mainHand).data.flags & ITEM_FLAG_TWO_HANDED) items.offHand = 0;
    return items;
}

uint32_t ItemCliBagGetId(uint32_t bagSlot) {
    const ItemBag* bag = bagSlot == ITEM_BAG_SLOT_ANY ? nullptr : FindPlayerBag(bagSlot);
    return bag ? bag->id : 0;
}

ItemId ItemCliBagGetItemId(uint32_t bagSlot) {
    const ItemBag* bag = FindPlayerBag(bagSlot);
    return bag ? bag->item : 0;
}

uint32_t ItemCliBagGetItemCount(uint32_t bagSlot) {
    const ItemBag* bag = FindPlayerBag(bagSlot);
    return bag ? bag->GetItemCount() : 0;
}

std::span<const ItemId> ItemCliBagGetItems(uint32_t bagSlot) {
    const ItemBag* bag = FindPlayerBag(bagSlot);
    return bag ? bag->slots : std::span<const ItemId>();
}

uint32_t ItemCliBagGetSlotCount(uint32_t bagSlot) {
    return static_cast<uint32_t>(ItemCliBagGetItems(bagSlot).size());
}

ItemId ItemCliFindNextByDef(uint32_t defId, ItemId prevItem) {
    bool hasBegun = !prevItem;
    for (uint32_t bagSlot = 0; ItemCliIsBasicBagSlot(bagSlot); ++bagSlot)
        for (const ItemId item : ItemCliBagGetItems(bagSlot)) {
            if (item && hasBegun && Get(item).IsDetailed() && Get(item).detail.defId == defId) return item;
            hasBegun |= item == prevItem;
        }
    return 0;
}
