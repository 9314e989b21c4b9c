// The chat's window: its log and, while it is open, a tab for each channel and the line that is being typed.
// It takes the messages CHAT_MSG_… of GmChatMsg.h. What was said and what is half typed outlasts it
// (Vq/Chat). On the interactive thread.
//
//     GmSend(chat, CHAT_MSG_OPEN_LINE);
//     GmSend(chat, CHAT_MSG_FOCUS);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmChatProc;
