// The server's markers on the compass. Those beyond the disc stand on its rim. On the interactive thread.
//
//     m_markers.Update(disc, m_hoveredMarker);                                          in each frame
//     if (const CharMarker* marker = m_markers.Find(disc, drag.point)) PlaceFlag(marker->point);
#pragma once

#include "Vq/Ui/Game/Chart/GmMapMarkers.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

class CCompassMarkers {
public:
    // To be called when markers or the explored ground have changed.
    void Invalidate() { m_markers.Invalidate(); }
    // `standsOut` is the id of a marker to emphasise. Returns whether the number of models has changed.
    bool Update(const CompassDisc& disc, uint32_t standsOut);
    std::span<const HGrModel> GetModels() const { return m_markers.GetModels(); }

    // The nearest marker within reach of a point of the frame, or null.
    const CharMarker* Find(const CompassDisc& disc, Coord2f framePoint) const;
    // Whether a marker is within the same reach of a point in the world.
    bool HasNear(Coord2f worldPoint) const;

private:
    CGmMapMarkers m_markers{CHAR_MARKER_ON_COMPASS};
    TArray<CGmMapMarkers::Icon> m_icons;
};
