// The wipe over a skill that recharges: a dark fan over the unit square, which shrinks clockwise from the
// top. Advancing it allocates nothing.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

class GmClock {
public:
    GmClock();

    // An infinite time keeps it whole.
    void Set(float elapsedSeconds, float totalSeconds);
    // Returns whether it still runs.
    bool Advance(float seconds);
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_fan;
    HGrModel m_model;
    float m_elapsed = 0, m_total = 0;
};
