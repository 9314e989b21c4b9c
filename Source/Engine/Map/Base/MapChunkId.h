// The chunks of a map file. Each layer has one with its data, and may have one with the files that it needs.
#pragma once

#include "Base/Services/Riff.h"
#include "Engine/Map/Base/MsChunk.h"

enum EMapChunk : uint32_t {
    MAP_CHUNK_HEADER = 0,
    MAP_CHUNK_TERRAIN = 2,
    MAP_CHUNK_ZONES = 3,
    MAP_CHUNK_PROPS = 4,
    MAP_CHUNK_WATER = 6,
    MAP_CHUNK_MISSION = 7,
    MAP_CHUNK_PATH = 8,
    MAP_CHUNK_ENVIRONMENT = 9,
    MAP_CHUNK_LOCATIONS = 10,
    MAP_CHUNK_PARAMS = 12,
    MAP_CHUNK_COLLISION = 14,
    MAP_CHUNK_LIGHT = 15,
    MAP_CHUNK_SHORE = 16,
    MAP_CHUNK_SIGHT = 17,
    MAP_CHUNK_SOUND = 18,
    MAP_CHUNK_CUBE_MAP = 19,
    MAP_CHUNK_VIS_DATA = 20,
    MAP_CHUNK_OCCLUDERS = 21,
    MAP_CHUNK_PATH_ENGINE = 22,
    // The numbers between are the editor's, or obsolete.
};

enum EMapChunkKind : uint32_t { MAP_CHUNK_DATA, MAP_CHUNK_DEPENDENCIES };

constexpr uint32_t MapChunkId(EMapChunk chunk, EMapStage stage, EMapChunkKind kind = MAP_CHUNK_DATA) {
    return chunk | kind << 24 | uint32_t(stage) << 28;
}
constexpr EMapChunkKind MapChunkGetKind(uint32_t chunkId) { return EMapChunkKind(chunkId >> 24 & 0xF); }

// The client's maps are of the second type in both their forms.
constexpr bool MapIsFileType(ERiffType type) {
    return type == RIFF_TYPE_MAP || type == RIFF_TYPE_MAP_BLOATED;
}

// The streams of a map's archive file: as it is downloaded, and as it is loaded.
enum EMapStream : uint32_t { MAP_STREAM_STRIPPED, MAP_STREAM_BLOATED };

constexpr uint32_t MAP_HEADER_MAGIC = 0x39871124;
constexpr uint32_t MAP_HEADER_VERSION = 3;
