// The languages of texts and of voices: which the player may choose, which he has chosen, and one that
// overrides it for a while. Languages are ETextLanguage. On the interactive thread.
//
//     if (const EUiLanguageRefusal refusal = UiLanguageSet(language, LANGUAGE_USE_TEXT)) Explain(refusal);
#pragma once

#include <cstdint>

enum ELanguageUse : uint32_t { LANGUAGE_USE_TEXT, LANGUAGE_USE_AUDIO, LANGUAGE_USES };

enum EUiLanguageRefusal : uint32_t {
    UI_LANGUAGE_ALLOWED,
    UI_LANGUAGE_NOT_IN_TERRITORY,
    UI_LANGUAGE_NOT_AVAILABLE,  // for text, or for voices
    UI_LANGUAGE_NOT_IN_STORE,
    UI_LANGUAGE_ONLY_REGIONAL,  // the territory allows only its own language
};
EUiLanguageRefusal UiLanguageCheck(uint32_t language, ELanguageUse use);
inline bool UiLanguageIsAllowed(uint32_t language, ELanguageUse use) {
    return !UiLanguageCheck(language, use);
}

// Takes both languages from the preferences. To be called once, after the frame engine has started.
void UiLanguageStart();

uint32_t UiLanguageGetPreferred(ELanguageUse use);
uint32_t UiLanguageGetEffective(ELanguageUse use);
// The language of the user's locale, or else the first that is allowed.
uint32_t UiLanguageGetDefault();

// Makes the language the preferred one, unless it is refused.
EUiLanguageRefusal UiLanguageSet(uint32_t language, ELanguageUse use);
void UiLanguageResetToDefault();

// Overrides with `primary`, or with `alternate` when that is in effect already.
void UiLanguageOverride(uint32_t primary, uint32_t alternate, ELanguageUse use);
void UiLanguageValidateCurrent();
// Switches the texts between English and the default language.
void UiLanguageToggle();
// Ends the overrides.
void UiLanguageRestorePreferred();
