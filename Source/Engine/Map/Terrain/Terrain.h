// The terrain as it is drawn. It keeps the chunks around the camera, and makes their triangles and textures a
// little in each frame. It owns its ground (Ground/TrnGround.h), which those who draw nothing load by
// themselves. All on the interactive thread.
//
//     const TerrainPtr terrain = TRY(TrnLoad(params.rect, params.flags, bloated, files, progress));
//     TrnTexSetLightConstants(*terrain, sunlight);                    // each frame
//     TrnUpdateFrame(*terrain, camera, true);
//     TrnGetRenderModels(*terrain, visible, MAP_VIS_NORMAL, models);  // they still need a camera
#pragma once

#include <functional>
#include <memory>

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Base/MapVisBits.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"

class CTerrain;
void TrnDestroy(CTerrain* terrain);  // work that waits is dropped
struct TrnDestroyer {
    void operator()(CTerrain* terrain) const { TrnDestroy(terrain); }
};
using TerrainPtr = std::unique_ptr<CTerrain, TrnDestroyer>;

// Creating a terrain waits for the tiles' files.
TerrainPtr TrnCreate(TrnGround ground);
TerrainPtr TrnCreate(const RectF& mapRect, uint32_t flags);  // a white plain
Result<TerrainPtr> TrnLoad(const RectF& mapRect, uint32_t flags, std::span<const std::byte> bloated,
                           std::span<const FilePath> files, MsProgress& progress);

const TrnGround& TrnGetGround(const CTerrain& terrain);

// Frames

// Follows the camera, and works off what a frame's budget allows when `runTasks` says so. The first frame and
// a jump fill the view at once, whatever it says.
void TrnUpdateFrame(CTerrain& terrain, const Coord3f& camera, bool runTasks);
// The first call adds a few models that show nothing, so that no shader is left to be built in play.
void TrnGetRenderModels(CTerrain& terrain, const CMapVisBits& visible, EMapVisType type,
                        TArray<HGrModel>& models);

enum EMapTerrainBudget {
    MAP_TERRAIN_BUDGET_NORMAL,
    MAP_TERRAIN_BUDGET_CINEMATIC,
    MAP_TERRAIN_BUDGET_ALL,
    MAP_TERRAIN_BUDGETS
};
void TrnSetBudget(CTerrain& terrain, EMapTerrainBudget budget);
// While they aren't allowed, chunks still come and go with the camera, but nothing is made for them.
void TrnSetUpdatesAllowed(CTerrain& terrain, bool allowed);
bool TrnIsBusy(const CTerrain& terrain);

// Settings of all terrains

enum ETrnPref { TRN_PREF_REFLECTIONS = 1, TRN_PREF_TEX_QUALITY = 2 };
constexpr uint32_t MAP_PREF_REFLECTIONS_TERM = 4;
constexpr uint32_t MAP_PREF_TEX_QUALITY_TERM = 5;
uint32_t TrnPrefsGet(ETrnPref pref);
void TrnPrefsSet(ETrnPref pref, uint32_t value);
// Makes everything anew, at once, when the texture quality has changed.
void TrnPrefsApply(CTerrain& terrain);
// The terrain reaches so many times as far, up to 12 chunks.
void TrnSetDetailScale(uint32_t scale);
// Detail reaches so many times as far. The terrain, if there is one, follows without the camera moving.
void TrnSetLodScale(CTerrain* terrain, float scale);

// Light and textures

struct TrnLight {
    uint32_t diffuseColor;  // ARGB 8888
    float diffuseFactor;
    uint32_t ambientColor;
    float ambientFactor;
    Coord3f sunDirection;  // in which the light goes
};
// Sets the device's "lightAmbient" and "lightDiffusePlusAmbient", between which a light map's alpha chooses.
void TrnTexSetLightConstants(const CTerrain& terrain, const TrnLight& light);
// Lights the chunks anew. The shadows stay as they are baked.
void TrnTexSetShading(CTerrain& terrain, const TrnShading& shading);
// What wet ground mirrors at a place. Without it, or where it has nothing, nothing shines.
void TrnTexSetCubeMaps(CTerrain& terrain, std::function<HGrTexture(const Coord3f& point)> getCubeMap);

struct TrnLightMap {
    HGrTexture texture;  // null while the chunk has none; its alpha is the darkness
    uint32_t level = 0;  // it has 256 >> level texels a side
};
TrnLightMap TrnTexLightGet(const CTerrain& terrain, Coord2i sample);
// True in full shadow. False where there is no light map yet.
bool TrnQueryLightColor(const CTerrain& terrain, Coord2f point);
// RGB 565, one for each tile id.
std::span<const uint16_t> TrnTexGetTileColors(const CTerrain& terrain);

// The surface that is drawn, which far away is coarser than the ground. These finish the work that a chunk
// which they meet still needs before it has one.

std::optional<float> TrnQuerySurfaceAltitude(CTerrain& terrain, const TrnCircle& circle);
// The points in which a line crosses the edges of triangles, from its start to its end. False when it misses
// the terrain. With fewer than two to tell, they are its ends at z = 0.
bool TrnQueryLine(CTerrain& terrain, Coord2f start, Coord2f end, TArray<Coord3f>& lineVertices);

// The triangles under something that is laid on the ground, three positions in the world for each; none when
// there are too many. False when they are those that the array had.
using TrnQuad = std::array<Coord2f, 4>;  // convex
bool TrnQueryGeoMeshCircle(CTerrain& terrain, const TrnCircle& circle, TArray<Coord3f>& triangles);
bool TrnQueryGeoMeshQuad(CTerrain& terrain, const TrnQuad& quad, TArray<Coord3f>& triangles);

// For looking into it

enum ETrnDisplayMode : uint8_t {
    TRN_DISPLAY_NORMAL,
    TRN_DISPLAY_OVERLAY,    // unlit, under a texture that spans the whole terrain
    TRN_DISPLAY_SHINE,      // the chunks that would shine as in the next mode
    TRN_DISPLAY_WIREFRAME,  // unlit, with the edges of the triangles
    TRN_DISPLAY_LIGHT,      // the light alone
};
void TrnTexSetOverlay(CTerrain& terrain, const HGrTexture& texture);  // before its mode is chosen
void TrnTexShowOverlay(CTerrain& terrain, ETrnDisplayMode mode);
// Fences along the chunks' borders.
void TrnTexFileToggleDebug(CTerrain& terrain);
