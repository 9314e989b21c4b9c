#include "Engine/Agent/Agent.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Agent/AgentContext.h"
#include "Net/Msg/MsgChannel.h"
#include "Net/Msg/MsgConn.h"
#include "Tests/Engine/Agent/World/Walker.h"

namespace {

struct Agents : testing::Test {
    struct Listener : IAgentObject {
        explicit Listener(Agents& test) : test(test) {}
        void OnAgentNotify(const AgentNotify& notify) override {
            constexpr const char* NAMES[] = {"create",  "destroy", "value",    "team",
                                             "stopped", "done",    "unturned", "turned"};
            test.heard += StrPrintf("%u %s %u; ", notify.targetAgent, NAMES[notify.code], notify.cookie);
            test.onNotify(notify);
        }
        Agents& test;
    };

    Agents() {
        AgentSetWorldRect({-3000, -3000, 3000, 3000});
        AgentRegisterDef(1, [this](AgentId, uint32_t) { return std::make_unique<Listener>(*this); });
        Tell(AgentMsgTimeSet{100'000});
        Tell(DescribeWalker(1, {0, 0}));
        Tell(DescribeWalker(2, {0, 1000}));
        heard.clear();
    }
    ~Agents() override { LogRemoveSink(sink); }

    static void Tell(const auto& msg) { MsgChannelGet().Deliver(msg); }
    // On a line without delay.
    static void Play(uint32_t ms) {
        for (; ms; ms -= 10) Tell(AgentMsgTimeAdvance{10}), AgentUpdate(10);
    }
    static uint32_t GetPredictedTime() { return AgentContextGet().predicted.GetTime(); }
    std::string TakeHeard() { return std::exchange(heard, {}); }

    std::string heard;
    std::function<void(const AgentNotify&)> onNotify = [](const AgentNotify&) {};
    uint32_t errors = 0;
    const int sink = LogAddSink([this](ELogSeverity, std::string_view) { ++errors; });
    PropContext context{(AgentContextRegister(), true)};
    const CPropScope scope{&context};
};

}  // namespace

TEST_F(Agents, CookiesComeBackOnceAndNeverInsideACommand) {
    onNotify = [](const AgentNotify& notify) {
        if (notify.code == NOTIFY_MOVE_DONE) AgentMoveStop(1, 8);
    };
    AgentMoveTo(1, {30, 0}, 1, AGENT_FACING_FORWARD, 7);
    AgentUpdate(100);
    EXPECT_EQ(TakeHeard(), "1 done 7; ");
    AgentRotateTo(1, 1, 100, 9);
    AgentUpdate(16);
    Tell(AgentMsgMoveStop{1});
    Tell(AgentMsgTeamToken{2, 55});
    EXPECT_EQ(TakeHeard(), "1 stopped 8; 1 turned 9; 1 stopped 0; 2 team 55; ");
}

TEST_F(Agents, AnIdMayComeBackRightAfterAllWereCleared) {
    // A walk that ends now is heard of after its agent's removal.
    onNotify = [](const AgentNotify& notify) {
        AgentMoveTo(notify.targetAgent, {5, 5}, 1, AGENT_FACING_KEEP, 0);
    };
    AgentMoveStop(1, 3);
    Tell(AgentMsgValue{0, 0});
    EXPECT_FALSE(AgentValidate(1));
    EXPECT_TRUE(AgentGetDef(1));
    Tell(DescribeWalker(1, {70, 0}));
    EXPECT_EQ(TakeHeard(), "1 stopped 3; 2 destroy 0; 1 destroy 0; 1 create 0; ");
    EXPECT_FALSE(AgentGetDef(2));
    EXPECT_EQ(AgentGetPosition(1), (Coord2f{70, 0}));
    AgentClear(true);
    EXPECT_FALSE(AgentGetDef(1));
    EXPECT_EQ(errors, 0u);
}

TEST_F(Agents, WhatBreaksARuleIsLoggedAndChangesNothing) {
    const auto creating = [](auto change) {
        AgentMsgCreate walker = DescribeWalker(3, {0, 500});
        change(walker);
        return ByteArray(TMsgEncoded(walker));
    };
    const auto bytes = [](const auto& msg) { return ByteArray(TMsgEncoded(msg)); };
    const ByteArray wrong[] = {
        creating([](auto& msg) { msg.agent = 1; }),
        creating([](auto& msg) { msg.agent = AGENT_MAX_ID + 1; }),
        creating([](auto& msg) { msg.def = 2; }),
        creating([](auto& msg) { msg.point.x = INFINITY; }),
        creating([](auto& msg) { msg.teamRadius = 13.0f; }),
        creating([](auto& msg) { msg.timeStopMovement = 5, msg.segmentPoint.y = 1e9f; }),
        bytes(AgentMsgMoveTo{1, {9000, 0, 0}, 0}),
        bytes(AgentMsgMoveTo{77, {0, 0, 0}, 0}),
        bytes(AgentMsgPlace{1, {NAN, 0, 0}}),
        bytes(AgentMsgMaxSpeed{1, -1.0f}),
        bytes(AgentMsgMoveParams{1, 2, AGENT_FACING_KEEP}),
        bytes(AgentMsgRotateTo{1, 1, 0}),
        bytes(AgentMsgTimeAdvance{0x8000'0000}),
    };
    for (const ByteArray& msg : wrong) MsgChannelGet().Dispatch(msg);
    EXPECT_GE(errors, 11u);  // equal lines are throttled
    Play(1000);
    EXPECT_EQ(AgentGetTime(), 101'000u);
    EXPECT_EQ(AgentGetPoint(1), AgentPoint{});
    EXPECT_FALSE(AgentValidate(3));
    EXPECT_EQ(TakeHeard(), "");
}

TEST_F(Agents, OthersFollowTheServerButThePlayerKeepsHisHeading) {
    AgentSetFacing(1, {0, 1}, AGENT_FACING_FORWARD);
    for (const AgentId agent : {1u, 2u}) Tell(AgentMsgFacing{agent, Coord2f{1, 0}, AGENT_FACING_BACK});
    EXPECT_EQ(AgentGetDirection(1), (Coord2f{0, 1}));
    EXPECT_EQ(AgentGetDirection(2), (Coord2f{-1, 0}));

    Tell(AgentMsgMoveParams{2, 0.5f, AGENT_FACING_FORWARD});
    Play(100);
    Tell(AgentMsgMoveTo{2, {600, 1000, 0}, 0});
    EXPECT_EQ(AgentGetVelocity(2), Coord2f{});
    Play(1000);
    Tell(AgentMsgTimeSet{5});
    Play(1000);
    EXPECT_NEAR(AgentGetPoint(2).x, 300, 0.01f);
}

TEST_F(Agents, ThePredictionGoesWhenTheServerWalksElsewhere) {
    AgentMoveTo(1, {1500, 0}, 1, AGENT_FACING_FORWARD, 1);
    Tell(AgentMsgMoveTo{1, {0, -600, 0}, 0});
    Play(1900);
    EXPECT_GT(AgentGetPoint(1).x, 500);
    Play(200);
    EXPECT_EQ(AgentGetPoint(1), (AgentPoint{0, -600}));
    EXPECT_EQ(TakeHeard(), "1 stopped 1; ");
}

TEST_F(Agents, TheClockGlidesSlowsAndJumps) {
    CMsgRecorder sent;
    AgentSetConnection(&sent);
    const auto getPassed = [](uint32_t elapsedMs) {
        const uint32_t before = GetPredictedTime();
        AgentUpdate(elapsedMs);
        return GetPredictedTime() - before;
    };
    EXPECT_EQ(getPassed(1249), 1249u);
    getPassed(719);
    EXPECT_EQ(getPassed(32), 20u);
    EXPECT_EQ(getPassed(1250), 0u);
    Tell(AgentMsgTimeAdvance{0});
    EXPECT_EQ(getPassed(320), 310u);
    EXPECT_EQ(sent.TakeDump(), "AgentMsgLagBegin{}\nAgentMsgLagEnd{}\n");

    Tell(AgentMsgTimeAdvance{GetPredictedTime() - AgentGetTime() + 1000});
    EXPECT_EQ(getPassed(320), 330u);
    Tell(AgentMsgTimeAdvance{331});
    EXPECT_EQ(GetPredictedTime(), AgentGetTime());

    // Far ahead, it comes round the other way.
    Tell(AgentMsgMoveTo{2, {2000, 1000, 0}, 0});
    AgentRotateTo(1, INFINITY, 1, 0);
    for (int i = 0; i < 12; ++i) AgentUpdate(1000), Tell(AgentMsgTimeAdvance{0});
    Play(7000);
    EXPECT_NEAR(AgentTimeDiff(GetPredictedTime(), AgentGetTime()), 0, 60);
    EXPECT_EQ(AgentGetPoint(2), (AgentPoint{2000, 1000}));
}

TEST(AgentMsg, HasItsWireForm) {
    const uint8_t bytes[] = {0x2A, 0, 7, 0, 0, 0, 0, 0, 0x80, 0x3F, 0, 0, 0, 0xC0, 2, 0, 1, 0, 9, 0, 0, 0};
    EXPECT_EQ(ByteArray(TMsgEncoded(AgentMsgMoveToAgent{7, {1, -2, 2}, 1, 9})),
              ByteArray(std::as_bytes(std::span(bytes))));
    EXPECT_EQ(ByteArray(TMsgEncoded(AgentMsgCreate{})).Count(), 99u);
}
