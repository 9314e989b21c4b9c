// Builds paths and sight of a large map, and asks the latter.

#include "Benchmarks/Bench.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

int main() {
    constexpr int PROPS = 10'000, START_POINTS = 20, QUERIES = 10'000;
    PathScene scene(16);
    scene.SetHeights([](Coord2f at) {
        return -200 - 160 * std::sin(at.x / 700) * std::sin(at.y / 900) - 130 * std::sin((at.x + at.y) / 410);
    });
    CRandom random(1);
    const auto pick = [&](float reach) {
        return Coord3f{reach * (2 * random.GetFloat() - 1), reach * (2 * random.GetFloat() - 1), 0};
    };
    const float half = scene.params.rect.x1 - 1000;
    CPathShape house;
    house.AddBox({-90, -60, 90, 60}, 200);
    for (int i = 0; i < PROPS; ++i) scene.Place(house, pick(half), 7 * random.GetFloat());
    while (scene.startPoints.Count() < START_POINTS) scene.startPoints.Add({pick(half).x, pick(half).y});

    ByteArray paths, solids;
    BenchReport("Build the paths of 16 x 16 chunks with 10,000 props",
                BenchSeconds([&] { paths = *scene.BloatPaths(); }) * 1e3, "ms");
    BenchReport("Build their sight", BenchSeconds([&] { solids = scene.BloatSight(); }) * 1e3, "ms");
    MsProgress progress;
    BenchReport(
        "Load both",
        BenchSeconds([&] { ASSERT(PathLoad(scene.params, paths, progress) && StLoad(solids)); }) * 1e3, "ms");

    StSight sight = *StLoad(solids);
    TArray<std::array<Coord3f, 2>> segments;
    while (segments.Count() < QUERIES) {
        const Coord3f start = pick(half) + Coord3f{0, 0, -70};
        segments.Add({start, start + pick(1000)});
    }
    for (const float radius : {0.0f, 20.0f}) {
        const double seconds = BenchSeconds([&] {
            for (const auto& [start, end] : segments) BenchKeep(StQuery(sight, start, end, 0, radius));
        });
        BenchReport(StrPrintf("Sight over up to 1,400 units, radius %g", radius), seconds / QUERIES * 1e6,
                    "us");
    }
}
