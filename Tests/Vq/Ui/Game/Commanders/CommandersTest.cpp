#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharBuffMsg.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

enum : uint32_t { FIGHT, GUARD, AVOID };

class CommanderWindows : public testing::Test {
protected:
    // Heroes and a pet go into the country with the player, who opens their windows.
    void SetOut(uint32_t heroes) {
        for (uint32_t hero = COMPANION_FIRST_HERO; hero < COMPANION_FIRST_HERO + heroes; ++hero)
            CharCliHeroAdd(hero);
        ASSERT_TRUE(stage.WaitFor([&] { return GmContextGet().heroCommanders.Count() == heroes; }));
        stage.Travel(MISSION_COUNTRY);
        CompanionAddPet(stage.client.GetPlayer());
        ASSERT_TRUE(stage.WaitFor([] {
            return std::ranges::count(CharCliGetPets(), CharCliAgentGetControlled(), &CharPet::owner) != 0;
        }));
        for (const GmHeroCommander& each : TArray(GmContextGet().heroCommanders))
            FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, each.hero);
        stage.Command(CONST_KEY_PANEL_PET);
        stage.Wait(0.5f);
    }
    AgentId AddFoe() { return stage.AddAhead(FOLK_BANDIT, 300, TEAM_MONSTERS).agent; }
    void Look(std::string_view name) {
        stage.Wait(2);
        EXPECT_EQ(ui.Audit(), "") << name;
        stage.Photograph(name);
    }
    // Waits until the window's button is the lit one.
    bool WaitForMode(const std::string& window, uint32_t mode) {
        return stage.WaitFor([&] { return CtlBtnIsChecked(ui.Find(window + '/' + std::to_string(mode))); });
    }

    CPlayStage stage{{.size = {800, 600}}};
    UiTest& ui = stage.ui;
    static constexpr const char *HERO = "AgentCommander0", *PET = "PetCommanderPlayer";
};

TEST_F(CommanderWindows, CoverNeitherEachOtherNorTheSkillBar) {
    SetOut(7);
    AvSetTarget(AddFoe());
    // So much lies on one of them that it takes two lines.
    const AgentId hero = CharCliGetHeroes()[0].agent;
    for (uint32_t buff = 1; buff < 14; ++buff) {
        const AgentId owner = CharCliGetHeroes()[buff % 2].agent;
        const uint32_t skill = CharCliSkillbarGetSlot(owner, buff / 2).skill.skill;
        MsgChannelGet().Deliver(CharMsgBuffTargetAdd{hero, hero, skill, 1, buff});
        if (buff < 3) MsgChannelGet().Deliver(CharMsgBuffSourceAdd{hero, hero, skill, 1, 20 + buff});
    }
    Look("CommandersSmall");
    stage.Command(CONST_KEY_PANEL_HERO_PET4 + 3);
    const FrameId hound = stage.GetDialog(DLG_HERO_PET_COMMANDERS[6]);
    ASSERT_TRUE(hound) << "The last hero has one of her own";
    EXPECT_NE(FrameSendMsg(hound, PET_COMMANDER_MSG_GET_AGENT),
              FrameSendMsg(ui.Find(PET), PET_COMMANDER_MSG_GET_AGENT));
    for (uint32_t slot = 0; slot < GM_COMMANDERS; ++slot)
        GmViewGet().OpenDialog(DLG_HERO_PET_COMMANDERS[slot], CharCliGetPets()[0].agent);
    stage.Wait(2);
    std::vector<FrameId> frames = {ui.Find("SkillBar")};
    for (uint32_t slot = 0; slot < GM_COMMANDERS; ++slot) {
        frames.push_back(stage.GetDialog(DLG_HERO_COMMANDERS[slot]));
        frames.push_back(stage.GetDialog(DLG_HERO_PET_COMMANDERS[slot]));
    }
    for (const FrameId a : frames)
        for (const FrameId b : frames)
            EXPECT_TRUE(a == b || !MathRectOverlap(FrameGetScreenRect(a), FrameGetScreenRect(b)))
                << FrameGetPath(a) << " and " << FrameGetPath(b);
    stage.Photograph("CommandersAll");
    ui.Resize({1920, 1080});
    stage.Photograph("CommandersLarge");
}

TEST_F(CommanderWindows, LeaveTheWholePartyInReachInLargeLetters) {
    constexpr int32_t veryLarge = 2;
    ui.Resize({1280, 720});
    FrameSetUiScale(veryLarge);
    SetOut(4);
    stage.Photograph("CommandersInLargeLetters");
    EXPECT_FALSE(MathRectOverlap(ui.Find("PetCommanderPlayer").GetRect(),
                                 UiTarget(ui, stage.GetChild(CONTROL_PARTY_MAIN)).GetRect()));
}

TEST_F(CommanderWindows, GiveAHeroHisOrders) {
    SetOut(1);
    const AgentId hero = CharCliGetHeroes()[0].agent, foe = AddFoe();
    for (const uint32_t mode : {FIGHT, GUARD, AVOID}) {
        ui.Find(HERO + ('/' + std::to_string(mode))).Click();
        EXPECT_TRUE(WaitForMode(HERO, mode));
        EXPECT_EQ(CharCliHeroFind(hero)->aiMode, mode);
    }
    const std::string target = HERO + std::string("/9");
    AvSetTarget(hero);
    EXPECT_FALSE(FrameIsEnabled(ui.Find(target))) << "He is no foe";
    AvSetTarget(foe);
    for (const AgentId sentAt : {foe, AgentId{0}}) {
        ui.Find(target).Click();
        EXPECT_TRUE(stage.WaitFor([&] { return CharCliHeroFind(hero)->target == sentAt; }));
    }

    // What he carries comes first.
    const CActor& jug = ItemsDrop(stage.GetOwn().game, stage.GetOwn().GetPoint(), WareOfSundry(SUNDRY_JUG));
    stage.Wait(0.5f);
    CharCliPickUp(jug.agent, false);
    ASSERT_TRUE(stage.WaitFor([] { return CharCliControlledGetBundle() != 0; }));
    CharCliDropBundle();
    ASSERT_TRUE(stage.WaitFor([&] { return CharCliAgentGetBundle(hero) != 0; })) << "He takes it over";
    EXPECT_FALSE(CharCliControlledGetBundle());
    Look("CommanderBundle");
    // Another server may delete it in his hands.
    MsgChannelGet().Deliver(ItemMsgReplace{0, CharCliAgentGetBundle(hero)});
    ui.MouseMove({10, 10});
    ui.Wait(1);
    ui.Find(target).Hover();
    ui.Wait(1);
    AvSetTarget(foe);
    ui.Find(target).Click();
    EXPECT_TRUE(stage.WaitFor([&] { return !CharCliAgentGetBundle(hero); }));
    EXPECT_FALSE(CharCliHeroFind(hero)->target);
    ui.ForgiveErrors("is unknown");
}

// A pet's window holds its target and its mode by itself.
TEST_F(CommanderWindows, SendAPetAtAFoeAndCallItBack) {
    SetOut(0);
    const AgentId pet = CharCliGetPets()[0].agent, foe = AddFoe();
    ui.Find(PET + ('/' + std::to_string(AVOID))).Click();
    ASSERT_TRUE(WaitForMode(PET, AVOID));

    CMsgRecorder sent;
    CharCliSetConnection(&sent);
    const auto press = [&](uint32_t button, AgentId target, uint32_t mode, uint32_t lit) {
        sent.Take();
        ui.Find(PET + ('/' + std::to_string(button))).Click();
        const auto targets = sent.Find<CharMsgHeroLockTarget>();
        const auto modes = sent.Find<CharMsgHeroChooseAiMode>();
        ASSERT_EQ(targets.Count() + modes.Count(), 2u);
        EXPECT_EQ(targets[0].agent, pet);
        EXPECT_EQ(targets[0].target, target);
        EXPECT_EQ(*modes[0].aiMode, mode);
        EXPECT_TRUE(CtlBtnIsChecked(ui.Find(PET + ('/' + std::to_string(lit)))));
    };
    AvSetTarget(foe);
    press(FIGHT, foe, FIGHT, FIGHT);
    MsgChannelGet().Deliver(CharMsgAiModeSet{pet, FIGHT});
    press(FIGHT, 0, AVOID, AVOID);
    press(FIGHT, foe, FIGHT, FIGHT);
    press(GUARD, 0, GUARD, AVOID);
    MsgChannelGet().Deliver(CharMsgAiModeSet{pet, GUARD});
    EXPECT_TRUE(WaitForMode(PET, GUARD));
    AvSetTarget(CharCliAgentGetControlled());
    EXPECT_FALSE(FrameIsEnabled(ui.Find(PET + std::string("/0")))) << "He is no foe";
    CharCliSetConnection(nullptr);

    const auto& closed = ui.Spy(UI_MSG_PET_COMMANDER_CLOSED);
    MsgChannelGet().Deliver(CharMsgPetRemove{pet});
    EXPECT_FALSE(stage.GetDialog(DLG_PET_COMMANDER));
    EXPECT_TRUE(closed.empty());
}

TEST_F(CommanderWindows, ChangeTheirNumbersAndStandAnythingThatIsClicked) {
    SetOut(3);
    const auto titleOf = [&](uint32_t slot) {
        return std::u16string(FrameGetTitleText(stage.GetDialog(DLG_HERO_COMMANDERS[slot]))).substr(0, 2);
    };
    stage.Travel(MISSION_TOWN);
    ASSERT_TRUE(stage.WaitFor([&] { return FrameIsValid(stage.GetDialog(DLG_HERO_COMMANDERS[2])); }))
        << "They are there again";
    EXPECT_EQ(titleOf(2), u"3.");
    CharCliHeroKick(COMPANION_FIRST_HERO);
    EXPECT_TRUE(stage.WaitFor([&] { return !stage.GetDialog(DLG_HERO_COMMANDERS[0]); }));
    EXPECT_EQ(titleOf(1), u"1.");
    EXPECT_EQ(titleOf(2), u"2.");
    for (const bool isTouch : {true, false}) stage.SetTouchLayout(isTouch);
    EXPECT_TRUE(stage.GetDialog(DLG_HERO_COMMANDERS[2])) << "The view has been built anew";
    ui.LateTexts();
    ui.Monkey(5, 300);
}

}  // namespace
