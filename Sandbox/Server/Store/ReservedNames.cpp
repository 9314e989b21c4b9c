#include "Sandbox/Server/Store/ReservedNames.h"

#include <algorithm>

#include "Base/Rtl/Str.h"

namespace {

// What stands for the staff: anywhere, as words of their own, and only where it is all of the name.
constexpr std::u16string_view ANYWHERE[] = {u"tessarine", u"halvorn",       u"gamemaster",
                                            u"moderator", u"administrator", u"spielleit"};
constexpr std::u16string_view AS_WORDS[] = {u"gm", u"gms", u"admin", u"admins"};
constexpr std::u16string_view ALONE[] = {u"staff", u"support", u"mod", u"mods", u"dev", u"devs"};

// Without capitals, accents, and whatever isn't a letter or a digit. German may write "ue" for "ü".
std::u16string Fold(std::u16string_view name) {
    constexpr std::pair<char16_t, char16_t> ACCENTS[] = {
        {u'ä', u'a'}, {u'á', u'a'}, {u'à', u'a'}, {u'â', u'a'}, {u'é', u'e'}, {u'è', u'e'},
        {u'ê', u'e'}, {u'í', u'i'}, {u'î', u'i'}, {u'ö', u'o'}, {u'ó', u'o'}, {u'ô', u'o'},
        {u'ü', u'u'}, {u'ú', u'u'}, {u'û', u'u'}, {u'ç', u'c'}, {u'ñ', u'n'}, {u'ß', u's'}};
    std::u16string folded;
    for (char16_t letter : StrLower(std::u16string(name))) {
        for (const auto& [accented, plain] : ACCENTS)
            if (letter == accented) letter = plain;
        const bool isUmlaut = letter == u'e' && !folded.empty() &&
                              std::u16string_view(u"aou").find(folded.back()) != folded.npos;
        const bool isSign =
            letter < 0x80 && !(letter >= u'a' && letter <= u'z') && !(letter >= u'0' && letter <= u'9');
        if (!isUmlaut && !isSign) folded += letter;
    }
    return folded;
}

bool IsAmong(const auto& list, std::u16string_view name) { return std::ranges::count(list, name) > 0; }

// Whether some words of the name, written together, are one of these. Letters without capitals, such as
// Korean ones, end a word.
bool HasWord(std::u16string_view name) {
    const auto isInWord = [](char16_t c) { return StrCharToLower(c) != StrCharToUpper(c); };
    for (size_t first = 0; first < name.size(); ++first) {
        if (first && isInWord(name[first - 1])) continue;
        for (size_t end = first + 1; end <= name.size(); ++end)
            if ((end == name.size() || !isInWord(name[end])) &&
                IsAmong(AS_WORDS, Fold(name.substr(first, end - first))))
                return true;
    }
    return false;
}

}  // namespace

void CReservedNames::Add(std::u16string_view name) {
    m_people.Add({Fold(name), name.find(u' ') == name.npos});
}

bool CReservedNames::Has(std::u16string_view name) const {
    const std::u16string folded = Fold(name);
    return HasWord(name) || IsAmong(ALONE, folded) ||
           std::ranges::any_of(ANYWHERE,
                               [&](std::u16string_view word) { return folded.find(word) != folded.npos; }) ||
           std::ranges::any_of(m_people, [&](const Person& person) {
               return person.isWord ? folded == person.folded : folded.find(person.folded) != folded.npos;
           });
}
