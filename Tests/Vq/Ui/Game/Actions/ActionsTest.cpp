#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Actions/GmCharAction.h"
#include "Vq/Ui/Game/Actions/GmCoreAction.h"
#include "Vq/Ui/Game/Actions/GmProximityList.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"

namespace {

class Actions : public testing::Test {
protected:
    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Actions, TheMenuOffersWhatSuitsTheTarget) {
    const AgentId ben = stage.client.GetPlayer(stage.client.AddPlayer(u"Ben Marl")).GetActor()->agent;
    TArray<AgentId> gadgets;
    AvFindAgents(AV_FILTER_GADGET, gadgets);
    const std::pair<AgentId, TArray<uint32_t>> cases[] = {
        {stage.AddAhead(FOLK_WOLF, 2000, TEAM_MONSTERS).agent, {24, 25, 3}},
        {ben, {25, 28, 3}},
        {stage.Find(FOLK_CAPTAIN).agent, {26, 25, 3}},
        {stage.Find(FOLK_HEALER).agent, {26, 25, 3}},
        {gadgets[0], {29, 25, 3}},
        {CharCliAgentGetControlled(), {3}},
        {9999, {}}};
    for (const auto& [target, actions] : cases)
        EXPECT_EQ(GmCoreActionGetAvailable(target), actions) << target;

    CMsgRecorder sent;
    CharCliSetConnection(&sent);
    const UiTarget menu = ui.Open(GmCoreActionProc(), {300, 500, 320, 520});
    menu.Click();
    EXPECT_TRUE(ui.ShowsText(u"Nothing to do"));
    FrameSendMsg(menu, GM_MSG_SET_AGENT, ben);
    stage.Photograph("ActionMenu");
    ui.KeyDown(FrameEnumKeyRemap(CONST_KEY_CALL_TARGET)[0]);
    ui.FindText(TEXT_ACTION_FOLLOW).Click();
    EXPECT_EQ(sent.Find<CharMsgCallout>().Count(), 1u);
    CharCliSetConnection(nullptr);
}

TEST_F(Actions, OneClickOnlyChoosesAFriendAndTheButtonLetsGo) {
    const AgentId friendly = stage.AddAhead(FOLK_HOUND, 200, TEAM_PLAYERS).agent;
    const AgentPoint before = stage.GetOwn().GetPoint();
    EXPECT_FALSE(ui.Shows("GmAgentSelectionButton"));
    ui.ClickAt(stage.GetScreenPoint(friendly));
    stage.Wait(1);
    EXPECT_EQ(AvGetManualTarget(), friendly);
    EXPECT_EQ(stage.GetOwn().GetPoint().Xy(), before.Xy());
    ui.Find("GmAgentSelectionButton").Click();
    EXPECT_FALSE(AvGetManualTarget() || ui.Shows("GmAgentSelectionButton"));
}

TEST_F(Actions, WhatIsWithinReachStaysALittleFurther) {
    const auto &joined = ui.Spy(UI_MSG_PROXIMITY_JOIN), &left = ui.Spy(UI_MSG_PROXIMITY_LEAVE);
    const AgentPoint own = stage.GetOwn().GetPoint();
    const AgentId elder = stage.Find(FOLK_ELDER).agent;
    ui.Pad(GAMEPAD_PAD_RIGHT);
    const std::tuple<float, int, int> steps[] = {{141, 0, 0}, {135, 1, 0}, {153, 1, 0}, {159, 1, 1}};
    for (const auto& [distance, joins, leaves] : steps) {
        stage.GetOwn().game.GetMoves().Teleport(elder, {own.x - distance, own.y, 0});
        stage.Wait(0.5f);
        EXPECT_EQ(std::ranges::count(joined, elder, &UiProximity::agent), joins) << distance;
        EXPECT_EQ(std::ranges::count(left, elder, &UiProximity::agent), leaves) << distance;
    }
}

TEST_F(Actions, TheSelectionOfTheListGoesRoundAndToANeighbour) {
    ui.Open(GmProximityListProc(), {300, 300, 500, 430});
    const auto& selected = ui.Spy(UI_MSG_PROXIMITY_SELECT);
    for (const AgentId agent : {9001u, 9002u, 9003u})
        FrameBroadcastMsg(UI_MSG_PROXIMITY_JOIN, {agent, WORLD_ACTION_USE});
    for (int i = 0; i < 5; ++i) stage.Command(UI_KEY_NEARBY_NEXT);
    for (const AgentId agent : {9003u, 9001u, 9002u})
        FrameBroadcastMsg(UI_MSG_PROXIMITY_LEAVE, {agent, WORLD_ACTION_USE});
    for (const AgentId agent : {9001u, 9003u})
        FrameBroadcastMsg(UI_MSG_PROXIMITY_JOIN, {agent, WORLD_ACTION_USE});
    std::vector<AgentId> agents;
    for (const UiProximity& entry : selected) agents.push_back(entry.agent);
    EXPECT_EQ(agents, (std::vector<AgentId>{9001, 9002, 9003, 9001, 9002, 9003, 9002, 0, 9001}));
}

TEST_F(Actions, TheGuideFollowsTheModifier) {
    const UiTarget guide = ui.Find("InputGuide");
    EXPECT_EQ(guide.GetRect().Height(), 0);
    ui.Pad(GAMEPAD_PAD_RIGHT);
    ui.PadDown(GAMEPAD_LEFT_TRIGGER);
    stage.Photograph("InputGuide");
    EXPECT_EQ(guide.GetText(), u"Zoom\nZoom\nPrevious item\nNext item\nOptions");
    ui.PadUp(GAMEPAD_LEFT_TRIGGER);
    EXPECT_EQ(guide.GetText(), u"Choose a target\nParty\nNext within reach");
}

TEST_F(Actions, TheElderSwitchesToTouchWhereOneFingerWalksAndAnotherChooses) {
    CharCliTalk(stage.Find(FOLK_ELDER).agent, false);
    stage.Reply({TEXT_ELDER_ASK_LAYOUT, TEXT_ELDER_LAYOUT_TOUCH});
    ASSERT_TRUE(stage.WaitFor(GmViewIsTouchLayout));
    stage.WaitForMap(MISSION_TOWN);
    stage.Travel(MISSION_COUNTRY);

    const AgentId wolf = stage.AddAhead(FOLK_WOLF, 900, TEAM_MONSTERS).agent;
    const Coord2f start = stage.GetOwn().GetPoint().Xy();
    ui.TouchDown({250, 450}, 0);
    ui.TouchMove({250, 600}, 0);
    ui.TouchDown(ui.Find("MobileActionCluster/16").GetPoint(), 1);
    ui.TouchUp(1);
    stage.Wait(1);
    stage.Photograph("Touch");
    ui.TouchUp(0);
    EXPECT_GT(MathLength(stage.GetOwn().GetPoint().Xy() - start), 100);
    EXPECT_EQ(AvGetManualTarget(), wolf);
    ui.Find("MobileActionCluster/14").Tap();
    EXPECT_TRUE(stage.WaitFor([&] { return AvCharGetHealth(wolf).fraction < 1; }));
}

TEST_F(Actions, AMemberGetsOtherControlsByTheNextJourneyAndKeepsTheParty) {
    MsgConnSend(stage.client.AddPlayer(u"Ben Marl"), PartyMsgInviteByName{u"Ada Quill"});
    ASSERT_TRUE(stage.WaitFor([] { return !PartyCliGetInvitesReceived().empty(); }));
    PartyCliInviteAccept(PartyCliGetInvitesReceived()[0]);
    ASSERT_TRUE(stage.WaitFor([] { return PartyCliGetPlayers(PARTY_OWN).size() == 2; }));
    CharCliTalk(stage.Find(FOLK_ELDER).agent, false);
    stage.Reply({TEXT_ELDER_ASK_LAYOUT, TEXT_ELDER_LAYOUT_TOUCH});
    EXPECT_TRUE(ui.Find("GmNpcPage/0").GetText().starts_with(u"Leave now"));
    EXPECT_EQ(PartyCliGetPlayers(PARTY_OWN).size(), 2u);
    stage.Travel(MISSION_COUNTRY);
    EXPECT_TRUE(GmViewIsTouchLayout());
}

TEST_F(Actions, ACharactersMenuIsClickedOrDraggedThrough) {
    const auto& chosen = ui.Spy(CHAR_ACTION_NOTIFY_CHOSEN);
    ui.Open(GmCharActionProc({0x40, u"Nobody"}), {500, 500, 600, 530}).Click();
    EXPECT_FALSE(ui.Shows("GmCharActionEntry"));

    const UiTarget button = ui.Open(GmCharActionProc({0b101001, u"Ben"}), {300, 500, 400, 530});
    CtlBtnSetText(button, u"Ben");
    button.DragBy({3, 0});
    stage.Photograph("CharacterMenu");
    EXPECT_EQ(button.Find("CtlFrameList").GetText(), u"Whisper to Ben\nIgnore Ben\nRename");
    const Coord2f second = ui.FindText(u"Ignore Ben").GetPoint();
    button.Click();
    EXPECT_FALSE(ui.Shows("GmCharActionEntry"));
    button.DragBy(second - button.GetPoint());
    button.Click();
    ui.FindText(u"Rename").Click();
    EXPECT_EQ(chosen, (std::vector{CHAR_ACTION_IGNORE, CHAR_ACTION_RENAME}));
}

TEST_F(Actions, AnEditBoxGivesTheKeyboardBackUnlessToldToKeepIt) {
    const UiTarget edit =
        ui.Open(GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ESCAPE), {300, 500, 500, 530});
    for (const uint32_t key : {KEY_ESCAPE, KEY_RETURN}) {
        edit.Click();
        ui.Key(key);
        EXPECT_EQ(FrameHasFocus(edit), key == KEY_ESCAPE);
    }
}

}  // namespace
