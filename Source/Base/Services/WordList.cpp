#include "Base/Services/WordList.h"

#include <algorithm>

#include "Base/Rtl/Str.h"

static constexpr size_t BEGINNING_UNITS = 3;
static constexpr char16_t DASH = u'-';

static uint64_t Extend(uint64_t beginning, char16_t unit) { return beginning << 16 | StrCharToUpper(unit); }

void CWordList::Add(std::u16string_view word, EWordMatch match) {
    if (word.empty()) return;
    const auto index = static_cast<uint32_t>(m_words.Add({std::u16string(word), match}));
    uint64_t beginning = 0;
    for (const char16_t unit : word.substr(0, BEGINNING_UNITS)) beginning = Extend(beginning, unit);
    (word.find(DASH) == word.npos ? m_byBeginning[beginning] : m_withDashes).Add(index);
}

size_t CWordList::Word::FindIn(std::u16string_view line) const {
    const size_t start = StrFindI(line, text);
    if (start == line.npos || match == WORD_ANYWHERE) return start;
    const auto separates = [&](size_t at) {
        return at >= line.size() || std::u16string_view(u" \",-.:;<>").find(line[at]) != line.npos;
    };
    return (!start || separates(start - 1)) && separates(start + text.size()) ? start : line.npos;
}

// In their order, all that the text holds or may come to hold.
TArray<uint32_t> CWordList::GetCandidates(std::u16string_view text) const {
    TArray<uint32_t> candidates = m_withDashes;
    if (m_byBeginning.empty()) return candidates;
    for (; !text.empty(); text.remove_prefix(1)) {
        uint64_t beginning = 0;
        for (const char16_t unit : text.substr(0, BEGINNING_UNITS)) {
            const auto found = m_byBeginning.find(beginning = Extend(beginning, unit));
            if (found == m_byBeginning.end()) continue;
            for (const uint32_t index : found->second) {
                const std::u16string& word = m_words[index].text;
                if (!StrCmpI(text.substr(0, word.size()), word)) candidates.Add(index);
            }
        }
    }
    std::ranges::sort(candidates);
    candidates.SetCount(candidates.Count() - std::ranges::unique(candidates).size());
    return candidates;
}

bool CWordList::IsFoundIn(std::u16string_view text) const {
    return std::ranges::any_of(GetCandidates(text),
                               [&](uint32_t index) { return m_words[index].FindIn(text) != text.npos; });
}

void CWordList::Censor(std::u16string& text) const {
    for (const uint32_t index : GetCandidates(text)) {
        const Word& word = m_words[index];
        const size_t start = word.FindIn(text);
        if (start != text.npos) text.replace(start, word.text.size(), word.text.size(), DASH);
    }
}
