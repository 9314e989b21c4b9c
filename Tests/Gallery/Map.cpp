// What the map module does, on the yard.

#include "Engine/Map/MapOverlay.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Yard/Yard.h"
#include "Tests/Gallery/MapView.h"

namespace {

using View = std::shared_ptr<CMapView>;

HGrTexture MakeMark(const Sdf& shape) {
    CCanvas canvas({128, 128});
    canvas.Fill([](Coord2f) { return PaintTexel{PAINT_WHITE, 0}; });
    canvas.Brush().Mark(shape, PAINT_WHITE);
    return GrTextureCreate(canvas.Finish());
}

HModel MakeFigure(const AgentPoint& at, Coord2f direction) {
    const HModel figure = ModelCreate(MODEL_FILE_SPROUT, {}, MODEL_CREATE_NO_TEXTURE_WAIT);
    ModelSetPositionForward(figure, {at.x, at.y, MapGetAltitude(at)}, {direction.x, direction.y, 0});
    return figure;
}

}  // namespace

// Drawn once into a texture, as the screens before the game show a map.
GALLERY_SCENE(MapPreview) {
    const View view = std::make_shared<CMapView>(MAP_FILE_YARD);
    const HGrTexture picture = GrTextureCreateRenderTarget(GALLERY_SIZE);
    CMapView::SetCamera(MapGetPreviewCamera());
    MapRenderPreview(MapGetPreviewCamera(), picture);
    const HGrModel quad =
        GrBuildQuadModel({0, 0, GALLERY_SIZE.x, GALLERY_SIZE.y}, 0, GR_BUILD_UV_TEXTURE,
                         GrMaterialCreate({{picture}}, GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_HAZE));
    return {.draw = [view, quad] {
        GrTransformPixels();
        GrModelSetCamera(quad);
        GrDeviceRenderModels({&quad, 1});
    }};
}

// Without a target it goes through post-processing, as behind the loading screen.
GALLERY_SCENE(MapPreviewOnScreen) {
    PostProcInit(POST_PROC_BLOOM | POST_PROC_TINT | POST_PROC_FXAA);
    PostProcSetTintTarget(0.5f, 0xFFFFB060, 0.3f);
    PostProcFadeIn(0);
    const View view = std::make_shared<CMapView>(MAP_FILE_YARD);
    return {.draw = [view] {
        PostProcUpdate(1);
        CMapView::SetCamera(MapGetPreviewCamera());
        MapRenderPreview(MapGetPreviewCamera());
    }};
}

// The gate shut, and open beside a banner of another colour; a tree before a figure, and two seconds later.
GALLERY_SCENE(MapProps) {
    const View view = std::make_shared<CMapView>(MAP_FILE_YARD);
    const Coord2f behindTree = YARD_TREE + Coord2f{150, 0};
    view->agents.Add(MakeFigure({behindTree.x, behindTree.y}, {-1, 0}));
    GrTextureFinishLoads();
    return {.draw = [=] {
        const MapCamera atGate = {MapOver({-60, -640}, 110), MapOver({60, -1000}, 130)};
        const MapCamera atTree = {MapOver(YARD_TREE - Coord2f{330, 10}, 420), MapOver(behindTree, 70)};
        DrawPanels({2, 2}, [&](int32_t panel) {
            if (panel == 1) {
                MapPropPlaySequence(YARD_ID_GATE, YARD_GATE_OPEN);
                MapPropSetColor(YARD_ID_BANNER, {.hue = 4});
            }
            for (int frame = 0; frame < (panel == 2 ? 2 : 5); ++frame) {
                view->Draw(panel < 2 ? atGate : atTree, 0.5f);
                GrDeviceEndSubFrame();
            }
        });
    }};
}

// A figure's way over the bridge and then under it, with an arrow at its feet, and two layers on the bank.
GALLERY_SCENE(MapBridge) {
    const View view = std::make_shared<CMapView>(MAP_FILE_YARD);
    const MapCamera camera = {{-1050, 520, -560}, {0, 760, -60}};
    view->Draw(camera);

    const HGrTexture arrow =
        MakeMark(SdfRing({0, 0}, 0.55f, 0.06f) | SdfPolygon({{-0.3f, 0.55f}, {0.3f, 0.55f}, {0, 0.95f}}));
    TArray<HMapOverlay> overlays;
    const TArray<AgentPoint> stops = {{0, 1520},  {0, 800, YARD_PLANE_BRIDGE}, {0, 80}, {330, 380}, {0, 620},
                                      {-420, 620}};
    MapForEachStep(stops, 190, [&](const AgentPoint& at, Coord2f direction) {
        view->agents.Add(MakeFigure(at, direction));
        const HMapOverlay& overlay = overlays.Emplace(MapOverlayCreate(70, {{arrow, MAP_OVERLAY_TINTED}}));
        MapOverlaySetPosition(overlay, at, direction);
        MapOverlaySetColor(
            overlay, at.plane ? MapOverlayColor{255, 210, 40, 255} : MapOverlayColor{60, 200, 255, 255});
    });
    overlays.Add(MapOverlayCreateRect(
        {-70, -40, 70, 240}, {{MakeMark(SdfBox({-0.9f, -0.9f, 0.9f, 0.9f}, 0.2f)), MAP_OVERLAY_TINTED}}));
    MapOverlaySetColor(overlays.Top(), {230, 40, 30, 140});
    MapOverlaySetPosition(overlays.Top(), {-400, 760}, {0.6f, 0.8f});
    overlays.Add(MapOverlayCreate(
        110, {{MakeMark(SdfRing({0, 0}, 0.8f, 0.05f))},
              {MakeMark(SdfStar(5, 0.7f, 0.3f)), MAP_OVERLAY_ROTATES | MAP_OVERLAY_SCALE_PULSE}}));
    MapOverlaySetPosition(overlays.Top(), {-330, 1140});
    GrTextureFinishLoads();
    return {MAP_VIEW_FRAMES, [view, camera, overlays] { view->Draw(camera); }};
}

// The props' outlines and solids, their submodels, the paths' walls and tiles, and the horizon walk.
GALLERY_SCENE_OF_SIZE(MapDebugViews, 960, 540) {
    const View view = std::make_shared<CMapView>(MAP_FILE_YARD);
    return {.draw = [=] {
        const auto cycle = [](int times) {
            while (times--) MapPropsCycleVisMode();
        };
        DrawPanels({2, 2}, [&](int32_t panel) {
            cycle(std::array{3, 3, 1, 0}[panel]);
            if (panel >= 2) MapPathToggleDebug(0x80FFE020);
            if (panel >= 2) MapTogglePathTileOverlay();
            MapSetPref(MAP_PREF_VIS_DEBUG, panel == 3);
            const MapCamera cameras[] = {MapGetPreviewCamera(),
                                         MapGetPreviewCamera(),
                                         {{-1800, 2900, -3200}, {0, 0, 0}},
                                         {MapOver({300, 250}, 260), MapOver({2000, -900}, 100)}};
            for (int frame = 0; frame < 2; ++frame) {
                view->Draw(cameras[panel]);
                GrDeviceEndSubFrame();
            }
        });
    }};
}
