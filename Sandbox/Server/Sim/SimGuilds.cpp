#include "Sandbox/Server/Sim/SimGuilds.h"

#include "Sandbox/Server/Social/GuildCommands.h"
#include "Vq/Const/ConstColor.h"

namespace {

uint8_t GetColor(uint32_t id, uint32_t brightness) { return uint8_t(ConstColorGuildPack({id, brightness})); }

struct Plan {
    ESimGuild which;
    GuildRecord guild;
    std::u16string_view leader = {};  // of its alliance
};
TArray<Plan> GetPlans() {
    constexpr std::u16string_view first = u"The Late Firing";
    return {{SIM_FIRST_GUILD,
             {.name = first,
              .tag = u"KILN",
              .status = GUILD_STATUS_HALL,
              .tabard = {GetColor(1, 6), GetColor(3, 9), GetColor(3, 13), 1, 3, 7, 2},
              .faction = 0,
              .factionPoints = 42'000}},
            {SIM_ALLIED_GUILD,
             {.name = u"Odd Tiles Out",
              .tag = u"ODD",
              .status = GUILD_STATUS_TABARD,
              .tabard = {GetColor(9, 5), GetColor(7, 10), GetColor(0, 15), 4, 9, 22, 0},
              .faction = 0,
              .factionPoints = 9'500},
             first},
            {SIM_FREE_GUILD,
             {.name = u"The Unfired",
              .tag = u"RAW",
              .status = GUILD_STATUS_TABARD,
              .tabard = {GetColor(4, 7), GetColor(2, 11), GetColor(6, 14), 2, 6, 31, 1},
              .faction = 1,
              .factionPoints = 3'000}},
            {SIM_NEIGHBOUR_GUILD,
             {.name = u"Willow and Wick",
              .tag = u"WICK",
              .status = GUILD_STATUS_TABARD,
              .tabard = {GetColor(6, 6), GetColor(8, 10), GetColor(1, 14), 3, 12, 40, 3},
              .faction = 1,
              .factionPoints = 15'500},
             GUILD_PREPARED}};
}

// As whoever leads the guild.
Result<GuildAsker> GetLeader(CAccounts& accounts, CGuildBook& book, std::u16string_view guild,
                             Character& character) {
    const GuildRecord* record = book.FindByName(guild);
    if (!record) return Fail("there is no guild %s", guild);
    character = TRY(accounts.FindCharacter(record->GetLeader()));
    return GuildAsker{book, accounts, character};
}

Result<void> Enlist(const GuildAsker& leader, std::span<const std::optional<Character>> characters,
                    const Plan& plan) {
    CGuildBook& book = leader.book;
    const GuildKey key = book.FindByName(plan.guild.name)->key;
    const std::span<const SimRole> roles = SimGetRoles();
    for (size_t i = 0; i < roles.size(); ++i) {
        const SimRole& role = roles[i];
        if (role.guild != plan.which || !characters[i] || book.FindOf(characters[i]->account)) continue;
        TRY(GuildCarryOut(leader, GuildMsgInvite{0, role.name, GUILD_INVITE_MEMBER}));
        TRY(GuildCarryOut({book, leader.accounts, *characters[i]},
                          GuildMsgAccept{{0, key, GUILD_INVITE_MEMBER}}));
        if (role.rank == GUILD_RANK_OFFICER) TRY(GuildCarryOut(leader, GuildMsgPromote{{0, role.name}}));
    }
    return {};
}

// Founds the guild by the same commands as players would, so that it has a history.
Result<void> Found(CAccounts& accounts, CGuildBook& book,
                   std::span<const std::optional<Character>> characters, const Plan& plan) {
    const std::span<const SimRole> roles = SimGetRoles();
    const auto isLeader = [&](const SimRole& role) {
        return role.guild == plan.which && role.rank == GUILD_RANK_LEADER;
    };
    const std::optional<Character>& head = characters[std::ranges::find_if(roles, isLeader) - roles.begin()];
    if (!head) return Fail("the leader's name is taken");
    const GuildAsker leader = {book, accounts, *head};
    TRY(GuildFound(leader, plan.guild));
    TRY(Enlist(leader, characters, plan));
    if (plan.leader.empty() || !book.FindByName(plan.leader)) return {};
    Character other;
    const GuildAsker allianceLeader = TRY(GetLeader(accounts, book, plan.leader, other));
    TRY(GuildCarryOut(allianceLeader, GuildMsgInvite{0, plan.guild.name, GUILD_INVITE_ALLIANCE}));
    return GuildCarryOut(leader,
                         GuildMsgAccept{{0, book.FindByName(plan.leader)->key, GUILD_INVITE_ALLIANCE}});
}

}  // namespace

Result<void> SimKeepGuilds(CAccounts& accounts, CGuildBook& book,
                           std::span<const std::optional<Character>> characters,
                           std::span<const std::optional<Character>> newcomers) {
    for (const Plan& plan : GetPlans()) {
        Character leader;
        if (!book.FindByName(plan.guild.name))
            TRY(Found(accounts, book, characters, plan));
        else
            TRY(Enlist(TRY(GetLeader(accounts, book, plan.guild.name, leader)), newcomers, plan));
    }
    return {};
}

void SimInviteGuests(CAccounts& accounts, CGuildBook& book,
                     std::span<const std::optional<Character>> characters) {
    const auto invite = [&](std::u16string_view guild, std::u16string_view guest) {
        Character character;
        const Result<GuildAsker> leader = GetLeader(accounts, book, guild, character);
        // Whoever is a guest already is refused.
        if (leader) (void)GuildCarryOut(*leader, GuildMsgInvite{0, guest, GUILD_INVITE_GUEST});
    };
    const GuildRecord* prepared = book.FindByName(GUILD_PREPARED);
    if (!prepared) return;
    const GuildMemberName leader = prepared->GetLeader();
    invite(GetPlans()[0].guild.name, leader);
    const auto guest = std::ranges::find_if(characters, [&](const std::optional<Character>& character) {
        return character && !book.FindOf(character->account);
    });
    if (guest != characters.end()) invite(GUILD_PREPARED, (*guest)->info.name);
}
