// Censors or suppresses texts of other players, by the built-in words, the player's own ChatFilter.ini and
// the server's list. On the interactive thread.
//
//     ChatFilterApply(text, PrefGetChatFilterLevel());
//     if (!text.empty()) Show(text);
//
// A list is a profile. Each key of its section [ChatFilter] is a word. The value is "Censor" or "Suppress",
// and may be followed by "Word" to match only whole words.
#pragma once

#include "Base/Services/Profile.h"
#include "Base/Services/WordList.h"

// A suppressed text becomes empty; any other keeps its length. At level 0 only the player's list is used.
void ChatFilterApply(std::u16string& text, uint32_t level);

// Forgets the lists that have been read.
void ChatFilterReset();

struct ChatFilterLists {
    CWordList suppressed, censored;

    // Ignores keys with any other action.
    void Add(const CProfile& profile);
    void Apply(std::u16string& text) const;
};
