// The chat's last lines, from which its window can be rebuilt, and the whispers and notices that come from
// the network client. One log for the process, on the interactive thread; without one nothing is kept.
//
//     ChatInit();                                               when the game's interface is made
//     ChatLogAdd(line.text, line.type);                         for each line that is broadcast
//     for (uint32_t cursor = 0; const ChatLine* line = ChatLogGetNext(cursor);) Show(*line);
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Protocol/CommType.h"

// Both also clear what ChatEdit.h keeps. The log listens in the current event context.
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
// The oldest first; the cursor starts at 0. A line is good until the next is added.
const ChatLine* ChatLogGetNext(uint32_t& cursor);

// The preference that hides a channel, or PREF_FLAGS; and whether it is set.
EPrefFlag ChatLogGetChannelPrefId(ECommType type);
bool ChatLogGetChannelPref(ECommType type);

// Whispers wait while the interface can't show them, as during a loading screen.
void ChatLogSetReady();
void ChatLogClearReady();

// Writes the lines of the channels that aren't hidden into a new file, and says so in the chat.
void ChatLogDump();
