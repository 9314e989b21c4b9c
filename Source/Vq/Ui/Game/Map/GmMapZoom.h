// The zoom between the overview of a world and a part of it. The places fade out, and come back in their
// other size.
//
//     m_zoom->Begin(true);
//     if (m_zoom->Update(seconds)) SetState(OPEN);                                           in each frame
#pragma once

#include "Vq/Ui/Game/Map/GmMapLocations.h"
#include "Vq/Ui/Game/Map/GmMapWorldView.h"

class CGmMapZoom {
public:
    // View, locations and arrow must outlive this object. The arrow shows the player.
    CGmMapZoom(CGmMapWorldView& view, CGmMapLocations& locations, FrameId arrow)
        : m_view(view), m_locations(locations), m_arrow(arrow) {}

    void Begin(bool isIn);
    // Returns whether the zoom has arrived.
    bool Update(float seconds);

private:
    CGmMapWorldView& m_view;
    CGmMapLocations& m_locations;
    const FrameId m_arrow;
    bool m_isIn = false;
    float m_progress = 1;
};
