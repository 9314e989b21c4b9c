// What the chat's input keeps while its window is rebuilt: unsent text, the lines sent before, and the names
// that it offers. For the process, on the interactive thread. Views are good until the next change.
//
//     ChatEditHistoryAdd(line);
//     if (const auto older = ChatEditHistoryOlder()) edit.SetText(*older);
#pragma once

#include <optional>
#include <span>

#include "Engine/Text/CodedString.h"

struct ChatFragment {
    std::u16string text;
    bool hadFocus = false;
};
void ChatEditSetMessage(ChatFragment fragment);
void ChatEditSetWhisperName(ChatFragment fragment);
const ChatFragment& ChatEditGetMessage();
const ChatFragment& ChatEditGetWhisperName();

// The line isn't empty. One that was recalled and is sent unchanged isn't kept twice.
void ChatEditHistoryAdd(std::u16string_view line);
// The oldest keeps coming back; past the newest there is nothing.
std::optional<std::u16string_view> ChatEditHistoryOlder();
std::optional<std::u16string_view> ChatEditHistoryNewer();
void ChatEditHistoryReset();

// Names are gathered only between these two, while there is a game view.
void ChatEditEnableNames();
void ChatEditDisableNames();
void ChatEditAddWhisperName(std::u16string_view name);
// The last one; empty for none.
std::u16string_view ChatEditGetWhisperPartner();
// Whisper partners, and the party's members, friends and guild mates who are there. A change is broadcast as
// UI_MSG_CHAT_NAME_SET.
std::span<const CodedString> ChatEditGetNameSet();
void ChatEditRebuildNames();

void ChatEditClear();

// The name in a text that goes on with a title or a tag in brackets. It borrows the text.
std::u16string_view ChatCopyName(std::u16string_view shown);
