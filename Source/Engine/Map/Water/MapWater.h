// Water: one large disc around the viewer, which rises and falls with the tide and mirrors what stands above
// it. It needs no map. Loading needs no device; all is on the interactive thread.
//
//     const MapWaterPtr water = MapWaterCreate();
//     ... set the camera's projection and view ...                                   // each frame
//     if (MapWaterUpdate(*water, seconds, sunDirection, sunColor, params))
//         MapWaterRenderPrepare(*water, modelsWithTheMirroredCamera);
//     MapWaterCollectModels(*water, models);       // they want the camera moved to x = y = 0
#pragma once

#include <memory>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Scene/GrModel.h"

// Colours are ARGB 8888.
struct MapWaterLook {
    float waveAmplitude = 1;  // the tide is at most three times this
    float rippleScale = 1;    // at 1 their texture repeats after 2,000 units
    float distortion = 1;     // how far ripples bend what is mirrored
    float rippleSpeed = 1;
    float patternScale = 1;  // at 1 it repeats after 4,000 units
    float patternSpeed = 1;
    float fresnel = 0.5f;  // how much more is mirrored in a flat view
    float specular = 0;    // the strength of the sun's glitter
    float specularSize = 0.5f;
    uint32_t absorptionColor = 0xC080B0D0;  // of the water itself; its alpha hides the bottom
    uint32_t patternColor = 0x60808080;     // of what floats on it

    bool operator==(const MapWaterLook&) const = default;
};

struct MapWaterParams {
    float height = 0;  // counted upward
    float farDistance = 28072;
    Coord2f windDirection = {0.707107f, 0.707107f};
    MapWaterLook look = {};
};

// The look asks for one, and gets the best up to it that the device can draw.
enum EWaterTechnique : uint8_t {
    WATER_FLAT,        // the pattern alone
    WATER_MIRROR,      // a still mirror under flickering noise
    WATER_RIPPLED,     // ripples bend mirror and pattern
    WATER_FRESNEL,     // clear from above, a mirror toward the horizon
    WATER_GLITTERING,  // and the sun's highlight
    WATER_TECHNIQUES,
};

enum EWaterQuality : uint8_t { WATER_QUALITY_LOW, WATER_QUALITY_HIGH };

constexpr uint32_t WATER_CHUNK_VERSION = 1;
constexpr uint32_t WATER_NOISE_LAYERS = 32;  // the first of a chunk's files

struct MapWater;
struct MapWaterDestroy {
    void operator()(MapWater* water) const;
};
using MapWaterPtr = std::unique_ptr<MapWater, MapWaterDestroy>;

MapWaterPtr MapWaterCreate();
Result<MapWaterPtr> MapWaterLoad(std::span<const std::byte> data, std::span<const FilePath> files);

// Without a name the pattern is black, and the ripples are made by rule. Ripples are a signed bump map.
void MapWaterSetPatternTexture(MapWater& water, const FilePath& name);
void MapWaterSetPerturbTexture(MapWater& water, const FilePath& name);
void MapWaterSetReflectQuality(MapWater& water, EWaterQuality quality);
// Says that a later update may have this look, so that its shader is built with the first frame.
void MapWaterExpect(MapWater& water, const MapWaterLook& look);

// The current projection and view are the camera's. The sun's direction is that of its light. Returns whether
// the reflection is needed.
bool MapWaterUpdate(MapWater& water, float seconds, const Coord3f& sunDirection, uint32_t sunColor,
                    const MapWaterParams& params);
float MapWaterGetLevel(const MapWater& water);  // a z
EWaterTechnique MapWaterGetTechnique(const MapWater& water);

// Draws the reflection. Afterwards the models may get other cameras.
void MapWaterRenderPrepare(MapWater& water, std::span<const HGrModel> models);
// After an update.
void MapWaterCollectModels(MapWater& water, TArray<HGrModel>& models);
