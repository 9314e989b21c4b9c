// The player's map where it isn't part of the world's picture, but lies below its edge: in a window beside
// the place through which one enters it.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

class CGmMapOutside {
public:
    // The window is a child of that frame, which shows the world.
    CGmMapOutside(FrameId frame, uint32_t childCode, const RectF& world);

    // Whether the player is in such a place.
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
