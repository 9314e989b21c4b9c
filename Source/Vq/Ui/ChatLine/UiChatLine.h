// Makes lines of the chat from the four broadcasts that bring them, for the log that keeps them and the
// window that shows them. On the interactive thread.
//
//     UiChatLineRegister(m_frame);
//     if (const auto line = UiChatLineRead(msg)) ChatLogAdd(line->text, line->commType);
#pragma once

#include <optional>

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

void UiChatLineRegister(FrameId frame);
// The text starts with the speaker's name, and lasts until the end of the frame. Nothing for other messages.
std::optional<UiChatText> UiChatLineRead(const FrameMsg& msg);
