// Map files: the conversion from the form that is downloaded to the one that is loaded, and the loading. For
// the map module, and for servers and writers of maps, which convert without loading.
//
//     MapBloatState state = {MapModelsOfArchive};
//     const ByteArray bloated = TRY(MapDataBloat(name, stripped, state, progress));
//
// What goes wrong is logged.
#pragma once

#include <memory>

#include "Engine/Map/Base/MapChunkId.h"
#include "Engine/Map/Layers/MapCollision.h"
#include "Engine/Map/Props/Data/PrData.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Engine/Map/Zones/Data/ZnData.h"

// Conversion. Any thread.

// What a conversion has learnt so far: later layers are built from the earlier ones.
struct MapBloatState {
    PrModelSource models;
    MapParams params = {};
    std::optional<PrData> props = {};
    ZnData zones = {};
    TArray<CollShape> collision = {};
    std::optional<TrnGround> ground = {};
};

// A PrModelSource that expands what hasn't been yet.
Result<ByteArray> MapModelsOfArchive(const FilePath& model);

// The name is for the log.
Result<ByteArray> MapDataBloat(const FilePath& filename, std::span<const std::byte> stripped,
                               MapBloatState& state, MsProgress& progress);

// All that the paths are built from.
struct MapPathSources {
    MapParams params;
    Coord2i dims;
    TArray<float> heights;
    TArray<PathPoint> points = {};
    TArray<Coord2f> linkLines = {};
    TArray<uint16_t> planeProps = {};
    TArray<PathObstacle> obstacles = {};

    PathBloatInputs GetInputs() const {
        return {params, {dims, heights}, points, linkLines, planeProps, obstacles};
    }
};
Result<MapPathSources> MapGetPathSources(const MapBloatState& state);

// Loading. Interactive thread.

struct MapRecord;
using MapPtr = std::unique_ptr<MapRecord>;

// An empty plain of 2 x 2 chunks.
MapPtr MapDataCreateDefault(MsProgress& progress);
// Null when it can't be loaded.
MapPtr MapDataLoad(const FilePath& filename, std::span<const std::byte> bloated, MsProgress& progress);
// Loads a file. One of the archive that doesn't load is converted anew, once.
MapPtr MapOpen(const FilePath& filename, MsProgress& progress);
