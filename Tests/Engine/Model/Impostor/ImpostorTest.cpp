#include "Engine/Model/Impostor/Impostor.h"

#include <list>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"

namespace {

constexpr float DISTANCE = 1000;
constexpr Coord3f FORWARD = {0, 1, 0}, UP = {0, 0, -1}, FAR_EYE = {0, -DISTANCE, 0}, NEAR_EYE = {0, -999, 0};

// Red above and green below, both only at positive x.
class CFlag final : public IImpostorSitter {
    void Draw() override {
        const HGrModel model =
            GrModelCreate({{GrBuildBox({0, -5, -80}, {40, 5, -40}), GrBuildColorMaterial(RED)},
                           {GrBuildBox({0, -5, -40}, {40, 5, 0}), GrBuildColorMaterial(GREEN)}});
        GrModelSetCamera(model);
        GrDeviceRenderModels({&model, 1});
    }
};

class Impostor : public Gles3 {
protected:
    Impostor() { ImpostorSheetsCreate(); }
    ~Impostor() override {
        CModelImpostor::ReleaseQuads();
        ImpostorSheetsRelease();
    }

    ImpostorSubject MakeSubject(uint32_t variant = 0, float radius = 40, float height = 80) {
        return {{this, this, variant},
                radius,
                height,
                0,
                DISTANCE,
                0,
                [this](const Coord3f&, Coord2f, const Coord3f&) {
                    pictureCount += isReady;
                    RandomGetUnsigned();  // as the subject's effects do
                    return isReady ? std::make_unique<CFlag>() : nullptr;
                }};
    }
    bool Update(CModelImpostor& impostor, const Coord3f& eye) const {
        return impostor.Update(eye, DISTANCE * DISTANCE, now, {});
    }
    void Pass(int64_t ticks) {
        ImpostorSheetsHousekeep(now);
        now += ticks;
    }

    static inline int64_t now = int64_t{1} << 31;  // where 32 bits would have wrapped
    bool isReady = true;
    int pictureCount = 0;
};

TEST_F(Impostor, ShowsItsSubjectAndLeavesTheCallersTargetAlone) {
    SetSize({64, 64});
    const HGrTexture target = GrTextureCreateRenderTarget({64, 64});
    GrDeviceSetRenderTarget(target);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
    GrDeviceSetViewport({0, 0, 1, 0.5f});
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-40, 0, 40, 80}, 2 * DISTANCE);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, FAR_EYE, {0, 0, 0}, UP);

    CModelImpostor impostor(MakeSubject(), {0, 0, 0}, FORWARD, UP);
    CContextRandom random = PropContextGet()->GetRandom();
    ASSERT_TRUE(Update(impostor, FAR_EYE));
    EXPECT_EQ(RandomGetUnsigned(), random.GetUnsigned()) << "another driver takes no pictures";
    const GrMatrix billboard = GrMatrixFromRows({-1, 0, 0, 0}, {0, -1, 0, 0}, {0, 0, 1, 0});
    const HGrModel quad = impostor.Place(billboard, FAR_EYE, 1);
    GrModelSetCamera(quad);
    GrDeviceRenderModels({&quad, 1});

    const CImage image = ReadBack({64, 64});
    const auto at = [&](uint32_t x, uint32_t y) { return Pixel(image, x, y) | BLACK; };
    EXPECT_EQ(at(46, 41), RED);
    EXPECT_EQ(at(46, 55), GREEN);
    EXPECT_EQ(at(16, 41), BLUE);
    EXPECT_EQ(at(46, 16), BLUE);
    GrDeviceSetRenderTarget(nullptr);
}

TEST_F(Impostor, FadesInBeyondItsDistanceAndOutWithinIt) {
    CModelImpostor impostor(MakeSubject(), {0, 0, 0}, FORWARD, UP);
    EXPECT_FALSE(Update(impostor, NEAR_EYE));
    EXPECT_EQ(pictureCount, 0);
    for (const auto& [eye, rest] :
         {std::pair{FAR_EYE, 140}, {FAR_EYE, 70}, {FAR_EYE, 0}, {FAR_EYE, 0}, {NEAR_EYE, 70}}) {
        Pass(CModelImpostor::FADE_TICKS / 3);
        ASSERT_TRUE(Update(impostor, eye));
        EXPECT_EQ(impostor.SplitAlpha(210), rest);
        EXPECT_EQ(impostor.IsFullyShown(), rest == 0);
    }
    EXPECT_FALSE(impostor.Update(NEAR_EYE, DISTANCE * DISTANCE, now, {.isAtOnce = true}));
    Pass(CModelImpostor::FADE_TICKS);
    EXPECT_FALSE(Update(impostor, NEAR_EYE));
}

TEST_F(Impostor, PicturesWaitForTheSubjectAreSharedAndOutlastAReset) {
    CModelImpostor first(MakeSubject(), {0, 0, 0}, FORWARD, UP),
        second(MakeSubject(), {0, 50, 0}, {0.6f, 0.8f, 0}, UP);
    isReady = false;
    EXPECT_FALSE(Update(first, FAR_EYE));
    isReady = true;
    Pass(1);
    EXPECT_TRUE(Update(first, FAR_EYE) && Update(second, FAR_EYE));
    EXPECT_EQ(pictureCount, 1);

    second.SetPlacement({0, 50, 0}, {0.8f, 0.6f, 0}, UP);
    EXPECT_TRUE(Update(second, FAR_EYE));
    EXPECT_EQ(pictureCount, 2) << "another octant";

    GrDeviceEndFrame();
    GrDeviceReset();
    Pass(1);
    EXPECT_TRUE(Update(first, FAR_EYE) && Update(first, FAR_EYE));
    EXPECT_EQ(pictureCount, 3);
}

TEST_F(Impostor, SizesFollowTheShape) {
    const auto getDims = [&](float radius, float height) {
        return CImpostorSet::Acquire(MakeSubject(0, radius, height), {}, {0, 1})->GetPictureDims();
    };
    EXPECT_EQ(getDims(40, 80), (Coord2u{32, 32}));
    EXPECT_EQ(getDims(100, 40), (Coord2u{64, 32}));
    EXPECT_EQ(getDims(20, 200), (Coord2u{32, 64}));
    EXPECT_EQ(getDims(60, 100), (Coord2u{64, 64}));
    CModelImpostor aroundTheCamera(MakeSubject(0, 2 * DISTANCE), {0, 0, 0}, FORWARD, UP);
    EXPECT_FALSE(Update(aroundTheCamera, FAR_EYE));
}

TEST_F(Impostor, WhenTheSheetsAreFullTheLeastUsedMakeRoom) {
    constexpr uint32_t places = 14 * 16;
    std::list<CModelImpostor> wood;
    const auto add = [&](uint32_t kind) {
        return &wood.emplace_back(MakeSubject(kind, 60, 100), Coord3f{}, FORWARD, UP);
    };
    for (uint32_t kind = 0; kind < places; ++kind) add(kind);
    const auto countShown = [&] {
        Pass(60'000);
        return std::ranges::count_if(wood, [&](CModelImpostor& tree) { return Update(tree, FAR_EYE); });
    };
    EXPECT_EQ(countShown(), places);

    add(places);
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(countShown(), places);
    EXPECT_EQ(pictureCount, places) << "equals don't displace each other";
    add(places);
    countShown();
    EXPECT_EQ(countShown(), places + 1);
    EXPECT_TRUE(Update(wood.back(), FAR_EYE));
}

}  // namespace
