#include "Tests/Vq/Char/Cli/CharTest.h"

class CharSkills : public CharTest {
protected:
    // The first two are paid for with five strikes and with four.
    static constexpr uint32_t BLOW = 301, CUT = 302, PLAIN = 300;

    CharSkills() { Tell(CharMsgSkillBar{PLAYER, {BLOW, CUT, PLAIN, PLAIN}, {0, 0, 0, 1}, true}); }

    CharSkillSlot Slot(uint32_t hotKey) const { return bars.GetSlot(PLAYER, hotKey); }

    CCharSkillBars& bars = stores.bars;
};

TEST_F(CharSkills, AdrenalineShowsWhenItsBlowHasBeenSeen) {
    Tell(CharMsgAdrenalineGain{PLAYER, 30}, CharMsgAdrenalineGain{PLAYER, UINT32_MAX});
    EXPECT_EQ(std::tuple(Slot(0).adrenaline, Slot(1).adrenaline, Slot(2).adrenaline, Slot(0).adrenalineShown),
              std::tuple(125u, 100u, 0u, 0u));
    ShowViews();
    Tell(CharMsgAdrenalineSpend{{PLAYER, CUT, 0}});
    EXPECT_EQ(std::pair(Slot(0).adrenalineShown, Slot(1).adrenalineShown), std::pair(100u, 0u));

    Tell(CharMsgAdrenalineGain{PLAYER, 25});
    stores.Reset();
    Tell(CharMsgSkillBar{PLAYER, {BLOW}, {}, true});
    Note(UI_MSG_SKILL_ADRENALINE, [](AgentId) { return std::string("shown"); });
    ShowViews();
    EXPECT_EQ(TakeNotes(), "");
}

TEST_F(CharSkills, ARechargeGoesWithItsSkillAndEndsWhenTheServerSaysSo) {
    nowMs = 0u - 3000;
    Tell(CharMsgRecharge{{PLAYER, PLAIN, 1}, 3}, CharMsgRechargeNever{{PLAYER, CUT, 0}});
    Tell(CharMsgSkillBar{PLAYER, {PLAIN, CUT, PLAIN}, {1, 0, 0}, false}, CharMsgAdrenalineGain{PLAYER, 25});
    EXPECT_EQ(std::tuple(Slot(0).GetRechargeMs(), Slot(1).GetRechargeMs(), Slot(2).GetRechargeMs()),
              std::tuple(3000u, CharSkillSlot::RECHARGE_NEVER_MS, 0u));
    EXPECT_EQ(Slot(1).adrenaline, 0u);
    nowMs += 5000;
    EXPECT_EQ(Slot(0).GetRechargeMs(), 1u);
    Tell(CharMsgRecharged{{PLAYER, PLAIN, 1}});
    EXPECT_EQ(Slot(0).GetRechargeMs(), 0u);
}

TEST_F(CharSkills, ThePlayerArrangesTheBarOnlyWhereThatIsAllowed) {
    bars.Load(PLAYER, std::array{PLAIN, CUT, PLAIN});
    EXPECT_EQ(Slot(2).skill, (CharSkillCopy{PLAIN, 1}));
    Tell(CharMsgSkillActive{{PLAYER, CUT, 0}});
    isInGameMap = true;
    bars.SetSlot(PLAYER, 0, {BLOW, 0});
    bars.SwapSlots(PLAYER, 5, 1);
    bars.SwapSlots(PLAYER, 6, 7);
    bars.SwapSlots(PLAYER, 0, 2);
    EXPECT_TRUE(bars.IsActive(PLAYER, 5));
    EXPECT_EQ(sent.TakeDump(),
              "CharMsgSkillBarLoad{agent: 7, skills: [300, 302, 300]}\n"
              "CharMsgSkillMove{agent: 7, moved: {skill: 302, copy: 0}, hotKey: 5}\n"
              "CharMsgSkillSwap{agent: 7, first: {skill: 300, copy: 0}, second: {skill: 300, copy: 1}}\n");
}

TEST_F(CharSkills, UsesStayPendingUntilEachIsAnswered) {
    bars.AddPending(PLAYER, {CUT, 0});
    bars.AddPending(PLAYER, {CUT, 0});
    Tell(CharMsgSkillPending{{PLAYER, CUT, 0}}, CharMsgSkillDone{{PLAYER, CUT, 0}});
    EXPECT_TRUE(bars.IsPending(PLAYER, 1));
    Tell(CharMsgSkillGivenUp{{PLAYER, CUT, 0}}, CharMsgSkillDone{{PLAYER, CUT, 0}});
    EXPECT_FALSE(bars.IsPending(PLAYER, 1));
    EXPECT_TRUE(log.Take().ends_with("Pending skill 302 copy 0 not found\n"));
}

TEST_F(CharSkills, ACopyTurnsIntoAnotherSkillAndTheLaterOnesMoveDown) {
    Tell(CharMsgSkillGain{PLAIN, 2}, CharMsgSkillReplace{400, PLAIN, 2});
    EXPECT_EQ(stores.ownedSkills.GetCopyCount(400), 0u);
    Tell(CharMsgSkillReplace{400, PLAIN, 0});
    EXPECT_EQ(std::pair(Slot(2).skill, Slot(3).skill),
              std::pair(CharSkillCopy{400, 0}, CharSkillCopy{PLAIN, 0}));
    EXPECT_EQ(stores.ownedSkills.GetOwned(), (TArray<uint32_t>{PLAIN, 400}));
    EXPECT_EQ(stores.ownedSkills.GetCopyCount(PLAIN), 1u);
}

TEST_F(CharSkills, BuffsKeepTheirOrderAndOnlyTimedOnesAreExtended) {
    Tell(CharMsgBuffTargetAddTimed{PLAYER, CUT, 1, 7, 5.0f}, CharMsgBuffTargetAdd{PLAYER, HERO, BLOW, 1, 3},
         CharMsgBuffTargetAddTimed{PLAYER, PLAIN, 1, 7, 9.0f});
    nowMs += 500;
    Tell(CharMsgBuffTargetExtend{PLAYER, 1, 7, 8.0f}, CharMsgBuffTargetExtend{PLAYER, 1, 3, 8.0f});
    const auto buffs = stores.buffs.GetTargets(PLAYER);
    ASSERT_EQ(buffs.size(), 2u);
    EXPECT_EQ(std::tuple(buffs[0].seconds, buffs[1].skill, buffs[1].seconds, buffs[1].startMs),
              std::tuple(0.0f, CUT, 8.0f, nowMs));
    EXPECT_EQ(channel.Deliver(CharMsgBuffTargetAddTimed{PLAYER, SKILLS, 1, 9, 1.0f}), MSG_REFUSED);
}
