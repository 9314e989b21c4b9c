#include "Vq/Store/StoreShopCart.h"

namespace {

constexpr uint64_t PIECES_MAX = 127;

// Chapters with discounts. The first one that is in the cart becomes the choice.
constexpr uint8_t CHAPTER_ITEMS[] = {14, 7, 8, 9, 10, 11, 12, 31, 32, 33, 34, 35, 36};

bool IsChapter(uint32_t item) { return std::ranges::count(CHAPTER_ITEMS, item); }

// The offers with a discount for the item.
uint32_t GetOffers(uint32_t item) {
    if (item >= STORE_ITEM_SKILLS_CORE && item <= STORE_ITEM_SKILLS_SEQUEL) return STORE_OFFER_SKILLS;
    switch (item) {
        case STORE_ITEM_SEQUEL:
        case STORE_ITEM_TRILOGY: return STORE_OFFER_CHAPTERS;
        case STORE_ITEM_CHARACTER_SLOT: return STORE_OFFER_ROOM;
        case STORE_ITEM_STORAGE_PANE: return STORE_OFFER_ROOM | STORE_OFFER_STORAGE;
        case STORE_ITEM_MERCENARY: return STORE_OFFER_SKILLS;
        case STORE_ITEM_LANTERNS_SET:
        case STORE_ITEM_MIDWINTER_SET:
        case STORE_ITEM_MASQUE_SET: return STORE_OFFER_WARDROBE_SETS;
        default: return IsChapter(item) ? STORE_OFFER_CHAPTERS : EStoreOffer{};
    }
}

StorePrice Halve(StorePrice price) {
    price.former = price.prices[price.currency];
    for (float& each : price.prices) each /= 2;
    return price;
}

// The catalogue already has the reduced price.
StorePrice WithFormer(StorePrice price) {
    price.former = StoreCatalogGetFormerPrice(price.currency, price.prices[price.currency]);
    return price;
}

}  // namespace

// Contents

bool StoreShopCart::IsReady() const {
    return !IsEmpty() && !std::ranges::count(m_entries, 0u, &StoreCartEntry::quantity);
}

StoreQuantities StoreShopCart::GetQuantities() const {
    StoreQuantities held = {};
    for (const auto [item, quantity] : m_entries) held[item] = quantity;
    return held;
}

TArray<NetShopLine> StoreShopCart::GetOrder() const {
    TArray<NetShopLine> lines;
    for (const auto [item, quantity] : m_entries) lines.Add({StoreCatalogGetProductId(item), quantity});
    return lines;
}

StoreCartEntry& StoreShopCart::Find(uint32_t item) {
    const auto entry = std::ranges::find(m_entries, item, &StoreCartEntry::item);
    ASSERT(entry != m_entries.end());
    return *entry;
}

uint32_t StoreShopCart::FindChapter(uint32_t except) const {
    for (const uint32_t item : CHAPTER_ITEMS)
        if (item != except && Holds(item)) return item;
    return STORE_ITEM_NONE;
}

EStoreAvailability StoreShopCart::CanAdd(uint32_t item) const {
    uint64_t pieces = 0;
    for (const StoreCartEntry& entry : m_entries) pieces += entry.quantity;
    if (pieces > PIECES_MAX) return STORE_CART_IS_FULL;
    if (!IsPriced(item)) return STORE_NOT_AVAILABLE;
    const StoreQuantities held = GetQuantities();
    return StoreRulesGetRemaining(m_account, held, item) ? STORE_AVAILABLE
                                                         : StoreRulesGetObstacle(m_account, held, item);
}

uint32_t StoreShopCart::GetLimit(uint32_t item) const {
    return IsPriced(item) ? StoreRulesGetLimit(m_account, GetQuantities(), item) : 0;
}

void StoreShopCart::Add(uint32_t item) {
    if (Holds(item)) return onUpdated({item, ++Find(item).quantity});
    m_entries.Add({item, 1});
    if (IsChapter(item)) m_chapterChoice = m_chapterChoice == STORE_ITEM_NONE ? item : FindChapter();
    onAdded(item);
}

void StoreShopCart::SetQuantity(uint32_t item, uint32_t quantity) {
    StoreCartEntry& entry = Find(item);
    entry.quantity = std::min(quantity, GetLimit(item));
    onUpdated(entry);
}

void StoreShopCart::Remove(uint32_t item) {
    m_entries.RemoveAt(static_cast<size_t>(&Find(item) - m_entries.data()));
    if (item == m_chapterChoice) m_chapterChoice = FindChapter();
    onRemoved(item);
    const StoreQuantities held = GetQuantities();
    for (const StoreCartEntry& entry : m_entries)
        if (!StoreRulesGetLimit(m_account, held, entry.item) &&
            StoreRulesGetObstacle(m_account, held, entry.item) > STORE_NOT_AVAILABLE)
            return Remove(entry.item);
}

void StoreShopCart::Clear() {
    for (const StoreCartEntry& entry : TArray<StoreCartEntry>(m_entries)) onRemoved(entry.item);
    m_entries.Clear();
    onRemoved(STORE_ITEM_NONE);
    if (std::exchange(m_chapterChoice, STORE_ITEM_NONE) != STORE_ITEM_NONE && !m_hasPurchased)
        m_catalog.discount = STORE_DISCOUNT_FIRST_CHAPTER;
}

void StoreShopCart::CheckRegion(uint32_t variant) {
    if (!IsEmpty() && ConstStoreGet(m_entries[0].item).variant == variant) return;
    for (StoreCartEntry& entry : m_entries) {
        const uint32_t oldItem = std::exchange(entry.item, StoreCatalogGetVariant(entry.item, variant));
        if (m_chapterChoice == oldItem) m_chapterChoice = entry.item;
        onReplaced({oldItem, entry.item});
    }
    onRegionChanged();
}

void StoreShopCart::NotePurchase(const StoreReceipt& receipt) {
    if (receipt.amounts && (*receipt.amounts)[STORE_AMOUNT_CHARGED] > 0) m_hasPurchased = true;
}

// Prices

bool StoreShopCart::IsDiscounted(uint32_t item, bool considersChoice) const {
    if (TestOffer(GetOffers(item))) return true;
    return IsChapter(item) && TestOffer(STORE_OFFER_SECOND_CHAPTER) &&
           (!considersChoice || IsChapterDiscounted(item));
}

bool StoreShopCart::IsChapterDiscounted(uint32_t item) const {
    const bool hasChoice = m_chapterChoice != STORE_ITEM_NONE;
    if (m_catalog.discount == STORE_DISCOUNT_FIRST_CHAPTER) return item == m_chapterChoice || !hasChoice;
    if (item == m_chapterChoice) return false;
    const uint32_t second = FindChapter(m_chapterChoice);
    return second == STORE_ITEM_NONE ? hasChoice : second == item;
}

StorePrice StoreShopCart::GetListPrice(uint32_t item) const {
    return {m_catalog.prices[item].value_or(StorePrices{}), m_catalog.currency};
}

StorePrice StoreShopCart::GetLinePrice(uint32_t item) const {
    const StorePrice price = GetListPrice(item);
    if (!IsDiscounted(item, true)) return price;
    return GetOffers(item) == STORE_OFFER_CHAPTERS ? Halve(price) : WithFormer(price);
}

StorePrice StoreShopCart::GetPagePrice(uint32_t item) const {
    const StorePrice price = GetListPrice(item);
    if (!IsDiscounted(item, false)) return price;
    return item == STORE_ITEM_TRILOGY ? Halve(price) : WithFormer(price);
}
