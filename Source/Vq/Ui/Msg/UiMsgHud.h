// What other panels tell the chat and the HUD, and hear from them. Texts are only lent.
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

// The level of the chat's word filter has changed to this one.
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKUP_REFRESH{UI_MSG_FIRST + 0x13F};
// "[name;code]", for the end of the line that is being typed.
inline constexpr TFrameMsg<std::u16string_view> UI_MSG_CHAT_INSERT_LINK{UI_MSG_FIRST + 0x18E};
// A hint that points at this element of the interface has come up.
inline constexpr TFrameMsg<uint32_t> UI_MSG_HINT_ELEMENT{UI_MSG_FIRST + 0x19F};
