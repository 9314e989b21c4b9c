// A small picture of a mesh, for the interface: lit from the upper left, outlined, on a clear ground.
//
//     const Portrait icon = PortraitPaint(sword.GetMesh().Turned(AXIS_FORWARD, 0.8f), sword.Bake(), {64, 64});
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Shape/Mesh.h"

struct Portrait {
    CCanvas picture;
    CCanvas mask;  // white, with the texture's alpha
};
// From the front, as large as it fits.
Portrait PortraitPaint(const Mesh& mesh, const CCanvas& texture, Coord2u dims);
