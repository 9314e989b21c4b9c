// Reads textures for groups of pixels: with point, bilinear, trilinear and anisotropic filters. Any thread
// may call.
#pragma once

#include "Platform/Direct3d/D3dStates.h"
#include "Platform/Direct3d/Soft/SoftImage.h"
#include "Platform/Direct3d/Soft/SoftLanes.h"

struct SoftSampler {
    std::shared_ptr<const CSoftImage> image;  // without an image it reads (0, 0, 0, 1)
    ED3dAddress addressU, addressV;           // cube faces are always clamped
    ED3dFilter magFilter, minFilter, mipFilter;
    float mipBias;
    uint32_t maxAnisotropy;
};

// A value for each group, or one value for all.
struct SoftStream {
    const SimdFloats* values;
    size_t step;

    SIMD_INLINE const SimdFloats& operator[](uint32_t group) const { return values[group * step]; }
    SIMD_INLINE const SimdFloats& Next() {
        const SimdFloats* value = values;
        values += step;
        return *value;
    }
};

struct SoftSampling {
    SoftStream coords[3];  // the third is for cubes
    SoftStream level;      // a bias for the level that the coordinates' slopes give, or the level itself
    bool isLevelGiven;
    bool needsOnlyAlpha;     // the other results may then stay unchanged
    SimdFloats* results[4];  // may overlap the coordinates
};

// Whether the sampler reads the same colour everywhere.
bool SoftIsSolid(const SoftSampler& sampler);
void SoftSample(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups);
