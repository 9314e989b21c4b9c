#include "Benchmarks/BenchFrames.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"

int main() {
    constexpr uint32_t controlCount = 300, columns = 12;
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    const CodedString caption(TextEncodeId(TEXT_ID_LITERAL, u"Set out"));
    const std::pair<FrameRecipe, uint32_t> kinds[] = {{UiCtlBtnProc(caption), UI_CTL_BTN_STYLE_FACE},
                                                      {UiCtlBtnProc(caption), CTL_BTN_STYLE_CHECK},
                                                      {UiCtlEditProc(), 0},
                                                      {UiCtlDropListProc(TArray{caption}), 0},
                                                      {UiCtlSliderProc({0, 10}), 0}};
    FrameId window;
    const double opening = BenchOpening(ui, window, [&] {
        const FrameId made =
            FrameCreate({}, FRAME_STYLE_POPUP, 0, UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE));
        FrameSetPosSize(made, {4, 4}, {1000, 750});
        for (uint32_t i = 0; i < controlCount; ++i) {
            const auto& [recipe, styles] = kinds[i % std::size(kinds)];
            FrameSetPosSize(FrameCreate(made, styles, i, recipe),
                            {80 * static_cast<float>(i % columns), 28 * static_cast<float>(i / columns)},
                            {78, 28});
        }
        return made;
    });
    ui.Wait(1);
    const BenchFrame idle = BenchFrames(ui);
    FrameDestroy(window);
    const BenchFrame empty = BenchFrames(ui);
    BenchReport("Skin: open a window of 300 controls", opening, "ms", opening / idle.ms,
                "times an idle frame");
    BenchReport("Skin: an unchanged frame of it", idle.ms, "ms", idle.ms / empty.ms, "times an empty screen");
    BenchReport("Skin: allocations in that frame", idle.allocations, "");
}
