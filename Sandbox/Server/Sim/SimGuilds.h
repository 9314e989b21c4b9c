// The guilds that simulated players keep.
#pragma once

#include "Sandbox/Server/Sim/SimCast.h"

// For both, `characters` has one for each role, or none. Founds what is missing; of the other guilds, only
// those who are new join theirs.
Result<void> SimKeepGuilds(CAccounts& accounts, CGuildBook& book,
                           std::span<const std::optional<Character>> characters,
                           std::span<const std::optional<Character>> newcomers);
// The last run's guests have left: no guest stays for longer than eight hours.
void SimInviteGuests(CAccounts& accounts, CGuildBook& book,
                     std::span<const std::optional<Character>> characters);
