// The shorelines that waves follow.
#include "Sandbox/Content/Scenery/Contours.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"

namespace {

// Slightly up the beach, so that there is no gap between the waves and the sand.
constexpr float EDGE_Z = -2;
constexpr size_t POINTS_MIN = 10;  // puddles have no waves
constexpr ShoreChainHeader WAVES = {.flags = 0, .z = -2, .opacity = 0.9f, .frequency = 0.14f};

// Removes points that are too close together, and cuts the corners.
TArray<Coord2f> Smooth(std::span<const Coord2f> points, bool isLoop) {
    TArray<Coord2f> spaced, smooth;
    for (const Coord2f point : points)
        if (spaced.IsEmpty() || MathLength(point - spaced.Top()) > XY_DIST / 2) spaced.Add(point);
    for (size_t i = 0; i + !isLoop < spaced.Count(); ++i)
        for (const float part : {0.25f, 0.75f})
            smooth.Add(spaced[i] + (spaced[(i + 1) % spaced.Count()] - spaced[i]) * part);
    return smooth;
}

}  // namespace

TArray<ShoreChain> SceneryTraceShores(const TrnGround& ground) {
    TArray<ShoreChain> chains;
    for (const Contour& edge : ContoursTrace(ground, EDGE_Z)) {
        ShoreChain chain = {WAVES, Smooth(edge.points, edge.isLoop), 0};
        if (edge.isLoop) chain.flags |= SHORE_FLAG_LOOP;
        if (chain.points.Count() >= POINTS_MIN) chains.Add(std::move(chain));
    }
    return chains;
}
