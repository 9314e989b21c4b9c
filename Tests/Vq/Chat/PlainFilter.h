// The filter's rule at its plainest, word after word: what a CWordList has to agree with.
#pragma once

#include "Base/Rtl/Str.h"
#include "Base/Services/WordList.h"

inline void PlainCensor(std::u16string& text, std::u16string_view word, EWordMatch match) {
    const size_t start = StrFindI(text, word);
    if (start == text.npos) return;
    const std::u16string padded = u' ' + text + u' ';
    const auto separates = [](char16_t unit) {
        return std::u16string_view(u" \",-.:;<>").find(unit) != std::string::npos;
    };
    if (match == WORD_ANYWHERE || (separates(padded[start]) && separates(padded[start + word.size() + 1])))
        text.replace(start, word.size(), word.size(), u'-');
}
