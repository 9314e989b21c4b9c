#include <gtest/gtest.h>

#include <filesystem>

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Material/IGrMaterial.h"

namespace {

using Pass = IDdiMaterials::Pass;

// As drivers ask for it: pass by pass.
std::vector<std::vector<DdiStage>> GetPasses(const HGrMaterial& material, uint32_t room) {
    std::vector<std::vector<DdiStage>> passes;
    std::vector<uint32_t> counts;
    for (bool isLast = false; !isLast;) {
        counts.push_back(room);
        const Pass pass = IGrMaterialGetServices().GetPass(IGrMaterialGetInfo(material).shaderId, counts);
        EXPECT_FALSE(pass.isDefault);
        passes.emplace_back(pass.stages.begin(), pass.stages.end());
        counts.back() = static_cast<uint32_t>(pass.stages.size());
        isLast = pass.isLast || passes.size() > 40;
    }
    return passes;
}
// "A:0 B:13 |0" for each pass: the layers with their colour ops, then the frame op.
std::string Describe(const HGrMaterial& material, uint32_t room) {
    std::string text;
    for (const auto& pass : GetPasses(material, room)) {
        if (!text.empty()) text += " ";
        for (const DdiStage& stage : pass) {
            if (stage.IsLast())
                text += StrPrintf("|%u", stage.colorOp);
            else
                text += StrPrintf("%c:%u ", stage.texLayer < 0 ? '-' : 'A' + stage.texLayer, stage.colorOp);
        }
    }
    return text;
}

class Material : public testing::Test {
protected:
    HGrMaterial Make(std::initializer_list<EGrTexOp> ops, uint32_t sortOrder = GR_SORT_DEFAULT) {
        std::vector<GrLayer> layers;
        for (const EGrTexOp op : ops) layers.push_back({.texture = m_textures[layers.size()], .op = op});
        return GrMaterialCreate(layers, 0, sortOrder);
    }
    static HGrTexture MakeTexture() { return GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4}); }
    ~Material() override { LogRemoveSink(m_sink); }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    std::vector<HGrTexture> m_textures{MakeTexture(), MakeTexture(), MakeTexture(), MakeTexture()};
    std::string m_log;
    int m_sink = LogAddSink([this](ELogSeverity, std::string_view line) { m_log += line; });
};

// A material file with layers for simple devices.
struct FileLayer {
    int32_t op, texArray, texTransform, flags, texture;
};
ByteArray MakeFile(uint8_t textures, uint8_t sortCode, uint16_t bits, const std::vector<FileLayer>& layers) {
    ByteArray file;
    const auto write = [&](const auto&... values) {
        (file.Append(std::as_bytes(std::span(&values, 1))), ...);
    };
    const auto tag = [](const char(&text)[5]) { return std::array{text[0], text[1], text[2], text[3]}; };
    const auto count = static_cast<uint32_t>(layers.size());
    write(tag("HMAT"), 4u);
    write(tag("GRMT"), 24u, uint8_t(2), textures, uint8_t(1), sortCode, bits, uint16_t(0), 1u, 3u, 7u, 15u);
    write(tag("GRSN"), 24 + 20 * count, count);
    for (uint32_t i = 0; i < 5; ++i) write(20 - 4 * i + 4 * i * count);
    for (int32_t FileLayer::*field : {&FileLayer::op, &FileLayer::texArray, &FileLayer::texTransform,
                                      &FileLayer::flags, &FileLayer::texture})
        for (const FileLayer& layer : layers) write(layer.*field);
    return file;
}

}  // namespace

TEST_F(Material, LayersSpreadOverPassesByRoomAndOp) {
    const struct {
        std::vector<EGrTexOp> ops;
        std::vector<uint32_t> flags;
        uint32_t room;
        const char* passes;
    } cases[] = {
        {{GR_TEXOP_LOAD, GR_TEXOP_MODULATE}, {}, 3, "A:0 B:13 |0"},
        {{GR_TEXOP_LOAD, GR_TEXOP_MODULATE}, {}, 2, "A:0 |0 B:0 |13"},
        {{GR_TEXOP_BLEND, GR_TEXOP_ADD}, {}, 8, "A:0 |7 B:0 |3"},
        {{GR_TEXOP_ADD, GR_TEXOP_ADD}, {0, GR_TEXFLAG_WIREFRAME}, 8, "A:0 |3 B:0 |3"},
        {{GR_TEXOP_LOAD, GR_TEXOP_ADD, GR_TEXOP_ADD}, {}, 8, "A:0 B:3 C:3 |0"},
        {{GR_TEXOP_LOAD}, {GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR}, 8, "A:13 |0"},
        // The second layer comes first, because only there it meets its argument.
        {{GR_TEXOP_LOAD, GR_TEXOP_BLEND},
         {0, GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR},
         3,
         "B:13 A:22 |0"},
        // What stands below a replacing layer is dropped, and the first layer never is.
        {{GR_TEXOP_BLEND, GR_TEXOP_ADD, GR_TEXOP_LOAD, GR_TEXOP_MODULATE}, {}, 3, "A:0 B:13 |0"},
        {{GR_TEXOP_LOAD, GR_TEXOP_ADD}, {}, 3, "A:0 B:3 |0"},
        // Nor is what shows between the lines of a wireframe.
        {{GR_TEXOP_LOAD, GR_TEXOP_LOAD}, {0, GR_TEXFLAG_WIREFRAME}, 8, "A:0 |0 B:0 |0"},
    };
    for (const auto& test : cases) {
        std::vector<GrLayer> layers;
        for (size_t i = 0; i < test.ops.size(); ++i)
            layers.push_back({m_textures[i], test.ops[i], test.flags.empty() ? 0 : test.flags[i]});
        EXPECT_EQ(Describe(GrMaterialCreate(layers), test.room), test.passes);
    }
}

TEST_F(Material, AStageTakesItsArgumentWhereItsTextureIsLoaded) {
    const auto pass = GetPasses(
        GrMaterialCreate({{m_textures[0], GR_TEXOP_LOAD, GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR},
                          {m_textures[1], GR_TEXOP_MODULATE, GR_TEXFLAG_TRANSFORM, 1, 3}}),
        8)[0];
    ASSERT_EQ(pass.size(), 3u);
    EXPECT_EQ(pass[0].args, uint32_t(DDI_ARG_TEXTURE_COLOR | DDI_ARG_BELOW_DIFFUSE_COLOR));
    EXPECT_EQ(pass[1].args, uint32_t(DDI_ARG_TEXTURE_COLOR));
    EXPECT_EQ(pass[1].texArray, 1);
    EXPECT_EQ(pass[1].texTransform, 3);
}

TEST_F(Material, EqualDescriptionsShare) {
    const HGrMaterial one = Make({GR_TEXOP_LOAD, GR_TEXOP_ADD}), same = Make({GR_TEXOP_LOAD, GR_TEXOP_ADD});
    EXPECT_EQ(one, same);
    std::swap(m_textures[0], m_textures[1]);
    const HGrMaterial other = Make({GR_TEXOP_LOAD, GR_TEXOP_ADD});
    EXPECT_EQ(IGrMaterialGetInfo(one).shaderId, IGrMaterialGetInfo(other).shaderId);
    EXPECT_NE(IGrMaterialGetInfo(one).materialId, IGrMaterialGetInfo(other).materialId);
}

TEST_F(Material, TranslucentOnesAreDrawnLater) {
    EXPECT_EQ(IGrMaterialGetInfo(Make({GR_TEXOP_LOAD})).sortOrder, GR_SORT_OPAQUE);
    EXPECT_EQ(IGrMaterialGetInfo(Make({GR_TEXOP_BLEND})).sortOrder, GR_SORT_TRANSLUCENT);
    EXPECT_EQ(m_log, "");
    EXPECT_EQ(IGrMaterialGetInfo(Make({GR_TEXOP_BLEND}, 2)).sortOrder, GR_SORT_TRANSLUCENT);
    EXPECT_EQ(m_log, "Sort order 2 not valid for translucent material");

    const auto flagsOf = [](const HGrMaterial& material) {
        return IGrMaterialGetInfo(material).shaderFlags & (DDI_SHADER_TRANSLUCENT | DDI_SHADER_ORDERED);
    };
    EXPECT_EQ(flagsOf(Make({GR_TEXOP_ADD, GR_TEXOP_ADD})), DDI_SHADER_TRANSLUCENT);
    EXPECT_EQ(flagsOf(Make({GR_TEXOP_BLEND})), uint32_t(DDI_SHADER_TRANSLUCENT | DDI_SHADER_ORDERED));
    EXPECT_EQ(flagsOf(GrMaterialCreate({{m_textures[0], GR_TEXOP_BLEND, GR_TEXFLAG_OPAQUE}})), 0u);
    // A later pass replaces what the first one blended.
    const GrPass blend{GR_TEXOP_BLEND, {{.texture = m_textures[0]}}};
    const GrPass replace{GR_TEXOP_LOAD, {{.args = DDI_ARG_CONSTANT_COLOR}}};
    EXPECT_EQ(flagsOf(GrMaterialCreatePasses(std::array{blend})),
              uint32_t(DDI_SHADER_TRANSLUCENT | DDI_SHADER_ORDERED));
    EXPECT_EQ(flagsOf(GrMaterialCreatePasses(std::array{blend, replace})), 0u);
}

TEST_F(Material, WhatMakesNoSenseIsRefused) {
    const HGrTexture& texture = m_textures[0];
    const GrLayer layers[] = {
        {texture, GR_TEXOP_KEEP},
        {texture, GR_TEXOP_LOAD, GR_TEXFLAG_MODULATE_ARG},
        {texture, GR_TEXOP_LOAD, GR_TEXFLAG_CONSTANT_ALPHA},
        {texture, GR_TEXOP_LOAD, GR_TEXFLAG_LIT | GR_TEXFLAG_CONSTANT_COLOR},
        {texture, GR_TEXOP_LOAD, GR_TEXFLAG_TEXTURE_IDENTITY},
        {texture, GR_TEXOP_LOAD, 0, 8},
        {texture, GR_TEXOP_LOAD, 0, -4},
        {texture, GR_TEXOP_LOAD, GR_TEXFLAG_TRANSFORM, 0, 1 << 30},
    };
    for (const GrLayer& layer : layers) EXPECT_FALSE(GrMaterialCreate({layer})) << &layer - layers;
    const GrPass pass{GR_TEXOP_LOAD, {{.texArray = 100}}}, gap{GR_TEXOP_LOAD, {{}, {.texArray = 2}}};
    EXPECT_FALSE(GrMaterialCreatePasses(std::array{pass}));
    EXPECT_FALSE(GrMaterialCreatePasses(std::array{gap}));
    EXPECT_EQ(IGrMaterialGetInfo(Make({GR_TEXOP_BLEND}, 1000)).sortOrder, GR_SORT_TRANSLUCENT);
}

TEST_F(Material, PassesThatDontFitBecomeThePlainOne) {
    GrPass pass;
    pass.stages.SetCount(4);
    const HGrMaterial material = GrMaterialCreatePasses(std::array{pass});
    const uint32_t shaderId = IGrMaterialGetInfo(material).shaderId;
    const uint32_t enough[] = {5}, few[] = {4};
    EXPECT_EQ(IGrMaterialGetServices().GetPass(shaderId, enough).stages.size(), 5u);
    const Pass plain = IGrMaterialGetServices().GetPass(shaderId, few);
    EXPECT_TRUE(plain.isDefault);
    ASSERT_EQ(plain.stages.size(), 2u);
    EXPECT_EQ(plain.stages[0].args, DDI_ARG_DIFFUSE_COLOR);
}

TEST_F(Material, FilesDescribeLayers) {
    // Op 6 is a blend, 0x400 uses the texture transform, and 0x800 projects generated coordinates;
    // contradicting argument flags are dropped.
    const auto bytes = MakeFile(2, 4, 0x80 | 0x2, {{0, 0, -1, 0x3 | 0x4 | 0x800, 1}, {6, -7, 0, 0xC00, 0}});
    const uint32_t transforms[] = {5};
    const HGrMaterial material = GrMaterialCreateFromData(bytes, std::span(m_textures).first(2), transforms);
    ASSERT_TRUE(IGrMaterialIsUsable(material));
    const GrMaterialInfo info = IGrMaterialGetInfo(material);
    EXPECT_EQ(info.sortOrder, 7u);
    EXPECT_EQ(info.shaderFlags, uint32_t(DDI_SHADER_TRANSLUCENT | DDI_SHADER_LIT));
    EXPECT_EQ(GrMaterialGetTextureCount(material), 2u);
    EXPECT_EQ(GrMaterialGetTexTransformCount(material), 6u);
    const auto passes = GetPasses(material, 8);
    ASSERT_EQ(passes[0][0].texLayer, 1);
    EXPECT_EQ(passes[0][0].texFlags, 0u);
    const DdiStage& second = passes[0].size() > 2 ? passes[0][1] : passes[1][0];
    EXPECT_EQ(second.texLayer, 0);
    EXPECT_EQ(second.texArray, GR_TEXARRAY_NORMAL);
    EXPECT_EQ(second.texTransform, 5);
    EXPECT_EQ(second.texFlags,
              uint32_t(GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_PROJECTED | DDI_TEXFLAG_PROCEDURAL_3D));
    EXPECT_FALSE(IGrMaterialGetServices().GetChunk(info.shaderId, "GRSN").empty());
    EXPECT_TRUE(IGrMaterialGetServices().GetChunk(info.shaderId, "DX9S").empty());
    // Equal bytes with other flags give another shader.
    const HGrMaterial other = GrMaterialCreateFromData(bytes, std::span(m_textures).first(2), transforms,
                                                       GR_MATERIAL_DISABLE_CULLING);
    EXPECT_NE(IGrMaterialGetInfo(other).shaderId, info.shaderId);
}

TEST_F(Material, FilesThatDontFitTheirTexturesAreUnusable) {
    const uint32_t transforms[] = {0};
    const auto bytes = MakeFile(3, 0, 0, {{0, 0, -1, 0, 0}});
    EXPECT_FALSE(
        IGrMaterialIsUsable(GrMaterialCreateFromData(bytes, std::span(m_textures).first(2), transforms)));
    EXPECT_NE(m_log.find("Material expected 3 textures but got 2."), std::string::npos);
    EXPECT_TRUE(IGrMaterialIsUsable(GrMaterialCreateFromData(bytes, m_textures, transforms)));
    EXPECT_FALSE(IGrMaterialIsUsable(GrMaterialCreateFromData(bytes, m_textures)));
    // A layer that names a texture which isn't there leaves the file without layers.
    const HGrMaterial wrong =
        GrMaterialCreateFromData(MakeFile(1, 0, 0, {{0, 0, -1, 0, 1}}), m_textures, transforms);
    const uint32_t room[] = {8};
    EXPECT_TRUE(IGrMaterialGetServices().GetPass(IGrMaterialGetInfo(wrong).shaderId, room).isDefault);
    // Nor does a cut file bring down anything.
    for (size_t size = 1; size < bytes.Count(); ++size)
        IGrMaterialIsUsable(GrMaterialCreateFromData(std::span(bytes).first(size), m_textures, transforms));
}

TEST_F(Material, FilesLoadInTheBackground) {
    const std::string path = testing::TempDir() + std::to_string(getpid()) + "test.mat";
    ASSERT_TRUE(FileWrite(FilePath::FromDisk(path), MakeFile(1, 8, 0, {{6, 0, -1, 0, 0}})));
    const uint32_t transforms[] = {0};
    const auto textures = std::span(m_textures).first(1);
    const HGrMaterial material = GrMaterialCreateFromFile(FilePath::FromDisk(path), textures, transforms);
    EXPECT_EQ(IGrMaterialGetInfo(material).sortOrder, 11u);
    EXPECT_TRUE(GrMaterialIsLoaded(material));
    std::filesystem::remove(path);

    const HGrMaterial missing =
        GrMaterialCreateFromFile(FilePath::FromDisk(path + "x"), textures, transforms);
    EXPECT_FALSE(IGrMaterialIsUsable(missing));
    EXPECT_NE(m_log.find("file not found"), std::string::npos);
    // Once it is there, the next one finds it.
    ASSERT_TRUE(FileWrite(FilePath::FromDisk(path + "x"), MakeFile(1, 8, 0, {{6, 0, -1, 0, 0}})));
    EXPECT_TRUE(
        IGrMaterialIsUsable(GrMaterialCreateFromFile(FilePath::FromDisk(path + "x"), textures, transforms)));
    std::filesystem::remove(path + "x");
    // A file that an archive may still get is asked for again.
    const HGrMaterial later = GrMaterialCreateFromFile(0x12345679, textures, transforms);
    for (int frame = 0; frame < 30; ++frame) IGrMaterialPollLoads();
    EXPECT_FALSE(IGrMaterialIsUsable(later));
}

TEST_F(Material, ProgramsAndConstantsAreKnownByTheirNames) {
    const std::byte code[] = {std::byte(1), std::byte(2)};
    const std::string names[] = {"first"}, others[] = {"second"};
    const auto pixel = GrMaterialProgramCreate(GR_PROGRAM_PIXEL, code, names);
    EXPECT_EQ(GrMaterialProgramCreate(GR_PROGRAM_PIXEL, code, others), pixel);
    const auto vertex = GrMaterialProgramCreate(GR_PROGRAM_VERTEX, code, {});
    EXPECT_NE(vertex, pixel);
    const GrProgramPass pass{pixel, vertex, GR_TEXOP_BLEND, {{.texture = m_textures[0]}}};
    const DdiStage last = GetPasses(GrMaterialCreateProgram(std::span(&pass, 1)), 4)[0].back();
    EXPECT_EQ(IGrMaterialGetServices().GetPixelProgram(last.pixelProgramId).constantNames[0], "first");
    EXPECT_TRUE(IGrMaterialGetServices().GetVertexProgram(last.vertexProgramId).constantNames.empty());

    const uint32_t id = GrMaterialConstantGetId("testScale");
    EXPECT_EQ(IGrMaterialGetServices().RegisterConstant("testScale", 4), id);
    EXPECT_EQ(m_log, "Constant testScale already specified as 1 registers not 4.");
    EXPECT_EQ(IGrMaterialGetServices().GetConstantName(id), "testScale");
    EXPECT_EQ(IGrMaterialGetServices().GetConstantName(id + 1000), "");
}
