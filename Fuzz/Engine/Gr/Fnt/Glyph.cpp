#include "Engine/Gr/Fnt/FntBuiltIn.h"
#include "Engine/Gr/Fnt/FntCanvas.h"
#include "Fuzz/Fuzz.h"

// A glyph file, as a font reads and draws it.
void FuzzInput(std::span<const std::byte> input) {
    CFntCanvas canvas({0, 0, 40, 20});
    FntHistogram histogram;
    for (int i = 0; i < 100 && !input.empty(); ++i) {
        CFntReader reader(input), skimmed(input);
        for (FntSpan span; reader.Next(span);) {
        }
        ASSERT(skimmed.SkipAll() == !reader.IsBroken());
        if (reader.IsBroken()) return;
        ASSERT(skimmed.GetRecordBytes() == reader.GetRecordBytes());
        const auto record = input.first(reader.GetRecordBytes());
        histogram.Add(record);
        canvas.Draw({record, reader.GetBox()}, i - 10);
        input = input.subspan(record.size());
    }
}

std::vector<ByteArray> FuzzSeeds() { return {ByteArray(FntBuiltInGetRecords())}; }
