// Runs from a meadow through a wood, and times the ground cover alone. The device draws nothing.

#include "Benchmarks/Bench.h"
#include "Engine/Map/MapRecord.h"
#include "Sandbox/Content/Places/Places.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Engine/Map/Zones/Fixture/CoverFixture.h"

namespace {

constexpr float SECONDS = 1 / 60.0f, RUNNING_SPEED = 288;

// Takes the cover out of the map, so that it can be moved on by itself.
ZonesPtr TakeCover() {
    MapRecord& map = IMapGet();
    ZonesPtr cover = std::exchange(map.zones, ZnCreate({}, 0));
    ZnSetTerrain(*map.zones, *map.terrain);
    return cover;
}

struct Run {
    TArray<double> times;  // of each frame
    size_t mostTufts = 0, mostProps = 0;
};

Run RunOnce(CMapStage& stage) {
    constexpr Coord2f FROM = {-5400, -1500}, TO = {4500, -3300};
    MapDestroy();
    MapCreate(PLACES[PLACE_COUNTRY].fileId);
    GrTextureFinishLoads();
    const ZonesPtr cover = TakeCover();

    const float way = MathLength(TO - FROM);
    Run run;
    TArray<HGrModel> models;
    for (uint32_t frame = 0; RUNNING_SPEED * SECONDS * float(frame) < way; ++frame) {
        const auto getPoint = [&](float ahead, float height) {
            const Coord2f at = FROM + (TO - FROM) * ((RUNNING_SPEED * SECONDS * float(frame) + ahead) / way);
            return Coord3f{at.x, at.y, std::min(MapGetTerrainAltitude(at), 0.0f) - height};
        };
        const MapCamera camera = {getPoint(-500, 250), getPoint(0, 60)};
        stage.Collect(camera, SECONDS);
        run.times.Add(BenchSecondsOnce([&] {
            models.Clear();
            ZnUpdate(*cover, camera.position, camera.target, IMapGet().vis->GetBits());
            for (const EMapVisType view : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION})
                ZnGetRenderModels(*cover, view, SECONDS, 1, frame, models);
        }));
        if (frame % 500) continue;
        size_t props = 0;
        ZnVisitProps(*cover, [&](const ZnProp&, uint8_t) { ++props; });
        run.mostProps = std::max(run.mostProps, props);
        run.mostTufts = std::max(run.mostTufts, ZnCountTufts(*cover));
    }
    run.times.RemoveAt(0);  // it fills the surroundings, which is part of the loading
    return run;
}

// Each frame counts with its shortest time, so that the worst is the cover's own and not the machine's.
void MeasureRun(CMapStage& stage) {
    constexpr int runs = 4;
    auto [times, mostTufts, mostProps] = RunOnce(stage);
    for (int i = 1; i < runs; ++i) {
        const Run again = RunOnce(stage);
        for (size_t frame = 0; frame < times.Count(); ++frame)
            times[frame] = std::min(times[frame], again.times[frame]);
    }
    double sum = 0;
    for (const double time : times) sum += time;
    std::ranges::sort(times);
    BenchReport(StrPrintf("The cover of a run, up to %u tufts and %u props: mean", mostTufts, mostProps),
                sum / double(times.Count()) * 1e3, "ms");
    BenchReport("  99th of 100 frames", times[times.Count() * 99 / 100] * 1e3, "ms");
    BenchReport("  worst", times.Top() * 1e3, "ms");
}

void MeasurePlacements() {
    const TrnGround ground = MakeCoverGround(16);
    const ZnData data = *ZonesConvert(MakeCoverZones(ground.mapRect), ground.mapRect);
    size_t count = 0;
    const double seconds = BenchSeconds([&] {
        count = ZnQueryPlacements(
                    data, ground, [](const FilePath&) { return ZnModelInfo(); }, 2, false)
                    .Count();
    });
    BenchReport(StrPrintf("%u placements from level 2 on 16 x 16 chunks", count), seconds * 1e3, "ms");
}

}  // namespace

int main() {
    CMapStage stage;
    MeasureRun(stage);
    MeasurePlacements();
}
