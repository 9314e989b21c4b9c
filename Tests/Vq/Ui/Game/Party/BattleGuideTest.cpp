#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Text/Assets.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtBattleGuide.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

struct BattleGuide : testing::Test {
    void Enter() {
        ui.Find("Party/PtFormation").Find("0").Click();
        ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_PARTY_BATTLE)); }));
        ui.Wait(1);
    }
    void Offer(uint32_t id, EPartyBattleType type, std::u16string_view name, uint32_t tournament = 0) {
        MsgChannelGet().Deliver(PartyMsgBattleAdd{{{id}, {type}, name, 0, 8, tournament}});
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(BattleGuide, IsTheWayIntoABattleAndOut) {
    ASSERT_TRUE(TravelSend(stage.client.GetPlayer(), {.mission = MISSION_HALL, .hasKey = true}));
    stage.WaitForMap(MISSION_HALL);
    Enter();
    MsgChannelGet().Deliver(MissionMsgTournAdd{{.id = 77,
                                                .name = TEXT_HALL_PRACTICE.id,
                                                .times = {},
                                                .rounds = {},
                                                .counts = {.waiting = 3},
                                                .ticketType = {},
                                                .period = {}}});
    MsgChannelGet().Deliver(MissionMsgTournNoticeAdd{{.tournament = 77, .instance = 1}});
    // Offers for a tournament that nobody knows, or that only duellists fight, are left out.
    Offer(11, PARTY_BATTLE_TOURNAMENT_REGISTER, u"Gone", 78);
    Offer(12, PARTY_BATTLE_SPARRING, u"Not here");
    Offer(14, PARTY_BATTLE_TOURNAMENT_WITHDRAW, u"", 77);
    ui.Wait(0.5f);
    stage.Photograph("BattleGuide");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_FALSE(ui.ShowsText(TEXT_RING_SPARRING));
    EXPECT_FALSE(ui.ShowsText(u"Register for Practice"));

    // A name is needed.
    ui.FindText(TEXT_HALL_NAMED).Click();
    ui.Find("PartyBattle/GmCtlEdit").Click();
    const UiTarget accept = ui.FindText(TEXT_BATTLE_CHALLENGE);
    EXPECT_FALSE(FrameIsEnabled(accept));
    ui.Type(u"red foxes");
    stage.Photograph("BattleGuideNamed");
    EXPECT_TRUE(FrameIsEnabled(accept));
    // There is no such guild. Once that is read the guide is there again, and knows the name.
    accept.Click();
    EXPECT_FALSE(stage.GetDialog(DLG_PARTY_BATTLE));
    ASSERT_TRUE(ui.WaitFor([&] { return ui.ShowsText(TEXT_OK); }));
    ui.FindText(TEXT_OK).Click();
    ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_PARTY_BATTLE)); }));
    EXPECT_TRUE(ui.ShowsText(u"Red Foxes"));

    ui.FindText(u"Withdraw from Practice").DoubleClick();
    EXPECT_TRUE(ui.Shows("UiQuestion"));
    MsgChannelGet().Deliver(MissionMsgTournRemove{77});
    ui.Wait(0.5f);
    EXPECT_FALSE(ui.Shows("UiQuestion"));

    ui.Find("PartyBattle/1").Click();
    EXPECT_TRUE(stage.WaitFor([] { return !PartyCliIsEnteringMission(); }));
    EXPECT_FALSE(stage.GetDialog(DLG_PARTY_BATTLE));
}

}  // namespace
