#include "Vq/Ui/Common/UiLanguage.h"

#include "Base/Os/Locale.h"
#include "Base/Services/Settings.h"
#include "Base/Services/Url.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Text.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiCommon.h"

namespace {

constexpr uint32_t ENGLISH = TEXT_LANGUAGE_ENGLISH, REGIONAL = TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
constexpr uint32_t LAST_TRANSLATED = TEXT_LANGUAGE_RUSSIAN;

struct Choice {
    uint32_t preferred = ENGLISH;
    std::optional<uint32_t> override = {};
};
std::array<Choice, LANGUAGE_USES> s_choices;

void ShowTextsIn(uint32_t language, uint32_t frameFlags) {
    TextSetLanguage(static_cast<ETextLanguage>(language));
    FrameSetLanguage(language, frameFlags);
}

void Prefer(uint32_t language, ELanguageUse use) {
    s_choices[use] = {language};
    if (use == LANGUAGE_USE_AUDIO) {
        MissionCliSetAudioLanguage(language);
        return PrefSetValue(PREF_VALUE_LANGUAGE_AUDIO, language);
    }
    PrefSetValue(PREF_VALUE_LANGUAGE, language);
    NetGameClientSetTextLanguage(language);
    UrlSetLanguage(static_cast<int>(language));
    MissionCliSetTextLanguage(language);
    ShowTextsIn(language, 0);
}

void Change(uint32_t language, ELanguageUse use) {
    if (language != s_choices[use].preferred) Prefer(language, use);
}

uint32_t GetAllowed(uint32_t wanted, ELanguageUse use) {
    if (UiLanguageIsAllowed(wanted, use)) return wanted;
    for (uint32_t language = 0; language <= LAST_TRANSLATED; ++language)
        if (UiLanguageIsAllowed(language, use)) return language;
    return wanted;
}

}  // namespace

EUiLanguageRefusal UiLanguageCheck(uint32_t language, ELanguageUse use) {
    const bool isText = use == LANGUAGE_USE_TEXT;
    // What has no name has no texts, either.
    const bool hasTexts = LangGetNameText(language) != TEXT_ID_NONE;
    if (isText ? language == REGIONAL || !hasTexts : !LangIsValid(language)) return UI_LANGUAGE_NOT_AVAILABLE;
    const bool suitsRegion = language == REGIONAL || (!isText && language == ENGLISH);
    const EUiLanguageRefusal inRegion = suitsRegion ? UI_LANGUAGE_ALLOWED : UI_LANGUAGE_ONLY_REGIONAL;

    const EUiState state = UiGetState();
    if (state == UI_STATE_PREGAME_LOGIN || state == UI_STATE_NONE)
        return UiIsRegionalTerritory(InGetTerritory()) ? inRegion : UI_LANGUAGE_ALLOWED;
    if (MissionCliIsGameMaster()) return UI_LANGUAGE_ALLOWED;
    if (state == UI_STATE_STORE &&
        (language > LAST_TRANSLATED || language == TEXT_LANGUAGE_CHINESE_TRADITIONAL))
        return UI_LANGUAGE_NOT_IN_STORE;
    if (UiIsRegionalTerritory(NetGameClientGetTerritory())) return inRegion;
    return language == REGIONAL ? UI_LANGUAGE_NOT_IN_TERRITORY : UI_LANGUAGE_ALLOWED;
}

void UiLanguageStart() {
    const uint32_t text = PrefGetValue(PREF_VALUE_LANGUAGE);
    const bool isSame = PrefGetFlag(PREF_FLAG_LANGUAGE_AUDIO_MATCH_TEXT);
    const uint32_t audio = isSame ? text : PrefGetValue(PREF_VALUE_LANGUAGE_AUDIO);
    Prefer(GetAllowed(text, LANGUAGE_USE_TEXT), LANGUAGE_USE_TEXT);
    Prefer(GetAllowed(audio, LANGUAGE_USE_AUDIO), LANGUAGE_USE_AUDIO);
}

uint32_t UiLanguageGetPreferred(ELanguageUse use) { return s_choices[use].preferred; }

uint32_t UiLanguageGetEffective(ELanguageUse use) {
    return s_choices[use].override.value_or(s_choices[use].preferred);
}

uint32_t UiLanguageGetDefault() {
    return GetAllowed(static_cast<uint32_t>(OsGetUserLanguage()), LANGUAGE_USE_TEXT);
}

EUiLanguageRefusal UiLanguageSet(uint32_t language, ELanguageUse use) {
    const EUiLanguageRefusal refusal = UiLanguageCheck(language, use);
    if (!refusal) Change(language, use);
    return refusal;
}

void UiLanguageResetToDefault() {
    const uint32_t language = UiLanguageGetDefault();
    Change(language, LANGUAGE_USE_TEXT);
    Change(LangGetValid(language), LANGUAGE_USE_AUDIO);
}

void UiLanguageOverride(uint32_t primary, uint32_t alternate, ELanguageUse use) {
    const uint32_t effective = UiLanguageGetEffective(use);
    const uint32_t language = primary == effective ? alternate : primary;
    if (language == effective || !UiLanguageIsAllowed(language, use)) return;
    s_choices[use].override = language;
    // English needs no other fonts: those of every language contain its letters.
    if (use == LANGUAGE_USE_TEXT)
        ShowTextsIn(language,
                    FRAME_LANGUAGE_TEMPORARY | (language == ENGLISH ? FRAME_LANGUAGE_KEEP_FONTS : 0));
}

void UiLanguageValidateCurrent() {
    UiLanguageOverride(UiLanguageGetDefault(), UiLanguageGetDefault(), LANGUAGE_USE_TEXT);
}

void UiLanguageToggle() { UiLanguageOverride(ENGLISH, UiLanguageGetDefault(), LANGUAGE_USE_TEXT); }

void UiLanguageRestorePreferred() {
    for (const ELanguageUse use : {LANGUAGE_USE_TEXT, LANGUAGE_USE_AUDIO}) {
        Choice& choice = s_choices[use];
        if (!choice.override || !UiLanguageIsAllowed(choice.preferred, use)) continue;
        choice.override.reset();
        if (use == LANGUAGE_USE_TEXT) ShowTextsIn(choice.preferred, FRAME_LANGUAGE_TEMPORARY);
    }
}
