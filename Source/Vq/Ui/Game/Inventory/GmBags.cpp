// The player's bags in the game view: items that are moved or picked up, and the windows that open for them.
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/ItemParts/GmItemActions.h"
#include "Vq/Ui/Game/ItemParts/GmSplit.h"
#include "Vq/Ui/Game/ItemParts/VnBagPref.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Icons/UiIcon.h"

namespace {

void OnMove(IGmView& view, const UiItemMove& move) {
    if (!ItemCliValidate(move.item)) return;
    // A single item needs no question.
    const uint32_t quantity = ItemCliGetQuantity(move.item);
    if (!move.asksQuantity || quantity < 2)
        return GmItemMoveToBag(move.item, quantity, move.bagSlot, move.slot);
    const FrameId prompt = view.children.ReplaceWithWindow(
        CONTROL_MOVE_QUANTITY, GmItemSplitProc({move.item, TEXT_MOVE_HOW_MANY, TEXT_MOVE}),
        FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
    FrameSetUserData(prompt, move);
}

// Opens the inventory for a new player's first item, to show where it went.
void OnPickedUp(IGmView& view, ItemId item) {
    if (!PrefGetFlag(PREF_FLAG_HINT_INVENTORY) || !ItemCliValidate(item)) return;
    if (MissionCliGetMissionWorld() == WORLD_OF_BEGINNERS) {
        const EItemType type = ItemCliGetData(item).type;
        if (type == ITEM_TYPE_BUNDLE || type == ITEM_TYPE_GOLD) return;
        GmSend(view.OpenDialog(DLG_INVENTORY), INV_MSG_SHOW_BAG, 0);
    }
    PrefSetFlag(PREF_FLAG_HINT_INVENTORY, false);
}

void OnBagAdded(const UiBagAdded& bag) {
    if (const EPrefFlag pref = VnBagGetShowPref(bag.bagSlot); pref != PREF_FLAGS) PrefSetFlag(pref, true);
}

void JoinWindows(IGmView& view) {
    view.On(DLG_INVENTORY, INV_NOTIFY_CLOSE_ALL_BAGS, [&] { view.CloseDialog(DLG_INV_AGGREGATE); });
    view.On(DLG_INVENTORY, INV_NOTIFY_ARE_ALL_BAGS_OPEN,
            [&](bool& areOpen) { areOpen = view.children.Has(DLG_INV_AGGREGATE); });
    view.On(DLG_INVENTORY, INV_NOTIFY_TOGGLE_EQUIP_SETS, [&] { view.ToggleDialog(DLG_INV_EQUIP_SET); });
    view.On(DLG_INVENTORY, INV_NOTIFY_TOGGLE_PVP_ITEMS, [&] {
        if (GmApiCanMakePvpItems()) view.ToggleDialog(DLG_PVP_ITEM_CREATE);
    });
    view.On(DLG_INV_AGGREGATE, FRAME_NOTIFY_CREATED,
            [&] { view.children.Send(DLG_INVENTORY, INV_MSG_ALL_BAGS_OPENED); });
    view.On(DLG_INV_AGGREGATE, FRAME_NOTIFY_DESTROYED, [&] {
        if (NetGameClientPlatformIsSteamDeck() && view.children.Has(DLG_INVENTORY))
            return view.CloseDialog(DLG_INVENTORY);
        view.children.Send(DLG_INVENTORY, INV_MSG_ALL_BAGS_CLOSED);
    });
}

}  // namespace

void GmBagsJoin(IGmView& view) {
    view.On(UI_MSG_BAG_ADDED, OnBagAdded);
    view.On(UI_MSG_ITEM_PICKED_UP, [&](ItemId item) { OnPickedUp(view, item); });
    view.On(UI_MSG_ITEM_OUT_OF_BAG, [](const UiItemInBag& gone) { UiIconDropItem(gone.item); });
    view.On(UI_MSG_ITEM_DELETED, UiIconDropItem);
    view.On(UI_MSG_ITEM_CHANGED, UiIconReleaseItem);
    view.On(UI_MSG_ITEM_FILES_ARRIVED, UiIconReleaseItem);

    view.On(UI_MSG_ITEM_USE_ON_AGENT,
            [](const UiItemUseOnAgent& use) { GmItemUseOnAgent(use.item, use.agent); });
    view.On(UI_MSG_ITEM_MOVE, [&](const UiItemMove& move) { OnMove(view, move); });
    view.On(CONTROL_MOVE_QUANTITY, SPLIT_NOTIFY_CHOSEN, [&](const GmSplitResult& split) {
        const auto move = FrameGetUserData<UiItemMove>(view.children.Get(CONTROL_MOVE_QUANTITY));
        GmItemMoveToBag(split.item, split.quantity, move.bagSlot, move.slot);
    });
    JoinWindows(view);
}
