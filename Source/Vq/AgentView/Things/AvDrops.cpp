#include "Vq/AgentView/Things/AvDrops.h"

#include "Vq/AgentView/Core/AvManager.h"
#include "Vq/AgentView/Things/AvItem.h"

namespace {

constexpr double PICK_UP_SECONDS_MAX = 8;

}  // namespace

std::optional<AgentId> CAvDrops::Take(TArray<Wait>& waits, AgentId other) {
    const auto found = std::ranges::find(waits, other, &Wait::other);
    if (found == waits.end()) return {};
    const AgentId item = found->item;
    waits.RemoveAt(static_cast<size_t>(found - waits.begin()));
    return item;
}

void CAvDrops::Announce(AgentId item, AgentId source) {
    if (!IsAnnounced(item)) m_drops.Add({item, source, AvTriggerGetClock()});
}

bool CAvDrops::IsAnnounced(AgentId item) const { return std::ranges::count(m_drops, item, &Wait::item); }

void CAvDrops::Release(AgentId source) {
    while (const std::optional<AgentId> item = Take(m_drops, source))
        if (CAvItem* view = m_manager.FindItem(*item)) view->ShowDrop();
}

void CAvDrops::StartPickUp(AgentId item, AgentId picker) {
    m_pickUps.Add({item, picker, AvTriggerGetClock()});
}

void CAvDrops::FinishPickUps(AgentId picker) {
    while (const std::optional<AgentId> item = Take(m_pickUps, picker)) {
        if (const CAvItem* view = m_manager.FindItem(*item); view && m_manager.IsControlled(picker))
            view->AnnouncePickUp();
        m_manager.Remove(*item);
    }
}

void CAvDrops::Update() {
    while (!m_pickUps.IsEmpty() && AvTriggerGetClock() - m_pickUps[0].since > PICK_UP_SECONDS_MAX)
        FinishPickUps(m_pickUps[0].other);
}

void CAvDrops::OnRemove(AgentId agent) {
    for (TArray<Wait>* waits : {&m_drops, &m_pickUps})
        waits->RemoveIf([&](const Wait& wait) { return wait.item == agent; });
    Release(agent);
    FinishPickUps(agent);
}
