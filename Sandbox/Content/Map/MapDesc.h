// A map as its maker describes it, and the writer that turns that into a Stripped map file. The writer does
// the chores: dependency lists, the props' angles, visibility data, cube maps, and the paths' checksum.
//
//     MapDesc map = {.fileId = MAP_FILE_MOOR, .ground = land.ground};
//     map.props.Add({.model = PROP_FILE_WELL, .position = map.OnGround({200, -340}), .turnRadians = 0.4f});
//     map.mission.startPoints[0].Add({{0, -600}});
//     map.chunks.Add({MAP_CHUNK_WATER, WaterWrite(lake), lakeFiles});
//     return *MapWrite(map, MapModelsOfCatalog(catalog));
//
// Any thread. Sandbox/Content/Yard is an example.
#pragma once

#include "Engine/Map/Base/MapChunkId.h"
#include "Engine/Map/Base/MapMission.h"
#include "Engine/Map/Layers/MapCollision.h"
#include "Engine/Map/Layers/MapLights.h"
#include "Engine/Map/Layers/MapLocations.h"
#include "Engine/Map/Layers/MapOccluders.h"
#include "Engine/Map/Props/Data/PrFlags.h"
#include "Engine/Map/Props/Data/PrModelSource.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/Path/PathChunks.h"

// Its model's first cylinder must hold all that is drawn of it. Angles are kept in 256ths of a turn, and
// scales in steps of 1/128 up to 2, where 1 becomes 1.004.
struct MapPropDesc {
    FileId model;
    Coord3f position;
    float turnRadians = 0;  // anticlockwise; at 0 it faces +y
    float scale = 1;
    Coord3f up = {0, 0, -1};       // where its top leans to; outlines don't lean along
    uint8_t flags = 0;             // EPrFlags
    uint16_t id = 0;               // by which the server knows it; 0: none
    FileId texture = 0;            // for its model's PR_BLIT_OWN
    TArray<Coord2f> outline = {};  // a polygon of the world that walkers go round, beside its model's
};

// The chunk of a layer that has a writer of its own, and the files that it names by their place.
struct MapChunkDesc {
    EMapChunk chunk;
    ByteArray data;
    TArray<FilePath> files = {};
};

// The colour of a plain afternoon sky in a direction.
PaintColor MapPaintPlainSky(const Coord3f& direction);

struct MapDesc {
    FileId fileId;
    TrnGround ground;  // with its shadows cast. The map has its rectangle and flags
    TArray<MapPropDesc> props = {};

    // Walkable is the ground that can be reached from a start point or a spot without crossing a prop's
    // floor: the far side of a bridge or a gate needs one too. Without any, the map has no paths.
    MapMission mission = {};
    TArray<PathContentSpot> spots = {};
    TArray<CollShape> collisionLines = {};
    MapLocations locations = {};

    TArray<MapLight> lights = {};
    TArray<Occluder> occluders = {};
    // Where the surroundings are painted for what mirrors them. The first is also the map's global one.
    TArray<Coord3f> cubeMaps = {};
    std::function<PaintColor(const Coord3f& direction)> sky = MapPaintPlainSky;
    // How high anything but props rises over the ground: people, and the trees of the ground cover.
    float coverHeight = 240;

    // Environment, water, shore, sounds, ground cover, and a navigation mesh.
    TArray<MapChunkDesc> chunks = {};

    // So far above the terrain.
    Coord3f OnGround(Coord2f at, float height = 0) const;
};

// Models that aren't in an archive yet. The catalogue must outlive the result.
class CCatalog;
PrModelSource MapModelsOfCatalog(const CCatalog& catalog);

// Fails for a map that the client would refuse, or where a start point or spot can't be reached. The message
// names the place.
Result<ByteArray> MapWrite(const MapDesc& map, const PrModelSource& models);
