// What an open book adds to a frame, at rest and while a page turns.
#include "Benchmarks/Bench.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

int main() {
    CPlayStage stage;
    constexpr int FRAMES = 12;
    const auto measure = [&](const std::function<void()>& begin) {
        double best = 1e9;
        for (int run = 0; run < 20; ++run) {
            begin();
            stage.ui.Step(16);
            const double before = ClientStageGetThreadSeconds();
            for (int i = 0; i < FRAMES; ++i) stage.ui.Step(16);
            best = std::min(best, (ClientStageGetThreadSeconds() - before) / FRAMES);
            stage.Wait(1);
        }
        return best * 1e3;
    };
    const double without = measure([] {});
    ItemsOpenBook(stage.client.GetPlayer(), SUNDRY_TALE);
    stage.Wait(1);
    const double atRest = measure([] {});
    const double turning = measure([&, isForward = true]() mutable {
        stage.ui.Find(isForward ? "BkStory/5" : "BkStory/4").Click();
        isForward = !isForward;
    });
    BenchReport("An open book takes of a frame", atRest - without, "ms");
    BenchReport("A turning page takes of a frame", turning - without, "ms");
}
