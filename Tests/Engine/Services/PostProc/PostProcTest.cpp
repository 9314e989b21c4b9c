#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDeviceObject.h"
#include "Engine/Services/PostProc/PostProcPrograms.h"
#include "Engine/Services/PostProc/PostProcState.h"
#include "Tests/Engine/Gr/Dx9/Dx9Test.h"

namespace {

constexpr uint32_t ALL = 0x7F;

void RunFor(CPostProcState& state, float seconds) {
    for (float time = 0; time < seconds; time += 0.02f) state.Update(0.02f);
}

// Draws without any models, so that the full-screen passes are all there is.
class PostProcRendering : public testing::Test {
protected:
    PostProcRendering() {
        DdiDriverRegister(GR_INTERFACE_GLES3, &m_recorder);
        m_device = GrDeviceCreate(GR_INTERFACE_GLES3);
        constexpr std::pair<EGrMetric, uint32_t> metrics[] = {
            {GR_METRIC_CAPS, GR_CAPS_RENDER_TARGETS | GR_CAPS_ANY_TEXTURE_SIZE | GR_CAPS_PIXEL_SHADER_3_0},
            {GR_METRIC_VIDEO_MEMORY, 1u << 30},
            {GR_METRIC_DETAIL, 3},
            {GR_METRIC_WIDTH, 640},
            {GR_METRIC_HEIGHT, 360}};
        for (const auto& [metric, value] : metrics)
            GrDeviceGetServices().SetMetric(IGrDeviceGetId(m_device), GR_MODE_WINDOWED, metric, value, false);
        GrDeviceSetMode(GR_MODE_WINDOWED);
    }
    ~PostProcRendering() override {
        PostProcReset();
        m_device.Close();
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }

    // The shaders of the passes, in their order.
    std::vector<uint32_t> DrawFrame() {
        m_recorder.Clear();
        PostProcUpdate(0.02f);
        PostProcRender({}, {}, 0);
        GrDeviceEndFrame();
        std::vector<uint32_t> shaders;
        for (const DdiCmdDrawBatch& batch : m_recorder.Get<DdiCmdDrawBatch>())
            for (const DdiDraw* draw : batch.draws) shaders.push_back(draw->shaderId);
        return shaders;
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    CDdiRecorder m_recorder;
    HGrDevice m_device;
};

class PostProcOnOldDevices : public Dx9Test {};

}  // namespace

// Motion blur must never show a picture from long ago.
TEST_F(PostProcRendering, BlursOnlyWithTheFrameBefore) {
    PostProcInit(POST_PROC_FILTER);
    for (int round = 0; round < 2; ++round) {
        PostProcSetFilterTarget(0.8f, 1);
        PostProcFadeIn(0);
        EXPECT_EQ(DrawFrame().size(), 1u);
        EXPECT_EQ(DrawFrame().size(), 2u);
        EXPECT_EQ(DrawFrame().size(), 2u);
        PostProcFadeOut(0);
        EXPECT_EQ(DrawFrame().size(), 0u);
    }
}

TEST_F(PostProcRendering, WaitsWhileThereIsNoPicture) {
    PostProcInit(POST_PROC_FXAA);
    for (const uint32_t width : {0, 3, 3, 640, 0, 640}) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, width);
        EXPECT_EQ(DrawFrame().size(), width < 4 ? 0u : 2u);
    }
}

TEST_F(PostProcRendering, KeepsItsColoursWhereTintsAreUnwanted) {
    PostProcInit(POST_PROC_BLOOM);
    PostProcSetBloom(0.5f);
    const auto plain = DrawFrame();
    EXPECT_EQ(plain.size(), 6u);
    PostProcSetTint(1, 0xFFFF0000, 0);
    EXPECT_EQ(DrawFrame(), plain);
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);
    EXPECT_NE(DrawFrame(), plain);
}

TEST_F(PostProcOnOldDevices, TheSceneShowsWithoutWhatTheyCantDo) {
    for (const auto& [version, isTinted] : {std::pair(0x300, true), {0x101, false}, {0, false}}) {
        m_adapter.caps.pixelShaderVersion = m_adapter.caps.vertexShaderVersion = version;
        ASSERT_TRUE(Start());
        PostProcInit(POST_PROC_TINT);
        PostProcSetTint(1, RED, 1);
        PostProcUpdate(0.02f);
        PostProcRender({}, {}, GREEN);
        const uint32_t pixel = Pixel(ReadBack(), 4, 2);
        EXPECT_GT(pixel >> 8 & 0xFF, 0x80u) << version;
        EXPECT_EQ((pixel >> 16 & 0xFF) > 0x40, isTinted) << version;
        PostProcReset();
    }
}

TEST(PostProcState, FadesOverWhatIsNormalAndBack) {
    CPostProcState state;
    state.SetBloom(0.2f, false);
    state.Update(0.02f);
    EXPECT_FLOAT_EQ(state.GetBloom(), 0.2f);
    state.SetBloomTarget(1);
    state.SetTintTarget({1, 0.5f, {1, 0, 0}});
    state.FadeIn(0.5f);
    RunFor(state, 0.2f);
    EXPECT_GT(state.GetBloom(), 0.2f);
    EXPECT_LT(state.GetBloom(), 0.6f);
    RunFor(state, 6);
    EXPECT_NEAR(state.GetBloom(), 1, 0.01f);
    EXPECT_NEAR(state.GetTint().saturation, 0.5f, 0.01f);
    state.FadeOut(0);
    state.Update(0.02f);
    EXPECT_FLOAT_EQ(state.GetBloom(), 0.2f);
    EXPECT_EQ(state.GetTint().saturation, 1);
    // At once also means at once on the way in.
    state.SetTintTarget({1, 0.5f, {1, 0, 0}});
    state.FadeIn(0);
    state.Update(0.02f);
    EXPECT_NEAR(state.GetTint().saturation, 0.5f, 0.01f);
}

TEST(PostProcState, AsksOnlyForPassesThatShow) {
    const struct {
        PostProcTint tint;
        float bloom;
        uint32_t passes;
    } cases[] = {
        {{0, 1, {}}, 0, 0},
        {{0, 0.99f, {}}, 0, 0},
        {{0, 0.97f, {}}, 0, POST_PROC_TINT},
        {{0.1f, 1, {}}, 0, POST_PROC_TINT},
        {{0, 1, {}}, 0.5f, POST_PROC_BLOOM | POST_PROC_BLOOM_WIDE},
    };
    for (const auto& test : cases) {
        CPostProcState state;
        state.SetTint(test.tint);
        state.SetBloom(test.bloom, false);
        state.Update(0.02f);
        EXPECT_EQ(state.GetPasses(ALL), test.passes | POST_PROC_FXAA | POST_PROC_SSAO);
        EXPECT_EQ(state.GetPasses(POST_PROC_BLOOM), test.passes & POST_PROC_BLOOM);
    }
    // A distortion needs the tint's pass, whatever else there is.
    CPostProcState state;
    state.SetDistortion(1, 2, 3);
    state.FadeIn(0);
    RunFor(state, 1);
    EXPECT_EQ(state.GetPasses(POST_PROC_TINT), POST_PROC_TINT);
    EXPECT_GT(state.GetDistortion()->amplitude, 0.3f);
    EXPECT_NEAR(state.GetDistortion()->phase, 3, 0.2f);
}

TEST(PostProcPrograms, AllAssemble) {
    for (uint8_t i = 0; i < POST_PROGRAMS; ++i)
        EXPECT_FALSE(PostProcGetProgram(static_cast<EPostProgram>(i)).empty());
}
