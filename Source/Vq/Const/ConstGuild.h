// Prices of guild services and invitations. Tabards are in ConstTabard.h.
#pragma once

#include "Base/Rtl/Assert.h"
#include "Vq/Const/ConstTabard.h"

constexpr uint32_t GUILD_SERVICES = 15;
constexpr uint32_t GUILD_FACTION_GIFT = 5000;  // points that a member donates at once to his guild's standing

// In gold.
constexpr uint32_t ConstGuildGetServicePrice(uint32_t service) {
    constexpr uint32_t PRICES[GUILD_SERVICES] = {1'000,   10'000, 100'000, 50'000,  100'000,
                                                 100'000, 25'000, 50'000,  100'000, 10'000,
                                                 25'000,  10'000, 10'000,  10'000,  10'000};
    ASSERT(service < GUILD_SERVICES);
    return PRICES[service];
}

// In gold, for inviting another guild, a guest or a member. `kind` is an EGuildInviteKind.
constexpr uint32_t ConstGuildGetInvitePrice(uint32_t kind) {
    constexpr uint32_t PRICES[] = {1'000, 100, 100};
    ASSERT(kind < std::size(PRICES));
    return PRICES[kind];
}
