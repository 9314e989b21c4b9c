// Skies, waters and shores, in the bare valley.

#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Tests/Gallery/MapView.h"

namespace {

// Heights are above the ground, or above the water.
MapCamera Look(Coord2f from, float height, Coord2f toward, float rise) {
    const Coord3f eye = {from.x, from.y, std::min(MapGetTerrainAltitude(from), 0.0f) - height};
    const Coord2f way = MathNormalize(toward - from);
    return {eye, eye + Coord3f{way.x, way.y, -rise} * 300};
}

GalleryScene Show(
    Coord2f from, float height, Coord2f toward, float rise, std::function<void()> prepare = [] {}) {
    const auto view = std::make_shared<CMapView>(SCENERY_FILE_VALLEY);
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);
    prepare();
    return {MAP_VIEW_FRAMES, [=] { view->Draw(Look(from, height, toward, rise)); }};
}

void BringDusk() {
    for (const uint32_t tag : {+SCENERY_TAG_NOW, +SCENERY_TAG_PLACES, SCENERY_TAG_PLACES + 1})
        MapFadeEnvironment(tag, SCENERY_TAG_DUSK);
}

}  // namespace

GALLERY_SCENE(SceneryLake) { return Show({-200, 1900}, 130, {-4000, 1200}, 0.09f); }

GALLERY_SCENE(SceneryBeach) { return Show({300, -900}, 150, {-900, 2500}, -0.1f); }

GALLERY_SCENE(SceneryDusk) { return Show({-200, 1900}, 130, {-4000, 1200}, 0.12f, BringDusk); }

GALLERY_SCENE(SceneryFireworks) {
    const auto view = std::make_shared<CMapView>(SCENERY_FILE_VALLEY);
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);
    BringDusk();
    MapFireworksStart(SceneryGetFireworks());
    GrTextureFinishLoads();
    const MapCamera camera = Look({900, 5400}, 100, {0, 0}, 0.3f);
    CMapView::SetCamera(camera);
    for (int frame = 0; frame < 240; ++frame) MapUpdate(MAP_VIEW_SECONDS, camera);
    return {MAP_VIEW_FRAMES, [=] { view->Draw(camera); }};
}
