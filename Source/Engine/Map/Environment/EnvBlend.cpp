#include "Engine/Map/Environment/EnvBlend.h"

namespace {

// All that is blended: visit(flag, component, fields...).
template <class Visitor>
void VisitBlendedFields(Visitor&& visit) {
    visit(ENV_FLAG_GRADING, &EnvRecord::grading, &EnvGrading::bloom, &EnvGrading::saturation,
          &EnvGrading::tintAmount, &EnvGrading::tintColor);
    visit(ENV_FLAG_FOG, &EnvRecord::fog, &EnvFog::color, &EnvFog::nearDistance, &EnvFog::farDistance,
          &EnvFog::topHeight, &EnvFog::bottomHeight);
    visit(ENV_FLAG_LIGHT, &EnvRecord::light, &EnvLight::ambientColor, &EnvLight::ambientIntensity,
          &EnvLight::sunColor, &EnvLight::sunIntensity);
    visit(ENV_FLAG_SKY, &EnvRecord::sky, &EnvSky::domeScale, &EnvSky::hazeOffset, &EnvSky::hazeDistance,
          &EnvSky::panoramaScroll, &EnvSky::wispsScroll, &EnvSky::sunSize);
    visit(ENV_FLAG_WATER, &EnvRecord::water, &EnvWater::waveAmplitude, &EnvWater::rippleScale,
          &EnvWater::distortion, &EnvWater::rippleSpeed, &EnvWater::patternScale, &EnvWater::patternSpeed,
          &EnvWater::fresnel, &EnvWater::specular, &EnvWater::specularSize, &EnvWater::absorptionColor,
          &EnvWater::patternColor);
    visit(ENV_FLAG_WIND, &EnvRecord::wind, &EnvWind::direction, &EnvWind::elevation, &EnvWind::gust,
          &EnvWind::speed);
}

// getMean(function) is the weighted mean of that function of the field's values.
void Store(float& number, auto&& getMean) {
    number = getMean([](float value) { return value; });
}

void Store(uint32_t& color, auto&& getMean) {
    color = 0;
    for (const uint32_t shift : {0, 8, 16, 24}) {
        const float mean = getMean([shift](uint32_t value) { return float(value >> shift & 0xFF); });
        color |= uint32_t(std::min(MathRoundToInt(mean), 255)) << shift;
    }
}

bool IsInPolygon(std::span<const Coord2f> polygon, Coord2f point) {
    int32_t winding = 0;
    Coord2f from = polygon.back();
    for (const Coord2f to : polygon) {
        const float side = std::trunc(MathCross(to - from, point - from));
        if (from.y <= point.y && point.y < to.y && side > 0) ++winding;
        if (to.y <= point.y && point.y < from.y && side < 0) --winding;
        from = to;
    }
    return winding != 0;
}

}  // namespace

std::optional<float> EnvGetWeight(const EnvLocated& place, Coord2f point) {
    const float inner = place.innerRadiusSq, outer = place.outerRadiusSq;
    const float distanceSq = MathLengthSq(point - place.center);
    if (distanceSq > outer) return {};
    if (place.polygon.IsEmpty())
        return distanceSq < inner ? 1 : outer > inner ? (outer - distanceSq) / (outer - inner) : 0;

    if (!IsInPolygon(place.polygon, point)) return {};
    if (inner == 0) return 1;
    float edgeSq = inner;
    Coord2f from = place.polygon.Top();
    for (const Coord2f to : place.polygon)
        edgeSq = std::min(edgeSq, MathSegmentDistSq2d(point, std::exchange(from, to), to));
    return edgeSq / inner;
}

const EnvBlend& CEnvBlender::Blend(const EnvData& data, Coord2f point) {
    Weigh(data, point);
    m_result.record = data.global;
    Mix(data);
    Pick(data);
    m_result.clouds = Select(data, ENV_FLAG_CLOUDS);
    m_result.sky = Select(data, ENV_FLAG_SKY);
    return m_result;
}

void CEnvBlender::Weigh(const EnvData& data, Coord2f point) {
    m_shares.Clear();
    m_shares.Reserve(data.located.Count());
    float total = 0;
    for (int32_t id = 0; id < std::ssize(data.located); ++id) {
        if (!data.located[id].isActive) continue;
        if (const std::optional<float> weight = EnvGetWeight(data.located[id], point)) {
            m_shares.Add({id, *weight});
            total += *weight;
        }
    }
    m_globalWeight = std::max(1 - total, 0.0f);
    if (total > 1)
        for (EnvShare& share : m_shares) share.weight /= total;
}

void CEnvBlender::Mix(const EnvData& data) {
    VisitBlendedFields([&](EEnvFlags flag, auto component, auto... fields) {
        const auto overrides = [&](const EnvShare& share) { return data.located[share.id].flags & flag; };
        // What nobody overrides keeps its exact value.
        if (std::ranges::none_of(m_shares, overrides)) return;
        const auto mix = [&](auto field) {
            Store(m_result.record.*component.*field, [&](auto&& toNumber) {
                float sum = m_globalWeight * toNumber(data.global.*component.*field);
                for (const EnvShare& share : m_shares)
                    sum += share.weight *
                           toNumber(data.Get(overrides(share) ? share.id : ENV_GLOBAL).*component.*field);
                return sum;
            });
        };
        (mix(fields), ...);
    });
}

// What can't be mixed comes from the heaviest one that overrides it, however light that is.
void CEnvBlender::Pick(const EnvData& data) {
    const auto getBest = [&](EEnvFlags flag) -> const EnvRecord& {
        EnvShare best = {ENV_GLOBAL, -1};
        for (const EnvShare& share : m_shares)
            if (data.located[share.id].flags & flag && share.weight > best.weight) best = share;
        return data.Get(best.id);
    };
    EnvRecord& record = m_result.record;
    record.clouds = getBest(ENV_FLAG_CLOUDS).clouds;
    record.sky.sunTexture = getBest(ENV_FLAG_SKY).sky.sunTexture;
    const EnvWater& water = getBest(ENV_FLAG_WATER).water;
    record.water.kind = water.kind;
    record.water.flags = water.flags;
    record.water.height = water.height;
    if (!water.patternTexture.IsEmpty()) record.water.patternTexture = water.patternTexture;
    if (!water.perturbTexture.IsEmpty()) record.water.perturbTexture = water.perturbTexture;
}

EnvSelection CEnvBlender::Select(const EnvData& data, EEnvFlags component) const {
    EnvSelection selection;
    auto& [first, second] = selection.shares;
    const auto offer = [&](const EnvShare& share) {
        if (share.weight <= second.weight) return;
        second = share;
        if (second.weight > first.weight) std::swap(first, second);
    };
    float globalWeight = m_globalWeight;
    for (const EnvShare& share : m_shares) {
        if (data.located[share.id].flags & component)
            offer(share);
        else
            globalWeight += share.weight;
    }
    offer({ENV_GLOBAL, globalWeight});

    const float total = first.weight + second.weight;
    for (EnvShare& share : selection.shares) share.weight /= total;
    selection.count = second.weight > 0 ? 2 : 1;
    return selection;
}
