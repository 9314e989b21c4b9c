#include <gtest/gtest.h>

#include "Base/Rtl/Random.h"
#include "Engine/Map/Sight/SightData.h"
#include "Sandbox/Content/Places/PlaceMaps.h"
#include "Sandbox/Content/Props/Prop.h"
#include "Sandbox/Content/Props/Props.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Vq/AgentView/Fixture/ViewStage.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Camera/GmCamSolve.h"

namespace {

struct Camera : testing::Test, CViewStage {
    Camera() {
        Settle();
        GmCamReset();
        GmCamSetAgent(hero);
        Watch(2);
    }
    ~Camera() override { GmCamReset(); }

    void Watch(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.02f) {
            Frame();
            if (const auto placed = GmCamUpdate(0.02f)) view = *placed;
        }
    }
    float GetDistance() const { return MathLength(view.lookAt - view.eye); }
    float GetYaw() const { return MathHeading(MathXy(view.lookAt - view.eye)); }

    const AgentId hero = AddPlayer({0, 0, MATH_PI / 2});
    UiCameraView view;
};

TEST_F(Camera, StandsBehindTheCharacterAndTurnsItUnlessLookingFreely) {
    EXPECT_NEAR(GetDistance(), 400, 1);
    EXPECT_NEAR(GetYaw(), MATH_PI / 2, 0.01f);
    EXPECT_NEAR(view.lookAt.z, -0.92f * AvGetHeight(hero), 2);

    GmCamRotate(CAM_ROTATE_ANGLES, {1125, 0}, 720);  // a quarter turn to the right
    Watch(1);
    EXPECT_NEAR(GetYaw(), 0, 0.01f);
    EXPECT_NEAR(CharCliGetHeading().x, 1, 0.01f);

    GmCamSetFreeLook(true);
    GmCamRotate(CAM_ROTATE_ANGLES, {1125, 0}, 720);
    GmCamSetLookBehind(true);
    Watch(1);
    EXPECT_NEAR(GetYaw(), MATH_PI / 2, 0.01f);
    EXPECT_NEAR(CharCliGetHeading().x, 1, 0.01f);
}

// Before any test zooms, which the camera remembers until the program ends.
TEST_F(Camera, TheMostUrgentModeHasItAndGivesItBack) {
    GmCamSetMode(CAM_MODE_ORBIT, true);
    GmCamSetMode(CAM_MODE_KEY_WALK, true);
    Watch(20);
    EXPECT_NEAR(GetDistance(), 700, 15);
    EXPECT_GT(std::abs(GetYaw() - MATH_PI / 2), 0.4f);

    GmCamSetMode(CAM_MODE_DIRECTOR, true);
    Watch(10);
    EXPECT_NEAR(GetDistance(), 500, 15);

    // Without a cinematic, its mode drops itself.
    GmCamSetMode(CAM_MODE_DIRECTOR, false);
    GmCamSetMode(CAM_MODE_CINEMATIC, true);
    GmCamSetMode(CAM_MODE_ORBIT, false);
    Watch(3);
    EXPECT_FALSE(GmCamGetMode(CAM_MODE_CINEMATIC));
    EXPECT_NEAR(GetDistance(), 385, 3);  // for one who has never zoomed, it drifts closer
    EXPECT_NEAR(view.lookAt.z, -0.92f * AvGetHeight(hero), 2);

    GmCamBuffAdded(7, SKILL_HIGH_CAMERA);
    GmCamBuffRemoved(8);
    Watch(2);
    EXPECT_NEAR(view.lookAt.y, 150, 1);
    GmCamBuffRemoved(7);
    Watch(2);
    EXPECT_NEAR(view.lookAt.y, 0, 1);
}

TEST_F(Camera, ZoomsByWheelAndDragAndLeavesFirstPersonOnlyOnPurpose) {
    const float before = GetDistance();
    for (int third = 0; third < 3; ++third) GmCamWheel(0.34f);
    Watch(1);
    EXPECT_NEAR(GetDistance(), before - 93.75f, 1);
    GmCamRotate(CAM_ROTATE_ZOOM, {0, -72}, 720);
    Watch(1);
    EXPECT_NEAR(GetDistance(), before - 18.75f, 1);

    GmCamZoom(9);
    Watch(3);
    EXPECT_LT(GetDistance(), 3);
    GmCamZoom(-2);
    Watch(5);
    GmCamZoom(-2);
    Watch(1);
    EXPECT_LT(GetDistance(), 3);
    GmCamZoom(-1);
    Watch(3);
    EXPECT_NEAR(GetDistance(), 25, 1);
    GmCamZoom(-4);
}

TEST_F(Camera, SurvivesThoseItShowsGoingAwayAndBadShakes) {
    const AgentId wolf = AddMonster({-500, 0});
    Settle();
    GmCamSetSubject(wolf);
    GmCamShake(std::numeric_limits<float>::quiet_NaN(), 5);
    GmCamShakeSmooth(1, 1e-30f, 1);
    Watch(4);
    EXPECT_NEAR(std::abs(GetYaw()), MATH_PI, 0.02f);

    Remove(wolf);
    Watch(5);
    EXPECT_NEAR(GetDistance(), 400, 1);

    GmCamSetMode(CAM_MODE_WATCH, true);
    GmCamAgentRemoved(hero);
    EXPECT_FALSE(GmCamUpdate(0.02f));
    GmCamSetMarker(99);  // unknown
    Watch(5);
    EXPECT_NEAR(GetDistance(), 700, 5);
}

TEST(CameraTerrain, RisesToWhereAHillCrossesItsCircle) {
    const struct {
        std::vector<Coord3f> profile;
        float slope;
    } cases[] = {
        {{}, -0.1f},
        {{{0, 0, 80}, {500, 0, 80}}, -0.1f},                               // level
        {{{0, 0, 80}, {10, 0, -90}, {20, 0, 80}, {500, 0, 80}}, -0.1f},    // too near to count
        {{{0, 0, 80}, {100, 0, -50}, {200, 0, 80}, {500, 0, 80}}, -0.5f},  // a ridge
        {{{0, 0, 80}, {300, 0, 0}, {300, 0, 0}, {500, 0, -600}}, -0.75f},  // a wall, met at (400, −300)
    };
    for (const auto& [profile, slope] : cases)
        EXPECT_NEAR(GmCamTerrainSlope(profile, -0.1f, 500), slope, 1e-4f);
}

TEST(CameraCurve, IsFiniteBelowItsStart) {
    const CamPitchCurve curve;
    EXPECT_FLOAT_EQ(curve.GetPitch(1), curve.pitch.min);
    EXPECT_FLOAT_EQ(curve.GetPitch(5000), curve.pitch.max);
    EXPECT_NEAR(MathDegrees(curve.GetPitch(400)), 15.1f, 0.2f);
}

TEST(CameraInHills, TheEyeKeepsItsDistanceFromTheGroundAnywhere) {
    const CViewGround ground;
    const CViewWorld world(CMapStage::Store(MapDescribeWhiteYard()), MISSION_MAP_GAME);
    const RectF map = MapGetRect();
    CCameraState state;
    for (int round = 0; round < 2000; ++round) {
        const Coord2f at = {RandomGetRangeFloat(map.x0, map.x1), RandomGetRangeFloat(map.y0, map.y1)};
        const float altitude = MapGetTerrainAltitude(at);
        const float lifted = GmCamLiftFromTerrain({at.x, at.y, altitude + 500}, 50).z;
        ASSERT_LE(lifted, altitude - 49.9f);
        ASSERT_GE(lifted, MapGetTerrainAltitude(at, 50) - 60);

        state.Reset();
        state.targetYaw = RandomGetRangeFloat(-3, 3);
        state.targetPitch = RandomGetRangeFloat(-CAM_MAX_PITCH, CAM_MAX_PITCH);
        state.targetDistance = RandomGetRangeFloat(60, 900);
        GmCamSolve(state, 1, CAM_USUAL_RATE, {at.x, at.y, altitude - 70}, {1, 0});
        const Coord3f eye = state.eye.current;
        ASSERT_LE(eye.z, -19.9f);
        if (!MathRectContains(map, MathXy(eye))) continue;
        ASSERT_LE(eye.z, MapGetTerrainAltitude(MathXy(eye)) - 49.9f);
    }
}

// The walls of a town's house. They stand a little behind its plinth.
struct Walls {
    Coord2f at, along, halfSize;
    float top;

    explicit Walls(const MapPropDesc& prop) {
        constexpr float PLINTH = 5;
        const TerrainCaster box = PropGetOutline(prop.model).casters[0];
        at = MathXy(prop.position);
        along = MathFromHeading(prop.turnRadians);
        halfSize = box.halfSize - Coord2f{PLINTH, PLINTH};
        top = prop.position.z - box.top;
    }
    bool Contains(const Coord3f& point) const {
        const Coord2f offset = MathXy(point) - at;
        return std::abs(MathDot(offset, along)) < halfSize.x &&
               std::abs(MathCross(along, offset)) < halfSize.y && point.z > top;
    }
};

TEST(CameraInTheStreet, HardlyAnyHouseReachesIntoThePicture) {
    constexpr float NEAR = CAM_FAR_DISTANCE / 1024, ASPECT = 16.f / 9, HEAD = 66, STEP = 90, NEARBY = 600;
    const CViewGround ground;
    const CViewWorld world(PLACES[PLACE_TOWN].fileId, MISSION_MAP_OUTPOST);
    std::vector<Walls> houses;
    for (const MapPropDesc& prop : PlaceGetMap(PLACE_TOWN).props)
        if (prop.model >= PROP_HOUSE && prop.model <= PROP_HALL) houses.emplace_back(prop);

    CCameraState state;
    const float top = NEAR * std::tan(state.fov / 2);
    uint32_t views = 0, vanished = 0, cut = 0;
    const auto look = [&](const Coord3f& head, float yaw, float distance) {
        state.Reset();
        state.targetYaw = yaw;
        state.distance = state.targetDistance = distance;
        GmCamSolve(state, 1, CAM_USUAL_RATE, head, {1, 0});
        const Coord3f eye = state.eye.current, ahead = MathNormalize(head - eye);
        const Coord3f right = MathNormalize(MathCross(ahead, {0, 0, -1})), up = MathCross(right, ahead);
        const auto isCut = [&](const Walls& house) {
            for (const float x : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
                for (const float y : {-1.f, 0.f, 1.f})
                    if (house.Contains(eye + ahead * NEAR + (right * (x * ASPECT) + up * y) * top))
                        return true;
            return false;
        };
        ++views;
        vanished += MathLength(eye - head) < 65;  // so near that the character fades
        cut += std::ranges::any_of(houses, isCut);
    };
    for (float x = -1450; x < 2800; x += STEP)
        for (float y = -2200; y < 2300; y += STEP) {
            const Coord2f at = {x, y};
            const bool isNear = std::ranges::any_of(
                houses, [&](const Walls& house) { return MathLength(house.at - at) < NEARBY; });
            if (!isNear || !MapPathValidatePoint({x, y, 0})) continue;
            const Coord3f head = {x, y, MapGetTerrainAltitude(at) - HEAD};
            for (float yaw = -3; yaw < 3; yaw += 0.5f)
                for (const float distance : {150, 400, 900}) look(head, yaw, distance);
        }
    EXPECT_GT(views, 30'000u);
    EXPECT_LT(cut, views / 20);
    EXPECT_LT(vanished, views / 22);
}

// Whether the mesh is between the two points.
bool IsBetween(const Mesh& mesh, const Coord3f& from, const Coord3f& to) {
    const Coord3f way = to - from;
    for (size_t i = 0; i < mesh.indices.Count() / 3; ++i) {
        const MeshTriangle triangle = mesh.GetTriangle(i);
        const Coord3f a = triangle.a.position, ab = triangle.b.position - a, ac = triangle.c.position - a,
                      across = MathCross(way, ac);
        const float scale = MathDot(ab, across);
        const Coord3f offset = from - a, aside = MathCross(offset, ab);
        const float u = MathDot(offset, across) / scale, v = MathDot(way, aside) / scale,
                    share = MathDot(ac, aside) / scale;
        if (scale && u >= 0 && v >= 0 && u + v <= 1 && share > 0 && share < 1) return true;
    }
    return false;
}

// Most of what hides the player fades, but not what he walks on, or a ruin that stands round him.
TEST(CameraInTheStreet, SeesThePlayerPastWhatNeverFades) {
    constexpr float HEAD = 66, STEP = 45, MARGIN = 150;
    const CViewGround ground;
    for (const auto& [place, structure] : {std::pair{PLACE_TOWN, PROP_BRIDGE},
                                           {PLACE_TOWN, PROP_TERRACE},
                                           {PLACE_COUNTRY, PROP_BRIDGE},
                                           {PLACE_COUNTRY, PROP_ROTUNDA}}) {
        const CViewWorld world(PLACES[place].fileId, MISSION_MAP_OUTPOST);
        const TArray<MapPropDesc>& props = PlaceGetMap(place).props;
        const MapPropDesc& prop = *std::ranges::find(props, FileId{structure}, &MapPropDesc::model);
        Mesh mesh;
        for (const ModelMeshDesc& part : PropDescribe(prop.model).meshes)
            mesh += part.mesh.Scaled(prop.scale).Turned(-AXIS_UP, prop.turnRadians).Moved(prop.position);

        CCameraState state;
        uint32_t views = 0, hidden = 0;
        const MeshBox box = mesh.GetBox();
        const RectF around = {box.low.x - MARGIN, box.low.y - MARGIN, box.high.x + MARGIN,
                              box.high.y + MARGIN};
        for (float x = around.x0; x < around.x1; x += STEP)
            for (float y = around.y0; y < around.y1; y += STEP) {
                if (!MapPathValidatePoint({x, y, 0})) continue;
                const float floor = MapGetTerrainAltitude({x, y});
                for (float yaw = -3; yaw < 3; yaw += 1) {
                    state.Reset();
                    state.targetYaw = yaw;
                    state.distance = state.targetDistance = 400;
                    GmCamSolve(state, 1, CAM_USUAL_RATE, {x, y, floor - HEAD}, {1, 0});
                    const Coord3f eye = state.eye.current;
                    ++views;
                    hidden += IsBetween(mesh, {x, y, floor - HEAD}, eye) &&
                              IsBetween(mesh, {x, y, floor - 45}, eye) &&
                              IsBetween(mesh, {x, y, floor - 25}, eye);
                }
            }
        EXPECT_GT(views, 1000u);
        EXPECT_LT(hidden, views / 20) << prop.model << " in " << PLACES[place].name;
    }
}

}  // namespace
