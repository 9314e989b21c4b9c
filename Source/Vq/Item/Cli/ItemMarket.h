// The pages of a market, as the server lists them. The interface is only told that a page has changed.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/ItemMsg.h"

class CItemMarket {
public:
    void Add(const ItemMsgMarketEntry& entry);
    void Commit(const ItemMsgMarketPage& page);
    void Withdraw(ItemId item);
    void Reset();

private:
    struct Entry {
        ItemId item;
        uint32_t quantity, price;
        uint32_t listedSeconds;  // by TimeGetSeconds
    };
    struct Page {
        TArray<Entry> entries;
        uint32_t value;
    };

    TArray<Entry> m_pending;
    std::optional<Page> m_pages[ITEM_MARKET_PAGES];
};
