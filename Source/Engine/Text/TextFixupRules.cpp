#include "Engine/Text/TextFixupRules.h"

#include <algorithm>

#include "Base/Rtl/Str.h"

namespace {

constexpr FixupForms All(std::u16string_view form) { return {form, form, form, form, form, form}; }
// Whatever the next word sounds like.
constexpr std::array<FixupForms, 3> Any(const FixupForms& forms) { return {forms, forms, forms}; }

}  // namespace

constexpr FixupArticle FIXUP_NO_ARTICLE = {Any(All(u""))};

namespace {

constexpr FixupArticle EN_AN = {{All(u"a"), All(u"an"), All(u"a(n)")}, &FIXUP_NO_ARTICLE};
constexpr FixupArticle EN_THE = {Any(All(u"the")), &FIXUP_NO_ARTICLE};

constexpr FixupForms FR_LE_PLAIN = {u"le", u"la", u"le(la)", u"les", u"les", u"les"};
constexpr FixupForms FR_LE_VOWEL = {u"l'", u"l'", u"l'", u"les", u"les", u"les"};
constexpr FixupArticle FR_LE = {{FR_LE_PLAIN, FR_LE_VOWEL, FR_LE_PLAIN}};
constexpr FixupArticle FR_UN = {Any({u"un", u"une", u"un(e)", u"des", u"des", u"des"}), &FR_LE};

constexpr FixupArticle DE_DER = {Any({u"der", u"die", u"das", u"die", u"die", u"die"})};
constexpr FixupArticle DE_DEN = {Any({u"den", u"die", u"das", u"die", u"die", u"die"})};
constexpr FixupArticle DE_DEM = {Any({u"dem", u"der", u"dem", u"den", u"den", u"den"})};
constexpr FixupArticle DE_DES = {Any({u"des", u"der", u"des", u"der", u"der", u"der"})};
constexpr FixupArticle DE_EIN = {Any({u"ein", u"eine", u"ein"}), &DE_DER};
constexpr FixupArticle DE_EINEN = {Any({u"einen", u"eine", u"ein"}), &DE_DEN};
constexpr FixupArticle DE_EINEM = {Any({u"einem", u"einer", u"einem"}), &DE_DEM};
constexpr FixupArticle DE_EINES = {Any({u"eines", u"einer", u"eines"}), &DE_DES};

constexpr FixupArticle IT_IL = {{{{u"il", u"la", u"il", u"i", u"le", u"il"},
                                  {u"l'", u"l'", u"l'", u"gli", u"le", u"l'"},
                                  {u"lo", u"la", u"lo", u"gli", u"le", u"lo"}}}};
constexpr FixupArticle IT_UN = {{{{u"un", u"una", u"un", u"dei", u"delle", u"un"},
                                  {u"un", u"un'", u"un", u"degli", u"delle", u"un"},
                                  {u"uno", u"una", u"uno", u"degli", u"delle", u"uno"}}},
                                &IT_IL};

constexpr FixupArticle ES_EL = {Any({u"el", u"la", u"el", u"los", u"las", u"el"})};
constexpr FixupArticle ES_UN = {Any({u"un", u"una", u"un", u"unos", u"unas", u"un"}), &ES_EL};

constexpr FixupParticle KO_SUBJECT = {u"이", u"이", u"가", u"이(가)"};
constexpr FixupParticle KO_TOPIC = {u"은", u"은", u"는", u"은(는)"};
constexpr FixupParticle KO_OBJECT = {u"을", u"을", u"를", u"을(를)"};
constexpr FixupParticle KO_WITH = {u"과", u"과", u"와", u"과(와)"};
constexpr FixupParticle KO_TOWARDS = {u"으로", u"로", u"로", u"(으)로"};

constexpr ETextLanguage ALL = TEXT_LANGUAGES;
constexpr ETextLanguage EN = TEXT_LANGUAGE_ENGLISH, KO = TEXT_LANGUAGE_KOREAN, FR = TEXT_LANGUAGE_FRENCH,
                        DE = TEXT_LANGUAGE_GERMAN, IT = TEXT_LANGUAGE_ITALIAN, ES = TEXT_LANGUAGE_SPANISH;
using enum EFixupPlace;
using enum EFixup;

// In the order of FixupIsBefore.
constexpr FixupRule s_rules[] = {
    {u"\"", ALL, AFTER_WORD, PLURAL_FORM},
    {u"a", IT, AFTER_WORD, PLURAL_VOWEL},
    {u"al", FR, AFTER_WORD, PLURAL_AUX},
    {u"an", EN, ANYWHERE, ARTICLE, &EN_AN},
    {u"b", ALL, ANYWHERE, BREAK},
    {u"dem", DE, ANYWHERE, ARTICLE, &DE_DEM},
    {u"den", DE, ANYWHERE, ARTICLE, &DE_DEN},
    {u"der", DE, ANYWHERE, ARTICLE, &DE_DER},
    {u"des", DE, ANYWHERE, ARTICLE, &DE_DES},
    {u"e", DE, AFTER_WORD, PLURAL_ENDING},
    {u"e", IT, AFTER_WORD, PLURAL_VOWEL},
    {u"ein", DE, ANYWHERE, ARTICLE, &DE_EIN},
    {u"einem", DE, ANYWHERE, ARTICLE, &DE_EINEM},
    {u"einen", DE, ANYWHERE, ARTICLE, &DE_EINEN},
    {u"eines", DE, ANYWHERE, ARTICLE, &DE_EINES},
    {u"el", ES, ANYWHERE, ARTICLE, &ES_EL},
    {u"en", DE, AFTER_WORD, PLURAL_ENDING},
    {u"er", DE, AFTER_WORD, PLURAL_ENDING},
    {u"es", ES, AFTER_WORD, PLURAL_ENDING},
    {u"f", ALL, WORD_START, FEMININE},
    {u"f:\"", ALL, AFTER_WORD, FEMININE_FORM},
    {u"hi", IT, AFTER_WORD, PLURAL_VOWEL},
    {u"i", IT, AFTER_WORD, PLURAL_VOWEL},
    {u"il", IT, ANYWHERE, ARTICLE, &IT_IL},
    {u"lbracket", ALL, ANYWHERE, LEFT_BRACKET},
    {u"le", FR, ANYWHERE, ARTICLE, &FR_LE},
    {u"m", ALL, WORD_START, MASCULINE},
    {u"n", DE, AFTER_WORD, PLURAL_ENDING},
    {u"n", ALL, WORD_START, NEUTER},
    {u"nosep", ALL, WORD_START, NO_SEPARATOR},
    {u"null", ALL, ANYWHERE, NOTHING},
    {u"p", ALL, WORD_START, PLURAL},
    {u"pf", ALL, WORD_START, FEMININE_PLURAL},
    {u"pl:\"", ALL, AFTER_WORD, PLURAL_FORM},
    {u"plur", ALL, ANYWHERE, NUMBER_PLURAL},
    {u"pm", ALL, WORD_START, MASCULINE_PLURAL},
    {u"pn", ALL, WORD_START, NEUTER_PLURAL},
    {u"proper", ALL, WORD_START, PROPER_NAME},
    {u"rbracket", ALL, ANYWHERE, RIGHT_BRACKET},
    {u"s", EN, AFTER_WORD, PLURAL_ENDING},
    {u"s", FR, AFTER_WORD, PLURAL_ENDING},
    {u"s", DE, AFTER_WORD, PLURAL_ENDING},
    {u"s", ES, AFTER_WORD, PLURAL_ENDING},
    {u"sep", ALL, ANYWHERE, SEPARATOR},
    {u"sing", ALL, ANYWHERE, NUMBER_SINGULAR},
    {u"the", EN, ANYWHERE, ARTICLE, &EN_THE},
    {u"topic-f", ALL, WORD_START, TOPIC_FEMININE},
    {u"topic-m", ALL, WORD_START, TOPIC_MASCULINE},
    {u"u", ALL, WORD_START, NO_ARTICLE},
    {u"un", FR, ANYWHERE, ARTICLE, &FR_UN},
    {u"un", IT, ANYWHERE, ARTICLE, &IT_UN},
    {u"un", ES, ANYWHERE, ARTICLE, &ES_UN},
    {u"x", FR, AFTER_WORD, PLURAL_ENDING},
    {u"_", IT, AFTER_WORD, PLURAL_VOWEL},
    {u"과와", KO, ANYWHERE, PARTICLE, nullptr, &KO_WITH},
    {u"으로로", KO, ANYWHERE, PARTICLE, nullptr, &KO_TOWARDS},
    {u"은는", KO, ANYWHERE, PARTICLE, nullptr, &KO_TOPIC},
    {u"을를", KO, ANYWHERE, PARTICLE, nullptr, &KO_OBJECT},
    {u"이가", KO, ANYWHERE, PARTICLE, nullptr, &KO_SUBJECT},
};

// The case of A to Z makes no difference.
constexpr bool FixupIsBefore(std::u16string_view a, std::u16string_view b) {
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(), [](char16_t x, char16_t y) {
        return StrCharToUpper(x) < StrCharToUpper(y);
    });
}
constexpr auto s_byName = [](const auto& a, const auto& b) { return FixupIsBefore(a.name, b.name); };
static_assert(std::is_sorted(std::begin(s_rules), std::end(s_rules), s_byName));

bool IsOneOf(char16_t c, std::u16string_view set) { return set.find(c) != set.npos; }

EFixupSound GetItalianSound(std::u16string_view word) {
    if (word.empty()) return EFixupSound::NONE;
    const char16_t first = StrCharToLower(word[0]);
    const char16_t second = word.size() > 1 ? StrCharToLower(word[1]) : u'\0';
    if (FixupIsVowel(first) || first == u'h' || first == u'y') {
        // "lo iodio": a first i before a vowel is no vowel.
        const bool isGlide = IsOneOf(first, u"iìï") && FixupIsVowel(second);
        return isGlide ? EFixupSound::SPECIAL : EFixupSound::VOWEL;
    }
    const bool isCluster = (first == u'g' && second == u'n') || (first == u'p' && IsOneOf(second, u"ns")) ||
                           (first == u's' && !FixupIsVowel(second)) || first == u'x' || first == u'z';
    return isCluster ? EFixupSound::SPECIAL : EFixupSound::PLAIN;
}

}  // namespace

bool FixupIsVowel(char16_t c) { return IsOneOf(StrCharToLower(c), u"aeiouàäèëìïòöùü"); }

EFixupSound FixupGetSound(ETextLanguage language, std::u16string_view word) {
    if (language == IT) return GetItalianSound(word);
    if (word.empty()) return language == EN ? EFixupSound::SPECIAL : EFixupSound::PLAIN;
    const std::u16string_view vowels = language == EN ? u"aeiou8" : u"aeiouy";
    return IsOneOf(StrCharToLower(word[0]), vowels) ? EFixupSound::VOWEL : EFixupSound::PLAIN;
}

std::u16string_view FixupChooseParticle(const FixupParticle& particle, char16_t last) {
    if (last >= 0xAC00 && last <= 0xD7A3) {
        const int final = (last - 0xAC00) % 28;
        return !final ? particle.vowel : final == 8 ? particle.rieul : particle.consonant;
    }
    // As the digits are read aloud.
    if (IsOneOf(last, u"178")) return particle.rieul;
    if (IsOneOf(last, u"036")) return particle.consonant;
    if (IsOneOf(last, u"2459")) return particle.vowel;
    return particle.unknown;
}

const FixupRule* FixupFindRule(std::u16string_view name, ETextLanguage language, EFixupPlace place) {
    const auto [first, last] = std::equal_range(std::begin(s_rules), std::end(s_rules),
                                                FixupRule{name, ALL, ANYWHERE, NOTHING}, s_byName);
    for (const ETextLanguage wanted : {language, EN})
        for (const FixupRule* rule = first; rule != last; ++rule)
            if ((rule->language == wanted || rule->language == ALL) &&
                (rule->place == place || rule->place == ANYWHERE))
                return rule;
    return nullptr;
}
