// The server tells of a blow and of its damage at once, while the eye wants the one after the other. So what
// a character does is queued as actions, which its view plays in turn, and what befalls it as effects. An
// effect that is reported right behind a waiting action is bound to it, and is shown at the moment that the
// action waits for.
//
// The sequencer owns both kinds of records. Views link them into their queues, which they leave when freed.
#pragma once

#include <deque>
#include <functional>

#include "Base/Rtl/List.h"
#include "Base/Rtl/Pool.h"
#include "Vq/AgentView/Link/AvEvents.h"

using AvAction = std::variant<Av::Attack, Av::WaitStrike, Av::WaitFollowThrough, Av::Interrupt, Av::Skill,
                              Av::SkillWaitStrike, Av::SkillWaitFollowThrough, Av::SkillStop,
                              Av::InstantSkill, Av::SkillWaitRelease, Av::InstantStop, Av::ActivationTime,
                              Av::Projectile, Av::ImpactWait, Av::Sequence, Av::Gesture, Av::SequenceGraded,
                              Av::SequenceIndexed, Av::Equip, Av::Unequip, Av::PickUp, Av::GeometryRefresh>;
using AvEffect =
    std::variant<Av::ChangeHealth, Av::ChangeStat, Av::ChangeEnergy, Av::SetStat, Av::SetStatMaximum,
                 Av::SetStatPendingRate, Av::SetStatus, Av::ChangeLevel, Av::SetAllegiance, Av::SetMarker,
                 Av::SetAura, Av::AttackOutcome, Av::KnockDown, Av::Highlight, Av::PlayEffect,
                 Av::GroundEffect, Av::ShowExperience, Av::ShowFactionPoints, Av::ShowNumber>;

template <class... Kinds, class Variant>
constexpr bool AvIsAny(const Variant& variant) {
    return (std::holds_alternative<Kinds>(variant) || ...);
}

struct ActionChar;

struct EffectChar {
    AvEffect what;
    AgentId agent = 0;
    ActionChar* action = nullptr;  // that it is bound to
    float applied = 0;             // what was left of a change within the statistic's bounds
    // Of damage.
    bool mayFlinch = true;
    bool hasReacted = false;

    TLink<EffectChar> queueLink, effectLink;
};
using AvEffectQueue = TList<EffectChar, &EffectChar::queueLink>;

struct ActionChar {
    AvAction what;
    AgentId agent = 0;
    double time = 0;  // when it was queued
    uint64_t serial = 0;
    bool isAlternate = false;  // an attack that strikes twice

    TLink<ActionChar> queueLink, sequenceLink, waitLink;
    TList<EffectChar, &EffectChar::effectLink> effects;
};
using AvActionQueue = TList<ActionChar, &ActionChar::queueLink>;

class CAvSequencer {
public:
    ActionChar& AddAction(AgentId agent, const AvAction& what);
    // Once an action has begun to wait, later effects have nothing to do with it.
    void StopBinding(const ActionChar& action);
    // Its effects come free, and are shown in their own turn.
    void Complete(ActionChar& action);
    void CompleteAll(AvActionQueue& queue);

    EffectChar& AddEffect(AgentId agent, const AvEffect& what);
    void Free(EffectChar& effect) { m_effects.Free(&effect); }
    void FreeAll(AvEffectQueue& queue);

    // The call waits for all actions that are queued now. It may do anything, so it never runs from within a
    // view: only here, or in RunDeferred.
    void Defer(std::function<void()> call);
    void RunDeferred();

    // Whether some action has been waiting for far too long.
    bool IsCongested() const;
    bool IsIdle() const { return !m_actionCount && m_deferred.empty(); }

private:
    struct Deferred {
        uint64_t lastSerial;
        std::function<void()> call;
    };

    CPool<ActionChar> m_actions;
    CPool<EffectChar> m_effects;
    TList<ActionChar, &ActionChar::sequenceLink> m_sequence;  // of all views, the oldest first
    std::deque<Deferred> m_deferred;
    ActionChar* m_binding = nullptr;
    uint64_t m_serial = 0;
    size_t m_actionCount = 0;
};
