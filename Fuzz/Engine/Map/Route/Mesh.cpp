#include "Engine/Map/Route/PeObject.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Path/PathChunks.h"

void FuzzInput(std::span<const std::byte> input) {
    Result<PeObject> mesh = PeLoad(input);
    if (!mesh || !PeIsLoaded(*mesh)) return;
    std::array<AgentPoint, 4> points;
    PeQueryAltitude(*mesh, {30, 30});
    PeWalk(*mesh, {30, 40}, {500, 90}, PATH_WALK_SLIDE, points);
    PeFindPath(*mesh, {30, 150}, {150, 30}, points);
}

std::vector<ByteArray> FuzzSeeds() {
    return {PathContentWriteMesh(
        {0, 0, 192, 192}, [](Coord2f at) { return at.x + at.y < 200; }, [](Coord2f at) { return at.x; })};
}
