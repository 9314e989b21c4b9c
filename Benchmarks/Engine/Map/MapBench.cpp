// Loads a country, flies through it, and moves overlays on it. The device draws nothing.

#include "Benchmarks/Bench.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/MapOverlay.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Map/Props/PrLayer.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Places/Places.h"
#include "Tests/Allocations.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"

namespace {

MapDesc DescribeCountry() {
    MapDesc map = {0, LandMake(LandPlanValley()).ground};
    map.mission.startPoints[0] = {{{2300, -300}}};
    CRandom random(1);
    const auto pick = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    while (map.props.Count() < 5000) {
        const Coord2f at = {pick(12000), pick(12000)};
        if (MathLength(at - map.mission.startPoints[0][0].position) < 500) continue;
        map.props.Add(
            {map.props.Count() % 8 ? YARD_FILE_TREE : YARD_FILE_HUT, map.OnGround(at), pick(MATH_PI)});
    }
    return map;
}

MapCamera Fly(float turns, float radius = 5000) {
    const auto getPlace = [&](float radians, float height) {
        const Coord2f at = {radius * std::cos(radians), radius * std::sin(radians)};
        return Coord3f{at.x, at.y, std::min(MapGetTerrainAltitude(at), 0.0f) - height};
    };
    return {getPlace(2 * MATH_PI * turns, 250), getPlace(2 * MATH_PI * turns + 0.1f, 150)};
}

void MeasureFlight(CMapStage& stage) {
    constexpr int FRAMES = 2000;
    double worst = 0;
    for (int frame = 0; frame < FRAMES; ++frame) {
        const MapCamera camera = Fly(float(frame) / FRAMES);
        stage.Pass(0.02f);
        stage.SetCamera(camera);
        ModelViewSet(camera.position, MapUpdate(0.02f, camera));
        TArray<HGrModel> models;
        const double seconds =
            BenchSecondsOnce([&] { PrRender(*IMapGet().props, MAP_VIS_NORMAL, 0.02f, frame, models); });
        // The first frame has all in view; it is part of the loading.
        if (frame)
            worst = std::max(worst, seconds);
        else
            MapUpdate(0, camera);
    }
    BenchReport("The props' worst frame of a flight", worst * 1e3, "ms");
}

void MeasureFrames(CMapStage& stage) {
    const auto getCount = [] { return IMapGet().props->visible[MAP_VIS_NORMAL].Count(); };
    MapCamera camera;
    for (float turns = 0; turns < 1; turns += 0.01f) {
        stage.Frame(camera = Fly(turns));
        if (getCount() >= 1000) break;
    }
    while (TrnIsBusy(*IMapGet().terrain)) stage.Frame(camera);
    for (int i = 0; i < 100; ++i) stage.Frame(camera);
    const double alone = BenchSeconds([&] { stage.Collect(camera); });
    BenchReport(StrPrintf("Update and collect 5,000 props, %u in view", getCount()), alone * 1e3, "ms");
    const size_t before = AllocationsGetCount();
    stage.Collect(camera);
    BenchReport("Allocations of such a frame", double(AllocationsGetCount() - before), "");

    TArray<HMapOverlay> overlays;
    while (overlays.Count() < 100)
        overlays.Add(MapOverlayCreate(40, {{GrBuildColorTexture(~0u), MAP_OVERLAY_TINTED}}));
    constexpr int STEPS = 100;  // of somebody who runs
    const double moving = BenchSeconds([&] {
        for (int step = 0; step < STEPS; ++step) {
            for (size_t i = 0; i < overlays.Count(); ++i)
                MapOverlaySetPosition(overlays[i], {camera.target.x + 5.0f * step + 37 * (i % 10),
                                                    camera.target.y + 90 * (i / 10)});
            stage.drawn.Clear();
            IMapGet().overlays.Render(IMapGet(), 0.02f, stage.drawn);
        }
    });
    BenchReport("100 moving overlays", moving / STEPS * 1e3, "ms");
}

void MeasureHorizon() {
    TrnGround ground(MapParamsCreateDefault({25 * CHUNK_DIMS, 25 * CHUNK_DIMS}).rect, 0);
    MapForEachCell(TrnGetVertexRect(ground), [&](Coord2i sample) {
        ground.heights[sample] = -300 - 280 * std::sin(sample.x / 11.0f) * std::sin(sample.y / 13.0f);
    });
    CMapVis vis(ground, {});
    for (const float height : {150.0f, 3000.0f}) {
        float x = 1000;
        const double seconds = BenchSeconds([&] {
            ASSERT(vis.Update({x = 2500 - x, 1000, -300 - height}, 0));
        });
        BenchReport(StrPrintf("Walk the horizon of 25 x 25 chunks, %g above the mean", height), seconds * 1e3,
                    "ms");
    }
}

// With all their layers, on a round at a runner's pace.
void MeasurePlaces(CMapStage& stage) {
    constexpr int FRAMES = 2000;
    for (const PlaceInfo& place : PLACES) {
        const double load = BenchSeconds([&] {
            MapDestroy();
            MapCreate(place.fileId);
        });
        BenchReport(StrPrintf("Load %s", place.name), load * 1e3, "ms");
        GrTextureFinishLoads();
        const auto getCamera = [](int frame) { return Fly(float(frame) / FRAMES, 1800); };
        do stage.Frame(getCamera(0));
        while (TrnIsBusy(*IMapGet().terrain));
        TArray<double> times;
        for (int frame = 0; frame < FRAMES; ++frame)
            times.Add(BenchSecondsOnce([&] { stage.Collect(getCamera(frame)); }));
        std::ranges::sort(times);
        BenchReport("  update and collect, median", times[FRAMES / 2] * 1e3, "ms");
        BenchReport("  worst", times.Top() * 1e3, "ms");
    }
}

}  // namespace

int main() {
    CMapStage stage;
    const FileId country = stage.Store(DescribeCountry());
    const double load = BenchSeconds([&] {
        MapDestroy();
        MapCreate(country);
    });
    BenchReport("Load 8 x 8 chunks with 5,000 props", load * 1e3, "ms");
    GrTextureFinishLoads();
    MeasureFlight(stage);
    MeasureFrames(stage);
    MeasureHorizon();
    MeasurePlaces(stage);
}
