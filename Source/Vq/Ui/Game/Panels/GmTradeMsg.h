// Messages for trades with other players and with merchants.
//
//     msg.On(TRADE_MSG_IS_TRADING, [&](bool& isTrading) { isTrading = m_partner != 0; });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

inline constexpr TFrameMsg<VnServiceParam> MERCHANT_MSG_ADD_SERVICE{84};

inline constexpr TFrameMsg<> TRADE_MSG_ACCEPT_PROMPT{84};
inline constexpr TFrameMsg<FrameNothing, bool> TRADE_MSG_IS_TRADING{85};  // and not only asking
inline constexpr TFrameMsg<FrameNothing, uint32_t> TRADE_MSG_GET_PARTNER{86};
inline constexpr TFrameNotify<> TRADE_NOTIFY_COMPLETED{7};
inline constexpr TFrameNotify<> TRADE_NOTIFY_ACCEPTED_PROMPT{8};

// Broadcast when the player has double-clicked an item in his bag, to add it to his offer.
inline constexpr TFrameMsg<ItemId> UI_MSG_TRADE_PUT_IN{UI_MSG_FIRST + 0x1BF};
