// Which part of a world its map shows: all of it in the overview, a unit of the map for each UI unit when it
// is open, and what lies between on the way.
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapWorldView {
public:
    explicit CGmMapWorldView(uint32_t world);

    GmMapChart GetChart() const;
    const RectF& GetWorld() const { return m_world; }
    // Small worlds are always open.
    bool HasOverview() const { return m_world.Width() > OPEN_SIDE_MAX || m_world.Height() > OPEN_SIDE_MAX; }
    Coord2f GetMiddle() const { return m_world.Center(); }

    void SetSize(Coord2f size);
    // 1 is open, and 0 the overview.
    void SetOpenness(float openness) { m_openness = openness; }
    float GetOpenness() const { return m_openness; }
    void GlideTo(Coord2f center) { m_center.target = Clamp(center); }
    void JumpTo(Coord2f center) { m_center.value = m_center.target = Clamp(center); }
    void MoveBy(Coord2f way) { JumpTo(m_center.value + way); }
    // Whether it has moved.
    bool Update(float seconds);

private:
    static constexpr float OPEN_SIDE_MAX = 2048;

    Coord2f Clamp(Coord2f center) const;

    const RectF m_world;  // where one can go
    Coord2f m_size = {1, 1};
    float m_openness = 1;
    TSpringDamp<Coord2f> m_center;
};
