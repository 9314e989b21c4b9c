// The trade client: both offers of a trade with another player, and the request that waits for its answer.
// The state belongs to the current context, on the interactive thread. UiMsgTrade.h has the broadcasts of
// changes.
//
//     if (TradeCliOfferItem(item, 5)) DisableButtons();       until UI_MSG_TRADE_REQUEST_DONE or …_FAILED
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/TradeMsg.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

// Call it once at start-up, before contexts are made.
void TradeCliRegister();
// Call it when the player leaves the game. Sends no broadcast.
void TradeCliReset();

struct TradeOffer {
    uint32_t gold = 0;
    TArray<TradeItem> items;
};
const TradeOffer& TradeCliGetPlayerOffer();
const TradeOffer& TradeCliGetPartnerOffer();

enum ETradeState : uint8_t {
    TRADE_STATE_NONE,  // no trade, or the player has only been asked
    TRADE_STATE_COMPOSING,
    TRADE_STATE_OFFERED,
    TRADE_STATE_ACCEPTED,
    TRADE_STATE_COMPLETING,  // the partner has accepted too
};
struct TradeStatus {
    uint32_t partner = 0;  // a player id
    ETradeState state = TRADE_STATE_NONE;
    uint32_t partnerItemCount = 0;   // in the partner's offer so far
    bool hasPartnerOffered = false;  // the partner has submitted his offer
    bool hasPartnerChanged = false;  // the partner has changed an offer that he had submitted
};
const TradeStatus& TradeCliGetStatus();
// Accepts the trade that another player has asked for.
void TradeCliTakeUp();

bool TradeCliIsOpen();
bool TradeCliIsRequestPending();

// These return whether the request was sent. It isn't without a trade, while another request is pending, or
// out of turn.
bool TradeCliOfferItem(uint32_t item, uint32_t quantity);
bool TradeCliRemoveItem(uint32_t item);
bool TradeCliSubmitOffer(uint32_t gold);
bool TradeCliWithdrawOffer();
bool TradeCliAccept();
bool TradeCliCancelAccept();
// Also true if there is no trade.
bool TradeCliCancel();

// Whispers from the trade partner are always shown, so the trade window sets his name. Empty for none.
void TradeCliSetPartnerName(std::u16string_view name);
bool TradeCliIsPartnerName(std::u16string_view name);
