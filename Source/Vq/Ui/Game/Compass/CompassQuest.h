// The active quest on the compass: a star that turns at its goal, or a pointer on the rim while the goal is
// farther away. On the interactive thread.
#pragma once

#include <optional>

#include "Vq/Ui/Game/Chart/GmMapQuads.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

class CCompassQuest {
public:
    CCompassQuest();

    // Returns the sign's place in the frame; nothing without a quest that has a goal.
    std::optional<Coord2f> Update(const CompassDisc& disc, float seconds);
    const HGrModel& GetModel() const { return m_quads.GetModel(); }

private:
    CGmMapQuads m_quads;
    float m_turns = 0;
};
