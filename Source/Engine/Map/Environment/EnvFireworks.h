// A display of fireworks in the sky: flashes, and rockets that burst into rings and spheres. One burst at a
// time lights the world, without flickering. It draws on the context's random numbers.
#pragma once

#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Map/Environment/EnvRecord.h"
#include "Engine/Sound/Snd.h"

// Particles, by their texture. Flashes are among the rings; nothing uses the last.
enum EEnvSparks { ENV_SPARKS_RING, ENV_SPARKS_SPHERE, ENV_SPARKS_SMOKE, ENV_SPARKS_SPARE, ENV_SPARKS };

struct EnvFireworksDesc {
    std::array<FilePath, ENV_SPARKS> textures;
    FilePath skyTexture = {};  // only opened, for a sky that may name it
    FilePath sound = {};
    uint32_t palette = 0;  // 0 is blue and orange, any other green
};

// What the global environment becomes during a display.
EnvRecord EnvFireworksMakeNight(EnvRecord record);

class CEnvFireworks {
public:
    explicit CEnvFireworks(const EnvFireworksDesc& desc);

    void Update(float seconds, const Coord3f& viewDirection);
    // For a camera at x = y = 0.
    const HGrModel& GetModel() const { return m_model; }

private:
    enum EEvent { FLASH, RING_ROCKET, SPHERE_ROCKET, EVENTS };

    struct Event {
        EEvent kind;
        Coord3f end;
        float seconds = 0, smokeSeconds = 0;
    };

    struct Particle {
        Coord3f position;
        Coord3f velocity = {};
        float life;
        float startSize = 0, endSize = 0;
        uint32_t color = 0xFFFFFFFF;
        float fadeIn = 0.1f, hold = 0;  // parts of its life
        float age = 0;
        bool isLight = false;

        float GetFade() const;
    };

    struct Sparks {
        TArray<Particle> particles;
        HGrDynaset dynaset;
    };

    void Spawn(float seconds);
    void Move(Sparks& sparks, float seconds);
    bool Run(Event& event, float seconds);  // false when it is over
    void BurstRing(const Coord3f& at);
    void BurstSphere(const Coord3f& at);
    void Add(EEnvSparks sparks, Particle particle, bool wantsLight = false);
    uint32_t PickColor() const;
    void ShineOn(float seconds);
    void WriteVertices(const Sparks& sparks, const Coord3f& right, const Coord3f& up);

    const uint32_t m_palette;
    std::array<Sparks, ENV_SPARKS> m_sparks;
    TArray<Event> m_events;
    std::array<float, EVENTS> m_waitSeconds{};

    const HGrLight m_light = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0, 0);
    bool m_isLightBusy = false;
    struct Glow {
        Coord3f color, direction;
    };
    Glow m_burst{}, m_glow{};  // what shines, and what is seen of it on the ground
    HGrModel m_model;
    HGrTexture m_skyTexture;
    HSound m_sound;
};
