#include "Engine/Map/Zones/Data/ZnSite.h"

#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Engine/Map/Zones/Data/ZnDef.h"

namespace {

constexpr double DEEP_DEPTH = 120, DRY_HEIGHT = 16;
// Squares of cotangents.
constexpr double FLAT_LIMIT = 2.9929001f, CLIFF_LIMIT = 0.332929f;
constexpr float LEANING = 0.35f, STANDING = 0.65f;

// The samples round a disc.
RectI GetFootprint(const TrnGround& ground, Coord2f at, float radius) {
    const RectF& map = ground.mapRect;
    const RectF box = MathRectIntersect(map, {at.x - radius, float(double(at.y) - radius - XY_DIST),
                                              float(double(at.x) + radius + XY_DIST), at.y + radius});
    const auto tiles = [](double to, double from) { return float((to - from) / XY_DIST); };
    return {MathFloorToInt(tiles(box.x0, map.x0)), MathFloorToInt(tiles(map.y1, box.y1)),
            MathCeilToInt(tiles(box.x1, map.x0)), MathCeilToInt(tiles(map.y1, box.y0))};
}

bool IsTileFit(uint32_t tileFlags, uint32_t flags) {
    if (tileFlags & TRN_TILE_BARE && !(flags & ZN_PLACE_ON_BARE_TILES)) return false;
    return tileFlags & TRN_TILE_FERTILE || !(flags & ZN_PLACE_ONLY_FERTILE);
}

bool IsHeightFit(double z, double zoneAltitude, uint32_t flags) {
    if (flags & ZN_PLACE_ANY_HEIGHT) return true;
    if (flags & ZN_PLACE_DEEP) return z >= zoneAltitude + DEEP_DEPTH;
    if (flags & (ZN_PLACE_AFLOAT | ZN_PLACE_SUNKEN)) return z >= zoneAltitude;
    return z <= zoneAltitude - DRY_HEIGHT;
}

bool IsSlopeFit(const TrnGround& ground, Coord2f at, uint32_t flags) {
    if (!(flags & (ZN_PLACE_ON_FLATS | ZN_PLACE_ON_CLIFFS))) return true;
    const auto [x, y, z] = TrnQueryGeoCellNormal(ground, at);
    const double levelSq = double(x) * x + double(y) * y, uprightSq = double(z) * z;
    return flags & ZN_PLACE_ON_FLATS ? uprightSq >= levelSq * FLAT_LIMIT : uprightSq <= levelSq * CLIFF_LIMIT;
}

// Normalize and Cross round once for each number that they give.
Coord3f Normalize(const Coord3f& v) {
    return v * MathRSqrt(float(double(v.x) * v.x + double(v.y) * v.y + double(v.z) * v.z));
}
Coord3f Cross(const Coord3f& a, const Coord3f& b) {
    const auto minor = [](double p, double q, double r, double s) { return float(p * q - r * s); };
    return {minor(a.y, b.z, a.z, b.y), minor(a.z, b.x, a.x, b.z), minor(a.x, b.y, a.y, b.x)};
}

}  // namespace

bool ZnSiteIsFit(const TrnGround& ground, Coord2f at, float radius, float zoneAltitude, uint32_t flags) {
    if (!MathRectContains(ground.mapRect, at)) return false;
    const RectI samples = MathRectIntersect(GetFootprint(ground, at, radius), TrnGetVertexRect(ground));
    if (MathRectIsEmpty(samples)) return true;
    for (int32_t y = samples.y0; y < samples.y1; ++y)
        for (int32_t x = samples.x0; x < samples.x1; ++x)
            if (!IsTileFit(TrnMapGetTileFlags(ground, {x, y}), flags) ||
                !IsHeightFit(ground.heights[{x, y}], zoneAltitude, flags))
                return false;
    return IsSlopeFit(ground, at, flags);
}

ZnAxes ZnSiteGetAxes(const TrnGround& ground, Coord2f at, float turnRadians, uint32_t flags) {
    const ZnAxes upright = {{float(std::cos(double(turnRadians))), float(std::sin(double(turnRadians))), 0},
                            TRN_UP};
    if (!(flags & (ZN_PLACE_ON_CLIFFS | ZN_PLACE_ALONG_SLOPE | ZN_PLACE_LEANING))) return upright;

    Coord3f up = TrnQueryGeoCellNormal(ground, at);
    if (flags & ZN_PLACE_ON_CLIFFS)
        return up.x == 0 && up.y == 0 ? upright : ZnAxes{Normalize({up.x, up.y, 0}), TRN_UP};
    if (!(flags & ZN_PLACE_ALONG_SLOPE))
        up = Normalize({LEANING * up.x, LEANING * up.y, float(double(LEANING) * up.z - STANDING)});

    const Coord3f side = Normalize(Cross(up, upright.forward));
    if (side == Coord3f{}) return upright;
    const Coord3f ahead = Normalize(Cross(side, up));
    // A placement's vectors are the rows of its matrix, and these three are its columns.
    return {{ahead.y, side.y, up.y}, {ahead.z, side.z, up.z}};
}
