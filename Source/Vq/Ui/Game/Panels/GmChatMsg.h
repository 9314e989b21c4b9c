// Messages from the game view to the chat.
//
//     view.children.Send(CONTROL_CHAT, CHAT_MSG_OPEN_LINE);
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

inline constexpr TFrameMsg<> CHAT_MSG_CLOSE;
inline constexpr TFrameMsg<> CHAT_MSG_FOCUS;
inline constexpr TFrameMsg<FrameNothing, bool> CHAT_MSG_IS_CLOSED;
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_WINDOW;
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_LINE;
inline constexpr TFrameMsg<std::u16string_view> CHAT_MSG_WHISPER;  // as UI_MSG_CHAT_WHISPER
