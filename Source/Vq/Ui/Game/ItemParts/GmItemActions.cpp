#include "Vq/Ui/Game/ItemParts/GmItemActions.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

void GmItemUseOnAgent(ItemId item, AgentId agent) {
    const bool isOwn = agent && agent == CharCliAgentGetControlled();
    if (!ItemCliValidate(item) || (!isOwn && !CharCliHeroFind(agent))) return;
    UiPlaySound(SOUND_ITEM_WORN);
    isOwn ? CharCliItemUse(item) : CharCliItemUseOnHero(agent, item);
}

void GmItemMoveToBag(ItemId item, uint32_t quantity, uint32_t bagSlot, uint32_t slot) {
    if (!ItemCliValidate(item) || !quantity || (bagSlot >= ITEM_BAG_SLOTS && bagSlot != ITEM_BAG_SLOT_ANY))
        return;
    const uint32_t total = ItemCliGetQuantity(item);
    if (const EItemEquipSlot worn = ItemCliGetEquipSlot(item); worn != ITEM_EQUIP_NONE) {
        if (quantity == total)
            GmItemUnequipToBag(GmItemGetInventoryAgent(ItemCliGetInventoryOf(item)), worn, bagSlot, slot);
        return;
    }
    if (const ItemBagInUse bag = ItemCliGetBagSlot(item); bag.bagSlot != ITEM_BAG_SLOTS) {
        // A bag can't be put into itself.
        if (!bag.itemCount && bag.bagSlot != bagSlot) ItemCliUnequipBag(item, bagSlot, slot);
    } else if (quantity == total) {
        ItemCliMoveItem(item, bagSlot, slot);
    } else {
        ItemCliMoveItemQuantity(item, quantity, bagSlot, slot);
    }
}

void GmItemUnequipToBag(AgentId agent, EItemEquipSlot equipSlot, uint32_t bagSlot, uint32_t slot) {
    const bool isOwn = agent && agent == CharCliAgentGetControlled();
    if (!isOwn && !CharCliHeroFind(agent)) return;
    UiPlaySound(SOUND_ITEM_MOVED);
    const uint32_t bag = ItemCliBagGetId(bagSlot);
    isOwn ? CharCliItemUnequip(equipSlot, bag, slot) : CharCliHeroItemUnequip(agent, equipSlot, bag, slot);
}
