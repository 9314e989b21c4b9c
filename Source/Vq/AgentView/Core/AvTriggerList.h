// The timed events of one view. The list owns them until they fire, which tells the view.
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
    TRIGGER_TYPE_IMPACT,  // also of gadgets
    TRIGGER_TYPE_HIT_FLASH_END,
    TRIGGER_TYPE_KNOCKDOWN_END,
    TRIGGER_TYPE_PICKUP,
    TRIGGER_TYPE_LINK_REMOVE,
    // Gadgets
    TRIGGER_TYPE_ACTIVATION,
    TRIGGER_TYPE_LAUNCH,

    // What a flush drops instead of firing it
    TRIGGER_TYPE_FIDGET,
    TRIGGER_TYPE_FOOTSTEP,
    TRIGGER_TYPE_DROP_END,
};

// An animation that is to begin later.
struct AvCue {
    ECharAnim animation = ANIM_NONE;
    AvSequence sequence = {};
    uint32_t modelSerial = 0;  // of the model whose sequence that is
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
    // What its type needs of these.
    uint32_t key = 0;
    AgentId victim = 0;
    float seconds = 0;
    AvCue cue;

    TList<ActionChar, &ActionChar::waitLink> actions;  // that wait for it
    TLink<AvTrigger> link;
};

class IAvTriggerOwner {
public:
    // The trigger has left its list, and goes after the call.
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
    // One that is missing has come and gone, so the new one is due at once.
    AvTrigger& FindOrAdd(EAvTriggerType type, uint32_t key = 0);

    // These two spare those that an action waits for.
    void CancelOne(EAvTriggerType type);
    void CancelAll(EAvTriggerType type);
    void Clear();

    void Fire(AvTrigger& trigger);
    // Fires those that there are now, in the order in which they were added.
    void Flush();
    bool IsEmpty() const { return m_list.IsEmpty(); }

private:
    using List = TList<AvTrigger, &AvTrigger::link>;

    CPool<AvTrigger>& m_pool;
    IAvTriggerOwner& m_owner;
    List m_list;
    uint64_t m_added = 0;
};
