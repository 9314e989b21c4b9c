#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Map/PathFixture/PathExercise.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

void FuzzInput(std::span<const std::byte> input) {
    MsProgress progress;
    Result<PathState> path = PathLoad({.rect = {-1536, -1536, 1536, 1536}}, input, progress);
    if (!path) return;
    PathExercise(*path);
    PathBuildTileMap(*path);
}

std::vector<ByteArray> FuzzSeeds() {
    PathScene gate(1);
    gate.startPoints = {{1000, 1000}};
    gate.obstacles = {{{0, 300}, 30}};
    gate.Place(PathContentMakeGate(200, 160, 150, 300), {0, 0, 0});
    return {*gate.BloatPaths(), *PathMakeTown().BloatPaths()};
}
