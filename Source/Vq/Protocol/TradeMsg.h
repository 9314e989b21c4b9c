// A trade between two players. Both put together an offer, submit it, and accept the other's. The client
// sends one request at a time, and the server answers each.
#pragma once

#include "Net/Msg/Msg.h"

constexpr size_t TRADE_OFFER_ITEMS_MAX = 64;  // far above any server's limit

struct TradeItem {
    uint32_t item;
    uint8_t quantity;

    bool operator==(const TradeItem&) const = default;
};

enum ETradeAnswer : uint8_t {
    TRADE_ANSWER_DONE,
    TRADE_ANSWER_REFUSED,
    TRADE_ANSWER_CLOSED,
    TRADE_ANSWER_BOTH_ACCEPTED,  // TradeMsgCompleted follows
};
constexpr uint8_t TRADE_STATUS_OFFER_COUNT = 0;

// Another player asks for a trade. The client answers with TradeMsgAcknowledge.
MSG_TO_CLIENT(GAME, 0x00, TradeMsgAsked) { uint32_t partner; };
MSG_TO_CLIENT(GAME, 0x05, TradeMsgOpened) { uint32_t partner; };
MSG_TO_CLIENT(GAME, 0x01, TradeMsgAnswer) { ETradeAnswer answer; };
// The number of items in the partner's offer so far.
MSG_TO_CLIENT(GAME, 0x02, TradeMsgStatus) {
    TMsgBelow<uint8_t, TRADE_STATUS_OFFER_COUNT + 1> status;
    uint32_t value;
};
// The partner's offer: the items, then the gold.
MSG_TO_CLIENT(GAME, 0x04, TradeMsgPartnerItem) { TradeItem item; };
MSG_TO_CLIENT(GAME, 0x03, TradeMsgPartnerGold) { uint32_t gold; };
MSG_TO_CLIENT(GAME, 0x06, TradeMsgPartnerAccepted){};
// TradeMsgPartnerChanged and TradeMsgPartnerWithdrew take back the partner's offer, and end the player's
// acceptance.
MSG_TO_CLIENT(GAME, 0x07, TradeMsgPartnerChanged){};
MSG_TO_CLIENT(GAME, 0x08, TradeMsgPartnerWithdrew){};
MSG_TO_CLIENT(GAME, 0x09, TradeMsgCompleted){};

MSG_TO_SERVER(GAME, 0x00, TradeMsgAcknowledge) { uint32_t partner; };
MSG_TO_SERVER(GAME, 0x01, TradeMsgCancel){};
MSG_TO_SERVER(GAME, 0x02, TradeMsgAddItem) { TradeItem item; };
MSG_TO_SERVER(GAME, 0x03, TradeMsgSubmit) { uint32_t gold; };
MSG_TO_SERVER(GAME, 0x04, TradeMsgCancelAccept){};
MSG_TO_SERVER(GAME, 0x05, TradeMsgRemoveItem) { TradeItem item; };
MSG_TO_SERVER(GAME, 0x06, TradeMsgWithdraw){};
MSG_TO_SERVER(GAME, 0x07, TradeMsgAccept){};
