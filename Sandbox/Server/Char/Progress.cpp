#include "Sandbox/Server/Char/Progress.h"

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Map/Path/PathData.h"
#include "Sandbox/Server/Char/Assets.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharAccountMsg.h"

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

struct SkillPoints {
    static constexpr char KEEPSAKE[] = "SkillPoints";

    uint32_t spent = 0;
};
uint32_t GetSkillPointsEarned(const CPlayer& player) {
    return CharDataExperienceGetLevel(player.profile.experience).step;
}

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
    stats.values[CHAR_STAT_SKILL_POINTS] = ProgressGetSkillPoints(player);
    stats.values[CHAR_STAT_SKILL_POINTS_EARNED] = GetSkillPointsEarned(player);
    FactionsTell(player, stats);
    MsgConnSend(player, stats);
}

// Only those who can learn no more may make it harder for themselves.
void TellModeChoice(CPlayer& player) {
    MsgConnSend(player, CharMsgPartyModeChoice{player.profile.GetLevel() == PLAYER_LEVEL_MAX});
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
    TellModeChoice(player);
    player.game.world.Tell(&CWorldRules::OnProfileChange, player);
}

uint32_t ProgressGetSkillPointsSpent(CPlayer& player) { return player.Load<SkillPoints>().spent; }
uint32_t ProgressGetSkillPoints(CPlayer& player) {
    const uint32_t earned = GetSkillPointsEarned(player);
    return earned - std::min(earned, ProgressGetSkillPointsSpent(player));
}
void ProgressSpendSkillPoints(CPlayer& player, uint32_t count) {
    if (!count) return;
    ASSERT(count <= ProgressGetSkillPoints(player));
    player.Save(SkillPoints{ProgressGetSkillPointsSpent(player) + count});
    MsgConnSend(player, CharMsgStatChange{CHAR_STAT_SKILL_POINTS, -int32_t(count)});
}

bool ProgressShows(CPlayer& player, uint32_t piece) {
    return player.GetState<Deeds>().visibility >> (2 * piece + player.game.desc.isOutpost) & 1;
}

CProgress::CProgress(CGameServer& server) : CWorldRules(server) {
    Listen(&CProgress::OnShowTitle, &CProgress::OnHideTitle, &CProgress::OnChooseVisibility,
           &CProgress::OnStorePrefs);
}

void CProgress::OnPlayerLoad(CPlayer& player) {
    TellModeChoice(player);
    const Deeds& deeds = player.GetState<Deeds>() = player.Load<Deeds>();
    if (!deeds.prefs.IsEmpty()) MsgConnSend(player, CharMsgPrefData{deeds.prefs});
    MsgConnSend(player, CharMsgVisibility{deeds.visibility, ~deeds.visibility});
    TellStats(player);
    for (uint32_t tier = 1; tier < std::size(TIERS); ++tier)
        MsgConnSend(player, CharMsgTitleTier{tier, 0, TIERS[tier].threshold, Words(TIERS[tier].name)});
    TellTitle(player);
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
        FactionsPayFor(victim, *player);
        ++player->GetState<Deeds>().kills;
        player->Save(player->GetState<Deeds>());
        TellTitle(*player);
        if (player->GetState<Deeds>().showsTitle) TellShownTitle(*player, victim.game);
    }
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
    m_world.Tell(&CWorldRules::OnProfileChange, player);
}

void CProgress::OnStorePrefs(CPlayer& player, const CharMsgPrefStore& msg) {
    player.GetState<Deeds>().prefs = msg.bytes;
    player.Save(player.GetState<Deeds>());
}
