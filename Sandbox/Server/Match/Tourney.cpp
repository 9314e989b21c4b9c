#include "Sandbox/Server/Match/Tourney.h"

#include "Base/Rtl/Time.h"
#include "Sandbox/Server/Match/Assets.h"

namespace {

constexpr uint32_t ROUND_SECONDS = 15 * 60, ROUNDS = 3, CYCLE_SECONDS = (ROUNDS + 1) * ROUND_SECONDS;
constexpr uint16_t INSTANCE = 1, POINTS_PER_WIN = 3;
constexpr uint8_t STATUS_PLAYING = 4;

struct Entrant {
    const char16_t *name, *tag;
};
constexpr Entrant ENTRANTS[] = {{u"The Kiln Keepers", u"Kiln"},
                                {u"Millrace Runners", u"Mill"},
                                {u"Glaziers Of The Ford", u"Glas"},
                                {u"Downland Drovers", u"Down"}};
constexpr uint16_t PARTIES = std::size(ENTRANTS);

// 0 during the registration.
uint8_t GetRound(uint32_t seconds) { return static_cast<uint8_t>(seconds % CYCLE_SECONDS / ROUND_SECONDS); }

// Of four, each meets each other once.
uint16_t GetOpponent(uint16_t party, uint8_t round) { return party ^ round; }

// The favourite changes by the hour.
bool Wins(uint16_t party, uint8_t round, uint32_t seconds) {
    const uint32_t cycle = seconds / CYCLE_SECONDS;
    return (party + cycle) % PARTIES < (GetOpponent(party, round) + cycle) % PARTIES;
}

MissionMsgTournament Describe(uint32_t seconds) {
    const uint8_t round = GetRound(seconds);
    const uint32_t start = seconds - seconds % CYCLE_SECONDS + ROUND_SECONDS;
    return {.id = TOURNEY_ID,
            .type = TOURNAMENT_OF_GUILDS,
            .name = TEXT_TOURNEY_NAME,
            .description = TEXT_TOURNEY_DESCRIPTION,
            .times = {seconds % ROUND_SECONDS, start, start + ROUNDS * ROUND_SECONDS, ROUND_SECONDS},
            .rounds = {TOURNAMENT_MATCH_ROUND, round, round, ROUNDS, ROUNDS},
            .counts = {.instances = 1, .parties = PARTIES, .partiesMax = PARTIES},
            .registrationEnd = start,
            .period = round ? TOURNAMENT_IN_ROUND : TOURNAMENT_REGISTRATION};
}

MissionMsgTournParty DescribeParty(uint16_t party, uint32_t seconds) {
    const uint8_t round = GetRound(seconds);
    TournamentResults results;
    for (uint8_t played = 1; played < round; ++played)
        ++(Wins(party, played, seconds) ? results.wins : results.losses);
    results.points = results.wins * POINTS_PER_WIN;
    return {.id = party,
            .name = ENTRANTS[party].name,
            .tag = ENTRANTS[party].tag,
            .opponent = round ? GetOpponent(party, round) : TOURNAMENT_NO_OPPONENT,
            .results = results,
            .knockoutResults = {},
            .rank = party + 1u,
            .isActive = true,
            .place = 0,
            .status = STATUS_PLAYING};
}

}  // namespace

CTourney::CTourney(CGameServer& server)
    : CWorldRules(server),
      m_secondsAtLoopStart(TimeGetSeconds() - static_cast<uint32_t>(server.GetLoop().GetMs() / 1000)),
      m_timer(server.GetLoop()) {
    Listen(&CTourney::OnRequestParties);
    AwaitNextRound();
}

uint32_t CTourney::GetSeconds() const {
    return m_secondsAtLoopStart + static_cast<uint32_t>(m_world.server.GetLoop().GetMs() / 1000);
}

void CTourney::AwaitNextRound() {
    m_timer.Start((ROUND_SECONDS - GetSeconds() % ROUND_SECONDS) * 1000, [this] {
        for (CGame* game : m_world.GetGames())
            if (game->desc.isOutpost) MsgConnSend(*game, MissionMsgTournReplace{Describe(GetSeconds())});
        AwaitNextRound();
    });
}

void CTourney::OnPlayerEnter(CPlayer& player) {
    if (!player.game.desc.isOutpost) return;
    MsgConnSend(player, MissionMsgTournBatchBegin{});
    MsgConnSend(player, MissionMsgTournAdd{Describe(GetSeconds())});
    MsgConnSend(player, MissionMsgTournBatchEnd{});
}

void CTourney::OnRequestParties(CPlayer& player, const MissionMsgTournRequestParties& request) {
    const uint32_t seconds = GetSeconds();
    const auto version = static_cast<uint8_t>(GetRound(seconds) + 1);
    if (request.tournament != TOURNEY_ID || request.instance != INSTANCE || request.version == version)
        return;
    for (uint16_t party = 0; party < PARTIES; ++party) MsgConnSend(player, DescribeParty(party, seconds));
    MsgConnSend(player, MissionMsgTournInstance{TOURNEY_ID, INSTANCE, version});
}
