// Every control of the pages that are tables: what it does, and that it lasts.
#include <malloc.h>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Map/Map.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Sound/SndState.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Options/OptionsStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

using Probe = std::function<int64_t()>;

Probe Stored(UiSetting setting) {
    return [=] { return UiSettingGet(setting); };
}
Probe Metric(EGrMetric metric) {
    return [=] { return GrDeviceGetMetric(metric); };
}
Probe Volume(uint32_t type) {
    return [=] { return MathRoundToUnsigned(SndGetTypeVolume(type) * 100); };
}
bool IsMasterFull() {
    CSndFader& fader = SndGetState().typeFaders[SND_TYPE_MUSIC];
    fader.Advance(SndGetState().nowMs);
    return fader.GetDb() == 0;
}

struct Step {
    EOptionsPage page;
    const char* control;
    // A list's item, how far along its track a slider goes, or else a click.
    std::variant<std::monostate, int, float> action;
    Probe probe;
    int64_t expected;
};

Step Flag(const char* control, EPrefFlag flag, bool expected) {
    return {GENERAL, control, {}, Stored(flag), expected};
}

const Step STEPS[] = {
    {GENERAL, "LanguagesAudioDropList", 3, [] { return UiLanguageGetEffective(LANGUAGE_USE_AUDIO); },
     TEXT_LANGUAGE_FRENCH},
    {GENERAL, "LanguagesDropList", 9, TextGetLanguage, TEXT_LANGUAGE_RUSSIAN},
    {GENERAL, "FilterDropList", 2, PrefGetChatFilterLevel, 2},
    {GENERAL, "ClockDropList", 2, Stored(PREF_VALUE_CLOCK_MODE), 2},
    {GENERAL, "PregameSceneDropList", 1, Stored(PREF_VALUE_PREGAME_SCENE), 1},
    {GENERAL, "FloaterScaleSlider", 1.0f, Stored(PREF_VALUE_FLOATER_SCALE), 100},
    {GENERAL, "CameraFovSlider", 1.0f,
     [] { return MathRoundToUnsigned(GmCamGetDefaultView({}, 0).fovRadians * 180 / MATH_PI); }, 100},
    {GENERAL, "CameraRotateSlider", 0.0f, Stored(PREF_VALUE_CAMERA_ROTATION_SPEED), 25},
    Flag("CheckHideAccountName", PREF_FLAG_HIDE_ACCOUNT_NAME, true),
    Flag("CheckCompassLock", PREF_FLAG_COMPASS_LOCK, true),
    Flag("CheckMouseDisableWalk", PREF_FLAG_MOUSE_WALK, false),
    Flag("CheckMouseInvertVertical", PREF_FLAG_MOUSE_INVERT_Y, true),
    Flag("CheckWalkDoubleTap", PREF_FLAG_WALK_DOUBLE_TAP, true),
    Flag("CheckMouseDisableAction", PREF_FLAG_MOUSE_ACTION, false),
    Flag("CheckTargetHighlight", PREF_FLAG_TARGET_HIGHLIGHT, false),
    Flag("CheckWindowDisableClose", PREF_FLAG_ESCAPE_KEEPS_WINDOWS, true),
    Flag("CheckSkillHotkeyDisableTip", PREF_FLAG_NO_SKILL_BAR_TIPS, true),
    Flag("CheckSkillEffectDisableTip", PREF_FLAG_NO_EFFECT_TIPS, true),
    Flag("CheckFloaterSkillShowText", PREF_FLAG_FLOATER_SKILL_TEXT, true),
    Flag("CheckTargetEnableAutoForCombat", PREF_FLAG_AUTO_TARGET_COMBAT, false),
    Flag("CheckTargetEnableAutoForNonCombat", PREF_FLAG_AUTO_TARGET_NON_COMBAT, true),
    Flag("CheckTargetTagDistanceFadeEnable", PREF_FLAG_NAMES_OPAQUE, true),
    Flag("CheckSkillDescriptionUseConciseText", PREF_FLAG_CONCISE_SKILL_TEXT, true),
    Flag("CheckIgnoreNonFriendWhispers", PREF_FLAG_WHISPERS_OF_FRIENDS, true),
    Flag("CheckChatTimestamps", PREF_FLAG_CHAT_TIMESTAMPS, true),
    Flag("CheckInventoryCollapseBags", PREF_FLAG_INVENTORY_ONE_GRID, true),
    Flag("CheckInventoryShowRarity", PREF_FLAG_INVENTORY_RARITY, true),
    Flag("CheckNameplatesShowOther", PREF_FLAG_NAMES_OF_OTHERS, true),
    Flag("CheckNameplatesShowTargets", PREF_FLAG_NAMES_OF_TARGETS, true),
    Flag("CheckDialogPinning", PREF_FLAG_DIALOG_PINNING, true),
    Flag("CheckStartMenuDragging", PREF_FLAG_START_MENU_DRAGGING, true),

    {GRAPHICS, "DropScale", 2, FrameGetUiScale, 1},
    {GRAPHICS, "ChkDpiScaling", {}, Stored(PREF_FLAG_DPI_SCALING), false},
    {GRAPHICS, "CboTerrainQlty", 0, [] { return MapGetPref(MAP_PREF_TEX_QUALITY); }, 1},
    {GRAPHICS, "CboReflectQlty", 3, [] { return MapGetPref(MAP_PREF_REFLECTIONS); }, 3},
    {GRAPHICS, "CboTextureQlty", 0, Metric(GR_METRIC_TEXTURE_DETAIL), 2},
    {GRAPHICS, "CboShadowQlty", 1, [] { return AvPrefGet(AV_PREF_SHADOW_DETAIL); }, 1},
    {GRAPHICS, "CboShaderQlty", 1, Metric(GR_METRIC_DETAIL), 2},
    {GRAPHICS, "CboFpsLimit", 1, [] { return UiGetFrameRateLimit(0, 60, false); }, 30},
    {GRAPHICS, "SliderGamma", 1.0f, Metric(GR_METRIC_GAMMA), 0x38000},
    {GRAPHICS, "ChkVsync", {}, Metric(GR_METRIC_VSYNC), false},
    {GRAPHICS, "ChkHdUi", {}, Stored(PREF_FLAG_HD_UI), false},
    {GRAPHICS, "ChkBloomHD", {}, [] { return PrefGetPostProcessFlags() & POST_PROC_BLOOM_WIDE; }, 0},
    {GRAPHICS, "ChkSsao", {}, [] { return PrefGetPostProcessFlags() & POST_PROC_SSAO; }, 0},
    {GRAPHICS, "ChkPostProcess", {}, PostProcGetState, false},
    {GRAPHICS, "ChkForceFiltering", {}, Metric(GR_METRIC_TEXTURE_FILTER), true},
    {GRAPHICS, "ChkNoLod", {}, Stored(PREF_FLAG_NO_LOD), true},
    {GRAPHICS, "ChkPlayerResolution", {}, Stored(PREF_FLAG_PLAYER_RESOLUTION), true},

    {SOUND, "SliderMaster", 0.5f, IsMasterFull, false},
    {SOUND, "SliderMusic", 0.1f, Volume(SND_TYPE_MUSIC), 10},
    {SOUND, "SliderBackground", 0.29f, Volume(SND_TYPE_CATEGORY), 29},
    {SOUND, "SliderEffects", 0.57f, Volume(SND_TYPE_EFFECT), 57},
    {SOUND, "SliderDialogue", 1.0f, Volume(SND_TYPE_DIALOG), 100},
    {SOUND, "SliderInterface", 0.0f, Volume(SND_TYPE_INTERFACE), 0},
    {SOUND, "ChkMuteInBackground", {}, SndGetBackgroundPlay, true},
    {SOUND, "SliderSoundQuality", 1.0f, SndGetQuality, 4},

    {GAMEPAD, "DropModifiers", 1, Stored(PREF_FLAG_ENABLE_GAMEPAD), true},
    {GAMEPAD, "DropCursorSpeed", 2, UiGamepadGetCursorSpeed, 101},
    {GAMEPAD, "ChkDynamicTargeting", {}, Stored(PREF_FLAG_GAMEPAD_DYNAMIC_TARGETING), true},
};

void Take(const COptionsHands& options, const Step& step) {
    options.ShowPage(step.page);
    if (const int* item = std::get_if<int>(&step.action))
        return options.Pick(step.control, static_cast<size_t>(*item));
    if (const float* fraction = std::get_if<float>(&step.action))
        return options.Slide(step.control, *fraction);
    options.Reach(step.control).Click();
}

// What the control shows.
int64_t Read(const COptionsHands& options, const Step& step) {
    options.ShowPage(step.page);
    const FrameId control = options.Reach(step.control);
    if (std::holds_alternative<int>(step.action))
        return static_cast<int64_t>(*CtlDropListGetSelection(control));
    return std::holds_alternative<float>(step.action) ? CtlSliderGetValue(control) : CtlBtnIsChecked(control);
}

std::u16string GetProfile() { return StrFromUtf8(PrefWriteProfile()); }

}  // namespace

TEST(OptionsSettings, EachActsAtOnceAndOutlastsARestart) {
    std::vector<int64_t> shown;
    std::u16string profile;
    ByteArray accountData;
    {
        CPlayStage stage;
        const COptionsHands options(stage.ui);
        const auto& refreshes = stage.ui.Spy(UI_MSG_MARKUP_REFRESH);
        for (const Step& step : STEPS) {
            EXPECT_NE(step.probe(), step.expected) << step.control;
            Take(options, step);
            stage.ui.Step();
            EXPECT_EQ(step.probe(), step.expected) << step.control;
            shown.push_back(Read(options, step));
        }
        EXPECT_EQ(refreshes, std::vector<uint32_t>{2});
        PrefSetServerSender(PREF_LOCATION_ACCT,
                            [&](std::span<const std::byte> data) { accountData.Assign(data); });
        ASSERT_TRUE(PrefFlush());
        PrefSetServerSender(PREF_LOCATION_ACCT, {});
        profile = GetProfile();
    }
    // The modules keep their settings for as long as the process lives.
    { const CClientStage withDefaults({.screens = OptionsAlone()}); }

    CClientStage stage({.preferences = profile});
    stage.Play();
    HideWorld(stage);
    PrefSetServerData(PREF_LOCATION_ACCT, accountData);
    const COptionsHands options(stage.ui);
    for (size_t i = 0; const Step& step : STEPS) {
        EXPECT_EQ(step.probe(), step.expected) << step.control;
        EXPECT_EQ(Read(options, step), shown[i++]) << step.control;
    }
}

TEST(OptionsSettings, LookingChangesNothingButTheUnsetCursorSpeed) {
    // Two values that no control offers.
    CClientStage stage({.preferences = u"[Prefs]\nTerrainQuality=4\nGamepadCursorSpeed=2"});
    stage.Play();
    HideWorld(stage);
    const COptionsHands options(stage.ui);
    const auto lookAtAll = [&] {
        for (uint32_t page = 0; page < OPTIONS_PAGES; ++page) options.ShowPage(page);
    };
    const std::u16string before = GetProfile();
    lookAtAll();
    EXPECT_EQ(options.Reach("DropCursorSpeed").GetText(), u"Slow");
    options.ShowPage(GRAPHICS);
    EXPECT_EQ(options.Reach("CboTerrainQlty").GetText(), u"Fine");
    options.Toggle();
    EXPECT_EQ(GetProfile(), before);

    PrefSetValue(PREF_VALUE_GAMEPAD_CURSOR_SPEED, 0);
    options.ShowPage(GAMEPAD);
    EXPECT_EQ(PrefGetValue(PREF_VALUE_GAMEPAD_CURSOR_SPEED), 71);
    options.Slide("SliderCursorSpeed", 0.25f);
    EXPECT_EQ(options.Reach("DropCursorSpeed").GetText(), u"Your own");
    EXPECT_TRUE(stage.ui.ShowsText(u"0.55"));
}

TEST(OptionsSettings, EachSizeOfTheInterfaceIsOfferedAndAppliedWhereTheOptionsFit) {
    CClientStage stage({.screens = OptionsAlone()});
    const COptionsHands options(stage.ui);
    for (const auto& [size, largest] :
         {std::pair(Coord2u{1280, 640}, 2), {{1280, 720}, 3}, {{1920, 1080}, 5}}) {
        stage.ui.Resize(size);
        options.ShowPage(GRAPHICS);
        for (int item = 6; item-- > 0;) {
            options.Pick("DropScale", static_cast<size_t>(item));
            EXPECT_EQ(FrameGetUiScale(), UI_SCALE_SMALLEST + std::min(item, largest));
        }
    }
}

TEST(OptionsSettings, QualityAndItsPartsFollowEachOther) {
    CClientStage stage({.screens = OptionsAlone()});
    const COptionsHands options(stage.ui);
    options.ShowPage(GRAPHICS);
    const auto getLevel = [&] { return CtlSliderGetValue(options.Reach("SliderQuality")); };
    for (const int level : {0, 1, 2, 3}) {
        options.Slide("SliderQuality", static_cast<float>(level) / 3);
        EXPECT_EQ(getLevel(), level);
        EXPECT_EQ(CtlDropListGetSelection(options.Reach("CboShadowQlty")), level + 1);
        EXPECT_EQ(PostProcGetState(), level >= 2);
        EXPECT_EQ(FrameIsEnabled(options.Reach("ChkSsao")), level >= 2);
    }
    options.Pick("CboReflectQlty", 1);
    EXPECT_EQ(getLevel(), 2);

    options.Pick("CboShaderQlty", 0);
    options.Reach("ChkVsync").Click();
    options.Reach("BtnAutoDetect").Click();
    EXPECT_EQ(GrDeviceGetMetric(GR_METRIC_GAMMA), 65404);
    EXPECT_EQ(CtlSliderGetValue(options.Reach("SliderGamma")), 166);
    EXPECT_TRUE(CtlBtnIsChecked(options.Reach("ChkVsync")));
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_SHADER_QUALITY), 1);
}

TEST(OptionsSettings, AHundredChangesOfTheQualityLeaveNoGrowth) {
    CPlayStage stage;
    const COptionsHands options(stage.ui);
    options.ShowPage(GRAPHICS);
    const FrameId slider = options.Reach("SliderQuality");
    const auto measure = [&](int changes) {
        for (int i = 0; i < changes; ++i) {
            FrameNotify(slider, CTL_SLIDER_NOTIFY_CHANGED, i % 4);
            stage.Wait(0.2f);
        }
        return mallinfo2().uordblks + mallinfo2().hblkhd;
    };
    const size_t before = measure(60);  // caches fill meanwhile
    EXPECT_LT(measure(100), before + (1 << 20));
}

TEST(OptionsSettings, AWeakDeviceLowersTheQualityOnceAndOnlyWhereNothingWasChosen) {
    {
        const CClientStage stage({.screens = OptionsAlone()});
        UiSettingsChooseAtStart();
        EXPECT_FALSE(PostProcGetState());
        EXPECT_EQ(PrefGetEnum(PREF_ENUM_SHADOW_QUALITY), 1);

        UiSettingSet(PREF_FLAG_POST_PROCESS, true);
        PrefLoadProfile(GetProfile());
        UiSettingsChooseAtStart();
        EXPECT_TRUE(PrefGetFlag(PREF_FLAG_POST_PROCESS));
    }
    const CClientStage stage({.preferences = u"[Prefs]\nShadowQuality=4", .screens = OptionsAlone()});
    UiSettingsChooseAtStart();
    EXPECT_EQ(PrefGetEnum(PREF_ENUM_SHADOW_QUALITY), 4);
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_POST_PROCESS));
}

TEST(OptionsSettings, SoundDefaultsAreHeardAndStored) {
    CClientStage stage({.preferences = u"[Prefs]\nVolMaster=20\nVolMusic=5\nVolUi=7\nSoundGlobalFocus=1\n"
                                       u"SoundOptimizeStereo=1\nSoundQuality=0",
                        .screens = OptionsAlone()});
    SndSetDeviceChoice(SND_DEVICE_OPENAL);
    const COptionsHands options(stage.ui);
    options.ShowPage(SOUND);
    options.Reach("ChkRooms").Click();
    EXPECT_FALSE(SndGetOpenAlEnabled() || SndGetReverbEnabled() || PrefGetFlag(PREF_FLAG_SOUND_EAX));

    options.Reach("BtnSoundDefaults").Click();
    stage.ui.Step();
    EXPECT_TRUE(IsMasterFull());
    EXPECT_TRUE(SndGetOpenAlEnabled());
    EXPECT_EQ(Volume(SND_TYPE_INTERFACE)(), 80);
    EXPECT_EQ(GetProfile().find(u"Vol"), std::u16string::npos);
    EXPECT_EQ(GetProfile().find(u"Sound"), std::u16string::npos);
}

TEST(OptionsSettings, ALanguageRenewsEveryLabel) {
    CPlayStage stage;
    UiTest& ui = stage.ui;
    ui.LateTexts();
    const COptionsHands options(ui);
    const auto readAll = [&] {
        std::u16string texts;
        for (uint32_t page = 0; page < OPTIONS_PAGES; ++page) {
            options.ShowPage(page);
            ui.Wait(0.3f);
            texts += ui.Find("Options/1").GetText();
        }
        return texts;
    };
    readAll();
    options.ShowPage(GENERAL);
    options.Pick("LanguagesDropList", TEXT_LANGUAGE_GERMAN);
    EXPECT_EQ(UiLanguageGetEffective(LANGUAGE_USE_AUDIO), TEXT_LANGUAGE_GERMAN);
    const std::u16string renewed = readAll();
    options.Toggle();
    EXPECT_EQ(renewed, readAll());
    EXPECT_NE(renewed.find(u"Ansicht: Andere Sprache"), std::u16string::npos);
}

TEST(OptionsDevelopers, DescribeATextStyle) {
    const std::u16string text =
        DlgDevTextDescribe({TEXT_STYLE_DARK_BODY, FONT_TITLE, 0x611, {1, 0, 171}}, 16);
    EXPECT_EQ(text,
              u"    * Style: ? (12)\n    * Font: TITLEBAR (2)\n    * Effects: 0x611 (Bold, Shadow, ?)\n"
              u"    * Color (RGB): 0x0100AB (1, 0, 171)\n    * Height: 16.0\n\n");
}
