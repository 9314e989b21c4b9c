#include <gtest/gtest.h>

#include <random>

#include "Vq/Store/StoreShopCart.h"

namespace {

struct Case {
    uint32_t item;
    uint32_t left;  // how many may still be bought
    EStoreAvailability obstacle;
    uint32_t features = 0;
    uint64_t access = 0;
    std::vector<uint32_t> owned = {}, cart = {};  // one of each kind, and of each item
};
constexpr auto NONE = STORE_NOT_AVAILABLE, FIRST = STORE_NEEDS_ANY_CHAPTER, ADD_ON = STORE_NEEDS_OWN_CHAPTER;

const Case CASES[] = {
    // Chapters, alone and together
    {0, 1, NONE},
    {0, 0, NONE, 1},
    {7, 1, NONE, 1},
    {7, 0, NONE, 0, 0, {}, {8}},
    {20, 0, NONE, 1},
    {63, 1, NONE, 1},
    {63, 0, NONE, 3},
    {63, 0, NONE, 0, 0, {}, {31}},
    {18, 0, NONE, 0, 0, {}, {17}},
    {64, 0, NONE, 0, 0, {}, {17}},
    {64, 1, NONE, 0, 0, {}, {7}},
    // What needs one
    {17, 0, FIRST},
    {17, 1, NONE, 0, 0, {}, {31}},
    {17, 0, NONE, 1, 0x20000},
    {17, 0, NONE, 1, 0, {}, {65}},
    {37, 0, STORE_NEEDS_FIRST_CHAPTER, 2},
    {37, 1, NONE, 1},
    {37, 0, NONE, 1, 0x80},
    {56, 0, FIRST},
    {56, 1, NONE, 4},
    {56, 0, NONE, 4, uint64_t{2} << 32},
    {57, 0, FIRST},
    {57, 1, NONE, 1},
    {57, 0, NONE, 1, 0, {}, {7}},
    // Packs of skills
    {50, 0, ADD_ON, 1},
    {50, 1, NONE, 8},
    {50, 1, NONE, 0, 0, {}, {31}},
    {50, 1, NONE, 0, 0, {}, {54}},
    {50, 0, NONE, 8, 0, {15}},
    {49, 0, NONE, 1, 0, {17}},
    {53, 1, NONE, 0, uint64_t{1} << 32},
    {54, 1, NONE, 1, 0, {15, 30, 18}},
    {54, 0, NONE, 1, 0, {15, 30, 18, 32}},
    {54, 1, NONE, 1, 0, {15, 30, 32}},
    {55, 0, ADD_ON},
    // Mercenaries: one, three, eight
    {87, 0, FIRST},
    {87, 5, NONE, 1, 0, {119}},
    {88, 2, NONE, 1, 0, {118}},
    {88, 1, NONE, 1, 0, {119}},
    {88, 0, NONE, 1, 0, {119}, {88}},
    {87, 0, NONE, 1, 0, {}, {89}},
    {89, 1, NONE, 1},
    {89, 0, NONE, 1, 0, {118}},
    // Clothes, and sets of them
    {68, 1, NONE, 1},
    {68, 0, NONE, 1, 0, {98}},
    {68, 0, NONE, 1, 0, {101}},
    {68, 0, NONE, 1, 0, {}, {99}},
    {70, 1, NONE, 1, 0, {98}},
    {70, 0, NONE, 1, 0, {98}, {69}},
    {73, 0, NONE, 1, 0, {103}},
    {83, 1, NONE, 1, 0, {112}},
    {83, 0, NONE, 1, 0, {112}, {82}},
    {92, 0, NONE, 1, 0, {122}},
    {99, 1, NONE, 1, 0, {98, 99, 108, 109, 129}},
    {99, 0, NONE, 1, 0, {98, 99, 108, 109, 129, 130}},
    {99, 0, NONE, 1, 0, {101, 110, 131}},
    {99, 0, NONE, 1, 0, {}, {96}},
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

TEST(StoreRules, WhatAnAccountAndItsCartLeaveToBuy) {
    for (const Case& each : CASES) {
        StoreAccount account = {each.features, each.access};
        for (const uint32_t kind : each.owned) account.counts[kind] = 1;
        StoreQuantities held = {};
        for (const uint32_t item : each.cart) held[item] = 1;
        const auto where = &each - CASES;
        EXPECT_EQ(StoreRulesGetRemaining(account, held, each.item), each.left) << "case " << where;
        EXPECT_EQ(StoreRulesGetObstacle(account, held, each.item), each.obstacle) << "case " << where;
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
