// Meshes from a few numbers. All come with normals and with `form` coordinates, so they can be painted as
// they are.
//
//     const Mesh jug = ShapeLathe(OutlineSmooth({{0, 0}, {5, 1}, {7, 8}, {3, 15}, {4, 18}}, 3)) +
//                      ShapeLoft({{At(3, 0, 15), 0.7f}, {At(9, 0, 13), 0.8f}, {At(6, 0, 7), 0.7f}});
#pragma once

#include "Sandbox/Content/Shape/Mesh.h"

// Points in a plane. A closed one goes round from +x towards +y, and doesn't repeat its first point.
using Outline = TArray<Coord2f>;
// Of radius 1. A higher power makes it squarer, a lower one a diamond.
Outline OutlineCircle(uint32_t sides, float power = 2);
// A Catmull-Rom spline through the points, with so many steps from each to the next.
Outline OutlineSmooth(const Outline& points, uint32_t steps, bool isClosed = false);
// The half with x >= 0, from the bottom up, and its mirror image.
Outline OutlineMirrored(const Outline& half);

// Vertices row by row, in that order and without normals yet. Each column and row is as wide in `form` as at
// its widest.
Mesh ShapeGrid(Coord2u cells, const std::function<MeshVertex(uint32_t column, uint32_t row)>& vertexAt);
// Any sheet: the function gives its point for x and y from 0 to 1. Its front is where x turns to y.
Mesh ShapeSurface(Coord2u cells, const std::function<Coord3f(Coord2f)>& point);

// Edges sharper than this stay edges.
constexpr float SHAPE_CREASE = 0.9f;

// A profile of radii and heights, from the bottom up, turned round the vertical.
Mesh ShapeLathe(const Outline& profile, uint32_t sides = 12, float creaseRadians = SHAPE_CREASE);

// A cross-section along a path.
struct LoftRadius {
    float across, deep;  // scale the section's x and y

    LoftRadius(float both) : across(both), deep(both) {}
    LoftRadius(float x, float y) : across(x), deep(y) {}
};
struct LoftRing {
    Coord3f at;
    LoftRadius radius;  // 0 at an end makes a tip
    MeshBones bones = {};
    float twistRadians = 0;
};
struct LoftStyle {
    Outline section = OutlineCircle(8);
    uint32_t steps = 1;       // from each ring to the next; with more the path is a spline through them
    Coord3f across = AXIS_X;  // where the section's x points at the first ring; it is carried along untwisted
    bool isCapped = true;
    float creaseRadians = SHAPE_CREASE;
};
Mesh ShapeLoft(const TArray<LoftRing>& rings, const LoftStyle& style = {});

// A slab that stands upright: the outline's x and y are x and height, and it is as thick in y, half to each
// side. The bevel cuts both rims.
Mesh ShapeExtrude(const Outline& outline, float thickness, float bevel = 0);

// About the origin.
Mesh ShapeBall(const Coord3f& radii, uint32_t sides = 12);
Mesh ShapeTorus(float radius, float thickness, uint32_t sides = 12, uint32_t tubeSides = 6);  // lying flat
// Standing on the ground.
Mesh ShapeBox(const Coord3f& size, float bevel = 0);
// Upright on the ground and facing +y, with a whole texture on it: for leaves, flames and glows.
Mesh ShapeCard(float width, float height);
