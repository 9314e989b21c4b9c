#include "Engine/Gr/Device/GrPerf.h"
#include "Tests/Engine/Gr/Dx9/Dx9Test.h"

namespace {

constexpr uint32_t MIB = 1 << 20;

class Dx9Memory : public Dx9Test {
protected:
    // The texture's first level is red, its second green, and the others are blue.
    static HGrMaterial MakeLevels(uint32_t side, uint32_t flags = 0) {
        CImage image(GR_FORMAT_ARGB8888, {side, side});
        for (uint32_t level = 0; level < image.GetLevels(); ++level) {
            const std::span bits = image.GetBits(level);
            std::fill_n(reinterpret_cast<uint32_t*>(bits.data()), bits.size() / 4,
                        level > 1 ? BLUE
                        : level   ? GREEN
                                  : RED);
        }
        return GrMaterialCreate({{.texture = GrTextureCreate(std::move(image), flags)}},
                                GR_MATERIAL_DISABLE_CULLING);
    }
    // Draws each material in a column, farther than the one before and so enlarged that it shows its largest
    // level.
    std::string DrawColumns(std::span<const HGrMaterial> materials) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        for (size_t i = 0; i < materials.size(); ++i) {
            const auto x = static_cast<float>(i), z = 10 * (x + 1);
            const Coord3f corners[] = {{x, 0, z}, {x, 4, z}, {x + 1, 4, z}, {x + 1, 0, z}};
            constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
            DrawModel(m_models.emplace_back(
                          GrModelCreate({{.geometry = GrGeosetCreate(GR_FVF_POSITION, corners, indices),
                                          .material = materials[i]}})),
                      100);
        }
        const CImage image = ReadBack();
        EndFrame();
        std::string levels;
        for (uint32_t x = 0; x < materials.size(); ++x) {
            const uint32_t pixel = Pixel(image, x, 1);
            levels += pixel == RED ? '0' : pixel == GREEN ? '1' : pixel == BLUE ? '2' : '?';
        }
        return levels;
    }
};

}  // namespace

TEST_F(Dx9Memory, FarTexturesLoseLevelsAndRegainThemLater) {
    m_adapter.identifier = {"One with 16 MiB", 0x8086, 0x2562};
    m_machine.videoMemory = 16 * MIB;
    m_machine.records = false;
    ASSERT_TRUE(Start());
    // Each texture takes a third of the video memory.
    const HGrMaterial materials[] = {MakeLevels(1024), MakeLevels(1024), MakeLevels(1024),
                                     MakeLevels(1024, GR_TEXTURE_FULL_DETAIL)};
    DrawColumns(materials);
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_VIDMEM_RESOURCES, GR_PERIOD_LAST_FRAME), 4 * (16 * MIB / 3));
    EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_VIDMEM_TOTAL, GR_PERIOD_LAST_FRAME),
              4 * (16 * MIB / 3) + (640 * 480 + 8 * 4) * 4);
    EXPECT_EQ(DrawColumns(materials), "0110");

    const auto fewer = std::span(materials).subspan(1, 2);
    for (int frame = 0; frame < 600; ++frame) ASSERT_EQ(DrawColumns(fewer), "11") << frame;
    EXPECT_EQ(DrawColumns(fewer), "01");
    EXPECT_EQ(DrawColumns(fewer), "00");
}

TEST_F(Dx9Memory, TheDetailSettingSparesWhatAsksForIt) {
    ASSERT_TRUE(Start());
    const HGrMaterial materials[] = {MakeLevels(16), MakeLevels(16, GR_TEXTURE_HIGH_DETAIL),
                                     MakeLevels(16, GR_TEXTURE_FULL_DETAIL), MakeLevels(4)};
    for (const auto& [setting, levels] : {std::pair(2u, "2100"), {1, "1000"}, {9, "2200"}, {0, "0000"}}) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_TEXTURE_DETAIL, setting);
        EXPECT_EQ(DrawColumns(materials), levels);
    }
}

TEST_F(Dx9Memory, RefusedFormatsHaveSubstitutes) {
    m_adapter.refusedFormats.set(D3D_FORMAT_A8R8G8B8).set(D3D_FORMAT_V8U8);
    ASSERT_TRUE(Start());
    const auto show = [&](const CImage& image) {
        return Show(GrMaterialCreate({{.texture = GrTextureCreate(image), .op = GR_TEXOP_BLEND}},
                                     GR_MATERIAL_INTERFACE));
    };
    EXPECT_EQ(show(Filled(0xFF123456)), 0xFF113355);
    CImage bumps(GR_FORMAT_VU88, {8, 8});
    for (uint32_t level = 0; level < bumps.GetLevels(); ++level)
        std::ranges::fill(bumps.GetBits(level), std::byte{0x7F});
    EXPECT_EQ(show(bumps), BLUE);
}

TEST_F(Dx9Memory, ATextureWithoutStorageIsBlackUntilTheNextReset) {
    ASSERT_TRUE(Start());
    const HGrMaterial red = Plain(RED), green = Plain(GREEN);
    EXPECT_EQ(Show(red), RED);
    m_machine.Fail(D3D_CALL_CREATE_TEXTURE, D3D_OUT_OF_MEMORY);
    DrawRect({0, 0, 8, 4}, red);
    EXPECT_EQ(Show(green), BLACK);
    EXPECT_TRUE(TakeLog("has no storage"));
    GrDeviceReset();
    EXPECT_EQ(Show(green), GREEN);
}

TEST_F(Dx9Memory, BuffersAndTargetsMakeRoomForThemselves) {
    ASSERT_TRUE(Start());
    m_machine.Fail(D3D_CALL_CREATE_BUFFER, D3D_OUT_OF_VIDEO_MEMORY, 2);
    EXPECT_EQ(Show(Plain(GREEN)), GREEN);
    EXPECT_EQ(m_machine.GetCount(D3D_CALL_EVICT), 1u);
    EXPECT_EQ(TakeCalls(D3D_CALL_CREATE_BUFFER)[2].arguments[2], D3D_POOL_SYSTEM);

    // There is room for the target only without the index buffer.
    m_machine.videoMemory = m_machine.GetUsedVideoMemory() + 1000;
    GrDeviceSetRenderTarget(GrTextureCreateRenderTarget({128, 128}), false);
    GrDeviceClear(GR_CLEAR_COLOR, RED);
    EXPECT_EQ(Pixel(ReadBack({128, 128}), 127, 127), RED);
    GrDeviceSetRenderTarget({});
    EXPECT_EQ(Show(Plain(GREEN)), GREEN);
}

TEST_F(Dx9Memory, TargetsShareTheirDepthAndComeBackLargestFirst) {
    ASSERT_TRUE(Start());
    const HGrTexture targets[] = {GrTextureCreateRenderTarget({4, 4}), GrTextureCreateRenderTarget({32, 8}),
                                  GrTextureCreateRenderTarget({16, 8}), GrTextureCreateRenderTarget({8, 64})};
    for (const HGrTexture& target : targets) {
        GrDeviceSetRenderTarget(target);
        EXPECT_TRUE(GrDeviceEndSubFrame());
    }
    const auto takeSizes = [this](ED3dCall kind) {
        std::string sizes;
        for (const D3dCall& call : TakeCalls(kind))
            sizes += StrPrintf("%ux%u ", call.arguments[0], call.arguments[1]);
        return sizes;
    };
    EXPECT_EQ(takeSizes(D3D_CALL_CREATE_SURFACE), "32x8 32x64 ");
    GrDeviceReset();
    EXPECT_EQ(takeSizes(D3D_CALL_CREATE_TEXTURE), "8x64 32x8 16x8 4x4 ");
    // The target is still the one that was set.
    GrDeviceClear(GR_CLEAR_COLOR, RED);
    EXPECT_EQ(Pixel(ReadBack({8, 64}), 7, 63), RED);
}

TEST_F(Dx9Memory, AFrameLikeTheLastSendsOnlyWhatDiffersWithinIt) {
    ASSERT_TRUE(Start());
    DrawRect({0, 0, 8, 4}, Plain(GREEN));
    const HGrModel model = m_models.back();
    EndFrame();
    m_machine.calls.Clear();
    DrawModel(model);
    EndFrame();
    TArray<ED3dCall> calls;
    for (const D3dCall& call : m_machine.calls) calls.Add(call.call);
    EXPECT_EQ(calls, (TArray<ED3dCall>{D3D_CALL_SET_TEXTURE, D3D_CALL_BEGIN_SCENE, D3D_CALL_DRAW,
                                       D3D_CALL_SET_TEXTURE, D3D_CALL_END_SCENE}));
}
