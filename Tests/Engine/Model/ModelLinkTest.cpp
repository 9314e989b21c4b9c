#include <malloc.h>

#include <set>

#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Tests/Engine/Model/ModelTest.h"

namespace {

class ModelLinks : public ModelTest {
protected:
    ModelDesc MakeSpell() const {
        ModelDesc spell = MakeTestArm();
        spell.sequences = {{.seconds = 0.5f}};
        spell.clouds = {
            {LookSparks(TEST_TEXTURE, {}), {.lifetime = {0.3f, 0.3f}}, {{{}, {.period = 0.01f}}}}};
        spell.linkKey = TEST_HAND;
        return spell;
    }

    const FileId arm = Store(MakeTestArm());
    const HModel parent = Create(arm), child = Create(arm);
};

TEST_F(ModelLinks, AChildFollowsPointSequenceAndAlphaUnlessItHasItsOwn) {
    const struct {
        uint32_t flags;
        Coord3f hand;
        uint32_t alpha;
    } cases[] = {{0, {30, 100, 0}, 100}, {MODEL_LINK_OWN_ALPHA | MODEL_LINK_OWN_SEQUENCE, {30, 50, 0}, 255}};
    for (const auto& c : cases) {
        const HModel own = Create(arm);
        ModelLink(parent, TEST_HAND, own, c.flags);
        ModelPlaySequence(parent, TEST_REACH, MODEL_PLAY_CUT);
        ModelSetAlpha(parent, 100);
        Frame(parent, 0.5f);
        ASSERT_EQ(drawn.Count(), 2u);
        EXPECT_TRUE(IsNear(GetPoint(own), c.hand));
        EXPECT_EQ(GetSubmodel(0, 1).color >> 24, c.alpha);
        ModelUnlink(parent, TEST_HAND, own);
    }

    ModelLink(parent, TEST_HAND, child, MODEL_LINK_WORLD_SPACE | MODEL_LINK_OWN_SEQUENCE);
    Frame(parent, 0.25f);
    EXPECT_EQ(drawn.Count(), 1u) << "its owner draws it";
    Frame(child);
    EXPECT_TRUE(IsNear(GetPoint(child), {30, 75, 0}));
}

TEST_F(ModelLinks, UnknownPointsSecondLinksAndRingsAreRefused) {
    ModelLink(parent, 999, child);
    ModelLink(parent, TEST_HAND, child);
    ModelLink(parent, TEST_HAND, child);
    EXPECT_TRUE(Logged("already linked"));
    ModelLink(child, TEST_HAND, parent);
    EXPECT_TRUE(Logged("to itself"));
    ModelLink(parent, TEST_HAND, Create(0x7FFFFF), MODEL_LINK_REMOVE_WHEN_DONE);
    EXPECT_TRUE(Logged("cannot be linked"));
    Frame(parent);
    EXPECT_EQ(drawn.Count(), 2u);

    const HModel orphan = Create(arm);
    ModelLink(Create(arm), TEST_HAND, orphan);
    EXPECT_FALSE(Frame(orphan) & MODEL_FLAG_LINKED);
}

TEST_F(ModelLinks, WhatHangsOnAHiddenPointRestsUnlessItIgnoresThat) {
    ModelDesc desc = MakeTestArm();
    desc.points[0].visibility = 1;
    desc.sequences[1].hidden = {{1, 0, 0.5f}};
    const HModel hiding = Create(Store(desc));
    ModelLink(hiding, TEST_HAND, child, MODEL_LINK_OWN_SEQUENCE);
    ModelLink(hiding, TEST_HAND, parent, MODEL_LINK_IGNORE_HIDING);
    ModelPlaySequence(hiding, TEST_REACH, MODEL_PLAY_CUT);
    Frame(hiding, 0.25f);
    EXPECT_EQ(drawn.Count(), 2u);
    Frame(hiding, 0.5f);
    EXPECT_EQ(drawn.Count(), 3u);
    EXPECT_TRUE(IsNear(GetPoint(child), {30, 75, 0}));
}

TEST_F(ModelLinks, ASpawnedSpellGoesWithItsLastParticle) {
    ModelDesc desc = MakeTestArm();
    desc.sequences[1].spawns = {{0.15f, Store(MakeSpell())}};
    const HModel caster = Create(Store(desc));
    ModelPlaySequence(caster, TEST_REACH, MODEL_PLAY_ONCE);
    ModelSuppressMaterialWait(true);
    std::string seen;
    for (int frame = 0; frame < 12; ++frame) {
        Frame(caster, 0.1f);
        seen += drawn.Count() == 1 ? '.' : GetSubmodel(0, 1).isVisible ? 'M' : 'p';
    }
    ModelSuppressMaterialWait(false);
    EXPECT_EQ(seen, ".MMMMMppp...");
}

TEST_F(ModelLinks, FilesThatSpawnEachOtherComeToAnEnd) {
    ModelDesc first = MakeSpell(), second = MakeSpell();
    const FileId firstId = GetNextId();
    first.companion = firstId + 1;
    second.companion = firstId;
    second.sequences[0].spawns = {{0, firstId}, {0.01f, firstId + 1}};
    Store(first), Store(second);
    ModelSuppressMaterialWait(true);
    Frame(Create(firstId), 0.1f);
    ModelSuppressMaterialWait(false);
    EXPECT_EQ(drawn.Count(), 2u);
    EXPECT_TRUE(Logged("spawns itself"));
}

// Each file is small, but they would be millions of models.
TEST_F(ModelLinks, FilesThatSpawnManyOthersComeToAnEnd) {
    const FileId firstId = GetNextId();
    for (FileId next = firstId + 1; next <= firstId + 7; ++next) {
        ModelDesc desc = MakeSpell();
        for (int i = 0; i < 12; ++i) desc.sequences[0].spawns.Add({0.002f * static_cast<float>(i), next});
        Store(desc);
    }
    Store(MakeSpell());
    const HModel first = Create(firstId);
    ModelSuppressMaterialWait(true);
    for (int frame = 0; frame < 7; ++frame) Frame(first, 0.03f);
    ModelSuppressMaterialWait(false);
    EXPECT_GT(drawn.Count(), 100u);
    EXPECT_LT(drawn.Count(), 300u);
    EXPECT_TRUE(Logged("one too many"));
}

class ModelFigure : public ModelTest {
protected:
    static constexpr uint32_t BONES = 8, PARTS = 4;

    ModelFigure() {
        for (uint32_t part = 0; part < PARTS; ++part) parts.Add(Store(MakeTestPart(BONES, part, PARTS)));
    }
    HModel Dress(std::span<const FileId> outfit) const {
        const HModel figure = ModelCreateWithSkeleton(skeleton, {0, 0, 0}, MODEL_CREATE_NO_TEXTURE_WAIT);
        ModelLoadGeometryFileIds(figure, outfit);
        return figure;
    }
    // The middle of each triangle in the world, by its height at rest and its texture coordinates.
    using Triangles = std::multimap<std::pair<long, long>, Coord3f>;
    void AddPosed(const HModel& model, Triangles& triangles) {
        struct Vertex {
            Coord3f position;
            uint32_t group;
            Coord3f normal;
            Coord2f uv;
        };
        ModelPlaySequence(model, TEST_SPIN, MODEL_PLAY_CUT);
        Frame(model, 0.3f);
        for (uint32_t submodel = 0; submodel < HandleGetObject(drawn[0])->submodels.Count(); ++submodel) {
            const DdiGeoset& data =
                static_cast<const CGrGeoset&>(HandleGetObject(drawn[0])->GetGeometry(submodel)).GetData();
            const auto matrices = IGrModelGetSubmodelTransforms(drawn[0], submodel);
            for (size_t first = 0; first < data.indices.size(); first += 3) {
                Coord3f middle{};
                float height = 0, u = 0;
                for (const uint16_t index : data.indices.subspan(first, 3)) {
                    const Vertex& vertex = reinterpret_cast<const Vertex*>(data.vertices.data())[index];
                    middle += matrices[vertex.group].Point(vertex.position) * (1 / 3.0f);
                    height += vertex.position.z, u += vertex.uv.x;
                }
                triangles.emplace(std::pair(std::lround(height * 10), std::lround(u * 100)), middle);
            }
        }
    }

    const FileId skeleton = Store(MakeTestSkeleton(BONES));
    TArray<FileId> parts;
};

TEST_F(ModelFigure, DrawsAsItsPartsDo) {
    Triangles combined, apart;
    AddPosed(Dress(parts), combined);
    EXPECT_EQ(HandleGetObject(drawn[0])->submodels.Count(), 2u);
    for (uint32_t part = 0; part < PARTS; ++part) {
        ModelDesc whole = MakeTestSkeleton(BONES);
        whole.kind = MODEL_KIND_WHOLE;
        whole.meshes = MakeTestPart(BONES, part, PARTS).meshes;
        AddPosed(Create(Store(whole)), apart);
    }
    ASSERT_EQ(combined.size(), apart.size());
    for (auto a = combined.begin(), b = apart.begin(); a != combined.end(); ++a, ++b)
        ASSERT_TRUE(IsNear(a->second, b->second));
}

TEST_F(ModelFigure, KeepsLinksAndSequenceThroughAChangeOfOutfit) {
    const HModel figure = Dress(parts), sword = Create(Store(MakeTestArm()));
    ModelLink(figure, TEST_HAND + 3, sword, MODEL_LINK_OWN_SEQUENCE);
    ModelPlaySequence(figure, TEST_SPIN, MODEL_PLAY_CUT);
    Frame(figure, 0.3f);
    const Coord3f tip = GetPoint(sword), hand = GetPoint(figure, TEST_HAND + 3);
    ASSERT_FALSE(IsNear(hand, {0, 0, 0}));

    const FileId outfit[] = {parts[1], Store(MakeTestPart(BONES + 1, 0, PARTS))};
    uint32_t classFlags[2];
    ModelLoadGeometryFileIds(figure, outfit, classFlags);
    EXPECT_EQ(std::pair(classFlags[0], classFlags[1]), std::pair(2u, 0u));
    EXPECT_TRUE(IsNear(GetPoint(figure, TEST_HAND + 3), hand))
        << "for effects that begin before the next frame";
    Frame(figure, 0);
    EXPECT_EQ(drawn.Count(), 2u);
    EXPECT_TRUE(IsNear(GetPoint(sword), tip));

    ModelLoadGeometryFileIds(sword, parts);
    EXPECT_FALSE(ModelIsLoaded(sword));
    EXPECT_TRUE(Logged("no skeleton for parts"));
}

TEST_F(ModelFigure, AThousandChangesOfOutfitLeaveNothingBehind) {
    const HModel figure = Dress(parts);
    const auto change = [&](uint32_t times) {
        for (uint32_t i = 0; i < times; ++i) {
            ModelLoadGeometryFileIds(figure, std::span(parts).subspan(i % 3, 2));
            ModelSetTexture(figure, 0, ModelDefaultTexture());
            Frame(figure, 0.1f);
        }
        return int64_t(mallinfo2().uordblks);
    };
    // A thread that starts late takes its share of memory, but only once.
    constexpr int64_t ALLOWED = 16'000;
    int64_t growth = ALLOWED;
    for (int attempt = 0; attempt < 3 && growth >= ALLOWED; ++attempt) {
        const int64_t before = change(210);
        growth = change(1002) - before;
    }
    EXPECT_LT(growth, ALLOWED);
}

}  // namespace
