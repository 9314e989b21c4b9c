// The guilds that simulated players keep.
#pragma once

#include "Sandbox/Server/Sim/SimCast.h"

// For both, `characters` has one for each role, or none.
Result<void> SimFoundGuilds(CAccounts& accounts, CGuildBook& book,
                            std::span<const std::optional<Character>> characters);
// Those of the last run have left: no guest stays for longer than eight hours.
void SimInviteGuests(CAccounts& accounts, CGuildBook& book,
                     std::span<const std::optional<Character>> characters);
