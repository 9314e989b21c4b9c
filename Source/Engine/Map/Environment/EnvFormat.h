// The Environment chunk. Behind the signature stand sub-chunks without lengths, in the order of their tags:
// a counted table for each component, the environments that choose from them, their tags and their polygons.
#pragma once

#include "Base/Rtl/Math.h"

constexpr uint32_t ENV_MAGIC = 0x92991030;
constexpr uint16_t ENV_VERSION = 16;
// The version's upper half. From this one on, skies have a haze offset.
constexpr uint16_t ENV_FORM_HAZE_OFFSET = 1;

enum EEnvTag : uint8_t {
    ENV_TAG_CLOUDS,
    ENV_TAG_GRADING,
    ENV_TAG_FOG,
    ENV_TAG_LIGHT,
    ENV_TAG_NAME,
    ENV_TAG_SKY,
    ENV_TAG_WATER,
    ENV_TAG_WIND,
    ENV_COMPONENTS,
    ENV_TAG_GLOBAL = ENV_COMPONENTS,
    ENV_TAG_LOCATED,
    ENV_TAG_TAGS = 11,
    ENV_TAG_POLYGONS,  // may be missing
};

constexpr uint16_t ENV_STORED_NONE = 0xFFFF;  // for a file; for an environment, the global one
constexpr uint8_t ENV_STORED_INACTIVE = 0x1;

// What one step of a stored number is. Other bytes are fractions.
constexpr float ENV_STEP_FRACTION = 1.0f / 256;
constexpr float ENV_STEP_ANGLE = 2 * MATH_PI / 256;
constexpr float ENV_STEP_CLOUD_SCALE = 15.0f / 256;  // from 1
constexpr float ENV_STEP_SCROLL = 1.0f / 32768;      // from −1
constexpr float ENV_STEP_WIND_SPEED = 1000.0f / 256;

#pragma pack(push, 1)

struct EnvStoredColor {
    uint8_t blue, green, red;
};

struct EnvStoredClouds {
    uint8_t opacity, fadeBand;
    uint32_t altitude;
    uint8_t scale, drift;
    uint16_t texture;
};

struct EnvStoredGrading {
    uint8_t bloom, saturation, tintAmount;
    EnvStoredColor tintColor;
};

struct EnvStoredFog {
    EnvStoredColor color;
    uint32_t nearDistance, farDistance;
    int32_t topHeight, bottomHeight;
};

struct EnvStoredLight {
    EnvStoredColor ambientColor;
    uint8_t ambientIntensity;
    EnvStoredColor sunColor;
    uint8_t sunIntensity;
};

struct EnvStoredName {
    uint16_t name;
};

struct EnvStoredSky {
    uint8_t domeScale;
    uint16_t ramp, panorama, wisps, sunTexture;
    uint8_t hazeDistance;
    uint16_t panoramaScroll, wispsScroll;
    uint8_t sunSize;
    uint8_t hazeOffset;  // not in the first form
};

struct EnvStoredWater {
    uint8_t kind, flags, reserved[3];
    float height, waveAmplitude, rippleScale, distortion, rippleSpeed, patternScale, patternSpeed;
    float fresnel, specular, specularSize;
    uint32_t absorptionColor, patternColor;
    uint16_t patternTexture, perturbTexture;
};

struct EnvStoredWind {
    uint8_t direction, elevation, gust, speed;
};

// An entry of each table. A located environment overrides the components for which it isn't the first.
struct EnvStoredChoice {
    uint16_t entries[ENV_COMPONENTS];
};

struct EnvStoredGlobal {
    EnvStoredChoice choice;
    uint8_t sunElevation;
};

struct EnvStoredLocated {
    EnvStoredChoice choice;
    int32_t x, y;
    uint32_t innerRadius, outerRadius;
};

struct EnvStoredTag {
    uint16_t tag, environment;
    uint8_t flags;
};

// The polygon's points follow.
struct EnvStoredPolygon {
    uint8_t pointCount;
    uint16_t environment;
};

#pragma pack(pop)

static_assert(sizeof(EnvStoredClouds) == 10 && sizeof(EnvStoredFog) == 19 && sizeof(EnvStoredSky) == 16 &&
              sizeof(EnvStoredWater) == 57 && sizeof(EnvStoredLocated) == 32);
