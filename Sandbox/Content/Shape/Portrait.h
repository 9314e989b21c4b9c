// A small picture of a mesh for the interface: lit from the upper left, with an outline, on a transparent
// background.
//
//     const Portrait icon = PortraitPaintItem(sword.GetMesh().Turned(AXIS_FORWARD, 0.8f), sword.Bake());
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Shape/Mesh.h"

struct Portrait {
    CCanvas picture;
    CCanvas mask;  // white, with the texture's alpha
};
// Shows the mesh from the front, as large as possible.
Portrait PortraitPaint(const Mesh& mesh, const CCanvas& texture, Coord2u dims);
// In the part of an item's picture that its slot leaves free.
Portrait PortraitPaintItem(const Mesh& mesh, const CCanvas& texture);
