// The shop's answers: the prices, and the receipt. Their values are checked here. Plain data: any thread may
// call.
//
//     const StoreCatalog catalog = TRY(StoreCatalogRead(answer));
//     const uint32_t currency = catalog.currency;
//     if (const auto& prices = catalog.prices[item]) Show(StoreFormatAmount((*prices)[currency], currency));
#pragma once

#include <optional>

#include "Base/Rtl/Result.h"
#include "Net/Auth/AuthNotices.h"
#include "Vq/Const/ConstStore.h"

enum EStoreCurrency : uint32_t {
    STORE_CURRENCY_UNSETTLED,  // the client shows florins and marks, and the shop charges in crowns
    STORE_CURRENCY_CROWNS,
    STORE_CURRENCY_FLORINS,  // written with a decimal comma
    STORE_CURRENCY_MARKS,
};
// The discount that applies to a cart's first chapter instead of its second.
constexpr uint32_t STORE_DISCOUNT_FIRST_CHAPTER = 2;

using StorePrices = std::array<float, NET_SHOP_CURRENCIES>;

struct StoreCatalog {
    uint32_t currency = 0, discount = 0;
    std::array<std::optional<StorePrices>, STORE_ENTRIES> prices = {};  // nothing for items not on sale
};
Result<StoreCatalog> StoreCatalogRead(const NetShopCatalog& answer);

inline uint32_t StoreCatalogGetProductId(uint32_t item) { return ConstStoreGet(item).product; }
// The item with the same product in another regional variant of the store.
uint32_t StoreCatalogGetVariant(uint32_t item, uint32_t variant);
// The price before a known sale, or else 0.
float StoreCatalogGetFormerPrice(uint32_t currency, float price);

// A price as the player sees it.
struct StorePrice {
    StorePrices prices = {};
    uint32_t currency = 0;
    float former = 0;  // the price before the discount, or 0
};

enum EStoreAmount : uint32_t {
    STORE_AMOUNT_SUBTOTAL,
    STORE_AMOUNT_SAVED,
    STORE_AMOUNT_CHARGED,
    STORE_AMOUNT_TAX,
    STORE_AMOUNT_TOTAL,
    STORE_AMOUNTS,
};
// The receipt of a completed purchase.
struct StoreReceipt {
    uint32_t orderNumber = 0, currency = 0;
    std::optional<std::array<float, STORE_AMOUNTS>> amounts = {};  // nothing if invalid
};
StoreReceipt StoreReceiptRead(const NetShopCheckoutResult& answer);

// Always with two decimals, regardless of the locale.
std::u16string StoreFormatAmount(float amount, uint32_t currency);
