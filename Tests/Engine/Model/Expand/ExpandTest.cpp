#include <gtest/gtest.h>

#include "Engine/Model/Expand/DeltaCodec.h"
#include "Engine/Model/Expand/IMdlDecomp.h"
#include "Engine/Model/Format/ModelFvf.h"
#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelInfo.h"
#include "Tests/Engine/Model/Expand/HandLaid.h"
#include "Tests/LogCapture.h"

namespace {

constexpr FileId NAME = 0x1234;

ByteArray FileWith(uint32_t chunk, const ByteArray& bytes) {
    CRiffWriter file(RIFF_TYPE_MODEL);
    file.Set(chunk, bytes);
    return file.Save();
}

TEST(DeltaCodec, DecodesWords) {
    const std::tuple<ByteArray, int, const char*> cases[] = {{Raw().Bytes({0x05}), 105, ""},
                                                             {Raw().Bytes({0x45}), 95, ""},
                                                             {Raw().Bytes({0x80, 0x01}), 164, ""},
                                                             {Raw().Bytes({0xBF, 0xFF, 0x07}), 99, ""},
                                                             {Raw().Bytes({0x80, 0x80, 0x08}), -1, "lvl(3)"},
                                                             {Raw().Bytes({0x80}), -1, "lvl(1)"},
                                                             {Raw(), -1, "lvl(0)"}};
    CLogCapture log;
    for (const auto& [bytes, expected, logged] : cases) {
        CModelCursor in(bytes);
        const int value = ExpandSignedDeltaVLEToWord(in, 100);
        EXPECT_EQ(in.IsSound() ? value : -1, expected);
        EXPECT_EQ(log.Take(),
                  *logged ? StrPrintf("ExpandSignedDeltaVLEToWord() parse error %s\n", logged) : "");
    }
}

TEST(DeltaCodec, DecodesRisingTimes) {
    const std::tuple<ByteArray, size_t, TArray<uint32_t>, std::string> cases[] = {
        {Raw().Bytes({0x4A, 0x40, 0x40}), 3, {10, 20, 30}, ""},
        {Raw().Bytes({0x4A, 0x15}), 2, {10, 4294967295}, ""},
        {Raw().Bytes({0xFF, 0xFF, 0xFF, 0xFF, 0x1F}), 1, {4294967295}, ""},
        {Raw().Bytes({0xFF, 0xFF, 0xFF, 0xFF, 0x20}), 1, {}, "lvl(4)\n"},
        {Raw().Bytes({0x4A, 0x0F}),
         2,
         {10},
         "error 5 10 0 15\nExpandUnsignedDeltaDeltaVLEToDword() parse error lvl(5)\n"},
        {Raw(), 1, {}, ""}};
    CLogCapture log;
    for (const auto& [bytes, count, expected, logged] : cases) {
        CModelCursor in(bytes);
        EXPECT_EQ(ExpandUnsignedDeltaDeltaVLEToDword(in, count), expected);
        EXPECT_EQ(in.IsSound(), expected.Count() == count);
        const std::string lines = log.Take();
        EXPECT_TRUE(logged.empty() ? lines.empty() : lines.ends_with(logged)) << lines;
    }
}

TEST(Expand, RotationKeysAreTheProductOfThreeTurns) {
    using Matrix = std::array<std::array<double, 3>, 3>;
    for (uint32_t i = 0; i < 200; ++i) {
        const uint16_t words[] = {uint16_t(i * 7919), uint16_t(i * 16384), uint16_t(i * 30011)};
        Matrix m = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
        for (size_t axis = 0; axis < 3; ++axis) {
            const double angle = words[axis] * 2 * M_PI / 65535 - M_PI, c = std::cos(angle),
                         s = std::sin(angle);
            const size_t a = (axis + 1) % 3, b = (axis + 2) % 3;
            for (auto& row : m)
                std::tie(row[a], row[b]) = std::pair(row[a] * c - row[b] * s, row[a] * s + row[b] * c);
        }
        const auto [x, y, z, w] = IMdlDecompRotation(words[0], words[1], words[2]);
        EXPECT_NEAR(4 * w * w, 1 + m[0][0] + m[1][1] + m[2][2], 1e-5);
        EXPECT_NEAR(4 * w * x, m[1][2] - m[2][1], 1e-5);
        EXPECT_NEAR(4 * w * y, m[2][0] - m[0][2], 1e-5);
        EXPECT_NEAR(4 * w * z, m[0][1] - m[1][0], 1e-5);
        EXPECT_NEAR(4 * x * y, m[0][1] + m[1][0], 1e-5);
    }
}

TEST(Expand, ConvertsVertexFormats) {
    EXPECT_EQ(ModelFvfToGrFvf(0xFFFFFFFF), 0xFF3Fu);
    const auto agree = [](float difference) {
        const ByteArray a = Raw().Floats({1, 2, 3, 0, 0, 0.5f, 0}),
                        b = Raw().Floats({7, 8, 9, 0, 0, 0.5f + difference, 0});
        return ModelFvfTexcoordsEqual(GR_FVF_POSITION | GR_FVF_TEXCOORDS(2), a.data(), b.data());
    };
    EXPECT_TRUE(agree(1.0f / 256));
    EXPECT_FALSE(agree(0.004f));
}

TEST(Expand, JudgesEachSmallChunkByItself) {
    const struct {
        uint32_t chunk;
        ByteArray bytes;
        uint32_t target;
        size_t targetSize;
        bool fails;
    } cases[] = {
        {3003, Raw().Words({1}), 4005, 0, false},
        {3003, Raw().Bytes({1, 0, 0}), 4005, 0, true},
        {3006, Raw().Words({1}), 4009, 4, false},
        {3002, Raw().Words({2}).Bytes({0, 0, 0}), 4004, 0, false},
        {3002, Raw().Words({2, 0}), 4004, 8, false},
        {3002, Raw().Words({2, 1}), 4004, 0, true},
        {3007, Raw().Words({1, 0}), 4011, 0, true},
        {3007, Raw().Words({1}), 4011, 0, false},
        {3000, Raw().Words({38}), 4000, 0, false},
        {3000, Raw().Words({38}).Zeros(11), 4000, 84, false},
        {3000, Raw().Words({38}).Zeros(12), 4000, 0, true},
        {3001, Raw().Words({38}).Zeros(10), 4001, 0, true},
    };
    for (const auto& [chunk, bytes, target, targetSize, fails] : cases) {
        const MdlExpansion expansion = *MdlDecomp(NAME, FileWith(chunk, bytes));
        EXPECT_EQ(expansion.hasFailedChunk, fails) << chunk << " of " << bytes.Count();
        EXPECT_EQ(CRiffReader::Open(expansion.model)->Find(target).size() +
                      CRiffReader::Open(expansion.info)->Find(target).size(),
                  targetSize);
        EXPECT_EQ(ByteArray(CRiffReader::Open(expansion.info)->Find(4012)),
                  ByteArray(Raw().Words({1, 0, 0})));
    }
    CLogCapture log;
    EXPECT_TRUE(MdlDecomp(NAME, FileWith(3003, Raw().Bytes({1})))->hasFailedChunk);
    EXPECT_EQ(log.Take(), "Model Decomp failed on '0x001234' chunk 3003 size 1 flags 0\nchecksum 4416ade0\n");
}

class HandLaid : public testing::Test {
protected:
    CLogCapture m_log;
    const MdlExpansion m_expansion = *MdlDecomp(NAME, HandLaidModel());
    const CRiffReader m_file = *CRiffReader::Open(m_expansion.model);
};

TEST_F(HandLaid, HasItsCountsInTheHeaders) {
    EXPECT_EQ(m_log.Take(), "Model (0x001234): Sound effect missing sequence 7:2\n");
    EXPECT_EQ(ByteArray(m_file.Find(4000).subspan(0x30, 36)),
              ByteArray(Raw().Bytes({1, 1, 1, 0}).Words({272, 1, 2, 1, 1, 1}).Halves({1, 1, 1, 1})));
    EXPECT_EQ(
        ByteArray(m_file.Find(4001).subspan(0x2C, 44)),
        ByteArray(
            Raw().Words({2, 2, 2, 1}).Halves({2, 1}).Words({2, 1, 1, 0}).Halves({1, 1}).Bytes({1, 1, 1, 1})));
}

TEST_F(HandLaid, HasItsMaterials) {
    const ModelGeometryData g = *ModelReadGeometry(m_file);
    EXPECT_EQ(g.flags, 0x2Du);
    const ModelMaterial layered = {0x40080,
                                   0xD,
                                   77,
                                   false,
                                   {{{0xA2, 0, false, 0, true}, GR_TEXOP_ALPHA_TEST, 0},
                                    {{0, 1, false, MODEL_BLIT_NONE}, GR_TEXOP_MODULATE_2X, -2}},
                                   15};
    const ModelMaterial binary = {.flags = 1,
                                  .isBinary = true,
                                  .textures = {{0, 1, true, 4}},
                                  .constants = {{2, 78, "k"}},
                                  .texTransforms = {{}}};
    EXPECT_EQ(g.materials, (TArray<ModelMaterial>{layered, binary}));
    EXPECT_EQ(FileResolveName(NAME, g.textureNames[1]), FilePath(2));
    EXPECT_TRUE(FileResolveName(NAME, g.materialFiles[0]).IsEmpty());
    EXPECT_EQ(FileResolveName(FilePath::FromDisk("/art/x.mdl"), g.materialFiles[0]).GetDiskPath(), "/art/a");
}

TEST_F(HandLaid, HasItsMeshes) {
    const ModelGeometryData g = *ModelReadGeometry(m_file);
    const ModelGeoset& geoset = g.geosets[0];
    struct Vertex {
        Coord3f position;
        uint32_t group;
        Coord3f normal;
        Coord2f uv;
    };
    const auto vertices = *ByteCursor(geoset.vertices).ReadArray<Vertex>(5);
    const Vertex expected[] = {{{0, 0, 0}, 0, {0, 0, 1}, {0, -0.5f}},
                               {{1, 0, 0}, 0, {0, 0, -1}, {1, -1}},
                               {{2, 0, 0}, 0, {-1, -1, 0}, {0, -1}},
                               {{3, 0, 0}, 1, {-1, -1, 0}, {5, -1}},
                               {{4, 5, 6}, 1, {-1, -1, 0}, {6, 0}}};
    for (size_t i = 0; i < 5; ++i) {
        EXPECT_EQ(vertices[i].position, expected[i].position);
        EXPECT_EQ(vertices[i].group, expected[i].group);
        EXPECT_LT(
            MathLength(vertices[i].normal - expected[i].normal) + MathLength(vertices[i].uv - expected[i].uv),
            1e-4f);
    }
    EXPECT_TRUE(geoset.isFineDetail && geoset.material == 1 && geoset.seams[0].keys[1] == 200 &&
                g.transformCount == 2);
    EXPECT_EQ(geoset.indices[2], (TArray<uint16_t>{0, 1, 4}));
    EXPECT_EQ(geoset.groups.bones, (TArray<uint32_t>{0, 0, 1}));

    std::string springs;
    for (const auto& [ends, length] : g.cloths[0].springs)
        springs += StrPrintf("%u-%u:%g ", ends[0], ends[1], length);
    EXPECT_EQ(springs, "1-2:5 0-2:4 0-3:5 1-3:4 2-3:3 ");
    EXPECT_EQ(g.cloths[0].softWeights, (TArray<float>{0, 0.2f}));
    EXPECT_TRUE(g.cloths[0].weight == 2 && g.cloths[0].rigidness == 6 && g.collisionMeshes.Count() == 1);
}

TEST_F(HandLaid, HasItsEffects) {
    const ModelGeometryData g = *ModelReadGeometry(m_file);
    EXPECT_TRUE(g.lights[0].kind == MODEL_LIGHT_DIRECTIONAL && g.lights[0].color.b == 30 &&
                g.lights[0].farDistance == 50);
    EXPECT_EQ(g.lightAnimations[0].intensity, (TModelTrack<float>{{0, 25000}, {7, 8}}));
    EXPECT_TRUE(g.lightningSystems[0].halfWidth == 3 && g.lightningSources[0].period == 0.3f);
    EXPECT_EQ(g.lightningTargets[0].shape, GR_LIGHTNING_DISC);
    EXPECT_TRUE(g.streakEmitters[0].lifetime == 0.4f && g.streakEmitters[0].colorTrackId == 77);
    EXPECT_TRUE(g.clouds[0].scale == 8 && g.clouds[0].drag == 0.5f && g.clouds[0].lifetime.max == 2);
    EXPECT_TRUE(g.emitters[0].desc.shape == GR_CLOUD_RECTANGLE && g.emitters[0].ordinal == 0);
    EXPECT_TRUE(g.emitters[1].desc.shape == GR_CLOUD_SPHERE && g.emitters[1].ordinal == 1);
    EXPECT_TRUE(g.obstacles[0].type == GR_CLOUD_BOUNCE && g.obstacles[0].damping == 0.25f);
    EXPECT_TRUE(ModelCheckMatch(g, *ModelReadSkeleton(m_file)));
}

TEST_F(HandLaid, HasItsSkeleton) {
    const ModelSkeletonData s = *ModelReadSkeleton(m_file);
    EXPECT_TRUE(s.flags == 3 && s.linkKey == 55 && s.scale == 1.5f);
    EXPECT_TRUE(s.cylinders[1].radius == 400 && s.cylinders[2].radius == 5);
    EXPECT_NEAR(s.impostorDistance, 5430.1, 0.1);
    EXPECT_EQ(s.bones[0].translation.times, (TArray<int32_t>{10, 20, 25}));
    EXPECT_TRUE(s.bones[1].parent == 0 && s.points[0].bone == 1);
    EXPECT_NEAR(s.bones[1].rotation.values[0].w, 1, 1e-4);
    EXPECT_NEAR(s.bones[1].rotation.values[1].x, std::sqrt(0.5), 1e-4);
    EXPECT_TRUE(s.sequences[0].value == 110 && s.sequences[1].start == 200 && s.sequences[1].loopStart == 40);
    EXPECT_TRUE(s.sequences[1].actionPoints[0].key == 4 && s.sequences[1].actionPoints[0].seconds == 0.25f);
    EXPECT_TRUE(s.soundEvents[0].sequence == 1 && s.soundEvents[0].offset == (Coord3f{1, 2, -3}));
    EXPECT_TRUE(s.soundEvents[1].sequence == 0x10000 && s.soundEvents[1].time == 0 &&
                s.soundKeys[0].key == 66);
    EXPECT_EQ((TArray<uint32_t>{s.colorTracks[0].id, s.floatTracks[0].id, s.cloudScaleTracks[0].id,
                                s.texAnimations[0].id, s.byteTracks[0].id, s.vectorTracks[0].id}),
              (TArray<uint32_t>{77, 78, 79, 80, 81, 82}));
    EXPECT_TRUE(s.deformers[0].bones[0] == 2 && s.events[0].time == 250 &&
                s.visibilityTracks[0].times[1] == 50);
    EXPECT_EQ((*ModelReadCameras(m_file))[0].valueKeys, (TModelTrack<float>{{0, 200000}, {0.5f, 0.6f}}));

    const ModelInfo info = ModelReadInfo(m_expansion.info);
    EXPECT_TRUE(info.geometryClassFlags == 0x1040 && info.skeletonClassFlags == 0x10 &&
                info.cylinders.Count() == 2);
    EXPECT_TRUE(info.outlines[0].portalLayer == 4 && info.outlines[0].position.x == 5);
    const TArray<ModelSightSolid> solids = ModelReadSightSolids(m_expansion.info);
    EXPECT_TRUE(solids.Count() == 1 && solids[0].flags == 4 &&
                solids[0].planes[0].d == 2);  // the other's kind is unknown
}

// As a chunk gets longer, the error moves through its sections.
TEST_F(HandLaid, TellsWhereItIsCutShort) {
    const auto codesOf = [&](uint32_t chunk, auto read) {
        TArray<int> codes;
        const ByteArray whole = ByteArray(m_file.Find(chunk));
        for (size_t size = 1; size <= whole.Count() + 1; ++size) {
            CRiffWriter file(RIFF_TYPE_MODEL);
            for (const RiffChunk& each : m_file.GetChunks()) file.Set(each.id, ByteArray(each.data));
            ByteArray cut = whole;
            cut.SetCount(size);
            file.Set(chunk, cut);
            const ByteArray bytes = file.Save();
            const int code = read(*CRiffReader::Open(bytes)).ErrorCode();
            if (codes.IsEmpty() || codes.Top() != code) codes.Add(code);
        }
        return codes;
    };
    EXPECT_EQ(codesOf(4000, ModelReadGeometry), (TArray<int>{6, 3, 20, 11, 16, 27, 14, 29, 28, 15, 0, 4}));
    EXPECT_EQ(codesOf(4001, ModelReadSkeleton),
              (TArray<int>{6, 3, 19, 9, 12, 17, 23, 8, 33, 25, 13, 18, 15, 30, 31, 32, 34, 0}));
    EXPECT_EQ(codesOf(4009, ModelReadCameras), (TArray<int>{6, 26, 0, 4}));
    EXPECT_TRUE(ModelReadNames(ByteArray(Raw().Words({2}).Halves({'a', 0, 'b'}))).IsEmpty());
}

TEST(Expand, ValidatesCloth) {
    CLogCapture log;
    EXPECT_TRUE(MdlClothValidate(5, {{0, 1, 2, 2, 3, 4}}, 1));
    EXPECT_FALSE(MdlClothValidate(5, {{0, 2, 3}}, 2));
    EXPECT_FALSE(MdlClothValidate(6, {{0, 1, 2, 5, 3, 4}}, 1));
    EXPECT_EQ(log.Take(), "Cloth edge (3, 5) is not connected to a locked vertex.\n");
}

}  // namespace
