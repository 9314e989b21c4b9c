// The timed events (triggers) of a view. The list owns each until it fires, and then calls the view.
//
//     m_triggers.Add(TRIGGER_TYPE_IMPACT, flightSeconds).key = impactKey;
#pragma once

#include "Vq/AgentView/Anim/AvAnimTable.h"
#include "Vq/AgentView/Anim/AvSeq.h"
#include "Vq/AgentView/Core/AvSequencer.h"
#include "Vq/AgentView/Fx/AvTrigger.h"

enum EAvTriggerType : uint8_t {
    // Characters
    TRIGGER_TYPE_ALERT_END,
    TRIGGER_TYPE_NOCK,
    TRIGGER_TYPE_ANIM_END,
    TRIGGER_TYPE_ATTACK_START,   // after the lead-in
    TRIGGER_TYPE_RELEASE_START,  // after the casting
    TRIGGER_TYPE_SWING,
    TRIGGER_TYPE_STRIKE_WARNING,
    TRIGGER_TYPE_STRIKE,
    TRIGGER_TYPE_FOLLOW_THROUGH,
    TRIGGER_TYPE_IMPACT,  // also for gadgets
    TRIGGER_TYPE_HIT_FLASH_END,
    TRIGGER_TYPE_KNOCKDOWN_END,
    TRIGGER_TYPE_PICKUP,
    TRIGGER_TYPE_LINK_REMOVE,
    // Gadgets
    TRIGGER_TYPE_ACTIVATION,
    TRIGGER_TYPE_LAUNCH,

    // Dropped by Flush instead of being fired
    TRIGGER_TYPE_FIDGET,
    TRIGGER_TYPE_FOOTSTEP,
    TRIGGER_TYPE_DROP_END,
};

// An animation that begins later.
struct AvCue {
    ECharAnim animation = ANIM_NONE;
    AvSequence sequence = {};
    uint32_t modelSerial = 0;  // the model that the sequence belongs to
    uint8_t weaponStreak = 0;
};

class CAvTriggerList;

struct AvTrigger final : CTrigger {
    AvTrigger(CAvTriggerList& list, EAvTriggerType type, uint64_t serial)
        : list(list), type(type), serial(serial) {}
    void OnFire() override;

    CAvTriggerList& list;
    const EAvTriggerType type;
    const uint64_t serial;
    // Parameters; each type uses some of them.
    uint32_t key = 0;
    AgentId victim = 0;
    float seconds = 0;
    AvCue cue;

    TList<ActionChar, &ActionChar::waitLink> actions;  // waiting for this trigger
    TLink<AvTrigger> link;
};

class IAvTriggerOwner {
public:
    // The trigger has left its list, and is freed after the call.
    virtual void OnTrigger(AvTrigger& trigger) = 0;

protected:
    ~IAvTriggerOwner() = default;
};

class CAvTriggerList {
public:
    CAvTriggerList(CPool<AvTrigger>& pool, IAvTriggerOwner& owner) : m_pool(pool), m_owner(owner) {}
    ~CAvTriggerList() { Clear(); }

    AvTrigger& Add(EAvTriggerType type, float delaySeconds);
    AvTrigger* Find(EAvTriggerType type) const;
    // A missing trigger has already fired, so the new one is due at once.
    AvTrigger& FindOrAdd(EAvTriggerType type, uint32_t key = 0);

    // Both keep triggers for which an action waits.
    void CancelOne(EAvTriggerType type);
    void CancelAll(EAvTriggerType type);
    void Clear();

    void Fire(AvTrigger& trigger);
    // Fires all present triggers, in the order in which they were added.
    void Flush();
    bool IsEmpty() const { return m_list.IsEmpty(); }

private:
    using List = TList<AvTrigger, &AvTrigger::link>;

    CPool<AvTrigger>& m_pool;
    IAvTriggerOwner& m_owner;
    List m_list;
    uint64_t m_added = 0;
};
