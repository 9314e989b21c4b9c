// A crowded compass: 100 agents, 60 markers, 8 pings and 500 points of strokes. What a frame takes with it,
// up to the driver, and what it allocates. Then land that comes into view.
#include "Benchmarks/BenchFrames.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Compass/CompassGround.h"

namespace {

template <class Message>
void Deliver(const Message& message) {
    MsgChannelGet().Deliver(message);
}

// They fade within seconds.
void PointThingsOut() {
    constexpr uint32_t STROKES = 32;
    for (int16_t ping = 0; ping < 8; ++ping) Deliver(CharMsgCompassPing{{int16_t(ping * 5), 0}, 0xFF00FF00});
    for (uint32_t stroke = 0; stroke < STROKES; ++stroke) {
        CharMsgCompassStroke message = {.player = 2, .stroke = stroke, .knots = {}};
        for (int16_t knot = 0; knot < int16_t(CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT); ++knot)
            message.knots.Add({int16_t(knot * 2), int16_t(stroke)});
        Deliver(message);
    }
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    CGame& game = stage.GetOwn().game;
    const Coord2f square = stage.GetAhead(500);
    for (uint32_t i = 0; i < 100; ++i)
        FolkAdd(game, EFolk{FOLK_GUARD + i % FOLK_HERO},
                FolkGetSpot(game.FindPointNear({square.x, square.y, 0}, 900)), CHAR_TEAM_TOWNSFOLK);
    for (uint32_t marker = 1; marker <= 60; ++marker)
        Deliver(CharMsgMarkerSet{marker,
                                 {square.x + float(marker) * 60, square.y, 0},
                                 0,
                                 CHAR_MARKER_ON_UNEXPLORED | CHAR_MARKER_ON_COMPASS,
                                 PICTURE_MAP_FOOTPRINT.fileId,
                                 {}});
    stage.Wait(10);
    const FrameId compass = stage.GetChild(CONTROL_COMPASS);
    // Much of it isn't done in every frame.
    constexpr int ROW = 20;
    const auto rest = [&](int) {
        for (int frame = 1; frame < ROW; ++frame) stage.ui.Step(16);
    };
    BenchFrame with, without;
    for (int turn = 0; turn < 20; ++turn) {
        const bool isShown = turn % 2;
        FrameShow(compass, isShown);
        PointThingsOut();
        stage.ui.Step(600);
        (isShown ? with : without).KeepLeast(BenchFrames(stage.ui, rest, 8));
    }
    BenchReport("A crowded compass: a frame with it", (with - without).ms / ROW, "ms");
    BenchReport("A crowded compass: what that allocates", (with - without).allocations / ROW, "times");

    // Without the compass, all the charts around are new, and arrive within a few frames.
    FrameDestroy(compass);
    double best = 1e9;
    for (int run = 0; run < 20; ++run) {
        CCompassGround land;
        double worst = 0;
        for (int frame = 0; frame < 10; ++frame) {
            worst = std::max(
                worst, BenchSecondsOnce([&] { land.Update({.side = 160, .center = stage.GetAhead(0)}); }));
            stage.ui.Step(8);
        }
        best = std::min(best, worst);
    }
    BenchReport("Land that comes into view: the slowest frame", best * 1e3, "ms");
}
