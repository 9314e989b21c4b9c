// Every screen before the game, at each size of the interface, in the smallest window that allows it.
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"
#include "Tests/Vq/Ui/Store/StoreStage.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Create/CrContext.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"

namespace {

class InterfaceSize : public testing::TestWithParam<int32_t> {
protected:
    const ClientStageDesc desc = {.draws = std::getenv("TESSARINE_PICTURES") != nullptr,
                                  .preferences = StrPrintf(u"[Prefs]\nUiScale=%d", GetParam())};

    static void MakeSmall(UiTest& ui) {
        const auto fits = [&](Coord2u size) {
            ui.Resize(size);
            ui.Step();
            return FrameGetUiScale() == GetParam();
        };
        Coord2u size = {800, 600};
        while (!fits({size.x, 1200})) size.x += 8;
        while (!fits(size)) size.y += 8;
    }
    static void Look(CClientStage& client, std::string_view name) {
        client.ui.Wait(1);
        EXPECT_EQ(client.ui.Audit(), "") << name;
        client.Photograph(StrPrintf("Size%d%s", GetParam(), name));
    }
};
INSTANTIATE_TEST_SUITE_P(, InterfaceSize, testing::Range(-1, 5));

TEST_P(InterfaceSize, HasRoomForTheAccountAndANewCharacterInItsSmallestWindow) {
    CLoginStage stage(desc);
    UiTest& ui = stage.ui;
    const auto look = [&](std::string_view name) { Look(stage.client, name); };
    MakeSmall(ui);
    look("LogIn");
    ui.FindText(TEXT_LOGIN_CREATE_ACCOUNT).Click();
    look("CreateAccount");
    ui.FindText(TEXT_CREATE_NEW).Click();
    look("CreateAddress");
    for (int page = 0; page < 2; ++page) ui.Key(KEY_ESCAPE);
    ui.Wait(0.3f);
    stage.LogIn(u"player@sandbox");
    stage.Await("Eula");
    look("Licence");
    ui.Key(KEY_RETURN);
    ASSERT_TRUE(stage.AwaitSelection());
    look("Selection");

    for (const auto& [request, name] : {std::pair(&UI_PREGAME_NOTIFY_EDIT_ACCOUNT, "EditAccount"),
                                        {&UI_PREGAME_NOTIFY_EDIT_MAIL, "EditMail"}}) {
        FrameNotify(ui.Find("UiPregame"), *request);
        look(name);
        ui.Key(KEY_ESCAPE);
        ui.WaitFor([&] { return !ui.Shows("ActEdit"); });
    }

    FrameNotify(ui.Find("UiCharSelect"), UI_CHAR_SELECT_NOTIFY_CREATE, 1);
    look("PlayMode");
    const UiTarget modes = ui.Find("CharCreate-PvpPvm/UiCardSelect");
    modes.At(FrameSendMsg(modes, UI_CARD_MSG_GET_POINT, 0)).DoubleClick();
    ui.WaitFor([] { return UiGetState() == UI_STATE_CHAR_CREATE; });
    for (uint32_t step = 0; step <= CREATE_STATE_NAME; ++step) {
        ui.Find(StrPrintf("CrState/%u", step)).Click();
        look(StrPrintf("Creation%u", step));
        EXPECT_TRUE(!ui.Shows("Feet") || ui.Find("Feet/Colors/7").IsReachable());
    }
    ui.Find("Modes/0").Hover();
    look("CreationTip");
}

TEST_P(InterfaceSize, HasRoomForTheStoreInItsSmallestWindow) {
    StoreStage stage(desc);
    constexpr uint32_t offers = STORE_OFFER_STORAGE | STORE_OFFER_CHAPTERS;
    stage.Change([](Account& account) { account.promotions = offers; });
    stage.Open({.offerFlags = offers, .showsPromotion = true});
    MakeSmall(stage.ui);
    const auto look = [&](std::string_view name) { Look(stage.client, name); };
    look("StorePromotion");
    stage.Press("Promo/5");
    look("StoreStart");
    stage.Press("StoreStartHeader");
    look("StoreExtras");
    stage.Show(STORE_ITEM_CHAPTER_2);
    look("StoreChapter");
    stage.Put(STORE_ITEM_CHAPTER_2);
    look("StoreCart");
    stage.GoToCheckout();
    look("StoreCheckout");
    stage.Press(TEXT_STORE_BUY);
    look("StoreReceipt");
}

}  // namespace
