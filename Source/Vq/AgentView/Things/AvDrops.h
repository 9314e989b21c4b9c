// Items that wait for someone's animation: to be dropped by who dies or opens, or to be picked up.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"

class CAvManager;

class CAvDrops {
public:
    explicit CAvDrops(CAvManager& manager) : m_manager(manager) {}

    // Before the item has a view.
    void Announce(AgentId item, AgentId source);
    bool IsAnnounced(AgentId item) const;
    void Release(AgentId source);

    void StartPickUp(AgentId item, AgentId picker);
    void FinishPickUps(AgentId picker);

    // Finishes the pick-ups whose animation never came.
    void Update();
    // Nothing goes on waiting for it.
    void OnRemove(AgentId agent);

private:
    struct Wait {
        AgentId item, other;
        double since;
    };

    static std::optional<AgentId> Take(TArray<Wait>& waits, AgentId other);

    CAvManager& m_manager;
    TArray<Wait> m_drops, m_pickUps;
};
