// What the player carries and wears.
//
//     const ItemId dye = GiveItem(stage, WareOfRow(WARE_DYE, color));
#pragma once

#include "Engine/Controls/Ctl.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

// Into his bags. 0 when they have no room.
inline ItemId GiveItem(CPlayStage& stage, const Ware& ware) {
    const auto& placed = stage.ui.Spy(UI_MSG_ITEM_IN_BAG);
    ItemsGive(stage.client.GetPlayer(), {ware});
    stage.Wait(0.3f);
    return placed.empty() ? 0 : placed.back().item;
}

// The place that shows it, in any window.
inline FrameId FindPlaceOf(ItemId item, FrameId parent = FrameGetRoot()) {
    for (const FrameId child : CtlGetChildren(parent)) {
        if (!FrameIsVisible(child)) continue;
        if (FrameHasClass(child, InvSlotProc) && FrameSendMsg(child, GM_CTL_ITEM_MSG_GET_ID) == item)
            return child;
        if (const FrameId found = FindPlaceOf(item, child)) return found;
    }
    return {};
}

inline ItemId GetWorn(EItemEquipSlot slot) {
    return ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item;
}
