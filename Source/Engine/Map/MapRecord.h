// What a loaded map consists of, for the files behind Map.h. MapChunks.cpp fills it.
#pragma once

#include "Engine/Map/Environment/Environment.h"
#include "Engine/Map/Layers/MapCubeMaps.h"
#include "Engine/Map/Layers/MapLocations.h"
#include "Engine/Map/Layers/MapOccluders.h"
#include "Engine/Map/Map.h"
#include "Engine/Map/MapOverlayList.h"
#include "Engine/Map/PathDebug/PathDebug.h"
#include "Engine/Map/Props/Props.h"
#include "Engine/Map/Route/Route.h"
#include "Engine/Map/Shore/Shore.h"
#include "Engine/Map/Sound/MapSound.h"
#include "Engine/Map/Vis/MapVis.h"
#include "Engine/Map/Zones/Zones.h"

struct MapRecord {
    // The layers, in the order in which they are loaded: each may use those before it, and goes before them.
    // Once the map has loaded, all are there.
    MapParams params;
    PropsPtr props;
    CubeMaps cubeMaps;
    TerrainPtr terrain;
    ZonesPtr zones;  // loaded before the terrain, which it is then given
    MapMission mission;
    MapWaterPtr water;
    std::optional<PathState> path;
    std::optional<CEnvironment> environment;
    MapLocations locations;
    TArray<HGrLight> lights;
    ShorePtr shore;
    StSight sight = StCreateDefault();
    CMapSound sound;
    std::optional<CMapVis> vis;
    TArray<Occluder> occluders;
    PeObject mesh;

    CMapOverlayList overlays;
    bool isCinematic = false;

    // As of the last update.
    uint32_t frameCount = 0;
    MapCamera camera;
    Coord3f direction = {0, 1, 0};
    bool isFresh = true;  // the next update has none before it to build on
    bool isWaterInView = false;

    // Kept for their room.
    TArray<HGrModel> renderModels;
    TArray<Coord3f> occluderCorners;

    PathDebugView pathDebug;
    bool showsPathTiles = false;

    const TrnGround& GetGround() const { return TrnGetGround(*terrain); }
    // Nothing for the ground, and for a plane that the map doesn't have.
    std::optional<PrFloor> FindFloor(uint32_t plane) const;
};

// The current one.
MapRecord& IMapGet();
// Whether the visibility data is switched on, for all maps.
bool IMapUsesVisData();
