// A context's agents: both worlds, and what stands between them and around them. For the files of this
// folder.
#pragma once

#include <array>

#include "Engine/Agent/AgentNotifier.h"
#include "Engine/Agent/AgentRate.h"
#include "Engine/Agent/AgentTrack.h"

struct AgentContext;

// Only the track hears of the server's movements.
class CAgentSyncObserver : public IAgentObserver {
public:
    explicit CAgentSyncObserver(AgentContext& context) : m_context(context) {}
    void OnMovementChange(CAgent& agent) override;
    void OnSettled() override;

protected:
    AgentContext& m_context;
};

// How the predicted ones end is what modules are told.
class CAgentPredictedObserver final : public CAgentSyncObserver {
public:
    using CAgentSyncObserver::CAgentSyncObserver;
    void OnMovementChange(CAgent& agent) override;
    void OnMoveDone(CAgent& agent, const CAgent* touched) override;
    void OnMoveStopped(CAgent& agent) override;
    void OnRotateDone(CAgent& agent) override;
    void OnRotateStopped(CAgent& agent) override;

private:
    void Post(EAgentNotify code, const CAgent& agent, uint32_t CAgentNotifier::Client::*cookie,
              const CAgent* source = nullptr);
};

struct AgentContext {
    CAgentSyncObserver syncObserver{*this};
    CAgentPredictedObserver predictedObserver{*this};
    CAgentWorld sync{syncObserver};
    CAgentWorld predicted{predictedObserver};
    CAgentTrack track{sync, predicted};
    CAgentRate rate;
    CAgentNotifier notifier{[this](AgentId agent) { Delete(agent); }};
    std::array<AgentClassFactory, AGENT_MAX_DEF_COUNT> factories;
    IMsgConn* conn = nullptr;
    bool syncWarningOff = false;

    void Create(const AgentMsgCreate& description);
    // The agent stays, out of both worlds, until its object has been told.
    void Remove(AgentId agent);
    void Delete(AgentId agent);
};

AgentContext& AgentContextGet();
void AgentChannelRegister();
