// A map's environment. Each frame it finds how the world looks at the camera, and hands that to the haze, the
// post-processing, the models' wind, the lights, the sky, the clouds and the water. On the interactive
// thread.
//
//     CEnvironment environment(mapRect, TRY(EnvImport(data, files)), &ground, *water);
//     environment.Update(seconds, target, viewDirection);       // each frame, with the camera's view
//     environment.Render(eye, models);                          // they want the camera moved to x = y = 0
#pragma once

#include "Engine/Map/Environment/EnvClouds.h"
#include "Engine/Map/Environment/EnvFireworks.h"
#include "Engine/Map/Environment/EnvLight.h"
#include "Engine/Map/Environment/EnvSky.h"

// How far one sees, in all environments. It counts from their next update.
void EnvSetDetailScale(float scale);

class CEnvironment {
public:
    // Opens all textures that the data names. The water must outlive it; the ground may be null.
    CEnvironment(const RectF& mapRect, EnvData data, const TrnGround* ground, MapWater& water);
    // Takes back its haze and its effects.
    ~CEnvironment();

    // Needs a device. The first one sends everything, the others what has changed.
    void Update(float seconds, const Coord3f& point, const Coord3f& viewDirection);
    // After an update.
    void Render(const Coord3f& eye, TArray<HGrModel>& models);

    // At once, the first one gets the second one's components; an unknown first tag is the global
    // environment. It still overrides only what it did before.
    void Fade(uint32_t fromTag, uint32_t toTag);
    // Night falls while they last. False when they do already.
    bool StartFireworks(const EnvFireworksDesc& desc);
    void StopFireworks();

    // As the last update found it.
    const EnvRecord& GetCurrent() const { return m_current; }
    const EnvRecord& GetGlobal() const { return m_data.global; }
    bool WantsReflection() const { return m_wantsReflection; }
    float GetWindStrength() const;
    float GetViewDistance() const;
    HGrLightZone GetLightZone(EEnvLightZone zone) const { return m_light.GetZone(zone); }

private:
    void SendHaze(const EnvFog& fog);
    void SendWind(float seconds, const EnvWind& wind);
    void UpdateWater(float seconds);

    EnvData m_data;
    MapWater& m_water;
    TArray<HGrTexture> m_textures;  // held, so that none is on its way when it is needed
    CEnvBlender m_blender;
    CEnvLight m_light;
    CEnvSky m_sky;
    CEnvClouds m_clouds;
    std::optional<CEnvFireworks> m_fireworks;
    EnvRecord m_beforeFireworks;

    // What was sent last.
    bool m_hasSent = false;
    EnvRecord m_current;
    float m_detailScale;
    Coord3f m_windVector = {1, 0, 0};
    double m_windSeconds = 0;
    bool m_wantsReflection = false;
};
