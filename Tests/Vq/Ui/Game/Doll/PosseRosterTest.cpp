// The dolls of the player and his heroes. With TESSARINE_PICTURES set, they leave pictures in Build/Gallery.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkSlot.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class PosseRoster : public testing::Test {
protected:
    static constexpr uint32_t FIRST_DOLL = 0x100'0000;

    AgentId TakeHero() {
        CharCliHeroAdd(COMPANION_FIRST_HERO);
        EXPECT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
        return PartyCliGetHeroes(PARTY_OWN)[0].agent;
    }
    // 0 for an empty place.
    static std::vector<AgentId> List(FrameId roster) {
        std::vector<AgentId> agents;
        for (const FrameId doll : CtlGetChildren(roster))
            agents.push_back(FrameGetChildCode(doll) < FIRST_DOLL ? 0 : FrameGetChildCode(doll) - FIRST_DOLL);
        return agents;
    }
    static UiTarget FindDoll(const UiTarget& roster, AgentId agent) {
        return roster.Find(StrPrintf("%u", FIRST_DOLL + agent));
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    const AgentId own = CharCliAgentGetControlled();
};

TEST_F(PosseRoster, AllFollowThePartyAndHaveOneSelection) {
    const auto& told = ui.Spy(HERO_ROSTER_NOTIFY_SELECTED);
    const UiTarget rosters[] = {ui.Open(GmPosseRosterProc(), {100, 300, 500, 400}),
                                ui.Open(GmPosseRosterProc(), {600, 300, 1000, 400})};
    const AgentId hero = TakeHero();
    const uint32_t party = PartyCliGetPartyId(), player = MissionCliGetPlayerId();
    // Somebody else's, one without an agent, and the same again.
    for (const auto& [owner, agent] : {std::pair{player + 1, hero + 1}, {player, 0u}, {player, hero}})
        MsgChannelGet().Deliver(PartyMsgHeroAdd{party, owner, agent, 2, 10});

    const auto check = [&](const std::vector<AgentId>& expected, AgentId selected) {
        for (const UiTarget& roster : rosters) {
            EXPECT_EQ(List(roster), expected);
            EXPECT_EQ(FrameSendMsg(roster, HERO_ROSTER_MSG_GET_AGENT), selected);
        }
    };
    check({own, hero, 0, 0, 0, 0, 0, 0}, own);
    FindDoll(rosters[0], hero).Click();
    check({own, hero, 0, 0, 0, 0, 0, 0}, hero);
    for (int times = 0; times < 2; ++times) MsgChannelGet().Deliver(PartyMsgHeroRemove{party, player, hero});
    check({own, 0, 0, 0, 0, 0, 0, 0}, own);
    EXPECT_EQ(told, (std::vector<AgentId>{hero, hero, own, own}));
}

TEST_F(PosseRoster, ChoosesWhoseSkillsTheDeckBuilderShows) {
    const AgentId hero = TakeHero();
    for (const uint32_t other : {2, 3, 4}) CharCliHeroAdd(other);
    stage.Wait(1);
    FrameBroadcastMsg(UI_MSG_DECK_BUILDER_OPEN, own);
    for (const AgentId agent : {hero, own}) {
        FindDoll(ui.Find("DeckBuilder/GmPosseRoster"), agent).Click();
        EXPECT_EQ(FrameBroadcastMsg(UI_MSG_DECK_BUILDER_GET_AGENT), agent);
    }
    for (const Coord2u screen : {Coord2u{800, 600}, Coord2u{1920, 1080}}) {
        ui.Resize(screen);
        ui.Wait(3);
        EXPECT_EQ(ui.Audit(), "");
        stage.Photograph(StrPrintf("PosseRoster%u", screen.x));
    }
    stage.SetTouchLayout(true);  // which opens it again
    ui.Wait(3);
    EXPECT_TRUE(ui.Shows("GmPosseRoster"));
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("PosseRosterTouch");
}

}  // namespace
