// The chat's lines. It starts with those that Vq/Chat/ChatLog.h has stored, and adds each new broadcast.
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmChatLogProc;

// An active log shows all lines, and scrolls. Otherwise they fade, and only their links take the mouse.
inline constexpr TFrameMsg<bool> CHAT_LOG_MSG_SET_ACTIVE;
// The player has clicked this name.
inline constexpr TFrameNotify<std::u16string_view> CHAT_LOG_NOTIFY_WHISPER;
