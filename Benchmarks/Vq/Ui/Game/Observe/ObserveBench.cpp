// The window with the matches that go on: how long it takes to open with 200, and what the same list costs
// when it comes again. And what a steady frame of the observer's HUD allocates.
#include "Benchmarks/BenchFrames.h"
#include "Net/Msg/MsgChannel.h"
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

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    const BenchFrame game = BenchFrames(ui);
    List();
    FrameId window;
    const double opening = BenchOpening(ui, window, [&] {
        return ui.Open(ObGameSelectProc(), {100, 100, 600, 650});
    });
    stage.Wait(2);
    const BenchFrame again = BenchFrames(ui, [](int) { List(); });
    BenchReport("Matches: open a list of 200", opening - game.ms, "ms");
    BenchReport("Matches: the same list again", (again - game).ms, "ms");
    FrameDestroy(window);

    stage.Wait(15);  // Then the list is old enough to be asked for again.
    Observe(stage);
    stage.Wait(10);
    const BenchFrame with = BenchFrames(ui);
    FrameShowUi(false);
    BenchReport("An observer's HUD: allocations in a steady frame", (with - BenchFrames(ui)).allocations, "");
}
