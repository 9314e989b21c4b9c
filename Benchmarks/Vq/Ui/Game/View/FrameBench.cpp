// The whole client in the town among a crowd, up to the commands for the driver.
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    CGame& game = stage.GetOwn().game;
    const Coord2f square = stage.GetAhead(500);
    const auto addPeople = [&](int count) {
        for (int i = 0; i < count; ++i)
            FolkAdd(game, EFolk{FOLK_GUARD + static_cast<uint32_t>(i) % FOLK_HERO},
                    FolkGetSpot(game.FindPointNear({square.x, square.y, 0}, 600)), CHAR_TEAM_TOWNSFOLK);
        stage.Wait(10);
    };
    FrameEnableRender3d(stage.GetView(), true);

    addPeople(100);
    const auto step = [&] { stage.ui.Step(16); };
    BenchReport("A frame of the town with 100 more people", BenchSeconds(step, 100) * 1e3, "ms");
    constexpr int frames = 100;
    const size_t before = AllocationsGetCount();
    for (int frame = 0; frame < frames; ++frame) step();
    BenchReport("Its allocations, with the server's",
                static_cast<double>(AllocationsGetCount() - before) / frames, "");

    addPeople(100);
    BenchReport("A pick among 200", BenchSeconds([] {
                                        BenchKeep(AvPick(AV_FILTER_CHARS, {0.1f, 0.1f}));
                                    }) * 1e3,
                "ms");
}
