// Broadcasts of the trade client.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

struct UiTradeStart {
    bool wasAsked;     // the partner has asked for the trade
    uint32_t partner;  // a player id
};
inline constexpr TFrameMsg<UiTradeStart> UI_MSG_TRADE_STARTED;
// The offers can still be read during either broadcast.
inline constexpr TFrameMsg<> UI_MSG_TRADE_CLOSED;
inline constexpr TFrameMsg<> UI_MSG_TRADE_COMPLETED;

// The player's side. A number stands for an item's id.
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_ITEM_OFFERED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_ITEM_WITHDRAWN;
inline constexpr TFrameMsg<> UI_MSG_TRADE_REQUEST_FAILED;
inline constexpr TFrameMsg<> UI_MSG_TRADE_REQUEST_DONE;

// The partner's side
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_OFFERED;
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_NOTICE;
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_CHANGED;
inline constexpr TFrameMsg<> UI_MSG_TRADE_BOTH_ACCEPTED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_STATUS;  // number of his items
