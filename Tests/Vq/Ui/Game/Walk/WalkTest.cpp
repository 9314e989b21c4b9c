#include <gtest/gtest.h>

#include "Base/Rtl/Angle.h"
#include "Engine/Agent/Agent.h"
#include "Tests/Engine/Frame/Probe.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/UiTest/UiTest.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharMoveMsg.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Walk/GmCtlVirtualJoystick.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"

namespace {

FileId StoreWalkablePlain() {
    MapDesc map = MapDescribePlain(2);
    map.mission.startPoints[0].Add({});
    return CMapStage::Store(std::move(map));
}

// The character looks north, with the camera behind it. No server answers, so walks are only predicted.
struct CWalker : CViewGround, CViewWorld {
    CWalker() : CViewWorld(StoreWalkablePlain(), MISSION_MAP_GAME) {
        GmCamReset();
        GmCamSetAgent(hero);
        GmWalkSetPlayer(1);
        GmWalkEnableDoubleTap(true);
        Play(1000);
        sent.Take();
    }
    ~CWalker() {
        GmWalkShutdown();
        GmCamReset();
    }

    void Play(uint32_t ms, uint32_t frameMs = 20) {
        for (uint32_t passed = 0; passed < ms; passed += frameMs) {
            const float seconds = static_cast<float>(frameMs) / 1000;
            StepClock(frameMs);
            GmWalkUpdate(seconds);
            Frame(seconds);
            if (const auto view = GmCamUpdate(seconds)) camera = {view->eye, view->lookAt};
            GmWalkSetCamera(GrCameraGet());
        }
    }
    void Tap(uint32_t key) {
        GmWalkKeyDown(key);
        Play(60);
        GmWalkKeyUp(key);
        Play(60);
    }
    Coord2f GetPosition() const { return AgentGetPosition(hero); }
    // How far beside the middle of the screen it is drawn, in pixels at a usual size.
    float GetScreenOffset() const {
        constexpr float focalLength = 500;
        const Coord2f way = MathXy(AvGetPosition(hero) - camera.position), ahead = MathXy(GmCamGetViewDir());
        return focalLength * MathCross(ahead, way) / MathDot(ahead, way);
    }
    bool IsStanding() const { return AvGetVelocity(hero) == Coord3f{}; }

    const AgentId hero = AddPlayer({0, -1000, MATH_PI / 2});
};
struct Walk : testing::Test, CWalker {};

TEST_F(Walk, KeysGiveTheWayAndTheGait) {
    const struct {
        std::vector<uint32_t> keys;
        Coord2f way;
        uint32_t kind;
    } cases[] = {
        {{CMD_KEY_MOVE_FORWARD}, {0, 1}, 1},
        {{CMD_KEY_MOVE_FORWARD, CMD_KEY_STRAFE_RIGHT}, {1, 2}, 3},
        {{CMD_KEY_MOVE_FORWARD, CMD_KEY_MOVE_BACKWARD, CMD_KEY_STRAFE_LEFT}, {-1, -1}, 5},
        {{CMD_KEY_STRAFE_RIGHT}, {1, 0}, 8},
    };
    for (const auto& [keys, way, kind] : cases) {
        for (const uint32_t key : keys) EXPECT_TRUE(GmWalkKeyDown(key));
        Play(300);
        EXPECT_TRUE(GmCamGetMode(CAM_MODE_KEY_WALK));
        for (const uint32_t key : keys) GmWalkKeyUp(key);
        Play(1500);

        const auto walks = sent.Find<CharMsgWalkDirection>();
        ASSERT_EQ(walks.Count(), 1u);
        EXPECT_LT(MathLength(Coord2f(walks[0].motion) - MathNormalize(way) * 768), 15) << kind;
        EXPECT_EQ(EAgentFacing(walks[0].kind), kind);
        EXPECT_EQ(sent.Find<CharMsgReportPosition>().Count(), 1u);
        EXPECT_FALSE(GmCamGetMode(CAM_MODE_KEY_WALK));
        sent.Take();
    }
}

TEST_F(Walk, ATapCountsThoughItIsOverWithinOneFrame) {
    GmWalkKeyDown(CMD_KEY_MOVE_FORWARD);
    GmWalkKeyUp(CMD_KEY_MOVE_FORWARD);
    Play(500);
    EXPECT_EQ(sent.Find<CharMsgWalkDirection>().Count(), 1u);
    EXPECT_EQ(sent.Find<CharMsgReportPosition>().Count(), 1u);
}

TEST_F(Walk, DoubleTapsRunOnWithFewGoalsAndTurnAround) {
    Tap(CMD_KEY_MOVE_FORWARD);
    Tap(CMD_KEY_MOVE_FORWARD);
    sent.Take();
    const float start = GetPosition().y;
    Play(6000);
    EXPECT_NEAR(sent.Find<CharMsgWalkDirection>().Count(), (GetPosition().y - start) / 512, 1);
    EXPECT_GT(GetPosition().y - start, 1500);

    Tap(CMD_KEY_MOVE_BACKWARD);
    Tap(CMD_KEY_MOVE_BACKWARD);
    EXPECT_TRUE(GmCamGetMode(CAM_MODE_KEY_WALK));
    Play(1500);
    EXPECT_FALSE(GmCamGetMode(CAM_MODE_KEY_WALK));
    EXPECT_LT(MathNormalize(GmCamGetViewDir()).y, -0.9f);
    EXPECT_TRUE(IsStanding());
}

TEST(WalkAtAnyRate, ACurveEndsInNearlyTheSamePlaceAndNothingShakes) {
    std::optional<Coord2f> first;
    for (const uint32_t frameMs : {4, 16, 32}) {
        CWalker walker;
        GmWalkKeyDown(CMD_KEY_MOVE_FORWARD);
        GmWalkKeyDown(CMD_KEY_TURN_LEFT);
        walker.Play(1280, frameMs);
        GmWalkKeyUp(CMD_KEY_TURN_LEFT);
        walker.Play(960, frameMs);
        EXPECT_LT(walker.GetPosition().x, -300);
        EXPECT_LT(MathLength(walker.GetPosition() - first.value_or(walker.GetPosition())), 25) << frameMs;
        if (!first) first = walker.GetPosition();

        const float offset = walker.GetScreenOffset();
        for (uint32_t ms = 0; ms < 640; ms += frameMs) {
            walker.Play(frameMs, frameMs);
            EXPECT_NEAR(walker.GetScreenOffset(), offset, 1) << frameMs;
        }
    }
}

TEST_F(Walk, AClickEndsAutoRunAndAHeldButtonFollowsTheCursor) {
    Tap(CMD_KEY_AUTO_RUN);
    sent.Take();
    GmWalkClickGround({0.2f, -0.1f});
    Play(200);
    GmWalkReleaseGround();
    Play(200);
    ASSERT_EQ(sent.Find<CharMsgWalkToPoint>().Count(), 1u);
    EXPECT_GT(sent.Find<CharMsgWalkToPoint>()[0].goal.position.x, 50);
    EXPECT_EQ(sent.Take().Count(), 1u);

    GmWalkClickGround({-0.2f, -0.1f});
    Play(1200);
    EXPECT_TRUE(GmCamGetMode(CAM_MODE_CURSOR_WALK));
    EXPECT_EQ(sent.Find<CharMsgWalkDirection>().Count(), 5u);
    GmWalkReleaseGround();
    Play(500);
    EXPECT_FALSE(GmCamGetMode(CAM_MODE_CURSOR_WALK));
    EXPECT_TRUE(IsStanding());
}

TEST_F(Walk, OneWhoWasStoppedOnTheWayCanBeSentThereAgain) {
    const auto goTwice = [&] {
        for (int i = 0; i < 2; ++i) {
            GmWalkToPoint({0, 500});
            Play(200);
        }
        return sent.Find<CharMsgWalkToPoint>().Count();
    };
    EXPECT_EQ(goTwice(), 1u);
    AgentMoveStop(hero, 0);
    Play(100);
    EXPECT_EQ(goTwice(), 2u);
}

TEST_F(Walk, ATurnEndsWithItsKeyAlsoWhenTheCharacterWasStoppedMeanwhile) {
    GmWalkKeyDown(CMD_KEY_TURN_LEFT);
    Play(100);
    GmWalkFlush();
    GmWalkKeyUp(CMD_KEY_TURN_LEFT);
    Play(100);
    const Coord2f direction = AgentGetDirection(hero);
    Play(500);
    EXPECT_EQ(AgentGetDirection(hero), direction);
}

TEST_F(Walk, AnOutsideMoveSilencesHeldKeysAndTheStickIsReadFromTheCamera) {
    GmWalkKeyDown(CMD_KEY_MOVE_FORWARD);
    Play(100);
    GmWalkFlush();
    sent.Take();
    Play(3000);
    GmWalkKeyUp(CMD_KEY_MOVE_FORWARD);
    Play(100);
    EXPECT_TRUE(sent.Find<CharMsgWalkDirection>().IsEmpty());

    GmWalkSetStick({1, 0});
    Play(20);
    ASSERT_EQ(sent.Find<CharMsgWalkDirection>().Count(), 1u);
    EXPECT_NEAR(Coord2f(sent.Find<CharMsgWalkDirection>()[0].motion).x, 768, 2);
    Play(2000);
    EXPECT_GT(MathNormalize(GmCamGetViewDir()).x, 0.5f);  // it swings after the character
    GmWalkSetStick({});
    Play(500);
    EXPECT_FALSE(GmCamGetMode(CAM_MODE_STICK_WALK));
    EXPECT_TRUE(IsStanding());
}

TEST(Joystick, OneFingerPushesItAlongItsCurve) {
    UiTest ui;
    const FrameId region = ui.Open(GmCtlVirtualJoystickProc({}), {0, 0, 400, 400});
    const auto& moves = ui.Spy(JOYSTICK_NOTIFY_MOVE);
    const auto& actives = ui.Spy(JOYSTICK_NOTIFY_ACTIVE);
    ui.TouchDown({100, 100});
    ui.TouchUp();
    EXPECT_TRUE(actives.empty());

    FrameSendMsg(region, CTL_JOYSTICK_MSG_SET, true);
    ui.TouchDown({100, 100});
    ui.TouchDown({300, 300}, 1);
    ui.TouchMove({350, 300}, 1);
    ui.TouchUp(1);
    for (const auto& [x, output] : {std::pair{115.f, 0.0625f}, {160.f, 1.f}, {130.f, 1.f}, {100.f, 0.f}}) {
        ui.TouchMove({x, 100});
        ASSERT_FALSE(moves.empty());
        EXPECT_NEAR(moves.back().output.x, output, 1e-3f) << x;
    }
    ui.TouchCancel();
    EXPECT_EQ(actives, (std::vector{true, false}));
    EXPECT_FALSE(ui.Shows("GmCtlJoystickThumb"));

    const UiTarget button = ui.Open(ProbeProc(), {500, 0, 600, 100});
    ui.TouchDown(button.GetPoint(), 1);
    ui.TouchDown({100, 100});
    EXPECT_EQ(actives.size(), 3u) << "the other thumb holds a button";
}

}  // namespace
