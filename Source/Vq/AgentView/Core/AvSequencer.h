// Puts actions and their effects in order. The server reports a blow and its damage at once, but the player
// must see one after the other. So actions are queued for the view to play in turn, and so are effects. An
// effect that is reported right after a waiting action is bound to it, and shown at the moment for which the
// action waits.
//
// The sequencer owns the records of both. Views link them into their queues; freeing a record unlinks it.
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
    ActionChar* action = nullptr;  // the action that the effect is bound to
    float applied = 0;             // the part of a change that fitted within the limits
    // Only for damage.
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
    bool isAlternate = false;  // a double strike

    TLink<ActionChar> queueLink, sequenceLink, waitLink;
    TList<EffectChar, &EffectChar::effectLink> effects;
};
using AvActionQueue = TList<ActionChar, &ActionChar::queueLink>;

class CAvSequencer {
public:
    ActionChar& AddAction(AgentId agent, const AvAction& what);
    // Later effects are no longer bound to the action. Call it when the action begins to wait.
    void StopBinding(const ActionChar& action);
    // Unbinds the action's effects, which are then shown in their turn, and frees it.
    void Complete(ActionChar& action);
    void CompleteAll(AvActionQueue& queue);

    EffectChar& AddEffect(AgentId agent, const AvEffect& what);
    void Free(EffectChar& effect) { m_effects.Free(&effect); }
    void FreeAll(AvEffectQueue& queue);

    // Calls the function when all actions queued by now are complete. It may do anything, so it never runs
    // from within a view: only from Defer and RunDeferred.
    void Defer(std::function<void()> call);
    void RunDeferred();

    // Whether an action has been waiting for far too long.
    bool IsCongested() const;
    bool IsIdle() const { return !m_actionCount && m_deferred.empty(); }

private:
    struct Deferred {
        uint64_t lastSerial;
        std::function<void()> call;
    };

    CPool<ActionChar> m_actions;
    CPool<EffectChar> m_effects;
    TList<ActionChar, &ActionChar::sequenceLink> m_sequence;  // of all views; the oldest first
    std::deque<Deferred> m_deferred;
    ActionChar* m_binding = nullptr;
    uint64_t m_serial = 0;
    size_t m_actionCount = 0;
};
