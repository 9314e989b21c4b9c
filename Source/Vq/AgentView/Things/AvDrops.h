// Items that wait for a character's animation: for their source to die or open, or to be picked up.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"

class CAvManager;

class CAvDrops {
public:
    explicit CAvDrops(CAvManager& manager) : m_manager(manager) {}

    // Call it before the item has a view.
    void Announce(AgentId item, AgentId source);
    bool IsAnnounced(AgentId item) const;
    void Release(AgentId source);

    void StartPickUp(AgentId item, AgentId picker);
    void FinishPickUps(AgentId picker);

    // Completes pick-ups whose animation never came.
    void Update();
    // Ends all waiting that involves the agent.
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
