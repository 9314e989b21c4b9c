#include "Vq/Mission/MsnTeam.h"

#include "Base/Rtl/Find.h"

static constexpr size_t TEAMS_MAX = 256, TAG_LENGTH = 4;

Result<void> CMsnTeams::Add(const MissionMsgTeamAdd& message) {
    if (FindByParty(message.party)) return Fail("Party %u is a team already", message.party);
    if (m_teams.Count() == TEAMS_MAX) return Fail("Too many teams");
    m_teams.Add({message.party, message.key, message.flags, message.colorId, message.kind,
                 std::u16string(message.name)});
    return {};
}

Result<void> CMsnTeams::SetAccount(const MissionMsgTeamAccount& message) {
    MsnTeam& team = *TRY(FindWithFlag(message.party, TEAM_PARTY_FLAG_ACCOUNT));
    team.accountName = message.name;
    team.rating = message.rating;
    team.rank = message.rank;
    return {};
}

Result<void> CMsnTeams::SetGuild(const MissionMsgTeamGuild& message) {
    MsnTeam& team = *TRY(FindWithFlag(message.party, TEAM_PARTY_FLAG_GUILD));
    team.guild = {message.tabard.Get(), std::u16string(message.name),
                  std::u16string(message.tag.View().substr(0, TAG_LENGTH))};
    // A team with an account and a guild shows the account's rating and rank.
    if (team.flags & TEAM_PARTY_FLAG_ACCOUNT) return {};
    team.rating = message.rating;
    team.rank = message.rank;
    return {};
}

const MsnTeam* CMsnTeams::FindByParty(uint32_t party) const {
    return FindBy(m_teams, &MsnTeam::party, party);
}

const MsnTeam* CMsnTeams::FindByKey(uint32_t key, uint32_t skipCount) const {
    for (const MsnTeam& team : m_teams)
        if (team.key == key && !skipCount--) return &team;
    return nullptr;
}

Result<MsnTeam*> CMsnTeams::FindWithFlag(uint32_t party, ETeamFlags flag) {
    MsnTeam* team = FindBy(m_teams, &MsnTeam::party, party);
    if (!team || !(team->flags & flag)) return Fail("Party %u is no team of that kind", party);
    return team;
}
