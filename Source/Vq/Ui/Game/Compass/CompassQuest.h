// A quest's goal on the compass: a star that turns there, or a pointer on the rim while it is farther away.
// On the interactive thread.
#pragma once

#include <optional>

#include "Vq/Ui/Game/Chart/GmMapQuads.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

struct CharQuest;

class CCompassQuest {
public:
    CCompassQuest();  // shows the active quest

    void Show(const CharQuest& quest);
    void Clear() { m_goal.reset(); }
    uint32_t GetId() const { return m_id; }  // of the quest that has been shown last

    // Returns the sign's place in the frame; nothing without a quest that has a goal.
    std::optional<Coord2f> Update(const CompassDisc& disc, float seconds);
    const HGrModel& GetModel() const { return m_quads.GetModel(); }

private:
    CGmMapQuads m_quads;
    uint32_t m_id = 0;
    std::optional<Coord2f> m_goal;
    float m_turns = 0;
};
