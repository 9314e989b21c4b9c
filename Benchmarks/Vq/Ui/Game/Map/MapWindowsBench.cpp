// The maps' windows in the whole client, with their files there, up to the commands for the driver. The game
// itself isn't drawn.
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharMapMsg.h"

namespace {

double MeasureFrame(
    CPlayStage& stage, const std::function<void()>& act = [] {}) {
    return BenchSeconds(
        [&] {
            act();
            stage.ui.Step(16);
        },
        200);
}

double CountAllocations(CPlayStage& stage) {
    constexpr int FRAMES = 100;
    const size_t before = AllocationsGetCount();
    for (int frame = 0; frame < FRAMES; ++frame) stage.ui.Step(16);
    return double(AllocationsGetCount() - before) / FRAMES;
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.mission = MISSION_COUNTRY, .driver = &driver, .size = {1920, 1080}});
    for (const uint32_t mission : {MISSION_TOWN, MISSION_ARENA, MISSION_RUIN, MISSION_HAVEN})
        MsgChannelGet().Deliver(CharMsgMissionUnlock{mission, false});
    stage.Wait(2);
    const double game = MeasureFrame(stage), gameAllocations = CountAllocations(stage);
    BenchReport("A frame without a map", game * 1e3, "ms");

    const auto report = [&](const std::string& name, double seconds) {
        BenchReport(name.c_str(), (seconds - game) * 1e3, "ms more");
    };
    const auto toggle = [&](uint32_t key) { stage.Command(key); };
    toggle(CONST_KEY_PANEL_MAP);
    stage.Wait(2);
    report("With the mission's map", MeasureFrame(stage));
    BenchReport("Its allocations", CountAllocations(stage) - gameAllocations, "more");
    toggle(CONST_KEY_PANEL_MAP);

    toggle(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(2);
    report("With the world map", MeasureFrame(stage));
    BenchReport("Its allocations", CountAllocations(stage) - gameAllocations, "more");
    const Coord2f middle = {960, 540};
    stage.ui.MouseMove(middle);
    stage.ui.MouseDown(MOUSE_RIGHT);
    int step = 0;
    report("While it is dragged", MeasureFrame(stage, [&] {
               ++step;
               stage.ui.MouseMove({middle.x + float(step % 200), middle.y});
           }));
    stage.ui.MouseUp(MOUSE_RIGHT);
    toggle(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);

    double opening = 1;
    for (int i = 0; i < 20; ++i) {
        const double before = ClientStageGetThreadSeconds();
        toggle(CONST_KEY_PANEL_WORLD_MAP);
        opening = std::min(opening, ClientStageGetThreadSeconds() - before);
        toggle(CONST_KEY_PANEL_WORLD_MAP);
        stage.Wait(1);
    }
    report("Opening the world map", opening);
}
