// The window with the matches that go on: how long it takes to open with 200, and what the same list costs
// when it comes again. And what a steady frame of the observer's HUD allocates.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/Ui/Game/Observe/ObGameSelect.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"

namespace {

constexpr uint32_t GAMES = 200;

void List() {
    const std::u16string name(TextEncodeId(TEXT_ID_LITERAL, u"Red Foxes").GetWords());
    for (uint32_t key = 1; key <= GAMES; ++key) {
        const MissionMsgObservedTeam team = {.colorId = 1 + key % 6, .name = name};
        MsgChannelGet().Deliver(
            MissionMsgObservable{1000 + key, MISSION_ARENA, uint16_t(key), key % 9 + 1, 0, 0, {team, team}});
    }
    MsgChannelGet().Deliver(MissionMsgObservablesEnd{});
}

// Between the seconds of the clock and the news of the fight.
double CountAllocations(CPlayStage& stage) {
    size_t least = SIZE_MAX;
    for (int frame = 0; frame < 200; ++frame) {
        const size_t before = AllocationsGetCount();
        stage.ui.Step(16);
        least = std::min(least, AllocationsGetCount() - before);
    }
    return double(least);
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    FrameId window;
    const auto frame = [&] { stage.ui.Step(16); };
    const double game = BenchSeconds(frame, 100);
    double opening = 1e9, again = 1e9;
    List();
    for (int run = 0; run < 20; ++run) {
        FrameDestroy(window);
        frame();
        opening = std::min(opening, BenchSecondsOnce([&] {
                               window = stage.ui.Open(ObGameSelectProc(), {100, 100, 600, 650});
                               frame();
                           }));
    }
    stage.Wait(2);
    for (int run = 0; run < 20; ++run)
        again = std::min(again, BenchSecondsOnce([&] {
                             List();
                             frame();
                         }));
    BenchReport("Matches: open a list of 200", (opening - game) * 1e3, "ms");
    BenchReport("Matches: the same list again", (again - game) * 1e3, "ms");
    FrameDestroy(window);

    stage.Wait(15);  // Then the list is old enough to be asked for again.
    Observe(stage);
    stage.Wait(10);
    const double with = CountAllocations(stage);
    FrameShowUi(false);
    BenchReport("An observer's HUD: allocations in a steady frame", with - CountAllocations(stage), "");
}
