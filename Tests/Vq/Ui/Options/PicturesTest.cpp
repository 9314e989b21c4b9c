// Every page passes the audit. With TESSARINE_PICTURES=1, look at Build/Gallery/Options*.png.
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Options/OptionsStage.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Options/Options.h"

namespace {

const bool WANTS_PICTURES = getenv("TESSARINE_PICTURES");

void ShowAllPages(UiTest& ui, const std::function<void(const std::string&)>& photograph) {
    const COptionsHands options(ui);
    for (const uint32_t language : {TEXT_LANGUAGE_GERMAN, TEXT_LANGUAGE_ENGLISH}) {
        UiLanguageSet(language, LANGUAGE_USE_TEXT);
        for (uint32_t page = 0; page < OPTIONS_PAGES; ++page) {
            if (!options.IsOpen()) options.Toggle();
            const FrameId tabs = ui.Find("Options/1");
            if (!CtlPageIsTabEnabled(tabs, page)) continue;
            options.ShowPage(page);
            const auto show = [&](const char* part) {
                const std::string name = StrPrintf("%s%u%s", language ? "De" : "En", page, part);
                EXPECT_EQ(ui.Audit(), "") << name;
                photograph(name);
            };
            show("");
            const FrameId view = CtlPageGetPage(tabs, page);
            if (page == KEY_BINDINGS || page == LAYOUT || !CtlViewGetScrollDataV(view).page) continue;
            CtlViewSetScrollPosV(view, 10'000);
            show("End");
            CtlViewSetScrollPosV(view, 0);
        }
    }
}

}  // namespace

TEST(OptionsPictures, BeforeTheGameOnTheSmallestScreen) {
    CClientStage stage({.size = {800, 600}, .draws = WANTS_PICTURES});
    stage.ui.FindText(u"Options").Click();
    ShowAllPages(stage.ui, [&](const std::string& name) { stage.Photograph("OptionsPregame" + name); });

    const COptionsHands options(stage.ui);
    constexpr std::pair<EOptionsPage, const char*> LISTS[] = {
        {GENERAL, "LanguagesDropList"}, {GENERAL, "PregameSceneDropList"}, {GRAPHICS, "DropResolution"},
        {GRAPHICS, "DropMultiSample"},  {GRAPHICS, "CboShadowQlty"},       {GRAPHICS, "CboFpsLimit"},
        {GAMEPAD, "DropModifiers"}};
    for (const uint32_t language : {TEXT_LANGUAGE_GERMAN, TEXT_LANGUAGE_ENGLISH}) {
        UiLanguageSet(language, LANGUAGE_USE_TEXT);
        for (const auto& [page, list] : LISTS) {
            options.ShowPage(page);
            options.Reach(list).Click();
            EXPECT_EQ(stage.ui.Audit(), "") << list;
            stage.Photograph(StrPrintf("Options%s%u", list, language));
            stage.ui.Key(KEY_ESCAPE);
        }
    }
    options.ShowPage(GRAPHICS);
    options.Pick("DropResolution", GR_WINDOW_MONITOR + 1);
    EXPECT_EQ(stage.ui.Audit(), "");
    stage.Photograph("OptionsCountdown");
}

TEST(OptionsPictures, InTheGame) {
    CPlayStage stage({.draws = WANTS_PICTURES});
    ShowAllPages(stage.ui, [&](const std::string& name) { stage.Photograph("OptionsGame" + name); });
    COptionsHands(stage.ui).Toggle();

    stage.ui.Open(DlgDevTextProc(), {560, 60, 1160, 660});
    stage.ui.Open(DlgDevSoundProc());
    EXPECT_EQ(stage.ui.Audit(), "");
    stage.Photograph("OptionsDevelopers");
}

TEST(OptionsPictures, OfTheFourQualities) {
    CPlayStage stage({.draws = WANTS_PICTURES});
    // Only the best gives so many a true shadow.
    for (const float distance : {-60, 40, 140, 240})
        for (const float sideways : {-160, -80, 80, 160}) {
            const Coord2f at = stage.GetAhead(distance, sideways);
            FolkAdd(stage.GetOwn().game, FOLK_FARMER, FolkGetSpot({at.x, at.y, 0}));
        }
    stage.Wait(2);
    const COptionsHands options(stage.ui);
    for (int level = 0; level < 4; ++level) {
        options.ShowPage(GRAPHICS);
        options.Slide("SliderQuality", static_cast<float>(level) / 3);
        EXPECT_EQ(stage.ui.Audit(), "") << level;
        options.Toggle();
        stage.Photograph(StrPrintf("OptionsQuality%u", level));
    }
}
