#include <gtest/gtest.h>

#include <thread>

#include "Base/File/File.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Map/MapFile.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/LogCapture.h"

namespace {

constexpr RectF DEFAULT_RECT = {-3072, -3072, 3072, 3072};
constexpr MapCamera CAMERA = {{0, -500, -300}, {0, 0, 0}};

bool Has(const std::string& log, std::string_view text) { return log.find(text) != log.npos; }

class MapFile : public testing::Test, public CMapStage {
protected:
    static MapDesc DescribeHut() {
        MapDesc map = MapDescribePlain(1);
        map.props.Add({.model = YARD_FILE_HUT, .position = {500, 500, 0}, .id = 7});
        map.mission.startPoints[0].Add({{1000, 1000}});
        return map;
    }
    ByteArray Read(EMapStream stream) const { return *FileRead({m_id, stream}); }
    void Write(EMapStream stream, std::span<const std::byte> bytes) const {
        ASSERT_TRUE(FileWrite({m_id, stream}, bytes));
    }

    const FileId m_id = Store(DescribeHut());
    CLogCapture m_log;
};

TEST_F(MapFile, ADamagedConversionMendsItselfOnce) {
    const ByteArray good = Read(MAP_STREAM_BLOATED);
    Write(MAP_STREAM_BLOATED,
          MapReplaceChunk(good, MapChunkId(MAP_CHUNK_SIGHT, MAP_STAGE_BLOAT), ByteArray{{}}));
    TArray<float> progress;
    MapCreate(m_id, [&](float value) { progress.Add(value); });
    const std::string log = m_log.Take();
    EXPECT_TRUE(Has(log, "corrupt chunk 'Sight Bloated Data'") && Has(log, "Attempting to re-bloat")) << log;
    EXPECT_EQ(Read(MAP_STREAM_BLOATED), good);
    EXPECT_EQ(MapGetStartPoint(0, 0)->position, (Coord2f{1000, 1000}));
    EXPECT_TRUE(MapPathIsSynced());
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_NEAR(progress.Top(), 1, 1e-4f);

    MapCreate(m_id);
    EXPECT_FALSE(Has(m_log.Take(), "Map"));
    EXPECT_TRUE(ModelGetModulate2x()) << "the old map's end mustn't switch the new one's mode off";
    MapDestroy();
    EXPECT_FALSE(ModelGetModulate2x() || MapIsCreated());
}

TEST_F(MapFile, WhatCannotBeConvertedGivesTheDefaultMapAndStoresNothing) {
    const ByteArray good = Read(MAP_STREAM_STRIPPED);
    const auto with = [&](EMapChunk chunk, const ByteArray& data, EMapChunkKind kind = MAP_CHUNK_DATA) {
        return MapReplaceChunk(good, MapChunkId(chunk, MAP_STAGE_STRIP, kind), data);
    };
    const ByteArray junk = {std::byte{1}, std::byte{2}};
    const std::pair<ByteArray, const char*> cases[] = {
        {junk, "is not a valid riff type"},
        {with(MAP_CHUNK_HEADER, {}), "missing chunk 'Header Stripped Data'"},
        {with(MAP_CHUNK_PARAMS, junk), "corrupt chunk 'Map Parameters Stripped Data'"},
        {with(MAP_CHUNK_COLLISION, junk), "corrupt chunk 'Collision Stripped Data'"},
        {with(MAP_CHUNK_PROPS, junk, MAP_CHUNK_DEPENDENCIES), "corrupt chunk 'Props Stripped Dependencies'"},
        {with(MAP_CHUNK_PROPS, {}, MAP_CHUNK_DEPENDENCIES), "corrupt chunk 'Props Stripped Data'"},
        {with(MAP_CHUNK_PROPS, MapPathWrite({{0x7E0000}}), MAP_CHUNK_DEPENDENCIES),
         "Prop FileExists: 007e0000"},
    };
    ASSERT_TRUE(FileDelete({m_id, MAP_STREAM_BLOATED}));
    for (const auto& [stripped, message] : cases) {
        Write(MAP_STREAM_STRIPPED, stripped);
        MapCreate(m_id);
        const std::string log = m_log.Take();
        EXPECT_TRUE(Has(log, message) && Has(log, "Creating default map")) << log;
        EXPECT_EQ(MapGetRect(), DEFAULT_RECT);
        EXPECT_FALSE(FileExists({m_id, MAP_STREAM_BLOATED}));
    }
    Frame(CAMERA);
    EXPECT_EQ(MapGetAltitude({}), -100);
}

TEST_F(MapFile, AHeaderAloneIsAMapWithoutSizeThatCanStillBeUsed) {
    const uint32_t id = MapChunkId(MAP_CHUNK_HEADER, MAP_STAGE_BLOAT);
    const ByteArray whole = Read(MAP_STREAM_BLOATED);
    Write(MAP_STREAM_BLOATED,
          MapReplaceChunk(CRiffWriter(RIFF_TYPE_MAP).Save(), id, CRiffReader::Open(whole)->Find(id)));
    MapCreate(m_id);
    EXPECT_TRUE(MathRectIsEmpty(MapGetRect()));
    MapTogglePathTileOverlay();
    Frame(CAMERA);
    Frame(CAMERA);
    EXPECT_FALSE(MapPathValidatePoint({}));
    EXPECT_EQ(MapGetCubeMap({}), MapGetCubeMap({1, 2, 3}));
    EXPECT_FALSE(MapGetGlobalCubeMap(MAP_CUBE_MAP_GLOBAL));
}

TEST_F(MapFile, ConversionsMayOverlapWithEachOtherAndWithDrawing) {
    const ByteArray stripped = Read(MAP_STREAM_STRIPPED), bloated = Read(MAP_STREAM_BLOATED);
    const auto convert = [&] {
        for (int i = 0; i < 3; ++i) EXPECT_TRUE(MapBloat(m_id, stripped));
    };
    {
        const std::jthread first(convert), second(convert);
        for (int i = 0; i < 3; ++i) {
            MapCreate(m_id);
            Frame(CAMERA);
        }
    }
    EXPECT_EQ(Read(MAP_STREAM_BLOATED), bloated);
    EXPECT_FALSE(Has(m_log.Take(), "Map"));
}

}  // namespace
