// The small controls of the chat's window.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

// The tabs, whose pages show nothing. Takes the messages of CtlPage.h.
extern const TFrameProc<> GmChatTabsProc;

// A check box for each channel that can be hidden.
extern const TFrameProc<> GmChatFiltersProc;

// A class that is put on top of an edit box.
extern const TFrameProc<> GmChatEditClassProc;
inline constexpr TFrameMsg<uint32_t> CHAT_EDIT_MSG_SET_COLOR;  // ARGB
inline constexpr TFrameMsg<TextId> CHAT_EDIT_MSG_SET_WARNING;  // or TEXT_ID_NONE
inline constexpr TFrameNotify<FrameMsgKey> CHAT_EDIT_NOTIFY_KEY;
