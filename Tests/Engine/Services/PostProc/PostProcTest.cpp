#include <gtest/gtest.h>

#include "Engine/Services/PostProc/PostProcPrograms.h"
#include "Engine/Services/PostProc/PostProcState.h"

namespace {

constexpr uint32_t ALL = 0x7F;

void RunFor(CPostProcState& state, float seconds) {
    for (float time = 0; time < seconds; time += 0.02f) state.Update(0.02f);
}

}  // namespace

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
