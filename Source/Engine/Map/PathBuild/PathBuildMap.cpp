#include "Engine/Map/PathBuild/PathBuildMap.h"

#include "Engine/Map/PathBuild/PathDecomposition.h"

namespace {

struct PathBuildPortal {
    PathPortalDef def;
    std::array<TArray<uint32_t>, 2> trapezoids;  // by the side of the portal on which they lie
};

class CPathBuilder {
public:
    CPathBuilder(uint16_t plane, const PathOutlines& outlines, PathPortalExtents& extents)
        : m_plane(plane), m_outlines(outlines), m_extents(extents) {}

    Result<void> Insert() { return m_map.Insert(m_outlines.segments); }
    Result<void> Clean() { return m_map.Clean(m_outlines.seedPoints); }
    Result<PathMapRecords> AttachPortals();

private:
    void ClipToPartner(uint32_t trapezoid, EPathSide side);
    void ListTrapezoids();
    Result<void> SplitDualSided(size_t portal);
    TArray<uint32_t> TakeColumn(const PathBuildPortal& portal, EPathSide side);
    void EnterExtent(const PathPortalDef& def, EPathSide side, std::span<const uint32_t> column);

    uint16_t m_plane;
    const PathOutlines& m_outlines;
    PathPortalExtents& m_extents;
    CPathDecomposition m_map;
    TArray<PathBuildPortal> m_portals;
};

void CPathBuilder::ClipToPartner(uint32_t trapezoid, EPathSide side) {
    const PathPortalDef& def = m_outlines.portals[m_map[trapezoid].portals[side]];
    const auto partner = m_extents.find({def.pairMap, def.id});
    if (partner == m_extents.end()) return;
    const auto [top, bottom] = partner->second;
    const bool isHorizontal = top.y == bottom.y;
    const auto isAbove = [&](Coord2d a, Coord2d b) { return isHorizontal ? PathIsAbove(a, b) : a.y > b.y; };
    const auto close = [&](uint32_t part) { m_map[part].portals[side] = PATH_NO_PORTAL; };
    if (!isAbove(top, m_map[trapezoid].bottom) || !isAbove(m_map[trapezoid].top, bottom))
        return close(trapezoid);
    if (isAbove(m_map[trapezoid].top, top)) {
        const uint32_t lower = m_map.Split(trapezoid, top);
        close(trapezoid);
        trapezoid = lower;
    }
    if (isAbove(bottom, m_map[trapezoid].bottom)) close(m_map.Split(trapezoid, bottom));
}

// A portal within one plane becomes a pair: it keeps its left side, and a copy takes the right one.
Result<void> CPathBuilder::SplitDualSided(size_t index) {
    PathBuildPortal& portal = m_portals[index];
    const uint32_t first = portal.trapezoids[SIDE_RIGHT][0];
    const Coord2d place = {m_map.GetX(first, SIDE_LEFT, m_map[first].top), m_map[first].top.y};
    if (portal.def.pairMap != m_plane)
        return Fail("Failure: Dual-sided portal singleton at (%f, %f)", place.x, place.y);
    if (m_portals.Count() == PATH_NO_PORTAL)
        return Fail("Failure: Too many portals at (%f, %f)", place.x, place.y);

    PathBuildPortal copy = {portal.def, {}};
    copy.trapezoids[SIDE_RIGHT] = std::exchange(portal.trapezoids[SIDE_RIGHT], {});
    if (portal.def.sides == PATH_PORTAL_SIDE_LEFT) copy.def.sides = PATH_PORTAL_NO_SEARCH;
    if (portal.def.sides == PATH_PORTAL_SIDE_RIGHT) portal.def.sides = PATH_PORTAL_NO_SEARCH;
    for (const uint32_t trapezoid : copy.trapezoids[SIDE_RIGHT])
        m_map[trapezoid].portals[SIDE_LEFT] = uint16_t(m_portals.Count());
    m_portals.Add(std::move(copy));
    return {};
}

// From the highest down to the first gap.
TArray<uint32_t> CPathBuilder::TakeColumn(const PathBuildPortal& portal, EPathSide side) {
    TArray<uint32_t> column = portal.trapezoids[side];
    std::ranges::sort(column, PathIsAbove, [&](uint32_t trapezoid) { return m_map[trapezoid].top; });
    const auto gap = std::ranges::adjacent_find(column, [&](uint32_t upper, uint32_t lower) {
        return std::abs(m_map[upper].bottom.y - m_map[lower].top.y) > PATH_TOLERANCE;
    });
    if (gap != column.end()) column.SetCount(gap - column.begin() + 1);
    return column;
}

void CPathBuilder::EnterExtent(const PathPortalDef& def, EPathSide side, std::span<const uint32_t> column) {
    const auto getEnd = [&](uint32_t trapezoid, Coord2d through) {
        return Coord2d{m_map.GetX(trapezoid, PathOtherSide(side), through), through.y};
    };
    m_extents[{m_plane, def.id}] = {getEnd(column.front(), m_map[column.front()].top),
                                    getEnd(column.back(), m_map[column.back()].bottom)};
}

void CPathBuilder::ListTrapezoids() {
    for (const PathPortalDef& def : m_outlines.portals) m_portals.Add({def, {}});
    // The parts that clipping cuts off are added at the end, and have their turn there.
    for (uint32_t trapezoid = 0; trapezoid < m_map.Count(); ++trapezoid)
        for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT})
            if (m_map[trapezoid].isInUse && m_map[trapezoid].portals[side] != PATH_NO_PORTAL)
                ClipToPartner(trapezoid, side);
    for (uint32_t trapezoid = 0; trapezoid < m_map.Count(); ++trapezoid)
        for (const EPathSide side : {SIDE_LEFT, SIDE_RIGHT})
            if (const uint16_t portal = m_map[trapezoid].portals[side];
                m_map[trapezoid].isInUse && portal != PATH_NO_PORTAL)
                m_portals[portal].trapezoids[PathOtherSide(side)].Add(trapezoid);
}

Result<PathMapRecords> CPathBuilder::AttachPortals() {
    constexpr size_t MAX_TRAPEZOIDS = 1024;  // beside one portal
    ListTrapezoids();
    TArray<PathPortalRecord> portals;
    TArray<uint32_t> list;
    for (size_t index = 0; index < m_portals.Count(); ++index) {
        const EPathSide side = m_portals[index].trapezoids[SIDE_LEFT].IsEmpty() ? SIDE_RIGHT : SIDE_LEFT;
        if (side == SIDE_LEFT && !m_portals[index].trapezoids[SIDE_RIGHT].IsEmpty())
            TRY(SplitDualSided(index));
        const PathPortalDef& def = m_portals[index].def;
        const TArray<uint32_t> column = TakeColumn(m_portals[index], side);
        if (column.Count() >= MAX_TRAPEZOIDS || list.Count() + column.Count() > UINT16_MAX) {
            const PathSpan place = m_map.GetTop(column[0]);
            return Fail("Failure: Too many trapezoids beside portals at (%f, %f)", place.xLeft, place.y);
        }
        if (!column.IsEmpty() && def.pairMap != m_plane) EnterExtent(def, side, column);
        portals.Add({uint16_t(column.Count()), uint16_t(list.Count()), def.pairMap, def.id, def.sides});
        list.Append(column);
    }

    PathMapRecords records = TRY(m_map.GetRecords(list));
    records.portals = std::move(portals);
    records.seedPoints = m_outlines.seedPoints;
    return records;
}

}  // namespace

Result<PathMapRecords> PathBuildMap(uint16_t plane, const PathOutlines& outlines, PathPortalExtents& extents,
                                    MsProgress& progress) {
    CPathBuilder builder(plane, outlines, extents);
    PathMapRecords records;
    const auto attach = [&]() -> Result<void> {
        records = TRY(builder.AttachPortals());
        return {};
    };
    TRY(progress.RunSteps(
        {{0.8f, [&] { return builder.Insert(); }}, {0.1f, [&] { return builder.Clean(); }}, {0.1f, attach}}));
    return records;
}
