#include "Base/Rtl/Str.h"
#include "Benchmarks/Bench.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Markup/MarkupLayout.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Tests/UiTest/UiTest.h"

namespace {

// From the new line to the drawn frame, scrolled to the end, with the oldest line dropped.
void MeasureChat(UiTest& ui) {
    constexpr uint32_t lineCount = 512;
    const FrameId chat = ui.Open(CtlViewProc({0, CtlFrameListProc()}), {10, 10, 460, 260},
                                 CTL_VIEW_STYLE_SCROLL_ON_LEFT | CTL_VIEW_STYLE_PAGE_BOTTOM);
    uint32_t next = 0;
    const auto addLine = [&] {
        const std::u16string line = StrPrintf(u"<a=1>Drover %u</a>: <c=#A0F5F8><quote>%s", next,
                                              next % 3 ? u"Anyone for the salt road?"
                                                       : u"Selling a shield, an axe and what is left of a "
                                                         u"bow, at the well by the old beacon, until dusk.");
        CtlFrameListAddItem(chat, 0, next, CtlTextMlProc(TextEncodeId(TEXT_ID_LITERAL, TextMarkup(line))));
        if (++next > lineCount) CtlFrameListDeleteItem(chat, next - lineCount - 1);
        CtlViewSetScrollPosV(chat, INT32_MAX);
        ui.Step();
    };
    while (next < lineCount) addLine();
    const auto [added, idle] = BenchSecondsOfTwo(
        addLine, [&] { ui.Step(); }, 100);
    BenchReport("Chat: add a line to 512, and draw", added * 1e3, "ms", added / idle, "times an idle frame");
}

void MeasurePage() {
    constexpr size_t length = 4000;
    std::u16string marked, plain;
    while (marked.size() < length)
        marked +=
            u"The ferryman will <b>not</b> cross before dawn. Show him the <c=@ItemRare>Warden's Shield</c>, "
            u"or read <a=1>what the atlas says</a> while you wait.<br>";
    while (plain.size() < length) plain += u"The ferryman will not cross before dawn. ";
    const auto [ours, other] =
        BenchSecondsOfTwo([&] { BenchKeep(MarkupLayOut(MarkupParse(marked), {}, 400)); },
                          [&] {
                              BenchKeep(FrameMeasureText({}, plain, {0, 0, 400, 1e5f}, {.style = 0}));
                          },
                          100);
    BenchReport("Markup: parse and lay out 4,000 characters", ours * 1e3, "ms", ours / other,
                "times plain text");

    // Each of these could make the time grow faster than the text.
    for (const std::u16string_view unit : {u"word ", u"<b>", u"<a=1>x</a>", u"<c x x x"}) {
        const auto measure = [&](size_t size) {
            std::u16string text;
            while (text.size() < size) text += unit;
            return [text = text + u">"] { BenchKeep(MarkupLayOut(MarkupParse(text), {}, 400)); };
        };
        const auto [large, small] = BenchSecondsOfTwo(measure(100 * length), measure(10 * length), 2);
        BenchReport("Markup: 400,000 characters of " + StrToUtf8(unit), large * 1e3, "ms", large / small,
                    "times a tenth");
    }
}

}  // namespace

int main() {
    UiTest ui;
    MeasureChat(ui);
    MeasurePage();
    ui.ExpectError("CtlTextMl::");
}
