#include "Platform/Direct3d/Soft/SoftSampler.h"

#include "Platform/Direct3d/Soft/SoftPlainSampler.h"
#include "Platform/Direct3d/Soft/SoftTexels.h"

namespace {

constexpr float DEPTH_UNIT = 1.f / 0xFFFFFF;

struct Spot {
    SimdFloats u, v;
    SimdInts faceStart = {};
};

// The first of two neighbouring texels, and the share of the second.
struct Between {
    SimdInts texel, fraction;
};

SIMD_INLINE Between Address(ED3dAddress address, const SimdFloats& coord, const SimdInts& size,
                            const SimdInts& isPoint) {
    SimdFloats place = coord;
    if (address == D3D_ADDRESS_WRAP) place -= SoftFloor(place);
    if (address == D3D_ADDRESS_MIRROR) place = SoftAbs(place - 2 * SoftFloor(place * 0.5f + 0.5f));
    const SimdInts end = size << SOFT_FRACTION_BITS;
    SimdInts fixed = SimdToInts(SoftClamp(place, 0, 1) * SimdToFloats(end) + 0.5f);
    fixed = isPoint ? fixed & -SOFT_TEXEL : fixed - SOFT_HALF_TEXEL;
    if (address == D3D_ADDRESS_WRAP) {
        fixed += end & fixed >> 31;
        fixed = fixed < end ? fixed : 0;
    } else {
        fixed = SimdMin(SimdMax(fixed, SimdInts{}), end - SOFT_TEXEL);
    }
    return {fixed >> SOFT_FRACTION_BITS, fixed & (SOFT_TEXEL - 1)};
}

// Texels with four channels of eight bits.
struct ByteTexels {
    float scale, offset;

    SIMD_INLINE SoftSplitTexels Mix(const SoftWords (&upper)[2], const SoftWords (&lower)[2],
                                    const SimdInts& x, const SimdInts& y) const {
        return SoftMixFour(upper, lower, x, y);
    }
    SIMD_INLINE SoftColors GetColors(const SoftSplitTexels& texels) const {
        const auto blueRed = SimdInts(texels.blueRed), greenAlpha = SimdInts(texels.greenAlpha);
        const auto widen = [&](const SimdInts& channel) { return (SimdToFloats(channel) + offset) * scale; };
        return {
            {widen(blueRed >> 16), widen(greenAlpha & 0xFF), widen(blueRed & 0xFF), widen(greenAlpha >> 16)}};
    }
};

// Texels with a single number.
struct WideTexels {
    bool isDepth;

    SIMD_INLINE SimdFloats Mix(const SoftWords (&upper)[2], const SoftWords (&lower)[2], const SimdInts& x,
                               const SimdInts& y) const {
        return SoftMix(SoftMix(Read(upper[0]), Read(upper[1]), x), SoftMix(Read(lower[0]), Read(lower[1]), x),
                       y);
    }
    SIMD_INLINE SimdFloats Read(const SoftWords& texels) const {
        return isDepth ? SimdToFloats(SimdInts(texels >> 8)) * DEPTH_UNIT : SimdFloats(texels);
    }
    SIMD_INLINE SoftColors GetColors(const SimdFloats& red) const {
        const SimdFloats one = SoftSplat(1.f), others = isDepth ? red : one;
        return {{red, others, others, one}};
    }
};

template <class Texels>
class TReader {
public:
    SIMD_INLINE TReader(const SoftSampler& sampler, Texels texels)
        : m_sampler(sampler),
          m_image(*sampler.image),
          m_texels(texels),
          m_addressU(m_image.IsCube() ? D3D_ADDRESS_CLAMP : sampler.addressU),
          m_addressV(m_image.IsCube() ? D3D_ADDRESS_CLAMP : sampler.addressV),
          m_width(static_cast<int32_t>(m_image.GetSize().x)),
          m_height(static_cast<int32_t>(m_image.GetSize().y)),
          m_lastLevel(sampler.mipFilter == D3D_FILTER_NONE ? 0 : static_cast<float>(m_image.GetLevels() - 1)),
          m_isMagPoint(sampler.magFilter < D3D_FILTER_LINEAR ? -1 : 0),
          m_isMinPoint(sampler.minFilter < D3D_FILTER_LINEAR ? -1 : 0) {}

    SIMD_INLINE void Run(const SoftSampling& sampling, uint32_t groups) const {
        for (uint32_t group = 0; group < groups; ++group) {
            const SoftColors colors =
                m_image.IsCube() ? ReadCube(sampling, group) : ReadFlat(sampling, group);
#pragma GCC unroll 4
            for (uint32_t i = 0; i < 4; ++i) sampling.results[i][group] = colors.channels[i];
        }
    }

private:
    SIMD_INLINE auto ReadLevel(const Spot& spot, const SimdInts& level, const SimdInts& isPoint) const {
        const SimdInts width = SimdMax(SoftSplat(m_width) >> level, SoftSplat(1));
        const SimdInts height = SimdMax(SoftSplat(m_height) >> level, SoftSplat(1));
        const Between x = Address(m_addressU, spot.u, width, isPoint);
        const Between y = Address(m_addressV, spot.v, height, isPoint);

        SimdInts early, late;
        std::memcpy(&early, m_image.GetLevelStarts().data(), sizeof(early));
        std::memcpy(&late, m_image.GetLevelStarts().data() + SIMD_LANES, sizeof(late));
        const SimdInts pitch = SoftGetPitch(width);
        const SimdInts first =
            spot.faceStart + __builtin_shuffle(early, late, level) + y.texel * pitch + x.texel;
        const SimdInts below = first + pitch;
        SoftWords upper[2], lower[2];
        SoftLoadPairs(m_image.GetTexels(), SoftIndices(first), upper);
        SoftLoadPairs(m_image.GetTexels(), SoftIndices(below), lower);
        return m_texels.Mix(upper, lower, x.fraction, y.fraction);
    }

    SIMD_INLINE SoftColors Read(const Spot& spot, const SimdFloats& level) const {
        const SimdInts isPoint = level > 0 ? SoftSplat(m_isMinPoint) : SoftSplat(m_isMagPoint);
        SimdInts fixed = SimdToInts(SoftClamp(level, 0, m_lastLevel) * SOFT_TEXEL);
        if (m_sampler.mipFilter == D3D_FILTER_POINT) fixed = (fixed + SOFT_HALF_TEXEL - 1) & -SOFT_TEXEL;
        const SimdInts fraction = fixed & (SOFT_TEXEL - 1);
        auto texels = ReadLevel(spot, fixed >> SOFT_FRACTION_BITS, isPoint);
        if (SoftAny(-fraction))
            texels = SoftMix(texels, ReadLevel(spot, (fixed + SOFT_TEXEL - 1) >> SOFT_FRACTION_BITS, isPoint),
                             fraction);
        return m_texels.GetColors(texels);
    }

    // `square` is the squared size of a pixel in texels.
    SIMD_INLINE SimdFloats GetLevel(const SimdFloats& square, const SoftSampling& sampling,
                                    uint32_t group) const {
        const SimdFloats bias = sampling.level[group] + m_sampler.mipBias;
        return sampling.isLevelGiven ? bias : SoftLog2(SoftClamp(square, 1e-10f, 1e20f)) * 0.5f + bias;
    }

    SIMD_INLINE SoftColors ReadFlat(const SoftSampling& sampling, uint32_t group) const {
        const Spot spot = {sampling.coords[0][group], sampling.coords[1][group]};
        if (m_lastLevel == 0 && m_isMagPoint == m_isMinPoint)
            return m_texels.GetColors(ReadLevel(spot, SimdInts{}, SoftSplat(m_isMagPoint)));

        const auto getSquare = [this](const Spot& slope) {
            const SimdFloats x = slope.u * static_cast<float>(m_width),
                             y = slope.v * static_cast<float>(m_height);
            return x * x + y * y;
        };
        const Spot across = {SoftSlopeX(spot.u), SoftSlopeX(spot.v)};
        const Spot down = {SoftSlopeY(spot.u), SoftSlopeY(spot.v)};
        const SimdFloats acrossSquare = getSquare(across), downSquare = getSquare(down);
        const SimdFloats longer = SimdMax(acrossSquare, downSquare);
        if (m_sampler.minFilter != D3D_FILTER_ANISOTROPIC || sampling.isLevelGiven)
            return Read(spot, GetLevel(longer, sampling, group));

        const SimdFloats shorter = SimdMax(SimdMin(acrossSquare, downSquare), SoftSplat(1.f));
        const SimdFloats ratio =
            SoftClamp(SoftSqrt(longer / shorter), 1, static_cast<float>(m_sampler.maxAnisotropy));
        const SimdInts isAcross = acrossSquare > downSquare;
        return ReadAlong(spot, Spot{isAcross ? across.u : down.u, isAcross ? across.v : down.v}, ratio,
                         GetLevel(longer / (ratio * ratio), sampling, group));
    }

    // The mean of several samples along the longer axis of the pixel's area.
    SIMD_INLINE SoftColors ReadAlong(const Spot& middle, const Spot& side, const SimdFloats& ratio,
                                     const SimdFloats& level) const {
        const auto count = static_cast<uint32_t>(std::max(ratio[0], ratio[2]) + 0.5f);
        if (count == 1) return Read(middle, level);
        const float share = 1 / static_cast<float>(count);
        // Each sample is as wide as the shorter axis.
        const SimdFloats reach = 1 - 1 / ratio;
        SoftColors sum = {};
        for (uint32_t i = 0; i < count; ++i) {
            const SimdFloats along = reach * (static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f);
            const SoftColors colors = Read(Spot{middle.u + side.u * along, middle.v + side.v * along}, level);
#pragma GCC unroll 4
            for (uint32_t channel = 0; channel < 4; ++channel)
                sum.channels[channel] += colors.channels[channel] * share;
        }
        return sum;
    }

    SIMD_INLINE SoftColors ReadCube(const SoftSampling& sampling, uint32_t group) const {
        SimdFloats x = sampling.coords[0][group], y = sampling.coords[1][group],
                   z = sampling.coords[2][group];
        const SimdFloats longest = SimdMax(SoftAbs(x), SimdMax(SoftAbs(y), SoftAbs(z)));
        const SimdInts isX = SoftAbs(x) == longest, isY = ~isX & (SoftAbs(y) == longest);
        const SimdInts isBack = (isX ? x : isY ? y : z) < 0;
        const SimdInts face = (isX ? SoftSplat(0) : isY ? SoftSplat(2) : SoftSplat(4)) - isBack;

        // Coordinates on a cube with edges of length 1 are continuous across its edges, so their slopes give
        // the level.
        const SimdFloats scale = 0.5f / longest;
        x *= scale, y *= scale, z *= scale;
        const SimdFloats u = isX ? (isBack ? z : -z) : (isBack & ~isY) ? -x : x;
        const SimdFloats v = isY ? (isBack ? -z : z) : -y;
        const auto getSquare = [](const SimdFloats& a, const SimdFloats& b, const SimdFloats& c) {
            return a * a + b * b + c * c;
        };
        const SimdFloats square = SimdMax(getSquare(SoftSlopeX(x), SoftSlopeX(y), SoftSlopeX(z)),
                                          getSquare(SoftSlopeY(x), SoftSlopeY(y), SoftSlopeY(z)));
        return Read(Spot{u + 0.5f, v + 0.5f, face * m_image.GetFaceStride()},
                    GetLevel(square * static_cast<float>(m_width * m_width), sampling, group));
    }

    const SoftSampler& m_sampler;
    const CSoftImage& m_image;
    const Texels m_texels;
    const ED3dAddress m_addressU, m_addressV;
    const int32_t m_width, m_height;
    const float m_lastLevel;
    const int32_t m_isMagPoint, m_isMinPoint;  // as lanes represent Booleans
};

SOFT_KERNEL void SampleBytes(const SoftSampler& sampler, ByteTexels texels, const SoftSampling& sampling,
                             uint32_t groups) {
    TReader(sampler, texels).Run(sampling, groups);
}

SOFT_KERNEL void SampleWide(const SoftSampler& sampler, WideTexels texels, const SoftSampling& sampling,
                            uint32_t groups) {
    TReader(sampler, texels).Run(sampling, groups);
}

}  // namespace

static void FillTexels(const SoftSampling& sampling, uint32_t groups, const std::array<float, 4>& color) {
    for (uint32_t i = 0; i < 4; ++i)
        std::fill_n(reinterpret_cast<float*>(sampling.results[i]), groups * SIMD_LANES, color[i]);
}

bool SoftIsSolid(const SoftSampler& sampler) {
    return !sampler.image ||
           (sampler.image->GetSolidColor() && sampler.image->GetKind() <= SOFT_TEXEL_OPAQUE);
}

void SoftSample(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups) {
    if (!sampler.image) return FillTexels(sampling, groups, {0, 0, 0, 1});
    if (SoftIsSolid(sampler)) {
        const auto channel = [argb = *sampler.image->GetSolidColor()](uint32_t shift) {
            return static_cast<float>(argb >> shift & 0xFF) * (1.f / 255);
        };
        return FillTexels(sampling, groups, {channel(16), channel(8), channel(0), channel(24)});
    }
    if (SoftIsPlain(sampler, sampling)) return SoftSamplePlain(sampler, sampling, groups);
    if (sampler.image->MissesRows()) sampler.image->NeedAllRows();
    switch (sampler.image->GetKind()) {
        case SOFT_TEXEL_COLOR:
        case SOFT_TEXEL_OPAQUE: return SampleBytes(sampler, {1.f / 255, 0}, sampling, groups);
        case SOFT_TEXEL_SIGNED: return SampleBytes(sampler, {1.f / 127, -128}, sampling, groups);
        case SOFT_TEXEL_FLOAT: return SampleWide(sampler, {.isDepth = false}, sampling, groups);
        case SOFT_TEXEL_DEPTH_24:
        case SOFT_TEXEL_DEPTH_16: return SampleWide(sampler, {.isDepth = true}, sampling, groups);
    }
}
