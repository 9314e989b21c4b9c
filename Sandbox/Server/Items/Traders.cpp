#include "Sandbox/Server/Items/Traders.h"

#include "Sandbox/Server/Char/Talk.h"
#include "Vq/Protocol/CharMerchantCodes.h"

namespace {

constexpr uint32_t STOCK_MAX = 20, LOT = 10;

struct Stall {
    uint32_t price, stock;  // of a lot
};
struct Market {
    std::map<Ware, Stall> stalls;
};

struct Quote {
    ECharTransaction service = {};
    ItemId item = 0;
    Ware ware = {};
    uint32_t price = 0;
};
// What one player looks at.
struct Bargains {
    uint32_t kind = 0;
    std::map<ItemId, Ware> forSale;
    Quote quote;

    uint32_t GetLot() const { return kind == CHAR_TRADER_MATERIALS ? LOT : 1; }
};

TArray<Ware> ListWares(uint32_t kind) {
    TArray<Ware> wares;
    if (kind == CHAR_TRADER_MATERIALS) {
        for (uint32_t element = 0; element < ITEM_ELEMENTS; ++element)
            if (!ConstItemGetElement(element).isRare) wares.Add(WareOfRow(WARE_MATERIAL, element));
        return wares;
    }
    for (uint32_t row = 1; row < ITEM_PVP_UNLOCK_COUNT; ++row)
        if (const ItemPvpUnlock& unlock = ConstItemPvpGetUnlock(row);
            unlock.targetType == ITEM_TYPE_ANY_ARMOR && unlock.fileId)
            wares.Add(WareOfRow(WARE_UPGRADE, row));
    return wares;
}

// A few wares are rare from the start.
Stall& GetStall(CPlayer& player, const Ware& ware, uint32_t lot) {
    const uint32_t price = std::max(2 * WareGetData(ware).value * lot, 4u);
    const uint32_t stock = ware.row % 7 == 3 ? 1 : STOCK_MAX / 2;
    return player.game.GetState<Market>().stalls.try_emplace(ware, Stall{price, stock}).first->second;
}
uint32_t GetOffer(const Stall& stall) { return std::max(stall.price * 3 / 4, 1u); }

// None for what this trader doesn't take.
std::optional<Ware> FindTaken(CPlayer& player, ItemId item) {
    const Bargains& bargains = player.GetState<Bargains>();
    const Pocket place = OwnerGet(player).Find(item);
    if (!place || place->ware.quantity < bargains.GetLot() || !WareMayChangeHands(place->ware)) return {};
    const Ware ware = place->ware.Times(1);
    const bool isTaken =
        std::ranges::any_of(bargains.forSale, [&](const auto& entry) { return entry.second == ware; });
    return isTaken ? std::optional(ware) : std::nullopt;
}

void SendPrices(CPlayer& player, ECharTransaction service,
                std::span<const std::pair<ItemId, uint32_t>> prices) {
    CharMsgListItems items;
    CharMsgListPrices values;
    for (const auto& [item, price] : prices) {
        items.values.Add(item);
        values.values.Add(price);
        if (!items.values.IsFull()) continue;
        MsgConnSend(player, std::exchange(items, {}));
        MsgConnSend(player, std::exchange(values, {}));
    }
    MsgConnSend(player, items);
    MsgConnSend(player, values);
    MsgConnSend(player, CharMsgPrices{service});
}

}  // namespace

void TraderOpen(CPlayer& player, uint32_t kind) {
    Bargains& bargains = player.GetState<Bargains>() = {.kind = kind, .forSale = {}, .quote = {}};
    const auto units = static_cast<uint8_t>(bargains.GetLot());
    MsgConnSend(player, CharMsgServiceTrader{CHAR_TRANSACTION_TRADE_BUY, kind, units, false});
    TArray<std::pair<ItemId, uint32_t>> prices;
    for (const Ware& ware : ListWares(kind)) {
        const ItemId item = ItemsShowWare(player, ware);
        bargains.forSale[item] = ware;
        prices.Add({item, GetStall(player, ware, bargains.GetLot()).price});
    }
    SendPrices(player, CHAR_TRANSACTION_TRADE_BUY, prices);
    MsgConnSend(player, CharMsgServiceTrader{CHAR_TRANSACTION_TRADE_SELL, kind, units, false});
}

void TraderAnswer(CPlayer& player, const CharMsgQuoteRequest& request) {
    Bargains& bargains = player.GetState<Bargains>();
    const bool isBuying = request.service == CHAR_TRANSACTION_TRADE_BUY;
    const auto& items = isBuying ? request.received.items : request.given.items;
    if (request.isInquiry) {
        TArray<std::pair<ItemId, uint32_t>> offers;
        for (const ItemId item : items)
            if (const std::optional<Ware> ware = FindTaken(player, item))
                offers.Add({item, GetOffer(GetStall(player, *ware, bargains.GetLot()))});
        return SendPrices(player, request.service, offers);
    }
    const ItemId item = items.IsEmpty() ? 0 : items[0];
    const auto offered = bargains.forSale.find(item);
    const std::optional<Ware> ware = !isBuying                           ? FindTaken(player, item)
                                     : offered != bargains.forSale.end() ? std::optional(offered->second)
                                                                         : std::nullopt;
    if (!ware) return TalkAnswer(player, request.service, CHAR_TRANSACT_ERROR_REFUSED);
    const Stall& stall = GetStall(player, *ware, bargains.GetLot());
    if (isBuying && !stall.stock) return TalkAnswer(player, request.service, CHAR_TRANSACT_ERROR_SOLD_OUT);
    if (!isBuying && stall.stock >= STOCK_MAX)
        return TalkAnswer(player, request.service, CHAR_TRANSACT_ERROR_UNWANTED);
    bargains.quote = {request.service, item, *ware, isBuying ? stall.price : GetOffer(stall)};
    MsgConnSend(player, CharMsgQuote{item, bargains.quote.price});
}

void TraderForget(CPlayer& player) { player.GetState<Bargains>().quote = {}; }

Refusal TraderTransact(CPlayer& player, Belongings& mine, const CharMsgTransact& deal) {
    const Bargains& bargains = player.GetState<Bargains>();
    const Quote& quote = bargains.quote;
    const bool isBuying = deal.service == CHAR_TRANSACTION_TRADE_BUY;
    const CharMsgGoods &goods = isBuying ? deal.received.goods : deal.given.goods,
                       &gold = isBuying ? deal.given.goods : deal.received.goods;
    if (!quote.ware || quote.service != deal.service || goods.items.Count() != 1 ||
        goods.items[0] != quote.item || gold.gold != quote.price)
        return TEXT_REFUSED;
    const uint32_t lot = bargains.GetLot();
    if (isBuying) {
        if (!GetStall(player, quote.ware, lot).stock) return TEXT_REFUSED;  // somebody was quicker
        if (!mine.Add(quote.ware.Times(lot))) return TEXT_REFUSED_NO_ROOM;
        return OwnerRefuseUnless(mine.AddGold(-int64_t{quote.price}), TEXT_REFUSED_NO_GOLD);
    }
    const Pocket place = mine.Find(quote.item);
    if (!place || place->ware.Times(1) != quote.ware || place->ware.quantity < lot) return TEXT_REFUSED;
    HeldTake(*place, lot);
    return OwnerRefuseUnless(mine.AddGold(quote.price), TEXT_REFUSED_TOO_RICH);
}

void TraderSettle(CPlayer& player, ECharTransaction service) {
    Bargains& bargains = player.GetState<Bargains>();
    Stall& stall = GetStall(player, bargains.quote.ware, bargains.GetLot());
    const uint32_t step = stall.price / 10 + 1;
    if (service == CHAR_TRANSACTION_TRADE_BUY) {
        --stall.stock;
        stall.price += step;
    } else {
        ++stall.stock;
        stall.price = std::max(stall.price - std::min(step, stall.price), 2u);
    }
    bargains.quote = {};
}
