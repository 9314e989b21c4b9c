#include "Sandbox/Server/Social/Trades.h"

#include "Base/Rtl/Find.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/World/Unseen.h"

namespace {

constexpr size_t STACKS_MAX = 7;
constexpr uint64_t NEVER = UINT64_MAX;
// Nobody reads an offer so fast, even on a short line. An acceptance that comes sooner was on its way while
// the offer changed.
constexpr uint64_t READING_MS = 500;

// What one player offers, and how far he has agreed.
struct Side {
    CPlayer* partner = nullptr;
    bool hasTakenPart = false;  // or has only been asked yet
    ItemsOffer offer;
    bool isSubmitted = false, hasAccepted = false;
    uint64_t acceptableMs = 0;
};

Side& SideOf(CPlayer& player) { return player.GetState<Side>(); }
uint64_t GetMs(const CPlayer& player) { return player.game.world.server.GetLoop().GetMs(); }

void Answer(CPlayer& player, bool isDone) {
    MsgConnSend(player, TradeMsgAnswer{isDone ? TRADE_ANSWER_DONE : TRADE_ANSWER_REFUSED});
}

// If he is cut off before he sees more, he is told on his return that the trade was called off.
void KeepCalledOff(CPlayer& player, bool isGoingOn) {
    UnseenKeep(player, UNSEEN_TRADE, Words(TEXT_TRADE_UNSEEN_END, SideOf(player).partner->GetName()),
               isGoingOn);
}

void Close(CPlayer& player) {
    CPlayer* partner = SideOf(player).partner;
    if (!partner) return;
    for (CPlayer* each : {&player, partner}) {
        KeepCalledOff(*each, false);
        SideOf(*each) = {};
        MsgConnSend(*each, TradeMsgAnswer{TRADE_ANSWER_CLOSED});
    }
}

void TellCount(const Side& side) {
    MsgConnSend(*side.partner, TradeMsgStatus{TRADE_STATUS_OFFER_COUNT, uint32_t(side.offer.stacks.Count())});
}

// Changes to an offer. Each returns whether it was done.

bool Change(CPlayer& player, Side& side, const TradeMsgAddItem& message) {
    const auto [item, quantity] = message.item;
    TArray<ItemsOffer::Stack>& stacks = side.offer.stacks;
    if (side.isSubmitted || stacks.Count() == STACKS_MAX || FindBy(stacks, &ItemsOffer::Stack::item, item) ||
        !quantity || quantity > ItemsMayTrade(player, item))
        return false;
    stacks.Add({item, quantity});
    TellCount(side);
    return true;
}

bool Change(CPlayer&, Side& side, const TradeMsgRemoveItem& message) {
    TArray<ItemsOffer::Stack>& stacks = side.offer.stacks;
    const ItemsOffer::Stack* stack = FindBy(stacks, &ItemsOffer::Stack::item, message.item.item);
    if (side.isSubmitted || !stack) return false;
    stacks.RemoveAt(static_cast<size_t>(stack - stacks.data()));
    TellCount(side);
    return true;
}

bool Change(CPlayer& player, Side& side, const TradeMsgSubmit& message) {
    if (side.isSubmitted) return false;
    side.offer.gold = message.gold;
    if (!ItemsShow(player, side.offer, *side.partner)) return false;
    side.isSubmitted = true;
    side.acceptableMs = GetMs(player) + READING_MS;
    for (const ItemsOffer::Stack& stack : side.offer.stacks)
        MsgConnSend(*side.partner, TradeMsgPartnerItem{{stack.item, static_cast<uint8_t>(stack.quantity)}});
    MsgConnSend(*side.partner, TradeMsgPartnerGold{message.gold});
    return true;
}

// Nobody can accept it until it has been submitted anew.
void TakeBack(Side& side) {
    side.hasAccepted = false;
    side.acceptableMs = NEVER;
    if (std::exchange(SideOf(*side.partner).hasAccepted, false))
        MsgConnSend(*side.partner, TradeMsgPartnerChanged{});
    else
        MsgConnSend(*side.partner, TradeMsgPartnerWithdrew{});
}

bool Withdraw(Side& side) {
    side.isSubmitted = false;
    TakeBack(side);
    return true;
}

bool Change(CPlayer&, Side& side, const TradeMsgWithdraw&) {
    return side.isSubmitted && !side.hasAccepted && Withdraw(side);
}
bool Change(CPlayer&, Side& side, const TradeMsgCancelAccept&) { return side.isSubmitted && Withdraw(side); }

void Complete(CPlayer& player, CPlayer& partner) {
    const Side own = SideOf(player), theirs = SideOf(partner);
    // While their clients still know all the items, which they name in the chat.
    const auto announce = [&] {
        for (CPlayer* each : {&player, &partner}) {
            UnseenKeep(*each, UNSEEN_TRADE, Words(TEXT_TRADE_UNSEEN_DONE, SideOf(*each).partner->GetName()));
            SideOf(*each) = {};
            MsgConnSend(*each, TradeMsgAnswer{TRADE_ANSWER_BOTH_ACCEPTED});
            MsgConnSend(*each, TradeMsgCompleted{});
        }
    };
    // Both have been told why not.
    if (!ItemsTrade(player, own.offer, partner, theirs.offer, announce)) Close(player);
}

}  // namespace

bool TradeIsOpen(const CPlayer& player) {
    const Side* side = player.FindState<Side>();
    return side && side->partner;
}

bool TradeIsGoingOn(const CPlayer& player) {
    const Side* side = player.FindState<Side>();
    return side && side->partner && side->hasTakenPart && SideOf(*side->partner).hasTakenPart;
}

CTrades::CTrades(CGameServer& server) : CWorldRules(server), m_reach(*server.FindRules<CReach>()) {
    using Self = CTrades;
    Listen(&Self::OnAsk, &Self::OnCancel, &Self::OnAccept, &Self::OnChange<TradeMsgAddItem>,
           &Self::OnChange<TradeMsgRemoveItem>, &Self::OnChange<TradeMsgSubmit>,
           &Self::OnChange<TradeMsgWithdraw>, &Self::OnChange<TradeMsgCancelAccept>);
}

// Whoever has asked needn't wait because the other has gone.
void CTrades::OnPlayerLeave(CPlayer& player) {
    const Side& side = SideOf(player);
    if (side.partner && !side.hasTakenPart) m_reach.Answer(REQUEST_TRADE, *side.partner, player, true);
    Close(player);
}

// Nothing tells whether she has declined the trade or looked at it first, so it's no refusal.
void CTrades::OnCancel(CPlayer& player, const TradeMsgCancel&) { Close(player); }

// What has been offered stays what the partner has seen, or both have to agree anew. His client withdraws by
// itself what has changed.
void CTrades::OnBelongingsChange(CPlayer& player) {
    Side* side = player.FindState<Side>();
    if (side && side->isSubmitted && side->acceptableMs != NEVER && !ItemsKeepsOffer(player, side->offer))
        TakeBack(*side);
}

void CTrades::OnAsk(CPlayer& player, const CharMsgRequestTrade& message) {
    const CActor* target = player.game.FindActor(message.target);
    CPlayer* partner = target ? target->player : nullptr;
    if (!partner || partner == &player) return;
    if (TradeIsOpen(player) || TradeIsOpen(*partner))
        return PlayerNotify(player, Words(TEXT_TRADE_BUSY), COMM_TYPE_ERROR);
    if (!m_reach.Ask(REQUEST_TRADE, player, *partner))
        return PlayerNotify(player, Words(TEXT_TRADE_REFUSED, partner->GetName()), COMM_TYPE_ERROR);
    SideOf(player).partner = partner;
    SideOf(player).hasTakenPart = true;
    SideOf(*partner).partner = &player;
    for (CPlayer* each : {&player, partner}) KeepCalledOff(*each, true);
    MsgConnSend(player, TradeMsgOpened{partner->id});
    MsgConnSend(*partner, TradeMsgAsked{player.id});
}

// A request without a trade has crossed the word that closed it, which is its answer.
template <class Message>
void CTrades::OnChange(CPlayer& player, const Message& message) {
    if (!TradeIsOpen(player)) return;
    Side& side = SideOf(player);
    if (!std::exchange(side.hasTakenPart, true)) m_reach.Answer(REQUEST_TRADE, *side.partner, player, true);
    Answer(player, Change(player, SideOf(player), message));
}

void CTrades::OnAccept(CPlayer& player, const TradeMsgAccept&) {
    if (!TradeIsOpen(player)) return;
    Side& own = SideOf(player);
    const Side& theirs = SideOf(*own.partner);
    const bool isTooEarly = GetMs(player) < theirs.acceptableMs;
    own.hasAccepted = own.isSubmitted && theirs.isSubmitted && !isTooEarly;
    Answer(player, own.hasAccepted);
    if (isTooEarly) PlayerNotify(player, Words(TEXT_TRADE_JUST_CHANGED), COMM_TYPE_ERROR);
    if (own.hasAccepted && theirs.hasAccepted)
        Complete(player, *own.partner);
    else if (own.hasAccepted)
        MsgConnSend(*own.partner, TradeMsgPartnerAccepted{});
}
