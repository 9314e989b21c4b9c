// The table of a map's layers: how each is made without its chunk, loaded from it, and converted. MapFile.cpp
// works through it.
#pragma once

#include "Engine/Map/MapFile.h"

struct MapRecord;

// What the file holds for a layer. Either part may be empty.
struct MapChunkInput {
    const FilePath& filename;
    std::span<const std::byte> data;
    std::span<const FilePath> files;
    MsProgress& progress;
};

struct MapChunkInfo {
    EMapChunk chunk;
    const char* name;
    // For a file without the chunk. Null: it must have it.
    void (*createDefault)(MapRecord& map);
    Result<void> (*load)(const MapChunkInput& input, MapRecord& map);
    // On any thread: it touches no graphics, no model and no current map. When it writes nothing, or is null,
    // the chunk is copied.
    Result<void> (*bloat)(const MapChunkInput& input, MapBloatState& state, ByteWriter& bloated) = nullptr;
};

// In the order of loading and of conversion.
std::span<const MapChunkInfo> MapGetChunkInfos();
