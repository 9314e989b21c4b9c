#include <filesystem>

#include "Benchmarks/Bench.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Store/StoreStage.h"

namespace {

double CountOpenFiles() {
    const std::filesystem::directory_iterator files("/proc/self/fd");
    return static_cast<double>(std::distance(begin(files), end(files)));
}

struct FrameCost {
    double ms, allocations;
};

// The median, up to the driver.
FrameCost MeasureFrame(UiTest& ui) {
    std::array<double, 201> seconds;
    const size_t before = AllocationsGetCount();
    for (double& each : seconds) each = BenchSecondsOnce([&] { ui.Step(); });
    std::ranges::sort(seconds);
    return {seconds[seconds.size() / 2] * 1e3,
            static_cast<double>(AllocationsGetCount() - before) / seconds.size()};
}

// From the request, since the shop answers at once.
double MeasureOpening(StoreStage& stage) {
    stage.BeginOpen();
    const double seconds = BenchSecondsOnce([&] {
        while (!FrameFindChild(stage.GetFrame(), u"StartPage")) stage.ui.Step();
        stage.ui.Step();
    });
    stage.Rest();
    return seconds * 1e3;
}

void LookAtEverything(StoreStage& stage) {
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) stage.Show(item);
}

}  // namespace

int main() {
    CNoDriver driver;
    StoreStage stage({.driver = &driver});
    // The sandbox paints each picture when it is first asked for.
    stage.Open();
    LookAtEverything(stage);
    stage.Press("NavBar/2");
    const FrameCost selection = MeasureFrame(stage.ui);
    const double filesBefore = CountOpenFiles();

    BenchReport("Store: until the start page stands", MeasureOpening(stage), "ms");
    LookAtEverything(stage);
    stage.Put(STORE_ITEM_RENAME);
    const FrameCost browsing = MeasureFrame(stage.ui);
    BenchReport("Store: a frame of browsing", browsing.ms, "ms", browsing.ms / selection.ms,
                "times the selection's");
    BenchReport("Store: allocations in it", browsing.allocations, "");
    BenchReport("Store: files left open after every item", CountOpenFiles() - filesBefore, "");
}
