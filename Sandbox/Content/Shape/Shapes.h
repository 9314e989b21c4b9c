// Meshes from a few numbers. All have normals and `form` coordinates, so they are ready for painting.
//
//     const Mesh jug = ShapeLathe(OutlineSmooth({{0, 0}, {5, 1}, {7, 8}, {3, 15}, {4, 18}}, 3)) +
//                      ShapeLoft({{At(3, 0, 15), 0.7f}, {At(9, 0, 13), 0.8f}, {At(6, 0, 7), 0.7f}});
#pragma once

#include "Sandbox/Content/Shape/Mesh.h"

// Points in a plane. A closed outline goes from +x towards +y, and doesn't repeat its first point.
using Outline = TArray<Coord2f>;
// A circle with radius 1. A higher power makes it more square, a lower one more like a diamond.
Outline OutlineCircle(uint32_t sides, float power = 2);
// A Catmull–Rom spline through the points, with `steps` steps between two of them.
Outline OutlineSmooth(const Outline& points, uint32_t steps, bool isClosed = false);
// Adds the mirror image to a half with x >= 0, which is ordered from bottom to top.
Outline OutlineMirrored(const Outline& half);

// A grid of vertices, row by row, without normals. In `form`, each column and row has its greatest width.
Mesh ShapeGrid(Coord2u cells, const std::function<MeshVertex(uint32_t column, uint32_t row)>& vertexAt);
// A surface from a function that returns the point for x and y from 0 to 1. Its front is where x turns to y.
Mesh ShapeSurface(Coord2u cells, const std::function<Coord3f(Coord2f)>& point);

// Edges with a larger angle stay sharp.
constexpr float SHAPE_CREASE = 0.9f;

// A profile of radii and heights, from bottom to top, rotated around the vertical axis.
Mesh ShapeLathe(const Outline& profile, uint32_t sides = 12, float creaseRadians = SHAPE_CREASE);

// The radii of a cross-section in a loft.
struct LoftRadius {
    float across, deep;  // scale the section's x and y

    LoftRadius(float both) : across(both), deep(both) {}
    LoftRadius(float x, float y) : across(x), deep(y) {}
};
struct LoftRing {
    Coord3f at;
    LoftRadius radius;  // 0 at an end makes a point
    MeshBones bones = {};
    float twistRadians = 0;
};
struct LoftStyle {
    Outline section = OutlineCircle(8);
    uint32_t steps = 1;       // between two rings; more than 1 makes the path a spline
    Coord3f across = AXIS_X;  // direction of the section's x at the first ring; follows the path untwisted
    bool isCapped = true;
    float creaseRadians = SHAPE_CREASE;
};
Mesh ShapeLoft(const TArray<LoftRing>& rings, const LoftStyle& style = {});

// An upright plate. The outline's x and y are x and height. The thickness is along y, half on each side. The
// bevel applies to both edges.
Mesh ShapeExtrude(const Outline& outline, float thickness, float bevel = 0);

// Centred at the origin.
Mesh ShapeBall(const Coord3f& radii, uint32_t sides = 12);
Mesh ShapeTorus(float radius, float thickness, uint32_t sides = 12, uint32_t tubeSides = 6);  // horizontal
// Stands on the ground.
Mesh ShapeBox(const Coord3f& size, float bevel = 0);
// An upright card on the ground that faces +y and shows a whole texture: for leaves, flames and glows.
Mesh ShapeCard(float width, float height);
