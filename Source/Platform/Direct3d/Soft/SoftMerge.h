// Combines a group of pixels with the targets: depth and stencil tests, and blending.
#pragma once

#include "Platform/Direct3d/Soft/SoftDraw.h"

SIMD_INLINE SoftWords SoftLoadGroup(const SoftPlane& plane, Coord2i at) {
    const auto* upper = reinterpret_cast<const float*>(plane.GetRow(static_cast<uint32_t>(at.y)) + at.x);
    return SoftWords(SoftJoin(Load4(upper), Load4(upper + plane.pitch)));
}

SIMD_INLINE void SoftStoreGroup(const SoftPlane& plane, Coord2i at, const SoftWords& group) {
    uint32_t* upper = plane.GetRow(static_cast<uint32_t>(at.y)) + at.x;
    Store4(upper, SoftLowHalf(SimdFloats(group)));
    Store4(upper + plane.pitch, SoftHighHalf(SimdFloats(group)));
}

constexpr int32_t SOFT_STENCIL_BITS = 8, SOFT_STENCIL_MAX = 0xFF;
constexpr float SoftGetDepthMax(ESoftTexel kind) { return kind == SOFT_TEXEL_DEPTH_16 ? 0xFFFF : 0xFFFFFF; }

SIMD_INLINE SimdInts SoftChangeStencil(const SoftStates& states, const SimdInts& stencil) {
    switch (states.stencilPass) {
        case D3D_STENCIL_ZERO: return SimdInts{};
        case D3D_STENCIL_REPLACE: return SoftSplat(int32_t{states.stencilReference});
        case D3D_STENCIL_INCREMENT: return SimdMin(stencil + 1, SoftSplat(SOFT_STENCIL_MAX));
        case D3D_STENCIL_DECREMENT: return SimdMax(stencil - 1, SimdInts{});
        case D3D_STENCIL_INVERT: return stencil ^ SOFT_STENCIL_MAX;
        case D3D_STENCIL_INCREMENT_WRAP: return (stencil + 1) & SOFT_STENCIL_MAX;
        case D3D_STENCIL_DECREMENT_WRAP: return (stencil - 1) & SOFT_STENCIL_MAX;
        default: return stencil;
    }
}

// Converts a depth of 0 … 1 to the plane's format.
SIMD_INLINE SimdInts SoftQuantizeDepth(const SoftPlane& plane, const SimdFloats& depth) {
    return SimdToInts(SoftClamp(depth, 0, 1) * SoftGetDepthMax(plane.kind));
}

SIMD_INLINE SimdInts SoftTestDepth(const SoftStates& states, const SoftWords& held, const SimdInts& depth) {
    return SoftCompare(states.depthOutcomes, depth, SimdInts(held >> SOFT_STENCIL_BITS));
}

// Tests the covered pixels, writes the depth and stencil of those that pass, and returns them.
SIMD_INLINE SimdInts SoftMergeDepth(const SoftStates& states, const SoftPlane& plane, Coord2i at,
                                    const SimdInts& depth, const SimdInts& inside) {
    const SoftWords held = SoftLoadGroup(plane, at);
    const auto stencil = SimdInts(held & SOFT_STENCIL_MAX);
    SimdInts covered = inside & SoftTestDepth(states, held, depth);
    if (states.stencilOutcomes != SOFT_ANY_OUTCOME)
        covered &= SoftCompare(states.stencilOutcomes, SoftSplat(int32_t{states.stencilReference}), stencil);
    const SoftWords upper = states.writesDepth ? SoftWords(depth) : held >> SOFT_STENCIL_BITS;
    const SoftWords merged = upper << SOFT_STENCIL_BITS | SoftWords(SoftChangeStencil(states, stencil));
    SoftStoreGroup(plane, at, held ^ ((held ^ merged) & SoftWords(covered)));
    return covered;
}

// Factors and colours are from 0 to 1.
SIMD_INLINE SoftColors SoftGetBlendFactors(ED3dBlend blend, const SoftColors& source,
                                           const SoftColors& dest) {
    const auto all = [](const SimdFloats& factor) { return SoftColors{{factor, factor, factor, factor}}; };
    const auto invert = [](const SoftColors& colors) {
        const auto& [red, green, blue, alpha] = colors.channels;
        return SoftColors{{1 - red, 1 - green, 1 - blue, 1 - alpha}};
    };
    const SimdFloats &sourceAlpha = source.channels[3], &destAlpha = dest.channels[3];
    switch (blend) {
        case D3D_BLEND_ZERO: return {};
        case D3D_BLEND_SOURCE_COLOR: return source;
        case D3D_BLEND_INVERSE_SOURCE_COLOR: return invert(source);
        case D3D_BLEND_SOURCE_ALPHA: return all(sourceAlpha);
        case D3D_BLEND_INVERSE_SOURCE_ALPHA: return all(1 - sourceAlpha);
        case D3D_BLEND_DEST_ALPHA: return all(destAlpha);
        case D3D_BLEND_INVERSE_DEST_ALPHA: return all(1 - destAlpha);
        case D3D_BLEND_DEST_COLOR: return dest;
        case D3D_BLEND_INVERSE_DEST_COLOR: return invert(dest);
        case D3D_BLEND_SOURCE_ALPHA_SATURATE: {
            const SimdFloats room = SimdMin(sourceAlpha, 1 - destAlpha);
            return {{room, room, room, SoftSplat(1.f)}};
        }
        default: return all(SoftSplat(1.f));
    }
}

SIMD_INLINE SoftWords SoftBlend(const SoftStates& states, const SoftColors& source, const SoftWords& held) {
    SoftColors colors = source;
#pragma GCC unroll 4
    for (SimdFloats& channel : colors.channels) channel = SoftClamp(channel, 0, 1);
    if (states.sourceBlend != D3D_BLEND_ONE || states.destBlend != D3D_BLEND_ZERO) {
        SoftColors dest = SoftUnpack(held);
#pragma GCC unroll 4
        for (SimdFloats& channel : dest.channels) channel *= 1.f / 255;
        const SoftColors ofSource = SoftGetBlendFactors(states.sourceBlend, colors, dest);
        const SoftColors ofDest = SoftGetBlendFactors(states.destBlend, colors, dest);
#pragma GCC unroll 4
        for (uint32_t i = 0; i < 4; ++i)
            colors.channels[i] =
                SimdMin(colors.channels[i] * ofSource.channels[i] + dest.channels[i] * ofDest.channels[i],
                        SoftSplat(1.f));
    }
    const auto toByte = [&](uint32_t i) { return SoftWords(SimdToInts(colors.channels[i] * 255 + 0.5f)); };
    return toByte(3) << 24 | toByte(0) << 16 | toByte(1) << 8 | toByte(2);
}

// A target with float texels stores red unchanged.
SIMD_INLINE void SoftMergeColor(const SoftStates& states, const SoftPlane& plane, Coord2i at,
                                const SoftColors& colors, const SimdInts& covered) {
    SoftWords held = SoftLoadGroup(plane, at);
    if (plane.kind == SOFT_TEXEL_OPAQUE) held |= 0xFF000000;
    const SoftWords merged =
        plane.kind == SOFT_TEXEL_FLOAT ? SoftWords(colors.channels[0]) : SoftBlend(states, colors, held);
    SoftStoreGroup(plane, at, held ^ ((held ^ merged) & SoftWords(covered) & states.colorMask));
}
