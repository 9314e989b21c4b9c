// Messages from the game view to the chat.
//
//     view.children.Send(CONTROL_CHAT, CHAT_MSG_OPEN_LINE);
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

inline constexpr TFrameMsg<> CHAT_MSG_CLOSE{84};
inline constexpr TFrameMsg<> CHAT_MSG_FOCUS{85};
inline constexpr TFrameMsg<FrameNothing, bool> CHAT_MSG_IS_CLOSED{86};
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_WINDOW{87};
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_LINE{88};
inline constexpr TFrameMsg<std::u16string_view> CHAT_MSG_WHISPER{89};  // as UI_MSG_CHAT_WHISPER
