// The item client alone in a context, and what must hold of it whatever a server says.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Text/Text.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/ItemMsg.h"

class CItemStage {
public:
    static ItemMsgUpdate Describe(ItemId item, EItemType type, uint32_t flags = 0) {
        constexpr FileId MODEL = 77;
        return {item,
                {MODEL, type, 0, 0, 0, 0, flags, 10},
                {item, 1, TextEncodeId(TEXT_ID_UNKNOWN).GetWords(), {}}};
    }

private:
    PropContext m_context{(TextContextRegister(), AgentContextRegister(), ItemCliRegister(), true)};
    const CPropScope m_scope{&m_context};
};

// Items and the player's slots name each other, and weapon sets name items that exist.
inline bool ItemStageIsSound(ItemId lastItem) {
    const InventoryId own = ItemCliGetPlayerInventoryId();
    for (uint32_t bagSlot = 0; bagSlot < ITEM_BAG_SLOTS; ++bagSlot) {
        const ItemId bagItem = ItemCliBagGetItemId(bagSlot);
        if (bagItem && (!ItemCliValidate(bagItem) || ItemCliGetInventoryOf(bagItem) != own)) return false;
        for (uint32_t slot = 0; const ItemId item : ItemCliBagGetItems(bagSlot)) {
            if (item && (ItemCliGetContainerBagSlot(item) != bagSlot || ItemCliGetSlot(item) != slot))
                return false;
            ++slot;
        }
    }
    for (ItemId item = 1; item <= lastItem; ++item) {
        if (!ItemCliValidate(item)) continue;
        const InventoryId inventory = ItemCliGetInventoryOf(item);
        const uint32_t bagSlot = ItemCliGetContainerBagSlot(item), equipSlot = ItemCliGetEquipSlot(item);
        if (ItemCliIsInInventory(item) != ItemCliInventoryValidate(inventory)) return false;
        if (equipSlot != ITEM_EQUIP_NONE && ItemCliInventoryGetEquipped(inventory, equipSlot).item != item)
            return false;
        if (inventory == own && bagSlot < ITEM_BAG_SLOTS &&
            ItemCliBagGetItems(bagSlot)[ItemCliGetSlot(item)] != item)
            return false;
    }
    for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
        for (const ItemId item : {ItemCliGetWeaponSet(set).mainHand, ItemCliGetWeaponSet(set).offHand})
            if (item && !(ItemCliValidate(item) && ItemCliGetEquipSetMask(item) & 1 << set)) return false;
    return true;
}
