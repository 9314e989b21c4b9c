// Stored maps rely on every draw and every rounding here. What is worked out in doubles becomes a float once.
#include "Engine/Map/Zones/Data/ZnPopulator.h"

#include "Base/Rtl/Random.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Engine/Map/Zones/Data/ZnNoise.h"

namespace {

constexpr uint32_t TOP_LEVEL = ZONE_LEVEL_COUNT - 1;
constexpr int32_t RECENT_SIDE = 16;

// The corners and the side of the slots, in cells. The first reaches into the cell to the north, and the
// second into that to the east.
constexpr Coord2f SLOT_CORNERS[SLOTS_PER_CHUNK] = {
    {0.6f, 0.8f}, {0.8f, 0.2f}, {0.4f, 0.4f}, {0, 0.6f}, {0.2f, 0}};
constexpr float SLOT_SIDE = 0.4f;
enum ESlot : uint32_t { SLOT_NORTH, SLOT_EAST };

constexpr float SCALE_STEPS = 250, SCALE_STEP = 0.004f;

}  // namespace

// Fills one cell, layer after layer.
class CZnPopulator::CFiller {
public:
    CFiller(CZnPopulator& populator, uint32_t level, Cell& cell)
        : m_populator(populator), m_level(level), m_at(*cell.at), m_cell(cell) {}

    void Add(const ZnZone& zone, const ZnLayer& layer, EZnCoverage coverage) {
        m_random.Init(((uint32_t(m_at.x) << 4 ^ m_at.y) << 8 ^ m_level) << 12 ^ zone.seed);
        for (uint32_t slot = 0; slot < SLOTS_PER_CHUNK; ++slot) {
            if (m_cell.slots & 1 << slot || !DrawChance(zone, layer)) continue;
            const Coord2f at = DrawPlace(layer, slot);
            if (coverage == ZN_BOUNDARY && !zone.polygon.ContainsCircle(at, layer.radius)) continue;
            if (IsTaken(at, layer.radius) || layer.choices.IsEmpty()) continue;
            const ZnChoice& choice = DrawChoice(layer);
            if (!ZnSiteIsFit(m_populator.m_ground, at, layer.radius, zone.altitude, choice.flags)) continue;
            m_cell.props[MathBitCount(m_cell.slots)] = DrawProp(zone, layer, choice, at);
            m_cell.slots |= 1 << slot;
        }
    }

private:
    struct Disc {
        Coord2f center;
        float radius;
    };

    float DrawPattern(const ZnZone& zone, EZnPattern pattern) {
        const Coord2i point = {m_at.x ^ zone.seed, m_at.y ^ zone.seed};
        switch (pattern) {
            case ZN_PATTERN_SCATTERED: return m_random.GetFloat();
            case ZN_PATTERN_DRIFTS: return ZnNoise(point, 0.5f) + ZnNoise(point, 0.125f);
            case ZN_PATTERN_PATCHES: return ZnNoise(point, 0.5f) * 2;
            case ZN_PATTERN_RARE_PATCHES: return ZnNoise(point, 0.5f) * 2.5f;
            case ZN_PATTERN_ROWS: return 1;
            default: ASSERT_NO_CASE(pattern);
        }
    }

    bool DrawChance(const ZnZone& zone, const ZnLayer& layer) {
        const double value = DrawPattern(zone, layer.pattern);
        return value <= 1 && layer.density * value >= m_random.GetFloat();
    }

    Coord2f DrawPlace(const ZnLayer& layer, uint32_t slot) {
        const float size = ZnGetCellSize(m_level), room = size * SLOT_SIDE - 2 * layer.radius;
        const auto draw = [&](double corner, int32_t cell) {
            const double share = layer.pattern == ZN_PATTERN_ROWS ? 1 : m_random.GetFloat();
            return float(corner * size + size * float(cell) + float(share * room + layer.radius));
        };
        const float x = draw(SLOT_CORNERS[slot].x, m_at.x);
        return {x, draw(SLOT_CORNERS[slot].y, m_at.y)};
    }

    const ZnChoice& DrawChoice(const ZnLayer& layer) {
        const float share = m_random.GetFloat();
        return *std::find_if(layer.choices.begin(), layer.choices.end() - 1,
                             [&](const ZnChoice& choice) { return choice.cumulative >= share; });
    }

    ZnProp DrawProp(const ZnZone& zone, const ZnLayer& layer, const ZnChoice& choice, Coord2f at) {
        const TrnGround& ground = m_populator.m_ground;
        const float z =
            choice.flags & ZN_PLACE_AFLOAT ? zone.altitude : TrnQueryAltitude(ground, {at}).value_or(0);
        ZnProp prop = {&layer,
                       &choice,
                       {at.x, at.y, z},
                       ZnSiteGetAxes(ground, at, m_random.GetFloat() * (2 * MATH_PI), choice.flags)};
        if (m_level != ZONE_LEVEL_TUFTS && layer.scale != 0) {
            const double share = m_random.GetFloat() * (choice.flags & ZN_PLACE_NEVER_LARGER ? 1.0 : 2.0);
            prop.scale =
                float(MathRoundToInt(float((share - 1) * layer.scale + 1) * SCALE_STEPS)) * SCALE_STEP;
        }
        return prop;
    }

    bool IsTaken(Coord2f at, float radius) {
        if (!std::exchange(m_knowsCoarser, true)) FindCoarser();
        return std::ranges::any_of(std::span(m_coarser).first(m_coarserCount), [&](const Disc& disc) {
            const double x = at.x - disc.center.x, y = at.y - disc.center.y,
                         reach = double(disc.radius) + radius;
            return reach * reach > float(x * x + y * y);
        });
    }

    // Cells are halved towards the origin, so at negative coordinates the coarser one may be a neighbour of
    // that which holds this one.
    void FindCoarser() {
        const auto add = [&](const ZnProp& prop) {
            m_coarser[m_coarserCount++] = {prop.Xy(), prop.layer->radius};
        };
        Coord2i at = m_at;
        for (uint32_t level = m_level + 1; level <= TOP_LEVEL; ++level) {
            const bool isEast = at.x & 1, isNorth = at.y & 1;
            at = {at.x / 2, at.y / 2};
            std::ranges::for_each(m_populator.GetProps(level, at), add);
            if (isNorth) continue;
            // A neighbour's slot reaches into this quarter. Props stand in the order of their filling, so
            // with several layers this may be another one.
            const Cell& neighbor = m_populator.GetCell(level, at - (isEast ? Coord2i{0, 1} : Coord2i{1, 0}));
            const uint32_t slotBit = 1 << (isEast ? SLOT_NORTH : SLOT_EAST);
            if (neighbor.slots & slotBit) add(neighbor.props[MathBitCount(neighbor.slots & (slotBit - 1))]);
        }
    }

    CZnPopulator& m_populator;
    const uint32_t m_level;
    const Coord2i m_at;
    Cell& m_cell;
    CRandom m_random;

    bool m_knowsCoarser = false;
    std::array<Disc, TOP_LEVEL*(SLOTS_PER_CHUNK + 1)> m_coarser;
    size_t m_coarserCount = 0;
};

CZnPopulator::CZnPopulator(const ZnData& data, const TrnGround& ground)
    : m_data(data), m_ground(ground), m_filed(data.zones.Count()) {
    for (uint32_t level = 0; level < ZONE_LEVEL_COUNT; ++level) {
        m_levels[level].rect = ZnGetCells(data.mapRect, level);
        m_levels[level].recent.SetCount(RECENT_SIDE * RECENT_SIDE);
    }
    m_partition.Create(data.mapRect, 1 << TOP_LEVEL);
    for (size_t i = 0; i < m_filed.size(); ++i) {
        m_filed[i].zone = &data.zones[i];
        m_partition.UpdateRect(m_filed[i], data.zones[i].bounds);
    }
}

std::span<const ZnZone* const> CZnPopulator::FindZones(uint32_t level, Coord2i at) {
    auto& [rect, recent, zones] = m_levels[level];
    const Coord2i top = {(at.x - rect.x0) >> (TOP_LEVEL - level),
                         (rect.y1 - 1 - at.y) >> (TOP_LEVEL - level)};
    const RectF area = MapGetCellRect(m_data.mapRect, top, ZnGetCellSize(TOP_LEVEL));
    zones.Clear();
    m_partition.Visit({area.x0 + XY_DIST, area.y0 + XY_DIST, area.x1 - XY_DIST, area.y1 - XY_DIST},
                      [&](const Filed& filed) {
                          if (!m_data.defs[filed.zone->def][level].IsEmpty()) zones.Add(filed.zone);
                      });
    std::ranges::sort(zones);
    return zones;
}

const CZnPopulator::Cell& CZnPopulator::GetCell(uint32_t level, Coord2i at) {
    Cell& cell =
        m_levels[level].recent[(at.y & (RECENT_SIDE - 1)) * RECENT_SIDE + (at.x & (RECENT_SIDE - 1))];
    if (cell.at == at) return cell;
    cell.at = at;
    cell.slots = 0;
    if (!MathRectContains(m_levels[level].rect, at)) return cell;

    CFiller filler(*this, level, cell);
    for (const ZnZone* zone : FindZones(level, at))
        if (const EZnCoverage coverage = zone->raster.GetCoverage(m_data.rasters, level, at))
            for (const ZnLayer& layer : m_data.defs[zone->def][level]) filler.Add(*zone, layer, coverage);
    return cell;
}
