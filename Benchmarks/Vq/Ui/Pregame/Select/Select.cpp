#include "Benchmarks/Bench.h"
#include "Tests/Vq/Ui/Pregame/Select/SelectStage.h"

namespace {

// Up to the driver.
double MeasureFrame(uint32_t characters) {
    SelectStage stage;
    stage.AddCrowd(characters);
    stage.LogIn();
    std::array<double, 201> seconds;
    for (double& each : seconds) each = BenchSecondsOnce([&] { stage.ui.Step(); });
    std::ranges::sort(seconds);
    return seconds[seconds.size() / 2];
}

}  // namespace

int main() {
    const double one = MeasureFrame(1), twenty = MeasureFrame(20);
    BenchReport("Selection: a frame with 20 characters", twenty * 1e3, "ms", twenty / one,
                "times that with one");
}
