#include <gtest/gtest.h>

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelSkeleton.h"
#include "Sandbox/Content/Content.h"
#include "Tests/LogCapture.h"
#include "Tests/Sandbox/Content/Model/EveryFeature.h"

namespace {

struct Written {
    ModelGeometryData geometry;
    ModelSkeletonData skeleton;

    explicit Written(const ModelDesc& model) {
        const ByteArray bytes = MdlDecomp(1, ModelWrite(model))->model;
        geometry = *ModelReadGeometry(*CRiffReader::Open(bytes));
        skeleton = *ModelReadSkeleton(*CRiffReader::Open(bytes));
    }
};

TEST(ModelWrite, DoesTheChores) {
    const auto [geometry, skeleton] = Written(DescribeEveryFeature());
    EXPECT_EQ(ModelCheckMatch(geometry, skeleton).Error(), "");
    TArray<uint32_t> flags;
    for (const ModelBone& bone : skeleton.bones) flags.Add(bone.flags);
    EXPECT_EQ(flags, (TArray<uint32_t>{0x4000200, 0x10000000, 0x200, 0x54000300, 0x103}));
    EXPECT_EQ(geometry.geosets[0].groups.bones, (TArray<uint32_t>{1, 2, 2}));
    EXPECT_EQ(skeleton.points[geometry.emitters[1].point].position, At(-9, 0, -10));
    EXPECT_TRUE(geometry.materials.Top().isBinary &&
                geometry.geosets[0].material == geometry.materials.Count() - 1);
    EXPECT_EQ(geometry.lightAnimations[0].light, 1u);

    // The sequence that doesn't move the bone holds it at rest.
    EXPECT_TRUE(skeleton.sequences[0].id == 5 && skeleton.sequences[1].start == 201000);
    EXPECT_EQ(skeleton.bones[2].translation,
              (TModelTrack<Coord3f>{{0, 200000, 201000, 251000, 301000},
                                    {{}, {}, {1, 2, 3}, {1, 2, 3}, {1, 2, 3}}}));
}

TEST(ModelWrite, KeepsEveryTurn) {
    // Also right angles about y, where Euler angles lock.
    TModelKeys<Turn> turns;
    for (float i = 0; i < 300; ++i)
        turns.Add({i / 300, TurnAbout(AXIS_UP, i) * TurnAbout(AXIS_FORWARD, i * MATH_PI / 6) *
                                TurnAbout(AXIS_X, i * i)});
    const Written written({.sequences = {{.motions = {{0, turns}}}}});
    for (size_t i = 0; i < turns.Count(); ++i) {
        const auto [x, y, z, w] = written.skeleton.bones[0].rotation.values[i];
        const Coord3f point = {1, 2, 3};
        EXPECT_LT(MathLength(Turn{{x, y, z}, w}.Inverse().Apply(point) - turns[i].value.Apply(point)), 1e-3f)
            << i;
    }
}

TEST(ModelWrite, ClothGetsALevelFromWhichTheRestFollows) {
    const ModelCloth cloth = Written(DescribeEveryFeature()).geometry.cloths[0];
    ASSERT_FALSE(cloth.flags & MODEL_CLOTH_NO_REDUCED_LEVEL);
    EXPECT_TRUE(cloth.lockedCount == 5 && cloth.reducedVertexCount < 20 &&
                cloth.reducedSprings.Count() < cloth.springs.Count());
    const auto position = [&](size_t vertex) {
        return *ByteCursor(std::span(cloth.vertices).subspan(vertex * GrVertexSize(cloth.fvf)))
                    .Read<Coord3f>();
    };
    for (size_t vertex = cloth.lockedCount; vertex < cloth.vertexCount; ++vertex) {
        EXPECT_NEAR(cloth.softWeights[vertex - cloth.lockedCount], position(vertex).z == -50 ? 0.25 : 0,
                    0.01);
        if (vertex < cloth.reducedVertexCount) continue;
        const auto& [weights, corners] = cloth.transitions[vertex - cloth.reducedVertexCount];
        Coord3f sum{};
        for (size_t i = 0; i < 3; ++i) sum += position(corners[i]) * weights[i];
        EXPECT_LT(MathLength(sum - position(vertex)), 1e-3f);
    }
}

TEST(ModelWrite, ThisAreasModelsExpandWithoutAWord) {
    const CContentArchive content;
    CLogCapture log;
    for (const CatalogFile* file : ContentGetCatalog().GetFiles()) {
        if (!file->name.starts_with("Model/") && !file->name.starts_with("Things/")) continue;
        if (!ModelIsFileType(RiffGetType(*FileRead(file->fileId)))) continue;
        ASSERT_TRUE(MdlDecompFile(file->fileId)) << file->name;
        const ByteArray bytes = *FileRead({file->fileId, MODEL_STREAM_EXPANDED});
        const CRiffReader chunks = *CRiffReader::Open(bytes);
        EXPECT_EQ(ModelCheckMatch(*ModelReadGeometry(chunks), *ModelReadSkeleton(chunks)).Error(), "")
            << file->name;
    }
    EXPECT_EQ(log.Take(), "");
}

}  // namespace
