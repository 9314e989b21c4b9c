// Censors or suppresses what other players have written: by the built-in words, by the player's own
// ChatFilter.ini, and by the server's list. On the interactive thread.
//
//     ChatFilterApply(text, PrefGetChatFilterLevel());
//     if (!text.empty()) Show(text);
//
// A list is a profile: each key of its section [ChatFilter] is a word, with "Censor" or "Suppress", and then
// "Word" where it counts only as a whole word.
#pragma once

#include "Base/Services/Profile.h"
#include "Base/Services/WordList.h"

// A text that is suppressed becomes empty; any other keeps its length. At level 0 only the player's list
// counts.
void ChatFilterApply(std::u16string& text, uint32_t level);

// Forgets the lists that have been read.
void ChatFilterReset();

struct ChatFilterLists {
    CWordList suppressed, censored;

    // A key with another action than these two is passed over.
    void Add(const CProfile& profile);
    void Apply(std::u16string& text) const;
};
