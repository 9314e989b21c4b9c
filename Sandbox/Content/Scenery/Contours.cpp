// Marching squares over the terrain's tiles.
#include "Sandbox/Content/Scenery/Contours.h"

#include <map>
#include <set>
#include <tuple>

#include "Engine/Map/Base/CellWindow.h"

namespace {

// An edge of a tile, from its lower to its higher sample.
struct Crossing {
    Coord2i low, high;

    bool operator<(const Crossing& other) const {
        return std::tie(low.x, low.y, high.x, high.y) <
               std::tie(other.low.x, other.low.y, other.high.x, other.high.y);
    }
};

// Maps each crossing to the next one, with the lower ground on the left.
std::map<Crossing, Crossing> FindSteps(const TrnGround& ground, float z) {
    constexpr Coord2i anticlockwise[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    std::map<Crossing, Crossing> steps;
    MapForEachCell({0, 0, ground.dims.x, ground.dims.y}, [&](Coord2i tile) {
        const auto corner = [&](size_t i) { return tile + anticlockwise[i % 4]; };
        const auto isLow = [&](size_t i) { return ground.heights[corner(i)] > z; };
        for (size_t i = 0; i < 4; ++i) {
            if (!isLow(i) || isLow(i + 1)) continue;
            size_t lastHigh = i + 1;
            while (!isLow(lastHigh + 1)) ++lastHigh;
            steps[{corner(i), corner(i + 1)}] = {corner(lastHigh + 1), corner(lastHigh)};
        }
    });
    return steps;
}

Coord2f GetPoint(const TrnGround& ground, const Crossing& crossing, float z) {
    const Coord3f low = ground.GetPosition(crossing.low), high = ground.GetPosition(crossing.high);
    const Coord3f at = low + (high - low) * ((z - low.z) / (high.z - low.z));
    return {at.x, at.y};
}

}  // namespace

TArray<Contour> ContoursTrace(const TrnGround& ground, float z) {
    std::map<Crossing, Crossing> steps = FindSteps(ground, z);
    TArray<Contour> contours;
    const auto follow = [&](Crossing at, bool isLoop) {
        Contour& contour = contours.Emplace(Contour{{}, isLoop});
        while (const auto step = steps.extract(at)) {
            contour.points.Add(GetPoint(ground, at, z));
            at = step.mapped();
        }
    };

    // First the lines that enter at the map's edge. All others are loops.
    std::set<Crossing> starts;
    for (const auto& [from, to] : steps) starts.insert(from);
    for (const auto& [from, to] : steps) starts.erase(to);
    for (const Crossing& start : starts) follow(start, false);
    while (!steps.empty()) follow(steps.begin()->first, true);
    return contours;
}
