#include "Engine/Map/Sight/Sight.h"

namespace {

class CQuery {
public:
    CQuery(StSight& sight, const Coord3f& start, const Coord3f& end, uint32_t flags, float radius)
        : m_sight(sight),
          m_data(*sight.data),
          m_start(start),
          m_end(end),
          m_categories((flags ? flags : ST_FLAG_SIGHT) & (ST_FLAG_CAMERA | ST_FLAG_SIGHT)),
          m_radius(radius),
          m_reach(ROUNDING + (radius > 0 ? radius * m_data.growth : 0)) {}

    std::optional<float> Run() {
        Walk(m_data.nodes[0], true, 0, 1);
        return m_nearest < 1 ? std::optional(m_nearest) : std::nullopt;
    }

private:
    static constexpr float ROUNDING = 0.05f;

    // With the piece of the segment between two fractions. The nearer child goes first, so that a hit there
    // spares the other.
    void Walk(const StNode& node, bool splitsX, float from, float to) {
        for (const uint32_t placement : std::span(m_data.listed).subspan(node.first, node.count))
            Test(placement);
        const float offset = (splitsX ? m_start.x : m_start.y) - node.split;
        const float speed = splitsX ? m_end.x - m_start.x : m_end.y - m_start.y;
        const bool startsHigh = speed < 0;
        // How far the start is beyond the split, as the segment runs, and when it comes near and has passed
        // it.
        const float beyond = startsHigh ? -offset : offset, pace = std::abs(speed);
        if (const uint32_t near = node.children[startsHigh]; near && beyond + pace * from <= m_reach)
            Walk(m_data.nodes[near], !splitsX, from,
                 beyond + pace * to <= m_reach ? to : (m_reach - beyond) / pace);
        to = std::min(to, m_nearest);
        if (const uint32_t far = node.children[!startsHigh];
            far && from <= to && beyond + pace * to >= -m_reach)
            Walk(m_data.nodes[far], !splitsX,
                 beyond + pace * from >= -m_reach ? from : (-m_reach - beyond) / pace, to);
    }

    void Test(uint32_t index) {
        if (std::exchange(m_sight.queryStamps[index], m_sight.queryCount) == m_sight.queryCount) return;
        const StPlacement& placement = m_data.placements[index];
        const uint32_t state = m_sight.placementStates[index];
        const uint32_t otherStates = (state == 1 ? 0 : ST_FLAG_STATE_1) | (state == 2 ? 0 : ST_FLAG_STATE_2);
        const Coord3f start = placement.worldToModel.Apply(m_start),
                      end = placement.worldToModel.Apply(m_end);
        for (const StSolid& solid : m_data.models[placement.model])
            if (solid.flags & m_categories && !(solid.flags & otherStates))
                m_nearest = std::min(m_nearest, StIntersect(solid, start, end, m_radius).value_or(1));
    }

    StSight& m_sight;
    const StData& m_data;
    Coord3f m_start, m_end;
    uint32_t m_categories;
    float m_radius, m_reach;
    float m_nearest = 1;
};

}  // namespace

StSight::StSight(std::shared_ptr<const StData> staticData) : data(std::move(staticData)) {
    placementStates.SetCount(data->placements.Count());
    queryStamps.SetCount(data->placements.Count());
}

StSight StCreateDefault() { return StSight(std::make_shared<StData>()); }

void StSetEnabled(StSight& sight, uint32_t key, uint32_t state) {
    const auto found = sight.data->placementsByKey.find(key);
    if (found != sight.data->placementsByKey.end()) sight.placementStates[found->second] = state;
}

std::optional<float> StQuery(StSight& sight, const Coord3f& start, const Coord3f& end, uint32_t flags,
                             float radius) {
    if (sight.data->nodes.IsEmpty() || !std::isfinite(MathLengthSq(start) + MathLengthSq(end) + radius))
        return {};
    if (!++sight.queryCount) {
        std::ranges::fill(sight.queryStamps, 0);
        sight.queryCount = 1;
    }
    return CQuery(sight, start, end, flags, radius).Run();
}

std::optional<float> StQueryWithTerrain(StSight& sight, const Coord3f& start, const Coord3f& end,
                                        uint32_t flags, float radius,
                                        const std::function<std::optional<float>()>& hitTerrain) {
    if (start == end) return {};
    const std::optional<float> solid = StQuery(sight, start, end, flags, radius);
    const std::optional<float> terrain = flags & ST_FLAG_TERRAIN ? hitTerrain() : std::nullopt;
    return terrain && (!solid || *terrain < *solid) ? terrain : solid;
}
