// The pictures of the world, with their files there.
#include <ctime>

#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Game/Map/MapHost.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Game/Map/GmMapView.h"

static constexpr RectF AREA = {2800, 3400, 4720, 4480};

// Up to the commands for the driver.
static void MeasureWork() {
    CNoDriver driver;
    CPlayStage stage({.panels = {}, .driver = &driver});
    std::optional<CGmMapView> view;
    const auto draw = [&](const RectF& area) {
        view->SetVisibleArea(area);
        view->SetViewRect(area);
        view->Update(0.016f);
        view->Render();
        view->RenderMarks();
    };

    // What one call costs in a frame, at best.
    std::function<void()> work;
    double best = 0;
    stage.ui.Open(MapHostProc([&](float) {
        if (work) best = std::min(best, BenchSecondsOnce(work));
    }));
    const auto measure = [&](const char* name, double aimedMs, std::function<void()> each) {
        best = 1e9;
        work = std::move(each);
        for (int frame = 0; frame < 100; ++frame) stage.ui.Step(16);
        work = nullptr;
        BenchReport(name, best * 1e3, "ms", best * 1e3 / aimedMs, "of the time aimed at");
    };

    measure("Open a picture of the world", 30, [&] {
        view.emplace(0, MAP_VIEW_MIST);
        draw(AREA);
    });
    float x = 0;
    measure("Drag it", 1, [&] {
        x = x > 500 ? 0 : x + 5;
        draw({AREA.x0 + x, AREA.y0, AREA.x1 + x, AREA.y1});
    });
    size_t allocations = 0;
    measure("Leave it at rest", 1, [&] {
        const size_t before = AllocationsGetCount();
        draw(AREA);
        allocations = AllocationsGetCount() - before;
    });
    BenchReport("Its allocations", double(allocations), "");

    // Over all the land, once to have the files made, and once more when the view has forgotten them.
    double worst = 0;
    for (const bool isMeasured : {false, true}) {
        view.emplace(0, MAP_VIEW_MIST);
        worst = 0;
        RectF area = {2000, 2000, 3920, 3080};
        work = [&] { draw(area); };
        stage.ui.Step(16);
        for (; area.y1 < 6000; area.y0 += 400, area.y1 += 400)
            for (area.x0 = 2000; area.x0 < 4200; area.x0 += 16) {
                area.x1 = area.x0 + 1920;
                const double before = ClientStageGetThreadSeconds();
                stage.ui.Step(16);
                worst = std::max(worst, ClientStageGetThreadSeconds() - before);
            }
        work = nullptr;
        if (isMeasured) BenchReport("The longest frame of the client while chunks arrive", worst * 1e3, "ms");
    }

    uint32_t cell = 0;
    measure("Show a newly explored cell", 0.5, [&] {
        MsgChannelGet().Deliver(CharMsgExplore{{90 + cell % 60, 110 + cell / 60 % 30}});
        cell += 4;
        view->OnExploredChanged();
    });

    TArray<GmMapHolding> holdings;
    for (uint32_t i = 0; i < 168; ++i)
        holdings.Add(
            {{400 + float(i % 14) * 400 + float(i * 37 % 200), 400 + float(i / 14) * 320}, i * 7 % 5 < 2});
    measure("Frontiers among 168 places", 10, [&] {
        const TArray<GmMapFrontierLine> lines = GmMapTraceFrontiers(holdings);
        for (const bool ofSecond : {false, true}) BenchKeep(GmMapBuildRibbon(lines, ofSecond));
    });
}

// What the software renderer needs for it, and for the town that it covers.
static void MeasureDrawing() {
    CPlayStage stage({.panels = {}, .draws = true, .size = {1920, 1080}});
    const auto measure = [&] {
        constexpr int FRAMES = 20;
        stage.ui.Wait(2);
        stage.client.Watch(true);
        stage.ui.Step(16);
        const std::clock_t before = std::clock();  // of all threads, which share the work
        for (int frame = 0; frame < FRAMES; ++frame) stage.ui.Step(16);
        stage.client.Watch(false);
        return double(std::clock() - before) / CLOCKS_PER_SEC / FRAMES;
    };
    FrameEnableRender3d(stage.GetView(), true);
    const double town = measure();
    // All the land in view is known, which takes the longest.
    for (uint32_t y = uint32_t(AREA.y0) / 32; y < uint32_t(AREA.y1) / 32 + 1; ++y)
        for (uint32_t x = uint32_t(AREA.x0) / 32; x < uint32_t(AREA.x1) / 32 + 1; ++x)
            MsgChannelGet().Deliver(CharMsgExplore{{x, y}});
    CGmMapView view(0, MAP_VIEW_MIST);
    view.SetVisibleArea(AREA);
    view.SetViewRect(AREA);
    stage.ui.Open(MapHostProc([&](float seconds) {
        view.Update(seconds);
        view.Render();
    }));
    FrameEnableRender3d(stage.GetView(), false);
    const double map = measure();
    BenchReport("Draw it without a GPU", map * 1e3, "ms", map / town, "of the time for the town");
}

int main() {
    MeasureWork();
    MeasureDrawing();
}
