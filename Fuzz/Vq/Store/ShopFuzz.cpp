// The shop's catalogue and its answer to a checkout: whatever is accepted can be priced, summed and printed.
#include <cmath>

#include "Fuzz/Fuzz.h"
#include "Net/Msg/MsgCodec.h"
#include "Vq/Store/StoreShopCart.h"

namespace {

void CheckAmount(float amount, uint32_t currency) {
    ASSERT(currency < NET_SHOP_CURRENCIES && std::isfinite(amount) && amount >= 0);
    ASSERT(StoreFormatAmount(amount, currency).find_first_not_of(u"0123456789.,") == std::u16string::npos);
}

void CheckPrice(const StorePrice& price) {
    for (const float amount : price.prices) CheckAmount(amount, price.currency);
    CheckAmount(price.former, price.currency);
}

void Shop(const StoreCatalog& catalog, uint32_t offers) {
    StoreShopCart cart;
    cart.SetOfferFlags(offers);
    cart.LoadCatalog(catalog);
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) {
        CheckPrice(cart.GetPagePrice(item));
        if (cart.CanAdd(item) != STORE_AVAILABLE) continue;
        ASSERT(catalog.prices[item]);
        cart.Add(item);
        cart.SetQuantity(item, 3);
        CheckPrice(cart.GetLinePrice(item));
    }
    while (!cart.IsEmpty()) cart.Remove(cart.GetEntries()[0].item);
}

}  // namespace

std::vector<ByteArray> FuzzSeeds() {
    NetShopCatalog catalog = {.transaction = STORE_OFFER_SECOND_CHAPTER | STORE_OFFER_ROOM};
    for (const uint32_t product : {2, 3, 13, 26, 36})
        catalog.items.Add({product, {7.49f, 7.49f, 6.74f, 4.49f}});
    const NetShopCheckoutResult receipt = {.currency = 2, .orderNumber = 7, .amounts = {1, 2, 3, 0, 5}};
    std::vector<ByteArray> seeds(2);
    seeds[0].Assign(TMsgEncoded(catalog));
    seeds[1].Assign(TMsgEncoded(receipt));
    return seeds;
}

void FuzzInput(std::span<const std::byte> input) {
    if (const auto answer = MsgDecode<NetShopCatalog>(input))
        if (const Result<StoreCatalog> catalog = StoreCatalogRead(*answer))
            Shop(*catalog, answer->transaction);
    if (const auto answer = MsgDecode<NetShopCheckoutResult>(input))
        if (const StoreReceipt receipt = StoreReceiptRead(*answer); receipt.amounts)
            for (const float amount : *receipt.amounts) CheckAmount(amount, receipt.currency);
}
