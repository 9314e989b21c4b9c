// The cart: what the player has chosen, what he may still add, and what it all costs with the running offers.
// It knows nothing of frames or the network, and tells its owner of each change.
//
//     cart.SetAccount(account);
//     cart.LoadCatalog(catalog);
//     if (cart.CanAdd(item) == STORE_AVAILABLE) cart.Add(item);
//     NetGameClientShopCheckout(cart.GetOrder());
#pragma once

#include <functional>

#include "Vq/Store/StoreCatalog.h"
#include "Vq/Store/StoreRules.h"

struct StoreCartEntry {
    uint32_t item, quantity;

    bool operator==(const StoreCartEntry&) const = default;
};
struct StoreCartReplacement {
    uint32_t oldItem, newItem;
};

class StoreShopCart {
public:
    std::function<void(uint32_t item)> onAdded = [](auto) {};
    std::function<void(StoreCartEntry)> onUpdated = [](auto) {};
    // While it is cleared: each item, and when all are gone STORE_ITEM_NONE.
    std::function<void(uint32_t item)> onRemoved = [](auto) {};
    std::function<void(StoreCartReplacement)> onReplaced = [](auto) {};
    std::function<void()> onRegionChanged = [] {};

    void SetAccount(const StoreAccount& account) { m_account = account; }
    const StoreAccount& GetAccount() const { return m_account; }
    void SetOfferFlags(uint32_t offers) { m_offers = offers; }
    bool TestOffer(uint32_t offers) const { return m_offers & offers; }
    void LoadCatalog(const StoreCatalog& catalog) { m_catalog = catalog; }
    uint32_t GetCurrency() const { return m_catalog.currency; }

    // Contents

    std::span<const StoreCartEntry> GetEntries() const { return m_entries; }
    bool IsEmpty() const { return m_entries.IsEmpty(); }
    // For the checkout: it has entries, and none of them with a quantity of 0.
    bool IsReady() const;
    bool Holds(uint32_t item) const { return std::ranges::count(m_entries, item, &StoreCartEntry::item); }
    uint32_t GetQuantity(uint32_t item) const { return GetQuantities()[item]; }
    TArray<NetShopLine> GetOrder() const;

    EStoreAvailability CanAdd(uint32_t item) const;
    // The most that it may hold of the item.
    uint32_t GetLimit(uint32_t item) const;

    // One piece, whatever CanAdd says.
    void Add(uint32_t item);
    // The item must be in the cart for these two. It stays there with a quantity of 0; one above the limit is
    // cut. What needs a removed item goes with it.
    void SetQuantity(uint32_t item, uint32_t quantity);
    void Remove(uint32_t item);
    void Clear();
    // Swaps regional items for those of that store variant.
    void CheckRegion(uint32_t variant);
    void NotePurchase(const StoreReceipt& receipt);

    // Prices

    bool IsPriced(uint32_t item) const { return m_catalog.prices[item].has_value(); }
    // Without `considersChoice` every chapter is on offer that could be.
    bool IsDiscounted(uint32_t item, bool considersChoice) const;
    // Of one piece: in the cart, and on its own page, which halves only the trilogy's.
    StorePrice GetLinePrice(uint32_t item) const;
    StorePrice GetPagePrice(uint32_t item) const;
    StorePrice GetSum() const;

private:
    StoreQuantities GetQuantities() const;
    StoreCartEntry& Find(uint32_t item);
    uint32_t FindChapter(uint32_t except = STORE_ITEM_NONE) const;
    bool IsChapterDiscounted(uint32_t item) const;
    StorePrice GetListPrice(uint32_t item) const;

    TArray<StoreCartEntry> m_entries;
    StoreAccount m_account;
    StoreCatalog m_catalog;
    uint32_t m_offers = 0;
    uint32_t m_chapterChoice = STORE_ITEM_NONE;  // decides which chapter is on offer
    bool m_hasPurchased = false;
};
