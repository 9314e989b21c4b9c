// Broadcasts of the trade client.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

struct UiTradeStart {
    bool wasAsked;     // the partner has asked for the trade
    uint32_t partner;  // a player id
};
inline constexpr TFrameMsg<UiTradeStart> UI_MSG_TRADE_STARTED{UI_MSG_FIRST + 0x165};
// The offers can still be read during either broadcast.
inline constexpr TFrameMsg<> UI_MSG_TRADE_CLOSED{UI_MSG_FIRST + 0x162};
inline constexpr TFrameMsg<> UI_MSG_TRADE_COMPLETED{UI_MSG_FIRST + 0x164};

// The player's side. A number stands for an item's id.
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_ITEM_OFFERED{UI_MSG_FIRST + 0x104};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_ITEM_WITHDRAWN{UI_MSG_FIRST + 0x105};
inline constexpr TFrameMsg<> UI_MSG_TRADE_REQUEST_FAILED{UI_MSG_FIRST + 0x16A};
inline constexpr TFrameMsg<> UI_MSG_TRADE_REQUEST_DONE{UI_MSG_FIRST + 0x16B};

// The partner's side
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_OFFERED{UI_MSG_FIRST + 0x163};
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_NOTICE{UI_MSG_FIRST + 0x166};
inline constexpr TFrameMsg<> UI_MSG_TRADE_PARTNER_CHANGED{UI_MSG_FIRST + 0x167};
inline constexpr TFrameMsg<> UI_MSG_TRADE_BOTH_ACCEPTED{UI_MSG_FIRST + 0x168};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TRADE_STATUS{UI_MSG_FIRST + 0x169};  // number of his items
