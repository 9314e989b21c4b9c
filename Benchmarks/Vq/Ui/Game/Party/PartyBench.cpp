// The windows of a full party, the player with seven heroes: opening them, and what they take of a frame.
#include "Benchmarks/Bench.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Party/GmPosseRoster.h"
#include "Vq/Ui/Game/Party/PtFrame.h"

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    for (uint32_t hero = 1; hero < FOLK_HEROES; ++hero) CharCliHeroAdd(hero);
    stage.WaitFor([] { return PartyCliGetHeroes(PARTY_OWN).size() == FOLK_HEROES - 1; });
    stage.Wait(5);

    const auto step = [&] { stage.ui.Step(16); };
    const auto measureFrame = [&] {
        double best = 1e9;
        for (int run = 0; run < 20; ++run)
            best = std::min(best, BenchSecondsOnce([&] {
                                for (int frame = 0; frame < 20; ++frame) step();
                            }));
        return best / 20 * 1e3;
    };
    const auto measure = [&](const char* name, const FrameRecipe& recipe) {
        FrameId window;
        double opening = 1e9;
        const double without = measureFrame();
        for (int run = 0; run < 10; ++run) {
            FrameDestroy(window);
            step();
            opening = std::min(opening, BenchSecondsOnce([&] {
                                   window = stage.ui.Open(recipe, {100, 100, 500, 600});
                                   step();
                               }));
        }
        BenchReport(StrPrintf("%s: open it", name).c_str(), opening * 1e3 - without, "ms");
        stage.Wait(3);
        BenchReport(StrPrintf("%s: a frame with it", name).c_str(), measureFrame() - without, "ms");
        FrameDestroy(window);
        step();
    };
    measure("The party's window", PtFrameProc());
    measure("The roster of dolls", GmPosseRosterProc());
}
