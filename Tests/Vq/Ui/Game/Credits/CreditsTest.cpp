#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstCredits.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Game/Credits/Assets.h"
#include "Vq/Ui/Game/Credits/Credits.h"
#include "Vq/Ui/Game/Help/Assets.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

struct Credits : testing::Test {
    std::u16string GetCaption(uint32_t chapter, size_t index) {
        return ui.Decode(TextEncodeId(ConstCreditsGet(chapter)[index].category));
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Credits, RollOverThePlayWithoutDisturbingIt) {
    FrameBroadcastMsg(UI_MSG_MISSION_CREDITS, 2u);
    stage.Wait(20);
    ASSERT_TRUE(stage.GetChild(CONTROL_CREDITS));
    EXPECT_TRUE(ui.ShowsText(GetCaption(2, 0)));
    EXPECT_FALSE(ui.ShowsText(GetCaption(2, 40)));
    stage.Photograph("CreditsRoll");
    const Coord2f before = stage.GetOwn().GetPoint().Xy();
    ui.ClickAt(stage.GetScreenPoint(before + Coord2f{150, 0}));
    stage.Wait(2);
    EXPECT_NE(stage.GetOwn().GetPoint().Xy(), before);

    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    stage.Wait(1);
    ASSERT_TRUE(stage.GetChild(CONTROL_CREDITS));
    // The credits of a chapter without any have soon passed.
    FrameSendMsg(stage.GetChild(CONTROL_CREDITS), CREDITS_MSG_SET_CHAPTER, 1u);
    EXPECT_TRUE(stage.WaitFor([&] { return !stage.GetChild(CONTROL_CREDITS); }, 60));
}

TEST_F(Credits, CanBeReadInAWindow) {
    stage.Command(CONST_KEY_PANEL_HELP);
    ui.Wait(0.5f);
    stage.Photograph("CreditsInHelp");
    EXPECT_EQ(ui.Audit(), "");
    ui.FindText(TEXT_HELP_CREDITS).Click();
    stage.Command(CONST_KEY_PANEL_HELP);
    EXPECT_FALSE(ui.Shows("CreditsCategory")) << "the latest chapter names nobody";
    ui.Find("CreditsWindow/UiCtlDropList").Click();
    ui.FindText(ConstChapterGetText3(2)).Click();
    EXPECT_TRUE(ui.ShowsText(GetCaption(2, 0)));
    ui.Wait(0.5f);
    stage.Photograph("CreditsWindow");
    EXPECT_EQ(ui.Audit(), "");
    ui.Monkey(2, 100);
}

TEST(CreditsOnASmallScreen, HaveRoomForLongTexts) {
    CPlayStage stage({.size = {800, 600}});
    UiTest& ui = stage.ui;
    ui.LateTexts();
    ui.LongTexts();
    FrameBroadcastMsg(UI_MSG_CREDITS_DIALOG);
    ui.Wait(0.5f);
    const UiTarget chapters = ui.Find("CreditsWindow/UiCtlDropList");
    chapters.Click();
    ui.Wait(0.5f);
    stage.Photograph("CreditsSmallChapters");
    EXPECT_EQ(ui.Audit(), "");
    ui.FindText(ConstChapterGetText3(3)).Click();
    ui.Wait(0.5f);
    stage.Photograph("CreditsSmall");
    EXPECT_EQ(ui.Audit(), "");
}

}  // namespace
