// A character's name tag, colours and filters, and what is drawn for it.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/MsnTeam.h"

namespace {

constexpr uint32_t COLOR_GREY = 0xFFA0A0A0, COLOR_FOE = 0xFFFF0000, COLOR_TOWNSFOLK = 0xFFA0FF00,
                   COLOR_FRIEND = 0xFF00FF00;
// Colours of players in an outpost.
constexpr uint32_t COLOR_OWN = 0xFF40FF40, COLOR_ALONE = 0xFF9BBEFF, COLOR_IN_PARTY = 0xFF6060FF;
constexpr uint8_t ALPHA_STRONG = 192, ALPHA_FAINT = 96;

constexpr float BAR_DISTANCE_MIN = 100, BAR_DISTANCE_MAX = 3000;
constexpr float STEP_SECONDS_MAX = 10'000;

// Indexed by allegiance.
constexpr uint32_t FILTER_BITS[] = {AV_FILTER_FRIEND,    AV_FILTER_ANIMAL, AV_FILTER_FOE,
                                    AV_FILTER_COMPANION, AV_FILTER_MINION, AV_FILTER_NPC};

uint32_t Darken(uint32_t color) {
    const auto channel = [&](uint32_t shift) { return (color >> shift & 0xFF) * 3 / 4 << shift; };
    return (color & 0xFF000000) | channel(16) | channel(8) | channel(0);
}

TTextId<0, 2> ChooseTagText(uint32_t guild) {
    if (AvMapGetKind() != MISSION_MAP_OUTPOST) return TEXT_AV_WITH_TAG;
    if (guild == GuildCliGetPlayerGuildId()) return TEXT_AV_WITH_OWN_TAG;
    const GuildAllianceEntry* entry = GuildCliAllianceFind(guild);
    const bool isAlly = GuildCliIsAllied(guild) && entry && entry->rank >= GUILD_ALLIANCE_MEMBER;
    return isAlly ? TEXT_AV_WITH_ALLY_TAG : TEXT_AV_WITH_TAG;
}

}  // namespace

uint32_t CAvChar::GetColor(EAvColorVariant variant) const {
    if (m_player && AvMapGetKind() == MISSION_MAP_OUTPOST) {
        if (m_isOwn) return COLOR_OWN;
        return CharCliPlayerGetPartySize(m_player) < 2 ? COLOR_ALONE : COLOR_IN_PARTY;
    }
    const bool isFoe = m_allegiance == CHAR_ALLEGIANCE_FOE;
    if (AvMapGetKind() == MISSION_MAP_GAME && AvMapGetMissionFlags() & MISSION_FLAG_MATCH) {
        if (const uint32_t team = m_data.teamColor) {
            const uint32_t color =
                variant == AV_COLOR_TEXT ? ConstColorGetAgentColorC(team) : ConstColorGetAgentColorA(team);
            return m_isDead ? Darken(color) : color;
        }
        if (isFoe && MissionCliGetTeamTable().GetAll().size() >= 2) return COLOR_GREY;
    }
    if (m_isDead) return COLOR_GREY;
    return isFoe ? COLOR_FOE : m_allegiance == CHAR_ALLEGIANCE_TOWNSFOLK ? COLOR_TOWNSFOLK : COLOR_FRIEND;
}

CodedView CAvChar::GetDisplayName() const {
    const CodedView name = CharCliAgentGetName(m_agent);
    if (!m_player) return m_isDead ? TextEncodeId(TEXT_AV_DEAD, name) : name;
    if (!m_data.guild || (m_isOwn && !CharCliGetOwnNameOverride().IsEmpty())) return name;
    const std::u16string_view tag = GuildCliGetTag(m_data.guild);
    return tag.empty() ? name : TextEncodeId(ChooseTagText(m_data.guild), name, tag);
}

AvNameTag CAvChar::GetNameTag(bool withDetail) {
    const uint32_t color = GetColor(AV_COLOR_TEXT);
    AvNameTag tag = {.text = GetDisplayName(), .color = color, .nearColor = AvWithAlpha(color, ALPHA_STRONG)};
    const uint32_t title = withDetail && m_player ? CharCliPlayerGetTitle(m_player) : 0;
    if (title && AvMapGetKind() == MISSION_MAP_OUTPOST) {
        const auto sex =
            static_cast<ECharSex>(CharDataAppearanceGet(CHAR_APPEARANCE_SEX, m_class.appearance));
        tag.detail = CharCliTitleGetText(title, sex, true);
        tag.detailColor = Darken(color);
    }
    return tag;
}

AvMarkerStyle CAvChar::GetMarkerStyle(bool isTargeted) const {
    // In a match the colour shows the team, so foes get another kind of marker.
    const bool isRival = m_allegiance == CHAR_ALLEGIANCE_FOE && AvMapGetMissionFlags() & MISSION_FLAG_MATCH;
    return {AvWithAlpha(GetColor(AV_COLOR_MARKER), isTargeted ? ALPHA_STRONG : ALPHA_FAINT),
            isRival ? SELECT_ART_DASHED : SELECT_ART_PULSING};
}

AvCylinder CAvChar::GetPickCylinder() const {
    const float knees = m_position.z - 0.2f * GetHeight(), shoulders = m_position.z - 0.8f * GetHeight();
    return {AvFlat(m_position), GetRadius(), m_isDead ? knees : shoulders, m_isDead ? m_position.z : knees};
}

std::optional<float> CAvChar::FilterTest(uint32_t filter) const {
    const uint32_t side = m_allegiance - CHAR_ALLEGIANCE_PARTY;
    if (HasClassFlag(CHAR_CLASS_FLAG_UNTARGETABLE) || side >= std::size(FILTER_BITS)) return {};

    uint32_t takenBy = FILTER_BITS[side];
    if (m_player) takenBy |= AV_FILTER_PLAYER;
    if (HasClassFlag(CHAR_CLASS_FLAG_HENCHMAN)) takenBy |= AV_FILTER_HENCHMAN;
    if (m_npcMarker) takenBy |= AV_FILTER_MARKED_NPC;
    uint32_t refusedBy = (m_isDead ? AV_FILTER_NO_DEAD_FRIEND : AV_FILTER_NO_LIVING_FRIEND) << side;
    if (m_isDead && m_shown.status & CHAR_STATUS_SPENT) refusedBy |= AV_FILTER_NO_SPENT_CORPSE;
    if (IsControlled()) refusedBy |= AV_FILTER_NO_CONTROLLED;
    if (!(filter & takenBy) || filter & refusedBy || (m_isDead && !HasClassFlag(CHAR_CLASS_FLAG_CORPSE)))
        return {};

    const bool comesLast = (m_isDead && filter & AV_FILTER_DEAD_LAST) ||
                           (m_allegiance == CHAR_ALLEGIANCE_TOWNSFOLK && filter & AV_FILTER_NPC_LAST);
    return comesLast ? 1.0f : 0.0f;
}

void CAvChar::CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) {
    UpdateFade();
    if (m_mustArm) BeginSequence();
    float step = m_speed * seconds;
    if (!(step >= 0 && step < STEP_SECONDS_MAX)) {
        Log("scale=%g elapsed=%g", m_speed, seconds);
        step = seconds = 0;
    }
    if (!isVisible) {
        m_shadow = {};
        // Posed all the same, so that the effects that hang on it go on, and arrows start where it stands.
        ModelAnimate(m_model, step, &models, MODEL_ANIMATE_NO_DRAW);
        return;
    }
    const bool hasMovedOn = UpdateShadow(seconds);
    ModelAnimate(m_model, hasMovedOn ? 0 : step, &models);
    CollectHealthBar(models);
    if (!std::exchange(m_isAnimated, true)) ApplyTint();
}

// Returns whether this has animated the model, as drawing the shadow's silhouette does.
bool CAvChar::UpdateShadow(float seconds) {
    const float distance = GetCameraDistance();
    if (!modelCount || distance >= AvShadowGetDistanceMax() || m_shown.status & CHAR_STATUS_POSED ||
        ModelGetClassFlags(m_model) & AV_MODEL_NO_SHADOW || (m_hasFallen && !m_shadow)) {
        m_shadow = {};
        return false;
    }
    if (!m_shadow) m_shadow = AvShadowCreate(m_model, m_position, IsControlled());
    return AvShadowUpdate(m_shadow, m_model, {m_position, GetPoint().plane, seconds, m_speed, distance});
}

void CAvChar::CollectHealthBar(TArray<HGrModel>& models) {
    const float health = m_shown.GetHealth().GetShown(), distance = GetCameraDistance();
    const bool isMarked = HasFlag(AV_VIEW_MARKED);
    if ((health >= 1 && !isMarked) || m_isOwn || m_isDead || AvMapGetKind() == MISSION_MAP_OUTPOST ||
        !m_scene.manager.IsShown() || distance < BAR_DISTANCE_MIN || distance > BAR_DISTANCE_MAX)
        return;
    m_healthBar.Collect(m_scene.barArt,
                        {.top = m_position + MODEL_UP * GetHeight(),
                         .cameraDirection = m_scene.settings.cameraDirection,
                         .fraction = std::clamp(health, 0.0f, 1.0f),
                         .color = GetColor(AV_COLOR_MARKER),
                         .isWide = isMarked,
                         .hasPointer = HasFlag(AV_VIEW_TARGETED) && !FrameIsGamepadActive()},
                        models);
}
