// The options window in the town, up to the commands for a driver that only records them.
#include "Benchmarks/Bench.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Controls/UiCtlList.h"

int main() {
    CPlayStage stage;
    UiTest& ui = stage.ui;
    const double idle = BenchSeconds([&] { ui.Step(); }, 100);
    const auto toggle = [&] {
        FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
        ui.Step();
    };
    double opening = INFINITY;
    for (int run = 0; run < 30; ++run) {
        opening = std::min(opening, BenchSecondsOnce(toggle));
        toggle();
    }
    BenchReport("Open the window and draw it", (opening - idle) * 1e3, "ms");

    toggle();
    const auto measureSlider = [&](const char* what, uint32_t page, std::string_view name) {
        CtlPageShowPage(ui.Find("Options/1"), page);
        ui.Step();
        CtlViewSetScrollPosV(CtlPageGetPage(ui.Find("Options/1"), page), page == 1 ? 300 : 0);
        const FrameId slider = ui.Find(name);
        const uint32_t resets = GrDeviceGetResetCount();
        int32_t value = 0;
        const auto drag = [&] {
            CtlSliderSetValue(slider, ++value % 100);
            FrameNotify(slider, CTL_SLIDER_NOTIFY_CHANGED, value % 100);
            ui.Step();
        };
        const auto [dragged, still] = BenchSecondsOfTwo(
            drag, [&] { ui.Step(); }, 200);
        BenchReport(what, (dragged - still) * 1e3, "ms", GrDeviceGetResetCount() - resets, "device resets");
    };
    measureSlider("A step of the gamma slider", 1, "SliderGamma");
    measureSlider("A step of a volume slider", 2, "SliderMusic");
}
