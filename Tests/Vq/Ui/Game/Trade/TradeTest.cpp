// Ada's whole client trades with Ben, who speaks the protocol alone.
#include <random>
#include <sstream>

#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Trade/Assets.h"
#include "Vq/Ui/Game/Trade/TradeCart.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

const Ware SWORD = WareOfArms(ITEM_TYPE_SWORD, 50), TUSK = WareOfSundry(SUNDRY_TUSK),
           CABINET = WareOfSundry(SUNDRY_CABINET);

class Trade : public testing::Test {
protected:
    Trade() {
        WaitForBen();
        ItemsGive(Ada(), {}, 200);
        ItemsGive(Ben(), {CABINET}, 300);
        sword = Give(SWORD);
        tusks = Give(TUSK.Times(5));
    }

    CPlayer& Ada() { return stage.client.GetPlayer(); }
    CPlayer& Ben() { return stage.client.GetPlayer(ben); }
    void WaitForBen() {
        stage.WaitFor([&] { return stage.client.GetWorld().FindPlayer(ben.character.info.id); });
        Settle();
    }
    void Settle() { stage.Wait(0.6f); }
    void Say(const auto& message) {
        MsgConnSend(ben, message);
        Settle();
    }
    ItemId Give(const Ware& ware) { return GiveItem(stage, ware); }

    static ItemId Find(CPlayer& player, const Ware& like) {
        for (const Held& held : OwnerGet(player).FindBagAt(0)->slots)
            if (held.ware.IsLike(like)) return held.id;
        return 0;
    }

    void Begin() {
        CharCliRequestTrade(Ben().GetActor()->agent);
        Settle();
        ASSERT_TRUE(stage.GetDialog(DLG_TRADE));
        stage.Command(CONST_KEY_BACKPACK);
    }
    void PutIn(ItemId item) { GetPlace(item).DragTo(ui.Find("CartPlayer/8")); }
    UiTarget GetWorld() { return UiTarget(ui, stage.GetView()).At({400, 12}); }
    UiTarget GetPlace(ItemId item) {
        return UiTarget(ui, FrameGetChild(ui.Find("InvBag"), 2 + ItemCliGetSlot(item)));
    }
    void SetGold(std::u16string_view digits) {
        ui.Find("GoldEditPlayer/EditGold").Click();
        ui.Key(KEY_BACKSPACE);
        ui.Type(digits);
        ui.Key(KEY_RETURN);
    }
    void Press(std::string_view button) {
        ui.Find("DlgTrade/" + std::string(button)).Click();
        Settle();
    }
    bool CanPress(std::string_view button) {
        return FrameIsEnabled(ui.Find("DlgTrade/" + std::string(button)));
    }

    // Everything that both have, which no trade may change.
    std::string CountAll() {
        std::ostringstream all;
        for (const Ware& ware : {SWORD, TUSK, CABINET})
            all << ItemsCount(Ada(), ware) + ItemsCount(Ben(), ware) << ' ';
        all << ItemsGetGold(Ada()) + ItemsGetGold(Ben());
        return all.str();
    }
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string own;
        for (std::string line; std::getline(all, line);)
            if (line.find("/DlgTrade") != line.npos) own += line + '\n';
        return own;
    }

    Character ada;
    CPlayStage stage{{.size = {800, 600}, .makeCharacter = [this](CClientStage& client) {
                          return ada = client.MakeCharacter(u"Ada Quill");
                      }}};
    UiTest& ui = stage.ui;
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    ItemId sword = 0, tusks = 0;
};

TEST_F(Trade, BothMayChangeTheirMindsUntilBothHaveAccepted) {
    const std::string before = CountAll();
    const uint32_t gold = ItemCliGetGold();
    Begin();
    PutIn(sword);
    Settle();
    PutIn(tusks);
    ui.Type(u"2");
    ui.Key(KEY_RETURN);
    Settle();
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{sword, 1}, {tusks, 2}}));
    ui.Find("CartPlayer/2").DoubleClick();
    Settle();
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 2}}));
    PutIn(sword);
    Settle();
    SetGold(u"30");
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradeComposing");
    EXPECT_FALSE(CanPress("BtnAccept"));
    Press("BtnModify");
    const RectF button = ui.Find("DlgTrade/BtnModify").GetRect();
    Say(TradeMsgSubmit{250});
    EXPECT_NEAR(ui.Find("DlgTrade/BtnModify").GetRect().y0, button.y0, 1);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradeOffered");
    Press("BtnAccept");
    EXPECT_EQ(TradeCliGetStatus().state, TRADE_STATE_ACCEPTED);

    // The other one changes what the player has accepted.
    Say(TradeMsgWithdraw{});
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradeChanging");
    EXPECT_FALSE(CanPress("BtnAccept"));
    Say(TradeMsgSubmit{100});
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradeChanged");
    EXPECT_TRUE(CanPress("BtnAccept"));

    // So does she, in turn.
    Press("BtnModify");
    ui.Find("CartPlayer/3").DragTo(GetWorld());
    Settle();
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 2}}));
    Press("BtnModify");
    Say(TradeMsgAccept{});
    Press("BtnAccept");
    EXPECT_FALSE(stage.GetDialog(DLG_TRADE) || TradeCliIsOpen());
    EXPECT_EQ(ItemCliGetGold(), gold - 30 + 100);
    EXPECT_EQ(ItemCliGetQuantity(tusks), 3u);
    EXPECT_EQ(CountAll(), before);
}

TEST_F(Trade, BeingAskedCanBeDeclinedOrTakenUpAndOutlivesAnotherLayout) {
    const auto ask = [&] { Say(CharMsgRequestTrade{stage.GetOwn().agent}); };
    ask();
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradePrompt");
    Press("BtnDecline");
    EXPECT_FALSE(stage.GetDialog(DLG_TRADE) || TradeCliIsOpen());
    stage.Wait(REACH_REFUSED_MS / 1000);
    ask();
    Press("BtnView");
    stage.Command(CONST_KEY_BACKPACK);
    PutIn(sword);
    Settle();
    SetGold(u"7");
    Press("BtnModify");
    stage.SetTouchLayout(true);
    stage.SetTouchLayout(false);
    EXPECT_EQ(Audit(), "");
    EXPECT_FALSE(FrameIsEnabled(ui.Find("GoldEditPlayer")));
    EXPECT_EQ(ui.Find("GoldEditPlayer/EditGold").GetText(), u"7");
    Press("BtnCancel");
    EXPECT_FALSE(stage.GetDialog(DLG_TRADE) || TradeCliIsOpen());
}

TEST_F(Trade, AFingerDragsThingsInAndOut) {
    const auto drag = [&](const UiTarget& from, const UiTarget& to) {
        ui.Wait(0.6f);  // or it would be a double tap
        const Coord2f start = from.GetPoint(), way = to.GetPoint() - start;
        ui.TouchDown(start);
        for (const float share : {0.25f, 0.5f, 1.0f}) ui.TouchMove(start + way * share);
        ui.TouchUp();
        Settle();
    };
    stage.SetTouchLayout(true);
    Say(CharMsgRequestTrade{stage.GetOwn().agent});
    ui.Find("DlgTrade/BtnView").Tap();
    stage.Command(CONST_KEY_BACKPACK);
    drag(GetPlace(tusks), ui.Find("CartPlayer/8"));
    ui.Find("BtnMax").Tap();
    ui.Find("BtnOk").Tap();
    Settle();
    drag(GetPlace(sword), ui.Find("CartPlayer/8"));
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 5}, {sword, 1}}));
    EXPECT_EQ(Audit(), "");
    stage.Photograph("TradeTouch");
    drag(ui.Find("CartPlayer/3"), GetWorld());
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 5}}));

    // The bags' corner doesn't cover the trade with the menu.
    FrameClose(stage.GetDialog(DLG_INVENTORY));
    UiTarget(ui, stage.GetChild(CONTROL_TOUCH_PAD)).Tap();
    EXPECT_TRUE(stage.GetDialog(DLG_INVENTORY) && !stage.GetChild(CONTROL_MOBILE_MENU));
    ui.Find("DlgTrade/BtnModify").Tap();
    Settle();
    EXPECT_EQ(TradeCliGetStatus().state, TRADE_STATE_OFFERED);
}

TEST_F(Trade, AGamepadCarriesThingsIn) {
    Begin();
    GetPlace(sword).ReachByPad();
    ui.PadDown(GAMEPAD_BOTTOM);
    ui.Find("CartPlayer/2").ReachByPad();
    ui.PadUp(GAMEPAD_BOTTOM);
    Settle();
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{sword, 1}}));
}

TEST_F(Trade, WhatHasServedItsPurposeIsAskedAboutAndTheQuestionGoesWithTheOffer) {
    Begin();
    Press("BtnModify");
    const ItemId cabinet = Find(Ben(), CABINET);
    for (const bool isLeft : {true, false}) {
        Say(TradeMsgAddItem{{cabinet, 1}});
        Say(TradeMsgSubmit{0});
        Press("BtnAccept");
        ASSERT_TRUE(ui.ShowsText(u"Yes"));
        if (!isLeft) continue;
        stage.Photograph("TradeQuestion");
        Say(TradeMsgWithdraw{});
        EXPECT_FALSE(ui.ShowsText(u"Yes"));
        Say(TradeMsgRemoveItem{{cabinet, 1}});
    }
    Say(TradeMsgAccept{});
    ui.Key(KEY_RETURN);
    Settle();
    EXPECT_EQ(ItemsCount(Ada(), CABINET), 1u);
}

TEST_F(Trade, WhatLeavesItsBagLeavesTheOfferAndNothingElseDoes) {
    Begin();
    PutIn(tusks);
    ui.Key(KEY_RETURN);
    Settle();
    // The server refuses it, because it has gone in the meantime.
    const FrameId cart = ui.Find("CartPlayer");
    ItemsTake(Ada(), SWORD);
    FrameNotify(cart, TRADE_CART_NOTIFY_PUT_IN, {sword, 1});
    EXPECT_TRUE(TradeCliIsRequestPending());
    Settle();
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 1}}));
    EXPECT_TRUE(CanPress("BtnModify"));

    const ItemId other = Give(SWORD);
    PutIn(other);
    Settle();
    SetGold(u"50");
    Press("BtnModify");
    Say(TradeMsgSubmit{0});
    Press("BtnAccept");
    // An icon that has come late is no change.
    FrameBroadcastMsg(UI_MSG_ITEM_ICON_CHANGED, tusks);
    EXPECT_EQ(TradeCliGetStatus().state, TRADE_STATE_ACCEPTED);
    ItemsTake(Ada(), SWORD);
    stage.Wait(1);
    EXPECT_EQ(TradeCliGetStatus().state, TRADE_STATE_COMPOSING);
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{tusks, 1}}));
    Press("BtnModify");
    ItemsTakeGold(Ada(), ItemsGetGold(Ada()) - 10);
    stage.Wait(1);
    EXPECT_EQ(TradeCliGetStatus().state, TRADE_STATE_COMPOSING) << "She can't pay that any more";
}

TEST_F(Trade, ACutLineAtAnyStepMovesNothing) {
    const std::string before = CountAll();
    const std::function<void()> steps[] = {
        [&] { PutIn(Find(Ada(), SWORD)); },
        [&] { Say(TradeMsgSubmit{20}); },
        [&] { Press("BtnModify"); },
        [&] { Press("BtnAccept"); },
    };
    for (size_t cutAfter = 0; cutAfter <= std::size(steps); ++cutAfter)
        for (const bool isHis : {true, false}) {
            Begin();
            for (size_t step = 0; step < cutAfter; ++step) steps[step]();
            isHis ? ben.Cut() : NetGameClientGameDisconnect();
            stage.Wait(2);
            EXPECT_FALSE(TradeCliIsOpen()) << cutAfter;
            if (isHis) {
                EXPECT_FALSE(stage.GetDialog(DLG_TRADE));
                ben.Request(MISSION_TOWN);
            } else {
                stage.client.BeginPlay(ada);
                stage.client.WaitForGame();
                stage.WaitForMap(MISSION_TOWN);
            }
            WaitForBen();
            // Who comes back has what was saved.
            EXPECT_EQ(CountAll(), before) << cutAfter;
            EXPECT_EQ(ItemCliGetGold(), ItemsGetGold(Ada()));
        }
}

TEST_F(Trade, FitsBesideTheInventoryWhateverTheTexts) {
    ui.LateTexts();
    ui.LongTexts();
    Begin();
    PutIn(sword);
    Say(TradeMsgAddItem{{Find(Ben(), CABINET), 1}});
    EXPECT_EQ(Audit(), "");
    Say(TradeMsgSubmit{250});
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    for (const Coord2u size : {Coord2u{800, 600}, {1920, 1080}}) {
        ui.Resize(size);
        Settle();
        EXPECT_EQ(Audit(), "");
        EXPECT_TRUE(MathRectIsEmpty(
            MathRectIntersect(ui.Find("DlgTrade").GetRect(), ui.Find("Inventory").GetRect())));
        stage.Photograph(StrPrintf("TradeGerman%u", size.x));
    }
}

// Whatever the server says and the player clicks, in any order.
TEST_F(Trade, NothingThatComesBreaksTheWindow) {
    std::mt19937 random(11);
    const auto any = [&](auto... of) {
        const std::array<uint32_t, sizeof...(of)> all = {uint32_t(of)...};
        return all[random() % all.size()];
    };
    const auto say = [&](const auto& message) { MsgConnSend(Ada(), message); };
    for (uint32_t round = 0; round < 200; ++round) {
        const uint32_t partner = any(Ben().id, Ben().id, 0, 9999);
        const TradeItem item = {any(sword, tusks, 0, 77'777), static_cast<uint8_t>(any(0, 1, 255))};
        switch (random() % 10) {
            case 0: say(TradeMsgAsked{partner}); break;
            case 1: say(TradeMsgOpened{partner}); break;
            case 2: say(TradeMsgStatus{0, any(0, 3, UINT32_MAX)}); break;
            case 3: say(TradeMsgPartnerGold{any(0, 5, UINT32_MAX)}); break;
            case 4: say(TradeMsgPartnerAccepted{}); break;
            case 5: say(TradeMsgPartnerChanged{}); break;
            case 6: say(TradeMsgPartnerWithdrew{}); break;
            case 7: say(TradeMsgAnswer{static_cast<ETradeAnswer>(random() % 4)}); break;
            case 8: say(TradeMsgPartnerItem{item}); break;
            default:
                if (random() % 4 == 0) say(TradeMsgCompleted{});
        }
        ui.Monkey(round, 4);
    }
    ui.ForgiveErrors("The server starts a trade while another is open");
    ui.ForgiveErrors("An offer has too many items");
    // The trade can still be left.
    if (TradeCliIsOpen()) {
        say(TradeMsgAnswer{TRADE_ANSWER_CLOSED});
        Settle();
    }
    EXPECT_FALSE(stage.GetDialog(DLG_TRADE));
}

}  // namespace
