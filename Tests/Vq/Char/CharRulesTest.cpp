#include <gtest/gtest.h>

#include "Vq/Char/CharData.h"
#include "Vq/Char/CharPool.h"

TEST(CharData, TheSlotsShareTheWordWithoutTouching) {
    uint32_t used = 0;
    for (uint32_t i = 0; i < CHAR_APPEARANCES; ++i) {
        const uint32_t bits = CharDataAppearanceSet(ECharAppearance{i}, ~0u);
        EXPECT_EQ(used & bits, 0u);
        EXPECT_EQ(CharDataAppearanceGet(ECharAppearance{i}, ~bits), 0u);
        used |= bits;
    }
    EXPECT_EQ(used, ~0u);
    EXPECT_EQ(CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, 0x00A00000), 10u);
}

TEST(CharData, CurvesHoldAtTheirEnds) {
    const std::pair<uint32_t, CharExperienceLevel> levels[] = {
        {0, {0, 0, 2000}},
        {167'999, {20, 154'000, 168'000}},
        {168'000, {21, 168'000, 182'600}},
        {182'600, {22, 182'600, 197'600}},
        {UINT32_MAX, {286'340, 4'294'952'600, UINT32_MAX}},
    };
    for (const auto& [experience, level] : levels)
        EXPECT_EQ(CharDataExperienceGetLevel(experience), level) << experience;
    EXPECT_EQ(CharDataAttribGetRankCost(12), 20u);
    EXPECT_FALSE(CharDataAttribGetNextRankCost(12));
    EXPECT_FALSE(CharDataAttribGetNextRankCost(13));
    EXPECT_EQ(CharDataGetPriceStep(UINT32_MAX), 1000u);
}

TEST(CharPool, StaysWithinItsBounds) {
    CCharPool pool;
    EXPECT_FALSE(pool.SetMax(0, 0, true));
    pool.SetMax(0, 100, true);
    pool.SetValue(UINT32_MAX - 999, 10);
    pool.SetRate(UINT32_MAX - 999, -2);
    EXPECT_FLOAT_EQ(pool.Peek(1000), 6);
    EXPECT_EQ(pool.Update(9000), 0);
    pool.SetValueDelta(9000, 0, -5, false);
    EXPECT_EQ(pool.Peek(20'000), -5);

    pool.SetValue(0, 50);
    pool.SetMax(0, 40, true);
    EXPECT_EQ(pool.Peek(0), -10);
    pool.SetFraction(0, 7);
    EXPECT_EQ(pool.Peek(0), 40);
}
