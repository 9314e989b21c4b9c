// Skies, waters and shores: in the bare valley, and where a wood is needed, in the country.

#include "Engine/Gr/Scene/GrBuild.h"
#include "Sandbox/Content/Places/Places.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Tests/Engine/Map/SceneryFixture/Backdrop.h"
#include "Tests/Gallery/MapView.h"

namespace {

// Heights are above the ground, or above the water.
MapCamera Look(Coord2f from, float height, Coord2f toward, float rise) {
    const Coord3f eye = {from.x, from.y, std::min(MapGetTerrainAltitude(from), 0.0f) - height};
    const Coord2f way = MathNormalize(toward - from);
    return {eye, eye + Coord3f{way.x, way.y, -rise} * 300};
}

GalleryScene ShowScenery(
    Coord2f from, float height, Coord2f toward, float rise, std::function<void()> prepare = [] {},
    FileId map = SCENERY_FILE_VALLEY) {
    const auto view = std::make_shared<CMapView>(map);
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);
    prepare();
    return {MAP_VIEW_FRAMES, [=] { view->Draw(Look(from, height, toward, rise)); }};
}

GalleryScene ShowCountry(Coord2f from, float height, Coord2f toward, float rise) {
    return ShowScenery(
        from, height, toward, rise, [] {}, PLACES[PLACE_COUNTRY].fileId);
}

void BringDusk() {
    for (const uint32_t tag : {+SCENERY_TAG_NOW, +SCENERY_TAG_PLACES, SCENERY_TAG_PLACES + 1})
        MapFadeEnvironment(tag, SCENERY_TAG_DUSK);
}

}  // namespace

GALLERY_SCENE(SceneryLake) { return ShowScenery({-200, 1900}, 130, {-4000, 1200}, 0.2f); }

GALLERY_SCENE(SceneryBeach) { return ShowScenery({300, -900}, 150, {-900, 2500}, -0.1f); }

GALLERY_SCENE(SceneryDusk) { return ShowScenery({-200, 1900}, 130, {-4000, 1200}, 0.22f, BringDusk); }

GALLERY_SCENE(SceneryMistFromOutside) { return ShowCountry({-600, -3300}, 260, {2600, -3000}, 0); }

GALLERY_SCENE(SceneryMistWithin) { return ShowCountry({2300, -2560}, 90, {3600, -2900}, 0.03f); }

GALLERY_SCENE(SceneryReeds) { return ShowCountry({-1100, 900}, 70, {-1300, 1400}, -0.05f); }

GALLERY_SCENE(SceneryZenith) { return ShowScenery({-200, 1900}, 130, {-4000, 1200}, 1000); }

GALLERY_SCENE(SceneryFireworks) {
    const auto view = std::make_shared<CMapView>(SCENERY_FILE_VALLEY);
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT);
    BringDusk();
    MapFireworksStart(SceneryGetFireworks());
    GrTextureFinishLoads();
    const MapCamera camera = Look({900, 5400}, 100, {0, 0}, 0.38f);
    CMapView::SetCamera(camera);
    for (int frame = 0; frame < 505; ++frame) MapUpdate(MAP_VIEW_SECONDS, camera);
    return {MAP_VIEW_FRAMES, [=] { view->Draw(camera); }};
}

// The five techniques from the best down, each with a post that stands in it. Last, the sky without programs.
GALLERY_SCENE_OF_SIZE(SceneryWaters, 960, 360) {
    std::array<EnvRecord, 6> looks;
    looks.fill(MoodGetRecord(MOOD_AFTERNOON));
    looks[1].water.specular = 0;
    for (EnvRecord& look : std::span(looks).subspan(2)) {
        look.water.fresnel = 0;
        look.water.absorptionColor = 0xC080B0D0;
        look.water.patternColor = 0x4080A0A0;
    }
    looks[3].water.distortion = 0;
    const HGrModel post = GrBuildRingModel({}, 18, 200, -170, 12, GrBuildColorMaterial(0xFF783820));
    Place(post, {-500, -150, 0});

    return {.draw = [=] {
        DrawPanels({3, 2}, [&](int32_t panel) {
            if (panel == 4) GrDeviceDisableCaps(GR_CAPS_RENDER_TARGETS);
            if (panel == 5) GrDeviceDisableCaps(GR_CAPS_PIXEL_SHADER_1_1);
            CBackdrop backdrop({looks[panel]});
            backdrop.Draw({0, 0, -110}, {-500, 0, -20}, std::array{post});
            GrDeviceEndSubFrame();
        });
    }};
}
