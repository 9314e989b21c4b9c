#include "Sandbox/Content/Chart/ChartInk.h"

#include "Sandbox/Content/Chart/ChartFigures.h"
#include "Sandbox/Content/Chart/ChartLand.h"
#include "Sandbox/Content/Chart/ChartStamps.h"
#include "Sandbox/Content/Land/LandSteps.h"
#include "Sandbox/Content/Paint/TextureFile.h"

namespace {

// Neighbouring tiles share their outermost texels.
constexpr float TILE_TEXELS = 512;

// A smooth field that is slow to compute: sampled on a lattice, and interpolated.
class CLattice {
public:
    template <class Function>
    CLattice(const RectF& area, float step, Function&& function)
        : m_corner{area.x0, area.y0},
          m_step(step),
          m_grid({MathCeilToInt(area.Width() / step), MathCeilToInt(area.Height() / step)}) {
        const Coord2i dims = m_grid.GetDims();
        MapForEachCell({0, 0, dims.x + 1, dims.y + 1}, [&](Coord2i node) {
            m_grid[node] = function(m_corner + Coord2f{float(node.x), float(node.y)} * step);
        });
    }
    // Only for positions within the area.
    float Get(Coord2f at) const {
        const Coord2f place = (at - m_corner) * (1 / m_step);
        const Coord2i node = {int32_t(place.x), int32_t(place.y)};
        const float u = place.x - float(node.x), v = place.y - float(node.y);
        const float *north = &m_grid[node], *south = north + m_grid.GetStride();
        return PaintMix(PaintMix(north[0], north[1], u), PaintMix(south[0], south[1], u), v);
    }

private:
    Coord2f m_corner;
    float m_step;
    LandGrid m_grid;
};

class CParchment {
public:
    CParchment(const ChartPlan& plan, const RectF& area, uint32_t texels, float period)
        : m_plan(plan),
          m_land(ChartGetLand(plan.world)),
          m_ink(area, texels),
          m_area(area),
          m_period(period) {
        for (const auto& [from, to] : {std::pair{&plan.hearsay.coasts, &m_coasts},
                                       {&plan.hearsay.ridges, &m_ridges},
                                       {&plan.hearsay.woods, &m_woods}})
            for (const LandCurve& curve : *from) to->Add(LandRoundCurve(curve));
    }

    CImage Draw(bool isBlank) {
        PaintPaper(isBlank);
        if (!isBlank) {
            for (const ChartFigure& figure : m_plan.hearsay.figures) ChartDrawFigure(m_ink, figure);
            DrawWays();
            DrawRelief();
        }
        return m_ink.Finish();
    }

private:
    // Positive at sea. Distances above FAR aren't computed.
    float GetSeaDistance(Coord2f at) const {
        constexpr float FAR = 400;
        return IsCharted(at) ? std::min(-m_land.GetWaterDistance(at), FAR) : GetHearsay(m_coasts, at, 110);
    }

    static float GetHearsay(std::span<const LandCurve> curves, Coord2f at, float swing) {
        const Coord2f warp = {NoiseFieldLayered(at * 0.0032f, 11, 4, 0.5f),
                              NoiseFieldLayered(at * 0.0032f, 21, 4, 0.5f)};
        float distance = LAND_FAR;
        for (const LandCurve& curve : curves)
            distance = std::min(distance, LandGetDistance(curve, at + warp * swing));
        return distance;
    }

    void PaintPaper(bool isBlank) {
        const CLattice sea(m_area, 8, [&](Coord2f at) { return isBlank ? LAND_FAR : GetSeaDistance(at); });
        const CLattice tone(m_area, 4, [&](Coord2f at) {
            return NoiseLayered(at * (1 / m_period), {17, 17}, 5, 4) - 0.5f;
        });
        m_ink.Each(m_area, [&](Coord2f at, PaintTexel& texel) {
            texel = {PaintLit(INK_PAPER, 0.2f * tone.Get(at))};
            PaintCoast(at, sea.Get(at), texel);
        });
    }

    void PaintCoast(Coord2f at, float sea, PaintTexel& texel) {
        if (sea > 300) return;
        // Only lines near the coast vary in strength.
        const float unit = m_ink.GetUnitsPerTexel(), press = sea > -10 ? NoiseField(at * 0.02f, 41) : 0;
        if (sea <= 0) {
            texel.Cover(PaintRgb(0xE2C88C), 0.4f);
            texel.Cover(INK_SHADE, 0.4f * PaintStep(-70, 0, sea));
        } else {
            texel.Cover(PaintRgb(0x86A79A), 0.36f * PaintStep(260, 0, sea));
            // Lines that follow the coast, and get fainter away from it.
            float offset = 17;
            for (const float strength : {0.5f, 0.34f, 0.22f, 0.12f}) {
                texel.Cover(INK_SEPIA, strength * PaintStep(-0.55f, 0.1f, press) *
                                           m_ink.GetCover(std::abs(sea - offset) - 1.1f));
                offset += 0.9f * offset;
            }
        }
        texel.Cover(INK_SEPIA, 0.9f * m_ink.GetCover(std::abs(sea) - std::max(2.4f + press, 0.55f * unit)));
    }

    void DrawWays() {
        constexpr float DASH = 22;
        m_ink.Each(m_area, [&](Coord2f at, PaintTexel& texel) {
            const float river = m_land.GetRiverDistance(at);
            if (river < 8 && GetSeaDistance(at) < 0) {
                texel.Cover(PaintRgb(0x86A79A), 0.5f * PaintStep(5, 0, river));
                texel.Cover(INK_SEPIA, 0.7f * m_ink.GetCover(std::abs(river) - 0.9f));
            }
            const auto [road, way] = m_land.FindRoad(at);
            const float dash = std::abs(way / DASH - std::round(way / DASH)) * DASH - 0.32f * DASH;
            texel.Cover(PaintRgb(0x9A3F2A), 0.75f * m_ink.GetCover(std::max(road - 0.4f, dash)));
        });
    }

    // Calls draw(position, chance) for one position in each cell of a grid, from north to south.
    template <class Draw>
    void Scatter(Coord2f cell, float margin, uint32_t seed, Draw&& draw) {
        const auto get = [](float at, float size) { return int32_t(std::floor(at / size)); };
        MapForEachCell({get(m_area.x0 - margin, cell.x), get(m_area.y0 - margin, cell.y),
                        get(m_area.x1 + margin, cell.x) + 1, get(m_area.y1 + margin, cell.y) + 1},
                       [&](Coord2i at) {
                           const Coord2f shift = {0.15f + 0.7f * NoiseHash(at.x, at.y, seed),
                                                  0.2f + 0.6f * NoiseHash(at.x, at.y, seed + 1)};
                           draw(Coord2f{(float(at.x) + shift.x + 0.5f * float(at.y & 1)) * cell.x,
                                        (float(at.y) + shift.y) * cell.y},
                                NoiseHash(at.x, at.y, seed + 2));
                       });
    }

    void DrawRelief() {
        TArray<ChartStamp> stamps;
        const auto isOnWay = [&](Coord2f at) {
            return m_land.GetRiverDistance(at) < 9 || m_land.FindRoad(at).distance < 9 || IsOnSite(at);
        };
        Scatter({82, 46}, 160, 101, [&](Coord2f at, float chance) {
            if (GetSeaDistance(at) > -30) return;
            const float height = IsCharted(at) ? m_land.GetHeight(at) : 0, far = GetHearsay(m_ridges, at, 60);
            const float size = std::max(PaintStep(900, 3400, height), PaintStep(0, -160, far));
            if (size > 0.02f)
                stamps.Add({CHART_MOUNTAIN, at, PaintMix(26, 84, size) * (0.8f + 0.4f * chance), chance});
        });
        Scatter({210, 120}, 60, 121, [&](Coord2f at, float chance) {
            const float wood = IsCharted(at) ? m_land.GetWoodDistance(at) : GetHearsay(m_woods, at, 60);
            const bool isHigh =
                IsCharted(at) ? m_land.GetHeight(at) > 800 : GetHearsay(m_ridges, at, 60) < 60;
            if (GetSeaDistance(at) < -50 && wood > 30 && !isHigh && !isOnWay(at))
                stamps.Add({CHART_HILL, at, 20 + 16 * chance, chance});
        });
        Scatter({27, 17}, 40, 111, [&](Coord2f at, float chance) {
            if (GetSeaDistance(at) > -16 || isOnWay(at)) return;
            const float wood = IsCharted(at) ? m_land.GetWoodDistance(at) : GetHearsay(m_woods, at, 60);
            if (wood < 16 * (chance - 0.5f)) stamps.Add({CHART_TREE, at, 9 + 3.5f * chance, chance});
        });
        for (const ChartSite& site : ChartGetSites()) {
            if (site.world != m_plan.world || site.place == PLACE_COUNTRY) continue;
            const RectF rect = ChartGetRect(site.rect);
            stamps.Add({CHART_TOWN,
                        {(rect.x0 + rect.x1) / 2, rect.y1 - 30},
                        site.place == PLACE_TOWN ? 30.0f : 20.0f});
        }
        ChartDrawStamps(m_ink, std::move(stamps));
    }

    bool IsOnSite(Coord2f at) const {
        return std::ranges::any_of(ChartGetSites(), [&](const ChartSite& site) {
            return site.world == m_plan.world && Contains(site.rect, at);
        });
    }

    static bool Contains(const WorldMapRect& rect, Coord2f at) {
        return at.x > float(rect.x0) && at.x < float(rect.x1) && at.y > float(rect.y0) &&
               at.y < float(rect.y1);
    }
    bool IsCharted(Coord2f at) const { return Contains(ConstWorldMapGetLand(m_plan.world), at); }

    const ChartPlan& m_plan;
    const CChartLand& m_land;
    CInk m_ink;
    const RectF m_area;
    const float m_period;
    TArray<LandCurve> m_coasts, m_ridges, m_woods;
};

// Players look closely only at places that they can enter.
uint32_t GetTileDensity(uint32_t world, const WorldMapRect& rect) {
    if (ChartHasSite(world, rect)) return 4;
    return MathRectOverlap(rect, ConstWorldMapGetLand(world)) ? 2 : 1;
}

}  // namespace

ByteArray ChartInkTile(uint32_t world, Coord2u tile) {
    const WorldMapRect rect = ConstWorldMapGetTileRect(world, WORLD_MAP_PARCHMENT, tile);
    const float unit = float(rect.Width()) / TILE_TEXELS, step = (TILE_TEXELS - 1) * unit;
    const Coord2f corner = {float(tile.x) * step - unit / 2, float(tile.y) * step - unit / 2};
    const RectF area = {corner.x, corner.y, corner.x + TILE_TEXELS * unit, corner.y + TILE_TEXELS * unit};
    const ChartPlan& plan = *std::ranges::find(ChartGetPlans(), world, &ChartPlan::world);
    const bool isBlank = rect.y0 >= ConstWorldGetData(world).rect.y1;
    CParchment parchment(plan, area, GetTileDensity(world, rect) * uint32_t(TILE_TEXELS), step);
    return TextureFileMake(parchment.Draw(isBlank), GR_FORMAT_DXT1);
}
