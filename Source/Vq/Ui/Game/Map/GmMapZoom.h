// The way between the overview of a world and a part of it. Meanwhile the places disappear, and come again as
// the other look has them.
//
//     m_zoom->Begin(true);
//     if (m_zoom->Update(seconds)) SetState(OPEN);                                           in each frame
#pragma once

#include "Vq/Ui/Game/Map/GmMapLocations.h"
#include "Vq/Ui/Game/Map/GmMapWorldView.h"

class CGmMapZoom {
public:
    // All three outlive it. The arrow shows the player.
    CGmMapZoom(CGmMapWorldView& view, CGmMapLocations& locations, FrameId arrow)
        : m_view(view), m_locations(locations), m_arrow(arrow) {}

    void Begin(bool isIn);
    // Whether it has arrived.
    bool Update(float seconds);

private:
    CGmMapWorldView& m_view;
    CGmMapLocations& m_locations;
    const FrameId m_arrow;
    bool m_isIn = false;
    float m_progress = 1;
};
