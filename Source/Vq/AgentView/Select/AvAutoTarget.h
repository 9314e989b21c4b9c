// Chooses the automatic target: an agent that the player faces or walks towards, or the nearest one.
#pragma once

#include "Vq/AgentView/Select/AvSelection.h"

class CAvAutoTarget {
public:
    CAvAutoTarget(CAvManager& manager, CAvSelection& selection, const AvSettings& settings)
        : m_manager(manager), m_selection(selection), m_settings(settings) {}

    void SetFacing(bool isOn) { SetOption(m_choosesFaced, isOn); }
    void SetNearest(bool isOn) { SetOption(m_choosesNearest, isOn); }
    void SetWalkDirection(Coord2f direction);
    void Update(float seconds);

private:
    struct Choice {
        AgentId agent = 0;
        float score = 0;
        float aim = 0;  // 1 for an agent straight ahead
    };

    void SetOption(bool& option, bool isOn);
    void Choose(float seconds);
    void ChooseByCamera();
    void ChooseByWalk(float seconds);
    bool IsManualTargetNear() const;
    Choice FindAhead(Coord2f direction) const;
    AgentId FindNearest() const;
    void ScoreClose(uint32_t filter, Choice& best) const;
    void Switch(AgentId manual, AgentId automatic);

    CAvManager& m_manager;
    CAvSelection& m_selection;
    const AvSettings& m_settings;
    bool m_choosesFaced = false, m_choosesNearest = false;
    Coord2f m_walkDirection{};
    bool m_isWalking = false;
    bool m_skipsFrame = false;
    float m_skippedSeconds = 0;
    float m_boostSeconds = 0;  // while it lasts, a new target is favoured, so that the choice doesn't flicker
};
