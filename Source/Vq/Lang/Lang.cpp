#include "Vq/Lang/Lang.h"

#include "Base/Os/Locale.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Lang/Assets.h"

namespace {

struct Language {
    uint32_t id;
    TextId name, shortName;
};
constexpr Language NAMED[] = {
    {TEXT_LANGUAGE_ENGLISH, TEXT_LANG_ENGLISH, TEXT_LANG_EN},
    {TEXT_LANGUAGE_KOREAN, TEXT_LANG_KOREAN, TEXT_LANG_KO},
    {TEXT_LANGUAGE_FRENCH, TEXT_LANG_FRENCH, TEXT_LANG_FR},
    {TEXT_LANGUAGE_GERMAN, TEXT_LANG_GERMAN, TEXT_LANG_DE},
    {TEXT_LANGUAGE_ITALIAN, TEXT_LANG_ITALIAN, TEXT_LANG_IT},
    {TEXT_LANGUAGE_SPANISH, TEXT_LANG_SPANISH, TEXT_LANG_ES},
    {TEXT_LANGUAGE_CHINESE_TRADITIONAL, TEXT_LANG_CHINESE_TRADITIONAL, TEXT_LANG_TW},
    {TEXT_LANGUAGE_CHINESE_SIMPLIFIED, TEXT_LANG_CHINESE_SIMPLIFIED, TEXT_LANG_CN},
    {TEXT_LANGUAGE_JAPANESE, TEXT_LANG_JAPANESE, TEXT_LANG_JA},
    {TEXT_LANGUAGE_POLISH, TEXT_LANG_POLISH, TEXT_LANG_PL},
    {TEXT_LANGUAGE_RUSSIAN, TEXT_LANG_RUSSIAN, TEXT_LANG_RU},
    {CONST_TEXT_LANGUAGE_PLAYFUL, TEXT_LANG_PLAYFUL, TEXT_LANG_PLAYFUL_SHORT},
};

Language Find(uint32_t language) {
    const Language* found = std::ranges::find(NAMED, language, &Language::id);
    return found != std::end(NAMED) ? *found : Language{language, TEXT_ID_NONE, TEXT_ID_NONE};
}

}  // namespace

bool LangIsValid(uint32_t language) {
    return language <= TEXT_LANGUAGE_SPANISH || language == TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
}

uint32_t LangGetValid(uint32_t language) {
    if (LangIsValid(language)) return language;
    const auto own = static_cast<uint32_t>(OsGetUserLanguage());
    return LangIsValid(own) ? own : TEXT_LANGUAGE_ENGLISH;
}

uint32_t LangGetCount() { return std::size(NAMED); }

uint32_t LangGetEnum(uint32_t index) {
    ASSERT(index < std::size(NAMED));
    return NAMED[index].id;
}

TextId LangGetNameText(uint32_t language) { return Find(language).name; }

TextId LangGetShortNameText(uint32_t language) { return Find(language).shortName; }
