// A character's creation and destruction, and its steps in each frame.
#include "Vq/AgentView/Char/AvChar.h"

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvFootprint.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvModelUtil.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

constexpr uint32_t OWN_PARTY = 0;
constexpr float DEEP_WATER = 24;
// The surface sounds of steps where the map doesn't name any. Each type of tile has four such numbers.
constexpr uint32_t SURFACE_GROUND = 4, SURFACE_FLOOR = 12, SURFACE_SHALLOWS = 32, SURFACE_DEEP_WATER = 36;
constexpr uint32_t SURFACES_PER_TILE = 4;
constexpr float DUST_AHEAD_SECONDS = 0.06f;

}  // namespace

CAvChar::CAvChar(AvScene& scene, AgentId agent, uint32_t classId, uint32_t player)
    : CAvAgent(scene, agent, AV_TYPE_CHAR),
      m_classId(classId),
      m_player(player),
      m_isOwn(player && player == MissionCliGetPlayerId()),
      m_class(CharCliClassGetData(classId)),
      m_allegiance(CharCliAgentGetDisplayKind(agent)),
      m_data(scene.charData.Get(agent)),
      m_resolution(ChooseResolution()) {
    if (m_data.level == AV_LEVEL_UNKNOWN) m_data.level = static_cast<uint8_t>(m_class.level);
    m_shown = m_data;
    m_isPartyMember = FindInParty();
    SetDead(m_shown.IsDead());
    m_hasFallen = m_isDead;
    BuildComposite();
    ShowBody();
    ScheduleFidget();

    m_arrivedPosed = m_shown.status & CHAR_STATUS_POSED && !m_isDead;
    if (!m_arrivedPosed) {
        Play(ChooseRest());
        return;
    }
    const bool hasPose = m_shown.pose && m_shown.pose <= std::size(AV_POSE_SEQUENCES);
    const AvSequence own = hasPose ? AvSeqPick(m_model, AV_POSE_SEQUENCES[m_shown.pose - 1]) : AvSequence{};
    Play(ANIM_UNLURK, own ? own : Lookup(ANIM_UNLURK));
}

CAvChar::~CAvChar() {
    // A party's panel goes on showing members who are out of sight.
    if (!m_isPartyMember) m_data.Reset();
    m_scene.sequencer.FreeAll(m_effects);
    m_scene.sequencer.CompleteAll(m_actions);
    m_scene.sequencer.CompleteAll(m_parked);
    m_scene.ghosts.Forget(m_agent);
    DismissDancer();
}

bool CAvChar::IsControlled() const { return m_scene.manager.IsControlled(m_agent); }

ECharProfession CAvChar::GetProfession() const {
    constexpr uint32_t learned =
        CHAR_CLASS_FLAG_HENCHMAN | CHAR_CLASS_FLAG_HERO | CHAR_CLASS_FLAG_HAS_PROFESSION;
    return !m_shown.primary && HasClassFlag(learned) ? m_class.primary : m_shown.primary;
}

bool CAvChar::FindInParty() const {
    if (AvMapGetKind() != MISSION_MAP_GAME) return m_player || HasClassFlag(CHAR_CLASS_FLAG_HENCHMAN);
    if (m_player) return PartyCliFindPlayer(OWN_PARTY, m_player);
    if (HasClassFlag(CHAR_CLASS_FLAG_HENCHMAN)) return PartyCliFindHenchman(OWN_PARTY, m_agent);
    if (HasClassFlag(CHAR_CLASS_FLAG_HERO)) return PartyCliFindHero(OWN_PARTY, m_agent);
    return CharCliAgentHasDisplay(m_agent);
}

void CAvChar::On(const Av::RefreshParty&) { m_isPartyMember = FindInParty(); }

void CAvChar::On(const Av::SetProfessions&) {
    m_shown.primary = m_data.primary;
    m_shown.secondary = m_data.secondary;
}

void CAvChar::On(const Av::PlayVoice& voice) {
    m_voice.Play(m_model, voice.sound, voice.flags | (m_player ? SND_FLAG_PRIORITY : 0u), m_position);
}

void CAvChar::On(const Av::Fade& fade) {
    m_fadeTarget = std::clamp(fade.opacity, 0.0f, 1.0f);
    m_fadeRate = fade.ms ? std::abs(m_fadeTarget - m_fade) * 1000 / static_cast<float>(fade.ms) : INFINITY;
    if (!fade.ms) AdvanceFade(1);
}

void CAvChar::Update(float seconds) {
    UpdateResolution();
    CAvAgent::Update(seconds);
    if (IsControlled()) m_scene.manager.SetReferencePoint(m_position);
    UpdateWater();
    // The reported data has already been advanced in this frame. While no effect is waiting, the shown data
    // takes over its values.
    if (!m_isDead) m_shown.Advance(seconds);
    ApplyDueEffects();
    ServeActions();
    UpdateLocomotion();
    m_links.AttachArrived();
    m_voice.Update(m_model, m_position);
    AdvanceFade(seconds);
    if (!(AvAnimGet(m_animation).flags & ANIM_FLAG_EMOTE)) PutAwayProps();
}

void CAvChar::UpdateWater() {
    const float depth = m_position.z - MapGetWaterLevel();
    const auto now = depth > DEEP_WATER ? WATER_DEEP : depth > 0 ? WATER_SHALLOW : WATER_NONE;
    const auto before = std::exchange(m_water, now);
    if (before && !now) m_scene.ghosts.LeaveWater(m_agent);
    if (before || !now || !IsControlled() || MapGetWaterType() >= std::size(AV_FILES_WATER)) return;

    const AvWaterFiles& files = AV_FILES_WATER[MapGetWaterType()];
    LaunchEffect(files.splash, m_agent);
    m_scene.ghosts.Launch({.file = files.ripples,
                           .owner = m_agent,
                           .target = m_agent,
                           .isLocal = true,
                           .isOnWater = true,
                           .sequence = IsMoving() ? AV_SEQUENCE_RIPPLES_MOVING : AV_SEQUENCE_RIPPLES_STILL,
                           .seconds = INFINITY});
}

void CAvChar::UpdateLocomotion() {
    const ECharAnim movement = ChooseMovement();
    // In every frame, since the ripples may be created late, and a character who stops in the middle of a
    // blow doesn't change his gait.
    if (m_water && IsControlled())
        AvGhostPlaySequence(AvGhostFindWaterEffect(m_agent),
                            movement == ANIM_NONE ? AV_SEQUENCE_RIPPLES_STILL : AV_SEQUENCE_RIPPLES_MOVING);
    if (movement == ANIM_NONE) {
        if (!IsMoving()) return;
        if (m_player) ScheduleFidget();
        return Play(ChooseRest());
    }
    if (movement != m_animation && MayPlay(movement)) Play(movement);
    if (m_isOwn && !m_scene.manager.IsSpectating()) AvFootprintRecordTrail(AvFlat(m_position));
}

void CAvChar::AdvanceFade(float seconds) {
    if (m_fade == m_fadeTarget) return;
    const float step = m_fadeRate * seconds;
    m_fade = std::clamp(m_fadeTarget, m_fade - step, m_fade + step);
    SetOpacity(static_cast<uint8_t>(m_fade * 255));
    m_keepsOpacity = m_fade < 1;
}

void CAvChar::OnTrigger(AvTrigger& trigger) {
    switch (trigger.type) {
        case TRIGGER_TYPE_ALERT_END: return LeaveAlert();
        case TRIGGER_TYPE_ANIM_END: return OnAnimationEnd(-trigger.GetSecondsLeft());
        case TRIGGER_TYPE_FIDGET: return Fidget();
        case TRIGGER_TYPE_FOOTSTEP: return StepOnGround(trigger.key);
        case TRIGGER_TYPE_ATTACK_START:
        case TRIGGER_TYPE_RELEASE_START: return OnCue(trigger.cue);
        case TRIGGER_TYPE_STRIKE_WARNING: return OnStrikeWarning(trigger);
        case TRIGGER_TYPE_STRIKE: return OnStrike(trigger);
        case TRIGGER_TYPE_FOLLOW_THROUGH: return OnFollowThrough(trigger);
        case TRIGGER_TYPE_IMPACT: return ReleaseActions(trigger);
        case TRIGGER_TYPE_KNOCKDOWN_END: return GetUp(trigger.seconds);
        case TRIGGER_TYPE_PICKUP: return m_scene.drops.FinishPickUps(m_agent);
        case TRIGGER_TYPE_LINK_REMOVE: return m_links.RemoveRetired(trigger.key);
        case TRIGGER_TYPE_NOCK:
            if (!m_isDead && ModelPreload(AV_FILE_NOCKED_ARROW))
                m_links.Attach(AV_LINK_ARROW, AV_FILE_NOCKED_ARROW);
            return;
        case TRIGGER_TYPE_SWING:
            if (m_isAnimated)
                AvSoundPlayModelEffect(GetWeaponModel(), AV_MODEL_SOUND_SWING, m_position, IsControlled());
            return;
        case TRIGGER_TYPE_HIT_FLASH_END:
            m_isFlashing = false;
            return ModelRemoveEffect(m_model, AV_MODEL_EFFECT_HIT);
        default: return;
    }
}

void CAvChar::StepOnGround(uint32_t foot) {
    uint32_t surface = m_water == WATER_DEEP ? SURFACE_DEEP_WATER : SURFACE_SHALLOWS;
    if (!m_water || MissionCliGetMissionId() == MISSION_WITH_FALSE_WATER)
        surface = MapGetSurfaceType(GetPoint());
    if (surface < SURFACES_PER_TILE)
        surface = GetPoint().plane == AGENT_PLANE_GROUND ? SURFACE_GROUND : SURFACE_FLOOR;

    const auto* dust = std::ranges::find(AV_FILES_DUST, surface, &AvDustFile::surface);
    if (IsControlled() && dust != std::end(AV_FILES_DUST))
        m_scene.ghosts.Launch({.file = dust->model,
                               .owner = m_agent,
                               .point = m_position + GetVelocity() * DUST_AHEAD_SECONDS});

    AvSoundPlayFootstep(m_model, foot, GetProfession(), surface / SURFACES_PER_TILE, m_position,
                        IsControlled());
    AvSoundPlayArmorStep(0, GetSlotMaterial(ITEM_EQUIP_LEGS) | GetSlotMaterial(ITEM_EQUIP_CHEST), m_position,
                         IsControlled());

    const std::optional<Coord3f> sole =
        modelCount ? AvUtilGetActionPoint(m_model, foot ? AV_POINT_RIGHT_FOOT : AV_POINT_LEFT_FOOT)
                   : std::nullopt;
    const bool isWoman = CharDataAppearanceGet(CHAR_APPEARANCE_SEX, m_class.appearance) == CHAR_SEX_FEMALE;
    AvFootprintAdd(
        {GetPoint(), sole.value_or(m_position), GetDirection(), ModelGetScale(m_model), foot != 0, isWoman});
}

void CAvChar::LaunchEffect(FileId file, AgentId target) {
    m_scene.ghosts.Launch(
        {.file = file, .owner = m_agent, .target = target, .isLocal = IsControlled(), .mayLink = true});
}
