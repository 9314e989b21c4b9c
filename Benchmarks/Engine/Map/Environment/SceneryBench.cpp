// What environment, water, shore and sounds cost in a frame, on a run through the valley's moods.

#include "Benchmarks/Bench.h"
#include "Benchmarks/BenchDevice.h"
#include "Engine/Map/Shore/Shore.h"
#include "Sandbox/Content/Land/Land.h"
#include "Tests/Allocations.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"

int main() {
    const CBenchDevice device;

    const LandPlan land = LandPlanValley();
    const SceneryPlan plan = SceneryPlanOf(land);
    const TrnGround ground = LandMake(land).ground;
    const MapChunkDesc chunk = SceneryWriteShore(SceneryTraceShores(ground));
    CBackdrop backdrop(SceneryGetEnvironment(plan), &ground);
    const ShorePtr shore = *ShrLoad({land.rect}, chunk.data, chunk.files);
    CMapSound sound(SceneryGetSounds(plan));
    const CMapVisBits visible({4, 4});

    TArray<double> times;
    times.Reserve(4000);
    TArray<HGrModel> models;
    size_t allocatingFrames = 0;
    for (float y = -9000; y < 9000; y += 5) {
        const Coord3f target = {-5000 + 0.2f * y, y, -300}, eye = target - Coord3f{0, 300, 100};
        const size_t allocations = AllocationsGetCount();
        times.Add(BenchSecondsOnce([&] {
            sound.Update({target.x, target.y});
            backdrop.Update(1 / 60.0f, eye, target);
            ShrUpdateVisible(*shore, 1 / 60.0f, MapWaterGetLevel(*backdrop.water), eye);
            ShrUpdate(*shore, {0xFFFFFFFF, 1, 0xFFFFFFFF, 0.3f, {0, 0, 1}});
            ShrCollectModels(*shore, visible, models);
            backdrop.environment.Render(eye, models);
            MapWaterCollectModels(*backdrop.water, models);
            models.Clear();
        }));
        allocatingFrames += AllocationsGetCount() != allocations;
        GrDeviceEndFrame();
    }

    BenchReport("Sky, water, shore and sounds: the first frame", times[0] * 1e3, "ms");
    times.RemoveAt(0);
    std::ranges::sort(times);
    BenchReport("Sky, water, shore and sounds: the median frame", times[times.Count() / 2] * 1e6, "us");
    BenchReport("Sky, water, shore and sounds: the worst frame", times.Top() * 1e6, "us");
    BenchReport("Frames of 3,600 that allocate, at a new chunk or mood", allocatingFrames, "");
}
