#include <gtest/gtest.h>

#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Match/Feats.h"
#include "Sandbox/Server/Match/Tourney.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Mission/Cli/MissionScores.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

struct Match : testing::Test, CGameStage {
    void RemoveFoes() {
        CGame& game = GetPlayer().game;
        for (CActor* actor : game.GetActors())
            if (actor->IsCharacter() && !actor->player) game.RemoveActor(*actor);
    }
};

}  // namespace

TEST_F(Match, HoldingTheRingWinsAndIsRanked) {
    Play(u"Ada Quill", MISSION_ARENA);
    Travel({MISSION_ARENA, true});
    RemoveFoes();
    EXPECT_EQ(MissionCliEnumTeams(), (TArray{TEAM_PLAYERS, TEAM_MONSTERS}));
    Advance(2000, 250);
    EXPECT_EQ(MissionCliGetClock(), 298'000u);

    Teleport(GameGetPoint(PLACES[PLACE_ARENA].GetSpot("middle")));
    Advance(250);
    MissionCliUpdateProgress(15);
    EXPECT_NEAR(MissionCliGetProgressBar(0)->state.value, 0.5f, 0.01f);
    Advance(31'000, 250);
    EXPECT_FALSE(MissionCliGetProgressBar(0));

    Advance(10'000, 250);
    EXPECT_EQ(MissionCliGetMap(), MISSION_MAP_OUTPOST);
    EXPECT_FALSE(MissionCliGetClock());
    MissionCliRequestFeat(FEAT_BOARD_ARENA, 0);
    Settle();
    const MissionFeat* best = MissionCliGetFeat(FEAT_BOARD_ARENA, 0, 0);
    ASSERT_TRUE(best);
    EXPECT_EQ(best->members, TArray<std::u16string>{u"Ada Quill"});
    EXPECT_NEAR(best->score, 267, 1);
    // She finds her reward again elsewhere, and spends no more than that.
    Travel({MISSION_TOWN});
    EXPECT_FALSE(FactionsSpend(GetPlayer(), FACTION_YARD, 501));
    EXPECT_TRUE(FactionsSpend(GetPlayer(), FACTION_YARD, 200));
    Settle();
    EXPECT_EQ(CharCliGetStat(CHAR_STAT_FACTION_2), 300u);
    EXPECT_EQ(CharCliGetStat(ECharStat{CHAR_STAT_FACTION_2 + 1}), 500u);
    FactionsEarn(GetPlayer(), FACTION_YARD, UINT32_MAX);
    Settle();
    EXPECT_EQ(CharCliGetStat(CHAR_STAT_FACTION_2), CharCliGetFactionMax(FACTION_YARD));
}

TEST_F(Match, HoldingTheRotundaCompletesTheMissionForTheOwnTeam) {
    Play();
    Travel({MISSION_RUIN, true});
    RemoveFoes();
    EXPECT_EQ(MissionCliFindTeam(TEAM_PLAYERS, 0), PartyCliGetPartyId());
    Teleport(GameGetPoint(GetPlayer().game.GetPlace().GetSpot("rotunda")));
    Advance(32'000, 250);
    EXPECT_EQ(MissionCliGetMap(), MISSION_MAP_OUTPOST);
    MissionCliRequestFeat(FEAT_BOARD_RUIN, 0);
    Settle();
    EXPECT_TRUE(MissionCliGetFeat(FEAT_BOARD_RUIN, 0, 0));
    // The victory is kept.
    EXPECT_EQ(CharCliGetMissionMedal(MISSION_RUIN, false), 3u);
    Travel({MISSION_TOWN});
    EXPECT_EQ(CharCliGetMissionMedal(MISSION_RUIN, false), 3u);
}

TEST_F(Match, AnObserverComesHomeWhenTheShowIsOver) {
    Play();
    MissionCliObserveRefresh();
    Advance(1000);
    // Of a guild match, a fair and a walk to the ruin only the last has one team.
    const std::span<const ObservedGame> games = MissionCliObserveGetGames();
    ASSERT_EQ(games.size(), 3u);
    EXPECT_EQ(games[0].teams.Count(), 2u);
    EXPECT_EQ(games[1].matchType, 1u);
    EXPECT_EQ(games[2].teams.Count(), 1u);
    // A list that has been left lying names matches that are over. The refusal comes with another.
    const uint32_t gone = games[0].key;
    Advance(315'000, 2500);
    MissionCliObserveGame(gone);
    Settle();
    const uint32_t key = MissionCliObserveGetGames()[0].key;
    EXPECT_NE(key, gone);
    MissionCliObserveGame(key);
    Settle();
    EXPECT_TRUE(MissionCliIsObserver());
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_ARENA);
    EXPECT_EQ(MissionCliGetPlayerMissionId(), MISSION_TOWN);
    EXPECT_FALSE(GetPlayer().GetActor());
    // Whoever watches reads the same as those who play.
    Advance(8000, 250);
    EXPECT_EQ(CharCliScoreGetHistory(3).size(), 4u);
    for (const uint32_t box : {0, 1, 2}) EXPECT_TRUE(MissionCliFindScore(box)) << box;

    Advance(315'000, 2500);
    EXPECT_FALSE(MissionCliIsObserver());
    EXPECT_EQ(MissionCliGetMissionId(), MISSION_TOWN);
    EXPECT_FALSE(GetWorld().FindGame(key));
    EXPECT_TRUE(errors.IsEmpty());
}

TEST_F(Match, TheTournamentIsListedInOutposts) {
    Play();
    ASSERT_TRUE(MissionCliTournGet(TOURNEY_ID));
    MissionCliTournRequestParty(TOURNEY_ID, 1);
    Settle();
    EXPECT_EQ(MissionCliTournGetParties(TOURNEY_ID, 1).size(), 4u);
}
