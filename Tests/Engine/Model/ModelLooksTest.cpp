#include "Engine/Gr/Texture/GrTextureData.h"
#include "Engine/Model/Material/ModelEffectSet.h"
#include "Engine/Model/ModelDisplayShapes.h"
#include "Engine/Model/ModelObject.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"
#include "Sandbox/Content/Model/HmetWrite.h"
#include "Tests/Engine/Model/ModelTest.h"

namespace {

using ModelLooks = ModelTest;

TEST(ModelEffectSet, KeepsTheLargestFourInFallingOrder) {
    const struct {
        int change;  // below 0: it is removed
        bool isChange;
        uint32_t key;
    } steps[] = {{5, true, 0x05},        {9, true, 0x0509},      {3, true, 0x030509},
                 {9, false, 0x030509},   {0, false, 0x030509},   {7, true, 0x03050709},
                 {6, true, 0x05060709},  {2, false, 0x05060709}, {-7, true, 0x00050609},
                 {-8, false, 0x00050609}};
    ModelEffectSet set;
    for (const auto& [change, isChange, key] : steps) {
        const auto id = static_cast<uint8_t>(std::abs(change));
        EXPECT_EQ(change < 0 ? set.Remove(id) : set.Add(id), isChange) << change;
        EXPECT_EQ(set.GetKey(), key) << change;
    }
}

TEST_F(ModelLooks, SetsAreSharedByEqualModelsAndKeptForTenSeconds) {
    const FileId id = Store(MakeTestArm());
    const HModel first = Create(id), second = Create(id);
    EXPECT_EQ(IModelGet(first).opaqueSet, IModelGet(second).opaqueSet);
    EXPECT_NE(IModelGet(first).opaqueSet, IModelGet(Create(id, MODEL_CREATE_NO_HAZE)).opaqueSet);

    const auto countUses = [&](float idleSeconds) {
        ModelAddEffect(first, MODEL_EFFECT_HIT);
        const HGrMaterial material = IModelGet(first).opaqueSet->materials[0].handle;
        ModelRemoveEffect(first, MODEL_EFFECT_HIT);
        Pass(idleSeconds);
        return HandleGetObject(reinterpret_cast<const THandle<CHandleObject>&>(material))->GetRefCount() - 1;
    };
    EXPECT_EQ(countUses(9.9f), 1u);
    EXPECT_EQ(countUses(9.9f), 1u);
    EXPECT_EQ(countUses(10), 0u);

    ModelSetModulate2x(true);
    EXPECT_NE(IModelGet(first).opaqueSet, IModelGet(Create(id)).opaqueSet);
    ModelSetModulate2x(false);
}

TEST_F(ModelLooks, ColoursComeFromTracksTintAlphaOrAColourEffect) {
    const HModel model = Create(Store(MakeTestWonder()));
    ModelSetShaderParam(model, MODEL_PARAM_TINT, {1, 0.5f, -3, 0});
    ModelSetShaderParam(model, MODEL_PARAM_EFFECT_COLOR, {0, 1, 0, 0});
    ModelSetAlpha(model, 51);
    // To the middle of the loops.
    Frame(model, ModelSeconds(static_cast<int32_t>(300'000 - IModelGetWorld().clock % 200'000)));
    EXPECT_EQ(GetSubmodel(0).color, 0x33FF7F00u);
    EXPECT_NEAR(GetSubmodel(1).color >> 16, 0x337F, 1);
    EXPECT_NEAR(GetSubmodel(0).constants[0].value.y, 0.25f, 1e-3f);
    EXPECT_NEAR(HandleGetObject(drawn[0])->texTransforms[0].m[0][3], 0.5f, 1e-3f);

    const HGrMaterial fading = GetSubmodel(0).material;
    ModelAddEffect(model, MODEL_EFFECT_COLORED);
    Frame(model);
    EXPECT_NE(GetSubmodel(0).material, fading);
    EXPECT_EQ(GetSubmodel(0).color, 0xFF00FF00u);
    EXPECT_EQ(GetSubmodel(0).constants.Count(), 3u) << "the effect's, beside the animated one";

    ModelRemoveEffect(model, MODEL_EFFECT_COLORED);
    Frame(model);
    EXPECT_EQ(GetSubmodel(0).material, fading);
    EXPECT_EQ(GetSubmodel(0).color, 0x33FF7F00u);

    ModelSetAlpha(model, 0);
    Frame(model);
    EXPECT_TRUE(drawn.IsEmpty());
}

TEST_F(ModelLooks, AnEffectMayHaveALayerWithoutATexture) {
    const HmetLayer layer = {
        {HMET_TEXTURE_OWN, 0}, GR_TEXOP_ADD, GR_TEXFLAG_TEXTURE_IDENTITY | GR_TEXFLAG_TINTED, 0};
    ModelEffectsLoad(Store(HmetWrite({.effects = {{4, HMET_EFFECT_COLOR, {layer}, {}}}})));
    const HModel model = Create(Store(MakeTestArm()));
    ModelAddEffect(model, 4);
    EXPECT_TRUE(Frame(model) & MODEL_FLAG_COLOR_EFFECT);
    EXPECT_NE(GetSubmodel(0).material, ModelGetBuiltIn(MODEL_MTL_FALLBACK));
}

TEST_F(ModelLooks, EachModelPaintsInItsOwnCopyOfABlitTexture) {
    ModelDesc desc = MakeTestArm();
    desc.meshes[0].look.layers[0].blitSlot = 2;
    desc.meshes[0].look.layers[0].mask = MODEL_FILE_MIASMA;
    const FileId id = Store(desc);
    const HModel painted = Create(id), other = Create(id);
    const auto getTexel = [](const HModel& model) {
        const HGrTexture texture = ModelGetTexture(model, 2).texture;
        IGrTextureFlush(texture);
        CGrTextureData& data = HandleGetObject(texture)->GetData();
        data.Restore();
        return data.image.GetBits()[0];
    };
    const std::byte original = getTexel(other);
    EXPECT_TRUE(ModelGetTexture(painted, 2).mask);
    EXPECT_FALSE(ModelGetTexture(painted, 1).texture);

    GrTextureAdjust(ModelGetTexture(painted, 2).texture, {.value = 0.5f});
    EXPECT_NE(getTexel(painted), original);
    EXPECT_EQ(getTexel(other), original);
    ModelRestoreTexture(painted, 2);
    EXPECT_EQ(getTexel(painted), original);

    const HGrTexture given = ModelDefaultTexture();
    ModelSetTexture(painted, 2, given);
    EXPECT_EQ(IModelGet(painted).opaqueSet->blitTextures[2], given);
    EXPECT_FALSE(ModelGetTexture(painted, 2).texture) << "it can't be painted in";
    ModelRestoreTexture(painted, 2);
    ModelSetTexture(painted, 2, nullptr);
    EXPECT_EQ(getTexel(painted), original);
}

TEST_F(ModelLooks, TheFlatViewGradesBySubmodelsAndEnds) {
    for (const auto& [count, color] :
         {std::pair{2, 0xFF99FF99}, {7, 0xFF66FF00}, {12, 0xFFFF9900}, {20, 0xFFFF0000}}) {
        ModelDesc desc;
        for (int i = 0; i < count; ++i) desc.meshes.Add({ShapeCard(1, 1), LookPainted(TEST_TEXTURE)});
        const HModel model = Create(Store(desc));
        EXPECT_TRUE(ModelSetTextureView(model, MODEL_VIEW_FLAT));
        EXPECT_FALSE(ModelSetTextureView(model, MODEL_TEXTURE_VIEWS));
        Frame(model);
        EXPECT_EQ(GetSubmodel(0).color, color);
        ModelSetTextureView(model, MODEL_VIEW_TEXTURES);
        EXPECT_FALSE(Frame(model) & MODEL_FLAG_COLOR_EFFECT);
    }
}

TEST_F(ModelLooks, DisplayModesShowWhatTheFileHas) {
    const HModel model = Create(Store(MakeTestWonder()));
    const char* const expected[MODEL_DISPLAY_MODES] = {
        "", "12 ", "12 12 6 ", "12 12 6 12 ", "6 ", nullptr, nullptr, nullptr, nullptr, nullptr, ""};
    for (uint32_t mode = 0; mode < MODEL_DISPLAY_MODES; ++mode) {
        ModelSetDisplayMode(model, static_cast<EModelDisplayMode>(mode));
        Frame(model);
        std::string triangles;
        for (uint32_t i = 0; drawn.Count() > 1 && i < HandleGetObject(drawn[1])->submodels.Count(); ++i)
            triangles += StrPrintf("%u ", CountTriangles(i, 1));
        EXPECT_TRUE(expected[mode] ? triangles == expected[mode] : !triangles.empty())
            << mode << ": " << triangles;
    }

    ModelSetDisplayMode(model, MODEL_DISPLAY_SKIN_WEIGHTS);
    ModelPlaySequence(model, TEST_REACH, MODEL_PLAY_CUT);
    Frame(model, 0.75f);
    EXPECT_FALSE(GetSubmodel(1, 1).isVisible);
    EXPECT_EQ(IGrModelGetSubmodelTransforms(drawn[1], 0)[0], IGrModelGetSubmodelTransforms(drawn[0], 0)[0]);

    const ModelOutlinePoint broken[] = {
        {0, 0, 0, 0, {}}, {0, MODEL_FLAG_COLLISION_END, 0, 0, {9, 0, 0}}, {0, 0, 0, 0, {}}};
    EXPECT_EQ(HandleGetObject(HGrGeometry(ModelShapeWalls(broken, false)))->GetDrawnTriangleCount(), 2u);
}

}  // namespace
