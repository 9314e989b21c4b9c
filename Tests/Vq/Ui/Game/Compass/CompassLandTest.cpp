// The land on the compass, as the client draws it, against a plain cut of the chart.
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Map/Map.h"
#include "Sandbox/Content/Chart/Chart.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Compass/Compass.h"

namespace {

constexpr float SIDE = 400;               // of the disc's square, in UI units
constexpr float WORLD_SIDE = 11'076.92f;  // that it stands for
constexpr uint32_t TEXELS_A_TILE = 2;

Coord3f GetColor(uint32_t argb) {
    return {float(argb >> 16 & 0xFF), float(argb >> 8 & 0xFF), float(argb & 0xFF)};
}
Coord3f GetTexel(const CImage& image, Coord2f at) {
    const size_t index = size_t(at.y) * image.GetDims().x + size_t(at.x);
    return GetColor(reinterpret_cast<const uint32_t*>(image.GetBits().data())[index]);
}

struct CompassLand : testing::Test {
    void Photograph() {
        stage.client.Watch(true);
        picture = stage.ui.Picture();
        stage.client.Watch(false);
    }
    Coord2f GetUp() const {
        const Coord3f view = GmCamGetViewDir(false);
        return PrefGetFlag(PREF_FLAG_COMPASS_LOCK) ? Coord2f{0, 1} : MathNormalize(Coord2f{view.x, view.y});
    }
    Coord3f GetShown(Coord2f worldPoint) const {
        const Coord2f way = worldPoint - AgentGetPoint(stage.GetOwn().agent).Xy(), up = GetUp();
        const Coord2f offset =
            Coord2f{way.x * up.y - way.y * up.x, way.x * up.x + way.y * up.y} * (1 / WORLD_SIDE);
        const Coord2f at = {SIDE * (0.5f + offset.x), SIDE * (0.6f + offset.y)},
                      screen = FrameGetScreenSize();
        return GetTexel(picture, {at.x * float(picture.GetDims().x) / screen.x,
                                  (screen.y - at.y) * float(picture.GetDims().y) / screen.y});
    }

    // How far the two are apart with the chart moved, but for how bright each of them is.
    float Compare(const CImage& chart, Coord2f shift) const {
        constexpr float REACH = 0.28f * WORLD_SIDE, STEP = 0.01f * WORLD_SIDE, OWN_DOT = 0.05f * WORLD_SIDE;
        const Coord2f player = AgentGetPoint(stage.GetOwn().agent).Xy();
        const RectF map = MapGetRect();
        double sum = 0, squares = 0, count = 0;
        for (float y = -REACH; y < REACH; y += STEP)
            for (float x = -REACH; x < REACH; x += STEP) {
                const Coord2f world = player + Coord2f{x, y};
                const Coord2f texel =
                    (Coord2f{world.x - map.x0, map.y1 - world.y} * (1 / XY_DIST) + shift) * TEXELS_A_TILE;
                if (std::hypot(x, y) < OWN_DOT || std::hypot(x, y) > REACH || texel.x < 0 || texel.y < 0 ||
                    texel.x >= float(chart.GetDims().x) || texel.y >= float(chart.GetDims().y))
                    continue;
                const Coord3f difference = GetShown(world) - GetTexel(chart, texel);
                const double brightness = (difference.x + difference.y + difference.z) / 3;
                sum += brightness;
                squares += brightness * brightness;
                ++count;
            }
        EXPECT_GT(count, 300);
        return float(std::sqrt(squares / count - sum / count * sum / count));
    }
    void ExpectChart(const CImage& chart, const char* where) {
        Photograph();
        const float here = Compare(chart, {});
        EXPECT_LT(here, 25) << where;
        for (const Coord2f shift : {Coord2f{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
            EXPECT_LT(here * 1.1f, Compare(chart, shift)) << where << ": " << shift.x << ", " << shift.y;
    }
    FrameId OpenCompass() { return stage.ui.Open(CompassProc(), {0, 0, SIDE, SIDE * 1.1f}); }

    CPlayStage stage{{.mission = MISSION_COUNTRY, .panels = {}, .draws = true, .size = {1024, 768}}};
    CImage picture{GR_FORMAT_ARGB8888, {1, 1}, 1};
};

CImage Cut(uint32_t mission) {
    return ChartPaint(0, ConstMissionGetClientData(mission).gameRect, TEXELS_A_TILE);
}

TEST_F(CompassLand, IsWhereTheChartHasIt) {
    const FrameId compass = OpenCompass();
    const CImage chart = Cut(MISSION_COUNTRY);
    CRandom random(52);
    for (const char* spot : {"crossroads", "rotunda", "stone ring"}) {
        CGame& game = stage.GetOwn().game;
        stage.client.Teleport(game.FindPointNear(GameGetPoint(game.GetPlace().GetSpot(spot)), 900));
        GmCamRotate(CAM_ROTATE_ANGLES, {1000 * random.GetFloat() - 500, 0}, 768);
        PrefSetFlag(PREF_FLAG_COMPASS_LOCK, random.GetUnsigned() % 3 == 0);
        stage.Wait(2);
        // On his way, too.
        stage.ui.ClickAt(stage.GetScreenPoint(stage.GetAhead(500)));
        stage.Wait(0.5f);
        ExpectChart(chart, spot);
    }

    const AgentId wolf = stage.AddAhead(FOLK_WOLF, 2000, TEAM_MONSTERS).agent;
    Photograph();
    const Coord3f at = AvGetPosition(wolf);
    const Coord3f color = GetColor(AvCharGetColor(wolf, AV_COLOR_MARKER));
    EXPECT_LT(MathLength(GetShown({at.x, at.y}) - color), 80);
    // The target keeps its ring wherever the pointer goes.
    const auto getYellow = [&] {
        constexpr float RING = 0.0255f * WORLD_SIDE;
        stage.Wait(0.1f);
        Photograph();
        const Coord3f now = AvGetPosition(wolf), shown = GetShown({now.x + RING, now.y});
        return std::min(shown.x, shown.y) - shown.z;
    };
    const float before = getYellow();
    AvSetTarget(wolf);
    AvSetSelected(0);
    EXPECT_GT(getYellow(), before + 50);

    // A yard that its world's chart doesn't have, but a picture of its own.
    FrameDestroy(compass);
    stage.Travel(MISSION_SEALED);
    OpenCompass();
    stage.Wait(1);
    ExpectChart(Cut(MISSION_ARENA), "yard");
}

}  // namespace
