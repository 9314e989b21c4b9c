// Who the simulated players are, and what they say.
#pragma once

#include "Sandbox/Content/Catalog/Wording.h"
#include "Sandbox/Server/Social/GuildBook.h"
#include "Sandbox/Server/Store/Accounts.h"
#include "Sandbox/Server/World/Phrases.h"

enum ESimHabit : uint8_t {
    SIM_STROLLS,
    SIM_GATHERS,
    SIM_SITS,
    SIM_DANCES,
    SIM_COMES_AND_GOES,
    SIM_DUELS,  // in the yard, and the haunt is where his team begins
};
enum ESimGuild : uint8_t {
    SIM_NO_GUILD,
    SIM_FIRST_GUILD,
    SIM_ALLIED_GUILD,     // to the first
    SIM_FREE_GUILD,       // takes whoever asks it into an alliance
    SIM_NEIGHBOUR_GUILD,  // allied to the one that a prepared account leads
};

struct SimRole {
    std::u16string_view name;
    ESimHabit habit;
    std::string_view haunt;  // a spot of the town
    ESimGuild guild = SIM_NO_GUILD;
    EGuildRank rank = GUILD_RANK_MEMBER;
    Wording advert = {};  // for the party search
    uint8_t advertCategory = 0;
    bool invitesPassersBy = false;
    uint32_t answerMs = 1200;  // so long he thinks about an invitation, or a request to join
    bool joinsAdvertisers = false;
    int32_t language = NET_LANGUAGE_ANY;
};
std::span<const SimRole> SimGetRoles();

// All that simulated players say to many.
void SimAddPhrases(CPhrases& phrases);
extern const Wording SIM_GUILD_MOTD;
// What he says to one whom he has invited, with the mark of its channel.
extern const Wording SIM_FOLLOWS;
// Lines, each with the mark of its channel.
std::span<const Wording> SimGetSmallTalk();
std::span<const Wording> SimGetAnswers();

// A character for each role, made at the first call; none where a real player has taken the name.
Result<TArray<std::optional<Character>>> SimGetCharacters(CAccounts& accounts, CGuildBook& guilds);
