// Follows the water's edge through the terrain's tiles: marching squares.

#include <set>

#include "Sandbox/Content/Scenery/SceneryWriters.h"

namespace {

// The line runs a little up the beach, so that no gap opens between it and the sand.
constexpr float EDGE_Z = -2;
constexpr size_t POINTS_MIN = 10;  // puddles have no waves
constexpr ShoreChainHeader WAVES = {.flags = 0, .z = -2, .opacity = 0.9f, .frequency = 0.14f};

// A tile's side, from its wet to its dry sample.
struct Crossing {
    Coord2i wet, dry;

    bool operator<(const Crossing& other) const {
        return std::tie(wet.x, wet.y, dry.x, dry.y) <
               std::tie(other.wet.x, other.wet.y, other.dry.x, other.dry.y);
    }
};

// From each crossing to the next one, with the water on the left.
std::map<Crossing, Crossing> FindSteps(const TrnGround& ground) {
    constexpr Coord2i anticlockwise[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    std::map<Crossing, Crossing> steps;
    MapForEachCell({0, 0, ground.dims.x, ground.dims.y}, [&](Coord2i tile) {
        const auto corner = [&](size_t i) { return tile + anticlockwise[i % 4]; };
        const auto isWet = [&](size_t i) { return ground.heights[corner(i)] > EDGE_Z; };
        for (size_t i = 0; i < 4; ++i) {
            if (!isWet(i) || isWet(i + 1)) continue;
            size_t lastDry = i + 1;
            while (!isWet(lastDry + 1)) ++lastDry;
            steps[{corner(i), corner(i + 1)}] = {corner(lastDry + 1), corner(lastDry)};
        }
    });
    return steps;
}

Coord2f GetPoint(const TrnGround& ground, const Crossing& crossing) {
    const Coord3f wet = ground.GetPosition(crossing.wet), dry = ground.GetPosition(crossing.dry);
    const Coord3f at = wet + (dry - wet) * ((EDGE_Z - wet.z) / (dry.z - wet.z));
    return {at.x, at.y};
}

// Drops points that crowd each other, and cuts the corners.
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
    std::map<Crossing, Crossing> steps = FindSteps(ground);
    TArray<ShoreChain> chains;
    const auto follow = [&](Crossing at, bool isLoop) {
        TArray<Coord2f> points;
        while (const auto step = steps.extract(at)) {
            points.Add(GetPoint(ground, at));
            at = step.mapped();
        }
        ShoreChain chain = {WAVES, Smooth(points, isLoop), 0};
        if (isLoop) chain.flags |= SHORE_FLAG_LOOP;
        if (chain.points.Count() >= POINTS_MIN) chains.Add(std::move(chain));
    };

    // First those that come in over the map's edge. What is left are loops.
    std::set<Crossing> starts;
    for (const auto& [from, to] : steps) starts.insert(from);
    for (const auto& [from, to] : steps) starts.erase(to);
    for (const Crossing& start : starts) follow(start, false);
    while (!steps.empty()) follow(steps.begin()->first, true);
    return chains;
}
