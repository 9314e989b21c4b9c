#include "Engine/Map/Path/PathChunk.h"

#include "Engine/Map/Path/IPath.h"

namespace {

struct MapHeader {
    uint32_t seedPoints, points, trapezoids, xNodes, yNodes, sinkNodes, portals, portalTrapezoids;
};

static_assert(sizeof(PathTrapezoidRecord) == 44 && sizeof(PathPortalRecord) == 9);

template <class T>
Result<void> ReadRecords(ByteCursor& cursor, EPathTag tag, uint32_t count, TArray<T>& records) {
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, tag));
    records = TRY(MsReadArray<T>(cursor, count));
    return {};
}

template <class T>
void WriteRecords(ByteWriter& writer, EPathTag tag, const TArray<T>& records) {
    MsChunkWrite(MAP_STAGE_BLOAT, writer, tag, std::as_bytes(std::span(records)));
}

bool IsValidTrapezoid(const PathMapRecords& map, const PathTrapezoidRecord& trapezoid) {
    for (const auto& pair : {trapezoid.above, trapezoid.below})
        for (const uint32_t neighbour : pair)
            if (neighbour != PATH_NONE && neighbour >= map.trapezoids.Count()) return false;
    for (const uint16_t portal : {trapezoid.portalLeft, trapezoid.portalRight})
        if (portal != PATH_NO_PORTAL && portal >= map.portals.Count()) return false;
    const auto isRange = [](float low, float high) { return PathIsFinite({low, high}) && low <= high; };
    return isRange(trapezoid.bottomY, trapezoid.topY) && isRange(trapezoid.topLeft, trapezoid.topRight) &&
           isRange(trapezoid.bottomLeft, trapezoid.bottomRight);
}

bool IsValidNode(const PathMapRecords& map, uint32_t node) {
    if (node >= FIRST_SINK_NODE_INDEX)
        return node == PATH_NONE || node - FIRST_SINK_NODE_INDEX < map.sinkNodes.Count();
    if (node >= FIRST_Y_NODE_INDEX) return node - FIRST_Y_NODE_INDEX < map.yNodes.Count();
    return node < map.xNodes.Count();
}

// Takes away nodes without parents for as long as there are any. Those of a ring stay.
bool HasRing(const PathMapRecords& map) {
    const size_t xCount = map.xNodes.Count(), count = xCount + map.yNodes.Count();
    const auto forEachChild = [&](size_t node, auto&& visit) {
        for (const uint32_t child :
             node < xCount ? map.xNodes[node].children : map.yNodes[node - xCount].children)
            if (child < FIRST_SINK_NODE_INDEX)
                visit(child < FIRST_Y_NODE_INDEX ? child : child - FIRST_Y_NODE_INDEX + xCount);
    };
    TArray<uint32_t> parents;
    parents.SetCount(count);
    for (size_t node = 0; node < count; ++node) forEachChild(node, [&](size_t child) { ++parents[child]; });
    TArray<size_t> orphans;
    for (size_t node = 0; node < count; ++node)
        if (!parents[node]) orphans.Add(node);
    size_t taken = 0;
    for (; !orphans.IsEmpty(); ++taken)
        forEachChild(orphans.Pop(), [&](size_t child) {
            if (!--parents[child]) orphans.Add(child);
        });
    return taken < count;
}

Result<void> CheckNodes(const PathMapRecords& map) {
    const auto isValid = [&](uint32_t point, const std::array<uint32_t, 2>& children) {
        return point < map.points.Count() && IsValidNode(map, children[0]) && IsValidNode(map, children[1]);
    };
    for (const PathXNodeRecord& node : map.xNodes)
        if (!isValid(node.startPoint, node.children) || node.endPoint >= map.points.Count())
            return Fail("an X node names what doesn't exist");
    for (const PathYNodeRecord& node : map.yNodes)
        if (!isValid(node.point, node.children)) return Fail("a Y node names what doesn't exist");
    if (map.rootType > SINK_NODE || !IsValidNode(map, map.rootType * FIRST_Y_NODE_INDEX))
        return Fail("the root node doesn't exist");
    if (HasRing(map)) return Fail("the query nodes make a ring");
    return {};
}

Result<void> Check(const PathMapRecords& map) {
    if (!std::ranges::all_of(map.points, PathIsFinite)) return Fail("a point isn't finite");
    for (const PathTrapezoidRecord& trapezoid : map.trapezoids)
        if (!IsValidTrapezoid(map, trapezoid))
            return Fail("a trapezoid is out of shape, or names what doesn't exist");
    for (const TArray<uint32_t>* list : {&map.sinkNodes, &map.portalTrapezoids})
        for (const uint32_t trapezoid : *list)
            if (trapezoid >= map.trapezoids.Count()) return Fail("trapezoid %u doesn't exist", trapezoid);
    for (const PathPortalRecord& portal : map.portals)
        if (size_t(portal.firstTrapezoid) + portal.trapezoidCount > map.portalTrapezoids.Count())
            return Fail("a portal's trapezoids lie outside their list");
    return CheckNodes(map);
}

}  // namespace

Result<PathMapRecords> PathMapRead(ByteCursor& cursor) {
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_MAP_HEADER));
    const MapHeader counts = TRY(MsRead<MapHeader>(cursor));
    PathMapRecords map;
    TRY(ReadRecords(cursor, PATH_TAG_SEED_POINTS, counts.seedPoints, map.seedPoints));
    TRY(ReadRecords(cursor, PATH_TAG_POINTS, counts.points, map.points));
    TRY(ReadRecords(cursor, PATH_TAG_TRAPEZOIDS, counts.trapezoids, map.trapezoids));
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_ROOT));
    map.rootType = TRY(MsRead<EPathNodeType>(cursor));
    TRY(ReadRecords(cursor, PATH_TAG_X_NODES, counts.xNodes, map.xNodes));
    TRY(ReadRecords(cursor, PATH_TAG_Y_NODES, counts.yNodes, map.yNodes));
    TRY(ReadRecords(cursor, PATH_TAG_SINK_NODES, counts.sinkNodes, map.sinkNodes));
    TRY(ReadRecords(cursor, PATH_TAG_PORTAL_TRAPEZOIDS, counts.portalTrapezoids, map.portalTrapezoids));
    TRY(ReadRecords(cursor, PATH_TAG_PORTALS, counts.portals, map.portals));
    TRY(Check(map));
    return map;
}

void PathMapWrite(const PathMapRecords& map, ByteWriter& writer) {
    const auto count = [](const auto& records) { return uint32_t(records.Count()); };
    const MapHeader counts = {count(map.seedPoints), count(map.points),          count(map.trapezoids),
                              count(map.xNodes),     count(map.yNodes),          count(map.sinkNodes),
                              count(map.portals),    count(map.portalTrapezoids)};
    MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_MAP_HEADER, [&] { writer.Write(counts); });
    WriteRecords(writer, PATH_TAG_SEED_POINTS, map.seedPoints);
    WriteRecords(writer, PATH_TAG_POINTS, map.points);
    WriteRecords(writer, PATH_TAG_TRAPEZOIDS, map.trapezoids);
    MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_ROOT, [&] { writer.Write(map.rootType); });
    WriteRecords(writer, PATH_TAG_X_NODES, map.xNodes);
    WriteRecords(writer, PATH_TAG_Y_NODES, map.yNodes);
    WriteRecords(writer, PATH_TAG_SINK_NODES, map.sinkNodes);
    WriteRecords(writer, PATH_TAG_PORTAL_TRAPEZOIDS, map.portalTrapezoids);
    WriteRecords(writer, PATH_TAG_PORTALS, map.portals);
}
