// Goes through every dialog about the account, and audits it. With TESSARINE_PICTURES set it writes them to
// Build/Gallery/Account*.png.
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Platform/Steam/Steam.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"

namespace {

struct Look {
    const char* name;
    Coord2u size;
    ETextLanguage language;
};

class AccountPictures : public testing::TestWithParam<Look> {
protected:
    // At a large interface. Drawing takes its time, so it happens only when somebody wants to look.
    static ClientStageDesc Describe(bool isByPortal) {
        return {.size = GetParam().size,
                .draws = getenv("TESSARINE_PICTURES") != nullptr,
                .preferences = u"[Prefs]\nUiScale=1",
                .isByPortal = isByPortal};
    }
    static void Show(CLoginStage& stage, std::string_view path) {
        stage.Await(path);
        EXPECT_EQ(stage.ui.Audit(), "") << path;
        stage.client.Photograph(StrPrintf("Account%s%s", GetParam().name, path));
    }
};

TEST_P(AccountPictures, WithAPassword) {
    CLoginStage stage(Describe(true));
    UiTest& ui = stage.ui;
    const auto show = [&](std::string_view path) { Show(stage, path); };
    ui.SetLanguage(GetParam().language);
    show("ActFrLogin");

    ui.FindText(TEXT_LOGIN_CREATE_ACCOUNT).Click();
    show("ActCreateStart");
    ui.FindText(TEXT_CREATE_NEW).Click();
    ui.Key(KEY_RETURN);
    ui.Type(u"a@b.org");
    show("ActCrEmail");
    for (int page = 0; page < 2; ++page) ui.Key(KEY_ESCAPE);
    ui.Wait(0.3f);

    for (const auto& [name, dialog] :
         {std::pair(u"factor@sandbox", "SecondFactor"), {u"several@sandbox", "ChooseAccount"}}) {
        stage.LogIn(name);
        show(dialog);
        ui.Find("BtnCancel").Click();
        ui.Wait(0.1f);
    }
    stage.LogIn(u"returned@sandbox");
    show("ValidationError");
    FrameNotify(ui.Find("ValidationError"), ACT_VALIDATION_NOTIFY_CHANGE_ADDRESS);
    show("Rename");
    ui.Key(KEY_ESCAPE);

    for (const FrameRecipe& recipe :
         {ActDlgMatrixCardProc(ActMatrixCells{0, 40, 80}), ActDlgPlatformAccountLinkProc()}) {
        const UiTarget dialog = ui.Open(recipe, FRAME_STYLE_POPUP | FRAME_STYLE_MODAL);
        FrameAddClass(dialog, UiCtlDlgProc());
        FrameClearContent(dialog);
        FrameInvalidateSize(dialog);
        show(recipe.GetProc()->name);
        FrameDestroy(dialog);
    }

    stage.LogIn(u"player@sandbox");
    show("Eula");
    ui.Key(KEY_RETURN);
    ASSERT_TRUE(stage.AwaitSelection());

    for (const auto& [request, page] : {std::pair(&UI_PREGAME_NOTIFY_EDIT_ACCOUNT, "TypeExplainText"),
                                        {&UI_PREGAME_NOTIFY_EDIT_MAIL, "PasswordReset"}}) {
        FrameNotify(ui.Find("UiPregame"), *request);
        show(page);
        UiReauthBoxShow(stage.client.GetGameFrame(), 100);
        show("ActDlgAuth");
        ui.Key(KEY_ESCAPE);
        ui.Key(KEY_ESCAPE);
        ui.WaitFor([&] { return !ui.Shows("ActEdit"); });
    }
}

TEST_P(AccountPictures, ThroughThePlatform) {
    const CSteamStandIn platform({});
    CLoginStage stage(Describe(true));
    stage.ui.SetLanguage(GetParam().language);
    Show(stage, "ActChooseLoginType");
    stage.ui.Find("BtnCreatePlatform").Click();
    Show(stage, "ActDisplayName");
    stage.ui.Find("ButtonCancel").Click();
    stage.ui.Find("BtnLoginExisting").Click();
    stage.CloseBox();
    Show(stage, "ActLoginExisting");
}

TEST_P(AccountPictures, InAsia) {
    CLoginStage stage(Describe(false));
    UiTest& ui = stage.ui;
    stage.client.sandbox->auth->territory = TERRITORY_KOREA;
    stage.client.sandbox->auth->GetLine().Cut();
    stage.Await("RatingKorea");
    ui.Type(u"a(b");
    Show(stage, "RatingKorea");
    ui.SetLanguage(TEXT_LANGUAGE_CHINESE_SIMPLIFIED);
    Show(stage, "DrpTerritory");
}

TEST_P(AccountPictures, OfAnAccountThatHasLoggedInDirectly) {
    CLoginStage stage(Describe(false));
    stage.ui.SetLanguage(GetParam().language);
    stage.SkipLicence(u"player@sandbox");
    stage.LogIn(u"player@sandbox");
    stage.ui.WaitFor([&] { return !stage.ui.Shows("ActFrLogin"); });
    FrameNotify(stage.ui.Find("UiPregame"), UI_PREGAME_NOTIFY_EDIT_ACCOUNT);
    Show(stage, "ActDlgConciseSkillTextOffer");
    CtlBtnClick(stage.ui.Find("ActDlgConciseSkillTextOffer/1"));
    Show(stage, "TypePasswordBtn");
}

INSTANTIATE_TEST_SUITE_P(, AccountPictures,
                         testing::Values(Look{"Small", {800, 600}, TEXT_LANGUAGE_GERMAN},
                                         Look{"Large", {1920, 1080}, TEXT_LANGUAGE_ENGLISH},
                                         Look{"Wide", {1680, 720}, TEXT_LANGUAGE_ENGLISH}),
                         [](const auto& look) { return look.param.name; });

}  // namespace
