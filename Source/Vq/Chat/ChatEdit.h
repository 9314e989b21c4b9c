// What the chat's input box keeps while its window is rebuilt: unsent text, lines sent before, and names for
// completion. One for the process, on the interactive thread. Views are valid until the next change.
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

// `line` must not be empty. A recalled line that is sent unchanged isn't added again.
void ChatEditHistoryAdd(std::u16string_view line);
// ChatEditHistoryOlder repeats the oldest line; ChatEditHistoryNewer returns nothing after the newest.
std::optional<std::u16string_view> ChatEditHistoryOlder();
std::optional<std::u16string_view> ChatEditHistoryNewer();
void ChatEditHistoryReset();

// Names are gathered only between these two calls, while the game view exists.
void ChatEditEnableNames();
void ChatEditDisableNames();
void ChatEditAddWhisperName(std::u16string_view name);
// The last partner; empty for none.
std::u16string_view ChatEditGetWhisperPartner();
// Names for completion: whisper partners, and the party's members, friends and guild mates who are online.
// Changes are broadcast as UI_MSG_CHAT_NAME_SET.
std::span<const CodedString> ChatEditGetNameSet();
void ChatEditRebuildNames();

void ChatEditClear();

// The name at the beginning of a text that continues with a title or a tag in brackets. Borrows the text.
std::u16string_view ChatCopyName(std::u16string_view shown);
