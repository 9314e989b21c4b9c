#include "Vq/Item/Cli/ItemMarket.h"

#include "Base/Rtl/Time.h"
#include "Vq/Item/Cli/ItemTable.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

static constexpr size_t ENTRIES_MAX = 4096;

void CItemMarket::Add(const ItemMsgMarketEntry& entry) {
    if (m_pending.Count() == ENTRIES_MAX) return ItemRefuse("A market page is too long");
    m_pending.Add({entry.item, entry.quantity, entry.price, TimeGetSeconds() - entry.ageSeconds});
}

void CItemMarket::Commit(const ItemMsgMarketPage& page) {
    m_pages[page.page] = {std::exchange(m_pending, {}), page.value};
    FrameBroadcastMsg(UI_MSG_MARKET_PAGE, *page.page);
}

void CItemMarket::Withdraw(ItemId item) {
    for (uint32_t page = 0; page < ITEM_MARKET_PAGES; ++page) {
        if (!m_pages[page]) continue;
        TArray<Entry>& entries = m_pages[page]->entries;
        const auto found = std::ranges::find(entries, item, &Entry::item);
        if (found == entries.end()) continue;
        entries.RemoveSwap(static_cast<size_t>(found - entries.begin()));
        FrameBroadcastMsg(UI_MSG_MARKET_PAGE, page);
    }
}

void CItemMarket::Reset() {
    m_pending.Clear();
    for (uint32_t page = 0; page < ITEM_MARKET_PAGES; ++page)
        if (std::exchange(m_pages[page], std::nullopt)) FrameBroadcastMsg(UI_MSG_MARKET_PAGE, page);
}
