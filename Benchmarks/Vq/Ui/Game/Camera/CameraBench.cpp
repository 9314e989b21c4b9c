// A step of the camera, while it circles a character in the town.
#include "Benchmarks/Bench.h"
#include "Sandbox/Content/Places/Places.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/Ui/Game/Camera/GmCam.h"

int main() {
    constexpr int steps = 1000;
    const CViewGround ground;
    CViewWorld world(PLACES[PLACE_TOWN].fileId, MISSION_MAP_OUTPOST);
    GmCamSetAgent(world.AddPlayer(PLACES[PLACE_TOWN].start.at));
    world.Pass(1);
    GmCamSetRotateInput({1, 0});
    GmCamZoom(-9);
    const double seconds = BenchSeconds([] {
        for (int step = 0; step < steps; ++step) BenchKeep(GmCamUpdate(1.0f / 60));
    });
    BenchReport("A step of the camera at its furthest", seconds / steps * 1e6, "µs");
    GmCamReset();
}
