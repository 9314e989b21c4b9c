// The sandbox's valley: making it, loading it, asking it, and running across sixteen of it.
#include <ctime>
#include <numeric>

#include "Base/Rtl/Random.h"
#include "Benchmarks/Bench.h"
#include "Benchmarks/BenchDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Terrain/Terrain.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Land/TerrainWriter.h"

namespace {

// So many times a side, every other one mirrored.
TrnGround Repeat(const TrnGround& valley, int32_t times) {
    TrnGround ground({0, 0, valley.mapRect.Width() * times, valley.mapRect.Height() * times}, valley.flags);
    ground.shading = valley.shading;
    ground.shine = valley.shine;
    LandSetTiles(ground);
    const auto mirror = [&](int32_t at) {
        return std::abs((at + valley.dims.x) % (2 * valley.dims.x) - valley.dims.x);
    };
    MapForEachCell(TrnGetVertexRect(ground), [&](Coord2i at) {
        ground.heights[at] = valley.heights[{mirror(at.x), mirror(at.y)}];
        ground.tileIds[at] = valley.tileIds[{mirror(at.x), mirror(at.y)}];
    });
    TerrainRoundHeights(ground);
    TerrainCastShadows(ground, {});
    return ground;
}

void MeasureGround(const TrnGround& ground) {
    const ByteArray stripped = TerrainWriteStripped(ground);
    const auto load = [&] {
        MsProgress progress;
        ByteWriter bloated;
        ASSERT(TrnBloat(ground.mapRect, stripped, progress, bloated));
        ASSERT(TrnDataImport(ground.mapRect, 0, bloated.Bytes(), {}, progress));
    };
    BenchReport("Bloat and load 16 x 16 chunks", BenchSeconds(load) * 1e3, "ms");

    CRandom random;
    std::vector<Coord3f> eyes(1000);
    for (Coord3f& eye : eyes) {
        eye = {random.GetFloat() * ground.mapRect.x1, random.GetFloat() * ground.mapRect.y1, 0};
        eye.z = *TrnQueryAltitude(ground, {{eye.x, eye.y}}) - 300;
    }
    const auto measure = [&](const char* name, auto&& query) {
        const auto askAll = [&] {
            for (const Coord3f& eye : eyes) BenchKeep(query(eye));
        };
        BenchReport(name, BenchSeconds(askAll) / eyes.size() * 1e6, "us");
    };
    measure("An altitude", [&](const Coord3f& eye) { return TrnQueryAltitude(ground, {{eye.x, eye.y}}); });
    measure("A level ray of 25,000 units", [&](const Coord3f& eye) {
        return TrnQueryIntersect(ground, eye, {std::cos(eye.x), std::sin(eye.x), 0}, 25000);
    });
}

double GetThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec + now.tv_nsec * 1e-9;
}

// The terrain's share of a frame, with its uploads.
double RunFrame(CTerrain& terrain, const Coord3f& camera) {
    static TArray<HGrModel> s_models;
    const double before = GetThreadSeconds();
    TrnUpdateFrame(terrain, camera, true);
    static const CMapVisBits s_visible({16, 16});
    TrnGetRenderModels(terrain, s_visible, MAP_VIS_NORMAL, s_models);
    s_models.Clear();
    GrDeviceEndSubFrame();
    const double seconds = GetThreadSeconds() - before;
    GrDeviceEndFrame();
    return seconds;
}

TerrainPtr Create(const TrnGround& ground) {
    TerrainPtr terrain = TrnCreate(ground);
    TrnTexSetCubeMaps(*terrain, [cube = GrBuildColorCubeTexture(0)](const Coord3f&) { return cube; });
    return terrain;
}

// Every run does the same in the same frame, so each frame counts with its best of three.
void MeasureRun(const TrnGround& ground, float speed, float distance) {
    const Coord3f start = {27000, 30000, -600}, step = Coord3f{0.8f, 0.6f, 0} * (speed / 60);
    std::vector<double> seconds(static_cast<size_t>(distance / speed * 60), 1);
    size_t busyFrames = 0, mostBusyFrames = 0;
    for (int run = 0; run < 3; ++run) {
        const TerrainPtr terrain = Create(ground);
        RunFrame(*terrain, start);
        for (size_t frame = 0; frame < seconds.size(); ++frame) {
            seconds[frame] = std::min(seconds[frame], RunFrame(*terrain, start + step * frame));
            mostBusyFrames = std::max(mostBusyFrames, busyFrames = TrnIsBusy(*terrain) ? busyFrames + 1 : 0);
        }
    }
    const std::string name = StrPrintf("Run at %d units a second: ", static_cast<int>(speed));
    BenchReport(name + "worst frame", std::ranges::max(seconds) * 1e3, "ms");
    BenchReport(name + "mean frame", std::reduce(seconds.begin(), seconds.end()) / seconds.size() * 1e3,
                "ms");
    BenchReport(name + "longest way with work waiting", mostBusyFrames * speed / 60, "units");
}

}  // namespace

int main() {
    const CBenchDevice device;

    Land valley;
    BenchReport("Make a landscape of 8 x 8 chunks",
                BenchSeconds([&] { valley = LandMake(LandPlanValley()); }, 2), "s");
    MeasureGround(Repeat(valley.ground, 2));

    const TrnGround wide = Repeat(valley.ground, 4);
    TerrainPtr terrain;
    BenchReport("Make a terrain ready to draw", BenchSeconds([&] { terrain = Create(wide); }) * 1e3, "ms");
    double jump = 1e9;
    for (const float x : {26000, 80000, 26000, 72000})
        jump = std::min(jump, RunFrame(*terrain, {x, 37000, -600}));
    BenchReport("A jump fills 17 x 17 chunks", jump * 1e3, "ms");
    MeasureRun(wide, 300, 15000);
    MeasureRun(wide, 3000, 60000);
}
