#include "Engine/Map/Environment/EnvLight.h"

#include "Engine/Map/Base/MapParams.h"

static constexpr float FILL_SHARE = 0.35f;  // of the sun's intensity
static constexpr float FILL_RADIANS = MATH_PI / 3;

CEnvLight::CEnvLight(const RectF& mapRect, const EnvLight& light) : m_values(light) {
    Apply();
    GrLightZoneSetExtent({}, mapRect, CHUNK_SIZE);
}

void CEnvLight::Update(const EnvLight& light, const Coord3f& viewDirection) {
    if (std::exchange(m_values, light) != light) Apply();
    const Coord3f back = -viewDirection;
    GrLightSetDirection(m_fill, back * std::cos(FILL_RADIANS) +
                                    MathCross(EnvGetViewSide(viewDirection), back) * std::sin(FILL_RADIANS));
}

HGrLightZone CEnvLight::GetZone(EEnvLightZone zone) const {
    switch (zone) {
        case ENV_LIGHT_ZONE_WORLD: return {};
        case ENV_LIGHT_ZONE_AGENTS: return m_agentZone;
        case ENV_LIGHT_ZONE_SKY: return m_skyZone;
        default: ASSERT_NO_CASE(zone);
    }
}

void CEnvLight::Apply() {
    for (const HGrLight& sun : {m_sun, m_skySun}) {
        GrLightSetColor(sun, m_values.sunColor, m_values.sunIntensity);
        GrLightSetAmbientColor(sun, m_values.ambientColor, m_values.ambientIntensity);
        GrLightSetDirection(sun, m_values.GetSunDirection());
    }
    GrLightSetColor(m_fill, 0xFFFFFFFF, FILL_SHARE * m_values.sunIntensity);
}

Coord3f EnvGetViewSide(const Coord3f& viewDirection) {
    const Coord3f side = {viewDirection.y, -viewDirection.x, 0};
    return MathLengthSq(side) > 1e-12f ? MathNormalize(side) : Coord3f{1, 0, 0};
}
