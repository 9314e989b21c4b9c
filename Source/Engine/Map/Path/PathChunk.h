// The path chunk of a map file: its tags and records, for the loader, the builder and writers of maps.
//
// Stripped, it holds the start points and the server's checksum. Bloated: start points, path maps, their
// props, the obstacle grid and the checksum. Indices count within one path map.
#pragma once

#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Path/PathData.h"

constexpr uint32_t PATH_CHUNK_MAGIC = 0xEEFE704C;
constexpr uint32_t PATH_CHUNK_VERSION = 12;
constexpr uint32_t PATH_SEQUENCE_FAST_SAVE = 0xFFFFFFFF;  // the editor left the path maps out
constexpr uint16_t PATH_NO_PORTAL = 0xFFFF;

enum EPathTag : uint8_t {
    PATH_TAG_START_POINTS = 7,
    PATH_TAG_MAPS = 8,
    PATH_TAG_PROPS = 12,
    PATH_TAG_OBSTACLES = 13,
    PATH_TAG_SYNC = 14,

    // The sub-chunks of one path map, in their order.
    PATH_TAG_MAP_HEADER = 0,
    PATH_TAG_SEED_POINTS = 11,
    PATH_TAG_POINTS = 1,
    PATH_TAG_TRAPEZOIDS = 2,
    PATH_TAG_ROOT = 3,
    PATH_TAG_X_NODES = 4,
    PATH_TAG_Y_NODES = 5,
    PATH_TAG_SINK_NODES = 6,
    PATH_TAG_PORTAL_TRAPEZOIDS = 10,
    PATH_TAG_PORTALS = 9,
};

struct PathTrapezoidRecord {
    std::array<uint32_t, 2> above, below;
    uint16_t portalLeft, portalRight;
    float topY, bottomY, topLeft, topRight, bottomLeft, bottomRight;
};
struct PathXNodeRecord {
    uint32_t startPoint, endPoint;
    std::array<uint32_t, 2> children;
};
struct PathYNodeRecord {
    uint32_t point;
    std::array<uint32_t, 2> children;
};
struct [[gnu::packed]] PathPortalRecord {
    uint16_t trapezoidCount, firstTrapezoid, pairMap, id;
    uint8_t sides;
};
struct [[gnu::packed]] PathSyncRecord {
    uint32_t checksum;  // the server's: the CRC-32 of the path maps XOR that of the obstacle grid
    uint8_t differs;    // from that of the chunk's own bytes
};

// One path map as the chunk holds it. The root is the first node of `rootType`.
struct PathMapRecords {
    TArray<Coord2f> seedPoints, points;
    TArray<PathTrapezoidRecord> trapezoids;
    EPathNodeType rootType = SINK_NODE;
    TArray<PathXNodeRecord> xNodes;
    TArray<PathYNodeRecord> yNodes;
    TArray<uint32_t> sinkNodes, portalTrapezoids;
    TArray<PathPortalRecord> portals;
};

// What is read is whole: each index is in range, each number finite, and the nodes make no ring.
Result<PathMapRecords> PathMapRead(ByteCursor& cursor);
void PathMapWrite(const PathMapRecords& map, ByteWriter& writer);
