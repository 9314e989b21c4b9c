#include "Sandbox/Content/Chart/Chart.h"

#include "Sandbox/Content/Chart/ChartPlace.h"

namespace {

class CChartPainter {
public:
    CChartPainter(uint32_t world, const WorldMapRect& rect, uint32_t density)
        : m_world(world),
          m_land(ChartGetLand(world)),
          m_rect{int32_t(rect.x0), int32_t(rect.y0), int32_t(rect.x1), int32_t(rect.y1)},
          m_density(int32_t(density)),
          m_image(GR_FORMAT_ARGB8888, {rect.Width() * density, rect.Height() * density}, 1) {}

    CImage Paint() {
        PaintLand();
        for (const ChartSite& site : ChartGetSites())
            if (site.world == m_world) PaintSite(site);
        PaintRoads();
        return std::move(m_image);
    }

private:
    uint32_t& GetPixel(Coord2i at) {
        return reinterpret_cast<uint32_t*>(m_image.GetBits().data())[at.y * m_image.GetDims().x + at.x];
    }
    Coord2f GetPlace(Coord2i texel) const {
        const auto along = [&](int32_t origin, int32_t v) {
            return float(origin) + (float(v) + 0.5f) / float(m_density);
        };
        return {along(m_rect.x0, texel.x), along(m_rect.y0, texel.y)};
    }

    // The land is never shown as large as places, so one colour per unit is enough; others are interpolated.
    void PaintLand() {
        const Coord2i dims = {m_rect.Width() + 2, m_rect.Height() + 2};
        TArray<PaintColor> colors;
        MapForEachCell({0, 0, dims.x, dims.y}, [&](Coord2i unit) {
            const Coord2f at = {float(m_rect.x0 + unit.x) - 0.5f, float(m_rect.y0 + unit.y) - 0.5f};
            colors.Add(ChartShade(m_land.Look(at), at));
        });
        const auto split = [&](int32_t texel) {
            const float at = (float(texel) + 0.5f) / float(m_density) + 0.5f;
            return std::pair{int32_t(at), at - std::floor(at)};
        };
        MapForEachCell({0, 0, m_rect.Width() * m_density, m_rect.Height() * m_density}, [&](Coord2i texel) {
            const auto [x, u] = split(texel.x);
            const auto [y, v] = split(texel.y);
            const PaintColor *north = &colors[y * dims.x + x], *south = north + dims.x;
            GetPixel(texel) =
                PaintPackColor(PaintMix(PaintMix(north[0], north[1], u), PaintMix(south[0], south[1], u), v));
        });
    }

    void PaintSite(const ChartSite& site) {
        constexpr auto MARGIN = int32_t(CHART_PLACE_MARGIN);
        const RectI part =
            MathRectIntersect(m_rect, {int32_t(site.rect.x0) - MARGIN, int32_t(site.rect.y0) - MARGIN,
                                       int32_t(site.rect.x1) + MARGIN, int32_t(site.rect.y1) + MARGIN});
        if (MathRectIsEmpty(part)) return;
        const Coord2i dims = part.Size() * m_density,
                      first = Coord2i{part.x0 - m_rect.x0, part.y0 - m_rect.y0} * m_density;
        CCanvas canvas({uint32_t(dims.x), uint32_t(dims.y)});
        ChartPaintPlace(site, m_land, {float(part.x0), float(part.y0)}, float(m_density), canvas);
        MapForEachCell({0, 0, dims.x, dims.y}, [&](Coord2i texel) {
            const PaintTexel& own = canvas.At(texel.x, texel.y);
            uint32_t& pixel = GetPixel(first + texel);
            pixel = PaintPackColor(PaintMix(PaintRgb(pixel), own.color, own.alpha));
        });
    }

    void PaintRoads() {
        constexpr PaintColor VERGE = PaintRgb(0x8C7A4C), ROAD = PaintRgb(0xDCC48E);
        MapForEachCell({0, 0, m_rect.Width() * m_density, m_rect.Height() * m_density}, [&](Coord2i texel) {
            const float distance = m_land.FindRoad(GetPlace(texel)).distance;
            if (distance > 1.2f) return;
            uint32_t& pixel = GetPixel(texel);
            const PaintColor verge = PaintMix(PaintRgb(pixel), VERGE, 0.45f * PaintStep(1.2f, 0, distance));
            pixel = PaintPackColor(PaintMix(verge, ROAD, PaintStep(0.4f, -0.4f, distance)));
        });
    }

    const uint32_t m_world;
    const CChartLand& m_land;
    const RectI m_rect;
    const int32_t m_density;
    CImage m_image;
};

}  // namespace

CImage ChartPaint(uint32_t world, const WorldMapRect& rect, uint32_t density) {
    return CChartPainter(world, rect, density).Paint();
}
