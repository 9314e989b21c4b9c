// The quest's sign on the compass: a star that turns where the quest is, and a pointer on the rim while that
// is farther away. On the interactive thread.
#pragma once

#include <optional>

#include "Vq/Ui/Game/Chart/GmMapQuads.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

class CCompassQuest {
public:
    CCompassQuest();

    // Returns where it stands; nothing without a quest that leads somewhere.
    std::optional<Coord2f> Update(const CompassDisc& disc, float seconds);
    const HGrModel& GetModel() const { return m_quads.GetModel(); }

private:
    CGmMapQuads m_quads;
    float m_turns = 0;
};
