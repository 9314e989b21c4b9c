#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Trades.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Sandbox/Server/Social/SocialStage.h"

// Ada has offered a lens for 50 of Ben's gold, and has accepted.
struct Trade : SocialStage {
    Trade() {
        const TArray<ItemId> before = ItemCliCollectItemIds(ItemCliGetPlayerInventoryId());
        ItemsGive(GetPlayer(), {lens});
        ItemsGive(GetPlayer(ben), {}, 100);
        Settle();
        gold = ItemCliGetGold();
        Tell(own, CharMsgRequestTrade{GetPlayer(ben).GetActor()->agent});
        for (const ItemId item : ItemCliCollectItemIds(ItemCliGetPlayerInventoryId()))
            if (!std::ranges::count(before, item)) TradeCliOfferItem(item, 1);
        Settle();
        TradeCliSubmitOffer(0);
        Tell(ben, TradeMsgSubmit{50});
        Advance(LOOK_MS);
        TradeCliAccept();
        Settle();
    }

    static constexpr uint32_t LOOK_MS = 600;

    CBarePlayer& ben = AddPlayer(u"Ben Marl");
    const Ware lens = WareOfSundry(SUNDRY_LENS);
    uint32_t gold = 0;
};

TEST_F(Trade, AChangedOfferHasToBeAcceptedAgain) {
    const uint32_t his = ItemsCount(GetPlayer(ben), lens);
    Tell(ben, TradeMsgWithdraw{});
    Tell(ben, TradeMsgSubmit{5});
    Tell(ben, TradeMsgAccept{});
    // As if it had been on its way while he changed it.
    TradeCliAccept();
    Advance(LOOK_MS);
    ASSERT_TRUE(TradeCliIsOpen());
    EXPECT_EQ(TradeCliGetPartnerOffer().gold, 5u);

    bool knewItem = false;
    const auto onEnd = FrameSubscribe(UI_MSG_TRADE_COMPLETED, [&] {
        knewItem = ItemCliIsInInventory(TradeCliGetPlayerOffer().items[0].item);
    });
    TradeCliAccept();
    Settle();
    EXPECT_TRUE(knewItem && !TradeCliIsOpen());
    EXPECT_EQ(ItemCliGetGold(), gold + 5);
    EXPECT_EQ(ItemsCount(GetPlayer(ben), lens), his + 1);
}

TEST_F(Trade, WhatIsntAsItWasShownHasToBeOfferedAgain) {
    const uint32_t his = ItemsCount(GetPlayer(ben), lens);
    OwnerChange(GetPlayer(), [&](Belongings& mine) {
        --mine.Find(TradeCliGetPlayerOffer().items[0].item)->ware.amount;
        return OWNER_DONE;
    });
    Advance(LOOK_MS);
    Tell(ben, TradeMsgAccept{});
    ASSERT_TRUE(TradeCliIsOpen());

    TradeCliCancelAccept();
    Settle();
    TradeCliSubmitOffer(0);
    Advance(LOOK_MS);
    TradeCliAccept();
    Tell(ben, TradeMsgAccept{});
    EXPECT_FALSE(TradeCliIsOpen());
    EXPECT_EQ(ItemCliGetGold(), gold + 50);
    EXPECT_EQ(ItemsCount(GetPlayer(ben), lens), his) << "His has lost a use";
}

TEST_F(Trade, NothingMovesWhenOneIsCutOff) {
    const uint32_t hers = ItemsCount(GetPlayer(), lens), his = ItemsGetGold(GetPlayer(ben));
    ben.Cut();
    Settle();
    EXPECT_FALSE(TradeCliIsOpen());
    ben.Request(MISSION_TOWN);
    Settle();
    Tell(ben, TradeMsgAccept{});
    EXPECT_EQ(ItemCliGetGold(), gold);
    EXPECT_EQ(ItemsCount(GetPlayer(), lens), hers);
    EXPECT_EQ(ItemsGetGold(GetPlayer(ben)), his);
}

TEST_F(Trade, WhoWasCutOffIsToldOnceHowItEnded) {
    const auto comeBack = [&] {
        lines.Clear();
        errors.Clear();
        Choose(ada);
        ASSERT_TRUE(Enter());
        Advance(6000);
    };
    const std::u16string_view name = ben.character.info.name;
    const CodedWords done = Words(TEXT_TRADE_UNSEEN_DONE, name), end = Words(TEXT_TRADE_UNSEEN_END, name);

    // After his three answers hers are lost, but for the first: as when her client is killed.
    sandbox->game->GetLine().cutAfterMessagesOut = 4;
    Tell(ben, TradeMsgAccept{});
    comeBack();
    EXPECT_EQ(ItemCliGetGold(), gold + 50);
    EXPECT_TRUE(CountLines(done) == 1 && !CountLines(end));
    EXPECT_EQ(CountLines(WareGetWords(lens)), 1u);
    EXPECT_EQ(CountLines(WareGetWords(WareOfGold(50))), 1u);
    Advance(SERVER_LIMITS.silenceMs + 1000);  // by when she has evidently read it
    NetGameClientGameDisconnect(true);
    Settle();
    comeBack();
    EXPECT_EQ(CountLines(done) + CountLines(WareGetWords(lens)), 0u);

    // Whatever has been offered, the server's end is the trade's.
    Tell(own, CharMsgRequestTrade{GetPlayer(ben).GetActor()->agent});
    Advance(60'000);
    RestartServers();
    ASSERT_TRUE(sandbox->AddGameRules());
    Settle();
    comeBack();
    EXPECT_EQ(CountLines(end), 1u);
}
