#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Model/Recipe/ModelBuiltIn.h"
#include "Engine/Model/Recipe/ModelRecipe.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Model/HmetWrite.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"
#include "Tests/Engine/Model/Expand/HandLaid.h"
#include "Tests/LogCapture.h"

namespace {

class Recipe : public Gles3 {
protected:
    ~Recipe() override {
        IModelMtlSetModulate2x(false);
        ModelReleaseBuiltIns();
    }

    // Over blue, with vertices whose colour is half of white.
    static uint32_t Draw(const HGrMaterial& material, uint32_t modelColor) {
        const struct {
            Coord3f position;
            uint32_t color = 0xFF808080;
            Coord2f uv = {};
        } corners[] = {{{-3, -1, 0.5f}}, {{0, 3, 0.5f}}, {{3, -1, 0.5f}}};
        const HGrModel model = GrModelCreate(
            {{GrGeosetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1), corners, {{0, 1, 2}}),
              material}});
        GrModelSetSubmodelColor(model, 0, modelColor);
        GrModelSetCamera(model);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        GrDeviceRenderModels({&model, 1});
        const uint32_t pixel = *ByteCursor(ReadBack().GetBits()).Read<uint32_t>();
        GrDeviceEndFrame();
        return pixel;
    }

    CContentArchive m_content;
};

TEST_F(Recipe, ShadesAsItsLayersSay) {
    const auto layer = [](uint32_t color, EGrTexOp op = GR_TEXOP_LOAD, uint32_t flags = GR_TEXFLAG_LIT) {
        return GrLayer{GrBuildColorTexture(color), op, flags};
    };
    const GrLayer red = layer(0xFF800000), green = layer(0xFF004000, GR_TEXOP_ADD, 0);
    const CModelEffects effects = CModelEffects::Load(MODEL_FILE_EFFECTS);
    const auto hit = [&](const ModelRecipeInput& input) {
        uint32_t flags = 0;
        return IModelMtlBuildWithEffects(input, effects, MODEL_EFFECT_HIT, 0, flags);
    };
    const struct {
        const char* name;
        std::function<HGrMaterial(const ModelRecipeInput&)> build;
        TArray<GrLayer> layers;
        uint32_t pixelShaderId;
        bool isDoubled;
        uint32_t expected;
    } cases[] = {
        {"plain", IModelMtlBuild, {red}, 0, false, 0x400000},
        {"doubled", IModelMtlBuild, {red}, 0, true, 0x800000},
        {"fading", IModelMtlBuildFade, {red}, 0, false, 0x200080},
        {"fading light", IModelMtlBuildFade, {green}, 0, false, 0x0020FF},
        {"fading reflection",
         IModelMtlBuildFade,
         {layer(0xFF004000, GR_TEXOP_LOAD, 0), layer(0x80800000, GR_TEXOP_ADD_DEST_ALPHA)},
         0,
         false,
         0x201080},
        {"glowing", IModelMtlBuild, {red, green}, 1, false, 0x404000},
        {"glowing by half", IModelMtlBuild, {layer(0xC0800000), green}, 2, true, 0x802000},
        {"glowing and fading", IModelMtlBuildFade, {red, green}, 1, false, 0x202080},
        {"in passes", IModelMtlBuild, {red, red, green}, 1, false, 0x404000},
        {"with one layer", IModelMtlBuild, {red}, 1, false, 0x400000},
        {"hit", hit, {red}, 0, false, 0x9D2618},
        {"light takes no effect", hit, {green}, 0, false, 0x0040FF},
        {"alpha pass", IModelMtlBuildAlphaPass, {red}, 0, false, 0x0000FF},
    };
    for (const auto& [name, build, layers, pixelShaderId, isDoubled, expected] : cases) {
        IModelMtlSetModulate2x(isDoubled);
        const uint32_t pixel =
            Draw(build({layers, 0, 0, pixelShaderId ? GR_SORT_OPAQUE : GR_SORT_DEFAULT, pixelShaderId}),
                 0x80FFFFFF);
        for (const int shift : {16, 8, 0})
            EXPECT_NEAR(pixel >> shift & 0xFF, expected >> shift & 0xFF, 2)
                << name << ": " << std::hex << pixel;
    }
    EXPECT_TRUE(ModelGetGlowProgram());
}

TEST_F(Recipe, TheSandboxHasEveryEffectForEveryMaterial) {
    const CModelEffects effects = CModelEffects::Load(MODEL_FILE_EFFECTS);
    const HGrTexture textures[] = {GrBuildColorTexture(RED), GrBuildColorTexture(GREEN)};
    for (const uint32_t key : {1, 2, 3, 5, 8, 0xA, 0x305, 0x308, 0x30A, 0x508, 0x50A, 0x80A, 0x30508, 0x3050A,
                               0x3080A, 0x5080A, 0x305080A}) {
        const auto replacement = effects.FindReplacement(key, MODEL_FILE_LUSTRE, textures, {});
        ASSERT_TRUE(replacement) << key;
        EXPECT_TRUE(GrDeviceValidateMaterial(
            GrMaterialCreateFromData(*FileRead(replacement->material), replacement->textures)));
    }
    CLogCapture log;
    EXPECT_FALSE(effects.FindReplacement(5, 0x77, textures, {}));
    EXPECT_EQ(log.Take(), "binary material 0x77 lacks effect entry for for 0x5\n");
}

TEST_F(Recipe, OnlyAFileOnDiskNamesFilesOnDisk) {
    const ByteArray bytes = HmetWrite({.usesFileIds = false,
                                       .effects = {{5, 0, {}, {{FilePath(u"fx\\Glass.hmat")}}}},
                                       .materials = {FilePath(u"stone/wall.hmat")}});
    const FilePath path = FilePath::FromDisk(testing::TempDir() + StrPrintf("Effects%d.hmet", getpid()));
    ASSERT_TRUE(FileWrite(path, bytes) && FileWrite(0x7000001, bytes));
    setenv("ArtRoot", "/Art", true);
    const CModelEffects effects = CModelEffects::Load(path);
    EXPECT_TRUE(FileDelete(path));
    EXPECT_EQ(effects.FindReplacement(5, FilePath::FromDisk("/Art/Stone/Wall.hmat"), {}, {})
                  ->material.GetDiskPath(),
              "/Art/fx/Glass.hmat");
    EXPECT_FALSE(CModelEffects::Load(0x7000001).IsLoaded());
    EXPECT_EQ(std::exchange(m_log, ""), "ModelEffectsInitialize() failed on file '0x7000001'\n");
}

TEST(Hmet, ReadsAFileLaidOutByHandAndRefusesOffsetsThatLeaveIt) {
    // An offset is written as where it leads, less where it stands.
    const ByteArray bytes = Raw()
                                .Bytes({'H', 'M', 'E', 'T'})
                                .Words({1, 76, 1, 1, 76 - 20, 0, 80 - 28, 1, 84 - 36, 88 - 40, 0, 92 - 48, 1,
                                        96 - 56, 1, 100 - 64, 0, 104 - 72})
                                .Words({0x509, 120 - 80, 0x44, 168 - 88, 220 - 92, 0x55, 0xFF112233})
                                .Floats({1, 2, 3, 4})
                                .Words({3, 1, 148 - 128, 152 - 132, 156 - 136, 160 - 140, 164 - 144})
                                .Words({1, 0, 0, 0x10006, 0xFFFFFFFD})
                                .Words({0x66, 1, 200 - 176, 204 - 180, 1, 208 - 188, 212 - 192, 216 - 196})
                                .Words({2, 7, 0, 3, 0})
                                .Bytes({'c', 0});
    const HmetFile file = *HmetRead(bytes);
    const auto& [key, flags, layers, replacements] = file.effects[0];
    EXPECT_TRUE(key == 0x509 && flags == 3 && file.materials[0] == 0x44 && file.textures[0] == 0x55 &&
                file.colors[0] == 0xFF112233);
    EXPECT_TRUE(layers[0].op == GR_TEXOP_ADD && layers[0].flags == 0x8000A && layers[0].texArray == -3);
    EXPECT_TRUE(replacements[0].material == 0x66 && replacements[0].textures[0].index == 7);
    EXPECT_EQ(replacements[0].constants, (TArray<HmetConstant>{{"c", {1, 2, 3, 4}}}));

    for (const size_t field : {0,  4,  8,  16,  20,  28,  32,  36,  40,  48,  56,  64,  72,
                               80, 88, 92, 124, 128, 152, 156, 164, 172, 176, 200, 208, 216})
        for (const int32_t wrong : {1000, -1000}) {
            ByteArray damaged = bytes;
            std::memcpy(&damaged[field], &wrong, sizeof(wrong));
            EXPECT_FALSE(HmetRead(damaged)) << field;
        }
}

}  // namespace
