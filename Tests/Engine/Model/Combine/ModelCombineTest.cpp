#include "Engine/Model/Combine/ModelCombine.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"

namespace {

struct Vertex {
    Coord3f position;
    uint32_t group;
    Coord3f normal;
    Coord2f uv;
};

struct Corner {
    float x;
    TArray<uint32_t> bones;
    uint32_t seam = 0;
    float u = 0;
};

// One geoset, in which each corner has a group of its own and is a triangle by itself.
ModelGeometryData MakePart(std::u16string texture, std::initializer_list<Corner> corners) {
    ModelGeometryData part;
    part.classFlags = 0x1;
    part.textureNames = {std::move(texture)};
    part.materials.Emplace().layers.Emplace();
    ModelGeoset& geoset = part.geosets.Emplace();
    geoset.fvf = GR_FVF_POSITION | GR_FVF_GROUP | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1);
    ByteArray vertices;
    for (const Corner& corner : corners) {
        const auto index = static_cast<uint16_t>(geoset.vertexCount++);
        const Vertex vertex = {{corner.x, 0, 0}, index, {0, corner.x, 0}, {corner.u, 0}};
        vertices.Append(std::as_bytes(std::span(&vertex, 1)));
        geoset.groups.boneCounts.Add(static_cast<uint32_t>(corner.bones.Count()));
        geoset.groups.bones.Append(corner.bones);
        geoset.indices[0].Append(std::array{index, index, index});
        if (corner.seam) geoset.seams.Add({index, 0, {corner.seam, 7}});
    }
    geoset.vertices = vertices;
    geoset.indices[1] = geoset.indices[2] = geoset.indices[0];
    return part;
}

class ModelCombineTest : public testing::Test {
protected:
    ModelCombineTest() {
        skeleton.flags = MODEL_SKELETON_FLAG_COMPOSITED;
        for (const uint32_t parent : {MODEL_NO_BONE, 0u, 1u, 0u, 3u, 0u, 0u})
            skeleton.bones.Emplace().parent = parent;
    }
    ~ModelCombineTest() override { LogRemoveSink(sink); }

    ModelCombined Combine(std::initializer_list<const ModelGeometryData*> geometries,
                          std::optional<ModelBlitSlots> given = {}) const {
        TArray<ModelPart> parts;
        for (const ModelGeometryData* geometry : geometries)
            parts.Add({geometry, FilePath::FromDisk("/art/part.mdl")});
        return ModelCombine(skeleton, 0x1234, parts, given);
    }

    // What each triangle of a geoset draws: "x:bones", with the skeleton's numbers for them.
    static std::string Describe(const ModelCombined& combined, size_t index, size_t level = 0) {
        const ModelGeoset& geoset = combined.geometry.geosets[index];
        const auto* vertices = reinterpret_cast<const Vertex*>(geoset.vertices.data());
        EXPECT_TRUE(std::ranges::is_sorted(std::span(vertices, geoset.vertexCount), {}, &Vertex::group));
        std::string text;
        for (size_t i = 0; i < geoset.indices[level].Count(); i += 3) {
            const Vertex& vertex = vertices[geoset.indices[level][i]];
            EXPECT_EQ(vertex.normal.y, vertex.position.x);
            text += StrPrintf("%s%g:", i ? " " : "", vertex.position.x);
            const auto counts = std::span(geoset.groups.boneCounts);
            const size_t first = std::accumulate(counts.begin(), counts.begin() + vertex.group, 0u);
            for (const uint32_t slot : std::span(geoset.groups.bones).subspan(first, counts[vertex.group]))
                text +=
                    std::to_string(std::ranges::find(combined.rig.bones, slot, &ModelRigBone::slot)->source);
        }
        return text;
    }

    ModelSkeletonData skeleton;
    std::string log;
    int sink = LogAddSink([this](ELogSeverity, std::string_view line) { log += line; });
};

TEST_F(ModelCombineTest, MergesByMaterialAndVisibility) {
    const auto head = MakePart(u"Skin.dds", {{1, {2}}, {2, {2, 1}}});
    auto hands = MakePart(u"skin.DDS", {{3, {1, 2}}, {4, {4}}});
    hands.geosets[0].indices[2].SetCount(3);
    auto lids = MakePart(u"skin.dds", {{5, {2}}});
    lids.visibilityLists = {{}, {{MODEL_VISIBLE_GEOSET, 0}}};
    auto gem = MakePart(u"gem.dds", {{6, {2}}});
    gem.materials[0] = {.isBinary = true, .textures = {{}}};
    gem.materialFiles = {u"gem.hmat"};
    auto stranger = MakePart(u"fur.dds", {{7, {5}}});
    stranger.signature.bones = 9;

    const ModelCombined combined = Combine({&gem, &head, &stranger, &lids, &hands});
    const ModelGeometryData& geometry = combined.geometry;
    EXPECT_EQ(combined.classFlags, (TArray<uint32_t>{1, 1, 0, 1, 1}));
    EXPECT_EQ(geometry.textureNames, (ModelNames{u"/art/gem.dds", u"/art/Skin.dds"}));
    EXPECT_EQ(geometry.materialFiles, ModelNames{u"/art/gem.hmat"});
    ASSERT_EQ(geometry.geosets.Count(), 3u);
    EXPECT_EQ(Describe(combined, 0), "1:2 2:12 3:12 4:4");
    EXPECT_EQ(Describe(combined, 0, 2), "1:2 2:12 3:12");
    EXPECT_EQ(geometry.geosets[0].groups.boneCounts.Count(), 3u);
    EXPECT_EQ(Describe(combined, 1), "5:2");
    EXPECT_EQ(geometry.visibilityLists[1][0].index, 1u);
    EXPECT_TRUE(geometry.materials[geometry.geosets[2].material].isBinary) << "layered ones come first";
    EXPECT_EQ(log, "");
}

TEST_F(ModelCombineTest, WeldsSeamsWithTheBonesThatAreInUse) {
    const auto body = MakePart(u"a", {{1, {1}}, {2, {1, 5}, 1}, {3, {1}, 2, 0.5f}, {4, {6}, 3}});
    const auto legs = MakePart(u"a", {{5, {3}}, {2.1f, {3}, 1, 0.003f}, {3.1f, {3}, 2, 0.51f}});
    const auto boots = MakePart(u"b", {{6, {4}}, {2.2f, {4}, 1}});
    const ModelCombined combined = Combine({&body, &legs, &boots});
    EXPECT_EQ(Describe(combined, 0), "1:1 2:134 3:13 4:6 5:3 2:134 3:13");
    EXPECT_EQ(Describe(combined, 1), "6:4 2:134");
    EXPECT_EQ(combined.geometry.geosets[0].vertexCount, 6u) << "only equal texture coordinates become one";

    const auto many = MakePart(u"a", {{1, {0, 1, 2, 3}}, {2, {4}}, {3, {1, 2, 3}, 1}, {3, {4, 0}, 1}});
    EXPECT_EQ(Describe(Combine({&many}), 0), "1:0123 2:4 3:0123 3:0123");
    EXPECT_EQ(log, "too many seam groups for combine");
}

TEST_F(ModelCombineTest, KeepsTheBonesOfVerticesEffectsPointsAndTheirAncestors) {
    skeleton.points = {{0xA, {}, 4, 1}};
    auto part = MakePart(u"a", {{1, {2}}});
    part.cloths.Emplace().colliders = {{.transformIndex = 6}};
    part.clouds.Add({});
    part.clouds[0].bone = 6;
    part.emitters.Add({0, 0, 0, 1, {1, 2, 3}, {}});

    const auto [geometry, rig, classFlags] = Combine({&part});
    std::string bones;
    for (const ModelRigBone& bone : rig.bones)
        bones += StrPrintf("%u<%d#%d ", bone.source, int32_t(bone.parent), int32_t(bone.slot));
    EXPECT_EQ(bones, "0<-1#-1 1<0#-1 2<1#0 3<0#-1 4<3#-1 6<0#1 ");
    EXPECT_EQ(geometry.cloths[0].colliders[0].transformIndex, 1u);
    EXPECT_EQ(geometry.clouds[0].bone, 1u);
    EXPECT_EQ(rig.points[geometry.emitters[0].point].position, (Coord3f{1, 2, 3}));
    EXPECT_EQ(rig.points[geometry.visibilityLists[0][0].index].key, 0xAu);
}

TEST_F(ModelCombineTest, SlotsTakeTheirFirstTextureOrDropWhatLacksOne) {
    skeleton.points = {{0xA, {}, 4, 0}};
    auto first = MakePart(u"a", {{1, {2}}}), second = MakePart(u"b", {{2, {2}}}),
         third = MakePart(u"c", {{3, {2}}});
    first.textureNames.Add(u"mask");
    first.materials[0].layers[0].texture = {.blitSlot = 1, .hasSecondTexture = true};
    second.materials[0].layers[0].texture.blitSlot = 1;
    third.materials[0].layers[0].texture.blitSlot = 2;

    const ModelCombined given = Combine({&third, &first, &second}, 0b10);
    EXPECT_EQ(given.geometry.textureNames, (ModelNames{u"/art/a", u"/art/mask"}));
    ASSERT_EQ(given.geometry.geosets.Count(), 1u);
    EXPECT_EQ(Describe(given, 0), "1:2 2:2");
    EXPECT_TRUE(given.rig.points.IsEmpty());
}

}  // namespace
