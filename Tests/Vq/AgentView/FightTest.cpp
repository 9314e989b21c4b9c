#include <gtest/gtest.h>

#include "Sandbox/Content/Things/Things.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr float STRIKE_SECONDS = 0.75f, FLIGHT_SECONDS = 0.6f;

struct Fight : CViewStage {
    Fight() {
        Hear(UI_MSG_AGENT_NUMBER_ADD, [this](const UiAgentNumber& number) {
            numbers.Add({number.value, now});
        });
        Settle();
    }

    void Attack(AgentId attacker, AgentId victim) {
        Send(CharMsgEventWith{CHAR_EVENT_ATTACK, attacker, victim, 0});
    }
    void Strike(AgentId attacker, AgentId victim, float delta) {
        Send(CharMsgEvent{CHAR_EVENT_ATTACK_STRIKE, attacker, 0},
             CharMsgChangeBy{CHAR_CHANGE_DAMAGE, victim, attacker, delta});
    }
    ECharAnim Animation(AgentId agent) { return GetView(agent).GetAnimation(); }

    const AgentId hero = AddPlayer({-40, 0}), wolf = AddMonster({300, 0, MATH_PI});
    struct Number {
        int32_t value;
        double time;
    };
    TArray<Number> numbers;
};

class Duel : public testing::TestWithParam<int>, protected Fight {
protected:
    // Returns the time of the frame in which the view took the attack up.
    double BeginAttack(AgentId attacker, AgentId victim) {
        Attack(attacker, victim);
        Frame(frame);
        return now;
    }

    const float frame = 1.0f / float(GetParam());
};

TEST_P(Duel, DamageShowsWithTheBlowAndEndsAtTheServersHealth) {
    // The news of a blow may come long before it is seen to land, or just then.
    for (const float newsAfter : {0.0f, 0.4f, STRIKE_SECONDS - 0.1f}) {
        for (const auto& [attacker, victim] : {std::pair(hero, wolf), std::pair(wolf, hero)}) {
            const float before = AvCharGetHealth(victim).fraction;
            const double start = BeginAttack(attacker, victim);
            Pass(newsAfter, frame);
            numbers.Clear();
            Strike(attacker, victim, -0.15f);
            while (numbers.IsEmpty() && now < start + 2) {
                ASSERT_EQ(AvCharGetHealth(victim).fraction, before);
                Frame(frame);
            }
            ASSERT_EQ(numbers.Count(), 1u);
            EXPECT_EQ(numbers[0].value, -30);
            EXPECT_NEAR(numbers[0].time - start, STRIKE_SECONDS + frame / 2, frame / 2 + 1e-3);
            EXPECT_FLOAT_EQ(AvCharGetHealth(victim).fraction, before - 0.15f);
            Pass(STRIKE_SECONDS, frame);
        }
    }
    EXPECT_NEAR(AvCharGetHealth(wolf).fraction, 0.55f, 1e-5f);
    EXPECT_NEAR(AvCharGetHealth(hero).fraction, 0.55f, 1e-5f);
    EXPECT_TRUE(AvGetScene()->sequencer.IsIdle());
}

TEST_P(Duel, DamageShowsWhenTheArrowArrives) {
    Equip(hero, ITEM_EQUIP_PRIMARY_HAND, ITEM_TYPE_BOW, THINGS_STAFF);
    while (!ModelPreload(ConstEffectGet(EFFECT_ARROW).file)) Frame(frame);
    const double start = BeginAttack(hero, wolf);
    Send(CharMsgProjectile{hero, {300, 0}, 0, FLIGHT_SECONDS, EFFECT_ARROW, 7, false},
         CharMsgImpact{hero, 7, 0}, CharMsgChangeBy{CHAR_CHANGE_DAMAGE, wolf, hero, -0.25f});
    double lastInFlight = 0;
    while (now < start + 2) {
        Frame(frame);
        if (AvProjGetCount()) lastInFlight = now;
    }
    ASSERT_EQ(numbers.Count(), 1u);
    EXPECT_NEAR(numbers[0].time, lastInFlight + frame, frame + 1e-3);
    EXPECT_NEAR(numbers[0].time - start, STRIKE_SECONDS + FLIGHT_SECONDS + frame, frame + 1e-3);
    EXPECT_FLOAT_EQ(AvCharGetHealth(wolf).fraction, 0.75f);
}

INSTANTIATE_TEST_SUITE_P(FramesASecond, Duel, testing::Values(15, 60, 240),
                         testing::PrintToStringParamName());

TEST(Fight, TheKilledFallWithTheBlowDropTheirLootAndCanRise) {
    Fight fight;
    const auto [hero, wolf] = std::pair(fight.hero, fight.wolf);
    AvSetTarget(wolf);
    fight.Attack(hero, wolf);
    fight.Strike(hero, wolf, -1);
    fight.Send(CharMsgStatus{wolf, CHAR_STATUS_DEAD});
    const AgentId loot = fight.AddLoot({320, 20}, wolf);
    fight.Pass(0.6f);
    EXPECT_FALSE(AvCharIsDead(wolf));
    EXPECT_FALSE(AvFilterTest(loot, AV_FILTER_ITEM));

    fight.Pass(0.3f);
    EXPECT_EQ(fight.Animation(wolf), ANIM_DYING);
    EXPECT_EQ(AvGetTarget(), 0u);
    EXPECT_TRUE(AvFilterTest(loot, AV_FILTER_ITEM));
    EXPECT_FALSE(AvFilterTest(wolf, AV_FILTER_FOE | AV_FILTER_NO_DEAD));

    // What it had begun before its death still lands, and doesn't make the corpse move.
    fight.Pass(5);
    fight.Attack(wolf, hero);
    fight.Strike(wolf, hero, -0.1f);
    fight.Pass(1);
    EXPECT_FLOAT_EQ(AvCharGetHealth(hero).fraction, 0.9f);
    EXPECT_EQ(fight.Animation(wolf), ANIM_DYING);

    // The wolf may be blessed before it is seen to rise.
    std::string log;
    const int sink = LogAddSink([&](ELogSeverity, std::string_view line) { log += line; });
    fight.Send(CharMsgStatus{wolf, 0}, CharMsgChange{CHAR_CHANGE_HEALTH_FRACTION, wolf, 0.5f},
               CharMsgStatus{wolf, CHAR_STATUS_BLESSED});
    fight.Frame();
    LogRemoveSink(sink);
    EXPECT_EQ(log, "");
    EXPECT_EQ(fight.Animation(wolf), ANIM_RISE);
    fight.Pass(3);
    EXPECT_LE(fight.Animation(wolf), ANIM_ALERT_FIDGET);
    EXPECT_EQ(AvCharGetHealth(wolf).fraction, 0.5f);
}

TEST(Fight, ANewBodyInMidFallStillEndsTheDeath) {
    Fight fight;
    int orbits = 0;
    fight.Hear(UI_MSG_CAMERA_ORBIT_BEGIN, [&] { ++orbits; });
    fight.Send(CharMsgStatus{fight.hero, CHAR_STATUS_DEAD});
    fight.Pass(0.1f);
    ASSERT_EQ(fight.Animation(fight.hero), ANIM_DYING);
    for (int times = 0; times < 2; ++times) {
        AvCharRebuildModel(fight.hero);
        fight.Pass(3, 0.1f);
        EXPECT_EQ(fight.Animation(fight.hero), ANIM_DEAD);
        EXPECT_EQ(orbits, 1);
    }
}

TEST(Fight, ANewerMarkerTakesThePlaceOfOneThatStillWaitsForItsBlow) {
    Fight fight;
    std::string heard;
    fight.Hear(UI_MSG_CHAR_COMBO_CHANGED,
               [&](const UiAgentValue& combo) { heard += StrPrintf("%u; ", combo.value); });
    for (const uint8_t newer : {2, 0}) {
        fight.Attack(fight.hero, fight.wolf);
        fight.Strike(fight.hero, fight.wolf, -0.1f);
        AvCharSetMarker(fight.wolf, 1);
        AvCharSetMarker(fight.wolf, newer);
        fight.Pass(2);
    }
    EXPECT_EQ(heard, "2; 0; ");
}

TEST(Fight, AnAbsorbedBlowIsSeenWhateverItsSign) {
    Fight fight;
    fight.Send(CharMsgChangeBy{CHAR_CHANGE_DAMAGE_ABSORBED, fight.wolf, fight.hero, 0.1f});
    fight.Frame();
    EXPECT_TRUE(fight.GetView(fight.wolf).IsAlert());
    EXPECT_TRUE(fight.numbers.IsEmpty());
}

TEST(Fight, ACastIsReleasedInItsTimeUnlessItIsBroken) {
    Fight fight;
    std::string heard;
    fight.Hear(UI_MSG_SKILL_WARMUP_START,
               [&](const UiSkillWarmup& warmup) { heard += StrPrintf("start %g; ", warmup.seconds); });
    fight.Hear(UI_MSG_SKILL_WARMUP_DONE,
               [&](const UiAgentValue& done) { heard += StrPrintf("done %u; ", done.value); });
    fight.Hear(UI_MSG_SKILL_WARMUP_BREAK,
               [&](const UiAgentValue& stop) { heard += StrPrintf("break %u; ", stop.value); });
    const auto cast = [&] {
        fight.Send(CharMsgChange{CHAR_CHANGE_ACTIVATION_TIME, fight.hero, 3},
                   CharMsgEventWith{CHAR_EVENT_SKILL, fight.hero, fight.wolf, SKILL_REVIVE});
        fight.Pass(1);
        EXPECT_EQ(fight.Animation(fight.hero), ANIM_CAST_AT);
    };
    cast();
    fight.Send(CharMsgEvent{CHAR_EVENT_SKILL_STOP, fight.hero, 0});
    fight.Pass(3);
    EXPECT_EQ(std::exchange(heard, {}), "start 3; break 2; ");
    EXPECT_LE(fight.Animation(fight.hero), ANIM_ALERT_FIDGET);

    cast();
    fight.Send(CharMsgEvent{CHAR_EVENT_SKILL_RELEASE, fight.hero, 0});
    fight.Pass(1.96f);
    EXPECT_EQ(heard, "start 3; ");
    fight.Pass(0.1f);
    EXPECT_EQ(heard, "start 3; done 2; ");
}

TEST(Fight, WhoIsKnockedDownInMidSwingStaysDownForItsTime) {
    Fight fight;
    fight.Send(CharMsgAttackSpeed{fight.hero, 4.0f, 1.0f});
    fight.Attack(fight.hero, fight.wolf);
    fight.Pass(0.2f);
    fight.Send(CharMsgChange{CHAR_CHANGE_KNOCK_DOWN, fight.hero, 3});
    for (int step = 0; step < 29; ++step) {
        fight.Pass(0.1f);
        ASSERT_TRUE(AvAnimGet(fight.Animation(fight.hero)).flags & ANIM_FLAG_DOWN) << step;
    }
    fight.Pass(0.3f);
    EXPECT_LE(fight.Animation(fight.hero), ANIM_ALERT_FIDGET);
}

// Whose body changes gets up, and whatever he does next is seen at once.
TEST(Fight, AnArrowInTheAirDoesntKeepANewBodyFromActing) {
    Fight fight;
    const AgentId hero = fight.hero, wolf = fight.wolf;
    fight.Equip(hero, ITEM_EQUIP_PRIMARY_HAND, ITEM_TYPE_BOW, THINGS_STAFF);
    fight.Attack(hero, wolf);
    fight.Send(CharMsgProjectile{hero, {300, 0}, 0, 3, EFFECT_ARROW, 7, false}, CharMsgImpact{hero, 7, 0},
               CharMsgChangeBy{CHAR_CHANGE_DAMAGE, wolf, hero, -0.25f});
    fight.Pass(1);
    fight.Send(CharMsgChange{CHAR_CHANGE_KNOCK_DOWN, hero, 3});
    fight.Pass(0.5f);
    ASSERT_TRUE(AvAnimGet(fight.Animation(hero)).flags & ANIM_FLAG_DOWN);
    AvCharRebuildModel(hero);
    fight.Attack(hero, wolf);
    fight.Pass(0.1f);
    EXPECT_TRUE(AvAnimGet(fight.Animation(hero)).flags & ANIM_FLAG_SETS_POSE ||
                fight.Animation(hero) == ANIM_LEAD_IN);
    EXPECT_EQ(AvCharGetHealth(wolf).fraction, 1);
}

TEST(Fight, ADeferredCallWaitsForTheActionsBeforeItAlsoWhenTheirViewGoes) {
    Fight fight;
    int calls = 0;
    AvQueueDeferredCall([&] { ++calls; });
    EXPECT_EQ(calls, 1);
    fight.Attack(fight.wolf, fight.hero);
    fight.Strike(fight.wolf, fight.hero, -0.5f);
    AvQueueDeferredCall([&] { ++calls; });
    fight.Pass(0.3f);
    EXPECT_EQ(calls, 1);
    fight.Remove(fight.wolf);
    fight.Frame();
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(AvCharGetHealth(fight.hero).fraction, 0.5f);
}

TEST(Fight, AFloodOfActionsIsCaughtUpWith) {
    Fight fight;
    for (int blow = 0; blow < 700; ++blow) {
        fight.Attack(fight.wolf, fight.hero);
        fight.Strike(fight.wolf, fight.hero, -0.001f);
        AvCharQueueInterrupt(fight.hero);
    }
    fight.Pass(4);
    EXPECT_TRUE(AvGetScene()->sequencer.IsIdle());
    EXPECT_NEAR(AvCharGetHealth(fight.hero).fraction, 0.3f, 1e-3f);
}

TEST(Fight, ACatapultsDamageShowsWhenItsStoneLands) {
    Fight fight;
    const AgentId catapult = fight.AddGadget({-500, 0}, THINGS_TORCH);
    fight.Send(CharMsgProjectile{catapult, {-40, 0}, 0, 2.0f, EFFECT_STONE, 3, false},
               CharMsgImpact{catapult, 3, 0},
               CharMsgChangeBy{CHAR_CHANGE_DAMAGE, fight.hero, catapult, -0.5f});
    fight.Pass(1.9f);
    EXPECT_EQ(AvCharGetHealth(fight.hero).fraction, 1);
    fight.Pass(0.2f);
    EXPECT_EQ(AvCharGetHealth(fight.hero).fraction, 0.5f);
}

TEST(CharStat, ANewMaximumKeepsWhatIsMissing) {
    const struct {
        uint32_t from, to;
        float before, after;
    } cases[] = {{80, 100, 1, 1},
                 {80, 100, 0.5f, 0.6f},
                 {100, 80, 0.5f, 0.375f},
                 {0, 50, 0.3f, 0.3f},
                 {9, 0, 0.3f, 1}};
    for (const auto& [from, to, before, after] : cases) {
        AvCharStat stat = {.target = before, .maximum = from};
        stat.SetMax(to);
        EXPECT_FLOAT_EQ(stat.GetShown(), after);
    }
    EXPECT_EQ(AvCharStatAdd(0.3f, -0.5f), 0);
    EXPECT_EQ(AvCharStatAdd(-0.1f, -0.2f), -0.1f);
    EXPECT_EQ(AvCharStatAdd(0.9f, 0.5f), 1);
}

}  // namespace
