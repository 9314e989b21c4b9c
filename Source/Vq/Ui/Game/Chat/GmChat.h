// The chat's window: its log and, while it is open, a tab for each channel and the edit line. GmChatMsg.h has
// its messages (CHAT_MSG_…). Lines and half-typed text outlast the window (Vq/Chat). On the interactive
// thread.
//
//     GmSend(chat, CHAT_MSG_OPEN_LINE);
//     GmSend(chat, CHAT_MSG_FOCUS);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmChatProc;
