// The rules, against the same written out once more: case by case, in bare numbers, and without tables.
#include <gtest/gtest.h>

#include <bit>
#include <random>

#include "Vq/Store/StoreShopCart.h"

namespace {

bool In(int n, int first, int last) { return n >= first && n <= last; }

struct Row {
    uint32_t granted = 0, access = 0, extra = 0;
    int kind = 0;
};

std::optional<Row> GetRow(int n) {
    const auto kind = [n](int first, std::vector<int> kinds) { return Row{0, 0, 0, kinds[n - first]}; };
    if (In(n, 0, 6)) return Row{1};
    if (In(n, 7, 13)) return Row{2};
    if (In(n, 14, 15)) return Row{4};
    if (n == 16) return Row{0, 0x10000};
    if (n == 17) return Row{0, 0x20000};
    if (n == 18) return Row{1, 0x20000};
    if (n == 19) return kind(19, {1});
    if (In(n, 27, 29)) return kind(27, {15, 17, 18});
    if (In(n, 31, 36) || In(n, 43, 48)) return Row{1, 0x3F80};
    if (In(n, 37, 42)) return Row{0, 0x3F80};
    if (In(n, 49, 55)) return kind(49, {28, 29, 30, 31, 32, 88, 33});
    if (n == 56) return Row{0, 0, 2};
    if (In(n, 57, 62)) return kind(57, {87, 91, 92, 89, 90, 93});
    if (n == 63) return Row{7};
    if (In(n, 64, 67)) return Row{std::array{1u, 2u, 4u, 7u}[n - 64], 0x20000};
    if (In(n, 68, 79)) return kind(68, {98, 99, 101, 102, 103, 104, 105, 106, 107, 108, 109, 110});
    if (In(n, 80, 83)) return kind(80, {112, 114, 115, 117});
    if (In(n, 87, 99)) return kind(87, {118, 119, 120, 121, 122, 123, 124, 125, 126, 129, 130, 131, 132});
    return {};
}

struct Longhand {
    StoreAccount account;
    StoreQuantities held = {};
    uint32_t F = uint32_t(account.features), d = F & 0x3F;
    uint32_t low = uint32_t(account.access), H = uint32_t(account.access >> 32);

    int64_t owned(int kind) const { return account.counts[kind]; }
    int64_t cart(int n) const { return held[n]; }
    bool any(int first, int last) const {
        for (int n = first; n <= last; ++n)
            if (cart(n)) return true;
        return false;
    }
    bool chapters(int m) const {
        return (m & 2 &&
                (any(0, 6) || any(31, 36) || any(43, 48) || cart(63) || cart(18) || cart(64) || cart(67))) ||
               (m & 4 && (any(7, 13) || cart(63) || cart(65) || cart(67))) ||
               (m & 8 && (any(14, 15) || cart(63) || cart(66) || cart(67))) ||
               (m & 0x10 && (cart(17) || cart(18) || any(64, 67)));
    }
    static int single(int64_t x, int64_t y) { return !x && !y; }

    int64_t Remaining(int n) const {
        const int64_t M = ConstStoreGet(n).quantityMax, b = cart(n);
        const std::optional<Row> row = GetRow(n);
        if (!row) return 0;
        const auto [g, access, extra, kind] = *row;
        if (n == 63 || n == 67) {
            if (std::popcount(F & 7) > 1 || chapters(2) || chapters(4)) return 0;
            return chapters(8) ? 0 : M - b;
        }
        if ((g & 1 && chapters(2)) || (g & 2 && chapters(4)) || (g & 4 && chapters(8)) || d & g) return 0;
        if (In(n, 31, 36)) return M - b;
        if (n == 57) return !d || chapters(30) || owned(87) ? 0 : M - b;
        if (In(n, 64, 66)) return cart(17) || chapters(2 << (n - 64)) || owned(0) ? 0 : M - b;
        if (low & access & 0x33F80 || H & 3 & extra) return 0;
        if (access & 0x20000) {
            if (g && (cart(17) || chapters(int(g) << 1))) return 0;
            if (!g && (cart(18) || any(64, 67) || (!(F & 7) && !chapters(14)))) return 0;
        } else if (extra & 2 && !(F & 7) && !chapters(14)) {
            return 0;
        }
        if (access & 0x3F80) return (g ? cart(18) : !(F & 1)) ? 0 : M - b;
        return OfKind(kind, M, b);
    }

    int64_t OfKind(int kind, int64_t M, int64_t b) const {
        const int64_t h = owned(kind), s = cart(87) + 3 * owned(119) + 3 * cart(88) + owned(118);
        const bool anyChapter = d || chapters(-1), wardrobe = owned(132) || cart(99);
        const auto pack = [&](bool isOpen, int mask) {
            return isOpen || chapters(mask) || cart(54) ? single(h, b) : 0;
        };
        switch (kind) {
            case 0: return M - b;
            case 1: {
                const int p = std::popcount(F & 7) + !!(low & 0x20000);
                const int64_t bought = std::max<int64_t>(0, p >= 2 ? h - 2 * (p - 1) : h);
                return anyChapter && b + bought < M ? M - bought : 0;
            }
            case 15:
            case 17:
            case 18: return single(h, b);
            case 88:
                return (owned(15) || owned(29)) && (owned(17) || owned(30)) &&
                               (owned(18) ? owned(32) : owned(31) && owned(32))
                           ? 0
                           : single(h, b);
            case 28: return owned(15) || owned(17) || owned(18) ? 0 : pack(d, -1);
            case 33: return pack(d, -1);
            case 29: return owned(15) ? 0 : pack(F & 0x8, 2);
            case 30: return owned(17) ? 0 : pack(F & 0x10, 4);
            case 31: return owned(18) ? 0 : pack(F & 0x20, 8);
            case 32: return pack(H & 1, 16);
            case 89 ... 93: return anyChapter && b + h < M ? M - h : 0;
            case 118: return !anyChapter || owned(120) || cart(89) || s > 8 ? 0 : M - s;
            case 119: return !anyChapter || owned(120) || cart(89) || s >= 6 ? 0 : s <= 2 ? 2 : 1;
            case 120:
                return !anyChapter || owned(118) || cart(87) || owned(119) || cart(88) ? 0
                                                                                       : single(h, cart(89));
        }
        if (h || b || !anyChapter) return 0;
        switch (kind) {
            case 98:
            case 99: return wardrobe ? 0 : single(owned(101), cart(70));
            case 101: return wardrobe ? 0 : single(owned(99), cart(69)) ? 1 : single(owned(98), cart(68));
            case 102:
            case 103: return single(owned(104), cart(73));
            case 104: return owned(102) || cart(71) ? 0 : single(owned(103), cart(72));
            case 105:
            case 106: return single(owned(107), cart(76));
            case 107: return owned(105) || cart(74) ? 0 : single(owned(106), cart(75));
            case 108:
            case 109: return wardrobe ? 0 : single(owned(110), cart(79));
            case 110: return wardrobe ? 0 : single(owned(108), cart(77)) ? 1 : single(owned(109), cart(78));
            case 112:
            case 114:
            case 115: return single(owned(117), cart(83));
            case 117:
                return (owned(112) || cart(80)) + (owned(114) || cart(81)) + (owned(115) || cart(82)) <= 1;
            case 121:
            case 122: return single(owned(123), cart(92));
            case 123: return owned(122) || cart(91) ? 0 : single(owned(121), cart(90));
            case 124:
            case 125: return single(owned(126), cart(95));
            case 126: return owned(124) || cart(93) ? 0 : single(owned(125), cart(94));
            case 129:
            case 130: return wardrobe ? 0 : single(owned(131), cart(98));
            case 131: return wardrobe ? 0 : single(owned(129), cart(96)) ? 1 : single(owned(130), cart(97));
        }
        if (any(68, 70) || any(77, 79) || any(96, 98)) return 0;
        int count = 0;
        for (const int part : {98, 99, 108, 109, 129, 130, 101, 101, 110, 110, 131, 131})
            count += !!owned(part);
        return count <= 5;
    }

    int Obstacle(int n) const {
        const auto mask = [&](bool isOpen, int m) { return isOpen || chapters(m) || cart(54) ? 1 : 4; };
        if (n == 17 || n == 56) return F & 7 || chapters(14) ? 1 : 2;
        if (n == 19 || In(n, 58, 62) || In(n, 68, 83) || In(n, 87, 99)) return d || chapters(-1) ? 1 : 2;
        if (In(n, 37, 42)) return F & 1 ? 1 : 3;
        switch (n) {
            case 57: return F & 7 || chapters(30) ? 1 : 2;
            case 49:
            case 55: return mask(d, -1);
            case 50: return mask(F & 0x8, 2);
            case 51: return mask(F & 0x10, 4);
            case 52: return mask(F & 0x20, 8);
            case 53: return mask(H & 1, 16);
            default: return 1;
        }
    }
};

StoreShopCart MakeCart(uint32_t features, uint32_t offers = 0) {
    StoreCatalog catalog = {STORE_CURRENCY_FLORINS};
    catalog.prices.fill(StorePrices{20, 20, 6.74f, 12});
    StoreShopCart cart;
    cart.SetAccount({features});
    cart.SetOfferFlags(offers);
    cart.LoadCatalog(catalog);
    return cart;
}

}  // namespace

TEST(StoreRules, AgreeWithTheLonghandOverRandomAccountsAndCarts) {
    std::minstd_rand random(35);
    for (int round = 0; round < 20'000; ++round) {
        // From nearly nothing to nearly everything.
        const auto chance = [&, ofOwned = 1u + random() % 12](uint32_t rarity = 1) {
            return random() % (ofOwned * rarity) == 0;
        };
        const auto count = [&] { return uint32_t(random() % 4 ? 1 : random() % 50 ? random() % 30 : ~0u); };
        StoreAccount account;
        for (int bit = 0; bit < 7; ++bit) account.features |= uint64_t(chance(2)) << bit;
        for (const int bit : {6, 7, 13, 16, 17, 32, 33}) account.access |= uint64_t(chance(2)) << bit;
        for (uint32_t& owned : account.counts) owned = chance() ? count() : 0;
        StoreQuantities held = {};
        const uint32_t rarity = 1 + random() % 10;
        for (uint32_t& quantity : held) quantity = chance(rarity) ? count() % 1000 : 0;

        const Longhand longhand = {account, held};
        for (int item = 0; item < 100; ++item) {
            ASSERT_EQ(StoreRulesGetRemaining(account, held, item),
                      std::max<int64_t>(0, longhand.Remaining(item)))
                << "item " << item << " in round " << round;
            ASSERT_EQ(int(StoreRulesGetObstacle(account, held, item)), longhand.Obstacle(item))
                << "item " << item << " in round " << round;
        }
    }
}

TEST(StoreCart, AQuantityIsJudgedWithoutItsOwnItem) {
    const struct {
        uint32_t item, typed, kept;
    } cases[] = {{STORE_ITEM_CHAPTER_2, 1, 1},         {STORE_ITEM_TRILOGY, 5, 1},
                 {STORE_ITEM_MERCENARY, 8, 8},         {STORE_ITEM_MERCENARIES_8, 1, 1},
                 {STORE_ITEM_CHARACTER_SLOT, 999, 26}, {STORE_ITEM_RENAME, 0, 0}};
    for (const auto [item, typed, kept] : cases) {
        StoreShopCart cart = MakeCart(STORE_FEATURE_CHAPTER_1);
        cart.Add(item);
        cart.SetQuantity(item, typed);
        EXPECT_EQ(cart.GetQuantity(item), kept) << item;
        EXPECT_EQ(cart.IsReady(), kept != 0);
    }
}

// As a shop fills one that checks an order. What has lost its chapter on the way must be gone.
TEST(StoreCart, CanAlwaysBeFilledAnewAndHoldsNoChapterTwice) {
    std::minstd_rand random(1);
    for (int round = 0; round < 3000; ++round) {
        const uint32_t features = random() % 3 ? 0 : random() % 64;
        StoreShopCart cart = MakeCart(features), anew = MakeCart(features);
        for (int step = 0; step < 50; ++step)
            if (const uint32_t item = random() % STORE_ENTRIES; cart.Holds(item) && random() % 2)
                cart.Remove(item);
            else if (cart.CanAdd(item) == STORE_AVAILABLE)
                cart.Add(item);
        uint32_t chapters = 0;
        for (const auto [item, quantity] : cart.GetEntries()) {
            ASSERT_FALSE(chapters & StoreRulesGetGrant(item).chapters) << "item " << item;
            chapters |= StoreRulesGetGrant(item).chapters;
        }
        // An add-on may have come before its chapter.
        std::vector rest(cart.GetEntries().begin(), cart.GetEntries().end());
        const auto fits = [&](const StoreCartEntry& entry) {
            if (anew.GetLimit(entry.item) < entry.quantity) return false;
            anew.Add(entry.item);
            anew.SetQuantity(entry.item, entry.quantity);
            return true;
        };
        const auto findNext = [&] { return std::ranges::find_if(rest, fits); };
        for (auto next = findNext(); next != rest.end(); next = findNext()) rest.erase(next);
        ASSERT_TRUE(rest.empty()) << "item " << rest[0].item << " in round " << round;
    }
}

TEST(StoreCart, IsFullAbove127Pieces) {
    StoreShopCart cart = MakeCart(STORE_FEATURE_CHAPTER_1);
    cart.Add(STORE_ITEM_RENAME);
    cart.SetQuantity(STORE_ITEM_RENAME, 127);
    EXPECT_EQ(cart.CanAdd(STORE_ITEM_TALES), STORE_AVAILABLE);
    cart.Add(STORE_ITEM_RENAME);
    EXPECT_EQ(cart.CanAdd(STORE_ITEM_TALES), STORE_CART_IS_FULL);
    // A full cart is no reason to lose what nothing depends on.
    cart.Add(STORE_ITEM_TALES);
    cart.Remove(STORE_ITEM_TALES);
    EXPECT_EQ(cart.GetQuantity(STORE_ITEM_RENAME), 128u);
}

TEST(StoreCart, OffersHalveAChapterAndNameFormerPrices) {
    StoreShopCart cart = MakeCart(0, STORE_OFFER_SECOND_CHAPTER | STORE_OFFER_ROOM);
    const auto isHalved = [&](uint32_t item) { return cart.GetLinePrice(item).prices[0] == 10; };
    for (const uint32_t item : {STORE_ITEM_CHAPTER_3, STORE_ITEM_CHAPTER_2, STORE_ITEM_CHARACTER_SLOT})
        cart.Add(item);
    EXPECT_FALSE(isHalved(STORE_ITEM_CHAPTER_3));
    EXPECT_TRUE(isHalved(STORE_ITEM_CHAPTER_2));
    EXPECT_EQ(cart.GetLinePrice(STORE_ITEM_CHARACTER_SLOT).former, 8.99f);

    cart.Remove(STORE_ITEM_CHAPTER_3);
    EXPECT_FALSE(isHalved(STORE_ITEM_CHAPTER_2));
    // After a cart with a chapter has been given up, the first is the one on offer.
    cart.Clear();
    cart.Add(STORE_ITEM_CHAPTER_2);
    EXPECT_TRUE(isHalved(STORE_ITEM_CHAPTER_2));
}

TEST(StoreCatalog, PricesAllVariantsAndRefusesWhatIsNoAmount) {
    NetShopCatalog answer;
    answer.items.Add({StoreCatalogGetProductId(STORE_ITEM_CHAPTER_1_GILDED), {1, 2, 9.99f, -0.f}});
    const StoreCatalog catalog = *StoreCatalogRead(answer);
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item)
        EXPECT_EQ(catalog.prices[item].has_value(), StoreItemIsVariantOf(item, STORE_ITEM_CHAPTER_1_GILDED));
    EXPECT_EQ(StoreFormatAmount(9.99f, STORE_CURRENCY_FLORINS), u"9,99");
    EXPECT_EQ(StoreFormatAmount(-0.f, STORE_CURRENCY_MARKS), u"0.00");

    answer.items.Add({2, {1, -1, 1, 1}});
    EXPECT_FALSE(StoreCatalogRead(answer));
}
