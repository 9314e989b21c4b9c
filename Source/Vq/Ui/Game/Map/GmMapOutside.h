// The map of an area that isn't part of the world's picture: a window on the world map, beside the place
// through which one enters the area.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapOutside {
public:
    // `frame` shows the world. The window becomes its child.
    CGmMapOutside(FrameId frame, uint32_t childCode, const RectF& world);

    // Whether the player is in such an area.
    bool IsThere() const { return m_entrance.has_value(); }
    FrameId GetWindow() const;
    void Open() const;
    void Place(const GmMapChart& chart) const;
    Coord2f GetMiddle() const;

private:
    RectF GetArea() const;

    const FrameId m_frame;
    const uint32_t m_childCode;
    const RectF m_world;
    std::optional<Coord2f> m_entrance;
};
