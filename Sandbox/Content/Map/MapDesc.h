// The description of a map, and the writer that converts it to a Stripped map file. The writer adds
// dependency lists, the props' angles, visibility data, cube maps, and the checksum of the paths.
//
//     MapDesc map = {.fileId = MAP_FILE_MOOR, .ground = land.ground};
//     map.props.Add({.model = PROP_FILE_WELL, .position = map.OnGround({200, -340}), .turnRadians = 0.4f});
//     map.mission.startPoints[0].Add({{0, -600}});
//     map.chunks.Add({MAP_CHUNK_WATER, WaterWrite(lake), lakeFiles});
//     return *MapWrite(map, MapModelsOfCatalog(catalog));
//
// Any thread may call. Sandbox/Content/Yard is an example.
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

// The model's first cylinder must contain everything that is drawn of it. Angles are rounded to 256ths of a
// turn, and scales to steps of 1/128 up to 2, where 1 becomes 1.004.
struct MapPropDesc {
    FileId model;
    Coord3f position;
    float turnRadians = 0;  // anticlockwise; at 0 it faces +y
    float scale = 1;
    Coord3f up = {0, 0, -1};       // the direction of its top; outlines stay upright
    uint8_t flags = 0;             // EPrFlags
    uint16_t id = 0;               // the server's id for it; 0 for none
    FileId texture = 0;            // for its model's PR_BLIT_OWN
    TArray<Coord2f> outline = {};  // an additional polygon that blocks walkers, in world coordinates
};

// The chunk of a layer that has its own writer, with the files that it refers to by index.
struct MapChunkDesc {
    EMapChunk chunk;
    ByteArray data;
    TArray<FilePath> files = {};
};

// The colour of a clear afternoon sky in a direction.
PaintColor MapPaintPlainSky(const Coord3f& direction);

struct MapDesc {
    FileId fileId;
    TrnGround ground;  // including shadows; the map uses its rectangle and flags
    TArray<MapPropDesc> props = {};

    // Ground is walkable if it can be reached from a start point or a spot without crossing a prop's floor.
    // So the far side of a bridge or a gate needs a spot too. Without any, the map has no paths.
    MapMission mission = {};
    TArray<PathContentSpot> spots = {};
    TArray<CollShape> collisionLines = {};
    MapLocations locations = {};

    TArray<MapLight> lights = {};
    TArray<Occluder> occluders = {};
    // Positions at which the surroundings are painted for reflections. The first one is also the map's global
    // cube map.
    TArray<Coord3f> cubeMaps = {};
    std::function<PaintColor(const Coord3f& direction)> sky = MapPaintPlainSky;
    // The maximum height of things above the ground, apart from props: people, and trees of the ground cover.
    float coverHeight = 240;

    // For the environment, water, shore, sounds, ground cover, and a navigation mesh.
    TArray<MapChunkDesc> chunks = {};

    // The position at `height` above the terrain.
    Coord3f OnGround(Coord2f at, float height = 0) const;
};

// Returns models that aren't in an archive yet. The catalogue must outlive the result.
class CCatalog;
PrModelSource MapModelsOfCatalog(const CCatalog& catalog);

// Fails if the client would reject the map, or if a start point or spot can't be reached. The message
// contains its position.
Result<ByteArray> MapWrite(const MapDesc& map, const PrModelSource& models);
