// Items that lie on the ground: their agents, and the players they are reserved for.
#pragma once

#include "Engine/Agent/Agent.h"
#include "Vq/Item/Cli/ItemTable.h"
#include "Vq/Item/Cli/ItemTimer.h"

// The object of an item's agent. It may outlive its item, and even the item client.
struct ItemAgent final : IAgentObject {
    explicit ItemAgent(ItemId id) : item(id) {}
    void OnAgentNotify(const AgentNotify& notify) override;

    const ItemId item;
};

class CItemGround {
public:
    explicit CItemGround(CItemTable& items);

    void Assign(Item& item, AgentId owner, uint32_t durationMs);
    void Unassign(const Item& item);
    void PickUp(Item& item, AgentId picker);
    // Call it before the item is deleted.
    void Forget(const Item& item);
    void Reset() { m_assignments.clear(); }

    void OnAgentCreated(ItemId id, AgentId agent);
    void OnAgentDestroyed(ItemId id, AgentId agent);

private:
    struct Assignment {
        Assignment(AgentId agent, CItemTimer::Function onExpiry) : owner(agent), timer(std::move(onExpiry)) {}

        AgentId owner;
        CItemTimer timer;
    };

    CItemTable& m_items;
    std::unordered_map<ItemId, Assignment> m_assignments;
};
