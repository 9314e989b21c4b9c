// Which tile lies where: by the plan, the slope, the height and the wetness. Noise frays every limit.
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

struct Site {
    float height, slope, wetness;
    float water, wood, trodden;  // distances
    // From about -1 to 1, in features of some thirty tiles, of eight and of two.
    float broad, patchy, fine;
    float flowers, strata;
};

std::optional<ELandTile> PickShore(const Site& site) {
    if (site.water > 1500) return {};
    if (site.height < -70 + 25 * site.patchy) return LAND_TILE_SILT;
    const bool isStony = site.slope > 0.14f + 0.03f * site.patchy;
    const float top = (isStony ? 30 : 36) + 10 * site.patchy + 3 * site.fine;
    if (site.height < top) return isStony ? LAND_TILE_PEBBLES : LAND_TILE_SAND;
    if (site.height < top + 9 + 7 * site.fine) return LAND_TILE_WORN;
    return {};
}

std::optional<ELandTile> PickMountain(const Site& site, float snowHeight) {
    const float altitude = (site.height + 260 * site.patchy + 900 * (site.wetness - 0.45f)) / snowHeight;
    if (altitude > 1 && site.slope < 0.75f + 1.6f * (altitude - 1) + 0.15f * site.fine) return LAND_TILE_SNOW;
    // The higher up, the less holds on to a slope.
    const float bareness = site.slope + 0.12f * site.patchy + 0.05f * site.fine +
                           0.6f * PaintStep(0.55f, 1, site.height / snowHeight);
    if (bareness > 0.92f)
        return site.strata + 1.2f * (site.wetness - 0.45f) > 0.1f ? LAND_TILE_DARK_ROCK : LAND_TILE_ROCK;
    if (bareness > 0.76f) return site.wetness > 0.72f ? LAND_TILE_PEBBLES : LAND_TILE_WORN;
    return {};
}

ELandTile PickGrowth(const Site& site) {
    if (site.trodden < 45 + 70 * site.patchy + 50 * site.fine) return LAND_TILE_WORN;
    const float wood = site.wood + 220 * site.patchy + 110 * site.fine;
    if (wood < 0) return LAND_TILE_FOREST;
    const float richness = site.wetness + 0.2f * site.broad + 0.17f * site.patchy + 0.07f * site.fine -
                           0.2f * site.slope + 0.4f * PaintStep(700, 0, wood);
    if (richness > 0.56f) return LAND_TILE_LUSH_GRASS;
    if (richness < 0.2f) return LAND_TILE_DRY_GRASS;
    return site.slope < 0.35f && site.flowers + 0.35f * site.fine > 0.3f ? LAND_TILE_MEADOW : LAND_TILE_GRASS;
}

Site GetSite(const Land& land, uint32_t seed, Coord2i sample, Coord2f at) {
    const auto noise = [&](float size, int layers) {
        return NoiseFieldLayered(at * (1 / size), seed += 10, layers);
    };
    const float height = -land.ground.heights[sample], broad = noise(3000, 2);
    return {.height = height,
            .slope = land.slope[sample],
            .wetness = land.wetness[sample],
            .water = land.waterDistance[sample],
            .wood = land.woodDistance[sample],
            .trodden = land.roadDistance[sample],
            .broad = broad,
            .patchy = noise(800, 2),
            .fine = noise(210, 1),
            .flowers = noise(1300, 2),
            .strata = NoiseField({(height + 220 * broad) / 330, (at.x + at.y) / 9000}, seed)};
}

void LayRoadsAndPlots(const LandPlan& plan, Land& land) {
    const auto lay = [&](Coord2f middle, float reach, ELandTile tile, auto&& getDistance) {
        const RectF area = {middle.x - reach, middle.y - reach, middle.x + reach, middle.y + reach};
        LandForEachSample(land.ground, area, [&](Coord2i sample, Coord2f at) {
            if (getDistance(at) <= 0 && land.ground.heights[sample] < 0) land.ground.tileIds[sample] = tile;
        });
    };
    for (size_t road = 0; road < plan.roads.Count(); ++road)
        for (const LandKnot& knot : land.roadCourses[road])
            lay(knot.at, knot.radius, plan.roads[road].tile,
                [&](Coord2f at) { return MathLength(at - knot.at) - knot.radius; });
    for (const LandPlot& plot : plan.plots)
        if (plot.tile)
            lay(plot.at, MathLength(plot.halfSize), *plot.tile,
                [&](Coord2f at) { return LandGetDistance(plot, at); });
}

// A square can show three layers. Where it would need more, its topmost tile gives way to the next; since
// tiles only ever sink, this comes to an end.
bool SimplifySquare(TTrnGrid<uint8_t>& ids, Coord2i square) {
    const std::array corners = {&ids[square], &ids[square + Coord2i{1, 0}], &ids[square + Coord2i{0, 1}],
                                &ids[square + Coord2i{1, 1}]};
    if (*corners[0] == *corners[1] && *corners[2] == *corners[3]) return false;
    std::array<uint8_t, LAND_TILES> cells{};
    for (size_t corner = 0; corner < corners.size(); ++corner) cells[*corners[corner]] |= 1 << corner;
    size_t layers = 0;
    uint8_t top = 0, next = 0;
    for (uint8_t tile = 0; tile < LAND_TILES; ++tile) {
        if (!cells[tile]) continue;
        layers += layers && TRN_CELLS[cells[tile]].second ? 2 : 1;
        next = std::exchange(top, tile);
    }
    if (layers <= TRN_LAYERS_MAX) return false;
    for (uint8_t* corner : corners)
        if (*corner == top) *corner = next;
    return true;
}

void KeepToThreeLayers(TTrnGrid<uint8_t>& ids) {
    for (bool isChanged = true; std::exchange(isChanged, false);) {
        ids.FillBorder();
        MapForEachCell({0, 0, ids.GetDims().x, ids.GetDims().y},
                       [&](Coord2i square) { isChanged |= SimplifySquare(ids, square); });
    }
}

}  // namespace

void LandPlaceTiles(const LandPlan& plan, Land& land) {
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f at) {
        const Site site = GetSite(land, plan.seed * 1000 + 500, sample, at);
        std::optional<ELandTile> tile = PickMountain(site, plan.snowHeight);
        if (!tile) tile = PickShore(site);
        land.ground.tileIds[sample] = tile ? *tile : PickGrowth(site);
    });
    LayRoadsAndPlots(plan, land);
    KeepToThreeLayers(land.ground.tileIds);
}
