// What the path layer's queries share among themselves.
#pragma once

#include <atomic>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/PriQ.h"
#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Path/PathData.h"

// What A* knows of one trapezoid.
struct PathNode {
    TPriQEntry<PathNode> open;  // its priority is the route's estimated length; unlinked once it is closed
    uint32_t search = 0;        // the rest is left over from an earlier one when this differs
    uint32_t parent = PATH_NONE;
    uint32_t plane = 0;
    float length = 0;  // of the route from the start
    Coord2f entry{};   // where that enters the trapezoid
};

// A portal that a route goes through, and where it comes out.
struct PathCrossing {
    PathLine window;  // from its upper end
    uint32_t plane, trapezoid;
};

// All of it has its full size from the start.
struct PathScratch {
    TArray<uint32_t> nodeStack;
    TArray<uint32_t> nodeVisits;  // for each X node, Y node and sink, the last location that met it
    uint32_t locationCount = 0;

    std::unique_ptr<PathNode[]> nodes;  // by trapezoid
    TPriQ<PathNode, &PathNode::open> openQueue;
    uint32_t searchCount = 0;
    TArray<uint32_t> closed;    // in the order of their closing
    TArray<uint32_t> corridor;  // the route's trapezoids
    TArray<PathCrossing> crossings;
};

inline bool PathIsFinite(Coord2f point) { return std::isfinite(point.x) && std::isfinite(point.y); }
inline bool PathIsNear(Coord2f a, Coord2f b) {
    return std::abs(a.x - b.x) <= PATH_TOLERANCE && std::abs(a.y - b.y) <= PATH_TOLERANCE;
}

// The partner of the portal on that side. Null where the side is a wall, for good or for now.
inline const PathPortal* PathGetOpenPair(const PathState& path, const PathTrapezoid& trapezoid,
                                         EPathEdge side) {
    const uint32_t portal = trapezoid.GetPortal(side);
    if (portal == PATH_NONE || path.data->portals[portal].pair == PATH_NONE) return nullptr;
    const PathPortal& pair = path.data->portals[path.data->portals[portal].pair];
    return path.isDisabled[pair.map] ? nullptr : &pair;
}

// What a trapezoid's side shares with the side of another beyond a portal, from its upper end.
std::optional<PathLine> PathGetPortalWindow(const PathTrapezoid& from, EPathEdge side,
                                            const PathTrapezoid& to);

// The caller's array of corners. What doesn't fit is dropped.
class CPathOutput {
public:
    explicit CPathOutput(std::span<AgentPoint> points) : m_points(points) {}

    size_t Count() const { return m_count; }
    bool IsFull() const { return m_count == m_points.size(); }
    // A change of plane on the spot makes no corner of its own.
    void Write(const AgentPoint& point) {
        if (IsFull()) return;
        if (!m_count || m_points[m_count - 1].Xy() != point.Xy())
            m_points[m_count++] = point;
        else if (m_points[m_count - 1].plane != point.plane)
            m_points[m_count - 1] = point;
    }

private:
    std::span<AgentPoint> m_points;
    size_t m_count = 0;
};

// Pulls the route through the scratch's corridor taut, and returns how many corners it wrote.
size_t PathFindBuild(PathState& path, const AgentPoint& start, const AgentPoint& target,
                     std::span<AgentPoint> points);

// A fault of a map would otherwise fill the log with each step of each agent.
template <class... Args>
void PathLogOnce(const PathState& path, std::atomic_flag& wasLogged, FormatText<Args...> format,
                 const Args&... args) {
    if (!path.isQuiet && !wasLogged.test_and_set()) LogPrintf(LOG_ERROR, format, args...);
}
// Messages give coordinates as their bits, so that the query can be repeated exactly.
inline uint32_t PathGetBits(float value) { return std::bit_cast<uint32_t>(value); }
