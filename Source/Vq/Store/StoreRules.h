// What an account may still buy, from what it owns and what its cart holds: nothing twice, no part beside its
// set, no add-on without its chapter. Pure functions, for the client and a server alike.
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

// A quantity for each item. An item that stays in the cart with none counts as absent.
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
    STORE_NOT_AVAILABLE,  // owned, at its largest quantity, or not for sale
    STORE_NEEDS_ANY_CHAPTER,
    STORE_NEEDS_FIRST_CHAPTER,
    STORE_NEEDS_OWN_CHAPTER,
    STORE_CART_IS_FULL,
};

// Not 0 when one more may be added.
uint32_t StoreRulesGetRemaining(const StoreAccount& account, const StoreQuantities& held, uint32_t item);
// The most that the cart may hold of it, whatever it holds of it now.
uint32_t StoreRulesGetLimit(const StoreAccount& account, StoreQuantities held, uint32_t item);
// Why none remains.
EStoreAvailability StoreRulesGetObstacle(const StoreAccount& account, const StoreQuantities& held,
                                         uint32_t item);
