#include <gtest/gtest.h>

#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

TEST(SkillMonitor, ShowsTheTargetsSkillsForAWhileAndThePlayersLongWarmups) {
    CClientStage stage;
    UiTest& ui = stage.ui;
    stage.Play();
    const auto pass = [&](int quarters) {
        while (quarters--) ui.Step(250);
    };
    const AgentId own = CharCliAgentGetControlled(), other = AvTargetNearest(AV_FILTER_NPC);
    const uint32_t skill = CharCliSkillbarGetSlot(own, 2).skill.skill;
    AvSetTarget(0);

    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_START, {other, skill, 3, 3});
    FrameBroadcastMsg(UI_MSG_SKILL_USED, {other, SKILLS});
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_START, {own, skill, 1, 1});
    pass(1);
    EXPECT_FALSE(ui.Shows("GmCtlSkProgress"));

    AvSetTarget(other);
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_START, {own, skill, 3, 3});
    pass(5);
    EXPECT_TRUE(GmHelpGetSkills().IsEmpty()) << "the target had begun before";
    FrameBroadcastMsg(UI_MSG_SKILL_WARMUP_BREAK, {other, skill});
    pass(1);
    EXPECT_EQ(GmHelpGetSkills(), TArray<uint32_t>{skill});
    EXPECT_TRUE(ui.Shows("GmSkMonitor/GmSkFlash"));
    EXPECT_TRUE(ui.Shows("GmSkWarmup/GmCtlSkProgress"));

    // Neither waits for ever to be told of the end.
    pass(14);
    EXPECT_FALSE(ui.Shows("GmSkWarmup/GmCtlSkProgress"));
    EXPECT_TRUE(ui.Shows("GmSkMonitor/GmCtlSkProgress"));
    pass(20);
    EXPECT_FALSE(ui.Shows("GmCtlSkProgress"));
}

}  // namespace
