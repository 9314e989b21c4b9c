#include "Benchmarks/Bench.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"

int main() {
    constexpr uint32_t controlCount = 300, columns = 12, idleSteps = 100;
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    const CodedString caption(TextEncodeId(TEXT_ID_LITERAL, u"Set out"));
    const std::pair<FrameRecipe, uint32_t> kinds[] = {{UiCtlBtnProc(caption), UI_CTL_BTN_STYLE_FACE},
                                                      {UiCtlBtnProc(caption), CTL_BTN_STYLE_CHECK},
                                                      {UiCtlEditProc(), 0},
                                                      {UiCtlDropListProc(TArray{caption}), 0},
                                                      {UiCtlSliderProc({0, 10}), 0}};
    FrameId window;
    const auto open = [&] {
        window = FrameCreate({}, FRAME_STYLE_POPUP, 0, UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE));
        FrameSetPosSize(window, {4, 4}, {1000, 750});
        for (uint32_t i = 0; i < controlCount; ++i) {
            const auto& [recipe, styles] = kinds[i % std::size(kinds)];
            FrameSetPosSize(FrameCreate(window, styles, i, recipe),
                            {80 * static_cast<float>(i % columns), 28 * static_cast<float>(i / columns)},
                            {78, 28});
        }
        ui.Step();
    };
    double opening = 1e9;
    for (int run = 0; run < 20; ++run) {
        FrameDestroy(window);
        ui.Step();
        opening = std::min(opening, BenchSecondsOnce(open));
    }
    ui.Wait(1);

    const auto measureStep = [&] {
        double best = 1e9;
        for (uint32_t step = 0; step < idleSteps; ++step)
            best = std::min(best, BenchSecondsOnce([&] { ui.Step(); }));
        return best;
    };
    const size_t before = AllocationsGetCount();
    const double idle = measureStep();
    const auto allocations = static_cast<double>(AllocationsGetCount() - before) / idleSteps;
    FrameDestroy(window);
    const double empty = measureStep();
    BenchReport("Skin: open a window of 300 controls", opening * 1e3, "ms", opening / idle,
                "times an idle frame");
    BenchReport("Skin: an unchanged frame of it", idle * 1e3, "ms", idle / empty, "times an empty screen");
    BenchReport("Skin: allocations in that frame", allocations, "");
}
