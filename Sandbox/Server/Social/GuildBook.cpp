#include "Sandbox/Server/Social/GuildBook.h"

#include "Base/Os/Calendar.h"
#include "Base/Rtl/Find.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr uint32_t MINUTES_PER_DAY = 24 * 60;

constexpr const char* TABLES[] = {
    "CREATE TABLE IF NOT EXISTS Guilds (id INTEGER PRIMARY KEY, key BLOB, name TEXT, tag TEXT, status, "
    "tabard BLOB,"
    " motd TEXT, motdAuthor TEXT)",
    "CREATE TABLE IF NOT EXISTS GuildStandings (guild REFERENCES Guilds ON DELETE CASCADE, faction, points, "
    "rating, tournamentPoints)",
    "CREATE TABLE IF NOT EXISTS GuildSeats (guild REFERENCES Guilds ON DELETE CASCADE, account BLOB, name "
    "TEXT,"
    " sponsor TEXT, rank, date, seenMinutes)",
    "CREATE TABLE IF NOT EXISTS GuildTies (guild REFERENCES Guilds ON DELETE CASCADE, key BLOB, rank, date)",
    // Coded strings are no text: they need not be valid UTF-16.
    "CREATE TABLE IF NOT EXISTS GuildDeeds (guild REFERENCES Guilds ON DELETE CASCADE, date, words BLOB)",
};

Result<void> ReadLists(CDatabase& database, GuildRecord& guild) {
    for (const DbRow& row : TRY(database.Query(
             "SELECT faction, points, rating, tournamentPoints FROM GuildStandings WHERE guild = ?",
             {guild.id})))
        row.Read(guild.faction, guild.factionPoints, guild.rating, guild.tournamentPoints);
    for (const DbRow& row : TRY(database.Query("SELECT account, name, sponsor, rank, date, seenMinutes FROM "
                                               "GuildSeats WHERE guild = ? ORDER BY rowid",
                                               {guild.id}))) {
        GuildSeat& seat = guild.seats.Emplace();
        row.Read(seat.account, seat.name, seat.sponsor, seat.rank, seat.date, seat.seenMinutes);
    }
    for (const DbRow& row : TRY(database.Query(
             "SELECT key, rank, date FROM GuildTies WHERE guild = ? ORDER BY rowid", {guild.id}))) {
        GuildTie& tie = guild.allies.Emplace();
        row.Read(tie.key, tie.rank, tie.date);
    }
    for (const DbRow& row : TRY(database.Query(
             "SELECT date, words FROM GuildDeeds WHERE guild = ? ORDER BY rowid", {guild.id}))) {
        GuildDeed& deed = guild.history.Emplace();
        ByteArray bytes;
        row.Read(deed.date, bytes);
        deed.words.resize(bytes.Count() / sizeof(char16_t));
        std::copy_n(bytes.begin(), deed.words.size() * sizeof(char16_t),
                    std::as_writable_bytes(std::span(deed.words)).begin());
    }
    return {};
}

}  // namespace

uint32_t GuildGetDate(uint32_t daysAgo) {
    const auto minutes =
        static_cast<uint32_t>((TimeGetFileTime() - OsTimeFromPackedDate(0)) / TIME_FILETIME_PER_SECOND / 60);
    return (minutes / MINUTES_PER_DAY - daysAgo) | minutes % MINUTES_PER_DAY << 16;
}

uint32_t GuildGetMinutesSince(uint32_t date) {
    const auto count = [](uint32_t packed) { return (packed & 0xFFFF) * MINUTES_PER_DAY + (packed >> 16); };
    const uint32_t now = count(GuildGetDate());
    return now - std::min(count(date), now);
}

const GuildMemberName& GuildRecord::GetLeader() const {
    return FindBy(seats, &GuildSeat::rank, GUILD_RANK_LEADER)->name;
}

void GuildRecord::Note(std::u16string words) { history.Add({GuildGetDate(), std::move(words)}); }

Result<CGuildBook> CGuildBook::Open(CDatabase& database) {
    for (const char* table : TABLES) TRY(database.Run(table));
    CGuildBook book(database);
    for (const DbRow& row :
         TRY(database.Query("SELECT id, key, name, tag, status, tabard, motd, motdAuthor FROM Guilds"))) {
        GuildRecord guild;
        row.Read(guild.id, guild.key, guild.name, guild.tag, guild.status, guild.tabard, guild.motd,
                 guild.motdAuthor);
        TRY(ReadLists(database, guild));
        book.m_guilds[guild.id] = guild;
    }
    return book;
}

const GuildRecord* CGuildBook::FindIf(auto test) const {
    for (const auto& [id, guild] : m_guilds)
        if (test(guild)) return &guild;
    return nullptr;
}

const GuildRecord* CGuildBook::Find(uint32_t id) const {
    return FindIf([&](const GuildRecord& guild) { return guild.id == id; });
}

const GuildRecord* CGuildBook::Find(const GuildKey& key) const {
    return FindIf([&](const GuildRecord& guild) { return guild.key == key; });
}

const GuildRecord* CGuildBook::FindByName(std::u16string_view name) const {
    return FindIf([&](const GuildRecord& guild) { return !StrCmpI(guild.name, name); });
}

const GuildRecord* CGuildBook::FindOf(const NetGuid& account) const {
    return FindIf([&](const GuildRecord& guild) {
        const GuildSeat* seat = FindBy(guild.seats, &GuildSeat::account, account);
        return seat && seat->rank >= GUILD_RANK_MEMBER;
    });
}

uint32_t CGuildBook::GetLadderPlace(const GuildRecord& guild) const {
    const auto isAbove = [&](const auto& entry) {
        const GuildRecord& other = entry.second;
        return other.rating > guild.rating || (other.rating == guild.rating && other.id < guild.id);
    };
    return 1 + static_cast<uint32_t>(std::ranges::count_if(m_guilds, isAbove));
}

const GuildRecord& CGuildBook::GetAllianceLeader(const GuildRecord& guild) const {
    const GuildRecord* leader = FindIf([&](const GuildRecord& other) {
        const GuildTie* tie = FindBy(other.allies, &GuildTie::key, guild.key);
        return tie && tie->rank == GUILD_ALLIANCE_MEMBER;
    });
    return leader ? *leader : guild;
}

Result<void> CGuildBook::Write(const GuildRecord& guild) {
    CDatabase& database = *m_database;
    TRY(database.Run("DELETE FROM Guilds WHERE id = ?", {guild.id}));
    if (guild.seats.IsEmpty()) return {};
    TRY(database.Run("INSERT INTO Guilds VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                     {guild.id, guild.key, guild.name, guild.tag, guild.status, guild.tabard, guild.motd,
                      guild.motdAuthor}));
    TRY(database.Run("INSERT INTO GuildStandings VALUES (?, ?, ?, ?, ?)",
                     {guild.id, guild.faction, guild.factionPoints, guild.rating, guild.tournamentPoints}));
    for (const GuildSeat& seat : guild.seats)
        TRY(database.Run(
            "INSERT INTO GuildSeats VALUES (?, ?, ?, ?, ?, ?, ?)",
            {guild.id, seat.account, seat.name, seat.sponsor, seat.rank, seat.date, seat.seenMinutes}));
    for (const GuildTie& tie : guild.allies)
        TRY(database.Run("INSERT INTO GuildTies VALUES (?, ?, ?, ?)",
                         {guild.id, tie.key, tie.rank, tie.date}));
    for (const GuildDeed& deed : guild.history)
        TRY(database.Run("INSERT INTO GuildDeeds VALUES (?, ?, ?)",
                         {guild.id, deed.date, std::as_bytes(std::span(deed.words))}));
    return {};
}

Result<void> CGuildBook::Store(TArray<GuildRecord> guilds) {
    if (!m_guilds.empty()) m_lastId = std::max(m_lastId, m_guilds.rbegin()->first);
    TRY(m_database->Together([&]() -> Result<void> {
        for (GuildRecord& guild : guilds) {
            if (!guild.id) guild.id = ++m_lastId;
            TRY(Write(guild));
        }
        return {};
    }));
    for (GuildRecord& guild : guilds) {
        const uint32_t id = guild.id;
        if (guild.seats.IsEmpty())
            m_guilds.erase(id);
        else
            m_guilds[id] = std::move(guild);
    }
    return {};
}
