#include "Vq/Store/StoreCatalog.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

struct Sale {
    uint32_t currency;
    float price, former;
};
constexpr Sale SALES[] = {
    {STORE_CURRENCY_CROWNS, 4.95f, 9.95f},  {STORE_CURRENCY_CROWNS, 4.99f, 9.99f},
    {STORE_CURRENCY_CROWNS, 7.49f, 9.99f},  {STORE_CURRENCY_FLORINS, 4.49f, 8.99f},
    {STORE_CURRENCY_FLORINS, 6.74f, 8.99f}, {STORE_CURRENCY_MARKS, 2.99f, 5.99f},
    {STORE_CURRENCY_MARKS, 4.49f, 5.99f},
};

bool IsAmount(float amount) { return std::isfinite(amount) && amount >= 0; }

}  // namespace

Result<StoreCatalog> StoreCatalogRead(const NetShopCatalog& answer) {
    StoreCatalog catalog = {answer.currency, answer.discount};
    for (const NetShopCatalog::Item& offer : answer.items) {
        if (!std::ranges::all_of(offer.prices, IsAmount))
            return Fail("product %u has a price that is no amount", offer.product);
        for (uint32_t item = 0; item < STORE_ENTRIES; ++item)
            if (StoreCatalogGetProductId(item) == offer.product) catalog.prices[item] = offer.prices;
    }
    return catalog;
}

uint32_t StoreCatalogGetVariant(uint32_t item, uint32_t variant) {
    const StoreEntry& own = ConstStoreGet(item);
    for (const uint32_t other : ConstStoreGetCategory(own.category))
        if (const StoreEntry& entry = ConstStoreGet(other);
            entry.product == own.product && entry.IsOffered(variant))
            return other;
    return item;
}

float StoreCatalogGetFormerPrice(uint32_t currency, float price) {
    if (currency == STORE_CURRENCY_UNSETTLED) currency = STORE_CURRENCY_CROWNS;
    for (const Sale& sale : SALES)
        if (sale.currency == currency && sale.price == price) return sale.former;
    return 0;
}

StoreReceipt StoreReceiptRead(const NetShopCheckoutResult& answer) {
    std::array<float, STORE_AMOUNTS> amounts;
    std::ranges::copy(answer.amounts, amounts.begin());
    // The receipt shows these rows only if they are above 0.
    for (const uint32_t row : {STORE_AMOUNT_SAVED, STORE_AMOUNT_CHARGED, STORE_AMOUNT_TAX})
        if (amounts[row] < 0) amounts[row] = 0;
    if (answer.currency >= NET_SHOP_CURRENCIES || !std::ranges::all_of(amounts, IsAmount))
        return {answer.orderNumber};
    return {answer.orderNumber, answer.currency, amounts};
}

std::u16string StoreFormatAmount(float amount, uint32_t currency) {
    char digits[64];  // the largest float has 39 before the point
    // Zero may have a sign.
    char* end = std::to_chars(digits, std::end(digits), std::abs(amount), std::chars_format::fixed, 2).ptr;
    if (currency == STORE_CURRENCY_FLORINS) std::replace(digits, end, '.', ',');
    return {digits, end};
}
