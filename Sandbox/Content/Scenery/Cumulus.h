// Paints heaps of cloud all round the horizon, as a texture of the sky's dome.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"

// Where a place of a dome's texture lies in the sky. The azimuth runs anticlockwise from the east.
struct SkyAngles {
    float azimuth, elevation;

    explicit SkyAngles(Coord2f uv);
    SkyAngles(float azimuth, float elevation) : azimuth(azimuth), elevation(elevation) {}
    Coord3f GetDirection() const;
};

struct CumulusLight {
    Coord3f toSun;
    PaintColor lit, shade;
    PaintColor lining;  // where the sun shines through an edge
    PaintColor haze;    // that far ones fade to
};

// The clouds are the same in any light.
void CumulusPaint(CCanvas& canvas, const CumulusLight& light);
