// What guilds pay for services, and their officers for invitations. Tabards have tables of their own.
#pragma once

#include "Base/Rtl/Assert.h"
#include "Vq/Const/ConstTabard.h"

constexpr uint32_t GUILD_SERVICES = 15;
constexpr uint32_t GUILD_FACTION_GIFT = 5000;  // points that a member gives at once for his guild's standing

// In gold.
constexpr uint32_t ConstGuildGetServicePrice(uint32_t service) {
    constexpr uint32_t PRICES[GUILD_SERVICES] = {1'000,   10'000, 100'000, 50'000,  100'000,
                                                 100'000, 25'000, 50'000,  100'000, 10'000,
                                                 25'000,  10'000, 10'000,  10'000,  10'000};
    ASSERT(service < GUILD_SERVICES);
    return PRICES[service];
}

// In gold too: for another guild, a guest or a member, as EGuildInviteKind numbers them.
constexpr uint32_t ConstGuildGetInvitePrice(uint32_t kind) {
    constexpr uint32_t PRICES[] = {1'000, 100, 100};
    ASSERT(kind < std::size(PRICES));
    return PRICES[kind];
}
