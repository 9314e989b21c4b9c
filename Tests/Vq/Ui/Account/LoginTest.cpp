#include "Base/Os/Worker.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Platform/Steam/Steam.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"
#include "Vq/Diag/Diag.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActCtlLogin.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"

namespace {

bool Contains(std::u16string_view text, std::u16string_view part) { return text.find(part) != text.npos; }

TEST(Login, ANewcomerMakesAnAccountAndMustAcceptTheLicenceOnce) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    ui.FindText(TEXT_LOGIN_CREATE_ACCOUNT).Click();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("ActCreate/BtnNext")));
    ui.FindText(TEXT_CREATE_NEW).Click();
    ui.Key(KEY_RETURN);
    for (const std::u16string_view text : {u"new@example.com", u"new@example.org", u"sixsix", u"sixsix"}) {
        ui.Type(text);
        ui.Key(KEY_TAB);
    }
    const UiTarget create = ui.Find("ActCreate/BtnCreate");
    stage.Fill("EmailVerifyEdit", u"new@example.com");
    EXPECT_FALSE(FrameIsEnabled(create));
    for (const char* edit : {"PasswordEdit", "PasswordVerifyEdit"}) stage.Fill(edit, u"seven77");
    ui.Key(KEY_ESCAPE);
    ui.Key(KEY_RETURN);
    create.Click();
    EXPECT_TRUE(Contains(stage.CloseBox(), ui.Decode(TextEncodeId(TEXT_CREATE_DONE))));
    ui.WaitFor([&] { return !ui.Shows("ActCreate"); });

    stage.LogIn(u"new@example.com", u"seven77");
    stage.Await("Eula/BtnDecline").Click();
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    EXPECT_EQ(CtlEditGetText(ui.Find("EditPassword")), u"");

    for (const bool isFirst : {true, false}) {
        stage.LogIn(u"new@example.com", u"seven77");
        if (isFirst) stage.Await("Eula/BtnAccept").Click();
        ASSERT_TRUE(stage.AwaitSelection());
        FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);
        EXPECT_FALSE(NetGameClientIsLoggedIn());
    }
}

TEST(Login, EveryFailureLeavesTheDialogReadyForAnotherTry) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    const auto expectReady = [&] {
        ui.WaitFor([&] { return FrameIsEnabled(ui.Find("ActDlgLogin")); });
        EXPECT_TRUE(FrameHasFocus(ui.Find("EditPassword")));
        EXPECT_EQ(CtlEditGetText(ui.Find("EditPassword")), u"");
        EXPECT_FALSE(FrameIsEnabled(ui.Find("BtnLogin")));
    };
    for (const auto& [name, password] : {std::pair(u"player@sandbox", u"wrong"),
                                         {u"no address", u"sandbox"},
                                         {u"suspended@sandbox", u"sandbox"},
                                         {u"factor@sandbox", u"sandbox"}}) {
        stage.LogIn(name, password);
        stage.CloseBox();
        expectReady();
    }

    stage.client.sandbox->auth->GetLine().Stall(5'000);
    stage.LogIn(u"player@sandbox");
    stage.Await("DlgNetCancel");
    ui.Key(KEY_ESCAPE);
    expectReady();
    ui.Wait(3);
    EXPECT_FALSE(NetGameClientIsLoggedIn());

    stage.LogIn(u"player@sandbox");
    stage.Await("Eula");
}

TEST(Login, AConnectionThatIsCutAtAnyPointLeavesAWayOn) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    CBadLine& line = stage.client.sandbox->auth->GetLine();
    // A step each: the challenge, the proof, the session, and then the licence.
    line.delayMs = UiTest::STEP_MS;
    for (int steps = 0; steps < 10; steps += 2) {
        stage.LogIn(u"player@sandbox");
        for (int step = 0; step < steps; ++step) ui.Step();
        line.Cut();
        ASSERT_TRUE(ui.WaitFor([&] { return ui.Shows("UiMsgBox") || ui.Shows("Eula"); })) << steps;
        ui.Key(KEY_ESCAPE);
        ui.Wait(1);
        EXPECT_FALSE(NetGameClientIsLoggedIn()) << steps;
    }
    stage.LogIn(u"player@sandbox");
    stage.Await("Eula");
    line.Cut();
    ui.Key(KEY_RETURN);
    EXPECT_TRUE(stage.AwaitSelection());
}

TEST(Login, SurvivesAMonkeyAndLateTexts) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    ui.LateTexts();
    stage.LogIn(u"returned@sandbox");
    stage.Await("ValidationError");
    ui.Monkey(1, 300);
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);
    FrameNotify(ui.Find("UiPregame"), UI_PREGAME_NOTIFY_CREATE_ACCOUNT);
    ui.Key(KEY_RETURN);
    ui.Monkey(2, 300);
    EXPECT_NE(UiGetState(), UI_STATE_NONE);
    ui.ForgiveErrors("keyring");
}

TEST(Login, RemembersOnlyWhatThePlayerWants) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    stage.SkipLicence(u"player@sandbox");
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", true);
    int deletions = 0;
    const EventHandler onDeletion = EventRegister(NET_EVENT_CREDENTIAL_DELETE, [&] { ++deletions; });
    ui.Find("BtnRememberPass").Click();
    EXPECT_TRUE(PrefGetFlag(PREF_FLAG_EMAIL_ADDRESS));
    EXPECT_TRUE(Contains(stage.CloseBox(), u"keyring"));
    ui.ExpectError("keyring");
    EXPECT_FALSE(PrefGetFlag(PREF_FLAG_SAVE_PASSWORD));
    ui.WaitFor([&] { return deletions; });
    ui.Find("BtnRemember").Click();

    for (const std::u16string_view remembered : {u"", u"player@sandbox"}) {
        if (!remembered.empty()) ui.Find("BtnRemember").Click();
        stage.LogIn(u"player@sandbox");
        ASSERT_TRUE(stage.AwaitSelection());
        FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);
        EXPECT_EQ(CtlEditGetText(ui.Find("EditAccount")), remembered);
    }

    PrefSetFlag(PREF_FLAG_HIDE_ACCOUNT_NAME, true);
    EXPECT_EQ(ui.Find("EditAccount").GetText(), u"**************");
    EXPECT_EQ(CtlEditGetText(ui.Find("EditAccount")), u"player@sandbox");

    stage.Fill("EditAccount", u"partner");
    ui.SetLanguage(TEXT_LANGUAGE_CHINESE_SIMPLIFIED);
    EXPECT_TRUE(ui.Shows("DrpTerritory"));
    EXPECT_EQ(ActCtlLoginGetCredentials(ui.Find("ActCtlLogin")).account, u"partner@china");
}

TEST(Login, TheSwitchesLogInByThemselves) {
    CClientStage stage(
        {.switches = {"-email", "nobody@sandbox", "-password", "unknown", "-character", "No One"}});
    stage.ui.WaitFor([&] { return stage.ui.Shows("UiMsgBox"); });
}

TEST(Login, TheConnectionIsTestedWhileTheScreenGoesOn) {
    CLoginStage stage;
    bool isWaiting = false;
    const auto onDone = EventRegister(
        DIAG_EVENT_DONE,
        [&](const DiagOutcome&) { isWaiting = !FrameIsEnabled(stage.ui.Find("ActDlgLogin")); }, INT_MAX);
    stage.ui.FindText(TEXT_LOGIN_DIAGNOSE).Click();
    WorkerStop();
    EXPECT_TRUE(Contains(stage.CloseBox(), u"servers can be reached"));
    EXPECT_TRUE(isWaiting);
    EXPECT_TRUE(FrameIsEnabled(stage.ui.Find("ActDlgLogin")));
}

TEST(Login, ReturnedMailCanBeSentAgainOrTheAddressChanged) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    stage.LogIn(u"returned@sandbox");
    stage.Await("ValidationError");
    ui.FindText(u"send the mail again").Click();
    EXPECT_TRUE(Contains(stage.CloseBox(), u"returned@sandbox"));
    EXPECT_NE(stage.lastMail, "");
    stage.Await("Eula/BtnDecline").Click();

    ASSERT_TRUE(stage.client.sandbox->accounts->Change(
        stage.GetAccount(u"returned@sandbox").id,
        [](Account& account) { account.mail = NET_MAIL_VALIDATION_REJECTED; }));
    stage.LogIn(u"returned@sandbox");
    stage.Await("ValidationError");
    ui.FindText(u"change it").Click();
    stage.Fill("EditEmail1", u"found@example.com");
    for (const auto& [again, password, isChanged] : {std::tuple(u"found@example.org", u"sandbox", false),
                                                     {u"found@example.com", u"wrong", false},
                                                     {u"found@example.com", u"sandbox", true}}) {
        stage.Fill("EditEmail2", again);
        stage.Fill("EditPass", password);
        ui.Key(KEY_RETURN);
        stage.CloseBox();
        EXPECT_EQ(bool(stage.client.sandbox->accounts->FindByName(u"found@example.com")), isChanged);
    }
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    EXPECT_TRUE(FrameHasFocus(ui.Find("EditAccount")));
}

TEST(Login, ThePortalAsksForACodeAndForAGameAccount) {
    CLoginStage stage({.isByPortal = true});
    UiTest& ui = stage.ui;
    stage.SkipLicence(u"factor@sandbox");
    const auto askForCode = [&] {
        stage.LogIn(u"factor@sandbox");
        stage.Await("SecondFactor");
    };
    askForCode();
    ui.Key(KEY_ESCAPE);
    ui.WaitFor([&] { return FrameIsEnabled(ui.Find("ActDlgLogin")); });

    askForCode();
    ui.Type(u"1");
    ui.Key(KEY_RETURN);
    stage.CloseBox();

    askForCode();
    ui.Wait(4);  // the log-in's own wait mustn't get in the way
    EXPECT_EQ(EventContextGet().GetInputState().GetTypingToRecord(), EVENT_TYPING_MASKED);
    ui.Type(StrFromUtf8(stage.lastMail.substr(stage.lastMail.rfind(' ') + 1)));
    ui.Key(KEY_RETURN);
    ASSERT_TRUE(stage.AwaitSelection());
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);

    stage.LogIn(u"several@sandbox");
    stage.Await("ChooseAccount");
    ui.FindText(u"second@sandbox").DoubleClick();
    stage.Await("Eula");
    EXPECT_EQ(NetGameClientGetAccountName(), u"second@sandbox");

    ui.Find("Eula/BtnAccept").ReachByPad();
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_TRUE(stage.AwaitSelection());
}

TEST(Login, ThePlatformsUserMakesAnAccountAndIsLaterAskedWhetherHeWantsIt) {
    const CSteamStandIn platform({.userId = 7});
    CLoginStage stage({.isByPortal = true});
    UiTest& ui = stage.ui;
    stage.Await("BtnCreatePlatform").Click();
    ui.Type(u"Al");
    EXPECT_FALSE(FrameIsEnabled(ui.Find("ButtonSubmit")));
    ui.Type(u"ma");
    ui.Key(KEY_RETURN);
    stage.Await("Eula/BtnAccept").Click();
    ASSERT_TRUE(stage.AwaitSelection());
    EXPECT_EQ(PrefGetValue(PREF_VALUE_LAST_LOGIN_METHOD), ACT_LOGIN_METHOD_PLATFORM);

    PrefSetFlag(PREF_FLAG_PLATFORM_AUTO_LOGIN, false);
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE, UI_LEAVE_TO_LOGIN);
    stage.Await("BtnLoginExisting").Click();
    stage.CloseBox();
    EXPECT_FALSE(NetGameClientIsLoggedIn());
    stage.Await("ButtonCancel").Click();
    stage.Await("BtnCreatePlatform").Click();
    EXPECT_TRUE(stage.AwaitSelection());
}

TEST(Login, AServerThatWantsThePasswordAgainGetsItForTheSameAccount) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    stage.SkipLicence(u"player@sandbox");
    stage.LogIn(u"player@sandbox");
    ASSERT_TRUE(stage.AwaitSelection());

    const auto& accepted = ui.Spy(UI_QUESTION_NOTIFY_ACCEPTED);
    UiReauthBoxShow(stage.client.GetGameFrame(), 100);
    for (const std::u16string_view password : {std::u16string_view(u"wrong"), WELCOME_PASSWORD}) {
        EXPECT_FALSE(FrameIsEnabled(ui.Find("ActDlgAuth/EditAccount")));
        ui.Key(KEY_A, KEY_MODIFIER_CTRL);
        ui.Type(password);
        ui.Key(KEY_RETURN);
        if (password != WELCOME_PASSWORD) stage.CloseBox();
    }
    ui.WaitFor([&] { return !ui.Shows("ActDlgAuth"); });
    EXPECT_FALSE(accepted.empty());
    EXPECT_TRUE(NetGameClientIsLoggedIn());
}

}  // namespace
