// Which part of a world the world map shows. The overview shows all of it; when open, a unit of the map is a
// UI unit. Zooming blends the two.
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapWorldView {
public:
    explicit CGmMapWorldView(uint32_t world);

    GmMapChart GetChart() const;
    const RectF& GetWorld() const { return m_world; }
    // Small worlds have no overview, and are always open.
    bool HasOverview() const { return m_world.Width() > OPEN_SIDE_MAX || m_world.Height() > OPEN_SIDE_MAX; }
    Coord2f GetMiddle() const { return m_world.Center(); }

    void SetSize(Coord2f size);
    // From 0, the overview, to 1, open.
    void SetOpenness(float openness) { m_openness = openness; }
    float GetOpenness() const { return m_openness; }
    void GlideTo(Coord2f center) { m_center.target = Clamp(center); }
    void JumpTo(Coord2f center) { m_center.value = m_center.target = Clamp(center); }
    void MoveBy(Coord2f way) { JumpTo(m_center.value + way); }
    // Returns whether the view has moved.
    bool Update(float seconds);

private:
    static constexpr float OPEN_SIDE_MAX = 2048;

    Coord2f Clamp(Coord2f center) const;

    const RectF m_world;  // where one can go
    Coord2f m_size = {1, 1};
    float m_openness = 1;
    TSpringDamp<Coord2f> m_center;
};
