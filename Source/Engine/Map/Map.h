// The map: the place where the game is played. Each context has at most one. It is loaded from the archive,
// drawn in each frame, and answers what the game asks about the ground. MapOverlay.h lays pictures on it.
//
//     MapCreate(fileId);
//     ... set projection and view ...                                    // each frame
//     ModelViewSet(eye, MapUpdate(seconds, {eye, target}));
//     MapRenderPrepare(seconds, agentModels);
//     const std::optional<uint32_t> clearColor = MapRender(seconds, models, &overlays);
//     PostProcRender(models, overlays, clearColor);
//
// All on the interactive thread, and with a map, unless a function says otherwise. Up is −z. Points, planes
// and ids may come from the server: none of them is fatal.
#pragma once

#include "Engine/Map/Base/MapMission.h"
#include "Engine/Map/Environment/EnvFireworks.h"
#include "Engine/Map/Environment/EnvLight.h"
#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Props/PrPainter.h"
#include "Engine/Map/Sight/Sight.h"
#include "Engine/Map/Terrain/Terrain.h"

// Coming and going

// Takes the place of the map that there is. A file that can't be loaded, even after converting it anew, gives
// an empty plain and a line in the log. Sounds and the context's agents get their answers from it.
void MapCreate(const FilePath& filename, MsProgressCallback onProgress = {});
// Also fades out all sounds. Needs no map.
void MapDestroy();
bool MapIsCreated();

// Names the map in the log.
uint32_t MapGetId();
void MapSetId(uint32_t id);

// Converts a downloaded map to the form that is loaded, and stores that beside it. The files that it names
// must be there. Any thread; needs no map.
Result<void> MapBloat(FileId fileId, std::span<const std::byte> stripped, MsProgressCallback onProgress = {});

// Each frame, in this order. The current projection and view are the camera's.

struct MapCamera {
    Coord3f position{}, target{};
    Coord3f up = {0, 0, -1};

    bool operator==(const MapCamera&) const = default;
};
// Returns the direction of view: the last one, while the camera stands on its target.
Coord3f MapUpdate(float seconds, const MapCamera& camera);
// Draws what the water mirrors, when there is water to be seen.
void MapRenderPrepare(float seconds, std::span<const HGrModel> agentModels = {});
// Appends what is to be drawn, and gives all models of both lists their cameras. The extra ones are drawn
// over the finished picture, which they bend. Returns the colour to clear with, if that is needed.
std::optional<uint32_t> MapRender(float seconds, TArray<HGrModel>& models,
                                  TArray<HGrModel>* extraModels = nullptr);

// Draws the map once, with the current projection, at once and in full. Without a target it goes through
// post-processing to the back buffer. The frames around it aren't disturbed.
void MapRenderPreview(const MapCamera& camera, const HGrTexture& renderTarget = {});

// In a cinematic the map plays no music, no prop fades, the terrain works harder, and the listener is the
// camera.
void MapCinematicBegin();
void MapCinematicEnd();  // needs no map
void MapSetTerrainBudget(EMapTerrainBudget budget);
void MapSetTerrainUpdates(bool allow);

// Settings of all maps. They need none.

enum EMapPref {
    MAP_PREF_VIS_DEBUG,    // 1 shows what the horizon walk found
    MAP_PREF_REFLECTIONS,  // below MAP_PREF_REFLECTIONS_TERM
    MAP_PREF_TEX_QUALITY,  // below MAP_PREF_TEX_QUALITY_TERM; it waits for MapApplyPrefs
    MAP_PREF_HIGH_DETAIL,  // for screenshots; it can't be read
};
uint32_t MapGetPref(EMapPref pref);
void MapSetPref(EMapPref pref, uint32_t value);
void MapApplyPrefs();

// What the map is

RectF MapGetRect();
MapCamera MapGetPreviewCamera();
size_t MapGetStartPointCount(uint32_t type);
const MapStartPoint* MapGetStartPoint(uint32_t type, size_t index);  // null past the end

// The cube map that was made nearest to the point; plain grey when the map has none.
HGrTexture MapGetCubeMap(const Coord3f& point);
constexpr uint32_t MAP_CUBE_MAP_GLOBAL = 1;      // the only kind that there is
HGrTexture MapGetGlobalCubeMap(uint32_t which);  // often null; needs no map

// Environment and water, as the last MapUpdate found them. See Environment/Environment.h.

void MapFadeEnvironment(uint32_t fromTag, uint32_t toTag);
bool MapFireworksStart(const EnvFireworksDesc& desc);
void MapFireworksStop();
enum EMapSun { MAP_SUN_HERE, MAP_SUN_GLOBAL };
const EnvLight& MapGetSunParams(EMapSun type);
// Makes it the default one, for GrModelListUseDefaultLightZone. Go back to ENV_LIGHT_ZONE_WORLD afterwards.
void MapSetLightZone(EEnvLightZone zone);
float MapGetWaterLevel();  // a z, with the tide
uint32_t MapGetWaterType();

// The ground. Altitudes are z; with a radius, that of the highest point within it.

// The altitude of the point's plane, where an unknown one is the ground. A point outside the map is logged,
// and counts as the nearest one inside. Nothing on a prop that hasn't been drawn yet, or beside its surface.
std::optional<float> MapQueryAltitude(const AgentPoint& point, float radius = 0, Coord3f* normal = nullptr);
float MapGetAltitude(const AgentPoint& point, float radius = 0);  // or else 0
float MapGetTerrainAltitude(Coord2f point, float radius = 0);
Coord3f MapQueryGroundNormal(const AgentPoint& point, float radius);
// What steps there sound like, under TRN_TILE_SURFACE_MASK; 0 for nothing.
uint32_t MapGetSurfaceType(const AgentPoint& point);

// Rays. Directions are unit vectors.

struct MapHit {
    Coord3f point;
    uint32_t plane;
};
// Where one would stand: on the terrain, or on a surface of a prop in view.
std::optional<MapHit> MapQueryIntersect(const Coord3f& start, const Coord3f& direction);
// The index of the nearest prop, as the last frame drew it, that is nearer than `distance`. That becomes the
// hit's.
std::optional<uint32_t> MapQueryPropHit(const Coord3f& start, const Coord3f& direction, float& distance);
std::optional<float> MapQueryTerrainIntersect(const Coord3f& start, const Coord3f& direction, float distance);
// The terrain's outline under a line: see TrnQueryLine.
bool MapQueryTerrainLine(Coord2f from, Coord2f to, TArray<Coord3f>& vertices);

// The fraction of the way at which it is blocked. Flags are ST_FLAG_CAMERA, ST_FLAG_SIGHT and
// ST_FLAG_TERRAIN.
std::optional<float> MapQuerySight(const Coord3f& from, const Coord3f& to, uint32_t flags, float radius = 0);
void MapSightSetEnabled(uint32_t propId, uint32_t state);

// The terrain's samples, for those who draw a chart of it. Rows run from the north.

Coord2f MapGetElementSize(EMapElement element);
RectI MapGetTerrainVertexRect();
TrnVertices MapQueryTerrainVertices(const RectF& worldRect, uint32_t alignment);
const TTrnGrid<float>& MapGetTerrainHeights();
const TTrnGrid<uint8_t>& MapGetTerrainTileIds();
std::span<const uint8_t> MapGetTerrainTiles();        // the flags of each tile id
std::span<const uint16_t> MapGetTerrainTileColors();  // RGB 565 of each
TrnLightMap MapQueryTerrainLight(Coord2i sample);
// What the last MapUpdate found visible.
const CMapVisBits& MapVisGetBits();

// Paths: see Route/Route.h and Path/Path.h.

size_t MapWalkPath(const AgentPoint& start, Coord2f motion, EPathWalk mode, std::span<AgentPoint> points);
size_t MapFindPath(const AgentPoint& start, const AgentPoint& goal, float maxLength,
                   std::span<AgentPoint> points);
float MapGetPathLength(const AgentPoint& start, const AgentPoint& goal, float maxLength, bool isStraight);
PathContact MapQueryObstacle(Coord2f start, Coord2f motion, float radius, const RectF& sweep);
bool MapPathValidatePoint(const AgentPoint& point);
bool MapPathLocatePoint(AgentPoint& point);
bool MapPathIsSynced();

// Props, by the ids that the server knows. Unknown ones are ignored.

// Opens or shuts one of the prop's surfaces, counted from 0.
void MapPropSetPathEnabled(uint32_t propId, uint32_t subIndex, bool enable);
void MapPropPlaySequence(uint32_t propId, uint32_t sequence, uint32_t flags = 0);
void MapPropSetColor(uint32_t propId, const GrColorAdjust& color);
// A token keeps the painter that it first came with; 0 is none.
void MapPropSetCallback(uint32_t propId, uint32_t token, PrPainter painter);
void MapPropRestoreTexture(uint32_t propId, uint32_t blitSlot);
// Takes an index from MapQueryPropHit. Empty until the prop has been drawn.
FilePath MapPropGetModelName(uint32_t propIndex);

// For looking into it

void MapPropsCycleVisMode();
void MapPathToggleDebug(uint32_t color);  // ARGB
void MapTogglePathTileOverlay();
void MapToggleTerrainDebug();
void MapVisToggleData();
void MapOccludersToggleDraw();
