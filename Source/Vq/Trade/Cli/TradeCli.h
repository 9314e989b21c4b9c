// The trade client: both offers of a trade with another player, and the one request that waits for its
// answer. It belongs to the current context, on the interactive thread; UiMsgTrade.h tells of changes.
//
//     if (TradeCliOfferItem(item, 5)) DisableButtons();       until UI_MSG_TRADE_REQUEST_DONE or …_FAILED
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/TradeMsg.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

// Once at start-up, before contexts are made.
void TradeCliRegister();
// When the game is left. The interface isn't told.
void TradeCliReset();

struct TradeOffer {
    uint32_t gold = 0;
    TArray<TradeItem> items;
};
const TradeOffer& TradeCliGetPlayerOffer();
const TradeOffer& TradeCliGetPartnerOffer();

enum ETradeState : uint8_t {
    TRADE_STATE_NONE,  // or the player is only being asked
    TRADE_STATE_COMPOSING,
    TRADE_STATE_OFFERED,
    TRADE_STATE_ACCEPTED,
    TRADE_STATE_COMPLETING,  // so has the partner
};
struct TradeStatus {
    uint32_t partner = 0;  // a player id
    ETradeState state = TRADE_STATE_NONE;
    uint32_t partnerItemCount = 0;   // that he has put in so far
    bool hasPartnerOffered = false;  // his offer is complete
    bool hasPartnerChanged = false;  // he has taken one back before
    bool hasPartnerAccepted = false;
};
const TradeStatus& TradeCliGetStatus();
// The player wants to see the trade that he is asked for.
void TradeCliTakeUp();

bool TradeCliIsOpen();
bool TradeCliIsRequestPending();

// Each says whether it has been sent: not without a trade, while another is pending, or out of turn.
bool TradeCliOfferItem(uint32_t item, uint32_t quantity);
bool TradeCliRemoveItem(uint32_t item);
bool TradeCliSubmitOffer(uint32_t gold);
bool TradeCliWithdrawOffer();
bool TradeCliAccept();
bool TradeCliCancelAccept();
// Also true where there is nothing to cancel.
bool TradeCliCancel();

// The trade window knows it, and his whispers come through. Empty for none.
void TradeCliSetPartnerName(std::u16string_view name);
bool TradeCliIsPartnerName(std::u16string_view name);
