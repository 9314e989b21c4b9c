// The track between the two worlds: client-side prediction and its reconciliation with the server.
//
// For most agents it keeps the server's movements, and steers the predicted twin along them. For one that the
// client controls it keeps the predicted movements instead, and holds each of the server's against them. The
// server is a round trip behind, so it is enough that it walks where the prediction has been.
#pragma once

#include "Engine/Agent/AgentHistory.h"
#include "Engine/Agent/World/AgentWorld.h"

class CAgentTrack {
public:
    CAgentTrack(CAgentWorld& sync, CAgentWorld& predicted) : m_sync(sync), m_predicted(predicted) {}

    void AddAgent(AgentId agent);
    // Returns whether it was the last one.
    bool RemoveAgent(AgentId agent);

    void SetControlled(AgentId agent);
    void EndControl(AgentId agent);
    // The player keeps his heading even between his walks.
    bool OwnsHeading(AgentId agent) const {
        return m_states[agent].clientControlled || agent == m_lastControlledAgent;
    }

    void OnSyncMovement(const CAgent& agent);
    void OnPredictedMovement(const CAgent& agent);
    // Once a frame, before the predicted world advances.
    void Step();
    void Resync();
    // Before both clocks are set to this time.
    void ShiftTo(uint32_t timeMs);

    // For tests and measurements.
    uint32_t GetResyncCount() const { return m_resyncCount; }
    size_t CountNodes() const;

private:
    struct State {
        bool clientControlled = false;
        CAgentHistory history;
    };

    bool AgreesWithPrediction(const CAgent& agent);
    void Steer(CAgent& agent, CAgentHistory& history);

    CAgentWorld& m_sync;
    CAgentWorld& m_predicted;
    TArray<State> m_states;  // by agent
    uint32_t m_agentCount = 0;
    AgentId m_lastControlledAgent = 0;
    uint32_t m_resyncCount = 0;
};
