#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

void FuzzInput(std::span<const std::byte> input) {
    Result<StSight> sight = StLoad(input);
    if (!sight) return;
    StSetEnabled(*sight, TOWN_GATE, 1);
    for (const float radius : {0.0f, 20.0f})
        for (const float x : {-1200.0f, 0.0f, 900.0f})
            StQuery(*sight, {x, -1500, -60}, {-x, 1500, -60}, ST_FLAG_SIGHT, radius);
}

std::vector<ByteArray> FuzzSeeds() { return {PathMakeTown().BloatSight()}; }
