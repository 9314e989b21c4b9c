#include "Sandbox/Server/World/Unseen.h"

namespace {

constexpr const char* KEEPSAKES[UNSEEN_KINDS] = {"UnseenTrade", "UnseenGuild", "UnseenBelongings"};
constexpr char16_t LINE_END = 0;  // between those of one kind, as older databases have them
// A connection that still stands by then has heard from its client since.
constexpr uint32_t SEEN_MS = SERVER_LIMITS.silenceMs + 1000;
// By then the loading screen has gone, which would hide the lines until they fade.
constexpr uint32_t ARRIVAL_MS = 5000;

CodedWords ToWords(const ByteArray& bytes) {
    CodedWords words;
    words.resize(bytes.Count() / sizeof(char16_t));
    std::ranges::copy(bytes, std::as_writable_bytes(std::span(words)).begin());
    return words;
}

struct Unseen {
    struct Line {
        bool isKept = false;
        uint64_t seenMs = 0;
    };
    std::array<Line, UNSEEN_KINDS> lines;
    std::map<int64_t, uint64_t> newsSeenMs;  // of the rows that he has been told
};

uint64_t GetSeenMs(const CPlayer& player) { return player.game.world.server.GetLoop().GetMs() + SEEN_MS; }

// Tells him those of his account's news that he hasn't been told since he came.
void TellNews(CPlayer& player) {
    const auto news = player.GetDatabase().Query(
        "SELECT rowid, words FROM News WHERE account = ? ORDER BY rowid", {player.character.account});
    if (!news) return LogPrintf(LOG_ERROR, "%s isn't told the news: %s", player.GetName(), news.Error());
    for (const DbRow& row : *news) {
        int64_t id = 0;
        ByteArray bytes;
        row.Read(id, bytes);
        if (player.GetState<Unseen>().newsSeenMs.emplace(id, GetSeenMs(player)).second)
            PlayerNotify(player, ToWords(bytes));
    }
}

void ForgetNews(CPlayer& player, uint64_t seenUntilMs) {
    std::erase_if(player.GetState<Unseen>().newsSeenMs, [&](const auto& row) {
        if (row.second > seenUntilMs) return false;
        const Result<void> gone = player.GetDatabase().Run("DELETE FROM News WHERE rowid = ?", {row.first});
        if (!gone) LogPrintf(LOG_ERROR, "%s will be told the news again: %s", player.GetName(), gone.Error());
        return true;
    });
}

}  // namespace

Result<void> CUnseen::CreateTable(CDatabase& database) {
    return database.Run("CREATE TABLE IF NOT EXISTS News (account BLOB REFERENCES Accounts, words BLOB)");
}

void UnseenKeep(CPlayer& player, EUnseen kind, const CodedWords& line, bool isGoingOn) {
    Unseen& unseen = player.GetState<Unseen>();
    const std::u16string_view kept = player.connection.HasTakenLeave() ? u"" : std::u16string_view(line);
    if (!kept.empty() || unseen.lines[kind].isKept)
        player.SaveBytes(KEEPSAKES[kind], std::as_bytes(std::span(kept)));
    unseen.lines[kind] = {!kept.empty(), isGoingOn ? UINT64_MAX : GetSeenMs(player)};
}

void UnseenTell(CWorld& world, const NetGuid& account, const CodedWords& line) {
    const Result<void> kept = world.server.GetAccounts().GetDatabase().Run(
        "INSERT INTO News VALUES (?, ?)", {account, std::as_bytes(std::span(line))});
    if (!kept) LogPrintf(LOG_ERROR, "Can't keep a player's news: %s", kept.Error());
    for (CGamePlayer* connection : world.server.GetPlayers())
        if (CPlayer* player = PlayerOfConnection(*connection);
            player && player->HasEntered() && connection->GetSeat().account == account)
            TellNews(*player);
}

void CUnseen::OnGameTick(CGame& game) {
    const uint64_t nowMs = m_world.server.GetLoop().GetMs();
    for (CPlayer* player : game.GetPlayers())
        for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind)
            if (const auto [isKept, seenMs] = player->GetState<Unseen>().lines[kind];
                isKept && nowMs >= seenMs)
                UnseenKeep(*player, EUnseen(kind), {});
    for (CPlayer* player : game.GetPlayers()) ForgetNews(*player, nowMs);
}

void CUnseen::OnPlayerEnter(CPlayer& player) {
    std::array<CodedWords, UNSEEN_KINDS> lines;
    for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind)
        lines[kind] = ToWords(player.LoadBytes(KEEPSAKES[kind]));
    if (!player.GetActor()) return;
    player.game.Later(ARRIVAL_MS, [this, character = player.character.info.id, lines] {
        CPlayer* arrived = m_world.FindPlayer(character);
        if (!arrived || !arrived->HasEntered()) return;
        for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind) {
            if (lines[kind].empty()) continue;
            for (const auto line : std::views::split(lines[kind], LINE_END))
                PlayerNotify(*arrived, CodedWords{std::u16string(line.begin(), line.end())});
            // It stays until he has evidently seen it.
            Unseen::Line& kept = arrived->GetState<Unseen>().lines[kind];
            if (!kept.isKept) kept = {true, GetSeenMs(*arrived)};
        }
        TellNews(*arrived);
    });
}

// Who goes of his own accord has seen enough.
void CUnseen::OnLeave(CGamePlayer& connection, bool) {
    CPlayer* player = PlayerOfConnection(connection);
    if (!player || !connection.HasTakenLeave()) return;
    for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind) UnseenKeep(*player, EUnseen(kind), {});
    ForgetNews(*player, UINT64_MAX);
}
