#include "Engine/Controls/List/CtlDropList.h"
#include "Tests/Vq/Ui/Pregame/Select/SelectStage.h"
#include "Vq/Ui/Pregame/Select/UiReconnect.h"

// The pictures are in Build/Gallery afterwards.
TEST(SelectPictures, AFewCharactersAndTheDialogs) {
    SelectStage stage({.size = {320, 240}, .draws = true});
    UiTest& ui = stage.ui;
    const auto look = [&](std::string_view name) {
        ui.Step(500);
        EXPECT_EQ(ui.Audit(), "") << name;
        stage.client.Photograph(name);
    };
    stage.Add(u"Ada Quill");
    stage.Add(u"Ben Marl");
    stage.Buy(NET_ACCOUNT_ITEM_CHARACTER_SLOT);
    stage.Buy(NET_ACCOUNT_ITEM_PAID_RENAME);
    stage.LogIn();
    CtlDropListSelect(ui.Find("StatusOverride"), 2);  // the longest
    ui.Resize({1280, 720});
    look("SelectTwo");

    ui.MouseMove({400, 500});
    ui.MouseWheel(-4);
    ui.MouseDown(MOUSE_RIGHT);
    InputPost(INPUT_MOUSE_DELTA, {BUTTONS, 0, 0.4f, -0.2f, 1 << MOUSE_RIGHT, 0});
    ui.MouseUp(MOUSE_RIGHT);
    ui.Resize({800, 600});
    look("SelectSmall");
    for (const std::string button : {"CharDelete", "CharRename"}) {
        ui.Find(button).Click();
        look("Select" + button);
        ui.Key(KEY_ESCAPE);
    }
    const FrameId question = ui.Open(
        DlgReconnectProc({true, CodedString(TextEncodeId(TEXT_ID_LITERAL, u"Return to your game?"))}));
    look("SelectReconnect");
    FrameDestroy(question);
}

TEST(SelectPictures, TwentyCharacters) {
    SelectStage stage({.size = {320, 240}, .draws = true});
    stage.AddCrowd(20);
    stage.LogIn();
    for (const Coord2u size : {Coord2u{1920, 1080}, {1680, 720}}) {
        stage.ui.Resize(size);
        stage.ui.Step(500);
        EXPECT_EQ(stage.ui.Audit(), "");
        stage.client.Photograph(StrPrintf("SelectTwenty%u", size.x));
    }
}

TEST(SelectPictures, AllButtonsFitTheLargestInterface) {
    for (const bool isLong : {false, true}) {
        SelectStage stage({.size = {1152, 864}, .draws = true, .preferences = u"[Prefs]\nUiScale=4"});
        if (isLong) stage.ui.LongTexts();
        stage.Add(u"Ada Quill");
        stage.Buy(NET_ACCOUNT_ITEM_PAID_RENAME);
        stage.LogIn();
        EXPECT_EQ(stage.ui.Audit(), "");
        stage.client.Photograph(StrPrintf("SelectLargest%d", isLong));
    }
}
