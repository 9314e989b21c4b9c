#include <gtest/gtest.h>

#include "Base/Rtl/Math.h"
#include "Tests/LogCapture.h"
#include "Tests/Vq/Cinematic/Cli/CineStage.h"

namespace {

class Cinematic : public testing::Test, public CCineStage {
protected:
    void Play(TArray<CineStatement> statements) {
        script.statements = std::move(statements);
        Load(CiScriptWrite(script));
        channel.Deliver(CineMsgPlaySequence{1});
        notes.clear();
    }
    UiCameraView Step(float seconds) { return cinematic.GetCamera(seconds).view; }
    std::string TakeNotes() { return std::exchange(notes, {}); }

    CineScript script;
    CLogCapture log;
    const FrameSubscription end =
        FrameSubscribe(UI_MSG_CINEMATIC_END, [this](const FrameNothing&) { notes += "end; "; });
};

float GetYawDegrees(const UiCameraView& view) {
    const Coord3f away = view.eye - view.lookAt;
    return std::atan2(away.y, away.x) * 180 / MATH_PI;
}

TEST_F(Cinematic, TurnsTheWayAndAtThePaceThatItIsTold) {
    const struct {
        uint32_t approach;
        float yawAfterAQuarter;
    } cases[] = {{CINE_CUT, 170},     {CINE_GLIDE, 175},         {CINE_YAW_UP, 175},
                 {CINE_YAW_DOWN, 85}, {CINE_EASE_IN, 170.3125f}, {CINE_EASE_OUT, -177.39f}};
    for (const auto& [approach, yaw] : cases) {
        Play({{CINE_ANGLE, 1, 0, 200, 170}, {CINE_ANGLE, 1, 4000, 200, uint16_t(-170), 0, approach}});
        const CineFrame frame = cinematic.GetCamera(1);
        EXPECT_NEAR(GetYawDegrees(frame.view), yaw, 0.01f) << approach;
        EXPECT_EQ(frame.isMoving, approach != CINE_CUT);
        EXPECT_NEAR(GetYawDegrees(Step(3)), -170, 0.01f);
    }
}

TEST_F(Cinematic, LooksAtPointsAndCharacters) {
    Play({{CINE_POINT_ON_GROUND, 0, 0, 1, 1000, uint32_t(-200)},
          {CINE_POINT_ON_GROUND, 0, 0, 2, uint32_t(-8), 0},
          {CINE_LOOK_AT_POINT, 1, 2000, 1, CINE_GLIDE},
          {CINE_LOOK_OVER_POINT, 1, 3000, 2, CINE_CUT, TOKEN},
          {CINE_LOOK_AT_CHARACTER, 1, 4000, 99},
          {CINE_FOLLOW_CHARACTER, 1, 5000, TOKEN},
          {CINE_LOOK_AT_START, 1, 7000}});
    EXPECT_EQ(Step(1).lookAt, (Coord3f{500, -100, -20}));
    EXPECT_EQ(Step(1).eye, (Coord3f{1100, -200, -40}));
    EXPECT_EQ(Step(1).lookAt, (Coord3f{-8, 0, -100}));
    EXPECT_EQ(Step(1).lookAt, (Coord3f{-8, 0, -100}));
    EXPECT_TRUE(log.Take().ends_with("Character token 99 unavailable for resolution\n"));
    EXPECT_EQ(Step(1).lookAt, (Coord3f{500, 600, -75}));
    actorPosition.x = 700;
    EXPECT_EQ(Step(1).lookAt, (Coord3f{700, 600, -75}));
    EXPECT_EQ(Step(1).lookAt, Coord3f{});
}

TEST_F(Cinematic, KeepsASoundViewWhereTheScriptOrTheGameHasNone) {
    gameCamera.eye = {0, 0, -300};
    Play({{CINE_FOV, 1, 0, 20}, {CINE_ANGLE, 1, 0, 0, 90}, {CINE_FOV, 1, 2000, 90}});
    const UiCameraView view = Step(1);
    EXPECT_FLOAT_EQ(view.fovRadians, 75 * MATH_PI / 180);
    EXPECT_EQ(view.eye, (Coord3f{300, 0, 0}));
    EXPECT_FLOAT_EQ(Step(1).fovRadians, MATH_PI / 2);
}

TEST_F(Cinematic, EndsAfterItsLastActionOrAtOnceWhenSkipped) {
    cinematic.SendSkip();
    const TArray<CineStatement> statements = {{CINE_ANIMATE, 1, 0, TOKEN, 1},  // a later run takes its place
                                              {CINE_WAIT, 0},
                                              {CINE_ANIMATE, 1, 2000, TOKEN, 3},
                                              {CINE_FADE_CHARACTER, 1, 1000, TOKEN, 50},
                                              {CINE_ANIMATE, 1, 1000, 99, 4},
                                              {CINE_ANGLE, 1, 0, 900}};
    Play(statements);
    channel.Deliver(CineMsgRequestEnd{});
    EXPECT_FALSE(cinematic.GetCamera(1.5f).isLast);
    EXPECT_TRUE(cinematic.GetCamera(1).isLast);
    EXPECT_EQ(TakeNotes(), "opacity 0.5; animation 3; off; opacity 1; end; ");

    Play(statements);
    Step(0.5f);
    cinematic.SendSkip();
    EXPECT_EQ(sent.Find<CineMsgSkip>().Count(), 1u);
    channel.Deliver(CineMsgStop{});
    EXPECT_EQ(Step(9).eye, gameCamera.eye);
    EXPECT_EQ(TakeNotes(), "off; opacity 1; end; ");
    EXPECT_FALSE(cinematic.IsRunning());
}

TEST_F(Cinematic, ANewOneEndsTheOld) {
    Play({{CINE_WAIT, 1, 9000}});
    channel.Deliver(CineMsgCreate{});
    EXPECT_EQ(log.Take(), "Cinematic already running (map #12)\n");
    cinematic.Reset();
    EXPECT_EQ(TakeNotes(), "off; opacity 1; end; on; off; ");
    EXPECT_EQ(channel.Deliver(CineMsgPlaySequence{1}), MSG_OK);
}

TEST_F(Cinematic, RepeatsAGroupAndSurvivesOneThatMultiplies) {
    Play({{.kind = CINE_ANIMATE, .sequence = 1, .a = TOKEN, .b = 5, .trigger = 1},
          {.kind = CINE_ANIMATE, .sequence = 1, .a = TOKEN, .b = 6, .trigger = 2},
          {.kind = CINE_REPEAT, .sequence = 1, .timeMs = 1000, .a = 2, .trigger = 1}});
    Step(60);
    EXPECT_EQ(TakeNotes(), "animation 5; animation 6; animation 5; animation 5; ");

    const CineStatement again = {CINE_REPEAT, 1, 0, 255};
    Play({again, again, again});
    Step(1);
    channel.Deliver(CineMsgStop{});
    EXPECT_TRUE(cinematic.GetCamera(0).isLast);
}

TEST_F(Cinematic, CaptionsNameTheSpeakerAndHoldNothingUnchecked) {
    TArray<CodedString> captions;
    const FrameSubscription spy = FrameSubscribe(
        UI_MSG_CINEMATIC_CAPTION, [&](const UiCinematicCaption& caption) { captions.Emplace(caption.text); });
    const CodedString words(TextEncodeId(TEXT_ID_LITERAL, std::u16string(3000, u'o')));  // several chunks
    Play({{CINE_SAY, 1, 0, TOKEN, script.AddText(words.GetWords())},
          {CINE_CAPTION, 1, 0, script.AddText(u"\x01")}});
    Step(0);
    ASSERT_EQ(captions.Count(), 2u);
    EXPECT_LT(captions[0].GetWords().find(u"Ada"), captions[0].GetWords().find(words.GetWords()));
    EXPECT_NE(captions[0].GetWords().find(words.GetWords()), std::u16string_view::npos);
    EXPECT_EQ(CodedView(captions[1]), TextEncodeId(TEXT_ID_UNKNOWN));
}

}  // namespace
