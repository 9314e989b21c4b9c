// The shop: it prices the store's wares, checks an order by the store's rules, and grants it.
#include <bit>

#include "Engine/Text/Text.h"
#include "Sandbox/Server/Auth/AuthAreas.h"
#include "Vq/Store/StoreShopCart.h"

namespace {

constexpr uint32_t FIRST_ORDER_NUMBER = 70'001;

// Prices by currency. The client knows the sale's, and tells from them what they were before.
constexpr StorePrices PRICE_SMALL = {5.95f, 5.95f, 5.45f, 3.95f};
constexpr StorePrices PRICE_USUAL = {9.99f, 9.99f, 8.99f, 5.99f};
constexpr StorePrices PRICE_SALE = {7.49f, 7.49f, 6.74f, 4.49f};
constexpr StorePrices PRICE_CHAPTER = {18, 18, 16, 11};

StorePrices Times(StorePrices prices, float factor) {
    for (float& price : prices) price = std::round(price * factor * 100) / 100;
    return prices;
}

StorePrices GetPrices(uint32_t item, const StoreShopCart& offers) {
    const auto [chapters, access, kind] = StoreRulesGetGrant(item);
    // Each chapter after the first costs half.
    if (const int count = std::popcount(chapters) + std::popcount(access & STORE_ACCESS_SEQUEL))
        return Times(PRICE_CHAPTER, static_cast<float>(count + 1) / 2);
    if (offers.IsDiscounted(item, false)) return PRICE_SALE;
    switch (item) {
        case STORE_ITEM_MATCH_KIT:
        case STORE_ITEM_MAKEOVER_PACK:
        case STORE_ITEM_MERCENARIES_3:
        case STORE_ITEM_WARDROBE: return Times(PRICE_USUAL, 2);
        case STORE_ITEM_MERCENARIES_8: return Times(PRICE_USUAL, 4);
        default: return StoreRulesIsSingleCostume(item) ? PRICE_SMALL : PRICE_USUAL;
    }
}

uint8_t GetCurrency(const Account& account, const CAuthPeer& peer) {
    if (account.territory == TERRITORY_AMERICA) return STORE_CURRENCY_CROWNS;
    if (account.territory != TERRITORY_EUROPE) return STORE_CURRENCY_UNSETTLED;
    return peer.language == TEXT_LANGUAGE_ENGLISH ? STORE_CURRENCY_MARKS : STORE_CURRENCY_FLORINS;
}

void FillCatalog(const AuthShop& shop, const Account& account, const CAuthPeer& peer,
                 NetShopCatalog& catalog) {
    catalog.currency = shop.currency.value_or(GetCurrency(account, peer));
    StoreShopCart offers;
    offers.SetOfferFlags(account.promotions);
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) {
        const StoreEntry& entry = ConstStoreGet(item);
        if (entry.IsOffered(1) && StoreRulesGetGrant(item).IsForSale() &&
            !shop.soldOut.contains(entry.product))
            catalog.items.Add({entry.product, GetPrices(item, offers)});
    }
}

Result<void> TakeRefusal(std::deque<ENetError>& refusals) {
    if (refusals.empty()) return {};
    const ENetError error = refusals.front();
    refusals.pop_front();
    return NetRefuse(error);
}

Result<void> Open(CAuthServer& server, CAuthPeer&, const AuthMsgShopInit&, NetShopInitResult&) {
    return TakeRefusal(server.shop.openingRefusals);
}

Result<void> ListWares(CAuthServer& server, CAuthPeer& peer, const AuthMsgShopCatalog&,
                       NetShopCatalog& answer) {
    TRY(TakeRefusal(server.shop.catalogRefusals));
    FillCatalog(server.shop, TRY(server.GetAccounts().Get(peer.account)), peer, answer);
    return {};
}

Result<void> End(CAuthServer&, CAuthPeer&, const AuthMsgShopEnd&, NetShopEndResult&) { return {}; }

Result<StoreShopCart> MakeEmptyCart(CAuthServer& server, const CAuthPeer& peer) {
    const Account account = TRY(server.GetAccounts().Get(peer.account));
    StoreAccount owned = {account.rights.features, account.rights.access};
    const NetAccountItems items = TRY(server.GetAccounts().GetItems(account.id));
    for (uint32_t kind = 0; kind < STORE_KINDS; ++kind) owned.counts[kind] = items.GetCount(kind);
    NetShopCatalog catalog;
    FillCatalog(server.shop, account, peer, catalog);

    StoreShopCart cart;
    cart.SetAccount(owned);
    cart.SetOfferFlags(account.promotions);
    cart.LoadCatalog(TRY(StoreCatalogRead(catalog)));
    return cart;
}

bool AddLine(StoreShopCart& cart, const NetShopLine& line) {
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) {
        if (StoreCatalogGetProductId(item) != line.product) continue;
        if (cart.Holds(item) || cart.GetLimit(item) < line.quantity) return false;
        cart.Add(item);
        cart.SetQuantity(item, line.quantity);
        return true;
    }
    return false;
}

// An add-on may stand before its chapter, so after each line the first that is left gets another turn.
Result<void> FillCart(StoreShopCart& cart, std::span<const NetShopLine> order) {
    std::vector lines(order.begin(), order.end());
    std::erase_if(lines, [](const NetShopLine& line) { return !line.quantity; });
    const auto findNext = [&] {
        return std::ranges::find_if(lines, [&](const NetShopLine& line) { return AddLine(cart, line); });
    };
    for (auto line = findNext(); line != lines.end(); line = findNext()) lines.erase(line);
    if (!lines.empty() || cart.IsEmpty()) return NetRefuse(NET_ERR_BAD_ORDER);
    return {};
}

int CountChapters(const NetAccountRights& rights) {
    return std::popcount(rights.features & STORE_FEATURES_CHAPTERS) +
           std::popcount(rights.access & STORE_ACCESS_SEQUEL);
}

Result<void> Grant(CAccounts& accounts, const NetGuid& id, const StoreShopCart& cart) {
    Account account = TRY(accounts.Get(id));
    NetAccountRights& rights = account.rights;
    const int chaptersBefore = std::max(1, CountChapters(rights));
    for (const auto [item, quantity] : cart.GetEntries()) {
        const auto [chapters, access, kind] = StoreRulesGetGrant(item);
        rights.features |= chapters | chapters * STORE_FEATURE_MATCHES_1;
        rights.access |= access | (access & STORE_ACCESS_SEQUEL ? STORE_ACCESS_SEQUEL_MATCHES : 0);
        if (kind) TRY(accounts.AddItems(id, kind, quantity));
    }
    // Each chapter after the first brings two character slots.
    if (const int more = CountChapters(rights) - chaptersBefore; more > 0)
        TRY(accounts.AddItems(id, NET_ACCOUNT_ITEM_CHARACTER_SLOT, 2 * static_cast<uint32_t>(more)));
    return accounts.Save(account);
}

Result<uint32_t> RecordOrder(CDatabase& database, const NetGuid& account,
                             std::span<const NetShopLine> lines) {
    TRY(database.Run(
        "CREATE TABLE IF NOT EXISTS Orders (number INTEGER PRIMARY KEY, account BLOB, lines BLOB)"));
    uint32_t number = 0;
    TRY(database.Query("SELECT IFNULL(MAX(number) + 1, ?) FROM Orders", {FIRST_ORDER_NUMBER}))
    [0].Read(number);
    TRY(database.Run("INSERT INTO Orders VALUES (?, ?, ?)", {number, account, std::as_bytes(lines)}));
    return number;
}

void FillAmounts(const StoreShopCart& cart, NetShopCheckoutResult& answer) {
    answer.currency = cart.GetCurrency();
    double cents = 0;
    float saved = 0;
    for (const auto [item, quantity] : cart.GetEntries()) {
        const StorePrice price = cart.GetLinePrice(item);
        const float paid = price.prices[answer.currency];
        cents += std::nearbyint(paid * 100.0) * quantity;
        if (price.former > 0) saved += (price.former - paid) * static_cast<float>(quantity);
    }
    for (const uint32_t row : {STORE_AMOUNT_SUBTOTAL, STORE_AMOUNT_CHARGED, STORE_AMOUNT_TOTAL})
        answer.amounts[row] = static_cast<float>(cents / 100);
    answer.amounts[STORE_AMOUNT_SAVED] = saved;
}

Result<void> Checkout(CAuthServer& server, CAuthPeer& peer, const AuthMsgShopCheckout& request,
                      NetShopCheckoutResult& answer) {
    TRY(TakeRefusal(server.shop.checkoutRefusals));
    StoreShopCart cart = TRY(MakeEmptyCart(server, peer));
    TRY(FillCart(cart, request.lines));
    CAccounts& accounts = server.GetAccounts();
    TRY(accounts.GetDatabase().Together([&]() -> Result<void> {
        answer.orderNumber = TRY(RecordOrder(accounts.GetDatabase(), peer.account, request.lines));
        return Grant(accounts, peer.account, cart);
    }));
    FillAmounts(cart, answer);
    // The purchase stands, whatever becomes of the news.
    if (const Result<void> sent = server.SendRightsAndItems(peer.account); !sent)
        LogPrintf(LOG_ERROR, "A buyer can't be told what he owns: %s", sent.Error());
    return {};
}

Result<void> GetPromotions(CAuthServer& server, CAuthPeer& peer, const AuthMsgGetPromotions&,
                           NetPromotions& answer) {
    answer.bits = TRY(server.GetAccounts().Get(peer.account)).promotions;
    return {};
}

}  // namespace

void AuthServeShop(CAuthServer& server) {
    server.Serve(Open);
    server.Serve(ListWares);
    server.Serve(Checkout);
    server.Serve(End);
    server.Serve(GetPromotions);
}
