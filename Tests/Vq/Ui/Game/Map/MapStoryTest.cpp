// A newcomer finds his way by the maps alone, as players do.
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

class MapStory : public testing::Test {
protected:
    void OpenWorld() {
        stage.Command(CONST_KEY_PANEL_WORLD_MAP);
        stage.Wait(1);
    }
    UiTarget GetTag(uint32_t mission) {
        return ui.Find(StrPrintf("GmMapWorld/%u/GmMapCtlLocationTag", 9 + mission));
    }
    bool KnowsOwnGround() const {
        return GmMapIsExplored(GmMapWorldToMap(GmMapGetPlace(), stage.GetOwn().GetPoint().Xy()));
    }
    size_t CountExplored() const {
        size_t count = 0;
        for (const uint32_t word : CharCliGetExploredBits()) count += size_t(std::popcount(word));
        return count;
    }
    // Drags the map until the place can be seen, and travels from its panel.
    void Sail(uint32_t quay, Coord2f drag) {
        OpenWorld();
        ui.Find("GmMapWorld").At({640, 500}).DragBy(drag);
        // Nothing else leads there, so a double click opens the panel as well.
        GetTag(quay).DoubleClick();
        ui.FindText(TEXT_TRAVEL).Click();
    }

    Character ada;
    CPlayStage stage{
        {.makeCharacter = [&](CClientStage& client) { return ada = client.MakeCharacter(u"Ada Quill"); }}};
    UiTest& ui = stage.ui;
};

TEST_F(MapStory, AQuestLeadsThroughTwoMaps) {
    CharCliTalk(stage.Find(FOLK_CAPTAIN).agent, false);
    stage.Reply({TEXT_CAPTAIN_ASK, TEXT_CAPTAIN_ACCEPT});
    ASSERT_TRUE(stage.WaitFor([] { return CharCliQuestGetActive(); }));
    EXPECT_TRUE(KnowsOwnGround());
    const size_t exploredInTown = CountExplored();

    // The marker is the way out, and the downs' name shows on the world map.
    CharCliMoveToMapPoint(*CharCliQuestGetActive()->marker);
    stage.WaitForMap(MISSION_COUNTRY);
    ASSERT_TRUE(stage.WaitFor([&] { return KnowsOwnGround(); }));
    const size_t exploredAtFirst = CountExplored();
    EXPECT_GT(exploredAtFirst, exploredInTown);
    OpenWorld();
    const TextId downs = ConstMissionGetClientData(MISSION_COUNTRY).name;
    EXPECT_TRUE(ui.Shows(StrPrintf("GmMapWorld/%u", 9 + MISSION_COUNTRY)));
    EXPECT_NE(ui.Find("GmMapWorld").GetText().find(ui.Decode(TextEncodeId(downs))), std::u16string::npos);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);

    CharCliMoveToMapPoint(*CharCliQuestGetActive()->marker);
    stage.Wait(10);
    EXPECT_TRUE(KnowsOwnGround());
    EXPECT_GT(CountExplored(), exploredAtFirst);

    // All that is found stays found, also for who logs in anew.
    const size_t explored = CountExplored();
    stage.Travel(MISSION_TOWN);
    stage.client.sandbox->game->GetLine().Cut();
    stage.Wait(2);
    stage.client.BeginPlay(ada, MISSION_TOWN);
    stage.client.WaitForGame();
    EXPECT_GE(CountExplored(), explored);
}

TEST_F(MapStory, ShipsSailToTheOtherWorldAndBack) {
    Sail(MISSION_QUAY, {200, 350});
    stage.WaitForMap(MISSION_HAVEN);
    stage.Wait(1);
    EXPECT_EQ(MissionCliGetMissionWorld(), 2u);
    Sail(MISSION_FAR_QUAY, {200, 200});
    stage.WaitForMap(MISSION_TOWN);
}

TEST_F(MapStory, MembersGoToTheirGuildsHallAndLeaveItByTheMap) {
    CClientStage& client = stage.client;
    ASSERT_TRUE(GuildFound({client.sandbox->game->FindRules<CGuilds>()->book, *client.sandbox->accounts, ada},
                           {.name = u"Quill and Ink", .tag = u"INK", .status = GUILD_STATUS_HALL}));
    ASSERT_TRUE(stage.WaitFor([] { return GuildCliGetHallMission() == MISSION_HALL; }));
    OpenWorld();
    for (int i = 0; i < 2; ++i) ui.Find("GmMapWorld").At({200, 650}).DragBy({250, -290});
    GetTag(MISSION_HALL).DoubleClick();
    stage.WaitForMap(MISSION_HALL);
    stage.Wait(1);
    stage.Photograph("GuildHall");
    // Each of those who stand there can be clicked.
    for (const EFolk folk : {FOLK_HERALD, FOLK_MERCHANT}) {
        const AgentId agent = stage.Find(folk).agent;
        ui.ClickAt(stage.GetScreenPoint(agent));
        EXPECT_EQ(AvGetManualTarget(), agent);
    }
    OpenWorld();
    ui.FindText(TEXT_GUILD_HALL_LEAVE).Click();
    stage.WaitForMap(MISSION_TOWN);
}

}  // namespace
