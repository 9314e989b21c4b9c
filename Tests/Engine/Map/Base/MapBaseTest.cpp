#include <gtest/gtest.h>

#include <random>

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Map/Base/MapMission.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MapVisBits.h"
#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Base/MsProgress.h"

TEST(MsChunk, ReadsWhatIsWrittenAndNothingThatIsCutShort) {
    const TArray<uint32_t> entries = {11, 22};
    for (const EMapStage stage : {MAP_STAGE_STRIP, MAP_STAGE_BLOAT}) {
        ByteWriter writer;
        MsChunkWrite(stage, writer, 7, [&] { MsWriteList<uint16_t>(writer, entries); });
        const auto bytes = writer.Bytes();
        ASSERT_EQ(bytes.size(), stage == MAP_STAGE_STRIP ? 11u : 15u);

        ByteCursor cursor(bytes);
        EXPECT_FALSE(MsChunkReadOptional(stage, cursor, 8));
        EXPECT_EQ(*MsChunkReadList32(stage, cursor, 7), entries);
        for (size_t size = 0; size < bytes.size(); ++size) {
            ByteCursor cut(bytes.first(size));
            EXPECT_FALSE(MsChunkReadList32(stage, cut, 7));
        }
        if (stage == MAP_STAGE_STRIP) continue;
        ByteCursor whole(bytes), cut(bytes.first(14));
        EXPECT_TRUE(MsChunkSkip(stage, whole) && whole.IsAtEnd());
        EXPECT_FALSE(MsChunkSkip(stage, cut));
    }
}

TEST(MsProgress, SharesNestAndNeverPassTheirTask) {
    std::vector<float> seen;
    MsProgress progress([&](float value) { seen.push_back(value); });
    const auto pass = [] { return Result<void>(); };
    const auto tooMuch = [&] { return progress.RunSteps({{0.5f, pass}, {0.75f, pass}}); };
    const auto fail = [] { return Result<void>(Fail("broken")); };
    EXPECT_EQ(progress.RunSteps({{0.5f, tooMuch}, {0.25f, fail}, {0.25f, pass}}).Error(), "broken");
    EXPECT_TRUE(progress.RunSteps({{0.5f, pass}}));
    EXPECT_EQ(seen, (std::vector{0.25f, 0.5f, 0.5f, 1.0f}));
}

TEST(MapDependencies, NameOnlyArchiveFiles) {
    const MapDependencies files = {FilePath(0x300001), FilePath(5)};
    ByteWriter writer;
    writer.WriteBytes(MapPathWrite(files));
    writer.Write(u'x');
    EXPECT_EQ(*MapPathRead(writer.Bytes()), files) << "a name without an end is left out";
    writer.Write(u'\0');
    EXPECT_EQ(MapPathRead(writer.Bytes()).Error(), "MapPath: Invalid filename 'x'");
    EXPECT_EQ(MapPathRead(writer.Bytes().first(4)).Error(), "MapPath: Invalid size");
}

TEST(MapParams, AreCheckedAndKeyedByTheName) {
    MapParams params = MapParamsCreateDefault({9216, 3072});
    EXPECT_EQ(params.rect, (RectF{-3072, 0, 6144, 3072}));
    params.guid = {1, 2, 3, 4};
    for (const auto& [stored, read] : {std::pair{0u, 0x1000000u}, {0x4000001u, 0x4000021u}}) {
        params.flags = stored;
        const ByteArray bytes = MapParamsWrite(params, u"Vale");
        EXPECT_EQ(bytes.Count(), 41u);
        EXPECT_EQ(MapParamsRead(bytes, u"VALE")->flags, read);
        EXPECT_EQ(MapParamsRead(bytes, u"VALE")->guid, params.guid);
        EXPECT_NE(MapParamsRead(bytes, u"Hill")->guid, params.guid);
        EXPECT_FALSE(MapParamsRead(bytes, u"")) << "a file id without a coded name";
    }
    for (const float east : {-3072.0f, 5000.0f, 127 * CHUNK_DIMS, NAN, INFINITY}) {
        params.rect.x1 = east;
        EXPECT_FALSE(MapParamsRead(MapParamsWrite(params, u"Vale"), u"Vale")) << east;
    }
}

TEST(MapMission, KeepsTheListsThatAreWhole) {
    MapMission mission = MapMissionCreateDefault();
    mission.startPoints[1].Add({{-7, 9}, -MATH_PI, 77});
    const ByteArray bytes = MapMissionWrite(mission);
    ASSERT_EQ(bytes.Count(), 29u + 15 + 28 + 10);
    const MapMission read = *MapMissionRead(std::span(bytes).first(bytes.Count() - 1));
    EXPECT_EQ(read.GetStartPoint(1, 1)->position, (Coord2f{-7, 9}));
    EXPECT_FLOAT_EQ(read.GetStartPoint(1, 1)->facingRadians, -MATH_PI);
    EXPECT_FALSE(read.GetStartPoint(1, 2) || read.GetStartPoint(2, 0));
    EXPECT_FALSE(MapMissionRead(std::span(bytes).first(28)));
}

TEST(MapVisBits, EachLevelHoldsExactlyTheCellsAboveAVisibleOne) {
    CMapVisBits bits({3, 20});
    for (const Coord2i inWindow : {Coord2i{0, 0}, {399, 399}, {223, 64}}) {
        std::ranges::fill(bits.GetLevel(MAP_VIS_NORMAL, 0), 0);
        bits.GetLevel(MAP_VIS_NORMAL, 0)[inWindow.y * 13 + inWindow.x / 32] = 1u << inWindow.x % 32;
        bits.BuildCoarseLevels();
        const Coord2i cell = inWindow + Coord2i{3 - 12, 20 - 12} * 16;
        for (uint32_t level = 0; level < MAP_VIS_MIP_LEVELS; ++level) {
            std::vector<Coord2i> found;
            MapForEachCell({-150, 0, 300, 550}, [&](Coord2i at) {
                if (bits.Test(MAP_VIS_NORMAL, level, at)) found.push_back(at);
            });
            EXPECT_EQ(found, (std::vector<Coord2i>{{cell.x >> level, cell.y >> level}}));
        }
    }
}

TEST(CellWindow, EachCellEntersAndLeavesOnce) {
    std::mt19937 random(2);
    TCellWindow<std::optional<Coord2i>> window({5, 4});
    int alive = 0;
    for (int i = 0; i < 500; ++i) {
        const auto pick = [&](int from, int count) { return from + static_cast<int>(random() % count); };
        const Coord2i corner = {pick(-6, 9), pick(-6, 9)};
        const RectI rect = {corner.x, corner.y, corner.x + pick(0, 6), corner.y + pick(0, 5)};
        window.MoveTo(
            rect, [&](Coord2i cell, auto& value) { alive += !std::exchange(value, cell); },
            [&](Coord2i cell, auto& value) { alive -= value == cell; });
        ASSERT_EQ(alive, rect.Width() * rect.Height());
        MapForEachCell(rect, [&](Coord2i cell) { ASSERT_EQ(*window.Find(cell), cell); });
        EXPECT_FALSE(window.Find({rect.x1, rect.y0}));
    }
}
