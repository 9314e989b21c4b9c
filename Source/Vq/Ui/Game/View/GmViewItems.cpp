// Items, merchants and trades. Where the server waits for an answer and the window for it is missing, it gets
// a refusal.
#include "Vq/Ui/Game/View/GmViewItems.h"

#include "Base/Rtl/Time.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Icons/UiIcon.h"

namespace {

constexpr uint32_t INVENTORY = DialogGetCode(DLG_INVENTORY), TRADE = DialogGetCode(DLG_TRADE);
constexpr uint32_t MODAL = FRAME_STYLE_POPUP | FRAME_STYLE_MODAL;

// Those who are asked to drop something around a trade are often being cheated.
constexpr uint32_t AFTER_TRADE_MS = 60'000;

CodedView GetName(ItemId item) { return ItemCliGetName(item, 0); }

void ListenToDrops(GmView& view) {
    view.On(CONTROL_CONFIRM_DROP, DLG_MSG_NOTIFY_YES, [&] {
        const ItemId item = FrameGetUserData<ItemId>(view.children.Get(CONTROL_CONFIRM_DROP));
        if (ItemCliValidate(item)) CharCliDropItem(item);
    });
    view.On(CONTROL_DROP_GOLD, SPLIT_NOTIFY_CHOSEN, [](const GmSplitResult& split) {
        if (split.quantity) CharCliDropGold(split.quantity);
    });
    view.On(CONTROL_DROP_QUANTITY, SPLIT_NOTIFY_CHOSEN, [](const GmSplitResult& split) {
        if (ItemCliValidate(split.item)) CharCliDropItem(split.item, split.quantity);
    });
}

void MoveItem(GmView& view, const UiItemMove& move) {
    if (!ItemCliValidate(move.item)) return;
    if (!move.asksQuantity) return view.panels.moveItem(move, ItemCliGetQuantity(move.item));
    const GmChild prompt = view.panels.split({move.item, TEXT_MOVE_HOW_MANY, TEXT_MOVE});
    if (const FrameId frame = view.children.ReplaceWithWindow(CONTROL_MOVE_QUANTITY, prompt, MODAL))
        FrameSetUserData(frame, move);
}

// The first thing that a new player picks up shows him where it went.
void OnPickedUp(GmView& view, ItemId item) {
    constexpr uint32_t firstWorld = 1;
    if (!PrefGetFlag(PREF_FLAG_HINT_INVENTORY) || !GmViewHasDialog(view, DLG_INVENTORY) ||
        !ItemCliValidate(item))
        return;
    if (MissionCliGetMissionWorld() == firstWorld) {
        const EItemType type = ItemCliGetData(item).type;
        if (type == ITEM_TYPE_BUNDLE || type == ITEM_TYPE_GOLD) return;
        GmSend(GmViewOpenDialog(view, DLG_INVENTORY), INV_MSG_SHOW_BAG, 0);
    }
    PrefSetFlag(PREF_FLAG_HINT_INVENTORY, false);
}

void OnBagAdded(const UiBagAdded& bag) {
    if (bag.bagSlot == ITEM_BAG_SLOT_BASIC_LAST) PrefSetFlag(PREF_FLAG_MERCHANT_BAG_4, true);
    if (bag.bagSlot < ITEM_BAG_SLOT_BASIC_LAST)
        PrefSetFlag(EPrefFlag{PREF_FLAG_MERCHANT_BAG_0 + bag.bagSlot}, true);
}

void OpenBook(GmView& view, const UiBookOpen& book) {
    GmViewCloseNpcDialogs(view);
    if (!view.children.Has(CONTROL_BOOK) &&
        view.children.Create(CONTROL_BOOK, view.panels.book(), {FRAME_STYLE_POPUP, 0, u"Book"}))
        FrameSetForm(view.frame, u"GmView");
    view.children.Send(CONTROL_BOOK, BOOK_MSG_OPEN, book);
}

void ListenToInventory(GmView& view) {
    view.On(UI_MSG_BAG_ADDED, OnBagAdded);
    view.On(UI_MSG_ITEM_PICKED_UP, [&](ItemId item) { OnPickedUp(view, item); });
    view.On(UI_MSG_ITEM_OUT_OF_BAG, [](const UiItemInBag& gone) { UiIconDropItem(gone.item); });
    view.On(UI_MSG_ITEM_DELETED, UiIconDropItem);
    view.On(UI_MSG_ITEM_CHANGED, UiIconReleaseItem);
    view.On(UI_MSG_ITEM_FILES_ARRIVED, UiIconReleaseItem);
    view.On(UI_MSG_ITEM_BOOK_OPEN, [&](const UiBookOpen& book) { OpenBook(view, book); });
    view.On(UI_MSG_ITEM_USE_ON_AGENT,
            [&](const UiItemUseOnAgent& use) { view.panels.useItemOnAgent(use.item, use.agent); });
    view.On(UI_MSG_ITEM_MOVE, [&](const UiItemMove& move) { MoveItem(view, move); });
    view.On(CONTROL_MOVE_QUANTITY, SPLIT_NOTIFY_CHOSEN, [&](const GmSplitResult& split) {
        if (ItemCliValidate(split.item))
            view.panels.moveItem(FrameGetUserData<UiItemMove>(view.children.Get(CONTROL_MOVE_QUANTITY)),
                                 split.quantity);
    });

    constexpr uint32_t allBags = DialogGetCode(DLG_INV_AGGREGATE);
    view.On(INVENTORY, INV_NOTIFY_CLOSE_ALL_BAGS, [&] { GmViewCloseDialog(view, DLG_INV_AGGREGATE); });
    view.On(INVENTORY, INV_NOTIFY_ARE_ALL_BAGS_OPEN,
            [&](bool& areOpen) { areOpen = view.children.Has(allBags); });
    view.On(INVENTORY, INV_NOTIFY_TOGGLE_EQUIP_SETS, [&] { GmViewToggleDialog(view, DLG_INV_EQUIP_SET); });
    view.On(INVENTORY, INV_NOTIFY_TOGGLE_PVP_ITEMS, [&] { GmViewTogglePvpItems(view); });
    view.On(allBags, FRAME_NOTIFY_CREATED, [&] { view.children.Send(INVENTORY, INV_MSG_ALL_BAGS_OPENED); });
    view.On(allBags, FRAME_NOTIFY_DESTROYED, [&] {
        if (NetGameClientPlatformIsSteamDeck() && DialogGetFrame(view, DLG_INVENTORY))
            return GmViewCloseDialog(view, DLG_INVENTORY);
        view.children.Send(INVENTORY, INV_MSG_ALL_BAGS_CLOSED);
    });
}

void OnSalvageOffer(GmView& view, const UiItemOffer& offer) {
    if (!ItemCliValidate(offer.item) || !ItemCliValidate(view.salvage.kit)) return ItemCliSalvageCancel();
    const uint32_t flags = ItemCliGetData(offer.item).flags;
    const bool hasMaterials =
        ItemCliGetFormula(offer.item) != ITEM_FORMULAS && !(flags & (ITEM_FLAG_BOUND | ITEM_FLAG_NO_SALVAGE));
    const bool hasUpgrades = flags & ITEM_FLAGS_UPGRADED,
               isPrecious = flags & (ITEM_FLAG_RARE | ITEM_FLAG_UNCOMMON);
    if (!hasMaterials && !hasUpgrades) {
        CommCliPostCodedText(COMM_TYPE_ERROR, TextEncodeId(TEXT_CANNOT_SALVAGE));
        return ItemCliSalvageCancel();
    }
    const bool takesUpgrades = ItemCliGetTool(view.salvage.kit) != ITEM_TOOL_SALVAGE;
    if (!isPrecious && !(takesUpgrades && hasUpgrades))
        ItemCliSalvageMaterials();
    else if (!takesUpgrades)
        GmViewAsk(view, CONTROL_CONFIRM_SALVAGE, TextEncodeId(TEXT_SALVAGE_PRECIOUS, GetName(offer.item)),
                  DLG_MSG_STYLE_ICON_WARNING);
    else if (flags & ITEM_FLAG_UNIDENTIFIED)
        GmViewAsk(view, CONTROL_CONFIRM_SALVAGE_MORE,
                  TextEncodeId(TEXT_SALVAGE_UNIDENTIFIED, GetName(offer.item)), DLG_MSG_STYLE_ICON_WARNING);
    else if (!GmViewOpenDialog(view, DLG_SALVAGE, GmSalvage{offer, view.salvage}))
        ItemCliSalvageCancel();
}

void ListenToKits(GmView& view) {
    view.On(UI_MSG_ITEM_USE_TARGET, [&](const UiSalvageTarget& use) { view.salvage = use; });
    view.On(UI_MSG_SALVAGE_OFFER, [&](const UiItemOffer& offer) { OnSalvageOffer(view, offer); });
    view.On(UI_MSG_SALVAGE_CLOSE, [&] { GmViewCloseDialog(view, DLG_SALVAGE); });
    view.On(UI_MSG_SALVAGE_DONE, ItemCliSalvageContinue);
    view.On(UI_MSG_SALVAGE_FAILED, ItemCliSalvageContinue);
    view.On(CONTROL_CONFIRM_SALVAGE, DLG_MSG_NOTIFY_YES, ItemCliSalvageMaterials);
    view.On(CONTROL_CONFIRM_SALVAGE_MORE, DLG_MSG_NOTIFY_YES, ItemCliSalvageContinue);
    for (const uint32_t box : {CONTROL_CONFIRM_SALVAGE, CONTROL_CONFIRM_SALVAGE_MORE})
        view.On(box, DLG_MSG_NOTIFY_NO, ItemCliSalvageCancel);

    view.On(UI_MSG_UPGRADE_REQUEST, [&](const UiUpgradeRequest& request) {
        view.upgrade = {request, 0};
        ItemCliSelectUpgradeTarget(ItemCliGetInventoryOf(request.target), request.target);
    });
    view.On(UI_MSG_UPGRADE_OFFER, [&](const UiItemOffer& offer) {
        const UiUpgradeRequest& request = view.upgrade.request;
        view.upgrade.preview = offer.item;
        ItemCliValidate(request.upgrade) ? ItemCliApplyUpgrade(request.outcome, request.upgrade)
                                         : ItemCliUpgradeCancel();
    });
    view.On(UI_MSG_UPGRADE_READY, [&] {
        if (!ItemCliValidate(view.upgrade.request.target) ||
            !GmViewOpenDialog(view, DLG_INV_UPGRADE, view.upgrade))
            ItemCliUpgradeCancel();
    });
    view.On(UI_MSG_UPGRADE_CLOSE, [&] { GmViewCloseDialog(view, DLG_INV_UPGRADE); });
}

// Services of one merchant share a window, but for the large ones. Its user data says which it is.
FrameId OpenVendor(GmView& view, const VnServiceParam& param) {
    const bool isLarge =
        param.service == CHAR_TRANSACTION_GUILD_REGISTER || param.service == CHAR_TRANSACTION_GUILD_TABARD;
    if (const FrameId open = DialogGetFrame(view, DLG_VENDOR);
        open && !isLarge && !FrameGetUserData<bool>(open))
        return open;
    GmViewCloseDialog(view, DLG_VENDOR);
    const FrameId frame = GmViewOpenDialog(view, DLG_VENDOR);
    if (!frame) return {};
    FrameSetUserData(frame, isLarge);
    FrameSetForm(view.frame, isLarge ? u"GmView-Vendor-Big" : u"GmView-Vendor");
    if (isLarge)
        FrameSetClassFlags(frame, UiCtlDlgProc, UI_CTL_DLG_NO_PLACE_BROADCAST, 0);
    else
        GmViewApplyWindowPref(frame, true, true, PREF_WINDOW_VENDOR);
    return frame;
}

void OnVendorService(GmView& view, const VnServiceParam& param) {
    const EGmDialog dialog =
        param.service == CHAR_TRANSACTION_GUILD_ADJUST_FACTION ? DLG_VENDOR_TALK : DLG_VENDOR;
    if (!GmViewHasDialog(view, dialog)) return;
    if (param.isNewMerchant) {
        GmViewCloseDialog(view, dialog);
        GmViewCloseNpcDialogs(view);
        view.npcDialogAgent = param.merchant;
    }
    const FrameId frame = dialog == DLG_VENDOR ? OpenVendor(view, param) : GmViewOpenDialog(view, dialog);
    if (!frame) return;
    FrameSetTitle(frame, CharCliAgentGetName(param.merchant));
    FrameSendMsg(frame, VENDOR_MSG_ADD_SERVICE, param);
}

bool IsTradeCandidate(AgentId agent) {
    const uint32_t player = AvCharGetPlayerId(agent);
    return player && player != MissionCliGetPlayerId() && AvCharGetAllegiance(agent) != CHAR_ALLEGIANCE_FOE;
}

void ShowTradeAtFullSize(GmView& view) {
    GmViewOpenDialog(view, DLG_INVENTORY);
    FrameSetForm(view.frame, u"GmView-Trade");
    view.children.SetShown(CONTROL_TRADE_BUTTON, SHOW_OWN_CONDITION, false);
}

void OnTradeStart(GmView& view, const UiTradeStart& trade) {
    if (view.children.Has(TRADE))
        return LogPrintf(LOG_ERROR, "GmView: The server starts a trade while another is open");
    if (!CharCliPlayerGetAgent(trade.partner) || !GmViewOpenDialog(view, DLG_TRADE, trade)) {
        TradeCliCancel();
        return;
    }
    GmViewAddRecentPlayer(trade.partner, true);
    if (!trade.wasAsked) return ShowTradeAtFullSize(view);
    UiPlaySound(SOUND_TRADE_PROMPT);
    FrameSetForm(view.frame, u"GmView-Trade-Prompt");
}

void RequestTrade(GmView& view, AgentId agent) {
    if (!AvValidate(agent) || !AvCharIsPlayer(agent) || !GmViewHasDialog(view, DLG_TRADE)) return;
    if (view.children.Has(TRADE)) {
        if (view.children.Send(TRADE, TRADE_MSG_GET_PARTNER) == AvCharGetPlayerId(agent))
            return view.children.Send(TRADE, TRADE_MSG_ACCEPT_PROMPT);
        GmViewCloseDialog(view, DLG_TRADE);
        TradeCliCancel();
    }
    CharCliRequestTrade(agent);
}

void ListenToTrades(GmView& view) {
    view.On(UI_MSG_TRADE_STARTED, [&](const UiTradeStart& trade) { OnTradeStart(view, trade); });
    view.On(UI_MSG_PLAYER_ACTION, [&](AgentId agent) { RequestTrade(view, agent); });
    view.On(CONTROL_TRADE_BUTTON, CTL_BTN_NOTIFY_CLICKED,
            [] { FrameBroadcastMsg(UI_MSG_PLAYER_ACTION, AvGetTarget()); });
    view.On(TRADE, FRAME_NOTIFY_DESTROYED, [&] {
        view.children.SetShown(CONTROL_TRADE_BUTTON, SHOW_OWN_CONDITION, IsTradeCandidate(AvGetTarget()));
    });
    view.On(TRADE, TRADE_NOTIFY_COMPLETED, [&] { view.lastTradeMs = TimeGetMs(); });
    view.On(TRADE, TRADE_NOTIFY_ACCEPTED_PROMPT, [&] { ShowTradeAtFullSize(view); });
}

}  // namespace

bool GmViewCanDrop(const GmView& view, const FrameMsgDrag& drag) {
    if (!view.isGameMap || view.isInCinematic) return false;
    if (drag.kind == MOUSE_OP_DRAG_GOLD) return true;
    const ItemId* item = drag.data.Get<ItemId>();
    if (!item || !ItemCliValidate(*item)) return false;
    if (drag.kind == MOUSE_OP_DRAG_ITEM) return !(ItemCliGetData(*item).flags & ITEM_FLAG_BOUND);
    // Never the backpack, and only an empty bag.
    const ItemBagInUse bag = ItemCliGetBagSlot(*item);
    return bag.bagSlot != ITEM_BAG_SLOT_BASIC_FIRST && !bag.itemCount;
}

void GmViewDropGold(GmView& view) {
    if (ItemCliGetGold() <= 1) return CharCliDropGold(1);
    view.children.ReplaceWithWindow(CONTROL_DROP_GOLD,
                                    view.panels.split({0, TEXT_DROP_HOW_MUCH, TEXT_DROP_GOLD}), MODAL);
}

void GmViewDropItem(GmView& view, ItemId item) {
    if (ItemCliGetQuantity(item) > 1) {
        view.children.ReplaceWithWindow(CONTROL_DROP_QUANTITY,
                                        view.panels.split({item, TEXT_DROP_HOW_MANY, TEXT_DROP}), MODAL);
        return;
    }
    const bool isTrading = view.children.Send(TRADE, TRADE_MSG_IS_TRADING);
    if (!isTrading && (!view.lastTradeMs || TimeGetMs() - *view.lastTradeMs >= AFTER_TRADE_MS)) {
        CharCliDropItem(item);
        return;
    }
    const CodedView question =
        TextEncodeId(isTrading ? TEXT_DROP_IN_TRADE : TEXT_DROP_AFTER_TRADE, GetName(item));
    FrameSetUserData(GmViewAsk(view, CONTROL_CONFIRM_DROP, question, DLG_MSG_STYLE_ICON_INFO), item);
}

void GmViewTogglePvpItems(GmView& view) {
    if (CharCliIsPvpCharacter() && !view.isGameMap) GmViewToggleDialog(view, DLG_PVP_ITEM_CREATE);
}

void GmViewUpdateTradeButton(GmView& view) {
    const bool isOffered =
        IsTradeCandidate(AvGetTarget()) && !view.children.Send(TRADE, TRADE_MSG_IS_TRADING);
    view.children.SetShown(CONTROL_TRADE_BUTTON, SHOW_OWN_CONDITION, isOffered);
}

void GmViewListenToItems(GmView& view) {
    ListenToDrops(view);
    ListenToInventory(view);
    ListenToKits(view);
    ListenToTrades(view);
    view.On(UI_MSG_VENDOR_SERVICE, [&](const VnServiceParam& param) { OnVendorService(view, param); });
}
