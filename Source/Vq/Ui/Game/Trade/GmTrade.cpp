#include "Vq/Ui/Game/Trade/GmTrade.h"

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Trade/Assets.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

namespace {

bool IsTradeCandidate(AgentId agent) {
    const uint32_t player = AvCharGetPlayerId(agent);
    return player && player != MissionCliGetPlayerId() && AvCharGetAllegiance(agent) != CHAR_ALLEGIANCE_FOE;
}

void ShowButton(IGmView& view, bool show) {
    view.children.SetShown(CONTROL_TRADE_BUTTON, SHOW_OWN_CONDITION, show);
}

void ShowAtFullSize(IGmView& view) {
    view.children.Destroy(CONTROL_MOBILE_MENU);
    view.OpenDialog(DLG_INVENTORY);
    FrameActivate(view.children.Get(DLG_TRADE));  // in front of the inventory
    FrameSetForm(view.frame, u"GmView-Trade");
    ShowButton(view, false);
}

void Open(IGmView& view, const UiTradeStart& trade) {
    const FrameId window = view.OpenDialog(DLG_TRADE, trade);
    if (!trade.wasAsked) return ShowAtFullSize(view);
    // The question opens at a place of its own: where the player keeps the trade's window it might cover
    // something.
    FrameSetPlacement(window, {});
    FrameSetForm(view.frame, u"GmView-Trade-Prompt");
}

void OnStarted(IGmView& view, const UiTradeStart& trade) {
    if (view.children.Has(DLG_TRADE))
        return LogPrintf(LOG_ERROR, "GmView: The server starts a trade while another is open");
    if (!CharCliPlayerGetAgent(trade.partner)) {
        TradeCliCancel();
        return;
    }
    Open(view, trade);
    GmApiAddRecentPlayer(trade.partner, FRIEND_CATEGORY_TRADE);
    if (trade.wasAsked) UiPlaySound(SOUND_TRADE_PROMPT);
}

void Request(IGmView& view, AgentId agent) {
    if (!AvValidate(agent) || !AvCharIsPlayer(agent)) return;
    if (view.children.Has(DLG_TRADE)) {
        if (view.children.Send(DLG_TRADE, TRADE_MSG_GET_PARTNER) == AvCharGetPlayerId(agent))
            return view.children.Send(DLG_TRADE, TRADE_MSG_ACCEPT_PROMPT);
        // Nothing is sent while the server still has a request to answer, so the player has to ask again.
        if (!TradeCliCancel()) return;
        view.CloseDialog(DLG_TRADE);
    }
    CharCliRequestTrade(agent);
}

}  // namespace

void GmTradeJoin(IGmView& view) {
    ShowButton(view, false);
    view.On(UI_MSG_TARGET_CHANGED, [&] {
        ShowButton(view,
                   IsTradeCandidate(AvGetTarget()) && !view.children.Send(DLG_TRADE, TRADE_MSG_IS_TRADING));
    });
    view.On(DLG_TRADE, FRAME_NOTIFY_DESTROYED, [&] { ShowButton(view, IsTradeCandidate(AvGetTarget())); });
    view.On(CONTROL_TRADE_BUTTON, CTL_BTN_NOTIFY_CLICKED,
            [] { FrameBroadcastMsg(UI_MSG_PLAYER_ACTION, AvGetTarget()); });

    view.On(UI_MSG_TRADE_STARTED, [&](const UiTradeStart& trade) { OnStarted(view, trade); });
    // Opens the window again after a change of the layout.
    view.On(GM_VIEW_MSG_BUILT, [&] {
        const TradeStatus& trade = TradeCliGetStatus();
        if (TradeCliIsOpen()) Open(view, {trade.state == TRADE_STATE_NONE, trade.partner});
    });
    view.On(UI_MSG_PLAYER_ACTION, [&](AgentId agent) { Request(view, agent); });
    // The window is made anew, since it needs more room than the question.
    view.On(DLG_TRADE, TRADE_NOTIFY_ACCEPTED_PROMPT, [&] {
        Open(view, {false, TradeCliGetStatus().partner});
    });
}
