#include "Vq/Trade/Cli/TradeCli.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Net/Cli/NetGameClient.h"

namespace {

enum ERequest {
    REQUEST_NONE,
    REQUEST_CANCEL,
    REQUEST_ACCEPT,
    REQUEST_ADD_ITEM,
    REQUEST_CANCEL_ACCEPT,
    REQUEST_REMOVE_ITEM,
    REQUEST_WITHDRAW,
    REQUEST_SUBMIT,
};
struct Request {
    ERequest kind = REQUEST_NONE;
    TradeItem item = {};
    uint32_t gold = 0;
};

struct Session {
    bool isOpen = false;
    TradeStatus status = {};
    Request pending = {};
    TradeOffer own = {}, partner = {};
};

struct TradeState {
    Session session;
    std::u16string partnerName;
};

}  // namespace

static TradeState& GetState() { return PropContextGet()->Get<TradeState>(PROP_SLOT_TRADE); }
static Session& GetSession() { return GetState().session; }

static bool Ask(const Request& request, const auto& message) {
    Session& session = GetSession();
    if (!session.isOpen || TradeCliIsRequestPending()) return false;
    session.pending = request;
    MsgConnSend(NetGameClientGetGameConn(), message);
    return true;
}

bool TradeCliOfferItem(uint32_t itemId, uint32_t quantity) {
    if (quantity > UINT8_MAX) return false;
    const TradeItem item = {itemId, static_cast<uint8_t>(quantity)};
    return Ask({REQUEST_ADD_ITEM, item}, TradeMsgAddItem{item});
}

bool TradeCliRemoveItem(uint32_t itemId) {
    const TArray<TradeItem>& items = GetSession().own.items;
    const auto item = std::ranges::find(items, itemId, &TradeItem::item);
    return item != items.end() && Ask({REQUEST_REMOVE_ITEM, *item}, TradeMsgRemoveItem{*item});
}

bool TradeCliSubmitOffer(uint32_t gold) {
    return GetSession().status.state < TRADE_STATE_OFFERED &&
           Ask({.kind = REQUEST_SUBMIT, .gold = gold}, TradeMsgSubmit{gold});
}

bool TradeCliAccept() { return Ask({REQUEST_ACCEPT}, TradeMsgAccept{}); }

bool TradeCliWithdrawOffer() {
    return GetSession().status.state >= TRADE_STATE_OFFERED && Ask({REQUEST_WITHDRAW}, TradeMsgWithdraw{});
}
bool TradeCliCancel() { return !TradeCliIsOpen() || Ask({REQUEST_CANCEL}, TradeMsgCancel{}); }

bool TradeCliCancelAccept() {
    return GetSession().status.state >= TRADE_STATE_ACCEPTED &&
           Ask({REQUEST_CANCEL_ACCEPT}, TradeMsgCancelAccept{});
}

static void Close(const TFrameMsg<>& uiMsg) {
    for (const TradeItem& item : TArray(GetSession().own.items))
        FrameBroadcastMsg(UI_MSG_TRADE_ITEM_WITHDRAWN, item.item);
    FrameBroadcastMsg(uiMsg);
    TradeCliReset();
}

static void CarryOut(Session& session) {
    const Request request = session.pending;
    TArray<TradeItem>& items = session.own.items;
    ETradeState& state = session.status.state;
    switch (request.kind) {
        case REQUEST_ADD_ITEM:
            items.Add(request.item);
            FrameBroadcastMsg(UI_MSG_TRADE_ITEM_OFFERED, request.item.item);
            break;
        case REQUEST_REMOVE_ITEM:
            items.RemoveAt(static_cast<size_t>(std::ranges::find(items, request.item) - items.begin()));
            FrameBroadcastMsg(UI_MSG_TRADE_ITEM_WITHDRAWN, request.item.item);
            break;
        case REQUEST_ACCEPT: state = TRADE_STATE_ACCEPTED; break;
        case REQUEST_CANCEL_ACCEPT:
        case REQUEST_WITHDRAW: state = TRADE_STATE_COMPOSING; break;
        case REQUEST_SUBMIT:
            session.own.gold = request.gold;
            state = TRADE_STATE_OFFERED;
            break;
        default: break;
    }
}

static void OnAnswer(const TradeMsgAnswer& message) {
    Session& session = GetSession();
    if (!session.isOpen) return;
    switch (message.answer) {
        case TRADE_ANSWER_DONE:
            if (session.pending.kind == REQUEST_CANCEL) return Close(UI_MSG_TRADE_CLOSED);
            CarryOut(session);
            session.pending = {};
            return FrameBroadcastMsg(UI_MSG_TRADE_REQUEST_DONE);
        case TRADE_ANSWER_REFUSED:
            session.pending = {};
            return FrameBroadcastMsg(UI_MSG_TRADE_REQUEST_FAILED);
        case TRADE_ANSWER_CLOSED: return Close(UI_MSG_TRADE_CLOSED);
        case TRADE_ANSWER_BOTH_ACCEPTED:
            session.status.state = TRADE_STATE_COMPLETING;
            return FrameBroadcastMsg(UI_MSG_TRADE_BOTH_ACCEPTED);
    }
}

// The server must end one trade before it begins the next.
static bool Open(uint32_t partner, bool wasAsked) {
    Session& session = GetSession();
    if (session.isOpen) {
        LogPrintfThrottled(LOG_ERROR, "The server starts a trade while another is open");
        return false;
    }
    session = {.isOpen = true,
               .status = {.partner = partner, .state = wasAsked ? TRADE_STATE_NONE : TRADE_STATE_COMPOSING}};
    return true;
}

static void OnAsked(const TradeMsgAsked& message) {
    if (!Open(message.partner, true)) return;
    MsgConnSend(NetGameClientGetGameConn(), TradeMsgAcknowledge{message.partner});
    FrameBroadcastMsg(UI_MSG_TRADE_STARTED, {true, message.partner});
}

static void OnOpened(const TradeMsgOpened& message) {
    if (Open(message.partner, false)) FrameBroadcastMsg(UI_MSG_TRADE_STARTED, {false, message.partner});
}

static void OnPartnerItem(const TradeMsgPartnerItem& message) {
    TArray<TradeItem>& items = GetSession().partner.items;
    if (items.Count() == TRADE_OFFER_ITEMS_MAX)
        return LogPrintfThrottled(LOG_ERROR, "An offer has too many items");
    items.Add(message.item);
}

static void OnPartnerGold(const TradeMsgPartnerGold& message) {
    GetSession().partner.gold = message.gold;
    GetSession().status.hasPartnerOffered = true;
    FrameBroadcastMsg(UI_MSG_TRADE_PARTNER_OFFERED);
}

// Also ends the player's acceptance of the offer.
static void OnPartnerWithdrew(const TradeMsgPartnerWithdrew&) {
    GetSession().partner = {};
    TradeStatus& status = GetSession().status;
    status.hasPartnerOffered = false;
    status.hasPartnerChanged = true;
    if (status.state == TRADE_STATE_ACCEPTED) status.state = TRADE_STATE_OFFERED;
    FrameBroadcastMsg(UI_MSG_TRADE_PARTNER_CHANGED);
}
static void OnPartnerChanged(const TradeMsgPartnerChanged&) { OnPartnerWithdrew({}); }

static void OnStatus(const TradeMsgStatus& message) {
    GetSession().status.partnerItemCount = message.value;
    FrameBroadcastMsg(UI_MSG_TRADE_STATUS, message.value);
}
static void OnPartnerAccepted(const TradeMsgPartnerAccepted&) {
    FrameBroadcastMsg(UI_MSG_TRADE_PARTNER_NOTICE);
}
static void OnCompleted(const TradeMsgCompleted&) { Close(UI_MSG_TRADE_COMPLETED); }

void TradeCliRegister() {
    constexpr auto HANDLERS =
        MsgHandlers<OnAsked, OnOpened, OnAnswer, OnStatus, OnPartnerItem, OnPartnerGold, OnPartnerAccepted,
                    OnPartnerChanged, OnPartnerWithdrew, OnCompleted>();
    static_assert(MsgHandlesAll<0x00, 0x09>(HANDLERS));
    PropRegister<TradeState>(PROP_SLOT_TRADE);
    MsgChannelRegister(HANDLERS);
}

void TradeCliReset() { GetSession() = {}; }

const TradeOffer& TradeCliGetPlayerOffer() { return GetSession().own; }
const TradeOffer& TradeCliGetPartnerOffer() { return GetSession().partner; }
const TradeStatus& TradeCliGetStatus() { return GetSession().status; }
void TradeCliTakeUp() {
    ETradeState& state = GetSession().status.state;
    if (TradeCliIsOpen() && state == TRADE_STATE_NONE) state = TRADE_STATE_COMPOSING;
}
bool TradeCliIsOpen() { return GetSession().isOpen; }
bool TradeCliIsRequestPending() { return GetSession().pending.kind != REQUEST_NONE; }

void TradeCliSetPartnerName(std::u16string_view name) { GetState().partnerName = name; }
bool TradeCliIsPartnerName(std::u16string_view name) {
    return !name.empty() && name == GetState().partnerName;
}
