// What the stylist's pictures cost while they are taken, and then.
#include "Benchmarks/BenchThread.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

int main() {
    constexpr int FRAMES = 400;
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    stage.Wait(5);
    FrameBroadcastMsg(UI_MSG_OPEN_HAIR_STYLE);
    const auto step = [&] { stage.ui.Step(16); };
    step();
    double longest = 0;
    for (int frame = 0; frame < FRAMES; ++frame) longest = std::max(longest, BenchThreadSecondsOnce(step));
    const auto measure = [&](size_t& allocations) {
        double seconds = 1e9;
        for (int frame = 0; frame < FRAMES; ++frame) {
            const size_t before = AllocationsGetCount();
            seconds = std::min(seconds, BenchThreadSecondsOnce(step));
            allocations = std::min(allocations, AllocationsGetCount() - before);
        }
        return seconds;
    };
    size_t allocations = SIZE_MAX, otherAllocations = SIZE_MAX;
    const double filled = measure(allocations);
    for (const char* picker : {"HairStylePicker", "HairColorPicker", "FacePicker", "SkinColorPicker"})
        FrameShow(stage.ui.Find(picker), false);
    const double without = measure(otherAllocations);
    BenchReport("Stylist: the longest frame while it fills", (longest - without) * 1e3, "ms more");
    BenchReport("Stylist: its pictures at rest", (filled - without) * 1e3, "ms");
    BenchReport("Stylist: their allocations at rest", static_cast<double>(allocations - otherAllocations),
                "");
}
