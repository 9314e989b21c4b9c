#include "Base/File/File.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Pref/Pref.h"

namespace {

// With mouse and keys alone.
TEST(Pregame, LeadsIntoTheWorldAndBackAndOut) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    stage.LogIn(u"player@sandbox");
    stage.Await("Eula/BtnAccept").Click();
    stage.Await("ActDlgConciseSkillTextOffer");
    ui.Key(KEY_A + (u's' - u'a'));  // as the button says
    ASSERT_TRUE(stage.AwaitSelection());

    ui.Find("EditAcct").Click();
    EXPECT_EQ(UiGetState(), UI_STATE_ACCOUNT_EDIT);
    EXPECT_FALSE(ui.Shows("Logout"));
    EXPECT_FALSE(FrameIsEnabled(ui.Find("BtnNext")));
    ui.Find("TypeAddressBtn").Click();
    const auto& addresses = ui.Spy(UI_MSG_OPEN_URL);
    PrefSetFlag(PREF_FLAG_CONFIRM_WEB, false);
    ui.Find("BtnNext").Click();
    EXPECT_EQ(addresses.size(), 1u);
    ui.Key(KEY_ESCAPE);
    ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_SELECT; });

    ui.Find("Play").Click();
    stage.client.WaitForGame();
    EXPECT_EQ(stage.client.GetPlayer().GetName(), u"Ada Quill");
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_SELECTION);
    ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_SELECT; });
    EXPECT_FALSE(ui.Shows("ActFrLogin"));

    // A game that ends by itself logs nobody out.
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE);
    stage.Await("Logout").Click();
    EXPECT_EQ(UiGetState(), UI_STATE_PREGAME_LOGIN);
    EXPECT_FALSE(NetGameClientIsLoggedIn());

    // The account has been asked about licence and descriptions, and keeps its answers.
    stage.LogIn(u"player@sandbox");
    stage.Await("Logout");
    EXPECT_FALSE(ui.Shows("ActDlgConciseSkillTextOffer"));
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT));
}

// As when the file on the disk was damaged.
TEST(Pregame, ShowsNobodyBeforeTheCompositesHaveCome) {
    CLoginStage stage;
    stage.SkipLicence(u"player@sandbox");
    const ByteArray composites = *ContentGetCatalog().Read(CPS_DATA_FILE);
    ASSERT_TRUE(FileDelete(CPS_DATA_FILE));
    CpsDataSet({});
    stage.LogIn(u"player@sandbox");
    stage.ui.Wait(3);
    EXPECT_EQ(UiGetState(), UI_STATE_PREGAME_LOGIN);
    ASSERT_TRUE(FileWrite(CPS_DATA_FILE, composites));
    EXPECT_TRUE(stage.AwaitSelection());
}

}  // namespace
