// The sandbox's places, as a player sees them.

#include "Sandbox/Content/Places/Places.h"

#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Props/Props.h"
#include "Tests/Gallery/MapView.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

namespace {

constexpr uint32_t FRAMES = 4;
constexpr float FRAME_SECONDS = 0.8f;  // long, so that chimneys smoke and gates swing
constexpr float TARGET_DISTANCE = 100;
constexpr uint32_t POST_PROCESSES = POST_PROC_BLOOM | POST_PROC_TINT | POST_PROC_OVERLAYS | POST_PROC_FXAA;

// The eye and the target are x, y, and the height over the ground.
GalleryScene Show(EPlace place, const Coord3f& eye, const Coord3f& target, uint32_t frames = FRAMES,
                  float seconds = FRAME_SECONDS) {
    PostProcInit(POST_PROCESSES);
    const auto view = std::make_shared<CMapView>(PLACES[place].fileId);
    MapCamera camera = {MapOver({eye.x, eye.y}, eye.z), MapOver({target.x, target.y}, target.z)};
    // What stands before the target would fade.
    camera.target = camera.position + MathNormalize(camera.target - camera.position) * TARGET_DISTANCE;
    return {frames, [=] {
                PostProcUpdate(seconds);
                view->Draw(camera, seconds);
            }};
}

}  // namespace

GALLERY_SCENE(PlaceSquare) { return Show(PLACE_TOWN, {-40, -170, 95}, {1500, 130, 360}); }
GALLERY_SCENE(PlaceTownFromAbove) { return Show(PLACE_TOWN, {-3900, -2000, 1800}, {-600, -150, 0}); }
GALLERY_SCENE(PlaceGateShut) {
    const GalleryScene scene = Show(PLACE_TOWN, {-3250, -800, 250}, {-2100, 100, 190});
    MapPropPlaySequence(PLACE_ID_GATE, PROP_GATE_SHUTS);
    return scene;
}
GALLERY_SCENE(PlaceRoadIntoTheWood) { return Show(PLACE_COUNTRY, {700, -2450, 130}, {2400, -2400, 170}); }
GALLERY_SCENE(PlaceRotunda) { return Show(PLACE_COUNTRY, {3500, 3050, 480}, {5200, 3900, 210}); }
GALLERY_SCENE(PlaceCamp) { return Show(PLACE_CAMP, {-620, -190, 130}, {900, 420, 230}); }
GALLERY_SCENE(PlaceHarbour) { return Show(PLACE_HARBOUR, {-1500, 1650, 330}, {150, 500, 60}); }
GALLERY_SCENE(PlaceMeadow) { return Show(PLACE_COUNTRY, {-4300, -2000, 75}, {-3000, -600, 60}); }
// Left of the gate, the blue team's banners have been turned to another colour.
GALLERY_SCENE(PlaceArena) {
    const GalleryScene scene = Show(PLACE_ARENA, {-950, -250, 240}, {600, 330, 130});
    for (uint32_t i = PLACE_TEAM_BANNERS / 2; i < PLACE_TEAM_BANNERS; ++i)
        MapPropSetColor(PLACE_ID_BLUE_BANNERS + i, {.hue = MATH_PI, .saturation = 1.4f, .value = 1.5f});
    return scene;
}
// The air over the fire bends the bricks behind it.
GALLERY_SCENE(PlaceForge) { return Show(PLACE_TOWN, {380, -1570, 85}, {320, -1340, 80}, 8, 0.1f); }

// One runner at even steps of her way: over the bridge, then along the bank and under it.
GALLERY_SCENE(PlaceBridgeRun) {
    constexpr float STEP = 130, STRIDE_SECONDS = 0.27f;
    PostProcInit(POST_PROCESSES);
    const auto view = std::make_shared<CMapView>(PLACES[PLACE_TOWN].fileId);
    const MapCamera camera = {MapOver({-2900, -1000}, 600), MapOver({-2690, -60}, 90)};
    view->Draw(camera);  // a prop has no altitudes until it has been drawn

    const auto getSpot = [](const char* name) {
        const PlaceSpot& spot = PLACES[PLACE_TOWN].GetSpot(name);
        return AgentPoint{spot.at.x, spot.at.y, spot.plane};
    };
    const TArray<AgentPoint> stops = {{-3700, 0},    getSpot("bridge"),           {-2050, -60},
                                      {-2480, -420}, getSpot("under the bridge"), {-2590, 400}};
    MapForEachStep(stops, STEP, [&](const AgentPoint& at, Coord2f direction) {
        const std::optional<float> altitude = MapQueryAltitude(at);
        ASSERT(altitude);
        const HModel runner = DresserMake({CHAR_SEX_FEMALE, CHAR_PROFESSION_WEAVER, OUTFIT_STARTER, 2});
        ModelSetPositionForward(runner, {at.x, at.y, *altitude}, {direction.x, direction.y, 0});
        ModelPlaySequence(runner, GaitSequenceId("runfor"), MODEL_PLAY_CUT);
        ModelAnimate(runner, STRIDE_SECONDS * float(view->agents.Add(runner)), nullptr);
    });
    GrTextureFinishLoads();
    return {MAP_VIEW_FRAMES, [=] { view->Draw(camera); }};
}
