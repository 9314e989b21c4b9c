#include "Sandbox/Content/Scenery/Moods.h"

#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"

namespace {

// The fog has the horizon's colour. `glow` is around the sun, and `band` along the horizon below it.
constexpr struct SkyColors {
    uint32_t horizon, low, zenith, glow, band;
} SKIES[MOODS] = {
    {0xBCD4E8, 0x78AEE6, 0x2F68C4, 0xFFF6DE, 0xE6ECE8},
    {0xA8BCB8, 0xC0D4D4, 0x90B4DC, 0xF4F0D8, 0xC4D0C0},
    {0xDCD4BC, 0x88B2DC, 0x386CBC, 0xFFE6B0, 0xFFDC9C},
    {0x6C5C84, 0x4C4C8C, 0x141C48, 0x8C78A8, 0xFF9450},
};

// Enough to move grass. Capes only stream behind runners.
constexpr float BREEZE = 45;

// Intensities are halved, since maps double the light.
EnvRecord GetAfternoon() {
    return {
        .clouds = {.opacity = 0.95f,
                   .fadeBand = 0.1f,
                   .altitude = 4800,
                   .scale = 2.8f,
                   .drift = 0.12f,
                   .texture = SCENERY_FILE_CLOUD_SHEET},
        .grading = {.bloom = 0.04f},
        .fog = {.nearDistance = 2600, .farDistance = 24000},
        .light = {0xFFB0CCFF, 0.34f, 0xFFFFDC98, 0.49f, LAND_SUN_ELEVATION},
        // The panorama doesn't move, since its clouds are lit from the west.
        .sky = {.hazeDistance = 0.09f,
                .panorama = SCENERY_FILE_PANORAMA,
                .wisps = SCENERY_FILE_WISPS,
                .wispsScroll = 0.06f,
                .sunSize = 0.5f,
                .sunTexture = SCENERY_FILE_SUN},
        .water = {{.waveAmplitude = 0.5f,
                   .rippleScale = 2.2f,
                   .distortion = 1,
                   .rippleSpeed = 1.3f,
                   .patternScale = 2.2f,
                   .patternSpeed = 0.5f,
                   .fresnel = 0.62f,
                   .specular = 3.7f,
                   .specularSize = 0.5f,
                   .absorptionColor = 0x9C085878,
                   .patternColor = 0x1CC0F0F0},
                  1,
                  ENV_WATER_REFLECTS_ALL,
                  0,
                  SCENERY_FILE_WATER_PATTERN,
                  SCENERY_FILE_RIPPLES},
        .wind = {.direction = 0.5f, .gust = 0.3f, .speed = BREEZE},
    };
}

void MakeMisty(EnvRecord& record) {
    record.clouds.opacity = 0.3f;
    record.grading.bloom = 0.06f;
    record.fog.nearDistance = 0;
    record.fog.farDistance = 4400;
    record.light = {0xFFC0DCE0, 0.45f, 0xFFF8F0C0, 0.36f, LAND_SUN_ELEVATION};
    record.sky.hazeOffset = 0.2f;
    record.sky.hazeDistance = 0.8f;
    record.sky.sunSize = 0.25f;
    record.wind.speed = BREEZE / 2;
}

// The size of the ripples doesn't change: blending it would make them swim.
void MakeGolden(EnvRecord& record) {
    record.grading.bloom = 0.05f;
    record.light = {0xFFC0CAF4, 0.34f, 0xFFFFD080, 0.47f, LAND_SUN_ELEVATION};
    record.sky.sunSize = 0.6f;
    record.water.specular = 5;
}

void MakeDusk(EnvRecord& record) {
    record.clouds.opacity = 0;
    record.grading.bloom = 0.22f;
    record.fog.nearDistance = 1200;
    record.fog.farDistance = 20000;
    record.light = {0xFF8C98F0, 0.3f, 0xFFFF9C68, 0.34f, LAND_SUN_ELEVATION};
    record.sky.panorama = SCENERY_FILE_PANORAMA_DUSK;
    record.sky.wisps = SCENERY_FILE_WISPS_DUSK;
    record.sky.sunTexture = SCENERY_FILE_MOON;
    record.sky.sunSize = 0.22f;
    record.water.specular = 1;
    record.water.specularSize = 0.25f;
    record.water.absorptionColor = 0xB8102844;
    record.water.patternColor = 0x108080B0;
    record.wind.speed = BREEZE / 2;
}

}  // namespace

EnvRecord MoodGetRecord(EMood mood) {
    EnvRecord record = GetAfternoon();
    record.fog.color = 0xFF000000 | SKIES[mood].horizon;
    record.sky.ramp = SCENERY_FILE_RAMPS + uint32_t(mood);
    if (mood == MOOD_MISTY_WOOD) MakeMisty(record);
    if (mood == MOOD_GOLDEN_LAKE) MakeGolden(record);
    if (mood == MOOD_DUSK) MakeDusk(record);
    return record;
}

Coord3f MoodGetSun() { return -EnvLight{.sunElevation = LAND_SUN_ELEVATION}.GetSunDirection(); }

PaintColor MoodPaintSky(EMood mood, const Coord3f& direction) {
    const SkyColors& sky = SKIES[mood];
    const float height = std::max(-direction.z, 0.0f);
    PaintColor color = PaintMix(PaintRgb(sky.horizon), PaintRgb(sky.low), 1 - std::exp(-height * 7));
    color = PaintMix(color, PaintRgb(sky.zenith), PaintStep(0, 1.15f, std::pow(height, 0.9f)));
    const float west = std::pow((1 - direction.x) / 2, 4.0f);
    color =
        PaintMix(color, PaintRgb(sky.band),
                 west * PaintStep(-0.02f, 0.08f, height) * std::min(1.5f * std::exp(-height * 4.5f), 1.0f));
    const float fromSun = MathLength(direction - MoodGetSun());
    return PaintMix(color, PaintRgb(sky.glow), 0.5f * std::exp(-fromSun * 4.5f));
}
