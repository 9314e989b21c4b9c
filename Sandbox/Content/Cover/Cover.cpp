// The habitats: where each one is, and what grows there. The first habitats get the first choice of
// positions.
#include "Sandbox/Content/Cover/Cover.h"

#include "Engine/Map/Zones/Data/ZnPopulator.h"
#include "Sandbox/Content/Cover/CoverFiles.h"
#include "Sandbox/Content/Cover/CoverTrace.h"
#include "Sandbox/Content/Cover/CoverWriter.h"
#include "Sandbox/Content/Paint/NoiseField.h"

namespace {

// The radii that assign a layer to each level.
constexpr float TUFT = 2, HERB = 12, SHRUB = 36, SAPLING = 56, TREE = 80;
constexpr float THICK = 12;  // a density with few gaps
constexpr uint32_t ON_SWARD = ZN_PLACE_ALONG_SLOPE | ZN_PLACE_ONLY_FERTILE | ZN_PLACE_NO_OBSTACLE;
constexpr uint32_t UNDERFOOT = ZN_PLACE_ALONG_SLOPE | ZN_PLACE_NO_OBSTACLE;

// The functions return roughly how far a position is inside something, in units; negative outside.
class CSite {
public:
    CSite(const Land& land, const CoverPlan& plan, Coord2f at) : m_land(land), m_plan(plan), m_at(at) {}

    float Above(float height) const { return 4 * (m_land.GetHeight(m_at) - height); }
    float Flatter(float slope) const { return 1000 * (slope - m_land.Sample(m_land.slope, m_at)); }
    float Wetter(float wetness) const { return 1000 * (m_land.Sample(m_land.wetness, m_at) - wetness); }
    float Wooded() const {
        return std::max(-m_land.Sample(m_land.woodDistance, m_at), Within(m_plan.groves)) +
               Patch(600, 0, 1) / 2;
    }
    float Trodden(float distance) const {
        return distance -
               std::min(m_land.Sample(m_land.roadDistance, m_at), m_land.Sample(m_land.plotDistance, m_at));
    }
    float BelowTreeLine() const { return -Above(m_plan.treeLine) + 4 * Patch(1500, 0, 2); }
    // Patches of about this size. They get rarer as `limit` approaches 1.
    float Patch(float size, float limit, uint32_t kind) const {
        return size / 2 * (NoiseFieldLayered(m_at * (1 / size), 100 * m_plan.seed + 10 * kind, 2) - limit);
    }
    // Whether the position is on one of the tiles.
    float On(std::initializer_list<ELandTile> tiles) const {
        const uint8_t tile = m_land.ground.tileIds[MapGetCellClamped(
            m_land.ground.mapRect, m_at + Coord2f{XY_DIST, -XY_DIST} * 0.5f, XY_DIST)];
        return std::ranges::count(tiles, tile) ? XY_DIST : -XY_DIST;
    }

    // Plants near a zone's edge can be up to a cell outside it.
    float Sown() const { return -Within(m_plan.bare) - XY_DIST; }
    float Wild() const { return std::min({Sown(), -Within(m_plan.clearings) - XY_DIST, -Trodden(170)}); }

private:
    float Within(std::span<const LandKnot> discs) const {
        float depth = -LAND_FAR;
        for (const LandKnot& disc : discs) depth = std::max(depth, disc.radius - MathLength(m_at - disc.at));
        return depth;
    }

    const Land& m_land;
    const CoverPlan& m_plan;
    const Coord2f m_at;
};

struct Habitat {
    float (*lies)(const CSite& site);
    TArray<ZoneLayerDesc> layers;
};

ZoneLayerDesc Tufts(float density, uint32_t flags, TArray<ZoneChoiceDesc> choices,
                    EZnPattern pattern = ZN_PATTERN_SCATTERED) {
    return {TUFT, density, 0, pattern, flags, std::move(choices)};
}
ZoneLayerDesc Props(float radius, float density, TArray<ZoneChoiceDesc> choices,
                    EZnPattern pattern = ZN_PATTERN_SCATTERED) {
    return {radius, density, radius < SAPLING ? 0.35f : 0.22f, pattern, 0, std::move(choices)};
}
constexpr ZoneChoiceDesc Lying(FileId model, float weight = 1) {
    return {model, weight, ZN_PLACE_ALONG_SLOPE};
}

TArray<Habitat> GetStandingHabitats() {
    using Site = const CSite&;
    return {
        // Woods, and the thickets at their edges.
        {[](Site at) {
             return std::min({at.Wild(), at.Wooded() + 150, at.Flatter(0.9f)});
         },
         {Props(TREE, THICK, {{COVER_OAK, 4}, {COVER_FIR}}),
          Props(SAPLING, 2.2f, {{COVER_BIRCH, 3}, {COVER_YOUNG_OAK, 3}, {COVER_YOUNG_FIR, 2}}),
          Props(SHRUB, 0.16f, {Lying(COVER_BUSH, 3), Lying(COVER_BOULDER)})}},
        {[](Site at) {
             return std::min({at.Wild(), at.Wooded() + 600, -at.Wooded(), at.Flatter(0.7f)});
         },
         {Props(SAPLING, 0.5f, {{COVER_BIRCH}}),
          Props(SHRUB, 0.5f, {Lying(COVER_BUSH, 4), Lying(COVER_BROOM)}, ZN_PATTERN_PATCHES)}},
        // Groups of firs at the foot of the mountains.
        {[](Site at) {
             return std::min({at.Wild(), at.Above(480) + at.Patch(2400, 0, 3), at.BelowTreeLine(),
                              at.Flatter(0.95f), at.Patch(2200, -0.1f, 4)});
         },
         {Props(TREE, 4, {{COVER_FIR}}), Props(SAPLING, 3, {{COVER_YOUNG_FIR}})}},
        // Small groups and single plants in the open.
        {[](Site at) {
             return std::min(
                 {at.Wild(), at.Above(60), at.BelowTreeLine(), at.Flatter(0.45f), at.Patch(1900, 0.36f, 5)});
         },
         {Props(TREE, 2, {{COVER_OAK}}), Props(SAPLING, 1, {{COVER_BIRCH, 2}, {COVER_YOUNG_OAK}}),
          Props(SHRUB, 0.4f, {Lying(COVER_BUSH, 2), Lying(COVER_BROOM)})}},
        {[](Site at) {
             return std::min({at.Wild(), at.BelowTreeLine(), at.Flatter(0.75f)});
         },
         {Props(SHRUB, 0.035f,
                {Lying(COVER_BUSH, 2),
                 Lying(COVER_BROOM, 2),
                 Lying(COVER_BOULDER, 3),
                 {COVER_CRAG, 1, ZN_PLACE_LEANING}},
                ZN_PATTERN_RARE_PATCHES)}},
    };
}

TArray<Habitat> GetLowHabitats() {
    using Site = const CSite&;
    const auto flowers = [](ECoverModel most, ECoverModel some) {
        return TArray<ZoneLayerDesc>{Tufts(1.1f, ON_SWARD, {{most, 5}, {some}})};
    };
    return {
        // At the water.
        {[](Site at) {
             return std::min({at.Wild(), 3 * at.Above(-42), -3 * at.Above(12), at.Patch(1300, 0.12f, 6)});
         },
         {Tufts(2.5f, ZN_PLACE_ANY_HEIGHT | ZN_PLACE_NO_OBSTACLE, {{COVER_REEDS}})}},
        {[](Site at) {
             return std::min({at.Wild(), at.Above(-130), -at.Above(-30), at.Patch(1300, 0.14f, 6)});
         },
         {Tufts(0.8f, ZN_PLACE_AFLOAT | ZN_PLACE_NO_OBSTACLE, {{COVER_LILIES}}, ZN_PATTERN_PATCHES)}},
        // Under the trees.
        {[](Site at) {
             return std::min({at.Sown(), at.Wooded() + 100, -at.Trodden(80), at.Flatter(0.8f)});
         },
         {Props(HERB, 0.7f, {{COVER_FERN, 9, ZN_PLACE_LEANING}, Lying(COVER_STONES)}, ZN_PATTERN_PATCHES),
          Tufts(0.7f, UNDERFOOT, {{COVER_BLUEBELLS}}, ZN_PATTERN_DRIFTS),
          Tufts(0.6f, UNDERFOOT, {{COVER_GRASS}})}},
        // Patches of flowers and tall grass.
        {[](Site at) {
             return std::min({at.Sown(), at.On({LAND_TILE_MEADOW}), at.Patch(900, 0, 7)});
         },
         flowers(COVER_DAISIES, COVER_BUTTERCUPS)},
        {[](Site at) {
             return std::min({at.Sown(), at.On({LAND_TILE_MEADOW}), -at.Patch(900, -0.1f, 7)});
         },
         flowers(COVER_BUTTERCUPS, COVER_DAISIES)},
        {[](Site at) {
             return std::min({at.Sown(), -at.Wooded(), -at.Wetter(0.45f), at.Patch(1100, 0.33f, 8)});
         },
         flowers(COVER_POPPIES, COVER_DAISIES)},
        {[](Site at) {
             return std::min(
                 {at.Sown(), -at.Wooded(), -at.Trodden(300), at.Wetter(0.5f) + at.Patch(700, 0, 9)});
         },
         {Tufts(2, ON_SWARD, {{COVER_TALL_GRASS}})}},
        {[](Site at) {
             return std::min({at.Sown(), -at.Wooded(), at.Flatter(0.8f)});
         },
         {Tufts(THICK, ON_SWARD,
                {{COVER_GRASS, 40}, {COVER_TALL_GRASS, 3}, {COVER_DRY_GRASS, 4}, {COVER_DAISIES}}),
          Props(HERB, 0.02f, {Lying(COVER_STONES)})}},
        // Verges, dunes and heath.
        {[](Site at) {
             return std::min({at.Sown(),
                              at.On({LAND_TILE_WORN, LAND_TILE_HEATH, LAND_TILE_DRY_GRASS, LAND_TILE_GRASS,
                                     LAND_TILE_MEADOW, LAND_TILE_LUSH_GRASS}),
                              at.Flatter(0.7f), std::max(at.Trodden(420), -at.Above(90))});
         },
         {Tufts(1.3f, UNDERFOOT, {{COVER_DRY_GRASS, 3}, {COVER_GRASS}}),
          Props(HERB, 0.08f, {Lying(COVER_STONES)})}},
    };
}

TArray<TerrainCaster> GetCasters(const ZonesDesc& zones, const TrnGround& ground) {
    const ZnData data = *ZonesConvert(zones, ground.mapRect);
    TArray<TerrainCaster> casters;
    for (const auto& [model, prop, radius] : ZnQueryPlacements(
             data, ground, [](const FilePath&) { return ZnModelInfo(); }, ZnGetLevel(SHRUB), false))
        for (const auto getCasters : {CoverGetTreeCasters, CoverGetStoneCasters})
            for (const TerrainCaster& caster : getCasters(model.GetFileId()))
                casters.Add({caster.shape, prop.Xy(), caster.halfSize * prop.scale,
                             caster.bottom * prop.scale, caster.top * prop.scale});
    return casters;
}

}  // namespace

Cover CoverMake(const Land& land, const CoverPlan& plan) {
    ZonesDesc zones;
    for (FileId tuft = COVER_GRASS; tuft <= COVER_LILIES; ++tuft)
        zones.textureDims[tuft] = CoverGetTuftDims(tuft);
    for (const TArray<Habitat>& habitats : {GetStandingHabitats(), GetLowHabitats()})
        for (const Habitat& habitat : habitats) {
            const uint32_t def = zones.AddDef(habitat.layers);
            const auto field = [&](Coord2f at) { return habitat.lies(CSite(land, plan, at)); };
            // Different seeds, since otherwise all habitats would choose the same slots.
            for (CoverPolygon& polygon : CoverTrace(land.ground.mapRect, field))
                zones.zones.Add({def, std::move(polygon), uint8_t(plan.seed + 37 * def)});
        }
    return {ZonesWrite(zones), ZonesGetFiles(zones), GetCasters(zones, land.ground)};
}

void CoverListFiles(CCatalog& catalog) {
    CoverListTufts(catalog);
    CoverListTrees(catalog);
    CoverListStones(catalog);
}
