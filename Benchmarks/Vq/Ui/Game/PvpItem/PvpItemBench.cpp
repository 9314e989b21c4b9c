// How long the window for match equipment takes to open.
#include "Benchmarks/BenchThread.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver, .makeCharacter = [](CClientStage& client) {
                          ASSERT(WelcomePrepare(*client.sandbox->auth, CSecret(NET_STAGE_PASSWORD)));
                          return *client.sandbox->accounts->FindCharacter(u"Vesna Spar");
                      }});
    stage.Wait(5);
    const auto rest = [&] { stage.ui.Step(16); };
    double without = 1e9;
    for (int frame = 0; frame < 200; ++frame) without = std::min(without, BenchThreadSecondsOnce(rest));
    const auto open = [&] {
        GmViewGet().OpenDialog(DLG_PVP_ITEM_CREATE);
        rest();
    };
    const double first = BenchThreadSecondsOnce(open);
    double later = 1e9, answer = 0;
    for (int run = 0; run < 20; ++run) {
        // What he wears comes from the server, and is shown then.
        for (int frame = 0; frame < 20; ++frame) answer = std::max(answer, BenchThreadSecondsOnce(rest));
        GmViewGet().CloseDialog(DLG_PVP_ITEM_CREATE);
        stage.Wait(0.1f);
        later = std::min(later, BenchThreadSecondsOnce(open));
    }
    BenchReport("Match equipment: open for the first time", (first - without) * 1e3, "ms");
    BenchReport("Match equipment: open again", (later - without) * 1e3, "ms");
    BenchReport("Match equipment: the longest frame after that", (answer - without) * 1e3, "ms");
}
