#include "Engine/Gr/Fnt/GrFont.h"

#include <gtest/gtest.h>

#include <fstream>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Gr/Device/IGrDevice.h"
#include "Engine/Gr/Fnt/FntRange.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Gr/Scene/IGrModel.h"

namespace {

class Clock : public IClock {
public:
    uint32_t GetMs() override { return ms; }
    uint64_t GetFileTime() override { return uint64_t{ms} * 10'000; }

    uint32_t ms = 1'000'000;
};

// Glyphs are four pixels wide in a cell of 24 × 16, where letters stand a pixel apart.
class Font : public testing::Test {
protected:
    Font() {
        DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
        device = GrDeviceCreate();
        GrDeviceSetMode(GR_MODE_WINDOWED);
    }
    ~Font() override {
        font.Close();
        device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
        LogRemoveSink(sink);
    }

    // Rows of quarters of the cell, with '#' for ink.
    static void AddGlyph(ByteArray& file, char16_t ch, std::array<std::string_view, 4> quarters) {
        TArray<uint8_t> levels;
        for (const std::string_view quarter : quarters)
            for (int row = 0; row < 4; ++row)
                for (const char c : quarter) levels.Add(c == '#' ? 15 : 0);
        FntWriteGlyph(file, ch, {4, 16}, levels);
    }
    static FilePath Write(const ByteArray& file, const std::string& name) {
        const std::string path = testing::TempDir() + "/" + name;
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.Count()));
        return FilePath::FromDisk(path);
    }
    static ByteArray MakeSigns() {
        ByteArray file;
        AddGlyph(file, u'^', {"....", "....", "####", "####"});
        AddGlyph(file, u'_', {"....", "....", "....", "####"});
        return file;
    }
    void AddLetters() {
        ByteArray file;
        AddGlyph(file, u'A', {"....", "####", "####", "####"});
        AddGlyph(file, u'B', {"####", "#...", "#...", "#..."});  // its arm reaches over what follows
        GrFontAddRange(font, u'A', u'Z', Write(file, "letters"));
        GrFontAddRange(font, u'^', u'a', Write(MakeSigns(), "signs"));
    }
    float Measure(std::u16string_view text, uint32_t flags = 0) {
        const GrFontExtent extent = GrFontMeasureText(font, text, 16, flags);
        EXPECT_EQ(extent.characters, text.size());
        return extent.width;
    }

    Clock clock;
    PropContext context{true, &clock};
    CPropScope scope{&context};
    CDdiRecorder driver;
    HGrDevice device;
    HGrFont font = GrFontCreate({24, 16});
    std::string log;
    int sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_PERF) log += std::string(line) + "\n";
    });
};

}  // namespace

TEST_F(Font, LettersMoveTogether) {
    AddLetters();
    EXPECT_EQ(Measure(u""), 0);
    EXPECT_EQ(Measure(u"A"), 5);
    EXPECT_EQ(Measure(u"AA"), 10);
    // The A goes under the arm, but not farther than a third of its width.
    EXPECT_EQ(Measure(u"BA"), 9);
    // Signs have their room to themselves.
    EXPECT_EQ(Measure(u"^"), 4);
    EXPECT_EQ(Measure(u"^^"), 8);
    EXPECT_EQ(Measure(u"^A^"), 14);
    EXPECT_EQ(Measure(u"B^"), 9);
    // Spaces are a quarter of the cell's height, and so is what the font lacks.
    for (const char16_t ch : {u' ', u'C', u'é', u'\n', u'漢'})
        EXPECT_EQ(Measure(std::u16string{u'A', ch, u'A'}), 14);
    EXPECT_EQ(Measure(u"AA", GR_FONT_FLAG_BOLD), 12);
    EXPECT_EQ(Measure(u"^^", GR_FONT_FLAG_BOLD), 10);
    // At another height
    EXPECT_EQ(GrFontMeasureText(font, u"AA", 8).width, 5);
    EXPECT_EQ(log, "");
}

TEST_F(Font, MeasuringStopsAtTheWidth) {
    AddLetters();
    const struct {
        const char16_t* text;
        float maxWidth;
        uint32_t flags;
        GrFontExtent expected;
    } cases[] = {
        {u"AAA", 30, 0, {3, 15}},
        {u"AAA", 28, 0, {2, 10}},
        {u"AAA", 8, 0, {0, 0}},
        {u"AAA", 0, 0, {0, 0}},
        {u"AAA", -5, 0, {0, 0}},
        {u"A_AA", 28, GR_FONT_FLAG_ACCEL, {3, 10}},
        // A mark stays with its character, and one at the end is passed.
        {u"A_AA", 10, GR_FONT_FLAG_ACCEL, {1, 5}},
        {u"A_", 10, GR_FONT_FLAG_ACCEL, {2, 5}},
        {u"__", 100, GR_FONT_FLAG_ACCEL, {2, 4}},
        {u"____", 100, GR_FONT_FLAG_ACCEL, {4, 8}},
        {u"__", 100, 0, {2, 8}},
    };
    // Twice the font's height, so widths double.
    for (const auto& [text, maxWidth, flags, expected] : cases) {
        const GrFontExtent extent = GrFontMeasureText(font, text, 32, flags, maxWidth);
        EXPECT_EQ(extent.characters, expected.characters) << StrPrintf("%s %f", text, maxWidth);
        EXPECT_EQ(extent.width, expected.width * 2) << StrPrintf("%s %f", text, maxWidth);
    }
    EXPECT_EQ(GrFontMeasureText(font, std::u16string_view(u"A\0A", 3), 16).characters, 1u);
}

TEST_F(Font, BadGlyphFilesCountAsMissing) {
    const ByteArray signs = MakeSigns();
    ByteArray cut = signs;
    cut.Pop();
    GrFontAddRange(font, u'A', u'Z', FilePath::FromDisk(testing::TempDir() + "/missing"));
    GrFontAddRange(font, u'a', u'z', Write(cut, "cut"));
    GrFontAddRange(font, u'^', u'_', Write(signs, "tooMany"));
    GrFontAddRange(font, u'0', u'9', Write({}, "empty"));
    EXPECT_EQ(Measure(u"Aa^0"), 16);
    EXPECT_EQ(Measure(u"Aa^0"), 16);
    EXPECT_EQ(log,
              "Failed to load font range 0x41 - 0x5a\nFailed to load font range 0x61 - 0x7a\n"
              "Failed to load font range 0x5e - 0x5f\nFailed to load font range 0x30 - 0x39\n");
}

TEST_F(Font, UnusedGlyphsGoAndComeBack) {
    AddLetters();
    EXPECT_EQ(Measure(u"A^"), 9);
    // A file that has changed shows whether it was read again.
    ByteArray wide;
    FntWriteGlyph(wide, u'^', {9, 1}, std::array<uint8_t, 9>{});
    Write(wide, "signs");
    const auto endFrameAfter = [&](uint32_t ms) {
        clock.ms += ms;
        GrDeviceEndFrame();
    };
    endFrameAfter(200'000);
    EXPECT_EQ(Measure(u"A"), 5);
    endFrameAfter(100'000);
    GrFontPurgePages();
    EXPECT_EQ(Measure(u"A"), 5);
    endFrameAfter(0);
    EXPECT_EQ(Measure(u"^"), 4);
    endFrameAfter(300'001);
    GrFontPurgePages();
    EXPECT_EQ(Measure(u"^"), 9);
    EXPECT_EQ(Measure(u"A"), 5);
}

TEST_F(Font, AutomaticLevelsIgnoreWhatIsNotLoaded) {
    font = GrFontCreate({24, 16}, true);
    AddLetters();
    EXPECT_EQ(Measure(u"AA"), 10);
}

TEST_F(Font, TextsBecomeModels) {
    AddLetters();
    const std::u16string longText(600, u'A');  // 3000 pixels: two pages
    const HGrModel model = GrFontBuildModel(font, longText, 32, {10, 20, 3}, 0xFFFFFFFF);
    const HGrGeometry first = IGrModelGetSubmodelGeometry(model, 0),
                      last = IGrModelGetSubmodelGeometry(model, 1);
    const auto getVertices = [](const HGrGeometry& geometry) {
        const auto bytes = static_cast<CGrGeoset*>(HandleGetObject(geometry))->GetData().vertices;
        return std::span(reinterpret_cast<const std::array<float, 5>*>(bytes.data()), bytes.size() / 20);
    };
    // The whole line, with the column before it
    EXPECT_EQ(getVertices(first).front(), (std::array<float, 5>{10, 52, 3, 0.5f / 256, 0.5f / 256}));
    const auto end = getVertices(last).back();
    EXPECT_EQ(end[0], 10 + 2 * 3001);
    EXPECT_EQ(end[1], 20);
    // An empty one has no height: there is nothing to underline.
    const HGrModel empty = GrFontBuildModel(font, u"", 16, {}, 0xFFFFFFFF, GR_FONT_FLAG_UNDERLINE);
    const auto corners = getVertices(IGrModelGetSubmodelGeometry(empty, 0));
    EXPECT_EQ(corners.front()[1], corners.back()[1]);

    // Rooms in the sheets are used again.
    const auto countSheets = [] {
        GrDeviceEndFrame();
        return GrPerfCounterGet(GR_COUNTER_FONT_SHEETS, GR_PERIOD_LAST_FRAME);
    };
    const uint32_t sheetCount = countSheets();
    for (int i = 0; i < 300; ++i) {
        const RectF nowhere = {};
        const HGrModel models[] = {GrFontBuildModel(font, u"AAAAAAAAAAAA", 16, {}, 0xFFFFFFFF),
                                   GrFontBuildModel(font, u"", 16, {}, 0xFFFFFFFF),
                                   GrFontBuildModel(font, u"A", 16, {5, 5, 0}, 0xFFFFFFFF, 0, &nowhere)};
    }
    EXPECT_LE(countSheets(), sheetCount + 1);
}

TEST_F(Font, FramesThatAlwaysBuildAreReported) {
    AddLetters();
    const auto runFrame = [&](int buildCount) {
        for (int i = 0; i < buildCount; ++i) GrFontBuildModel(font, u"A", 16, {}, 0xFFFFFFFF);
        clock.ms += 20;
        GrDeviceEndFrame();
    };
    // Windows that open now and then
    for (int frame = 0; frame < 40; ++frame) {
        runFrame(51);
        runFrame(50);
    }
    for (int frame = 0; frame < 16; ++frame) runFrame(51);
    EXPECT_EQ(log, "");
    runFrame(51);
    EXPECT_EQ(log, "GrFontBuildModel(): Extremely frequent calls. 1 pages allocated.\n");
}
