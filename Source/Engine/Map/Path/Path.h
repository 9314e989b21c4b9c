// The path layer of a map: locating points, walking along walls, and searching for the way. It needs neither
// graphics nor a current map, and its queries don't allocate.
//
// A PathState belongs to one thread. Another thread makes its own over the same data. Queries with an unknown
// plane, or with numbers that aren't finite, find nothing.
//
//     PathState path = TRY(PathLoad(params, chunk, progress));
//     std::array<AgentPoint, 9> corners;
//     const size_t count = PathSearch(path, here, there, 10000, corners).count;
//     PathState serversPath(path.data);
#pragma once

#include <memory>
#include <optional>

#include "Engine/Map/Base/AgentPoint.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsProgress.h"
#include "Engine/Map/Path/PathObstacle.h"

struct PathScratch;
struct PathStaticData;

struct PathState {
    explicit PathState(std::shared_ptr<const PathStaticData> staticData);
    PathState(PathState&&);
    PathState& operator=(PathState&&);
    ~PathState();

    std::shared_ptr<const PathStaticData> data;
    TArray<uint8_t> isDisabled;  // by plane
    std::unique_ptr<PathScratch> scratch;

    // A query that meets one of its limits says so in the log, once in a run.
    uint32_t mapId = 0;    // which names the map there
    bool isQuiet = false;  // as in a playback
};

// For a map without a path chunk: nothing is walkable.
PathState PathCreateDefault(const MapParams& params, std::span<const Coord2f> startPoints);
// Reads a Bloated chunk.
Result<PathState> PathLoad(const MapParams& params, std::span<const std::byte> chunk, MsProgress& progress);

// False when the conversion built other path maps or obstacles than the server has.
bool PathIsSynced(const PathState& path);

struct PathProp {
    uint32_t index = PATH_NONE;
    uint32_t layer = PATH_NONE;  // counts the prop's planes from 0

    bool operator==(const PathProp&) const = default;
};
// None for the ground, and for an unknown plane, which is logged.
PathProp PathGetProp(const PathState& path, uint32_t plane);
// The ground when the prop has no such plane.
uint32_t PathFindPropMap(const PathState& path, uint32_t propIndex, uint32_t propLayer);
// Portals into a disabled plane are walls: that is how a gate shuts.
void PathMapDisable(PathState& path, uint32_t plane);
void PathMapEnable(PathState& path, uint32_t plane);

// How far from the walkable area a point is still found.
constexpr float PATH_BUFFER_DISTANCE = 50;

// The trapezoid that holds the point, or the nearest within the buffer distance. PATH_NONE without one.
uint32_t FindTrapezoid(PathState& path, const AgentPoint& point);
uint32_t FindBufferTrapezoid(PathState& path, const AgentPoint& point);
// The point with its trapezoid, moved onto that if it lay outside. Without one it stays where it was.
AgentPoint FindPointTrapezoid(PathState& path, const AgentPoint& point);
// Fills in the point's trapezoid, and leaves it where it is.
bool PathLocatePoint(PathState& path, AgentPoint& point);
// Whether one can stand exactly there: on the walkable area, and in no obstacle.
bool PathValidatePoint(PathState& path, const AgentPoint& point);

enum EPathWalk { PATH_WALK_SLIDE, PATH_WALK_SINGLE_STEP };  // at a wall: go on along it, or stop

// Walks along a unit direction. Writes the corners after the start, as many as fit, and returns their count:
// 0 when the start is off the paths, and nothing when the walk met one of its limits.
std::optional<size_t> PathWalk(PathState& path, const AgentPoint& start, Coord2f direction, float distance,
                               EPathWalk mode, std::span<AgentPoint> points);

struct PathRoute {
    size_t count = 0;
    bool reachesGoal = false;  // though perhaps only beyond the points that fit
};
// A* to the goal, which may lie up to the buffer distance off the paths. Writes the corners after the start,
// as many as fit. Without a way shorter than `maxDistance`, they lead to the goal's place on another plane,
// or else straight toward it until a wall.
PathRoute PathSearch(PathState& path, const AgentPoint& start, const AgentPoint& goal, float maxDistance,
                     std::span<AgentPoint> points);

PathContact PathQueryObstacle(const PathState& path, Coord2f start, Coord2f motion, float radius,
                              const RectF& sweep);

// A byte for each of the map's tiles, row by row from the greatest y: 0 where the ground is walkable, else 1.
struct PathTileMap {
    Coord2i dims;
    TArray<uint8_t> tiles;
};
PathTileMap PathBuildTileMap(const PathState& path);
