// How the sandbox's shop behaves. No money is involved: every order that keeps the rules is granted, and
// others get NET_ERR_BAD_ORDER. An account's promotions are its running offers. Late answers and broken
// connections are the bad line's.
//
//     server.shop.checkoutRefusals.push_back(NET_ERR_SERVER_BUSY);            // the next order
#pragma once

#include <deque>
#include <optional>
#include <set>

#include "Net/Conn/NetError.h"

struct AuthShop {
    std::optional<uint8_t> currency;  // otherwise by the account's territory and language
    std::set<uint32_t> soldOut;       // products that the catalogue omits
    // Errors for the next requests: each takes the first of its kind, and fails with it.
    std::deque<ENetError> openingRefusals, catalogRefusals, checkoutRefusals;
};
