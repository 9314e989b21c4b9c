#include <gtest/gtest.h>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Fx/AvFootprintShape.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvMusic.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Fx/AvTrail.h"
#include "Vq/AgentView/Fx/AvTrigger.h"

namespace {

struct Trigger final : CTrigger {
    void OnFire() override { onFire(); }
    std::function<void()> onFire;
};

TEST(AvTrigger, FiresInOrderAlsoWhatAHandlerSetsOrCancels) {
    std::string fired;
    Trigger a, b, c, d;
    a.onFire = [&] {
        fired += 'a';
        AvTriggerCancel(c);
        AvTriggerSet(d, -1);
    };
    b.onFire = [&] { fired += 'b'; };
    c.onFire = [&] { fired += 'c'; };
    d.onFire = [&] { fired += 'd'; };
    for (Trigger* trigger : {&a, &b, &c}) AvTriggerSet(*trigger, 0.5f);
    AvTriggerAdvance(0.25f);
    EXPECT_EQ(b.GetSecondsLeft(), 0.25f);
    AvTriggerAdvance(0.25f);
    EXPECT_EQ(fired, "adb");
}

TEST(AvProjectile, ClearsAHillEndsAboveTheGroundAndGivesUpAtAWall) {
    const auto fit = [](float hillZ, float seconds) {
        const Coord3f terrain[] = {{0, 0, 0}, {600, 0, hillZ}, {1000, 0, -40}};
        return AvProjFitArc({0, 0, -50}, {1000, 0, 0}, seconds, terrain);
    };
    EXPECT_EQ(fit(0, 1)->gravity, 720);
    EXPECT_NEAR(fit(-600, 1)->GetPosition(0.6f).z, -600, 0.01f);
    EXPECT_NEAR(MathLength(fit(-600, 1)->GetPosition(1) - Coord3f{1000, 0, -40}), 0, 0.01f);
    EXPECT_EQ(fit(-600, 0.25f)->gravity, 720);
    EXPECT_FALSE(fit(-5000, 1));
}

TEST(AvFootprint, IsCutIntoPiecesThatEachLieInOneTriangleAndCoverIt) {
    CRandom random(1);
    for (int i = 0; i < 200; ++i) {
        const Coord2f middle = {random.GetFloat() * 40 - 20, random.GetFloat() * 40 + 76};
        const float radians = random.GetFloat() * 7, size = 1 + random.GetFloat() * 12;
        const Coord2f along = Coord2f{std::cos(radians), std::sin(radians)} * (7 * size);
        const Coord2f across = Coord2f{-along.y, along.x} * 0.5f;
        TArray<AvDecalCorner> corners;
        TArray<uint16_t> indices;
        AvDecalCut({{{middle - along - across, {}},
                     {middle + along - across, {}},
                     {middle + along + across, {}},
                     {middle - along + across, {}}}},
                   corners, indices);

        float area = 0;
        for (size_t first = 0; first < indices.Count(); first += 3) {
            const auto at = [&](size_t corner) { return corners[indices[first + corner]].position; };
            area += MathCross(at(1) - at(0), at(2) - at(0)) / 2;
            for (const Coord2f axis : {Coord2f{1, 0}, Coord2f{0, 1}, Coord2f{-1, 1}}) {
                const auto [low, high] =
                    std::minmax({MathDot(at(0), axis), MathDot(at(1), axis), MathDot(at(2), axis)});
                EXPECT_LE(high - 0.01f, std::ceil((low + 0.01f) / XY_DIST) * XY_DIST);
            }
        }
        EXPECT_NEAR(area / (98 * size * size), 1, 0.001f);
    }
}

TEST(AvTrail, KeepsItsPointsACellApart) {
    CAvTrail trail({-3072, -3072, 3072, 3072});
    for (float x = -4000; x < 4000; x += 10) trail.Record({x, 100});
    TArray<Coord2f> points;
    for (int32_t column = 0; column < trail.GetDims().x; ++column)
        if (const auto point = trail.GetPoint({column, 2})) points.Add(*point);
    ASSERT_EQ(points.Count(), 6u);
    for (size_t i = 1; i < points.Count(); ++i)
        EXPECT_NEAR(points[i].x - points[i - 1].x, CAvTrail::CELL, 30);
}

TEST(AvSound, CountsTheImpactsOfTheLastSixSeconds) {
    CAvImpactWindow window;
    for (const auto& [seconds, count] :
         {std::pair{0.0, 1u}, {1.0, 2u}, {5.9, 3u}, {6.0, 2u}, {11.0, 2u}, {40.0, 1u}})
        EXPECT_EQ(window.Count(seconds), count) << seconds;
}

TEST(AvMusic, GoesIntoCombatWithEnoughDangerAndOutWhenItIsCalm) {
    static float s_foeDistance;
    const auto play = [](float foeDistance, int seconds, bool isAlerted) {
        s_foeDistance = foeDistance;
        while (seconds--)
            AvMusicUpdate(1, isAlerted, [](AvDanger& danger) {
                danger.AddPartyMember(20);
                danger.AddFoe(20, s_foeDistance, false);
            });
        return SndGetVariable(AV_MUSIC_VAR_COMBAT) != 0;
    };
    AvMapInit(MISSION_MAP_GAME, MISSION_COUNTRY);
    AvMusicInit();
    EXPECT_FALSE(play(1000, 1, true)) << "before any blow";
    AvMusicResetCombatTimer();
    EXPECT_FALSE(play(1500, 1, true));
    EXPECT_TRUE(play(1000, 1, true));
    EXPECT_TRUE(play(1000, 27, false));
    EXPECT_FALSE(play(1000, 1, false));
    AvMusicResetCombatTimer();
    EXPECT_TRUE(play(1000, 4, true));
    EXPECT_FALSE(play(3000, 1, true));
    AvMusicShutdown();
}

}  // namespace
