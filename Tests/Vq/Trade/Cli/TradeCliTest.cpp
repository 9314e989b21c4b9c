#include <gtest/gtest.h>

#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

TEST(TradeCli, OnlyAnswersChangeTheOfferAndNothingBlocksForEver) {
    CClientsAlone clients;
    const auto answer = [&](ETradeAnswer how) { clients.Deliver(TradeMsgAnswer{how}); };
    EXPECT_TRUE(TradeCliCancel());
    EXPECT_FALSE(TradeCliAccept() || TradeCliOfferItem(5, 1) || TradeCliIsRequestPending());

    clients.Deliver(TradeMsgAsked{4});
    EXPECT_EQ(clients.net.sent.Find<TradeMsgAcknowledge>()[0].partner, 4u);
    EXPECT_FALSE(TradeCliOfferItem(5, 256) || TradeCliRemoveItem(5) || TradeCliWithdrawOffer());
    for (const uint32_t quantity : {2, 3}) {
        EXPECT_TRUE(TradeCliOfferItem(5, quantity));
        EXPECT_FALSE(TradeCliSubmitOffer(1));
        answer(TRADE_ANSWER_DONE);
    }
    EXPECT_TRUE(TradeCliRemoveItem(5));
    answer(TRADE_ANSWER_DONE);
    EXPECT_EQ(TradeCliGetPlayerOffer().items, (TArray<TradeItem>{{5, 3}}));

    EXPECT_TRUE(TradeCliSubmitOffer(900));
    answer(TRADE_ANSWER_REFUSED);
    EXPECT_TRUE(TradeCliSubmitOffer(9));
    answer(TRADE_ANSWER_DONE);
    EXPECT_EQ(TradeCliGetPlayerOffer().gold, 9u);

    const auto& withdrawn = clients.Watch(UI_MSG_TRADE_ITEM_WITHDRAWN);
    answer(TRADE_ANSWER_CLOSED);
    EXPECT_EQ(withdrawn, TArray<uint32_t>{5});
    EXPECT_FALSE(TradeCliIsOpen());
}
