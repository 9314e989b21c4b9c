#include "Vq/Char/Cli/World/CharEvents.h"

#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharContext.h"

namespace {

constexpr float STAGGER_SECONDS = 0.4f;

uint8_t ToByte(uint32_t value) { return static_cast<uint8_t>(value); }

// Events that are only passed on to the views.
void Show(const CharMsgEventWith& event) {
    const AgentId agent = event.agent, source = event.source;
    const uint32_t value = event.value;
    switch (event.type) {
        case CHAR_EVENT_HIDE_COMPOSITES: return AvCharQueueGeometryRefresh(agent);
        case CHAR_EVENT_REBUILD_MODEL: return AvCharRebuildModel(agent);

        case CHAR_EVENT_ATTACK: return AvCharQueueAttack(agent, source);
        case CHAR_EVENT_ATTACK_STRIKE: return AvCharQueueWaitStrike(agent);
        case CHAR_EVENT_ATTACK_FOLLOW_THROUGH: return AvCharQueueWaitFollowThrough(agent);
        case CHAR_EVENT_ATTACK_STOP: return AvCharQueueInterrupt(agent);
        case CHAR_EVENT_ATTACK_OUTCOME: return AvCharAttackOutcome(agent, source, value);
        case CHAR_EVENT_ALTERNATE_ATTACK:
        case CHAR_EVENT_ALTERNATE_ATTACK_SKILL: return AvCharSetAlternateAttack(agent);

        case CHAR_EVENT_ATTACK_SKILL: return AvCharQueueSkill(agent, source, value);
        case CHAR_EVENT_ATTACK_SKILL_STRIKE: return AvCharQueueSkillWaitStrike(agent);
        case CHAR_EVENT_ATTACK_SKILL_FOLLOW_THROUGH: return AvCharQueueSkillWaitFollowThrough(agent);
        case CHAR_EVENT_ATTACK_SKILL_STOP: return AvCharQueueSkillStop(agent);
        case CHAR_EVENT_SKILL: return AvCharQueueInstantSkill(agent, source, value);
        case CHAR_EVENT_SKILL_RELEASE: return AvCharQueueSkillWaitRelease(agent);
        case CHAR_EVENT_SKILL_STOP: return AvCharQueueInstantStop(agent);
        case CHAR_EVENT_SKILL_USED: FrameBroadcastMsg(UI_MSG_SKILL_USED, {agent, value}); return;

        case CHAR_EVENT_SHAKE: return AvCharHighlight(agent);
        case CHAR_EVENT_STAGGER: return AvCharKnockDown(agent, STAGGER_SECONDS);
        case CHAR_EVENT_PICK_UP: return AvCharQueuePickUp(agent);

        case CHAR_EVENT_HEALTH_REFILL:
            AvCharSetStatPendingRate(agent, AV_CHAR_STAT_HEALTH, 0);
            return AvCharSetStatFraction(agent, AV_CHAR_STAT_HEALTH, 1);
        case CHAR_EVENT_ENERGY_MAX: return AvCharSetStatMaximum(agent, AV_CHAR_STAT_ENERGY, value);
        case CHAR_EVENT_HEALTH_MAX: return AvCharSetStatMaximum(agent, AV_CHAR_STAT_HEALTH, value);
        case CHAR_EVENT_ENERGY_NUMBER: return AvCharShowNumber(agent, static_cast<int32_t>(value));

        case CHAR_EVENT_AURA_ON: return AvCharSetAura(agent, value, true);
        case CHAR_EVENT_AURA_OFF: return AvCharSetAura(agent, value, false);
        case CHAR_EVENT_MARKER_ON: return AvCharSetNpcMarker(agent, value);
        case CHAR_EVENT_MARKER_OFF: return AvCharClearNpcMarker(agent);
        case CHAR_EVENT_EFFECT_FROM: return AvCharPlayEffect(agent, source, value);
        case CHAR_EVENT_EFFECT: return AvCharPlayEffect(agent, agent, value);
        case CHAR_EVENT_GLOW: return AvCharSetGlow(agent, value);
        case CHAR_EVENT_GUILD: return AvCharSetGuild(agent, static_cast<uint16_t>(value));
        case CHAR_EVENT_GUILD_RETINT: return AvCharSetGuildNow(agent, static_cast<uint16_t>(value));
        case CHAR_EVENT_TEAM_COLOR: return AvCharSetTeamColor(agent, ToByte(value));
        case CHAR_EVENT_POSE: return AvCharSetPose(agent, ToByte(value));
        default: return;
    }
}

}  // namespace

void CCharEvents::Listen(CMsgChannel& channel) {
    using Self = CCharEvents;
    channel.Register(MsgHandlers<&Self::OnEvent, &Self::OnEventWith, &Self::OnChange, &Self::OnChangeBy,
                                 &Self::OnEnergyLimit, &Self::OnStatusInit, &Self::OnStatus>(),
                     *this);
}

void CCharEvents::Reset() {
    m_vitals = {};
    m_emote = {};
    m_cause = m_markedAgent = 0;
}

const CharVitals& CCharEvents::GetVitals(AgentId agent) const {
    static constexpr CharVitals UNKNOWN;
    return agent < m_vitals.Count() ? m_vitals[agent] : UNKNOWN;
}

CharVitals& CCharEvents::EditVitals(AgentId agent) {
    if (agent >= m_vitals.Count()) m_vitals.SetCount(agent + 1);
    return m_vitals[agent];
}

// Events

void CCharEvents::OnEventWith(const CharMsgEventWith& event) {
    Apply(event);
    if (m_chars.account.IsSynthetic()) return;
    switch (event.type) {
        case CHAR_EVENT_APPEARANCE:
        case CHAR_EVENT_LOOK_MODEL:
        case CHAR_EVENT_LOOK_COLOR:
        case CHAR_EVENT_LEVEL:
        case CHAR_EVENT_LEVEL_UP: return ChangeTraits(event);

        case CHAR_EVENT_EMOTE:
        case CHAR_EVENT_EMOTE_LOOPED: return ShowEmote(event);
        case CHAR_EVENT_EMOTE_FLAGS: m_emote.flags = event.value; return;
        case CHAR_EVENT_EMOTE_VARIANT: m_emote.variant = event.value; return;
        case CHAR_EVENT_EMOTE_STRENGTH: m_emote.strength = event.value; return;
        case CHAR_EVENT_EMOTE_GESTURE: m_emote.gesture = event.value; return;
        case CHAR_EVENT_EMOTE_TROPHY: m_emote.trophy = event.value; return;

        default: return ::Show(event);
    }
}

// Changes the state, independently of what is shown.
void CCharEvents::Apply(const CharMsgEventWith& event) {
    switch (event.type) {
        case CHAR_EVENT_HEALTH_REFILL: {
            CCharPool& health = EditVitals(event.agent).health;
            health.SetFraction(AgentGetTime(), 1);
            health.SetRate(AgentGetTime(), 0);
            return;
        }
        case CHAR_EVENT_ENERGY_MAX:
        case CHAR_EVENT_HEALTH_MAX: {
            CharVitals& vitals = EditVitals(event.agent);
            const auto setMax = [&](CCharPool& pool) {
                pool.SetMax(AgentGetTime(), event.value, !(vitals.status & CHAR_STATUS_DEAD));
            };
            if (event.type == CHAR_EVENT_HEALTH_MAX) return setMax(vitals.health);
            setMax(vitals.energy);
            return setMax(vitals.energyLimit);
        }
        case CHAR_EVENT_ATTACK:
        case CHAR_EVENT_ATTACK_SKILL:
        case CHAR_EVENT_SKILL:
            if (CCharacter* character = CharFind(event.agent)) character->walker.Face(event.source);
            return;
        case CHAR_EVENT_HELD:
            if (CCharacter* character = CharFind(event.agent)) character->walker.SetHeld(event.value != 0);
            return;
        case CHAR_EVENT_HIDE_COMPOSITES:
            if (CCharacter* character = CharFind(event.agent)) character->hiddenComposites = event.value;
            return;
        case CHAR_EVENT_CAUSE: m_cause = event.value; return;
        case CHAR_EVENT_MARKED: m_markedAgent = event.agent; return;
        default: return;
    }
}

void CCharEvents::ChangeTraits(const CharMsgEventWith& event) {
    CharTraits* traits = m_chars.roster.EditTraits(event.agent);
    if (!traits) return CharRefuse("Too many agents have looks of their own");
    switch (event.type) {
        case CHAR_EVENT_LEVEL:
            traits->level = event.value;
            return AvCharSetLevel(event.agent, ToByte(event.value));
        case CHAR_EVENT_LEVEL_UP:
            traits->level = event.value;
            m_chars.stores.companions.SetLevel(event.agent, event.value);
            return AvCharChangeLevel(event.agent, ToByte(event.value));
        case CHAR_EVENT_LOOK_MODEL: traits->look.models[event.source] = event.value; break;
        case CHAR_EVENT_LOOK_COLOR: traits->look.colors[event.source] = event.value; break;
        default: traits->look.appearance = event.value; break;
    }
    AvCharRebuildModel(event.agent);
}

void CCharEvents::ShowEmote(const CharMsgEventWith& event) {
    const Emote emote = std::exchange(m_emote, {});
    if (event.type == CHAR_EVENT_EMOTE_LOOPED)
        AvCharQueueSequence(event.agent, event.value, emote.variant, emote.flags | AV_EMOTE_LOOP);
    else if (emote.gesture)
        AvCharQueueGesture(event.agent, emote.gesture);
    else if (emote.trophy)
        AvCharQueueSequenceIndexed(event.agent, event.value, emote.trophy);
    else if (emote.strength)
        AvCharQueueSequenceGraded(event.agent, event.value, emote.strength);
    else
        AvCharQueueSequence(event.agent, event.value, emote.variant, emote.flags);
}

// Changes of values

void CCharEvents::OnChangeBy(const CharMsgChangeBy& change) {
    Apply(change);
    if (!m_chars.account.IsSynthetic()) Show(change);
}

void CCharEvents::Apply(const CharMsgChangeBy& change) {
    auto& [energy, energyLimit, health, status] = EditVitals(change.agent);
    const uint32_t now = AgentGetTime();
    const float value = change.value;
    switch (change.kind) {
        case CHAR_CHANGE_DAMAGE:
        case CHAR_CHANGE_DAMAGE_CRITICAL:
        case CHAR_CHANGE_HEALTH:
            health.SetValueDelta(now, health.Peek(now), value * health.GetMax(), true);
            break;
        case CHAR_CHANGE_HEALTH_FRACTION: health.SetFraction(now, value); break;
        case CHAR_CHANGE_HEALTH_RATE: health.SetRate(now, value * health.GetMax()); break;
        case CHAR_CHANGE_ENERGY:
        case CHAR_CHANGE_ENERGY_SPENT:
            energy.SetValueDelta(now, std::min(energy.Peek(now), energyLimit.Peek(now)),
                                 value * energy.GetMax(), true);
            break;
        case CHAR_CHANGE_ENERGY_FRACTION: energy.SetFraction(now, value); break;
        case CHAR_CHANGE_ENERGY_RATE: energy.SetRate(now, value * energy.GetMax()); break;
        default: break;
    }
}

void CCharEvents::Show(const CharMsgChangeBy& change) {
    const AgentId agent = change.agent, source = change.source;
    const float value = change.value;
    const auto damage = [&](uint32_t flags) {
        AvCharChangeHealth(agent, source, value, std::exchange(m_cause, 0), flags);
    };
    const auto heal = [&](uint32_t flags) {
        AvCharChangeStat(agent, source, AV_CHAR_STAT_HEALTH, value, std::exchange(m_cause, 0), flags);
    };
    const auto refresh = [&](uint32_t flags) {
        AvCharChangeStat(agent, source, AV_CHAR_STAT_ENERGY, value, 0, flags);
    };
    switch (change.kind) {
        case CHAR_CHANGE_DAMAGE: return damage(0);
        case CHAR_CHANGE_DAMAGE_CRITICAL: return damage(AV_DAMAGE_CRITICAL);
        case CHAR_CHANGE_DAMAGE_ABSORBED: return damage(AV_DAMAGE_HARMLESS);
        case CHAR_CHANGE_HEALTH: return heal(0);
        case CHAR_CHANGE_HEALTH_SIGN: return heal(AV_STAT_CHANGE_QUIET);
        case CHAR_CHANGE_HEALTH_FRACTION: return AvCharSetStatFraction(agent, AV_CHAR_STAT_HEALTH, value);
        case CHAR_CHANGE_HEALTH_RATE: return AvCharSetStatPendingRate(agent, AV_CHAR_STAT_HEALTH, value);
        case CHAR_CHANGE_ENERGY: return refresh(0);
        case CHAR_CHANGE_ENERGY_SIGN: return refresh(AV_STAT_CHANGE_QUIET);
        case CHAR_CHANGE_ENERGY_SPENT: return AvCharChangeEnergy(agent, value);
        case CHAR_CHANGE_ENERGY_FRACTION: return AvCharSetStatFraction(agent, AV_CHAR_STAT_ENERGY, value);
        case CHAR_CHANGE_ENERGY_RATE: return AvCharSetStatPendingRate(agent, AV_CHAR_STAT_ENERGY, value);
        case CHAR_CHANGE_ACTIVATION_TIME: return AvCharQueueActivationTime(agent, value);
        case CHAR_CHANGE_KNOCK_DOWN: return AvCharKnockDown(agent, value);
        default: return;
    }
}

void CCharEvents::OnEnergyLimit(const CharMsgEnergyLimit& message) {
    CCharPool& limit = EditVitals(message.agent).energyLimit;
    limit.SetValue(AgentGetTime(), message.fraction * limit.GetMax());
    limit.SetRate(AgentGetTime(), message.rate * limit.GetMax());
    AvCharSetStat(message.agent, AV_CHAR_STAT_ENERGY, message.fraction, message.rate);
}

// Status

void CCharEvents::OnStatusInit(const CharMsgStatusInit& message) {
    SetStatus(message.agent, message.status, AvCharSetStatus);
}

void CCharEvents::OnStatus(const CharMsgStatus& message) {
    SetStatus(message.agent, message.status, AvCharSetStatusKeepBits);
}

void CCharEvents::SetStatus(AgentId agent, uint32_t status, void (*show)(AgentId agent, uint32_t status)) {
    CharVitals& vitals = EditVitals(agent);
    vitals.status = status;
    if (status & CHAR_STATUS_DEAD) {
        for (CCharPool* pool : {&vitals.energy, &vitals.energyLimit, &vitals.health}) {
            pool->SetFraction(AgentGetTime(), 0);
            pool->SetRate(AgentGetTime(), 0);
        }
    }
    show(agent, status);
    if (CCharacter* character = CharFind(agent)) character->walker.SetStatus(status);
}
