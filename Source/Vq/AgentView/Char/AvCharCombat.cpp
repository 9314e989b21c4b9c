// Attacks and skills. The server sends their durations, and the animation is timed to strike at the right
// moment.
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Fx/AvStreak.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

constexpr float USUAL_ATTACK_SECONDS = 1.5f, ATTACK_SECONDS_MAX = 60, ALTERNATE_FACTOR = 1.25f;
// Shares of an attack's duration.
constexpr float STRIKE_AT = 0.5f, ALTERNATE_STRIKE_AT = 0.4f, SECOND_STRIKE_AFTER = 0.3f;
// Seconds before a strike.
constexpr float SWING_LEAD = 0.1f, WARNING_LEAD = 0.05f;
// A shorter delay is avoided by playing the sequence more slowly.
constexpr float LEAD_IN_MIN = 0.05f, CAST_MIN = 0.1f;
constexpr float FAST_CAST_SECONDS = 0.667f, SLOW_CAST_SECONDS = 1.5f;

constexpr float GROUND_RADIUS = 5, AIM_HEIGHT = 24, WHOOSH_SECONDS_MIN = 0.25f;
constexpr float RANGED_IMPACT_RANGE = 2000;  // lets players hear their own shots land

struct CastAnimations {
    ECharAnim cast, release;
};
CastAnimations ChooseCast(const SkillData& skill, float seconds, bool isAimed) {
    if (skill.flags & SKILLFLAG_KNEELING) {
        if (skill.type == SKILL_TYPE_GLOBAL) return {ANIM_CAST_RITUAL, ANIM_RELEASE_RITUAL};
        return {ANIM_CAST_TRAP, ANIM_RELEASE_TRAP};
    }
    const ECharAnim cast = isAimed ? ANIM_CAST_AT : ANIM_CAST;
    if (seconds <= FAST_CAST_SECONDS) return {cast, ANIM_RELEASE_FAST};
    if (seconds <= SLOW_CAST_SECONDS) return {cast, isAimed ? ANIM_RELEASE_AT : ANIM_RELEASE};
    return {cast, isAimed ? ANIM_RELEASE_SLOW_AT : ANIM_RELEASE_SLOW};
}

}  // namespace

void CAvChar::Run(const Av::Attack& attack, bool isAlternate) {
    ECharAnim animation = m_isInAttackPose ? ANIM_ATTACK_FOLLOW : ANIM_ATTACK;
    if (attack.isMelee) animation = ANIM_ATTACK_MELEE;
    if (isAlternate) animation = ANIM_ATTACK_DUAL;

    const AvStreaks streaks = AvWeaponsGetStreaks(m_weapon.type, m_shown.status);
    TimeAttack({.animation = animation, .sequence = Lookup(animation), .weaponStreak = streaks.weapon},
               GetAttackSeconds(0, isAlternate), isAlternate);
    m_projectileStreak =
        ShootsMissiles() || streaks.projectile != AV_STREAKS_PLAIN.projectile ? streaks.projectile : 0;
    if (CAvChar* target = m_scene.manager.FindChar(attack.target)) target->EnterAlert();
}

float CAvChar::GetAttackSeconds(float ownSeconds, bool isAlternate) {
    float seconds = (ownSeconds ? ownSeconds : m_attackTiming.intervalSeconds) * m_attackTiming.modifier;
    if (seconds <= 0) {
        Log("(AgentId=%d) attacks before its timing is known", m_agent);
        m_attackTiming = {USUAL_ATTACK_SECONDS, 1};
        seconds = USUAL_ATTACK_SECONDS;
    }
    return std::min(seconds, ATTACK_SECONDS_MAX) * (isAlternate ? ALTERNATE_FACTOR : 1);
}

// Returns the seconds until the strike.
float CAvChar::TimeAttack(AvCue cue, float seconds, bool isAlternate) {
    const auto getEvent = [&](EAvSequenceEvent event) {
        return AvSeqGetEventTime(m_model, cue.sequence, event);
    };
    const float strike = seconds * (isAlternate ? ALTERNATE_STRIKE_AT : STRIKE_AT);
    const float naturalStrike = std::max(getEvent(AV_EVENT_STRIKE).value_or(0), 0.001f);

    // A sequence that would strike too early starts later; one that would strike too late is played faster.
    float delay = 0, stretch = 1;
    if (strike > naturalStrike + LEAD_IN_MIN) {
        delay = strike - naturalStrike;
        Play(ANIM_LEAD_IN);
        Cue(TRIGGER_TYPE_ATTACK_START, delay, cue);
    } else {
        stretch = strike / naturalStrike;
        Play(cue.animation, cue.sequence, AvSeqGetLength(m_model, cue.sequence) * stretch);
        ShowWeaponTrail(cue.weaponStreak, strike);
    }

    m_triggers.Add(TRIGGER_TYPE_SWING, strike - SWING_LEAD);
    m_triggers.Add(TRIGGER_TYPE_STRIKE_WARNING, strike - WARNING_LEAD);
    m_triggers.Add(TRIGGER_TYPE_STRIKE, strike);
    if (const std::optional<float> nock = getEvent(AV_EVENT_NOCK); nock && m_weapon.type == ITEM_TYPE_BOW)
        m_triggers.Add(TRIGGER_TYPE_NOCK, delay + *nock * stretch);
    if (const std::optional<float> event = getEvent(AV_EVENT_FOLLOW_THROUGH); event || isAlternate) {
        const float second = delay + event.value_or(strike + SECOND_STRIKE_AFTER * seconds) * stretch;
        m_triggers.Add(TRIGGER_TYPE_SWING, std::max(second - WARNING_LEAD, 0.0f));
        m_triggers.Add(TRIGGER_TYPE_FOLLOW_THROUGH, second);
    }
    return strike;
}

void CAvChar::BeginSkill(const SkillData& skill, float activationSeconds) {
    AvPreloadSkill(m_skill);
    if (skill.type == SKILL_TYPE_CHANT &&
        (m_player || HasClassFlag(CHAR_CLASS_FLAG_HENCHMAN | CHAR_CLASS_FLAG_HERO))) {
        const bool isQuick = activationSeconds < SLOW_CAST_SECONDS;
        LaunchEffect(AvGetEffectFile(isQuick ? EFFECT_SHORT_WARM_UP : EFFECT_LONG_WARM_UP), m_agent);
    }
    if (skill.effects[0]) LaunchEffect(AvGetEffectFile(skill.effects[0]));
    if (skill.type == SKILL_TYPE_ATTACK) LaunchEffect(AvGetEffectFile(EFFECT_ATTACK_SKILL));
}

AvSequence CAvChar::FindSkillSequence(const SkillData& skill, ECharAnim usual) const {
    for (const uint32_t sequenceClass : skill.animations)
        if (const AvSequence own =
                sequenceClass ? GetBody().set->Find(m_weapons.style, sequenceClass) : AvSequence{})
            return own;
    return Lookup(usual);
}

void CAvChar::Run(const Av::Skill& use, bool isAlternate) {
    m_skill = use.skill;
    const SkillData& skill = ConstSkillGetData(use.skill);
    float seconds = skill.activationSeconds;
    BeginSkill(skill, seconds);
    if (skill.type == SKILL_TYPE_ATTACK) {
        const AvSequence sequence = FindSkillSequence(skill, isAlternate ? ANIM_ATTACK_DUAL : ANIM_ATTACK);
        seconds = TimeAttack(
            {.animation = ANIM_ATTACK_SKILL, .sequence = sequence, .weaponStreak = skill.streakClass},
            GetAttackSeconds(seconds, isAlternate), isAlternate);
        m_projectileStreak = !ShootsMissiles()   ? 0
                             : skill.streakClass ? skill.streakClass
                                                 : AV_STREAKS_PLAIN.projectile;
        if (CAvChar* target = m_scene.manager.FindChar(use.target)) target->EnterAlert();
    }
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_START, {m_agent, use.skill, seconds, skill.activationSeconds});
}

void CAvChar::Run(const Av::InstantSkill& use) {
    m_skill = use.skill;
    const SkillData& skill = ConstSkillGetData(use.skill);
    const float seconds = std::exchange(m_nextActivationSeconds, {}).value_or(skill.activationSeconds);
    BeginSkill(skill, seconds);
    if (seconds >= CAST_MIN) {
        const auto [cast, release] = ChooseCast(skill, seconds, use.target && use.target != m_agent);
        const AvSequence sequence = FindSkillSequence(skill, release);
        const float natural = AvSeqGetEventTime(m_model, sequence, AV_EVENT_STRIKE).value_or(0);
        if (seconds - natural > CAST_MIN) {
            Play(cast);
            Cue(TRIGGER_TYPE_RELEASE_START, seconds - natural, {release, sequence});
        } else {
            Play(release, sequence,
                 natural ? AvSeqGetLength(m_model, sequence) * seconds / natural : NATURAL_SPEED);
        }
    }
    m_triggers.Add(TRIGGER_TYPE_STRIKE, seconds);
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_START, {m_agent, use.skill, seconds, seconds});
}

void CAvChar::Cue(EAvTriggerType type, float seconds, AvCue cue) {
    cue.modelSerial = m_modelSerial;
    m_triggers.Add(type, seconds).cue = cue;
}

void CAvChar::OnCue(const AvCue& cue) {
    // Meanwhile the character may have been knocked down, or have got another body.
    if (!MayPlay(cue.animation)) return;
    Play(cue.animation, cue.modelSerial == m_modelSerial ? cue.sequence : Lookup(cue.animation));
    if (const AvTrigger* strike = m_triggers.Find(TRIGGER_TYPE_STRIKE))
        ShowWeaponTrail(cue.weaponStreak, strike->GetSecondsLeft());
}

void CAvChar::CancelStrike() {
    m_links.Detach(AV_LINK_ARROW);
    for (const EAvTriggerType type :
         {TRIGGER_TYPE_ATTACK_START, TRIGGER_TYPE_NOCK, TRIGGER_TYPE_STRIKE_WARNING, TRIGGER_TYPE_STRIKE,
          TRIGGER_TYPE_FOLLOW_THROUGH})
        m_triggers.CancelOne(type);
    m_triggers.CancelAll(TRIGGER_TYPE_SWING);
}

void CAvChar::Run(const Av::Interrupt&) {
    CancelStrike();
    if (AvAnimGet(m_animation).flags & ANIM_FLAG_SETS_POSE) Play(ChooseRest());
    m_nextActivationSeconds.reset();
    ForgetSkill();
}

void CAvChar::Run(const Av::SkillStop&) {
    CancelStrike();
    if (m_animation == ANIM_ATTACK_SKILL || m_animation == ANIM_LEAD_IN) Resume();
    BreakSkill();
}

void CAvChar::Run(const Av::InstantStop&) {
    m_triggers.CancelOne(TRIGGER_TYPE_RELEASE_START);
    m_triggers.CancelOne(TRIGGER_TYPE_STRIKE);
    if (AvAnimGet(m_animation).flags & ANIM_FLAG_SKILL) Resume();
    AvSoundPlayEffect(AV_SOUND_EFFECT_SKILL_STOPPED, m_position, IsControlled());
    BreakSkill();
}

void CAvChar::BreakSkill() {
    m_nextActivationSeconds.reset();
    LaunchEffect(AV_FILE_SKILL_BROKEN);
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_BREAK, {m_agent, m_skill});
    ForgetSkill();
}

void CAvChar::ForgetSkill() {
    m_skill = 0;
    m_projectileStreak = 0;
}

// The victim begins to flinch a little early, so that its flinch peaks when the blow lands.
void CAvChar::OnStrikeWarning(AvTrigger& trigger) {
    EffectChar* damage = nullptr;
    for (ActionChar& action : trigger.actions) {
        AvSpareFlinchesOfTheFalling(action);
        for (EffectChar& effect : action.effects)
            if (!damage && AvIsAny<Av::ChangeHealth>(effect.what)) damage = &effect;
    }
    if (CAvChar* victim = damage && m_isAnimated ? m_scene.manager.FindChar(damage->agent) : nullptr) {
        const uint32_t flags = std::get<Av::ChangeHealth>(damage->what).flags;
        ShowBlow(*victim, {.isCritical = (flags & AV_DAMAGE_CRITICAL) != 0, .mayFlinch = damage->mayFlinch});
        damage->hasReacted = true;
        if (AvTrigger* second = m_triggers.Find(TRIGGER_TYPE_FOLLOW_THROUGH)) second->victim = damage->agent;
    }
    if (!trigger.actions.IsEmpty())
        m_triggers.FindOrAdd(TRIGGER_TYPE_STRIKE).actions.TakeAll(trigger.actions);
}

void CAvChar::OnStrike(AvTrigger& trigger) {
    if (trigger.actions.IsEmpty()) return;
    Unblock();
    while (ActionChar* action = trigger.actions.Head()) {
        if (AvIsAny<Av::WaitStrike, Av::Projectile>(action->what)) m_links.Detach(AV_LINK_ARROW);
        if (const auto* shot = std::get_if<Av::Projectile>(&action->what)) LaunchProjectile(*shot);
        if (AvIsAny<Av::SkillWaitStrike, Av::SkillWaitRelease>(action->what))
            FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_DONE, {m_agent, m_skill});
        AvCharActionRelease(m_scene, *action);
    }
    if (!m_triggers.Find(TRIGGER_TYPE_FOLLOW_THROUGH)) ForgetSkill();
}

void CAvChar::OnFollowThrough(AvTrigger& trigger) {
    if (CAvChar* victim = m_scene.manager.FindChar(trigger.victim)) ShowBlow(*victim, {.mayFlinch = false});
    if (trigger.actions.IsEmpty()) return;
    Unblock();
    ReleaseActions(trigger);
    ForgetSkill();
}

void CAvChar::LaunchProjectile(const Av::Projectile& shot) {
    Coord3f start = GetActionPoint(GetBody().set->HasAttachKey(AV_POINT_MISSILE) ? AV_POINT_MISSILE
                                                                                 : AV_POINT_RIGHT_HAND);
    start.z = std::min(start.z, MapGetTerrainAltitude(AvFlat(start), GROUND_RADIUS) - 1);
    const Coord3f end = {shot.target.x, shot.target.y,
                         MapGetAltitude(shot.target, GROUND_RADIUS) - AIM_HEIGHT};

    const bool throwsWeapon =
        shot.effect == EFFECT_JAVELIN && m_weapon.type == ITEM_TYPE_JAVELIN && ItemCliValidate(m_weapon.id);
    if (const FileId file = throwsWeapon ? ItemCliGetData(m_weapon.id).fileId : AvGetEffectFile(shot.effect))
        AvProjCreate({file, start, end, shot.flightSeconds, m_projectileStreak});
    if (m_weapons.style == AV_STYLE_BOW && shot.flightSeconds > WHOOSH_SECONDS_MIN)
        AvSoundPlayWhoosh(shot.flightSeconds, start, end, IsControlled());
    m_triggers.Add(TRIGGER_TYPE_IMPACT, shot.flightSeconds).key = shot.impactKey;
}

void CAvChar::ShowWeaponTrail(uint32_t streak, float seconds) const {
    if (!streak || seconds <= 0 || !m_isAnimated || !modelCount) return;
    AvStreakCreate(streak, GetWeaponModel(), seconds, false);
    if (m_weapon.type == ITEM_TYPE_KNIVES)
        AvStreakCreate(streak, CpsGetSlotModel(GetBody().composite, ITEM_EQUIP_PRIMARY_HAND, true), seconds,
                       false);
}

void CAvChar::ShowBlow(CAvChar& victim, const Blow& blow) const {
    if (!blow.isSilent) {
        const EAvStyle style = m_weapons.style;
        const bool isRanged = style == AV_STYLE_BOW || style == AV_STYLE_ROD || style == AV_STYLE_STAFF;
        AvSoundPlayImpact(m_model,
                          {.impactClass = blow.damageType ? AvSoundImpactClassOfItemType(*blow.damageType)
                                                          : m_weapons.soundClass,
                           .materials = victim.PickStruckMaterial(),
                           .position = victim.m_position,
                           .range = IsControlled() && isRanged ? RANGED_IMPACT_RANGE : 0,
                           .isCritical = blow.isCritical,
                           .isKillingBlow = victim.m_data.GetHealth().GetShown() <= 0,
                           .isLocal = IsControlled() || victim.IsControlled()});
    }
    victim.ShowImpact(m_agent, blow.isCritical ? AV_FILE_IMPACT_CRITICAL : AV_FILE_IMPACT);

    if (!blow.mayFlinch || victim.m_isDead || AvAnimGet(victim.m_animation).flags & ANIM_FLAG_DOWN) return;
    const AvSequence flinch =
        victim.Lookup(victim.m_shown.status & CHAR_STATUS_CROUCHING ? ANIM_STRUCK_CROUCHED : ANIM_STRUCK);
    if (!flinch) return;
    if (blow.isCritical)
        ModelBlendSequence(victim.m_model, flinch.index, 0, 0.4f, 0.1f, 0.3f, 0.8f);
    else
        ModelBlendSequence(victim.m_model, flinch.index, 0, 0.25f, 0.05f, 0.2f, 0.5f);
}

// Shows the impact on the side of the body that faces the attacker.
void CAvChar::ShowImpact(AgentId source, FileId file) const {
    const CAvAgent* attacker = m_scene.manager.Find(source);
    if (!attacker) return;
    const Coord2f way = AvFlat(attacker->GetPosition() - m_position);
    const Coord2f side = (way == Coord2f{} ? Coord2f{1, 0} : MathNormalize(way)) * (GetRadius() / 2);
    m_scene.ghosts.Launch({.file = file,
                           .owner = m_agent,
                           .point = m_position + Coord3f{side.x, side.y, -0.45f * GetHeight()},
                           .isLocal = IsControlled() || m_scene.manager.IsControlled(source)});
}
