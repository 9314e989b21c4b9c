#include <gtest/gtest.h>

#include "Vq/Ui/Pregame/Stage/PreCamera.h"

namespace {

Coord3f GetOffset(const CPreCamera& camera) { return camera.GetView().eye - camera.GetView().target; }

CPreCamera MakeCamera(EPreCameraMode mode, const UiChHeights& heights = {}) {
    CPreCamera camera;
    camera.SetMode(mode);
    camera.Frame(heights, 0.46f);
    camera.Cut();
    return camera;
}

}  // namespace

TEST(PreCamera, EachModeAllowsItsOwnMovesWithinLimits) {
    const struct {
        EPreCameraMode mode;
        bool turns;
        float pitch, distance;
    } cases[] = {{PRE_CAMERA_LOGIN, false, 0, 100},
                 {PRE_CAMERA_BODY, true, 0.019f, 120},
                 {PRE_CAMERA_CLOSE, true, 0.9425f, 250},
                 {PRE_CAMERA_SELECTION, true, 0.9425f, 250}};
    for (const auto& [mode, turns, pitch, distance] : cases) {
        CPreCamera camera = MakeCamera(mode);
        camera.Turn({500, -5000});
        camera.Zoom(1000);
        const Coord3f offset = GetOffset(camera);
        EXPECT_EQ(offset.x > 1, turns) << mode;
        EXPECT_NEAR(MathLength(offset), distance, 0.01f) << mode;
        EXPECT_NEAR(std::asin(-offset.z / distance), pitch, 0.001f) << mode;
    }
}

TEST(PreCamera, CentresWhoFitsAndKeepsTheHeadOfWhoDoesNot) {
    const auto aim = [](const UiChHeights& heights) {
        return -MakeCamera(PRE_CAMERA_SELECTION, heights).GetView().target.z;
    };
    EXPECT_FLOAT_EQ(aim({}), 35);
    EXPECT_FLOAT_EQ(aim({60, 55, 65}), 30);
    EXPECT_NEAR(aim({200, 190, 210}), 200 - 43.8f, 0.1f);
}

TEST(PreCamera, GlidesBackTheShortWayAfterManyTurns) {
    CPreCamera camera = MakeCamera(PRE_CAMERA_SELECTION);
    for (int turn = 0; turn < 46; ++turn) camera.Turn({100, 0});  // a little more than once round
    camera.SetMode(PRE_CAMERA_CLOSE);
    for (int step = 0; step < 50; ++step) {
        camera.Step(0.1f);
        ASSERT_GT(GetOffset(camera).y, 80);
    }
}
