#include "Sandbox/Content/Chart/ChartPlace.h"

#include <map>

#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Places/PlaceMaps.h"
#include "Sandbox/Content/Props/Props.h"

namespace {

constexpr uint32_t CLAY = 0xCB6B42, OLD_CLAY = 0xAE5740, SLATE = 0x5F7F8C, VERDIGRIS = 0x4FA08C,
                   STRAW = 0xD2B266;
constexpr uint32_t STONE = 0xCFC3AC, WOOD = 0x96744E, MARBLE = 0xE6E0D2;

// A prop's colours from above: for its highest caster, and for those below.
struct Look {
    FileId first;
    uint32_t forms;
    uint32_t top, body;
};
constexpr Look LOOKS[] = {
    {PROP_HOUSE, 2, CLAY, STONE},         {PROP_HOUSE + 2, 2, SLATE, STONE},
    {PROP_HOUSE + 4, 1, OLD_CLAY, STONE}, {PROP_HOUSE + 5, 3, CLAY, STONE},
    {PROP_COTTAGE, 2, STRAW, STONE},      {PROP_BARN, 1, OLD_CLAY, WOOD},
    {PROP_HALL, 1, VERDIGRIS, STONE},     {PROP_BELL_TOWER, 1, VERDIGRIS, STONE},
    {PROP_WINDMILL, 1, OLD_CLAY, MARBLE}, {PROP_KILN, 1, 0x8A5644, 0xA8684E},
    {PROP_FORGE, 1, SLATE, STONE},        {PROP_TOWER, 1, CLAY, STONE},
    {PROP_STAND, 1, 0xC9503C, WOOD},      {PROP_STALL, 3, 0xD8583E, WOOD},
    {PROP_ROTUNDA, 8, MARBLE, MARBLE},    {PROP_OAK, 3, 0x5E8E38, WOOD},
    {PROP_BIRCH, 2, 0x95B450, WOOD},      {PROP_FIR, 2, 0x3F6B49, WOOD},
    {PROP_CHERRY, 1, 0xEBA9BE, WOOD},     {PROP_BUSH, 2, 0x6C9440, 0x6C9440},
    {PROP_ROCK, 4, 0x98907F, 0x98907F},   {PROP_HAYSTACK, 1, STRAW, STRAW},
    {PROP_FENCE, 1, WOOD, WOOD},
};

// Floors that cast no shadow.
struct Floor {
    FileId model;
    bool isRound;
    Coord2f at, halfSize;
    uint32_t color, inlay;
};
constexpr Floor FLOORS[] = {
    {PROP_MOSAIC, true, {}, {PROP_MOSAIC_RADIUS, PROP_MOSAIC_RADIUS}, 0x3F8E92, 0xE9D6A4},
    {PROP_ROTUNDA, true, {}, {500, 500}, 0xD9D2C0, 0x5E9C9A},
    {PROP_BRIDGE, false, {}, {125, PROP_BRIDGE_LENGTH / 2}, 0xDCCFB4, 0xC4B596},
    {PROP_TERRACE, false, {0, PROP_TERRACE_DEPTH / 2}, {400, PROP_TERRACE_DEPTH / 2}, 0xD8CDB6, 0xC4B596},
    {PROP_JETTY, false, {0, 360}, {70, 360}, WOOD, WOOD},
    {PROP_CROP, false, {}, {PROP_CROP_LENGTH / 2, 52}, 0xA3AE4C, 0x8C9A40},
    {PROP_CROP + 1, false, {}, {PROP_CROP_LENGTH / 2, 52}, 0xD9BC58, 0xC4A648},
};

constexpr float SMALLEST = 24;         // smaller things aren't painted
constexpr float SHADOW_LENGTH = 0.5f;  // per unit of height

class CPlacePainter {
public:
    // `corner` is relative to the place's corner.
    CPlacePainter(const MapDesc& map, Coord2f corner, float density, CCanvas& canvas)
        : m_map(map), m_canvas(canvas), m_corner(corner), m_density(density) {}

    // Beyond the edge, the ground slopes down to the open land, and is lit accordingly.
    void PaintGround(const CChartLand& land, Coord2f origin) {
        const CChartGround ground(m_map.ground, 1);
        ForEachTexel(GetWhole(), [&](Coord2f at, PaintTexel& texel) {
            const float beyond = GetBeyond(at), hold = GetHold(at, beyond);
            texel.alpha = PaintStep(CHART_PLACE_MARGIN, 0.5f * CHART_PLACE_MARGIN, beyond);
            if (texel.alpha <= 0) return;
            ChartSpot spot = ground.Look(at);
            if (hold < 1) {
                const ChartSpot open = land.Look(origin + at);
                const auto getHold = [&](Coord2f step) { return GetHold(at + step, GetBeyond(at + step)); };
                const Coord2f fall = Coord2f{getHold({0.5f, 0}) - getHold({-0.5f, 0}),
                                             getHold({0, 0.5f}) - getHold({0, -0.5f})} *
                                     ((spot.height - open.height) / XY_DIST);
                spot.slope = open.slope + (spot.slope - open.slope) * hold + fall;
                spot.height = PaintMix(open.height, spot.height, hold);
                const float cover = PaintStep(0.15f, 0.4f, hold);
                spot.color = PaintMix(open.color, spot.color, cover);
                spot.wood = PaintMix(open.wood, spot.wood, cover);
            }
            texel.color = ChartShade(spot, origin + at);
        });
    }

    void PaintProps() {
        TArray<const MapPropDesc*> props;
        for (const MapPropDesc& prop : m_map.props) props.Add(&prop);
        for (const MapPropDesc* prop : props)
            for (const Floor& floor : FLOORS)
                if (floor.model == prop->model) PaintFloor(*prop, floor);
        for (const MapPropDesc* prop : props)
            for (const TerrainCaster& caster : GetCasters(prop->model)) PaintShadow(*prop, caster);
        // Higher things cover lower ones.
        TArray<std::pair<const MapPropDesc*, const TerrainCaster*>> casters;
        for (const MapPropDesc* prop : props)
            for (const TerrainCaster& caster : GetCasters(prop->model)) casters.Add({prop, &caster});
        std::ranges::stable_sort(casters, {}, [](const auto& entry) {
            return entry.second->top * entry.first->scale - entry.first->position.z;
        });
        for (const auto& [prop, caster] : casters) PaintCaster(*prop, *caster);
        ForEachTexel(GetWhole(), [](Coord2f, PaintTexel& texel) {
            texel.color = PaintLit(texel.color, -0.45f * std::exchange(texel.height, 0));
        });
    }

private:
    // The distance outside the place, which has rounded corners. Negative inside.
    float GetBeyond(Coord2f at) const {
        const Coord2f half = Coord2f{float(m_map.ground.dims.x), float(m_map.ground.dims.y)} * 0.5f;
        const float corner = 0.6f * std::min(half.x, half.y);
        const Coord2f offset = {std::abs(at.x - half.x) - half.x + corner,
                                std::abs(at.y - half.y) - half.y + corner};
        return MathLength(Coord2f{std::max(offset.x, 0.0f), std::max(offset.y, 0.0f)}) +
               std::min(std::max(offset.x, offset.y), 0.0f) - corner;
    }

    // The weight of the place's own ground, from 0 to 1.
    float GetHold(Coord2f at, float beyond) const {
        const auto size = float(m_map.ground.dims.x);
        return PaintStep(-0.02f * size, -0.12f * size,
                         beyond + 0.05f * size * NoiseFieldLayered(at * (9 / size), 81, 3));
    }

    struct Shape {
        Coord2f at, halfSize;  // in tiles
        float turnRadians = 0;
        bool isRound = false;
    };

    Coord2f GetTile(Coord2f inWorld) const {
        const RectF& rect = m_map.ground.mapRect;
        return {(inWorld.x - rect.x0) / XY_DIST, (rect.y1 - inWorld.y) / XY_DIST};
    }

    Shape GetShape(const MapPropDesc& prop, Coord2f at, Coord2f halfSize, float turn, bool isRound) const {
        const float c = std::cos(prop.turnRadians), s = std::sin(prop.turnRadians);
        const Coord2f offset = Coord2f{at.x * c - at.y * s, at.x * s + at.y * c} * prop.scale;
        return {GetTile(Coord2f{prop.position.x, prop.position.y} + offset),
                halfSize * (prop.scale / XY_DIST), prop.turnRadians + turn, isRound};
    }

    Shape GetShape(const MapPropDesc& prop, const TerrainCaster& caster) const {
        const bool isRound = caster.shape != TERRAIN_CASTER_BOX && caster.shape != TERRAIN_CASTER_ROOF;
        return GetShape(prop, caster.at, caster.halfSize, caster.turnRadians, isRound);
    }

    std::span<const TerrainCaster> GetCasters(FileId model) {
        const auto found = m_outlines.find(model);
        const PropOutline& outline =
            found != m_outlines.end() ? found->second : m_outlines[model] = PropGetOutline(model);
        return outline.casters;
    }

    RectI GetWhole() const { return {0, 0, int32_t(m_canvas.GetDims().x), int32_t(m_canvas.GetDims().y)}; }
    RectI GetTexels(const Shape& shape) const {
        const float reach = MathLength(shape.halfSize) + 1 / m_density;
        const Coord2f first = (shape.at - Coord2f{reach, reach} - m_corner) * m_density,
                      last = (shape.at + Coord2f{reach, reach} - m_corner) * m_density;
        return MathRectIntersect(GetWhole(), RectI{MathFloorToInt(first.x), MathFloorToInt(first.y),
                                                   MathCeilToInt(last.x), MathCeilToInt(last.y)});
    }

    // Calls paint(position, texel).
    template <class Paint>
    void ForEachTexel(const RectI& texels, Paint&& paint) {
        MapForEachCell(texels, [&](Coord2i texel) {
            const Coord2f middle = {float(texel.x) + 0.5f, float(texel.y) + 0.5f};
            paint(m_corner + middle * (1 / m_density), m_canvas.At(texel.x, texel.y));
        });
    }

    // Calls paint(position in the shape from -1 to 1, share of the texel that it covers, texel).
    template <class Paint>
    void ForEachInside(const Shape& shape, Paint&& paint) {
        const float c = std::cos(shape.turnRadians), s = std::sin(shape.turnRadians);
        ForEachTexel(GetTexels(shape), [&](Coord2f at, PaintTexel& texel) {
            const Coord2f offset = at - shape.at;  // y points south from here on
            const Coord2f own = {offset.x * c - offset.y * s, -offset.x * s - offset.y * c};
            const Coord2f inside = {own.x / shape.halfSize.x, own.y / shape.halfSize.y};
            const float beyond = shape.isRound ? MathLength(own) - shape.halfSize.x
                                               : std::max(std::abs(own.x) - shape.halfSize.x,
                                                          std::abs(own.y) - shape.halfSize.y);
            const float cover = std::clamp(0.5f - beyond * m_density, 0.0f, 1.0f);
            if (cover > 0) paint(inside, cover, texel);
        });
    }

    static bool IsSpeck(const TerrainCaster& caster) {
        return std::max(caster.halfSize.x, caster.halfSize.y) < SMALLEST;
    }

    void PaintFloor(const MapPropDesc& prop, const Floor& floor) {
        ForEachInside(GetShape(prop, floor.at, floor.halfSize, 0, floor.isRound), [&](Coord2f inside,
                                                                                      float cover,
                                                                                      PaintTexel& texel) {
            const float ring = floor.isRound ? std::cos(9 * MathLength(inside)) : std::cos(9 * inside.x);
            texel.color = PaintMix(
                texel.color,
                PaintMix(PaintRgb(floor.color), PaintRgb(floor.inlay), PaintStep(-0.2f, 0.2f, ring)), cover);
        });
    }

    void PaintShadow(const MapPropDesc& prop, const TerrainCaster& caster) {
        if (IsSpeck(caster)) return;
        constexpr int32_t STEPS = 3;
        const float length = std::min(caster.top * prop.scale, 600.0f) * SHADOW_LENGTH / XY_DIST;
        Shape shape = GetShape(prop, caster);
        for (int32_t step = 0; step < STEPS; ++step) {
            shape.at -= CHART_LIGHT * (length / STEPS);
            // Overlapping shadows don't get darker.
            ForEachInside(shape, [&](Coord2f, float cover, PaintTexel& texel) {
                texel.height = std::max(texel.height, cover);
            });
        }
    }

    void PaintCaster(const MapPropDesc& prop, const TerrainCaster& caster) {
        if (IsSpeck(caster)) return;
        const std::span casters = GetCasters(prop.model);
        const bool isTop = std::ranges::max(casters, {}, &TerrainCaster::top).top == caster.top;
        uint32_t rgb = STONE;
        for (const Look& look : LOOKS)
            if (prop.model - look.first < look.forms) rgb = isTop ? look.top : look.body;
        const float chance = NoiseHash(int32_t(prop.position.x), int32_t(prop.position.y), 83);
        const PaintColor color = PaintRgb(rgb) * (0.93f + 0.14f * chance);
        const Shape shape = GetShape(prop, caster);
        // The direction across the shape, towards the south.
        const Coord2f across = {std::sin(shape.turnRadians), std::cos(shape.turnRadians)};
        const float southLight = MathDot(across, CHART_LIGHT);
        ForEachInside(shape, [&](Coord2f inside, float cover, PaintTexel& texel) {
            float light = 0;
            if (caster.shape == TERRAIN_CASTER_ROOF)
                light = inside.y < 0 ? 0.5f * southLight : -0.5f * southLight;
            else if (caster.shape == TERRAIN_CASTER_CONE || caster.shape == TERRAIN_CASTER_CROWN) {
                const Coord2f out = {
                    inside.x * std::cos(shape.turnRadians) - inside.y * std::sin(shape.turnRadians),
                    -inside.x * std::sin(shape.turnRadians) - inside.y * std::cos(shape.turnRadians)};
                light = 0.7f * MathDot(out, CHART_LIGHT) - 0.35f * MathLengthSq(out) + 0.15f;
            }
            texel.color = PaintMix(texel.color, PaintLit(color, light), cover);
            texel.height *= 1 - cover;  // removes shadows below it
        });
    }

    const MapDesc& m_map;
    CCanvas& m_canvas;
    const Coord2f m_corner;
    const float m_density;
    std::map<FileId, PropOutline> m_outlines;
};

}  // namespace

void ChartPaintPlace(const ChartSite& site, const CChartLand& land, Coord2f corner, float density,
                     CCanvas& canvas) {
    const RectF rect = ChartGetRect(site.rect);
    const Coord2f origin = {rect.x0, rect.y0};
    CPlacePainter painter(PlaceGetMap(site.place), corner - origin, density, canvas);
    painter.PaintGround(land, origin);
    painter.PaintProps();
}
