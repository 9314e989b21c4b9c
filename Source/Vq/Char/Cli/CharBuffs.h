// The buffs that agents maintain on others, the buffs on agents, and a counter that some agents show.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharBuffMsg.h"

class CCharBuffs {
public:
    void Listen(CMsgChannel& channel);
    void Forget(AgentId agent) { m_states.Remove(agent); }
    void Reset() { m_states.Clear(); }

    // Sorted by id. Valid until the next message.
    std::span<const CharBuffSource> GetSources(AgentId agent) const;
    std::span<const CharBuffTarget> GetTargets(AgentId agent) const;
    uint32_t GetCounter(AgentId agent) const;

private:
    static constexpr size_t BUFFS_MAX = 256;  // for each agent

    struct State {
        AgentId agent;
        TSortedArray<CharBuffSource, &CharBuffSource::buffId, BUFFS_MAX> sources;
        TSortedArray<CharBuffTarget, &CharBuffTarget::buffId, BUFFS_MAX> targets;
        uint32_t counter;
    };

    void OnSourceAdd(const CharMsgBuffSourceAdd& message);
    void OnSourceRemove(const CharMsgBuffSourceRemove& message);
    void OnTargetAdd(const CharMsgBuffTargetAdd& message);
    void OnTargetAddTimed(const CharMsgBuffTargetAddTimed& message);
    void OnTargetExtend(const CharMsgBuffTargetExtend& message);
    void OnTargetRemove(const CharMsgBuffTargetRemove& message);
    void OnCounter(const CharMsgCounter& message);

    void AddTarget(AgentId agent, const CharBuffTarget& buff);
    State* FindForServer(const char* operation, AgentId agent, uint32_t buffId);

    TCharByAgent<State> m_states;
};
