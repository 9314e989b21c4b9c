// Messages for trades with other players and with merchants.
//
//     msg.On(TRADE_MSG_IS_TRADING, [&](bool& isTrading) { isTrading = m_partner != 0; });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

inline constexpr TFrameMsg<VnServiceParam> MERCHANT_MSG_ADD_SERVICE;

inline constexpr TFrameMsg<> TRADE_MSG_ACCEPT_PROMPT;
inline constexpr TFrameMsg<FrameNothing, bool> TRADE_MSG_IS_TRADING;  // and not only asking
inline constexpr TFrameMsg<FrameNothing, uint32_t> TRADE_MSG_GET_PARTNER;
inline constexpr TFrameNotify<> TRADE_NOTIFY_COMPLETED;
inline constexpr TFrameNotify<> TRADE_NOTIFY_ACCEPTED_PROMPT;

inline constexpr GmDialog<UiTradeStart> DLG_TRADE({
    .name = u"DlgTrade",
    .windowFlags = GM_DIALOG_FIXED,
    .place = {.anchors = 0},
    .options = DLG_OPTION_PAGE,
    .pref = PREF_WINDOW_TRADE,
});
inline constexpr GmDialog<> DLG_MERCHANT({.name = u"Vendor", .place = {.anchors = 0, .least = {470, 456}}});
// A service that looks like a conversation.
inline constexpr GmDialog<> DLG_MERCHANT_TALK({
    .name = u"NPCInteract",
    .windowFlags = GM_DIALOG_FIXED,
    .place = {-240, 56, 330, 0, FRAME_FORM_H_CENTER | FRAME_FORM_TOP},
    .options = DLG_OPTION_TALK,
});
