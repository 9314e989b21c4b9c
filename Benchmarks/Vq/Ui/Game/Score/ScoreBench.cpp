// A match's chart, with seven teams and as long a history as a client keeps.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Game/Score/ScoreHistory.h"

int main() {
    constexpr uint32_t TEAMS = 0b1111'1110, SLICES = 16 * 1024;
    constexpr int FRAMES = 200;
    CNoDriver driver;
    CPlayStage stage({.driver = &driver, .size = {1920, 1080}});
    CharMsgScoreValues message;
    for (uint32_t i = 0; i < std::popcount(TEAMS) * SLICES * CHAR_SCORES_TEAM; ++i) {
        message.values.Add(i * 7919 % 256);
        if (message.values.IsFull()) MsgChannelGet().Deliver(std::exchange(message, {}));
    }
    MsgChannelGet().Deliver(message);
    MsgChannelGet().Deliver(CharMsgScoreHistory{SLICES, TEAMS});

    const FrameId chart = stage.ui.Open(ScoreHistoryProc(2), {20, 100, 1820, 500});
    stage.Wait(1);
    const auto measure = [&](bool scrolls) {
        double best = 1e9;
        const size_t before = AllocationsGetCount();
        for (int frame = 0; frame < FRAMES; ++frame) {
            // The labels of these ticks are there.
            if (scrolls) FrameSendMsg(chart, SCORE_HISTORY_MSG_SET_SCROLL, 2 + frame % 14 * 2);
            best = std::min(best, BenchSecondsOnce([&] { stage.ui.Step(16); }));
        }
        return std::pair(best * 1e3, double(AllocationsGetCount() - before) / FRAMES);
    };
    measure(true);
    const auto [rests, restAllocations] = measure(false);
    const auto [moves, moveAllocations] = measure(true);
    BenchReport("Scores: the bands of seven teams anew", moves - rests, "ms");
    BenchReport("Scores: allocations while the chart is scrolled", moveAllocations - restAllocations, "");
}
