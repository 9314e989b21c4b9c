#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

struct UpgradeTexts {
    EItemType type;
    TextId prefix, suffix;
};
constexpr UpgradeTexts UPGRADE_TEXTS[] = {
    {ITEM_TYPE_HAMMER, TEXT_UPGRADE_HAMMER_PREFIX, TEXT_UPGRADE_HAMMER_SUFFIX},
    {ITEM_TYPE_BOW, TEXT_UPGRADE_BOW_PREFIX, TEXT_UPGRADE_BOW_SUFFIX},
    {ITEM_TYPE_GLAIVE, TEXT_UPGRADE_GLAIVE_PREFIX, TEXT_UPGRADE_GLAIVE_SUFFIX},
    {ITEM_TYPE_STAFF, TEXT_UPGRADE_STAFF_PREFIX, TEXT_UPGRADE_STAFF_SUFFIX},
    {ITEM_TYPE_SWORD, TEXT_UPGRADE_SWORD_PREFIX, TEXT_UPGRADE_SWORD_SUFFIX},
    {ITEM_TYPE_KNIVES, TEXT_UPGRADE_KNIVES_PREFIX, TEXT_UPGRADE_KNIVES_SUFFIX},
    {ITEM_TYPE_FLAIL, TEXT_UPGRADE_FLAIL_PREFIX, TEXT_UPGRADE_FLAIL_SUFFIX},
    {ITEM_TYPE_JAVELIN, TEXT_UPGRADE_JAVELIN_PREFIX, TEXT_UPGRADE_JAVELIN_SUFFIX},
    {ITEM_TYPE_FOCUS, TEXT_ID_NONE, TEXT_UPGRADE_FOCUS_SUFFIX},
    {ITEM_TYPE_ROD, TEXT_ID_NONE, TEXT_UPGRADE_ROD_SUFFIX},
    {ITEM_TYPE_SHIELD, TEXT_ID_NONE, TEXT_UPGRADE_SHIELD_SUFFIX},
};
constexpr EItemType ARMOR_TYPES[] = {ITEM_TYPE_ANY_ARMOR, ITEM_TYPE_BOOTS, ITEM_TYPE_CHEST,
                                     ITEM_TYPE_GLOVES,    ITEM_TYPE_HELM,  ITEM_TYPE_LEGS};

}  // namespace

InventoryId GmItemGetAgentInventory(AgentId agent) {
    if (agent == CharCliAgentGetControlled()) return ItemCliGetPlayerInventoryId();
    const CharHero* hero = CharCliHeroFind(agent);
    return hero ? hero->inventory : 0;
}

AgentId GmItemGetInventoryAgent(InventoryId inventory) {
    if (!inventory) return 0;
    if (inventory == ItemCliGetPlayerInventoryId()) return CharCliAgentGetControlled();
    for (const CharHero& hero : CharCliGetHeroes())
        if (hero.inventory == inventory) return hero.agent;
    return 0;
}

bool GmDyeIsDyeable(ItemId item) {
    if (!ItemCliValidate(item)) return false;
    const ItemData& data = ItemCliGetData(item);
    const AgentId own = CharCliAgentGetControlled();
    return !(data.flags & ITEM_FLAG_NO_DYE) && data.type != ITEM_TYPE_DYE && own &&
           GmItemGetInventoryAgent(ItemCliGetInventoryOf(item)) == own;
}

bool GmItemHasMaterials(ItemId item) {
    return ItemCliGetFormula(item) != ITEM_FORMULAS &&
           !(ItemCliGetData(item).flags & (ITEM_FLAG_BOUND | ITEM_FLAG_NO_SALVAGE));
}

bool GmItemIsSpareBag(ItemId bag) {
    const ItemBagInUse use = ItemCliGetBagSlot(bag);
    return use.bagSlot != ITEM_BAG_SLOT_BASIC_FIRST && !use.itemCount;
}

bool GmItemIsInUse(ItemId item) {
    return ItemCliGetEquipSlot(item) != ITEM_EQUIP_NONE || ItemCliGetEquipSetMask(item);
}

bool GmItemIsDear(ItemId item) {
    return GmItemIsInUse(item) || ItemCliHasCustomText(item) ||
           ItemCliGetData(item).flags & (ITEM_FLAG_UNIQUE | ITEM_FLAG_RARE);
}

TextId GmApiGetItemTypeText(uint32_t itemType, uint32_t itemFlags) {
    if (itemFlags & ITEM_FLAG_INSCRIPTION) return TEXT_UPGRADE_INSCRIPTION;
    const bool isPrefix = itemFlags & ITEM_FLAG_PREFIX;
    if (std::ranges::count(ARMOR_TYPES, itemType))
        return isPrefix ? TEXT_UPGRADE_ARMOR_PREFIX : TEXT_UPGRADE_ARMOR_SUFFIX;
    const auto row = std::ranges::find(UPGRADE_TEXTS, itemType, &UpgradeTexts::type);
    if (row == std::end(UPGRADE_TEXTS)) return TEXT_ID_NONE;
    if (isPrefix && row->prefix != TEXT_ID_NONE) return row->prefix;
    return itemFlags & ITEM_FLAG_SUFFIX ? row->suffix : TEXT_ID_NONE;
}
