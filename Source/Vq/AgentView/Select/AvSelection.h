// The player's manual target, his automatic target, and the agent that a panel highlights. Changes go to the
// agents' views, the interface and the server.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"

class CAvManager;
struct AvSettings;

class CAvSelection {
public:
    CAvSelection(CAvManager& manager, const AvSettings& settings)
        : m_manager(manager), m_settings(settings) {}

    AgentId GetTarget() const { return m_targets.GetShown(); }
    AgentId GetManual() const { return m_targets.manual; }
    AgentId GetAuto() const { return m_targets.automatic; }
    AgentId GetSelected() const { return m_selected; }

    // An agent without a view counts as 0. While the views are hidden, nothing changes.
    void SetTargets(AgentId manual, AgentId automatic);
    void SetSelected(AgentId agent);

    // Restores a manual target that had gone out of sight.
    void OnAppear(AgentId agent);
    void OnRemove(AgentId agent, bool mayReturn);
    // Call it after the agent's colour has changed.
    void Refresh(AgentId agent);
    void HideMarkers();
    void ShowMarkers();

    // The player counts as walking towards the automatic target for this time.
    float aimSeconds = 0;

private:
    struct Targets {
        AgentId manual = 0, automatic = 0;

        AgentId GetShown() const { return manual ? manual : automatic; }
        bool operator==(const Targets&) const = default;
    };

    AgentId Check(AgentId agent) const;
    AgentId ChooseAutoMarked() const;
    bool MayRestore(AgentId agent) const;

    CAvManager& m_manager;
    const AvSettings& m_settings;
    Targets m_targets;
    AgentId m_autoMarked = 0;  // the automatic target if it is marked beside a manual one
    AgentId m_selected = 0;
    AgentId m_lost = 0;
    AgentId m_savedManual = 0, m_savedSelected = 0;
};
