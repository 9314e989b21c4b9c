#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Vq/Char/Cli/CharGameTest.h"
#include "Vq/Protocol/GadgetMsg.h"

namespace {

// The yard's wall runs along x, with its gate between these two.
constexpr AgentPoint INSIDE = {0, -900}, OUTSIDE = {0, -1500};

class Walk : public TCharGameTest<CMapStage> {
protected:
    Walk() {
        MapCreate(Store(MapDescribeWhiteYard()));
        Enter(MISSION_MAP_GAME, INSIDE);
    }

    static float GetDistance(const AgentPoint& to) { return MathLength(AgentGetPosition(OWN) - to.Xy()); }
    static float GetHeading() { return std::atan2(AgentGetDirection(OWN).y, AgentGetDirection(OWN).x); }
};

TEST_F(Walk, AClickLeadsRoundTheWallLegByLegUntilTheGateShuts) {
    const AgentPoint aside = {500, -1500};
    // A stop of the same frame is only heard of when the new walk has begun.
    CharCliReportPosition();
    CharCliMoveToMapPoint(aside);
    EXPECT_EQ(sent.Find<CharMsgWalkToPoint>().Count(), 1u);
    Play(4000);
    EXPECT_LT(GetDistance(aside), 1);
    EXPECT_TRUE(CharCliTurnedRecently());
    Play(2600);
    EXPECT_FALSE(CharCliTurnedRecently());

    CharCliMoveToMapPoint(OUTSIDE);
    Play(2000);
    const Coord3f eye = {0, -900, -100}, target = {0, -1500, -100};
    for (const bool isShut : {true, false}) {
        Tell(GadgetMsgPropShut{YARD_ID_GATE, isShut, 1});
        EXPECT_EQ(MapQuerySight(eye, target, ST_FLAG_SIGHT).has_value(), isShut);
        CharCliMoveToMapPoint(INSIDE);
        Play(3000);
        EXPECT_EQ(GetDistance(INSIDE) < 1, !isShut);
    }

    sent.Take();
    CharCliMoveToMapPoint({MapGetRect().x1, 0});
    EXPECT_EQ(sent.TakeDump(), "");
}

TEST_F(Walk, KeysWalkAtTheSpeedOfTheirDirection) {
    const struct {
        int forward, strafe;
        EAgentFacing kind;
        float speed;
    } CASES[] = {{0, 0, AGENT_FACING_FORWARD, 1},
                 {5, -1, AGENT_FACING_FORWARD_LEFT, 1},
                 {-1, 1, AGENT_FACING_BACK_RIGHT, 0.66f},
                 {0, -3, AGENT_FACING_LEFT, 0.75f}};
    for (const auto& [forward, strafe, kind, speed] : CASES) {
        CharCliMoveDirection({0, 1}, 300, forward, strafe, true);
        Play(40);
        EXPECT_NEAR(AgentGetVelocity(OWN).y, SPEED * speed, 3);
        EXPECT_EQ(*sent.Find<CharMsgWalkDirection>().Top().kind, kind);
    }

    // Only the first report of a place is sent.
    sent.Take();
    CharCliMoveDirection({0, 1}, 300, 1, 0, false);
    CharCliReportPosition();
    Play(100);
    CharCliReportPosition();
    EXPECT_EQ(AgentGetVelocity(OWN), Coord2f{});
    EXPECT_EQ(sent.Take().Count(), 1u);
}

TEST_F(Walk, TheHeldAndTheDeadNeitherTurnNorWalk) {
    CharCliRotate(0.5f);
    CharCliRotate(0.5f);
    ASSERT_EQ(sent.Find<CharMsgTurn>().Count(), 1u);
    EXPECT_EQ(sent.Find<CharMsgTurn>()[0].radians, INFINITY);
    Play(1000);
    EXPECT_NEAR(GetHeading(), 1.047f, 0.03f);

    Tell(CharMsgEvent{CHAR_EVENT_HELD, OWN, 1});
    const float heading = GetHeading();
    sent.Take();
    CharCliMoveDirection({0, 1}, 300, 1, 0, true);
    Play(500);
    EXPECT_FLOAT_EQ(GetHeading(), heading);
    EXPECT_LT(GetDistance(INSIDE), 1);
    EXPECT_EQ(sent.Take().Count(), 1u) << "the server decides";

    Tell(CharMsgEvent{CHAR_EVENT_HELD, OWN, 0});
    CharCliMoveDirection({0, 1}, 300, 1, 0, true);
    Tell(CharMsgStatus{OWN, CHAR_STATUS_DEAD});
    sent.Take();
    CharCliMoveToMapPoint(OUTSIDE);
    CharCliRotate(1);
    CharCliTalk(2, false);
    CharCliDialogReply(1);
    Play(500);
    EXPECT_LT(GetDistance(INSIDE), 1);
    EXPECT_EQ(sent.TakeDump(), "");
}

TEST_F(Walk, SeenFromInsideItTurnsAfterTheCamera) {
    const auto lookAt = [](float radians) {
        CharCliSetHeading({std::cos(radians), std::sin(radians)});
        Play(2000);
        return GetHeading();
    };
    EXPECT_EQ(lookAt(1), 0);
    CharCliSetCameraInside(true);
    EXPECT_EQ(lookAt(0.2f), 0);
    EXPECT_NEAR(lookAt(-2), -2, 0.01f);
    EXPECT_EQ(sent.Find<CharMsgTurn>().Count(), 1u);
}

}  // namespace
