// All guilds, as they last from run to run. A guild's members are accounts, each under the name of the
// character that was invited. Records are changed as copies, and count once they are stored.
//
//     GuildRecord guild = *book.Find(key);
//     guild.motd = text;
//     TRY(book.Store({guild}));
#pragma once

#include <map>

#include "Net/Auth/NetTypes.h"
#include "Sandbox/Server/Store/Database.h"
#include "Vq/Protocol/GuildMsg.h"

struct GuildSeat {
    NetGuid account;
    GuildMemberName name, sponsor;
    EGuildRank rank;
    uint32_t date;         // packed
    uint32_t seenMinutes;  // as TimeGetMinutes counts

    bool operator==(const GuildSeat&) const = default;
};

struct GuildTie {
    GuildKey key;
    EGuildAllianceRank rank;
    uint32_t date;

    bool operator==(const GuildTie&) const = default;
};

struct GuildDeed {
    uint32_t date;
    std::u16string words;
};

// The name of the guild that a prepared account leads from the start.
constexpr std::u16string_view GUILD_PREPARED = u"Spar and Company";

struct GuildRecord {
    uint32_t id = 0;  // the same in every game; 0 until it is stored
    GuildKey key = {};
    GuildName name = {};
    GuildMsgTag tag = {};
    uint8_t status = 0;
    GuildMsgTabard tabard = {};
    uint8_t faction = GUILD_FACTION_NONE;
    uint32_t factionPoints = 0;
    uint32_t rating = 1000, tournamentPoints = 0;
    GuildMotd motd = {};
    GuildMemberName motdAuthor = {};
    TArray<GuildSeat> seats = {};  // also of guests, and of those who are invited
    TArray<GuildTie> allies = {};  // of the guild that leads them
    TArray<GuildDeed> history = {};

    const GuildMemberName& GetLeader() const;
    void Note(std::u16string words);
};

// Returns today's date, or that of some days ago, packed.
uint32_t GuildGetDate(uint32_t daysAgo = 0);
uint32_t GuildGetMinutesSince(uint32_t date);

class CGuildBook {
public:
    static Result<CGuildBook> Open(CDatabase& database);

    const std::map<uint32_t, GuildRecord>& GetAll() const { return m_guilds; }
    // All give null where there is none, and records that are good until the next Store.
    const GuildRecord* Find(uint32_t id) const;
    const GuildRecord* Find(const GuildKey& key) const;
    const GuildRecord* FindByName(std::u16string_view name) const;
    // Finds the guild of which the account is a full member.
    const GuildRecord* FindOf(const NetGuid& account) const;
    // Returns the guild's place by its rating, from 1.
    uint32_t GetLadderPlace(const GuildRecord& guild) const;
    // Returns the guild that this one follows, or itself.
    const GuildRecord& GetAllianceLeader(const GuildRecord& guild) const;

    // Stores all of the guilds or none. One without seats is dissolved.
    Result<void> Store(TArray<GuildRecord> guilds);

private:
    explicit CGuildBook(CDatabase& database) : m_database(&database) {}
    const GuildRecord* FindIf(auto test) const;
    Result<void> Write(const GuildRecord& guild);

    CDatabase* m_database;
    std::map<uint32_t, GuildRecord> m_guilds;
    uint32_t m_lastId = 0;  // clients still know a dissolved guild by its own
};
