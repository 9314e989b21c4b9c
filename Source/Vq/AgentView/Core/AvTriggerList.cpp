#include "Vq/AgentView/Core/AvTriggerList.h"

void AvTrigger::OnFire() { list.Fire(*this); }

AvTrigger& CAvTriggerList::Add(EAvTriggerType type, float delaySeconds) {
    AvTrigger& trigger = *m_pool.Alloc(*this, type, ++m_added);
    m_list.LinkTail(trigger);
    AvTriggerSet(trigger, delaySeconds);
    return trigger;
}

AvTrigger* CAvTriggerList::Find(EAvTriggerType type) const {
    for (AvTrigger& trigger : m_list)
        if (trigger.type == type) return &trigger;
    return nullptr;
}

AvTrigger& CAvTriggerList::FindOrAdd(EAvTriggerType type, uint32_t key) {
    for (AvTrigger& trigger : m_list)
        if (trigger.type == type && trigger.key == key) return trigger;
    AvTrigger& added = Add(type, 0);
    added.key = key;
    return added;
}

void CAvTriggerList::CancelOne(EAvTriggerType type) {
    for (AvTrigger& trigger : m_list)
        if (trigger.type == type && trigger.actions.IsEmpty()) return m_pool.Free(&trigger);
}

void CAvTriggerList::CancelAll(EAvTriggerType type) {
    for (AvTrigger& trigger : m_list)
        if (trigger.type == type && trigger.actions.IsEmpty()) m_pool.Free(&trigger);
}

void CAvTriggerList::Clear() {
    while (AvTrigger* trigger = m_list.Head()) m_pool.Free(trigger);
}

void CAvTriggerList::Fire(AvTrigger& trigger) {
    AvTriggerCancel(trigger);
    trigger.link.Unlink();
    m_owner.OnTrigger(trigger);
    m_pool.Free(&trigger);
}

void CAvTriggerList::Flush() {
    const uint64_t last = m_added;
    while (!IsEmpty() && m_list.Head()->serial <= last) {
        AvTrigger& trigger = *m_list.Head();
        if (trigger.type < TRIGGER_TYPE_FIDGET)
            Fire(trigger);
        else
            m_pool.Free(&trigger);
    }
}
