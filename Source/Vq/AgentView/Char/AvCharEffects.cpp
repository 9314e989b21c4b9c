// A character's queue of effects. An effect that is bound to an action delays all effects behind it.
#include "Base/Rtl/Random.h"
#include "Engine/Map/Map.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMusic.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

constexpr uint32_t COLOR_EXPERIENCE = 0xFF00FF00, COLOR_OUTCOME = 0xFFFFFF00, COLOR_HURT = 0xFFFF8080;
constexpr uint32_t COLORS_FACTION[] = {0xFF0000FF, 0xFFFF0000, 0xFFFADC46, 0xFF7D6E96, 0xFFFFFFFF};
constexpr TextId TEXTS_OUTCOME[] = {TEXT_AV_PARRIED,    TEXT_AV_MISSED,    TEXT_AV_SIDESTEPPED,
                                    TEXT_AV_FELL_SHORT, TEXT_AV_NO_EFFECT, TEXT_AV_WASTED};
constexpr float FLASH_SECONDS = 0.15f, SHAKE_AMPLITUDE = 16, SHAKE_SECONDS = 0.25f;
constexpr float GROUND_REACH = 5;

template <class T, size_t COUNT>
T GetOrLast(const T (&values)[COUNT], uint32_t index) {
    return values[std::min<size_t>(index, COUNT - 1)];
}

bool Fells(const AvEffect& what) {
    const auto* set = std::get_if<Av::SetStatus>(&what);
    return set ? set->keepBits && set->status & CHAR_STATUS_DEAD : AvIsAny<Av::KnockDown>(what);
}

void ApplyGroundEffect(AvScene& scene, EffectChar& effect) {
    const Av::GroundEffect ground = std::get<Av::GroundEffect>(effect.what);
    scene.sequencer.Free(effect);
    scene.ghosts.Launch(
        {.file = AvGetEffectFile(ground.effect),
         .point = Coord3f{ground.point.x, ground.point.y, MapGetAltitude(ground.point, GROUND_REACH)},
         .seconds = static_cast<float>(ground.seconds),
         .color = ground.color});
}

}  // namespace

void AvSpareFlinchesOfTheFalling(ActionChar& action) {
    for (const EffectChar& fall : action.effects) {
        if (!Fells(fall.what)) continue;
        for (EffectChar& other : action.effects) other.mayFlinch &= other.agent != fall.agent;
    }
}

void AvCharActionRelease(AvScene& scene, ActionChar& action) {
    AvSpareFlinchesOfTheFalling(action);
    while (EffectChar* effect = action.effects.Head()) {
        // A view removes its effects when it is destroyed, so only effects on the ground have none.
        if (CAvChar* view = scene.manager.FindChar(effect->agent))
            view->ApplyEffectsUpTo(*effect);
        else
            ApplyGroundEffect(scene, *effect);
    }
    scene.sequencer.Complete(action);
}

void AvCharApplyGroundEffects(AvScene& scene) {
    for (EffectChar& effect : scene.groundEffects)
        if (!effect.action) ApplyGroundEffect(scene, effect);
}

void CAvChar::QueueEffect(const AvEffect& what, float applied) {
    if (const auto* marker = std::get_if<Av::SetMarker>(&what)) {
        for (EffectChar& older : m_effects)
            if (AvIsAny<Av::SetMarker>(older.what)) m_scene.sequencer.Free(older);
        if (!marker->marker) return Apply(*marker);
    }
    // Known at once, so that the first damage can be shown as a number.
    if (const auto* set = std::get_if<Av::SetStatMaximum>(&what); set && !m_shown.stats[set->stat].maximum)
        m_shown.stats[set->stat].maximum = set->maximum;
    if (const auto* set = std::get_if<Av::SetStatus>(&what); set && !set->keepBits) SetDead(m_data.IsDead());

    EffectChar& effect = m_scene.sequencer.AddEffect(m_agent, what);
    effect.applied = applied;
    m_effects.LinkTail(effect);
}

void CAvChar::ApplyDueEffects() {
    while (EffectChar* effect = m_effects.Head()) {
        if (effect->action) return;
        ApplyEffect(*effect);
    }
    AlignStats();
}

void CAvChar::AlignStats() {
    for (uint32_t stat = 0; stat < AV_CHAR_STATS; ++stat)
        m_shown.stats[stat].target = m_data.stats[stat].GetShown();
}

void CAvChar::ApplyEffectsUpTo(const EffectChar& last) {
    for (bool isDone = false; !isDone;) {
        isDone = m_effects.Head() == &last;
        ApplyEffect(*m_effects.Head());
    }
    AlignStats();
}

void CAvChar::ApplyEffect(EffectChar& effect) {
    const AvEffect what = effect.what;
    Cause cause = {effect.applied, nullptr, {}};
    if (const ActionChar* action = effect.action) {
        cause.attacker = m_scene.manager.FindChar(action->agent);
        if (!effect.hasReacted)
            cause.blow = {.mayFlinch = effect.mayFlinch,
                          .isSilent = AvIsAny<Av::SkillWaitRelease>(action->what)};
        if (const auto* wait = std::get_if<Av::ImpactWait>(&action->what); wait && cause.blow)
            cause.blow->damageType = wait->damageType;
    }
    m_scene.sequencer.Free(effect);
    std::visit(
        [&](const auto& change) {
            if constexpr (requires { this->Apply(change, cause); })
                Apply(change, cause);
            else if constexpr (requires { this->Apply(change); })
                Apply(change);
            else
                m_shown.Take(what);
        },
        what);
}

void CAvChar::Apply(const Av::ChangeHealth& damage, const Cause& cause) {
    if (!(damage.flags & AV_DAMAGE_HARMLESS))
        ShowHealthChange(damage.source, damage.delta, cause.applied, damage.skill);
    Flash();
    EnterAlert();
    // A heavier blow makes a cry more likely, and louder.
    if (RandomGetFloat() < -2 * damage.delta) {
        const EAvModelSound cry = damage.delta > -0.25f  ? AV_MODEL_SOUND_LIGHT_PAIN
                                  : damage.delta > -0.5f ? AV_MODEL_SOUND_PAIN
                                                         : AV_MODEL_SOUND_GREAT_PAIN;
        AvSoundPlayModelEffect(m_model, cry, m_position, IsControlled());
    }
    if (!cause.attacker) return;
    cause.attacker->EnterAlert();
    if (cause.attacker->m_isPartyMember != m_isPartyMember) AvMusicResetCombatTimer();
    if (!cause.blow) return;
    Blow blow = *cause.blow;
    blow.isCritical = damage.flags & AV_DAMAGE_CRITICAL;
    cause.attacker->ShowBlow(*this, blow);
}

void CAvChar::Apply(const Av::ChangeStat& change, const Cause& cause) {
    const bool isHealth = change.stat == AV_CHAR_STAT_HEALTH, isDrain = isHealth && change.delta < 0;
    if (isDrain) {
        EnterAlert();
        Flash();
    }
    if (!(change.flags & AV_STAT_CHANGE_QUIET)) {
        if (isHealth)
            ShowHealthChange(change.source, change.delta, cause.applied, change.skill);
        else
            m_shown.stats[change.stat].Change(cause.applied);
    }
    if (isHealth && !change.delta) return;
    m_scene.ghosts.Launch(
        {.file = isDrain ? AV_FILE_DRAINED : AV_FILE_HEALED,
         .owner = m_agent,
         .isLocal = IsControlled() || (change.source && m_scene.manager.IsControlled(change.source)),
         .fitsOwner = true});
}

void CAvChar::ShowHealthChange(AgentId source, float delta, float applied, uint32_t skill) {
    if (!m_isDead) m_shown.GetHealth().Change(applied);

    const bool isObserving = MissionCliIsObserver();
    const CAvChar* dealer = m_scene.manager.FindChar(source);
    if (!m_isOwn && !(isObserving && IsControlled()) && !(dealer && dealer->m_isOwn)) return;
    const int32_t amount = MathRoundToInt(delta * static_cast<float>(m_shown.GetHealth().maximum));
    const bool isHurt = delta <= 0 && (isObserving || m_allegiance != CHAR_ALLEGIANCE_FOE);
    if (isHurt) FrameBroadcastMsg(UI_MSG_DAMAGE_TAKEN, {0u - static_cast<uint32_t>(amount), skill});
    // With the camera inside the character's head, a number would have nothing to rise from.
    if (IsShown())
        ShowNumber(amount, source, UI_FLOAT_AMOUNT, skill);
    else if (isHurt && !isObserving)
        FrameBroadcastMsg(UI_MSG_SCREEN_FLASH, COLOR_HURT);
}

void CAvChar::Flash() {
    if (!m_scene.manager.IsShown() || std::exchange(m_isFlashing, true)) return;
    ModelAddEffect(m_model, AV_MODEL_EFFECT_HIT);
    m_triggers.Add(TRIGGER_TYPE_HIT_FLASH_END, FLASH_SECONDS);
}

void CAvChar::Apply(const Av::AttackOutcome& outcome, const Cause& cause) {
    EnterAlert();
    if (CAvChar* attacker = cause.attacker) {
        attacker->EnterAlert();
        AvSoundPlayScriptedImpact(attacker->m_weapons.soundClass, PickStruckMaterial(), outcome.outcome,
                                  m_position, IsControlled() || attacker->IsControlled());
        if (outcome.outcome == AV_OUTCOME_PARRIED) ShowImpact(outcome.source, AV_FILE_IMPACT_PARRIED);
    }
    if (outcome.source && m_scene.manager.IsControlled(outcome.source))
        ShowModelText(TextEncodeId(GetOrLast(TEXTS_OUTCOME, outcome.outcome)), COLOR_OUTCOME,
                      TEXT_STYLE_BANNER_SUB);
}

void CAvChar::Apply(const Av::SetStatus& set) {
    const uint32_t status = set.status, changed = std::exchange(m_shown.status, status) ^ status;
    if (changed & CHAR_STATUS_SPENT) ShowModelEffects();
    if (changed & CHAR_STATUS_DEAD) m_shown.IsDead() ? BeginDeath() : Resurrect();
    if (changed & CHAR_STATUS_POSED) {
        if (status & CHAR_STATUS_POSED)
            Play(ANIM_LURK);
        else if (!std::exchange(m_arrivedPosed, false))
            Play(ANIM_UNLURK);
    }
    if (changed & CHAR_STATUS_SITTING) Play(status & CHAR_STATUS_SITTING ? ANIM_SIT : ANIM_SIT_END);
    if (changed & CHAR_STATUS_CROUCHING) Play(status & CHAR_STATUS_CROUCHING ? ANIM_CROUCH : ANIM_CROUCH_END);
    if (changed & (CHAR_STATUS_WEAPON_KIND | CHAR_STATUS_WEAPON_FORM | CHAR_STATUS_KINDLED)) ShowWeapons();
    if (changed & CHAR_STATUS_MARKED)
        status& CHAR_STATUS_MARKED ? AttachMarks() : m_links.Detach(AV_LINK_STATUS_MARK);
    AvCharAnnounceStatus(m_agent, status ^ changed, status);
}

void CAvChar::Apply(const Av::ChangeLevel& change) {
    m_shown.level = change.level;
    m_scene.ghosts.Launch(
        {.file = AV_FILE_LEVEL_GAINED, .owner = m_agent, .isLocal = IsControlled(), .isOnBody = true});
    FrameBroadcastMsg(UI_MSG_AGENT_LEVEL, {m_agent, change.level});
}

void CAvChar::Apply(const Av::SetAllegiance& set) {
    m_allegiance = static_cast<ECharAllegiance>(set.allegiance);
    RefreshStanding();
}

void CAvChar::Apply(const Av::SetMarker& set) {
    m_comboMarker = set.marker;
    FrameBroadcastMsg(UI_MSG_CHAR_COMBO_CHANGED, {m_agent, set.marker});
}

void CAvChar::Apply(const Av::SetAura& set) {
    m_auras[set.aura] = set.isOn;
    if (set.isOn) return AttachMarks();
    m_links.DetachIf([&](EAvLinkType type, uint32_t key) { return type == AV_LINK_AURA && key == set.aura; });
}

void CAvChar::Apply(const Av::Highlight&) {
    FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE_AT_AGENT, {SHAKE_AMPLITUDE, SHAKE_SECONDS, m_agent});
}

void CAvChar::Apply(const Av::ShowExperience& show) {
    ShowText(TextEncodeId(TEXT_AV_EXPERIENCE, show.gain), COLOR_EXPERIENCE, TEXT_STYLE_HEADER2);
}

void CAvChar::Apply(const Av::ShowFactionPoints& show) {
    ShowText(TextEncodeId(TEXT_AV_FACTION, show.gain), GetOrLast(COLORS_FACTION, show.faction),
             TEXT_STYLE_HEADER2);
}
