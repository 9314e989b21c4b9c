// The parties of a large tournament, in both groups: opening them, an answer, and a steady frame.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/AutoTourn/AtnMain.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr uint32_t CUP = 99, PARTIES = 256;

void Answer(uint16_t points) {
    for (uint16_t party = 0; party < PARTIES; ++party)
        MsgChannelGet().Deliver(MissionMsgTournParty{.id = party,
                                                     .name = u"The Kiln Keepers",
                                                     .tag = u"Kiln",
                                                     .opponent = static_cast<uint16_t>(party ^ 1),
                                                     .results = {.wins = 1, .points = points},
                                                     .knockoutResults = {.wins = 1, .points = points},
                                                     .rank = party + 1u,
                                                     .isActive = true,
                                                     .place = party + 1u,
                                                     .status = 4});
    MsgChannelGet().Deliver(MissionMsgTournInstance{CUP, 1, 1});
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    MsgChannelGet().Deliver(MissionMsgTournAdd{{.id = CUP,
                                                .name = TEXT_TOURN_FIELD_KITE.id,
                                                .times = {},
                                                .rounds = {TOURNAMENT_MATCH_ROUND, 1, 1, 3, 3},
                                                .counts = {1, PARTIES, PARTIES},
                                                .ticketType = {},
                                                .period = {TOURNAMENT_IN_ROUND}}});
    Answer(3);
    const auto measure = [&](const auto& change) {
        double seconds = 1e9;
        for (uint32_t run = 0; run < 20; ++run) {
            stage.ui.Step(16);
            stage.ui.Step(16);
            seconds = std::min(seconds, BenchSecondsOnce([&] {
                                   change(run);
                                   stage.ui.Step(16);
                               }));
        }
        return seconds * 1e3;
    };
    const double without = measure([](uint32_t) {});
    const double opening = measure([&](uint32_t) {
        FrameDestroy(stage.GetDialog(DLG_AUTO_TOURN));
        FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_SHOW, CUP);
    });
    BenchReport("A tournament's 256 parties in two groups open", opening - without, "ms");
    stage.Wait(3);
    const double steady = measure([](uint32_t) {});
    BenchReport("They are sent again without news", measure([](uint32_t) { Answer(3); }) - steady, "ms");
    BenchReport("All their results change",
                measure([](uint32_t run) { Answer(static_cast<uint16_t>(run)); }) - steady, "ms");
    stage.Wait(3);
    constexpr int FRAMES = 100;
    const size_t before = AllocationsGetCount();
    for (int frame = 0; frame < FRAMES; ++frame) stage.ui.Step(16);
    BenchReport("A steady frame with them allocates",
                static_cast<double>(AllocationsGetCount() - before) / FRAMES, "times");
    FrameDestroy(stage.GetDialog(DLG_AUTO_TOURN));
    stage.Wait(1);
    const size_t beforeWithout = AllocationsGetCount();
    for (int frame = 0; frame < FRAMES; ++frame) stage.ui.Step(16);
    BenchReport("A steady frame without them allocates",
                static_cast<double>(AllocationsGetCount() - beforeWithout) / FRAMES, "times");
}
