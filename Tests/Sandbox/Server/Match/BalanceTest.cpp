// Whole matches, fought by players who do what a beginner would.
#include <gtest/gtest.h>

#include "Base/Rtl/Str.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Tactics.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Tests/Vq/GameStage/GameStage.h"

namespace {

constexpr uint32_t STEP_MS = 250, LIMIT_MS = 5 * 60'000;

struct Fighter {
    CBarePlayer* who;
    bool isIdle;
    uint32_t wonMs = 0;
};

// Strikes whoever is nearest in the ring, with every skill that is ready, and else waits in its middle.
void Fight(CPlayer& player, bool isIdle) {
    CActor& self = *player.GetActor();
    if (self.isDead) return;
    CMoveWorld& moves = player.game.GetMoves();
    const AgentPoint middle = GameGetPoint(player.game.GetPlace().GetSpot("middle"));
    if (CActor* foe = TacticsFindNearestFoe(self, middle, 1300); foe && !isIdle) {
        CombatAttack(self, *foe);
        for (int i = 0; i < 8 && !TacticsUseSkill(self, foe);) ++i;
    } else if (MathLength(self.GetPoint().Xy() - middle.Xy()) > 150 && !moves.IsWalking(self.agent)) {
        self.Interrupt();
        moves.WalkTo(self.agent, middle, MOVE_RUN);
    }
}

}  // namespace

TEST(Balance, EachProfessionHoldsTheRingAloneAndStandingByDoesnt) {
    constexpr uint32_t experience = 60'000;
    CGameStage stage({.hasNoClient = true});
    TArray<Fighter> fighters;
    for (uint32_t i = 1; i <= CHAR_PROFESSIONS; ++i) {
        const bool isIdle = i == CHAR_PROFESSIONS;
        const std::u16string name = std::u16string(u"Ada Qui") + char16_t(u'a' + i);
        CBarePlayer& who = stage.AddPlayer(name, MISSION_TOWN, isIdle ? 1 : i);
        if (i % 2) ProgressGainExperience(stage.GetPlayer(who), experience);
        ASSERT_TRUE(TravelSend(stage.GetPlayer(who), {MISSION_ARENA, true}));
        fighters.Add({&who, isIdle});
        stage.Settle();
    }
    for (uint32_t ms = STEP_MS; ms < LIMIT_MS; ms += STEP_MS) {
        stage.Advance(STEP_MS, 50);
        for (Fighter& fighter : fighters) {
            if (fighter.wonMs) continue;
            CPlayer& player = stage.GetPlayer(*fighter.who);
            if (player.game.FindState<CMatch>()->IsOver())
                fighter.wonMs = ms;
            else
                Fight(player, fighter.isIdle);
        }
    }
    for (const Fighter& fighter : fighters) {
        EXPECT_EQ(fighter.wonMs == 0, fighter.isIdle) << StrToUtf8(fighter.who->character.info.name.View());
        EXPECT_TRUE(fighter.isIdle || fighter.wonMs > 90'000);
    }
}
