// Reads textures for groups of pixels: point, bilinear, trilinear and anisotropic. Any thread.
#pragma once

#include "Platform/Direct3d/D3dStates.h"
#include "Platform/Direct3d/Soft/SoftImage.h"
#include "Platform/Direct3d/Soft/SoftLanes.h"

struct SoftSampler {
    std::shared_ptr<const CSoftImage> image;  // without one it reads (0, 0, 0, 1)
    ED3dAddress addressU, addressV;           // the faces of a cube are always clamped
    ED3dFilter magFilter, minFilter, mipFilter;
    float mipBias;
    uint32_t maxAnisotropy;
};

// A value for one group after the other, or the same for all.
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
    SoftStream coords[3];  // the third for cubes
    SoftStream level;      // added to the one that the slopes of the coordinates ask for, unless it is given
    bool isLevelGiven;
    bool needsOnlyAlpha;     // then the other results may stay as they are
    SimdFloats* results[4];  // may be where the coordinates are
};

// Whether it reads the same everywhere.
bool SoftIsSolid(const SoftSampler& sampler);
void SoftSample(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups);
