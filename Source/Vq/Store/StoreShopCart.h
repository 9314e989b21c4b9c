// The store's cart: the chosen items, what can still be added, and the prices with the current offers.
// Independent of frames and the network. Calls its owner's functions after each change.
//
//     cart.SetAccount(account);
//     cart.LoadCatalog(catalog);
//     if (cart.CanAdd(item) == STORE_AVAILABLE) cart.Add(item);
//     NetGameClientShopCheckout(cart.GetOrder());
#pragma once

#include <functional>

#include "Base/Rtl/Array.h"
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
    // Clear calls it for each item, and at the end with STORE_ITEM_NONE.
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
    // Whether the cart can be checked out: it has entries, and none has a quantity of 0.
    bool IsReady() const;
    bool Holds(uint32_t item) const { return std::ranges::count(m_entries, item, &StoreCartEntry::item); }
    uint32_t GetQuantity(uint32_t item) const { return GetQuantities()[item]; }
    TArray<NetShopLine> GetOrder() const;

    EStoreAvailability CanAdd(uint32_t item) const;
    // The largest quantity of the item that the cart may contain.
    uint32_t GetLimit(uint32_t item) const;

    // Adds one piece, without checking CanAdd.
    void Add(uint32_t item);
    // For SetQuantity and Remove, the item must be in the cart. An item with a quantity of 0 stays in it.
    // Quantities above the limit are reduced. Remove also removes items that need the removed one.
    void SetQuantity(uint32_t item, uint32_t quantity);
    void Remove(uint32_t item);
    void Clear();
    // Replaces items by those of another regional variant of the store.
    void CheckRegion(uint32_t variant);
    void NotePurchase(const StoreReceipt& receipt);

    // Prices

    bool IsPriced(uint32_t item) const { return m_catalog.prices[item].has_value(); }
    // Without `considersChoice`, every chapter that could have the discount counts.
    bool IsDiscounted(uint32_t item, bool considersChoice) const;
    // The price of one piece, in the cart or on the item's page. On a page, only the trilogy's price is
    // halved.
    StorePrice GetLinePrice(uint32_t item) const;
    StorePrice GetPagePrice(uint32_t item) const;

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
    uint32_t m_chapterChoice = STORE_ITEM_NONE;  // decides which chapter gets the discount
    bool m_hasPurchased = false;
};
