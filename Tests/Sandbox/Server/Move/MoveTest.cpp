// Prediction as a player meets it: two clients and the server, over a line that is long and uneven.
#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Tests/Sandbox/Server/MoveFixture/MoveStage.h"

namespace {

float GetDistance(const AgentPoint& a, const AgentPoint& b) { return MathLength(a.Xy() - b.Xy()); }

// How far any agent that a client sees moves in one frame.
struct JumpWatch {
    void Look(const CMoveClient& client) {
        for (AgentId id = 1; id < client.GetAgents().predicted.GetIdEnd(); ++id) {
            const AgentPoint now = client.Get(id).GetPoint();
            const auto [before, isNew] = points.try_emplace(id, now);
            const float step = GetDistance(std::exchange(before->second, now), now);
            // A frame at full speed, and one more while the clock catches up.
            jumps += step > 2 * MOVE_RUN_SPEED * MOVE_FRAME_MS / 1000;
        }
    }

    std::map<AgentId, AgentPoint> points;
    uint32_t jumps = 0;
};

struct Move : testing::TestWithParam<uint32_t> {
    ~Move() override {
        LogRemoveSink(sink);
        EXPECT_EQ(errors, "");
    }
    static void ExpectAtRest(CMoveStage& stage, const CMoveClient& client, AgentId agent) {
        EXPECT_FALSE(stage.world.IsWalking(agent));
        EXPECT_LT(GetDistance(client.Get(agent).GetPoint(), stage.world.Get(agent).GetPoint()),
                  agent == client.agent ? 1 : AGENT_TOLERANCE_DISTANCE);
    }

    std::string errors;  // failed position checks among them
    const int sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_ERROR) errors += std::string(line) + '\n';
    });
};

}  // namespace

TEST_P(Move, ThePlayerWalksAtOnceAndIsNeverPulledBack) {
    CMoveStage stage(GetParam(), GetParam() ? 50 : 0);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    const CMoveClient& watcher = stage.Join(TOWN_ON_JETTY);
    JumpWatch own, seen;
    const auto play = [&](uint32_t ms) { stage.Play(ms, [&] { own.Look(player), seen.Look(watcher); }); };
    const auto rest = [&] {
        play(1500);
        ExpectAtRest(stage, player, player.agent);
        ExpectAtRest(stage, watcher, player.agent);
    };
    play(1000);

    player.HoldKey(0);
    play(MOVE_FRAME_MS);
    EXPECT_GT(player.GetPoint().x, TOWN_SQUARE.x + 4);
    for (float radians = 0; radians < 7; radians += 0.03f) {
        player.HoldKey(radians);
        play(MOVE_FRAME_MS);
    }
    player.ReleaseKey();
    rest();

    for (int i = 0; i < 8; ++i) {
        player.HoldKey(static_cast<float>(i) * 2.5f);
        play(100 + i * 30);
        player.ReleaseKey();
        play(80);
    }
    rest();

    for (const AgentPoint& goal : {TOWN_FAR_BANK, TOWN_ON_TERRACE, TOWN_BEFORE_GATE}) {
        player.Click(goal);
        play(12'000);
        EXPECT_EQ(player.GetPoint(), goal);
        rest();
    }

    // Slantwise into the town's wall, and along it.
    player.HoldKey(0.5f);
    play(3000);
    EXPECT_LT(player.Get(player.agent).GetMoveSpeed(), 0.95f);
    player.ReleaseKey();
    rest();

    EXPECT_EQ(player.GetAgents().track.GetResyncCount(), 0u);
    EXPECT_EQ(own.jumps, 0u);
    EXPECT_EQ(seen.jumps, 0u);
}
INSTANTIATE_TEST_SUITE_P(RoundTripMs, Move, testing::Values(0, 100, 300, 600),
                         testing::PrintToStringParamName());

TEST_F(Move, WhoJoinsLateSeesTheTownsfolkAsTheServerHasThem) {
    CMoveStage stage(200, 50);
    const CTownsfolk folk(stage.world, stage.PlanTownsfolk());
    stage.Play(7000);
    const CMoveClient& watcher = stage.Join(TOWN_UNDER_BRIDGE);
    stage.Play(500);

    JumpWatch seen;
    std::map<AgentId, float> walked;
    std::map<AgentId, uint32_t> underWayMs, haltedMs;
    uint32_t longestHaltMs = 0;
    stage.Play(60'000, [&] {
        seen.Look(watcher);
        for (const auto& [agent, point] : seen.points) {
            const float speed = MathLength(watcher.Get(agent).GetVelocity());
            walked[agent] += speed * MOVE_FRAME_MS / 1000;
            // An agent whom the server has kept walking for a second can only be waiting at a corner.
            underWayMs[agent] = stage.world.IsWalking(agent) ? underWayMs[agent] + MOVE_FRAME_MS : 0;
            haltedMs[agent] = speed == 0 && underWayMs[agent] > 1000 ? haltedMs[agent] + MOVE_FRAME_MS : 0;
            longestHaltMs = std::max(longestHaltMs, haltedMs[agent]);
        }
    });
    EXPECT_EQ(seen.jumps, 0u);
    EXPECT_LE(longestHaltMs, stage.GetLine().jitterMs + MOVE_FRAME_MS);
    for (const auto& [agent, distance] : walked)
        EXPECT_TRUE(agent == watcher.agent || distance > 800) << agent << " " << distance;
    EXPECT_LT(watcher.GetAgents().track.CountNodes(), walked.size() * 3);
}

TEST_F(Move, AStallSlowsTheWorldAndAfterwardsAllAgree) {
    CMoveStage stage(100, 20);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    player.Click(TOWN_FAR_BANK);
    stage.Play(500);

    stage.GetLine().Stall(5000);
    stage.Play(3500);
    const AgentPoint frozen = player.GetPoint();
    stage.Play(1400);
    EXPECT_EQ(player.GetPoint(), frozen);

    std::vector<bool> reports = {false};
    stage.Play(6000, [&] {
        const bool isLagging = stage.GetOnServer(player).IsLagging();
        if (isLagging != reports.back()) reports.push_back(isLagging);
    });
    EXPECT_EQ(reports, (std::vector{false, true, false}));
    EXPECT_EQ(player.GetPoint(), TOWN_FAR_BANK);
    ExpectAtRest(stage, player, player.agent);
}

TEST_F(Move, WhatOnlyTheServerKnowsCorrectsOnceAndSettles) {
    CMoveStage stage(600, 0);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    const AgentPoint goal = {TOWN_SQUARE.x + 150, TOWN_SQUARE.y};
    player.Click(goal);
    stage.Play(280);
    AgentMsgCreate stranger = MoveDescribePerson(goal);
    stranger.teamToken = 0;
    stage.world.Spawn(stranger);

    JumpWatch own;
    stage.Play(4000, [&] { own.Look(player); });
    EXPECT_EQ(own.jumps, 1u);
    EXPECT_GT(GetDistance(player.GetPoint(), goal), 50);
    ExpectAtRest(stage, player, player.agent);
}

TEST_P(Move, PlayersWalkRoundWhoeverStandsThere) {
    CMoveStage stage(GetParam(), 0);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    AgentMsgCreate person = MoveDescribePerson({TOWN_SQUARE.x + 150, TOWN_SQUARE.y + 3});
    person.teamRadius = MOVE_BODY_RADIUS;
    const AgentId standing = stage.world.Spawn(person);
    stage.Play(1000);

    JumpWatch own;
    float nearest = 1000;
    const auto look = [&] {
        own.Look(player);
        nearest = std::min(nearest, GetDistance(player.GetPoint(), player.Get(standing).GetPoint()));
    };
    player.HoldKey(0);
    stage.Play(1500, look);
    player.ReleaseKey();
    stage.Play(1500, look);
    EXPECT_GT(player.GetPoint().x, TOWN_SQUARE.x + 300);
    ExpectAtRest(stage, player, player.agent);
    player.Click(TOWN_SQUARE);
    stage.Play(4000, look);
    EXPECT_EQ(player.GetPoint(), TOWN_SQUARE);
    ExpectAtRest(stage, player, player.agent);
    EXPECT_GT(nearest, MOVE_BODY_RADIUS);
    EXPECT_EQ(own.jumps, 0u);
}

TEST_F(Move, TheServerBelievesNoImpossibleReport) {
    CMoveStage stage(0, 0);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    for (const AgentPoint& claimed :
         {TOWN_FAR_BANK, AgentPoint{1e30f, 0}, AgentPoint{TOWN_SQUARE.x, TOWN_SQUARE.y, 77}}) {
        player.Send(CharMsgReportPosition{CharMsgFromPoint(claimed)});
        player.Send(CharMsgWalkDirection{CharMsgFromPoint(claimed), Coord2f{700, 0}, AGENT_FACING_FORWARD});
        player.Send(CharMsgTurn{4, -1});
        stage.Play(500);
        EXPECT_EQ(stage.world.Get(player.agent).GetPoint(), TOWN_SQUARE);
    }
}

TEST_F(Move, WhoStopsAgainstATreeStaysThere) {
    CMoveStage stage(0, 0);
    const CMoveClient& player = stage.Join({100, -440});
    const AgentPoint brushing = {161, -462};
    stage.GetOnServer(player).On(CharMsgReportPosition{CharMsgFromPoint(brushing)});
    stage.Play(3000);
    EXPECT_EQ(stage.world.Get(player.agent).GetPoint(), brushing);
}

TEST_F(Move, TheServerKeepsThePlayerOnThePaths) {
    CMoveStage stage(0, 0);
    CMoveClient& player = stage.Join({0, -1080, PATH_TOWN_PLANE_GATE});
    // The player is out of the gate already, and the server is still in it.
    player.Send(CharMsgWalkDirection{{{0, -1120}, 0}, Coord2f{0, -300}, AGENT_FACING_FORWARD});
    stage.Play(500);
    EXPECT_EQ(stage.world.Get(player.agent).GetPoint().plane, 0u);

    // However he got off them, he isn't stuck there.
    stage.Play(2000);
    stage.world.Teleport(player.agent, {0, -1400, PATH_TOWN_PLANE_GATE});
    stage.Play(100);
    player.ReleaseKey();
    stage.Play(500);
    player.Click(TOWN_SQUARE);
    stage.Play(6000);
    EXPECT_EQ(stage.world.Get(player.agent).GetPoint(), TOWN_SQUARE);
}
