// Words to look for in a text, without regard to the case of A–Z. Only a word's first occurrence counts. The
// time that a text takes hardly grows with the number of words.
//
//     words.Add(u"darn", WORD_WHOLE);
//     words.Censor(text);                    "Darn it" becomes "---- it"
#pragma once

#include <string>
#include <unordered_map>

#include "Base/Rtl/Array.h"

enum EWordMatch { WORD_ANYWHERE, WORD_WHOLE };

class CWordList {
public:
    void Add(std::u16string_view word, EWordMatch match);

    bool IsFoundIn(std::u16string_view text) const;
    // Word by word, in the order in which they were added.
    void Censor(std::u16string& text) const;

private:
    struct Word {
        std::u16string text;
        EWordMatch match;

        size_t FindIn(std::u16string_view line) const;
    };

    TArray<uint32_t> GetCandidates(std::u16string_view text) const;

    TArray<Word> m_words;
    std::unordered_map<uint64_t, TArray<uint32_t>> m_byBeginning;
    // Censoring other words can make these appear.
    TArray<uint32_t> m_withDashes;
};
