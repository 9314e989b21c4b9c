// Joins the chunk's path maps into one set of arrays.

#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Path/PathChunk.h"

namespace {

// Turns the indices of one path map into those of the whole, which it is about to be added to.
class CRenumbering {
public:
    CRenumbering(const PathStaticData& data, const PathMapRecords& map)
        : m_map(map),
          m_trapezoids(data.trapezoids.Count()),
          m_xNodes(data.xNodes.Count()),
          m_yNodes(data.yNodes.Count()),
          m_portals(data.portals.Count()) {}

    uint32_t Trapezoid(uint32_t index) const { return index == PATH_NONE ? index : index + m_trapezoids; }
    uint32_t Portal(uint16_t index) const { return index == PATH_NO_PORTAL ? PATH_NONE : index + m_portals; }
    uint32_t Node(uint32_t index) const {
        if (index == PATH_NONE) return index;
        if (index >= FIRST_SINK_NODE_INDEX)
            return FIRST_SINK_NODE_INDEX + Trapezoid(m_map.sinkNodes[index - FIRST_SINK_NODE_INDEX]);
        return index + (index >= FIRST_Y_NODE_INDEX ? m_yNodes : m_xNodes);
    }
    std::array<uint32_t, 2> Nodes(std::array<uint32_t, 2> pair) const {
        return {Node(pair[0]), Node(pair[1])};
    }
    PathTrapezoid::Neighbours Neighbours(std::array<uint32_t, 2> pair) const {
        if (pair[0] == PATH_NONE) std::swap(pair[0], pair[1]);
        return {Trapezoid(pair[0]), Trapezoid(pair[1])};
    }

private:
    const PathMapRecords& m_map;
    uint32_t m_trapezoids, m_xNodes, m_yNodes, m_portals;
};

void AddMap(PathStaticData& data, const PathMapRecords& map) {
    const CRenumbering whole(data, map);
    const auto plane = uint16_t(data.maps.Count());
    data.maps.Add({.firstTrapezoid = whole.Trapezoid(0),
                   .trapezoidCount = uint32_t(map.trapezoids.Count()),
                   .root = whole.Node(map.rootType * FIRST_Y_NODE_INDEX),
                   .seedPoints = map.seedPoints});
    for (const PathTrapezoidRecord& record : map.trapezoids)
        data.trapezoids.Add({{record.topLeft, record.topRight, record.topY},
                             {record.bottomLeft, record.bottomRight, record.bottomY},
                             whole.Neighbours(record.above),
                             whole.Neighbours(record.below),
                             whole.Portal(record.portalLeft),
                             whole.Portal(record.portalRight)});
    for (const PathXNodeRecord& record : map.xNodes) {
        const Coord2f start = map.points[record.startPoint];
        data.xNodes.Add({start, map.points[record.endPoint] - start, whole.Nodes(record.children)});
    }
    for (const PathYNodeRecord& record : map.yNodes)
        data.yNodes.Add({map.points[record.point], whole.Nodes(record.children)});
    for (const PathPortalRecord& record : map.portals)
        data.portals.Add({plane, record.pairMap, record.id, record.sides, PATH_NONE,
                          uint32_t(data.portalTrapezoids.Count() + record.firstTrapezoid),
                          record.trapezoidCount});
    for (const uint32_t trapezoid : map.portalTrapezoids)
        data.portalTrapezoids.Add(whole.Trapezoid(trapezoid));
}

Result<void> PairPortals(TArray<PathPortal>& portals) {
    const auto getKey = [](uint32_t map, uint32_t id) { return map << 16 | id; };
    std::unordered_map<uint32_t, uint32_t> earlier;
    for (uint32_t index = 0; index < portals.Count(); ++index) {
        PathPortal& portal = portals[index];
        if (const auto found = earlier.find(getKey(portal.pairMap, portal.id)); found != earlier.end()) {
            if (portals[found->second].pair != PATH_NONE)
                return Fail("portal %u of path map %u has two partners", portal.id, portal.pairMap);
            portals[found->second].pair = index;
            portal.pair = found->second;
        }
        earlier[getKey(portal.map, portal.id)] = index;
    }
    return {};
}

Result<void> ReadHeader(ByteCursor& cursor) {
    TRY(MsReadSignature<uint32_t>(cursor, PATH_CHUNK_MAGIC, PATH_CHUNK_VERSION));
    if (TRY(MsRead<uint32_t>(cursor)) == PATH_SEQUENCE_FAST_SAVE) return Fail("saved without its path maps");
    return MsChunkSkip(MAP_STAGE_BLOAT, cursor);  // only the builder needs the start points
}

Result<void> ReadMaps(ByteCursor& cursor, PathStaticData& data) {
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_MAPS));
    const uint32_t count = TRY(MsRead<uint32_t>(cursor));
    if (count > UINT16_MAX) return Fail("too many path maps");
    for (uint32_t plane = 0; plane < count; ++plane) AddMap(data, TRY(PathMapRead(cursor)));
    return PairPortals(data.portals);
}

Result<void> ReadProps(ByteCursor& cursor, PathStaticData& data) {
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_PROPS));
    const TArray<uint16_t> props = TRY(MsReadList<uint16_t, uint16_t>(cursor));
    if (props.Count() > data.maps.Count()) return Fail("more props than path maps");
    for (uint32_t plane = 1; plane < props.Count(); ++plane) {
        const PathMap& before = data.maps[plane - 1];
        PathMap& map = data.maps[plane];
        map.propIndex = props[plane];
        map.propLayer = map.propIndex == before.propIndex ? before.propLayer + 1 : 0;
        data.propMaps.emplace(PathGetPropKey(map.propIndex, map.propLayer), plane);
    }
    return {};
}

Result<void> ReadRest(ByteCursor& cursor, PathStaticData& data) {
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_OBSTACLES));
    data.obstacles = TRY(ObstacleGridRead(cursor));
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, PATH_TAG_SYNC));
    data.isSynced = !TRY(MsRead<PathSyncRecord>(cursor)).differs;
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MS_TAG_END));
    return {};
}

}  // namespace

Result<PathState> PathLoad(const MapParams& params, std::span<const std::byte> chunk, MsProgress& progress) {
    auto data = std::make_shared<PathStaticData>();
    data->params = params;
    ByteCursor cursor(chunk);
    TRY(progress.RunSteps({{0, [&] { return ReadHeader(cursor); }},
                           {0.9f, [&] { return ReadMaps(cursor, *data); }},
                           {0.1f, [&] { return ReadProps(cursor, *data); }},
                           {0, [&] { return ReadRest(cursor, *data); }}}));
    return PathState(std::move(data));
}
