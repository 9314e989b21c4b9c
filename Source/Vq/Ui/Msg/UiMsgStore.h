// Messages between the store and the screens around it.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

// The account's possessions may have changed.
inline constexpr TFrameMsg<> UI_MSG_ACCOUNT_REFRESH;
// The character selection answers with the bits of the last NET_EVENT_PROMOTIONS.
inline constexpr TFrameMsg<FrameNothing, uint32_t> UI_MSG_QUERY_PROMOTIONS;
