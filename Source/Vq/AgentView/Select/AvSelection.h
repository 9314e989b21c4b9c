// Three agents are kept apart: the target that the player chose, the one that was chosen for him, and the one
// that a panel points at. Their views show it, and the interface and the server are told.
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

    // An agent without a view counts as none. Nothing changes while the views are hidden.
    void SetTargets(AgentId manual, AgentId automatic);
    void SetSelected(AgentId agent);

    // A character that went out of sight as the manual target becomes that again.
    void OnAppear(AgentId agent);
    void OnRemove(AgentId agent, bool mayReturn);
    // After its colour has changed.
    void Refresh(AgentId agent);
    void HideMarkers();
    void ShowMarkers();

    // For how much longer the player counts as walking towards the automatic target.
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
    AgentId m_autoMarked = 0;  // the automatic target, where it is shown beside a manual one
    AgentId m_selected = 0;
    AgentId m_lost = 0;
    AgentId m_savedManual = 0, m_savedSelected = 0;
};
