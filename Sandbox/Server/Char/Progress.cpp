#include "Sandbox/Server/Char/Progress.h"

#include "Sandbox/Server/Char/Assets.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/CharStatMsg.h"

namespace {

constexpr float SHARING_DISTANCE = 3000;

// Tier 0 is none.
constexpr struct {
    uint32_t threshold;
    TextId name;
} TIERS[] = {{0, TEXT_ID_EMPTY}, {3, TEXT_TITLE_TIER_1}, {25, TEXT_TITLE_TIER_2}, {100, TEXT_TITLE_TIER_3}};

struct Deeds {
    static constexpr char KEEPSAKE[] = "Deeds";

    uint32_t kills = 0;
    bool showsTitle = false;
    uint32_t visibility = 0xFF;
    TMsgList<std::byte, CHAR_PREF_DATA_BYTES> prefs = {};

    uint32_t GetTier() const {
        return uint32_t(
                   std::ranges::count_if(TIERS, [&](const auto& tier) { return kills >= tier.threshold; })) -
               1;
    }
};

// All the sandbox's places lie in the first world.
struct Explored {
    static constexpr char KEEPSAKE[] = "Explored";
    static constexpr uint32_t CELL_TILES = 32, WIDTH = 256, HEIGHT = 512;

    std::array<uint32_t, WIDTH* HEIGHT / 32> words = {};

    // The cell and those around it. Returns whether any was new.
    bool Mark(Coord2u cell) {
        bool isNew = false;
        for (uint32_t y = cell.y - 1; y <= cell.y + 1; ++y)
            for (uint32_t bit = y * WIDTH + cell.x - 1; bit <= y * WIDTH + cell.x + 1; ++bit)
                isNew |= !(std::exchange(words[bit / 32], words[bit / 32] | 1u << bit % 32) >> bit % 32 & 1);
        return isNew;
    }
};

void TellTitle(CPlayer& player) {
    const Deeds& deeds = player.GetState<Deeds>();
    const uint32_t tier = deeds.GetTier(), last = std::size(TIERS) - 1, next = std::min(tier + 1, last);
    const CharTitleProgress progress = {0,
                                        deeds.kills,
                                        tier,
                                        TIERS[tier].threshold,
                                        0,
                                        next,
                                        tier == last ? UINT32_MAX : TIERS[next].threshold,
                                        last,
                                        tier};
    MsgConnSend(player, CharMsgTitleSet{PROGRESS_TITLE_HUNTER, progress, Words(TEXT_TITLE_PROGRESS.id),
                                        Words(TEXT_TITLE_TIP.id)});
}

void TellShownTitle(CPlayer& player, IMsgConn& to) {
    const Deeds& deeds = player.GetState<Deeds>();
    MsgConnSend(to, CharMsgPlayerTitle{uint16_t(player.id), deeds.showsTitle ? deeds.GetTier() : 0});
}

void ShowTitle(CPlayer& player, bool isShown) {
    player.GetState<Deeds>().showsTitle = isShown;
    player.Save(player.GetState<Deeds>());
    TellShownTitle(player, player.game);
}

void TellStats(CPlayer& player) {
    CharMsgStats stats = {};
    stats.values[CHAR_STAT_EXPERIENCE] = player.profile.experience;
    stats.values[CHAR_STAT_LEVEL] = player.profile.GetLevel();
    stats.values[CHAR_STAT_SKILL_POINTS] = stats.values[CHAR_STAT_SKILL_POINTS_EARNED] =
        CharDataExperienceGetLevel(player.profile.experience).step;
    MsgConnSend(player, stats);
}

void TellExplored(CPlayer& player) {
    ByteArray bytes = ProgressEncodeExplored(player.GetState<Explored>().words, Explored::WIDTH);
    MsgConnSend(player, CharMsgExploredBegin{Explored::WIDTH, Explored::HEIGHT, uint32_t(bytes.Count())});
    bytes.SetCount(MathNextMultiplePow2(bytes.Count(), sizeof(uint32_t)));
    CharMsgExploredPiece piece;
    for (ByteCursor cursor(bytes); const auto word = cursor.Read<uint32_t>();) {
        if (piece.words.IsFull()) MsgConnSend(player, std::exchange(piece, {}));
        piece.words.Add(*word);
    }
    MsgConnSend(player, piece);
}

void TellMissions(CPlayer& player) {
    CharMsgMissionSets missions;
    missions.sets[CHAR_MISSIONS_UNLOCKED].Add(1 << MISSION_TOWN | 1 << MISSION_COUNTRY | 1 << MISSION_ARENA |
                                              1 << MISSION_RUIN);
    MsgConnSend(player, missions);
}

void Explore(CPlayer& player) {
    const MissionClientData& mission = ConstMissionGetClientData(player.game.desc.mission);
    const WorldMapRect& chart = player.game.desc.isOutpost ? mission.outpostRect : mission.gameRect;
    if (MathRectIsEmpty(chart)) return;
    const RectF& map = player.game.GetMoves().GetPaths().data->params.rect;
    const AgentPoint at = player.GetActor()->GetPoint();
    const Coord2u cell = {(chart.x0 + uint32_t((at.x - map.x0) / XY_DIST)) / Explored::CELL_TILES,
                          (chart.y0 + uint32_t((map.y1 - at.y) / XY_DIST)) / Explored::CELL_TILES};
    if (!player.GetState<Explored>().Mark(cell)) return;
    MsgConnSend(player, CharMsgExplore{cell});
    player.Save(player.GetState<Explored>());
}

uint32_t GetExperienceFor(uint32_t victimLevel, uint32_t level) {
    return uint32_t(std::clamp(100 + 20 * (int32_t(victimLevel) - int32_t(level)), 0, 280));
}

}  // namespace

uint32_t ProgressGetTitleRank(CPlayer& player) {
    return ConstSkillGetTitleRank(TIERS[player.GetState<Deeds>().GetTier()].threshold, std::size(TIERS) - 1);
}

void ProgressGainExperience(CPlayer& player, uint32_t experience) {
    PlayerProfile& profile = player.profile;
    const uint32_t level = profile.GetLevel(), step = CharDataExperienceGetLevel(profile.experience).step;
    profile.experience += experience;
    player.Save(profile);
    MsgConnSend(player, CharMsgStatChange{CHAR_STAT_EXPERIENCE, int32_t(experience)});
    if (const auto steps = int32_t(CharDataExperienceGetLevel(profile.experience).step - step))
        for (const ECharStat stat : {CHAR_STAT_SKILL_POINTS, CHAR_STAT_SKILL_POINTS_EARNED})
            MsgConnSend(player, CharMsgStatChange{stat, steps});
    if (profile.GetLevel() == level) return;
    MsgConnSend(player, CharMsgStatChange{CHAR_STAT_LEVEL, int32_t(profile.GetLevel() - level)});
    player.game.world.Tell(&CWorldRules::OnProfileChange, player);
}

ByteArray ProgressEncodeExplored(std::span<const uint32_t> words, uint32_t width) {
    const auto test = [&](size_t bit) { return bool(words[bit / 32] >> bit % 32 & 1); };
    const size_t bandCells = size_t(width) * CHAR_EXPLORED_BAND_ROWS;
    ByteWriter out;
    for (size_t first = 0; first < words.size() * 32; first += bandCells) {
        ByteArray runs;
        bool isExplored = false;
        for (size_t cell = first; cell < first + bandCells; isExplored = !isExplored) {
            const size_t start = cell;
            while (cell < first + bandCells && test(cell) == isExplored) ++cell;
            size_t length = cell - start - !runs.IsEmpty();
            for (; length >= UINT8_MAX; length -= UINT8_MAX) runs.Add(std::byte{UINT8_MAX});
            runs.Add(std::byte(length));
        }
        out.Write(uint16_t(runs.Count()));
        out.WriteBytes(runs);
    }
    return out.Take();
}

CProgress::CProgress(CGameServer& server) : CWorldRules(server) {
    Listen(&CProgress::OnShowTitle, &CProgress::OnHideTitle, &CProgress::OnChooseVisibility,
           &CProgress::OnStorePrefs);
}

void CProgress::OnPlayerLoad(CPlayer& player) {
    const Deeds& deeds = player.GetState<Deeds>() = player.Load<Deeds>();
    player.GetState<Explored>() = player.Load<Explored>();
    if (!deeds.prefs.IsEmpty()) MsgConnSend(player, CharMsgPrefData{deeds.prefs});
    MsgConnSend(player, CharMsgVisibility{deeds.visibility, ~deeds.visibility});
    TellStats(player);
    for (uint32_t tier = 1; tier < std::size(TIERS); ++tier)
        MsgConnSend(player, CharMsgTitleTier{tier, 0, TIERS[tier].threshold, Words(TIERS[tier].name)});
    TellTitle(player);
    TellExplored(player);
    TellMissions(player);
}

void CProgress::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (actor.player) TellShownTitle(*actor.player, viewer);
}

void CProgress::OnActorDeath(CActor& victim, CActor*) {
    if (victim.teamToken != TEAM_MONSTERS) return;
    for (CPlayer* player : victim.game.GetPlayers()) {
        CActor* actor = player->GetActor();
        if (!actor || actor->GetDistance(victim) > SHARING_DISTANCE) continue;
        const uint32_t experience = GetExperienceFor(BodyOf(victim).level, BodyOf(*actor).level);
        if (experience) ProgressGainExperience(*player, experience);
        ++player->GetState<Deeds>().kills;
        player->Save(player->GetState<Deeds>());
        TellTitle(*player);
        if (player->GetState<Deeds>().showsTitle) TellShownTitle(*player, victim.game);
    }
}

void CProgress::OnGameTick(CGame& game) {
    for (CPlayer* player : game.GetPlayers())
        if (player->GetActor()) Explore(*player);
}

void CProgress::OnShowTitle(CPlayer& player, const CharMsgTitleShow& msg) {
    if (msg.title == PROGRESS_TITLE_HUNTER) ShowTitle(player, true);
}

void CProgress::OnHideTitle(CPlayer& player, const CharMsgTitleHide&) { ShowTitle(player, false); }

void CProgress::OnChooseVisibility(CPlayer& player, const CharMsgVisibilityChoose& msg) {
    Deeds& deeds = player.GetState<Deeds>();
    deeds.visibility = (deeds.visibility & ~msg.mask) | (msg.bits & msg.mask);
    player.Save(deeds);
    MsgConnSend(player, CharMsgVisibility{msg.bits & msg.mask, msg.mask});
}

void CProgress::OnStorePrefs(CPlayer& player, const CharMsgPrefStore& msg) {
    player.GetState<Deeds>().prefs = msg.bytes;
    player.Save(player.GetState<Deeds>());
}
