// The client's data for each agent of VQ_AGENTDEF_CHAR: class, equipment and walking. Owned by the agent,
// which may outlive a game and the character client.
//
//     if (CCharacter* character = CharFind(agent)) character->walker.Face(other);
#pragma once

#include "Vq/Char/Cli/World/CharWalker.h"
#include "Vq/Protocol/CharClassMsg.h"

struct CharContext;

class CCharacter final : public IAgentObject {
public:
    CCharacter(AgentId agent, uint32_t classId, uint32_t status)
        : walker(agent, status), m_agent(agent), m_classId(classId) {}

    AgentId GetAgent() const { return m_agent; }
    uint32_t GetClassId() const { return m_classId; }
    uint32_t GetShownClassId() const { return m_transform ? m_transform : m_classId; }
    // 0 restores the character's own class.
    void Transform(uint32_t classId);

    uint32_t GetItem(uint32_t slot) const { return m_items[slot]; }
    uint32_t GetBundle() const { return m_holdsBundle ? m_items[ITEM_EQUIP_PRIMARY_HAND] : 0; }
    void Equip(uint32_t slot, uint32_t item);

    // Whether it is a player's character, or listed by a party.
    bool IsContestant() const { return m_isContestant; }

    CCharWalker walker;
    uint32_t hiddenComposites = 0;  // a bit for each composite of the class

private:
    void OnAgentNotify(const AgentNotify& notify) override;
    void OnCreate(CharContext& chars);
    void OnDestroy(CharContext& chars);
    void OnControl(CharContext& chars, uint32_t bits);
    bool TakeControl(CharContext& chars);

    const AgentId m_agent;
    const uint32_t m_classId;
    uint32_t m_transform = 0;
    std::array<uint32_t, ITEM_EQUIP_SLOTS> m_items = {};
    // Auras of the character's costumes. Stored, since the item may be gone before it is taken off.
    std::array<std::optional<uint32_t>, 2> m_auras;
    bool m_holdsBundle = false, m_isContestant = false, m_isHenchman = false;
};

// Null if the agent is of another kind, or doesn't exist.
CCharacter* CharFind(AgentId agent);
