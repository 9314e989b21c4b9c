// The tags of stored texts and what they write, for every language.
#pragma once

#include <array>
#include <string_view>

#include "Engine/Text/Text.h"

enum class EFixup : uint8_t {
    BREAK,  // writes nothing; what stands behind it belongs to another noun
    NOTHING,
    LEFT_BRACKET,
    RIGHT_BRACKET,
    SEPARATOR,  // of thousands; numbers bring their own

    // Markers write nothing: they tell about the noun or number that they stand with.
    MASCULINE,
    FEMININE,
    NEUTER,
    MASCULINE_PLURAL,
    FEMININE_PLURAL,
    NEUTER_PLURAL,
    PLURAL,
    NUMBER_PLURAL,
    NUMBER_SINGULAR,
    PROPER_NAME,  // takes the definite article, in English none
    NO_ARTICLE,
    NO_SEPARATOR,
    TOPIC_MASCULINE,  // whom the text speaks of, when that isn't the player's character
    TOPIC_FEMININE,

    // The tags below need a noun, a number or a sound beside them.
    FEMININE_FORM,  // replaces the word before
    PLURAL_FORM,    // replaces the word before
    PLURAL_ENDING,  // writes its own name
    PLURAL_AUX,     // -al becomes -aux
    PLURAL_VOWEL,   // writes its own name over the word's last vowel
    ARTICLE,
    PARTICLE,
};

// The forms by gender and number: masculine, feminine, neuter, then the three plurals.
using FixupForms = std::array<std::u16string_view, 6>;

// Each article has the forms for the sounds that the next word can begin with: see FixupGetSound. An empty
// form and one that ends in an apostrophe take the space behind them away.
struct FixupArticle {
    std::array<FixupForms, 3> forms;
    const FixupArticle* proper = nullptr;  // what stands before a proper name, if not itself
};
extern const FixupArticle FIXUP_NO_ARTICLE;

enum class EFixupSound : uint8_t { PLAIN, VOWEL, SPECIAL, NONE };
// What the word begins with, so far as the language's articles care; NONE means that none can be chosen.
EFixupSound FixupGetSound(ETextLanguage language, std::u16string_view word);
bool FixupIsVowel(char16_t c);

// Korean, by the sound that the word before ends with.
struct FixupParticle {
    std::u16string_view consonant, rieul, vowel, unknown;
};
std::u16string_view FixupChooseParticle(const FixupParticle& particle, char16_t last);

enum class EFixupPlace : uint8_t { AFTER_WORD, WORD_START, ANYWHERE };

struct FixupRule {
    std::u16string_view name;  // for quoted tags up to the first quote
    ETextLanguage language;    // TEXT_LANGUAGES: all
    EFixupPlace place;
    EFixup fixup;
    const FixupArticle* article = nullptr;
    const FixupParticle* particle = nullptr;
};

// The language's own rule, else the English one; null when there is none.
const FixupRule* FixupFindRule(std::u16string_view name, ETextLanguage language, EFixupPlace place);
