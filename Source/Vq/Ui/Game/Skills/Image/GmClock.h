// A dark fan over a skill that recharges. It covers the unit square, and shrinks clockwise from the top.
// Advance allocates nothing.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

class GmClock {
public:
    GmClock();

    // With an infinite time the fan stays whole.
    void Set(float elapsedSeconds, float totalSeconds);
    // Returns whether the recharge is still running.
    bool Advance(float seconds);
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_fan;
    HGrModel m_model;
    float m_elapsed = 0, m_total = 0;
};
