// The last lines of the chat, from which its window can be rebuilt. The log also receives whispers and
// notices from the network client. One for the process, on the interactive thread; before ChatInit nothing is
// kept.
//
//     ChatInit();                                               when the game's interface is made
//     ChatLogAdd(line.text, line.type);                         for each line that is broadcast
//     for (uint32_t cursor = 0; const ChatLine* line = ChatLogGetNext(cursor);) Show(*line);
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Protocol/CommType.h"

// Both also clear what ChatEdit.h keeps. ChatInit listens in the current event context.
void ChatInit();
void ChatReset();

constexpr uint32_t CHAT_LOG_SIZE = 512;

struct ChatLine {
    ECommType type;
    uint64_t time;  // file time
    CodedString text;
};
constexpr bool ChatLogIsLogged(ECommType type) { return type != COMM_TYPE_ERROR; }
void ChatLogAdd(CodedView text, ECommType type);
// The oldest line comes first; the cursor starts at 0. A line is valid until the next is added.
const ChatLine* ChatLogGetNext(uint32_t& cursor);

// ChatLogGetChannelPrefId: the preference that hides the channel, or PREF_FLAGS. ChatLogGetChannelPref: its
// value.
EPrefFlag ChatLogGetChannelPrefId(ECommType type);
bool ChatLogGetChannelPref(ECommType type);

// Whispers wait while the interface can't show them, as behind a loading screen.
void ChatLogSetReady();
void ChatLogClearReady();

// Writes the lines of all visible channels into a new file, and reports it in the chat.
void ChatLogDump();
