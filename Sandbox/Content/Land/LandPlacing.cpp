// Chooses the tiles, from the plan, the slope, the height and the wetness. Noise makes the borders irregular.
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"
#include "Sandbox/Content/Land/LandSteps.h"

namespace {

struct Site {
    float height, slope, wetness;
    float sunniness;             // from -1 on a steep north face to 1 on a south face
    float bulge;                 // from -1 in a hollow to 1 on an edge
    float water, wood, trodden;  // distances
    // Noise from about -1 to 1, with features of about thirty, eight and two tiles.
    float broad, patchy, fine;
    float flowers, strata;
};

std::optional<ELandTile> PickShore(const Site& site) {
    if (site.water > 1500) return {};
    if (site.height < -70 + 25 * site.patchy) return LAND_TILE_SILT;
    const bool isStony = site.slope > 0.15f + 0.03f * site.patchy && site.water < 300;
    const float top = (isStony ? 24 : 36) + 9 * site.patchy + 3 * site.fine;
    if (site.height < top) return isStony ? LAND_TILE_PEBBLES : LAND_TILE_SAND;
    if (site.height < top + 7 + 6 * site.fine) return LAND_TILE_WORN;
    if (site.height < top + 18 + 12 * site.fine) return LAND_TILE_DRY_GRASS;
    return {};
}

// Baked light hardly shows the shape of a face that is completely in the sun or in shade. So the tiles of
// rock do: pale on edges and facing south, dark in hollows, and in layers. Edges count little, as the ledges
// of a cliff would look like a maze.
ELandTile PickRock(const Site& site) {
    const float tone = 0.25f * site.bulge + 0.42f * site.sunniness + 0.3f * site.strata + 0.6f * site.patchy +
                       0.35f * site.broad + 0.15f * site.fine - 0.08f;
    return tone > 0.33f ? LAND_TILE_PALE_ROCK : tone > -0.28f ? LAND_TILE_ROCK : LAND_TILE_DARK_ROCK;
}

std::optional<ELandTile> PickMountain(const Site& site, float snowHeight) {
    const float altitude = (site.height + 220 * site.patchy + 700 * (site.wetness - 0.45f)) / snowHeight;
    if (altitude > 0.85f && site.slope + 0.75f * site.bulge + 0.1f * site.fine <
                                std::min(2.2f * altitude - 1.3f, 0.5f + 0.85f * altitude))
        return LAND_TILE_SNOW;
    // The higher the position, the less grows on a slope.
    const float bareness = site.slope + 0.12f * site.patchy + 0.08f * site.fine + 0.15f * site.bulge +
                           0.9f * PaintStep(0.45f, 1, site.height / snowHeight);
    if (bareness > 1) return PickRock(site);
    if (bareness > 0.82f) return site.bulge + 0.5f * site.fine > 0.1f ? LAND_TILE_WORN : LAND_TILE_HEATH;
    if (bareness > 0.5f &&
        site.wetness - 0.3f * site.sunniness + 0.2f * site.patchy + 0.08f * site.fine > 0.55f)
        return LAND_TILE_HEATH;
    return {};
}

ELandTile PickGrowth(const Site& site) {
    if (site.trodden < 85 + 50 * site.patchy + 45 * site.fine) return LAND_TILE_WORN;
    const float wood = site.wood + 220 * site.patchy + 160 * site.fine;
    if (wood < 0) return site.patchy + site.fine > 0.35f ? LAND_TILE_HEATH : LAND_TILE_FOREST;
    const float richness = site.wetness + 0.17f * site.broad + 0.13f * site.patchy + 0.17f * site.fine -
                           0.3f * site.sunniness + 0.4f * PaintStep(700, 0, wood) -
                           0.2f * PaintStep(350, 50, site.trodden);

    if (richness > 0.56f) return LAND_TILE_LUSH_GRASS;
    if (richness < -0.04f) return LAND_TILE_WORN;
    if (richness < 0.26f) return LAND_TILE_DRY_GRASS;
    return site.slope < 0.35f && site.flowers + 0.35f * site.fine > 0 ? LAND_TILE_MEADOW : LAND_TILE_GRASS;
}

Site GetSite(const Land& land, const LandGrid& smoothed, uint32_t seed, Coord2i sample, Coord2f at) {
    const auto noise = [&](float size, int layers) {
        return NoiseFieldLayered(at * (1 / size), seed += 10, layers);
    };
    const float height = -land.ground.heights[sample], broad = noise(3000, 2);
    return {.height = height,
            .slope = land.slope[sample],
            .wetness = land.wetness[sample],
            .sunniness = std::clamp(LandGetGradient(land.ground.heights, sample).y, -1.0f, 1.0f),
            .bulge = std::clamp((height + smoothed[sample]) / 36, -1.0f, 1.0f),
            .water = land.waterDistance[sample],
            .wood = land.woodDistance[sample],
            .trodden = std::min(land.roadDistance[sample], land.plotDistance[sample]),
            .broad = broad,
            .patchy = noise(800, 2),
            .fine = noise(190, 1),
            .flowers = noise(1300, 2),
            .strata = NoiseField({(height + 220 * broad) / 260, (at.x + at.y) / 9000}, seed)};
}

bool IsRock(uint8_t tile) {
    return tile == LAND_TILE_DARK_ROCK || tile == LAND_TILE_ROCK || tile == LAND_TILE_PALE_ROCK;
}

// Single tiles of snow, or of grass on a cliff, look like spots.
void ClearSpecks(Land& land) {
    constexpr float CLIFF_SLOPE = 0.8f;
    TTrnGrid<uint8_t>& tiles = land.ground.tileIds;
    const TTrnGrid<uint8_t> before = tiles;
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f) {
        int32_t snowy = 0, rocky = 0;
        MapForEachCell({-1, -1, 2, 2}, [&](Coord2i step) {
            const uint8_t near = before.GetClamped(sample + step);
            snowy += near == LAND_TILE_SNOW;
            rocky += IsRock(near);
        });
        const bool isSpeck = before[sample] == LAND_TILE_SNOW
                                 ? snowy <= 3
                                 : !IsRock(before[sample]) && rocky >= 5 && land.slope[sample] > CLIFF_SLOPE;
        if (snowy >= 6)
            tiles[sample] = LAND_TILE_SNOW;
        else if (isSpeck)
            tiles[sample] = LAND_TILE_ROCK;
    });
}

void LayRoadsAndPlots(const LandPlan& plan, Land& land) {
    const auto lay = [&](Coord2f middle, float reach, ELandTile tile, auto&& getDistance) {
        const RectF area = {middle.x - reach, middle.y - reach, middle.x + reach, middle.y + reach};
        LandForEachSample(land.ground, area, [&](Coord2i sample, Coord2f at) {
            // Noise varies the edges of unpaved roads, which would otherwise show the grid.
            const float wander =
                tile == LAND_TILE_COBBLES ? 0 : 34 * NoiseField(at * (1.0f / 260), plan.seed);
            if (getDistance(at) <= wander && land.ground.heights[sample] < 0)
                land.ground.tileIds[sample] = tile;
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

// A square can show three layers. If it needs more, its topmost tile is replaced by the next lower one. Tiles
// only ever get lower, so repeating this ends.
bool SimplifySquare(TrnGround& ground, Coord2i square) {
    std::array<uint8_t*, 4> corners;
    for (int32_t i = 0; i < 4; ++i) corners[i] = &ground.tileIds[square + Coord2i{i % 2, i / 2}];
    const bool isCrossed = *corners[0] == *corners[3] || *corners[1] == *corners[2];
    std::array tiles = {*corners[0], *corners[1], *corners[2], *corners[3]};
    std::ranges::sort(tiles, {}, [&](uint8_t tile) { return ground.tileTypes[tile]; });
    // Diagonally opposite corners need two layers, unless they have the base tile.
    const bool isBaseAlone = tiles[0] != tiles[1];
    const size_t count = std::ranges::unique(tiles).begin() - tiles.begin();
    if (count + (isCrossed && isBaseAlone) <= TRN_LAYERS_MAX) return false;
    for (uint8_t* corner : corners)
        if (*corner == tiles[count - 1]) *corner = tiles[count - 2];
    return true;
}

void KeepToThreeLayers(TrnGround& ground) {
    for (bool isChanged = true; std::exchange(isChanged, false);) {
        ground.tileIds.FillBorder();
        MapForEachCell({0, 0, ground.dims.x, ground.dims.y},
                       [&](Coord2i square) { isChanged |= SimplifySquare(ground, square); });
    }
}

}  // namespace

void LandPlaceTiles(const LandPlan& plan, Land& land) {
    const LandGrid smoothed = LandBlur(land.ground.heights, 3);
    LandForEachSample(land.ground, [&](Coord2i sample, Coord2f at) {
        const Site site = GetSite(land, smoothed, plan.seed * 1000 + 500, sample, at);
        std::optional<ELandTile> tile = PickMountain(site, plan.snowHeight);
        if (!tile) tile = PickShore(site);
        land.ground.tileIds[sample] = tile ? *tile : PickGrowth(site);
    });
    for (int32_t pass = 0; pass < 2; ++pass) ClearSpecks(land);
    LayRoadsAndPlots(plan, land);
    KeepToThreeLayers(land.ground);
}
