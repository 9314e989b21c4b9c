// Trade with other players and with merchants.
//
//     msg.On(TRADE_MSG_IS_TRADING, [&](bool& isTrading) { isTrading = m_partner != 0; });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

inline constexpr TFrameMsg<VnServiceParam> VENDOR_MSG_ADD_SERVICE{84};

inline constexpr TFrameMsg<> TRADE_MSG_ACCEPT_PROMPT{84};
inline constexpr TFrameMsg<FrameNothing, bool> TRADE_MSG_IS_TRADING{85};  // and no longer only asking
inline constexpr TFrameMsg<FrameNothing, uint32_t> TRADE_MSG_GET_PARTNER{86};
inline constexpr TFrameNotify<> TRADE_NOTIFY_COMPLETED{7};
inline constexpr TFrameNotify<> TRADE_NOTIFY_ACCEPTED_PROMPT{8};

// To the player's offer: he has double-clicked the item in his bag.
inline constexpr TFrameMsg<ItemId> UI_MSG_TRADE_PUT_IN{UI_MSG_FIRST + 0x1BF};
