#include "Base/Rtl/Format.h"
#include "Benchmarks/Bench.h"
#include "Engine/Controls/List/CtlList.h"
#include "Tests/UiTest/UiTest.h"

int main() {
    constexpr size_t rowCount = 10'000;
    UiTest ui;
    const FrameId list = ui.Open(CtlListProc(), {10, 10, 410, 410});
    TArray<CtlListItem> items;
    while (items.Count() < rowCount)
        items.Add(
            {.text = CodedString(TextEncodeId(TEXT_ID_LITERAL, StrPrintf(u"Drover %u", items.Count())))});

    const auto fill = [&](size_t count) {
        double best = 1e9;
        for (int run = 0; run < 20; ++run) {
            CtlListClear(list);
            best = std::min(best, BenchSecondsOnce([&] {
                                for (size_t row = 0; row < count; ++row)
                                    CtlListInsertRow(list, {&items[row], 1});
                                ui.Step();
                            }));
        }
        return best;
    };
    const double tenth = fill(rowCount / 10), all = fill(rowCount);
    BenchReport("List: put in 10,000 rows, and draw", all * 1e3, "ms", all / tenth, "times a tenth");

    const auto [scrolled, idle] = BenchSecondsOfTwo(
        [&] {
            CtlListSetTop(list, CtlListGetTop(list) + 1);
            ui.Step();
        },
        [&] { ui.Step(); }, 100);
    BenchReport("List: scroll by a row there, and draw", scrolled * 1e3, "ms", scrolled / idle,
                "times an idle frame");
}
