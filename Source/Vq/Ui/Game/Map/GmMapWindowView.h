// Which part of the map the map window shows, and how it glides after the player.
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapWindowView {
public:
    // Either shows all of the map at a fixed size, in the middle, or zooms and follows.
    explicit CGmMapWindowView(bool showsAll);

    GmMapChart GetChart() const { return {m_center.value, GetZoom(), m_size}; }
    // Where the player's map lies in the world. A map with a picture of its own begins at 0.
    const WorldMapRect& GetPlace() const { return m_place; }
    const RectF& GetBounds() const { return m_bounds; }
    bool ShowsAll() const { return m_showsAll; }
    Coord2f ToMap(Coord2f worldPoint) const { return GmMapWorldToMap(m_place, worldPoint); }
    // The agent that the camera looks at; without one, its last position.
    Coord2f GetFollowedPoint() const { return m_followed; }

    void SetSize(Coord2f size);
    // The zoom is kept for all maps while the character plays.
    void SetZoom(float zoom);
    void AddZoom(float step) { SetZoom(GetZoom() + step); }
    void GlideTo(Coord2f center) { m_center.target = Clamp(center); }
    void JumpTo(Coord2f center);
    void MoveBy(Coord2f way) { JumpTo(m_center.value + way); }

    // The player has dragged the map: it stays there for some seconds.
    void Hold() { m_isHeld = true; }
    void Release() { m_isHeld = false; }
    void Update(float seconds);

private:
    float GetZoom() const;
    Coord2f Clamp(Coord2f center) const;
    Coord2f FindFollowed() const;

    const bool m_showsAll;
    const WorldMapRect m_place;
    const RectF m_bounds;
    Coord2f m_size = {1, 1};
    Coord2f m_followed;
    TSpringDamp<Coord2f> m_center;
    bool m_isHeld = false;
    float m_holdSeconds = 0;
};
