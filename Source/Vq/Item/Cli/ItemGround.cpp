#include "Vq/Item/Cli/ItemGround.h"

#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Item/Cli/ItemContext.h"
#include "Vq/Protocol/AgentDefs.h"

void ItemAgent::OnAgentNotify(const AgentNotify& notify) {
    if (!PropContextGet()->Has(PROP_SLOT_ITEM)) return;
    if (notify.code == NOTIFY_CREATE) ItemContextGet().ground.OnAgentCreated(item, notify.targetAgent);
    if (notify.code == NOTIFY_DESTROY) ItemContextGet().ground.OnAgentDestroyed(item, notify.targetAgent);
}

CItemGround::CItemGround(CItemTable& items) : m_items(items) {
    AgentRegisterDef(VQ_AGENTDEF_ITEM,
                     [](AgentId, ItemId item) { return std::make_unique<ItemAgent>(item); });
}

void CItemGround::Assign(Item& item, AgentId owner, uint32_t durationMs) {
    Unassign(item);
    const auto expire = [this, id = item.id](uint32_t, uint32_t) { Unassign(m_items.Get(id)); };
    Assignment& assignment = m_assignments.try_emplace(item.id, owner, expire).first->second;
    if (item.agent) AvItemSetOwner(item.agent, owner);
    assignment.timer.Set(0, durationMs);
}

void CItemGround::Unassign(const Item& item) {
    if (m_assignments.erase(item.id) && item.agent) AvItemSetOwner(item.agent, 0);
}

void CItemGround::PickUp(Item& item, AgentId picker) {
    Unassign(item);
    item.data.flags &= ~ITEM_FLAG_NO_GROUND_MARKER;
    if (item.agent) AvItemPickUp(item.agent, picker);
}

void CItemGround::Forget(const Item& item) {
    Unassign(item);
    if (item.agent) AvItemRemove(item.agent);
}

void CItemGround::OnAgentCreated(ItemId id, AgentId agent) {
    Item* item = m_items.Expect(id);
    if (!item) return;
    // An item has only one agent.
    if (item->agent && item->agent != agent) AvItemRemove(item->agent);
    item->agent = agent;
    AvCreateItem(agent, id);
    if (const auto found = m_assignments.find(id); found != m_assignments.end())
        AvItemSetOwner(agent, found->second.owner);
}

void CItemGround::OnAgentDestroyed(ItemId id, AgentId agent) {
    if (Item* item = m_items.Find(id); item && item->agent == agent) item->agent = 0;
    AvItemRemove(agent);
}
