#include "Sandbox/Content/Chart/ChartLand.h"

#include "Sandbox/Content/Land/LandSteps.h"

namespace {

constexpr float UNITS_PER_SAMPLE = 8, SCALE = XY_DIST / UNITS_PER_SAMPLE;

RectF GetRect(const ChartPlan& plan) { return ChartGetRect(ConstWorldMapGetLand(plan.world)); }

// Scales the plan for LandMake, with one tile per sample.
LandPlan GetLandPlan(const ChartPlan& plan) {
    const RectF rect = GetRect(plan);
    const auto place = [&](LandCurve curve) {
        for (LandKnot& knot : curve) {
            knot.at = Coord2f{knot.at.x - rect.x0, rect.y1 - knot.at.y} * SCALE;
            knot.radius *= SCALE;
        }
        return curve;
    };
    LandPlan scaled = {.rect = {0, 0, SCALE * rect.Width(), SCALE * rect.Height()},
                       .seed = plan.seed,
                       .floorHeight = 190,
                       .swellHeight = 150,
                       .outcrops = 0.2f,
                       .rimWidth = 0,
                       .snowHeight = 3000,
                       .islands = place(plan.islands)};
    scaled.waters.Add({place(plan.sea), 270, 2600});
    for (const LandCurve& lake : plan.lakes) scaled.waters.Add({place(lake), 200, 900});
    for (const LandRidge& ridge : plan.ridges) scaled.ridges.Add({place(ridge.curve), ridge.ruggedness});
    // Places are surrounded by mountains.
    for (const ChartSite& site : ChartGetSites()) {
        if (site.world != plan.world) continue;
        const float half = float(site.rect.Width()) / 2;
        const Coord2f middle = {float(site.rect.x0) + half, float(site.rect.y0) + half},
                      way = Coord2f{0.8f, -0.6f} * (0.5f * half);
        scaled.ridges.Add(
            {place({{middle - way, 1.9f * half, 12 * half}, {middle + way, 1.6f * half, 10 * half}}), 0.7f});
    }
    for (const LandCurve& wood : plan.woods) scaled.woods.Add(place(wood));
    return scaled;
}

}  // namespace

CChartCurves::CChartCurves(const RectF& area, std::span<const LandCurve> curves)
    : m_area(area), m_dims{MathCeilToInt(area.Width() / CELL), MathCeilToInt(area.Height() / CELL)} {
    m_cells.SetCount(size_t(m_dims.x) * m_dims.y);
    const auto getCell = [](float at) { return int32_t(std::floor(at / CELL)); };
    for (const LandCurve& plan : curves) {
        const LandCurve curve = LandRoundCurve(plan);
        float way = 0;
        for (size_t i = 1; i < curve.Count(); ++i) {
            const LandKnot &from = curve[i - 1], &to = curve[i];
            const float reach = std::max(from.radius, to.radius) + REACH;
            const RectI cells = {getCell(std::min(from.at.x, to.at.x) - reach - area.x0),
                                 getCell(std::min(from.at.y, to.at.y) - reach - area.y0),
                                 getCell(std::max(from.at.x, to.at.x) + reach - area.x0) + 1,
                                 getCell(std::max(from.at.y, to.at.y) + reach - area.y0) + 1};
            MapForEachCell(MathRectIntersect(cells, {0, 0, m_dims.x, m_dims.y}), [&](Coord2i cell) {
                m_cells[cell.y * m_dims.x + cell.x].Add({from, to, way});
            });
            way += MathLength(to.at - from.at);
        }
    }
}

CChartCurves::Spot CChartCurves::Find(Coord2f at) const {
    constexpr float BENDS = 0.05f, SWING = 1.5f;
    if (!MathRectContains(m_area, at)) return {};
    const Coord2i cell = {int32_t((at.x - m_area.x0) / CELL), int32_t((at.y - m_area.y0) / CELL)};
    const TArray<Stretch>& stretches = m_cells[cell.y * m_dims.x + cell.x];
    if (stretches.IsEmpty()) return {};
    const Coord2f point = at + Coord2f{NoiseField(at * BENDS, 61), NoiseField(at * BENDS, 62)} * SWING;
    Spot spot = {REACH};
    for (const auto& [from, to, way] : stretches) {
        const LandKnot nearest = LandGetNearest(from, to, point);
        const float distance = MathLength(point - nearest.at) - nearest.radius;
        if (distance < spot.distance) spot = {distance, way + MathLength(nearest.at - from.at)};
    }
    return spot.distance < REACH ? spot : Spot();
}

CChartLand::CChartLand(const ChartPlan& plan)
    : m_rect(GetRect(plan)),
      m_land(LandMake(GetLandPlan(plan))),
      m_ground(m_land.ground, UNITS_PER_SAMPLE),
      m_rivers(m_rect, plan.rivers),
      m_roads(m_rect, plan.roads) {}

Coord2f CChartLand::GetPlanned(Coord2f at) const {
    return Coord2f{at.x - m_rect.x0, m_rect.y1 - at.y} * SCALE;
}

float CChartLand::GetDistance(const LandGrid& grid, Coord2f at) const {
    return m_land.Sample(grid, GetPlanned(at)) / SCALE;
}

ChartSpot CChartLand::Look(Coord2f at) const {
    constexpr float BANK = 5, BANK_SLOPE = 25, BED = 90;
    ChartSpot spot = m_ground.Look(at - Coord2f{m_rect.x0, m_rect.y0});
    const float river = spot.height > 0 ? GetRiverDistance(at) : LAND_FAR;
    if (river < BANK) {
        spot.color = PaintMix(spot.color, PaintRgb(0xCDBB80), 0.9f * PaintStep(2.2f, 0.6f, river));
        spot.height = std::min(spot.height, river > 0 ? river * BANK_SLOPE : std::max(river * BED, -BED));
        spot.wood *= PaintStep(1, 3, river);
    }
    return spot;
}

const CChartLand& ChartGetLand(uint32_t world) {
    static std::array<std::optional<CChartLand>, WORLDS> s_lands;
    static std::array<std::once_flag, WORLDS> s_isMade;
    std::call_once(s_isMade[world], [&] {
        s_lands[world].emplace(*std::ranges::find(ChartGetPlans(), world, &ChartPlan::world));
    });
    return *s_lands[world];
}
