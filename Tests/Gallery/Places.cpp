// The sandbox's places, as a player sees them.

#include "Sandbox/Content/Places/Places.h"

#include "Sandbox/Content/Props/Props.h"
#include "Tests/Gallery/MapView.h"

namespace {

constexpr uint32_t FRAMES = 4;
constexpr float FRAME_SECONDS = 0.8f;  // long, so that chimneys smoke and gates swing
constexpr float TARGET_DISTANCE = 100;

// Each is x, y, and the height over the ground.
GalleryScene Show(EPlace place, const Coord3f& eye, const Coord3f& target) {
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT | POST_PROC_OVERLAYS | POST_PROC_FXAA);
    const auto view = std::make_shared<CMapView>(PLACES[place].fileId);
    MapCamera camera = {MapOver({eye.x, eye.y}, eye.z), MapOver({target.x, target.y}, target.z)};
    // What stands before the target would fade.
    camera.target = camera.position + MathNormalize(camera.target - camera.position) * TARGET_DISTANCE;
    return {FRAMES, [=] {
                PostProcUpdate(FRAME_SECONDS);
                view->Draw(camera, FRAME_SECONDS);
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
GALLERY_SCENE(PlaceArena) { return Show(PLACE_ARENA, {-950, -250, 240}, {600, 330, 130}); }
