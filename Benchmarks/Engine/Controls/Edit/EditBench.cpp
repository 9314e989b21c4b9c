#include "Benchmarks/Bench.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/UiTest/UiTest.h"

// From the key to the drawn frame. The text is one paragraph, so that no line feed stops the rewrapping.
int main() {
    UiTest ui;
    const FrameId edit =
        ui.Open(CtlEditProc(), {10, 10, 410, 310}, CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_ENABLE_IME);
    FrameSetFocus(edit);
    std::u16string text;
    while (text.size() < 10'000) text += u"The ferryman will not cross before dawn, whatever you offer. ";
    CtlEditSetText(edit, text);
    CtlEditSetSelection(edit, 5000, 5000);

    // Every key gives a line that was never drawn.
    uint32_t count = 0;
    const auto [typed, idle] = BenchSecondsOfTwo(
        [&] { ui.Type(std::u16string(1, u"salt road "[count++ % 10])); }, [&] { ui.Step(); }, 100);
    BenchReport("Edit box: type a key into 10,000 characters, and draw", typed * 1e3, "ms", typed / idle,
                "times an idle frame");
}
