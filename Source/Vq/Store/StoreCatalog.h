// What the shop has said: its prices, and its receipt. Both are checked here, since they come from outside.
// Plain values, for any thread.
//
//     const StoreCatalog catalog = TRY(StoreCatalogRead(answer));
//     if (const auto& prices = catalog.prices[item]) Show(StoreFormatAmount((*prices)[catalog.currency]));
#pragma once

#include <optional>

#include "Base/Rtl/Result.h"
#include "Net/Auth/AuthNotices.h"
#include "Vq/Const/ConstStore.h"

enum EStoreCurrency : uint32_t {
    STORE_CURRENCY_UNSETTLED,  // prices show in the last two, and the shop charges in crowns
    STORE_CURRENCY_CROWNS,
    STORE_CURRENCY_FLORINS,  // written with a decimal comma
    STORE_CURRENCY_MARKS,
};
// The kind of discount with which a cart's first chapter is on offer, and not its second.
constexpr uint32_t STORE_DISCOUNT_FIRST_CHAPTER = 2;

using StorePrices = std::array<float, NET_SHOP_CURRENCIES>;

struct StoreCatalog {
    uint32_t currency = 0, discount = 0;
    std::array<std::optional<StorePrices>, STORE_ENTRIES> prices = {};  // by item; none: it isn't sold
};
Result<StoreCatalog> StoreCatalogRead(const NetShopCatalog& answer);

inline uint32_t StoreCatalogGetProductId(uint32_t item) { return ConstStoreGet(item).product; }
// The same product as that store variant has it.
uint32_t StoreCatalogGetVariant(uint32_t item, uint32_t variant);
// What a price that is known as a sale's was before; else 0.
float StoreCatalogGetFormerPrice(uint32_t currency, float price);

// As a player is shown it.
struct StorePrice {
    StorePrices prices = {};
    uint32_t currency = 0;
    float former = 0;  // 0: none
};

enum EStoreAmount : uint32_t {
    STORE_AMOUNT_SUBTOTAL,
    STORE_AMOUNT_SAVED,
    STORE_AMOUNT_CHARGED,
    STORE_AMOUNT_TAX,
    STORE_AMOUNT_TOTAL,
    STORE_AMOUNTS,
};
// Of a purchase that has been made.
struct StoreReceipt {
    uint32_t orderNumber = 0, currency = 0;
    std::optional<std::array<float, STORE_AMOUNTS>> amounts = {};  // none when they make no sense
};
StoreReceipt StoreReceiptRead(const NetShopCheckoutResult& answer);

// With two decimals, whatever the locale.
std::u16string StoreFormatAmount(float amount, uint32_t currency);
