// Glyph records, and what fonts find out about them.
#include <gtest/gtest.h>

#include <random>

#include "Engine/Gr/Fnt/FntBuiltIn.h"
#include "Engine/Gr/Fnt/FntLevels.h"
#include "Engine/Gr/Fnt/FntRange.h"

namespace {

// Half bytes in the order of reading, written as hexadecimal digits.
ByteArray Record(std::string_view nibbles) {
    ByteArray bytes;
    for (size_t i = 0; i < nibbles.size(); ++i) {
        const auto value = static_cast<std::byte>(std::stoi(std::string(1, nibbles[i]), nullptr, 16));
        if (i % 2)
            bytes.Top() |= value << 4;
        else
            bytes.Add(value);
    }
    return bytes;
}

TArray<uint8_t> Decode(CFntReader& reader) {
    TArray<uint8_t> pixels;
    for (FntSpan span; reader.Next(span);)
        while (span.count--) pixels.Add(span.coverage);
    return pixels;
}

}  // namespace

TEST(Glyph, RecordsHoldRunsOfPixels) {
    const struct {
        const char* nibbles;
        FntBox box;
        TArray<uint8_t> pixels;
    } cases[] = {
        // top, width - 1, height - 1, mode, then runs that take turns
        {"021F13", {0, {3, 2}}, {255, 255, 0, 0, 0, 0}},
        {"721013", {7, {3, 2}}, {0, 0, 255, 255, 255, 255}},
        // Each run with its level; a single pixel where that is neither black nor white.
        {"0401700F2", {0, {5, 1}}, {189, 0, 255, 255, 255}},
        // Numbers of two and four digits
        {"82000"
         "0",
         {16, {1, 1}},
         {0}},
        {"9F310000", {153, {1, 1}}, {0}},
        // Long runs
        {"0"
         "A2"
         "0"
         "FF3",
         {0, {19, 1}},
         TArray<uint8_t>(std::vector<uint8_t>(19, 255))},
        {"0"
         "E3"
         "0"
         "FFF0",
         {0, {31, 1}},
         TArray<uint8_t>(std::vector<uint8_t>(31, 255))},
    };
    for (const auto& [nibbles, box, pixels] : cases) {
        const ByteArray record = Record(nibbles);
        CFntReader reader(record);
        EXPECT_EQ(reader.GetBox().top, box.top) << nibbles;
        EXPECT_EQ(reader.GetBox().dims, box.dims) << nibbles;
        EXPECT_EQ(Decode(reader), pixels) << nibbles;
        EXPECT_FALSE(reader.IsBroken()) << nibbles;
        EXPECT_EQ(reader.GetRecordBytes(), record.Count()) << nibbles;
    }
}

TEST(Glyph, RecordsKeepEveryPicture) {
    std::mt19937 generator(1);
    const auto random = [&](uint32_t end) { return static_cast<uint32_t>(generator() % end); };
    for (int i = 0; i < 300; ++i) {
        const FntBox box = {random(2048), {1 + random(i % 10 ? 20 : 400), 1 + random(30)}};
        TArray<uint8_t> levels;
        const uint32_t variety = 1 + random(20);
        for (uint32_t pixel = 0, level = 0; pixel < box.dims.x * box.dims.y; ++pixel) {
            if (random(variety) == 0) level = i % 3 ? random(16) : random(2) * 15;
            levels.Add(static_cast<uint8_t>(level));
        }
        ByteArray file;
        FntWrite(file, box, levels);
        CFntReader reader(file);
        const TArray<uint8_t> pixels = Decode(reader);
        ASSERT_EQ(pixels.Count(), levels.Count());
        for (size_t pixel = 0; pixel < pixels.Count(); ++pixel)
            ASSERT_EQ(pixels[pixel], FNT_INTENSITIES[levels[pixel]]);
        EXPECT_EQ(reader.GetRecordBytes(), file.Count());
        CFntReader skimmed(file);
        EXPECT_TRUE(skimmed.SkipAll());
        EXPECT_EQ(skimmed.GetRecordBytes(), file.Count());

        // Cut short, it's broken, and read no further.
        const auto part = std::span(file).first(random(static_cast<uint32_t>(file.Count())));
        CFntReader partReader(part);
        Decode(partReader);
        EXPECT_TRUE(partReader.IsBroken());
        EXPECT_FALSE(CFntReader(part).SkipAll());
    }
}

TEST(Glyph, BrokenRecordsAreNoticed) {
    for (const char* nibbles : {"", "0", "0020" /* no pixels */, "021213" /* mode 2 */,
                                "021F17" /* too long */, "0FFF00FFFFFFFFFFFFFFFFFFFF"}) {
        const ByteArray record = Record(nibbles);
        CFntReader reader(record);
        Decode(reader);
        EXPECT_TRUE(reader.IsBroken()) << nibbles;
    }
}

TEST(Glyph, LettersKnowWhereTheirInkIs) {
    // The cell has 8 rows, so a band has 2. A letter like an L, and the same shape as a sign, which keeps its
    // room.
    constexpr uint8_t picture[] = {0, 0,  0, 0, 0, 0, 0, 0,  0,  0,  0, 0,  //
                                   0, 15, 0, 0, 0, 0, 0, 15, 0,  0,  0, 0,  //
                                   0, 15, 0, 0, 0, 0, 0, 15, 15, 15, 1, 0,  //
                                   0, 0,  0, 0, 0, 0, 0, 0,  0,  0,  0, 0};
    ByteArray file;
    FntWriteGlyph(file, u'@', {6, 8}, picture);
    FntWriteGlyph(file, u'A', {6, 8}, picture);
    CFntRange range(u'@', file);
    range.FitLetters(8, 127);
    const FntGlyph& sign = *range.Find(u'@', 0);
    EXPECT_EQ(sign.box.dims, (Coord2u{6, 4}));
    EXPECT_EQ(sign.width, (std::array<uint32_t, 4>{6, 6, 6, 6}));
    const FntGlyph& letter = *range.Find(u'A', 0);
    EXPECT_EQ(letter.box.top, 2u);
    EXPECT_EQ(letter.box.dims, (Coord2u{4, 4}));
    EXPECT_EQ(letter.left, (std::array<uint32_t, 4>{0, 0, 0, 0}));
    EXPECT_EQ(letter.width, (std::array<uint32_t, 4>{0, 1, 3, 0}));
    // Faint pixels count at a lower threshold.
    range.FitLetters(8, 100);
    EXPECT_EQ(letter.width, (std::array<uint32_t, 4>{0, 1, 4, 0}));
    EXPECT_EQ(range.Find(u'B', 0), nullptr);
}

TEST(Glyph, LevelsFollowTheGlyphs) {
    FntHistogram histogram;
    EXPECT_EQ(histogram.GetPercentile(7, 200, 50), 7u);
    EXPECT_EQ(histogram.GetMode(7, 200), 7u);
    histogram.counts[0] = 1'000'000;
    histogram.counts[102] = 60;
    histogram.counts[141] = 30;
    histogram.counts[206] = 100;
    histogram.counts[222] = 100;
    histogram.counts[255] = 50;
    EXPECT_EQ(histogram.GetPercentile(1, 254, 0), 102u);
    EXPECT_EQ(histogram.GetPercentile(1, 254, 50), 206u);
    EXPECT_EQ(histogram.GetPercentile(1, 254, 100), 254u);
    EXPECT_EQ(histogram.GetMode(1, 254), 206u);
    // Sums beyond 32 bits
    FntHistogram large;
    large.counts[10] = large.counts[20] = 0xFFFFFFFF;
    EXPECT_EQ(large.GetPercentile(0, 255, 49), 10u);
    EXPECT_EQ(large.GetPercentile(0, 255, 51), 20u);

    const FntHistogram* const both[] = {&histogram};
    EXPECT_EQ(FntLevelsFit(both), (FntLevels{0, 141, 206, 255}));
    EXPECT_EQ(FntLevelsFit({}), FntLevels());
}

TEST(Glyph, BuiltInGlyphsFitTheirCell) {
    const CFntRange range(FNT_BUILT_IN_FIRST, FntBuiltInGetRecords());
    EXPECT_FALSE(range.Contains(u' '));
    EXPECT_TRUE(range.Contains(u'~'));
    EXPECT_FALSE(range.Contains(u'\x7F'));
}
