// What texts cost: measuring them, building their models, and reading glyphs that come for the first time.
#include "Base/Rtl/Format.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Fnt/FntColor.h"
#include "Engine/Gr/Fnt/FntRange.h"
#include "Sandbox/Content/Font/FontContent.h"

namespace {

constexpr std::u16string_view SENTENCE =
    u"The merchant in the harbour sells a Fiery Dragon Sword for 250 gold, ";

void MeasureLine(const HGrFont& font, size_t length) {
    std::u16string text;
    while (text.size() < length) text += SENTENCE;
    text.resize(length);
    const auto report = [&](const char* what, double seconds) {
        BenchReport(StrPrintf("%s %u characters", what, length), seconds * 1e6, "µs",
                    seconds * 1e9 / static_cast<double>(length), "ns for each character");
    };
    report("Measure", BenchSeconds([&] { BenchKeep(GrFontMeasureText(font, text, 20)); }));
    report("Build", BenchSeconds([&] { GrFontBuildModel(font, text, 20, {}, 0xFFFFFFFF); }));
    report("Build with glow",
           BenchSeconds([&] { GrFontBuildModel(font, text, 20, {}, 0xFFFFFFFF, GR_FONT_FLAG_GLOW); }));
}

void MeasureLoading(EConstFontRange range, const char* name) {
    const ByteArray file = FontContentBuildFile({FONT_FACE_PLAIN, 20, range});
    const double seconds =
        BenchSeconds([&] { CFntRange(ConstFontGetRanges()[range].first, file).FitLetters(20, 127); });
    BenchReport(StrPrintf("Read the glyphs of %s", name), seconds * 1e3, "ms",
                static_cast<double>(file.Count()) / seconds / 1e6, "MB/s");
}

}  // namespace

int main() {
    PropContext context(true);
    const CPropScope scope(&context);
    const HGrFont font = FontContentCreate(20);
    MeasureLine(font, 20);
    MeasureLine(font, 200);
    MeasureLoading(FONT_RANGE_ASCII, "ASCII");
    MeasureLoading(FONT_RANGE_HANGUL, "Korean");
    MeasureLoading(FONT_RANGE_HAN, "Chinese");
    BenchReport("Make the ramp of a colour", BenchSeconds([] { BenchKeep(FntRamp(0xFFFFEAB8, {})); }) * 1e6,
                "µs");
}
