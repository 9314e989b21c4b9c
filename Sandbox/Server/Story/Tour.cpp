#include "Sandbox/Server/Story/Tour.h"

#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Sandbox/Server/World/Walking.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Cinematic/CiScript.h"
#include "Vq/Const/Books/Assets.h"

namespace {

enum EToken : uint32_t { GUIDE = 1, SQUARE, KILNS, BRIDGE };
constexpr uint32_t FADE_MS = 700;

struct Watching {
    std::optional<uint32_t> endMs;
};

struct Angle {
    uint32_t distance;
    int32_t yaw, pitch;
};

class CWriter {
public:
    void Add(ECineStatement kind, uint32_t timeMs, uint32_t a = 0, uint32_t b = 0, uint32_t c = 0,
             uint32_t d = 0) {
        m_script.statements.Add({kind, 0, timeMs, a, b, c, d});
    }
    uint32_t Text(TextId text) { return m_script.AddText(Words(text)); }

    // Over the water, as the town's ground is.
    void Point(EToken token, Coord2i at, int32_t height) {
        Add(CINE_POINT, 0, token, uint32_t(at.x), uint32_t(at.y), uint32_t(-height));
    }
    // The camera swings from one angle to the other, between two fades.
    void Shot(uint32_t startMs, uint32_t endMs, EToken subject, Angle from, Angle to, TextId line) {
        Add(subject == GUIDE ? CINE_LOOK_AT_CHARACTER : CINE_LOOK_AT_POINT, startMs, subject, CINE_CUT);
        Add(CINE_ANGLE, startMs, from.distance, uint32_t(from.yaw), uint32_t(from.pitch), CINE_CUT);
        Add(CINE_UNCOVER, startMs, FADE_MS);
        Add(CINE_SAY, startMs + FADE_MS, GUIDE, Text(line));
        Add(CINE_COVER, endMs - FADE_MS, FADE_MS);
        Add(CINE_ANGLE, endMs - 1, to.distance, uint32_t(to.yaw), uint32_t(to.pitch), CINE_GLIDE);
    }
    ByteArray Finish() const { return CiScriptWrite(m_script); }

private:
    CineScript m_script;
};

ByteArray WriteTour() {
    constexpr uint32_t TITLE_MS = 4000;
    CWriter tour;
    tour.Point(SQUARE, {700, 0}, 230);
    tour.Point(KILNS, {760, -1750}, 200);
    tour.Point(BRIDGE, {-2900, 0}, 260);
    tour.Add(CINE_LABEL, FADE_MS, tour.Text(TEXT_TOUR_TITLE), tour.Text(TEXT_TOUR_SUBTITLE), TITLE_MS);
    // Down the high street, down the lane to the kilns, and out before the gate.
    tour.Shot(0, 7000, SQUARE, {2100, 180, 25}, {900, 180, 18}, TEXT_TOUR_SQUARE);
    tour.Shot(7000, 13'000, KILNS, {1500, 92, 22}, {800, 88, 15}, TEXT_TOUR_KILNS);
    tour.Shot(13'000, 19'000, BRIDGE, {1100, -5, 25}, {850, -40, 18}, TEXT_TOUR_GATE);
    // Whoever asked him stands to the west of him.
    tour.Shot(19'000, TOUR_MS, GUIDE, {260, 215, 16}, {190, 222, 12}, TEXT_TOUR_END);
    tour.Add(CINE_ANIMATE, 20'000, GUIDE, GaitSequenceId("wave", GAIT_EMOTE));
    return tour.Finish();
}

void End(CPlayer& player) {
    if (!std::exchange(player.GetState<Watching>().endMs, std::nullopt)) return;
    MsgConnSend(player, CineMsgStop{});
    --player.GetActor()->GetState<WalkingHolds>().count;
    QuestAdvance(player, QUEST_TOUR);
}

}  // namespace

void TourBegin(CPlayer& player, const CActor& guide) {
    if (std::exchange(player.GetState<Watching>().endMs, player.game.GetTime() + TOUR_MS)) return;
    ++player.GetActor()->GetState<WalkingHolds>().count;
    const ByteArray script = WriteTour();
    for (size_t at = 0; at < script.Count(); at += CINE_CHUNK_BYTES)
        MsgConnSend(player, CineMsgData{std::span(script).subspan(
                                at, std::min(script.Count() - at, CINE_CHUNK_BYTES))});
    MsgConnSend(player, CineMsgData{});
    MsgConnSend(player, CineMsgBindCharacter{GUIDE, uint16_t(guide.agent),
                                             Words(FolkGetData(FolkGetKind(guide)).name)});
    MsgConnSend(player, CineMsgStart{});
    MsgConnSend(player, CineMsgPlaySequence{0});
}

CTours::CTours(CGameServer& server) : CWorldRules(server) { Listen(&CTours::OnSkip, &CTours::OnBookAction); }

void CTours::OnGameTick(CGame& game) {
    for (CPlayer* player : game.GetPlayers())
        if (const auto endMs = player->GetState<Watching>().endMs;
            endMs && AgentTimeDiff(game.GetTime(), *endMs) >= 0)
            End(*player);
}

// A player watches alone, so his vote is all of them.
void CTours::OnSkip(CPlayer& player, const CineMsgSkip&) {
    if (player.GetState<Watching>().endMs) MsgConnSend(player, CineMsgSkipCount{1, 1});
    End(player);
}

// The almanac begins with the town, wherever in it he reads.
void CTours::OnBookAction(CPlayer& player, const ItemMsgBookAction&) {
    const auto isGuide = [](const CActor* actor) { return FolkGetKind(*actor) == FOLK_ELDER; };
    const TArray<CActor*> actors = player.game.GetActors();
    const auto guide = std::ranges::find_if(actors, isGuide);
    if (guide == actors.end()) return PlayerNotify(player, Words(TEXT_TOUR_ELSEWHERE), COMM_TYPE_ERROR);
    MsgConnSend(player, ItemMsgBookClose{SOUND_BOOK_CLOSE});
    TourBegin(player, **guide);
}
