// The sun, as the lights of the graphics scene.
#pragma once

#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Map/Environment/EnvRecord.h"

enum EEnvLightZone : uint32_t {
    ENV_LIGHT_ZONE_WORLD,
    ENV_LIGHT_ZONE_AGENTS,  // the world's lights, and one that turns with the view
    ENV_LIGHT_ZONE_SKY,     // the sun alone
};

class CEnvLight {
public:
    CEnvLight(const RectF& mapRect, const EnvLight& light);

    void Update(const EnvLight& light, const Coord3f& viewDirection);
    HGrLightZone GetZone(EEnvLightZone zone) const;

private:
    void Apply();

    EnvLight m_values;
    const HGrLightZone m_agentZone = GrLightZoneCreate(), m_skyZone = GrLightZoneCreate(true);
    const HGrLight m_sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0);
    const HGrLight m_skySun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0, m_skyZone);
    const HGrLight m_fill = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0, m_agentZone);
};

// To the right of a view, and level. One that is straight up or down gets any such direction.
Coord3f EnvGetViewSide(const Coord3f& viewDirection);
