// Setting out from each kind of outpost. With TESSARINE_PICTURES set, pictures are left in Build/Gallery.
#include "Base/Rtl/Str.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Assets.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Party/PtBattleGuide.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

class Formation : public testing::Test {
protected:
    // The formation is part of the party's window.
    UiTarget GoTo(const TravelGoal& outpost) {
        EXPECT_TRUE(TravelSend(stage.client.GetPlayer(), outpost));
        stage.WaitForMap(outpost.mission);
        return ui.Find("Party/PtFormation");
    }
    UiTarget FindEnter(const UiTarget& panel) { return panel.Find(StrPrintf("%u", ENTER)); }
    void Answer(uint32_t button) {
        ASSERT_TRUE(ui.WaitFor([&] { return ui.Shows("UiQuestion"); }));
        ui.Find(StrPrintf("UiQuestion/%u", button)).Click();
    }
    bool WaitUntilLocked(bool isLocked) {
        return stage.WaitFor([&] { return PartyCliIsMembershipLocked() == isLocked; }, 5);
    }

    static constexpr uint32_t ENTER = 0;
    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Formation, APartyLeavesComesBackAndLeavesAgain) {
    const UiTarget panel = GoTo({MISSION_RUIN}), enter = FindEnter(panel);
    // Alone one is warned.
    enter.Click();
    Answer(DLG_MSG_NO);
    stage.Wait(1);
    EXPECT_FALSE(PartyCliIsMembershipLocked());

    CharCliHeroAdd(1);
    ASSERT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
    enter.Click();
    ASSERT_TRUE(WaitUntilLocked(true));
    EXPECT_FALSE(FrameIsShown(enter));
    // The countdown's button.
    ui.FindText(TEXT_CANCEL).Click();
    ASSERT_TRUE(WaitUntilLocked(false));
    EXPECT_TRUE(FrameIsShown(enter) && FrameIsEnabled(enter));
    enter.Click();
    EXPECT_TRUE(stage.WaitFor([] { return MissionCliIsInGameMap(); }));
    EXPECT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
}

TEST_F(Formation, AsksWhatTheServerAsks) {
    const UiTarget panel = GoTo({MISSION_ARENA});
    stage.client.sandbox->game->GetLine().delayMs = 1000;
    FindEnter(panel).Click();
    EXPECT_FALSE(FrameIsEnabled(FindEnter(panel)));
    Answer(DLG_MSG_YES);
    EXPECT_TRUE(WaitUntilLocked(true));
}

TEST_F(Formation, OffersAChoiceOfMissions) {
    const UiTarget panel = GoTo({MISSION_SEALED});
    const auto choose = [&](TextId caption) {
        FindEnter(panel).Click();
        ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_SELECT_MISSION)); }));
        EXPECT_FALSE(FrameIsEnabled(FindEnter(panel)));
        ui.FindText(caption).Click();
        stage.Wait(0.5f);
    };
    choose(TEXT_CANCEL);
    EXPECT_FALSE(PartyCliIsMembershipLocked());
    choose(TEXT_TAKE_PART);
    EXPECT_TRUE(WaitUntilLocked(true));
}

TEST_F(Formation, WaitsUntilATournamentsBattleIsListed) {
    const UiTarget panel = GoTo({.mission = MISSION_HALL, .hasKey = true});
    const auto& guide = ui.Spy(UI_MSG_PARTY_BATTLE_SHOW);
    constexpr uint32_t CUP = 5;  // which nobody can enter yet
    const auto request = [&] {
        FrameBroadcastMsg(UI_MSG_MISSION_ENTER_REQUEST, CUP);
        ASSERT_TRUE(stage.WaitFor([] { return PartyCliIsEnteringMission(); }));
        EXPECT_FALSE(FrameIsShown(FindEnter(panel)));
    };
    request();
    EXPECT_TRUE(guide.empty());
    MsgChannelGet().Deliver(PartyMsgBattleAdd{{5, PARTY_BATTLE_PRACTICE, u"The cup", 0, 8, CUP}});
    EXPECT_TRUE(PartyCliIsAnswerPending());
    EXPECT_EQ(guide, std::vector<bool>{false});
    stage.Wait(1);
    PartyCliCancelEnterMission();
    ASSERT_TRUE(WaitUntilLocked(false));

    // The next never comes.
    request();
    EXPECT_TRUE(stage.WaitFor([&] { return guide.back(); }));
}

TEST_F(Formation, HasRoomForItsButtonsByTouch) {
    stage.SetTouchLayout(true);
    for (const uint32_t outpost : {MISSION_RUIN, MISSION_SEALED}) {
        EXPECT_TRUE(TravelSend(stage.client.GetPlayer(), {outpost}));
        stage.WaitForMap(outpost);
        CharCliHeroAdd(1);
        ui.Wait(2);
        EXPECT_EQ(ui.Audit(), "");
        stage.Photograph(StrPrintf("FormationTouch%u", outpost));
    }
    ui.Resize({1280, 720});
    UiSettingSet(PREF_ENUM_UI_SCALE, 4);
    stage.SetTouchLayout(true);
    stage.Wait(1);
    EXPECT_EQ(ui.Audit(), "") << "The list scrolls where its window has to be low";
}

TEST_F(Formation, HasRoomForAnInvitationInALargeInterface) {
    CBarePlayer& cleo = stage.client.AddPlayer(u"Cleo Varn");
    ui.Resize({1280, 720});
    FrameSetUiScale(2);
    MsgConnSend(cleo, PartyMsgInviteByName{u"Ada Quill"});
    ASSERT_TRUE(stage.WaitFor([&] { return ui.ShowsText(u"Cleo Varn"); }, 5));
    stage.Wait(1);
    stage.Photograph("PartyInvited");
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(Formation, KeepsTheWordsOfItsButtonsInTheNarrowestWindow) {
    CharCliHeroAdd(1);
    ASSERT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
    FrameSetWidth(ui.Find("Party"), 1);
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(Formation, MakesRoomForTheModesWhenTheyAreOffered) {
    ASSERT_FALSE(CharCliGetPartyModeChoice());
    MsgConnSend(stage.client.GetPlayer(), CharMsgPartyModeChoice{true});
    ASSERT_TRUE(stage.WaitFor([] { return CharCliGetPartyModeChoice(); }));
    stage.Wait(0.5f);
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(Formation, ACountdownWithoutAPartyCantBeCancelled) {
    PartyCliReset();
    FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN, {TextEncodeId(TEXT_BEGIN), true, 45});
    ui.FindText(TEXT_CANCEL).Click();
    EXPECT_TRUE(ui.ShowsText(TEXT_CANCEL));
}

}  // namespace
