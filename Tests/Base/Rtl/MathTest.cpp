#include "Base/Rtl/Math.h"

#include <gtest/gtest.h>

#include <random>

#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"

#include "Base/Rtl/MathFloat4.h"

TEST(Math, ApproximationsStayClose) {
    std::mt19937 random(1);
    for (int i = 0; i < 1'000'000; ++i) {
        const float value = std::ldexp(1.0f + static_cast<float>(random()) * 0x1p-32f,
                                       static_cast<int>(random() % 200) - 100);
        ASSERT_NEAR(MathSqrt(value) / std::sqrt(value), 1.0, 2e-5) << value;
        ASSERT_EQ(MathSqrt(Float4{0, value})[1], MathSqrt(value)) << value;
        ASSERT_NEAR(MathRSqrt(value) * std::sqrt(value), 1.0, 2e-5) << value;
        ASSERT_NEAR(MathReciprocal(-value) * value, -1.0, 2e-5) << value;
    }
    EXPECT_EQ(MathSqrt(0), 0);
    EXPECT_EQ(MathSqrt(Float4{})[0], 0);
    EXPECT_TRUE(std::isfinite(MathRSqrt(0)));
    EXPECT_TRUE(std::isfinite(MathReciprocal(0)));
    EXPECT_EQ(MathNormalizeRoughly(Coord3f{0, 0, 0}), (Coord3f{0, 0, 0}));
    EXPECT_NEAR(MathLength(MathNormalizeRoughly(Coord3f{3, -4, 12})), 1, 1e-4f);
    EXPECT_LE(MathLength(MathNormalizeRoughly(Coord2f{1e-20f, 0})),
              1);  // its square is too small for a float
}

TEST(Math, RoundsAwayFromZeroAndNeverOverflows) {
    EXPECT_EQ(MathRoundToInt(-2.5f), -3);
    EXPECT_EQ(MathFloorToInt(-0.5f), -1);
    EXPECT_EQ(MathRoundToInt(1e20f), INT32_MAX);
    EXPECT_EQ(MathFloorToUnsigned(4e9f), 4'000'000'000u);
    EXPECT_EQ(MathRoundToUnsigned(-0.5f), 0u);
    EXPECT_DEATH(MathFloorToUnsigned(-1), "val >= 0");
}

TEST(Math, SegmentMeetsCircle) {
    float t0, t1;
    EXPECT_TRUE(MathSegmentCircleIntersect2d({5, 0}, 1, {0, 0}, {10, 0}, t0, t1));
    EXPECT_FLOAT_EQ(t0, 0.4f);
    EXPECT_FLOAT_EQ(t1, 0.6f);
    EXPECT_TRUE(MathSegmentCircleIntersect2d({0, 0}, 5, {0, 0}, {1, 0}, t0, t1));  // wholly inside
    EXPECT_FALSE(MathSegmentCircleIntersect2d({5, 2}, 1, {0, 0}, {10, 0}, t0, t1));
    EXPECT_FALSE(MathSegmentCircleIntersect2d({20, 0}, 1, {0, 0}, {10, 0}, t0, t1));
}

// Stored data is derived from these values, so a change here breaks players' files.
TEST(Stable, HashesAndRandomSequences) {
    EXPECT_EQ(CrcCompute(0, std::as_bytes(std::span("123456789", 9))), 0xCBF43926u);
    EXPECT_EQ(
        CrcCompute(CrcCompute(0, std::as_bytes(std::span("1234", 4))), std::as_bytes(std::span("56789", 5))),
        0xCBF43926u);
    EXPECT_EQ(StrHashI(u"Button"), StrHashI(u"bUTTON"));
    EXPECT_NE(StrHash(u"Button"), StrHash(u"bUTTON"));
    EXPECT_EQ(HashValue(1), 782530920u);
    EXPECT_EQ(StrHashI(u"a"), 1526871743u);

    CRandom random(1);
    EXPECT_EQ(random.GetUnsigned(), 48271u);
    for (int i = 0; i < 9998; ++i) random.GetUnsigned();
    const uint32_t last = random.GetUnsigned();
    EXPECT_EQ(last, 2146626234u);
}

TEST(Prop, SlotsAreMadeAndDestroyedInOrderWithTheirContextCurrent) {
    static std::string s_order;
    struct Record {
        Record() { s_order += PropIsInteractive() ? '+' : '?'; }
        ~Record() { s_order += PropIsInteractive() ? '-' : '?'; }
        int value = 5;
    };
    PropRegister<Record>(PROP_SLOT_TRADE);
    PropRegisterCreate(PROP_SLOT_TEXT, [] {
        s_order += 'a';
        return PropRecord(nullptr, [](void*) { s_order += 'b'; });
    });
    {
        PropContext context(true);
        EXPECT_EQ(PropContextGet(), nullptr);
        EXPECT_EQ(context.Get<Record>(PROP_SLOT_TRADE).value, 5);
    }
    PropRegisterCreate(PROP_SLOT_TRADE, nullptr);
    PropRegisterCreate(PROP_SLOT_TEXT, nullptr);
    EXPECT_EQ(s_order, "a+-b");
}

TEST(Prop, AContextsClockAnswers) {
    struct Clock : IClock {
        uint32_t GetMs() override { return 42; }
        uint64_t GetFileTime() override { return TimeSecondsToFileTime(120); }
    } clock;
    PropContext context(false, &clock);
    const CPropScope scope(&context);
    EXPECT_EQ(TimeGetMs(), 42u);
    EXPECT_EQ(TimeGetMinutes(), 2u);
    context.GetRandom().Init(7);
    const uint32_t first = RandomGetUnsigned();
    context.GetRandom().Init(7);
    EXPECT_EQ(RandomGetUnsigned(), first);
}
