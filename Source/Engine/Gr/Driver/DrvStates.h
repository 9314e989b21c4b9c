// Blend, depth and sampler states: how a pass meets the frame buffer and how its textures are sampled. The
// numbers are those of material files, which hold both as packed blocks: a mask of the states that differ
// from their defaults, then one value for each set bit.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

enum EDrvBlend : uint32_t {
    DRV_BLEND_ZERO = 1,
    DRV_BLEND_ONE,
    DRV_BLEND_SOURCE_COLOR,
    DRV_BLEND_INVERSE_SOURCE_COLOR,
    DRV_BLEND_SOURCE_ALPHA,
    DRV_BLEND_INVERSE_SOURCE_ALPHA,
    DRV_BLEND_DEST_ALPHA,
    DRV_BLEND_INVERSE_DEST_ALPHA,
    DRV_BLEND_DEST_COLOR,
    DRV_BLEND_INVERSE_DEST_COLOR,
    DRV_BLEND_SOURCE_ALPHA_SATURATE,
};
enum EDrvCull : uint32_t { DRV_CULL_NONE = 1, DRV_CULL_FRONT, DRV_CULL_BACK };
enum EDrvFill : uint32_t { DRV_FILL_WIREFRAME = 2, DRV_FILL_SOLID };
enum EDrvStencil : uint32_t {
    DRV_STENCIL_KEEP = 1,
    DRV_STENCIL_ZERO,
    DRV_STENCIL_REPLACE,  // by 0
    DRV_STENCIL_INCREMENT,
    DRV_STENCIL_DECREMENT,
    DRV_STENCIL_INVERT,
    DRV_STENCIL_INCREMENT_WRAP,
    DRV_STENCIL_DECREMENT_WRAP,
};
enum EDrvAddress : uint32_t { DRV_ADDRESS_WRAP = 1, DRV_ADDRESS_MIRROR, DRV_ADDRESS_CLAMP };
enum EDrvFilter : uint32_t { DRV_FILTER_NONE, DRV_FILTER_POINT, DRV_FILTER_LINEAR, DRV_FILTER_ANISOTROPIC };

// Comparisons are EShaderCompare.
struct DrvPassStates {
    uint32_t fill = DRV_FILL_SOLID;
    uint32_t alphaTest = 0;
    uint32_t sourceBlend = DRV_BLEND_ONE;
    uint32_t destBlend = DRV_BLEND_ZERO;
    uint32_t cull = DRV_CULL_BACK;
    uint32_t alphaReference = 0;
    uint32_t alphaCompare = 8;
    uint32_t blend = 0;
    uint32_t stencilPass = DRV_STENCIL_KEEP;
    uint32_t stencilCompare = 8;  // of 0 with the buffer

    bool operator==(const DrvPassStates&) const = default;
};

struct DrvSamplerStates {
    uint32_t addressU = DRV_ADDRESS_WRAP;
    uint32_t addressV = DRV_ADDRESS_WRAP;
    uint32_t addressW = DRV_ADDRESS_WRAP;
    uint32_t magFilter = DRV_FILTER_POINT;
    uint32_t minFilter = DRV_FILTER_POINT;
    uint32_t mipFilter = DRV_FILTER_NONE;
    float mipBias = 0;
    uint32_t maxAnisotropy = 1;

    bool operator==(const DrvSamplerStates&) const = default;
};

// The words of a packed block. Nothing when its length doesn't fit its mask, or it holds a state that isn't
// one of these.
std::optional<DrvPassStates> DrvReadPassStates(std::span<const uint32_t> words);
std::optional<DrvSamplerStates> DrvReadSamplerStates(std::span<const uint32_t> words);
