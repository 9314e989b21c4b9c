// What the player carries and wears.
//
//     const ItemId dye = GiveItem(stage, WareOfRow(WARE_DYE, color));
#pragma once

#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

// Into his bags. 0 when they have no room.
inline ItemId GiveItem(CPlayStage& stage, const Ware& ware) {
    const auto& placed = stage.ui.Spy(UI_MSG_ITEM_IN_BAG);
    ItemsGive(stage.client.GetPlayer(), {ware});
    stage.Wait(0.3f);
    return placed.empty() ? 0 : placed.back().item;
}

inline ItemId GetWorn(EItemEquipSlot slot) {
    return ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item;
}
