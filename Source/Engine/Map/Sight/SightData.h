// What the sight chunk of a map holds: convex solids in their models' space, placements of those models, and
// a tree that lists the placements. Nothing in it changes after loading.
#pragma once

#include <array>
#include <optional>
#include <unordered_map>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Result.h"

constexpr uint32_t ST_CHUNK_MAGIC = 0x53474854;
constexpr uint32_t ST_CHUNK_VERSION = 2;
enum EStTag : uint8_t { ST_TAG_NODES, ST_TAG_PLACEMENTS, ST_TAG_MODELS };

constexpr uint32_t ST_FLAG_STATE_1 = 0x1;  // it blocks only while its placement is in that state
constexpr uint32_t ST_FLAG_STATE_2 = 0x2;
constexpr uint32_t ST_FLAG_CAMERA = 0x4;  // the two categories that a query may ask for
constexpr uint32_t ST_FLAG_SIGHT = 0x8;
constexpr uint32_t ST_SOLID_FLAGS = 0xF;

constexpr uint32_t ST_KEY_NONE = 0xFFFFFFFF;
constexpr size_t ST_MAX_PLANES = 255;  // of a solid, whose corners take cubic time to find
constexpr uint32_t ST_MAX_DEPTH = 24;  // of the tree; a leaf there is a few units wide

inline bool StIsFinite(const Plane& plane) { return std::isfinite(MathLengthSq(plane.normal) + plane.d); }

// All that lies outside none of its planes.
struct StSolid {
    uint32_t flags;
    TArray<Plane> planes;
};
using StModel = TArray<StSolid>;

// Where three planes of a solid meet.
struct StCorner {
    Coord3f position;
    Coord3f growth;  // how it moves when all planes move outward by one unit
};
TArray<StCorner> StFindCorners(const StSolid& solid);

// Three rows of an affine transform, each of which measures a point like a plane.
struct StTransform {
    std::array<Plane, 3> rows;

    Coord3f Apply(const Coord3f& p) const {
        return {rows[0].Distance(p), rows[1].Distance(p), rows[2].Distance(p)};
    }
};

struct StPlacement {
    uint32_t model;  // in the chunk a byte offset, in memory an index
    StTransform worldToModel;
    uint32_t key;
};
static_assert(sizeof(StPlacement) == 56);

// In the chunk, each is followed by the indices of its placements.
struct StNodeRecord {
    std::array<uint32_t, 2> children;  // byte offsets; 0: none
    float split;
    uint32_t count;
};

struct StNode {
    std::array<uint32_t, 2> children;  // below the split, and above; 0: none
    float split;                       // an x in the root, a y in its children, and so on
    uint32_t first, count;             // in `listed`
};

struct StData {
    TArray<StNode> nodes;  // the first is the root
    TArray<uint32_t> listed;
    TArray<StPlacement> placements;
    TArray<StModel> models;
    std::unordered_map<uint32_t, uint32_t> placementsByKey;
    // How far a solid reaches beyond its bounds for each unit of a query's radius, at its sharpest and
    // largest.
    float growth = 0;
};

// The fraction at which a segment in the model's space enters the solid, with its planes moved outward by the
// radius.
std::optional<float> StIntersect(const StSolid& solid, const Coord3f& start, const Coord3f& end,
                                 float radius);
