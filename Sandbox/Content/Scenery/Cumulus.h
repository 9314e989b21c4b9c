// Paints cumulus clouds all around the horizon, as a texture for the sky's dome.
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"

// The direction of a position in a dome's texture. The azimuth is anticlockwise from the east.
struct SkyAngles {
    float azimuth, elevation;

    explicit SkyAngles(Coord2f uv);
    SkyAngles(float azimuth, float elevation) : azimuth(azimuth), elevation(elevation) {}
    Coord3f GetDirection() const;
};

struct CumulusLight {
    Coord3f toSun;
    PaintColor lit, shade;
    PaintColor lining;  // colour of edges that the sun shines through
    PaintColor haze;    // colour to which distant clouds fade
};

// The shapes of the clouds don't depend on the light.
void CumulusPaint(CCanvas& canvas, const CumulusLight& light);
