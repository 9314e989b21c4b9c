// The sandbox's valley, and how the terrain puts it together.
#include "Sandbox/Content/Land/Land.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/LandStage.h"

namespace {

using Stage = std::shared_ptr<CLandStage>;

Stage MakeValley() {
    TrnPrefsSet(TRN_PREF_TEX_QUALITY, 3);
    return std::make_shared<CLandStage>(LandMake(LandPlanValley()).ground);
}

// Heights count from the ground.
GalleryScene ShowValley(Coord2f eye, float eyeHeight, Coord2f target, float targetHeight) {
    const Stage stage = MakeValley();
    return {.draw = [=] { stage->Draw(stage->Over(eye, eyeHeight), stage->Over(target, targetHeight)); }};
}

}  // namespace

GALLERY_SCENE(TerrainRoad) { return ShowValley({300, -3500}, 120, {1300, 1500}, 330); }
GALLERY_SCENE(TerrainBeach) { return ShowValley({-1900, -2000}, 100, {-2900, 3000}, 200); }
GALLERY_SCENE(TerrainValley) { return ShowValley({6300, -2400}, 900, {-2500, 3000}, 0); }

// From the high-detail form at the feet to the coarsest band.
GALLERY_SCENE(TerrainWireframe) {
    const Stage stage = MakeValley();
    TrnTexShowOverlay(stage->GetTerrain(), TRN_DISPLAY_WIREFRAME);
    return {.draw = [=] { stage->Draw({3000, -6300, -4200}, {500, 1500, 0}); }};
}

// Fences, an overlay, the chunks that shine, and the light alone.
GALLERY_SCENE(TerrainDisplayModes) {
    const Stage stage = MakeValley();
    TrnTexSetOverlay(stage->GetTerrain(), MakeChecker(0xFF780000, 0xFF000000, 16));
    return {.draw = [=] {
        DrawPanels({2, 2}, [&](int32_t panel) {
            constexpr ETrnDisplayMode MODES[] = {TRN_DISPLAY_NORMAL, TRN_DISPLAY_OVERLAY, TRN_DISPLAY_SHINE,
                                                 TRN_DISPLAY_LIGHT};
            if (panel < 2) TrnTexFileToggleDebug(stage->GetTerrain());
            TrnTexShowOverlay(stage->GetTerrain(), MODES[panel]);
            stage->Draw({6500, -3600, -2000}, {1500, 1200, 0});
        });
    }};
}

// Grass over a road in all sixteen ways, and the shadows of a tree, a fir and a house. Above they are drawn
// from the atlas, below from a blended texture.
GALLERY_SCENE(TerrainTransitions) {
    TrnGround ground({0, -CHUNK_DIMS, CHUNK_DIMS, 0}, LAND_MAP_FLAGS);
    ground.shading.lightElevation = LAND_SUN_ELEVATION;
    LandSetTiles(ground);
    std::ranges::fill(ground.heights.GetAll(), -100);
    std::ranges::fill(ground.tileIds.GetAll(), LAND_TILE_ROAD);
    for (int32_t corners = 0; corners < 16; ++corners)
        for (int32_t corner = 0; corner < 4; ++corner)
            if (corners >> corner & 1)
                ground.tileIds[{4 + corners % 8 * 3 + corner % 2, 12 + corners / 8 * 3 + corner / 2}] =
                    LAND_TILE_GRASS;
    TerrainCastShadows(ground, std::initializer_list<TerrainCaster>{
                                   {TERRAIN_CASTER_POST, {300, -1790}, {12, 12}, 0, 120},
                                   {TERRAIN_CASTER_CROWN, {300, -1790}, {130, 130}, 90, 330},
                                   {TERRAIN_CASTER_CONE, {1200, -1790}, {100, 100}, 0, 330},
                                   {TERRAIN_CASTER_BOX, {2150, -1790}, {110, 90}, 0, 110},
                                   {TERRAIN_CASTER_ROOF, {2150, -1790}, {125, 105}, 110, 200}});
    const Stage stage = std::make_shared<CLandStage>(ground);
    return {.draw = [=] {
        DrawPanels({1, 2}, [&](int32_t panel) {
            TrnPrefsSet(TRN_PREF_TEX_QUALITY, panel ? 1 : 2);
            TrnPrefsApply(stage->GetTerrain());
            stage->Draw({1536, -1501, -1120}, {1536, -1500, 0}, 2);
        });
    }};
}
