// The general page: languages, controls, and what the game shows.
#include "Vq/Const/ConstText.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"

namespace {

constexpr int32_t SAME_AS_TEXT = 0xFFFF;  // instead of a spoken language

int32_t GetTerritory() { return static_cast<int32_t>(PrefGetValue(PREF_VALUE_TERRITORY)); }

void SetChatFilter(int32_t level) {
    PrefSetChatFilterLevel(static_cast<uint32_t>(level));
    FrameBroadcastMsg(UI_MSG_MARKUP_REFRESH, PrefGetChatFilterLevel());
}

bool FollowsText() { return PrefGetFlag(PREF_FLAG_LANGUAGE_AUDIO_MATCH_TEXT); }
int32_t GetTextLanguage() { return static_cast<int32_t>(UiLanguageGetPreferred(LANGUAGE_USE_TEXT)); }
int32_t GetSpokenLanguage() {
    return FollowsText() ? SAME_AS_TEXT : static_cast<int32_t>(UiLanguageGetPreferred(LANGUAGE_USE_AUDIO));
}

class CGeneralPage final : public COptPage {
    enum : uint32_t { REFUSAL = FIRST_FREE_CODE };

public:
    void OnFrameCreate() {
        ReadLanguages();
        const auto hasNames = [this] { return HasReadLanguages(); };
        Build({
            OptHeading(TEXT_OPT_GENERAL_HEADING),
            OptList(u"LanguagesDropList", TEXT_OPT_LANGUAGE,
                    {GetTextLanguage, [this](int32_t language) { SetTextLanguage(language); }},
                    [this] { return GetLanguages(LANGUAGE_USE_TEXT); })
                .EnabledWhile(hasNames),
            OptList(u"LanguagesAudioDropList", TEXT_OPT_SPOKEN_LANGUAGE,
                    {GetSpokenLanguage, [this](int32_t language) { SetSpokenLanguage(language); }},
                    [this] { return GetLanguages(LANGUAGE_USE_AUDIO); })
                .EnabledWhile(hasNames),
            OptList(u"FilterDropList", TEXT_OPT_FILTER, {PrefGetChatFilterLevel, SetChatFilter},
                    {{TEXT_OPT_FILTER_OFF, 0}, {TEXT_OPT_FILTER_MILD, 1}, {TEXT_OPT_FILTER_STRICT, 2}})
                .EnabledWhile(
                    [] { return NetGameClientIsLoggedIn() && !UiIsRegionalTerritory(GetTerritory()); }),
            OptList(u"ClockDropList", TEXT_OPT_CLOCK, PREF_VALUE_CLOCK_MODE,
                    {{TEXT_OPT_CLOCK_HIDDEN, 0}, {TEXT_OPT_CLOCK_LOCAL, 1}, {TEXT_OPT_CLOCK_SERVER, 2}}),
            OptList(
                u"PregameSceneDropList", TEXT_OPT_SCENE, PREF_VALUE_PREGAME_SCENE,
                {{TEXT_OPT_SCENE_1, 0}, {TEXT_OPT_SCENE_2, 1}, {TEXT_OPT_SCENE_3, 2}, {TEXT_OPT_SCENE_4, 3}}),
            OptSlider(u"FloaterScaleSlider", TEXT_OPT_FLOATER_SCALE, PREF_VALUE_FLOATER_SCALE, {0, 100})
                .OnRelease(),
            OptSlider(u"CameraFovSlider", TEXT_OPT_FOV, PREF_VALUE_CAMERA_FOV, {50, 100}).OnRelease(),
            OptSlider(u"CameraRotateSlider", TEXT_OPT_ROTATION, PREF_VALUE_CAMERA_ROTATION_SPEED, {25, 175})
                .OnRelease(),

            OptSwitch(u"CheckHideAccountName", TEXT_OPT_HIDE_ACCOUNT, PREF_FLAG_HIDE_ACCOUNT_NAME),
            OptSwitch(u"CheckCompassLock", TEXT_OPT_COMPASS_LOCK, PREF_FLAG_COMPASS_LOCK),
            OptInvertedSwitch(u"CheckMouseDisableWalk", TEXT_OPT_NO_MOUSE_WALK, PREF_FLAG_MOUSE_WALK),
            OptSwitch(u"CheckMouseInvertVertical", TEXT_OPT_INVERT_Y, PREF_FLAG_MOUSE_INVERT_Y),
            OptSwitch(u"CheckWalkDoubleTap", TEXT_OPT_DOUBLE_TAP, PREF_FLAG_WALK_DOUBLE_TAP),
            OptInvertedSwitch(u"CheckMouseDisableAction", TEXT_OPT_NO_MOUSE_ACTION, PREF_FLAG_MOUSE_ACTION),
            OptSwitch(u"CheckTargetHighlight", TEXT_OPT_NEAR_NAMES, PREF_FLAG_TARGET_HIGHLIGHT),
            OptSwitch(u"CheckWindowDisableClose", TEXT_OPT_NO_ESCAPE, PREF_FLAG_ESCAPE_KEEPS_WINDOWS),
            OptSwitch(u"CheckSkillHotkeyDisableTip", TEXT_OPT_NO_SKILL_TIPS, PREF_FLAG_NO_SKILL_BAR_TIPS),
            OptSwitch(u"CheckSkillEffectDisableTip", TEXT_OPT_NO_EFFECT_TIPS, PREF_FLAG_NO_EFFECT_TIPS),
            OptSwitch(u"CheckFloaterSkillShowText", TEXT_OPT_SKILL_NAMES, PREF_FLAG_FLOATER_SKILL_TEXT),
            OptSwitch(u"CheckTargetEnableAutoForCombat", TEXT_OPT_AUTO_FOES, PREF_FLAG_AUTO_TARGET_COMBAT),
            OptSwitch(u"CheckTargetEnableAutoForNonCombat", TEXT_OPT_AUTO_OTHERS,
                      PREF_FLAG_AUTO_TARGET_NON_COMBAT),
            OptInvertedSwitch(u"CheckTargetTagDistanceFadeEnable", TEXT_OPT_NAMES_FADE,
                              PREF_FLAG_NAMES_OPAQUE),
            OptSwitch(u"CheckSkillDescriptionUseConciseText", TEXT_OPT_CONCISE, PREF_FLAG_CONCISE_SKILL_TEXT),
            OptSwitch(u"CheckIgnoreNonFriendWhispers", TEXT_OPT_WHISPERS, PREF_FLAG_WHISPERS_OF_FRIENDS),
            OptSwitch(u"CheckChatTimestamps", TEXT_OPT_TIMESTAMPS, PREF_FLAG_CHAT_TIMESTAMPS),
            OptSwitch(u"CheckInventoryCollapseBags", TEXT_OPT_ONE_GRID, PREF_FLAG_INVENTORY_ONE_GRID),
            OptSwitch(u"CheckInventoryShowRarity", TEXT_OPT_RARITY, PREF_FLAG_INVENTORY_RARITY),
            OptSwitch(u"CheckNameplatesShowOther", TEXT_OPT_NAMES_OF_OTHERS, PREF_FLAG_NAMES_OF_OTHERS),
            OptSwitch(u"CheckNameplatesShowTargets", TEXT_OPT_NAMES_OF_TARGETS, PREF_FLAG_NAMES_OF_TARGETS),
            OptSwitch(u"CheckShowKoreanRatings", TEXT_OPT_RATINGS, PREF_FLAG_KOREAN_RATINGS)
                .OnlyIf(GetTerritory() == TERRITORY_KOREA),
            OptSwitch(u"CheckDialogPinning", TEXT_OPT_PINNING, PREF_FLAG_DIALOG_PINNING),
            OptSwitch(u"CheckStartMenuDragging", TEXT_OPT_MENU_DRAGGING, PREF_FLAG_START_MENU_DRAGGING),
        });
    }

private:
    struct NativeName {
        std::u16string text;
        CTextDecoding decoding;
    };

    // Reads each language's own name for itself, so that a player finds his in a list that he can't read.
    void ReadLanguages() {
        const ETextLanguage shown = TextGetLanguage();
        for (uint32_t language = 0; language < CONST_TEXT_LANGUAGES; ++language) {
            TextSetLanguage(static_cast<ETextLanguage>(language));
            NativeName& name = m_nativeNames[language];
            name.decoding.Decode(TextEncodeId(LangGetNameText(language)),
                                 [this, &name](std::u16string_view decoded) {
                                     name.text = decoded;
                                     RefreshSoon();
                                 });
        }
        TextSetLanguage(shown);
    }
    bool HasReadLanguages() const {
        return std::ranges::none_of(m_nativeNames, [](const NativeName& name) { return name.text.empty(); });
    }

    CodedView GetName(uint32_t language) const {
        const CodedView name = TextEncodeId(LangGetNameText(language));
        if (language == UiLanguageGetPreferred(LANGUAGE_USE_TEXT) || language >= CONST_TEXT_LANGUAGES ||
            m_nativeNames[language].text.empty())
            return name;
        return TextEncodeId(TEXT_OPT_WITH_NATIVE_NAME, name, m_nativeNames[language].text);
    }

    OptChoices GetLanguages(ELanguageUse use) const {
        OptChoices choices;
        if (use == LANGUAGE_USE_AUDIO) choices.push_back({TEXT_OPT_SAME_AS_TEXT, SAME_AS_TEXT});
        for (uint32_t i = 0; i < LangGetCount(); ++i) {
            const uint32_t language = LangGetEnum(i);
            const bool isOffered =
                language != TEXT_LANGUAGE_CHINESE_SIMPLIFIED && UiLanguageIsAllowed(language, use);
            // The present language is listed even if it isn't offered, so that the list doesn't select
            // another.
            if (isOffered || language == UiLanguageGetPreferred(use))
                choices.push_back({GetName(language), static_cast<int32_t>(language)});
        }
        return choices;
    }

    // Returns whether the language was allowed.
    bool SetLanguage(int32_t value, ELanguageUse use) {
        const auto language = static_cast<uint32_t>(value);
        const EUiLanguageRefusal refusal = UiLanguageSet(language, use);
        const CodedView name = TextEncodeId(LangGetNameText(language));
        if (refusal == UI_LANGUAGE_NOT_IN_TERRITORY)
            UiMsgBoxCreate(m_frame, REFUSAL, TextEncodeId(TEXT_LANGUAGE_REFUSED, name));
        if (refusal == UI_LANGUAGE_NOT_IN_STORE)
            UiMsgBoxCreate(m_frame, REFUSAL, TextEncodeId(TEXT_STORE_LANGUAGE, name));
        return !refusal;
    }

    void SetTextLanguage(int32_t language) {
        if (SetLanguage(language, LANGUAGE_USE_TEXT) && FollowsText())
            UiLanguageSet(static_cast<uint32_t>(language), LANGUAGE_USE_AUDIO);
    }

    void SetSpokenLanguage(int32_t language) {
        const bool follows = language == SAME_AS_TEXT;
        // The spoken language can follow a text language without voices: the player's next text language may
        // have some.
        if (SetLanguage(follows ? GetTextLanguage() : language, LANGUAGE_USE_AUDIO) || follows)
            PrefSetFlag(PREF_FLAG_LANGUAGE_AUDIO_MATCH_TEXT, follows);
    }

    std::array<NativeName, CONST_TEXT_LANGUAGES> m_nativeNames;
};

}  // namespace

constinit const TFrameProc<> DlgOptGeneralProc = FrameProcOf<CGeneralPage>("DlgOptGeneral");
