// The teams of a game map. Each is a party, which may stand for an account or a guild.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Vq/Protocol/MissionPlayMsg.h"

struct MsnTeamGuild {
    GuildTabard tabard;
    std::u16string name, tag;
};

struct MsnTeam {
    uint32_t party;
    uint32_t key;  // shared by the teams of one side
    uint32_t flags;
    uint32_t colorId, kind;
    std::u16string name;

    // Values of the team's account or guild, once the server has sent them.
    uint32_t rating = 0, rank = 0;
    std::u16string accountName = {};
    std::optional<MsnTeamGuild> guild = {};
};

// Pointers to teams are valid until the next team is added.
class CMsnTeams {
public:
    Result<void> Add(const MissionMsgTeamAdd& message);
    Result<void> SetAccount(const MissionMsgTeamAccount& message);
    Result<void> SetGuild(const MissionMsgTeamGuild& message);

    // In the order in which the teams came.
    std::span<const MsnTeam> GetAll() const { return m_teams; }
    const MsnTeam* FindByParty(uint32_t party) const;
    const MsnTeam* FindByKey(uint32_t key, uint32_t skipCount = 0) const;

private:
    Result<MsnTeam*> FindWithFlag(uint32_t party, ETeamFlags flag);

    TArray<MsnTeam> m_teams;
};
