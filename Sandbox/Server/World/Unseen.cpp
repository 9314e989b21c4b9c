#include "Sandbox/Server/World/Unseen.h"

namespace {

constexpr const char* KEEPSAKES[UNSEEN_KINDS] = {"UnseenTrade", "UnseenGuild", "UnseenBelongings"};
constexpr char16_t LINE_END = 0;  // between those of one kind
// A connection that still stands by then has heard from its client since.
constexpr uint32_t SEEN_MS = SERVER_LIMITS.silenceMs + 1000;
// By then the loading screen has gone, which would hide the lines until they fade.
constexpr uint32_t ARRIVAL_MS = 5000;

struct Unseen {
    struct Line {
        bool isKept = false;
        uint64_t seenMs = 0;
    };
    std::array<Line, UNSEEN_KINDS> lines;
    bool hasTakenLeave = false;
};

}  // namespace

void UnseenKeep(CPlayer& player, EUnseen kind, const CodedWords& line, bool isGoingOn) {
    Unseen& unseen = player.GetState<Unseen>();
    const std::u16string_view kept = unseen.hasTakenLeave ? u"" : std::u16string_view(line);
    if (!kept.empty() || unseen.lines[kind].isKept)
        player.SaveBytes(KEEPSAKES[kind], std::as_bytes(std::span(kept)));
    const uint64_t seenMs = player.game.world.server.GetLoop().GetMs() + SEEN_MS;
    unseen.lines[kind] = {!kept.empty(), isGoingOn ? UINT64_MAX : seenMs};
}

void UnseenTell(CWorld& world, const Character& character, EUnseen kind, const CodedWords& line) {
    for (CGamePlayer* connection : world.server.GetPlayers())
        if (CPlayer* player = PlayerOfConnection(*connection);
            player && player->HasEntered() && connection->GetSeat().account == character.account)
            return PlayerNotify(*player, line);
    CDatabase& database = world.server.GetAccounts().GetDatabase();
    ByteArray lines = KeepsakeLoadBytes(database, character.info.id, KEEPSAKES[kind]);
    if (!lines.IsEmpty()) lines.Append(std::as_bytes(std::span(&LINE_END, 1)));
    lines.Append(std::as_bytes(std::span(line)));
    const Result<void> kept = KeepsakeSaveBytes(database, character.info.id, KEEPSAKES[kind], lines);
    if (!kept) LogPrintf(LOG_ERROR, "%s isn't told the news: %s", character.info.name, kept.Error());
}

void CUnseen::OnGameTick(CGame& game) {
    const uint64_t nowMs = m_world.server.GetLoop().GetMs();
    for (CPlayer* player : game.GetPlayers())
        for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind)
            if (const auto [isKept, seenMs] = player->GetState<Unseen>().lines[kind];
                isKept && nowMs >= seenMs)
                UnseenKeep(*player, EUnseen(kind), {});
}

void CUnseen::OnPlayerEnter(CPlayer& player) {
    std::array<CodedWords, UNSEEN_KINDS> lines;
    for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind) {
        const ByteArray bytes = player.LoadBytes(KEEPSAKES[kind]);
        lines[kind].resize(bytes.Count() / sizeof(char16_t));
        std::ranges::copy(bytes, std::as_writable_bytes(std::span(lines[kind])).begin());
    }
    if (!player.GetActor() || lines == decltype(lines)()) return;
    player.game.Later(ARRIVAL_MS, [this, character = player.character.info.id, lines] {
        CPlayer* arrived = m_world.FindPlayer(character);
        if (!arrived || !arrived->HasEntered()) return;
        for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind) {
            if (lines[kind].empty()) continue;
            for (const auto line : std::views::split(lines[kind], LINE_END))
                PlayerNotify(*arrived, CodedWords{std::u16string(line.begin(), line.end())});
            if (!arrived->GetState<Unseen>().lines[kind].isKept) arrived->SaveBytes(KEEPSAKES[kind], {});
        }
    });
}

// Who goes of his own accord has seen enough.
void CUnseen::OnLeave(CGamePlayer& connection, bool mayReturn) {
    CPlayer* player = PlayerOfConnection(connection);
    if (!player || mayReturn) return;
    for (uint32_t kind = 0; kind < UNSEEN_KINDS; ++kind) UnseenKeep(*player, EUnseen(kind), {});
    player->GetState<Unseen>().hasTakenLeave = true;
}
