// What an account may still buy, given what it owns and what its cart contains: nothing twice, no part
// together with its set, no add-on without its chapter. Stateless, for the client and for servers.
//
//     if (StoreRulesGetRemaining(account, held, item)) ++held[item];
//     else Explain(StoreRulesGetObstacle(account, held, item));
#pragma once

#include "Vq/Const/ConstStore.h"
#include "Vq/Store/StoreItems.h"

struct StoreAccount {
    uint64_t features = 0, access = 0;
    std::array<uint32_t, STORE_KINDS> counts = {};
};

// The quantity of each item in the cart. An item with a quantity of 0 counts as absent.
using StoreQuantities = std::array<uint32_t, STORE_ENTRIES>;

// What one piece of an item adds to an account.
struct StoreGrant {
    uint32_t chapters = 0;  // of STORE_FEATURES_CHAPTERS
    uint64_t access = 0;
    uint32_t kind = STORE_KIND_NONE;

    bool IsForSale() const { return chapters || access || kind; }
};
const StoreGrant& StoreRulesGetGrant(uint32_t item);
bool StoreRulesIsSingleCostume(uint32_t item);

enum EStoreAvailability : uint32_t {
    STORE_AVAILABLE,
    STORE_NOT_AVAILABLE,  // owned, already at its maximum, or not for sale
    STORE_NEEDS_ANY_CHAPTER,
    STORE_NEEDS_FIRST_CHAPTER,
    STORE_NEEDS_OWN_CHAPTER,
    STORE_CART_IS_FULL,
};

// How many more pieces may be added; 0 if none.
uint32_t StoreRulesGetRemaining(const StoreAccount& account, const StoreQuantities& held, uint32_t item);
// The largest quantity of the item that the cart may contain, regardless of the present one.
uint32_t StoreRulesGetLimit(const StoreAccount& account, StoreQuantities held, uint32_t item);
// Why no more pieces may be added.
EStoreAvailability StoreRulesGetObstacle(const StoreAccount& account, const StoreQuantities& held,
                                         uint32_t item);
