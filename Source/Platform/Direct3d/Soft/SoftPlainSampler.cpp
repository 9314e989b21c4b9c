#include "Platform/Direct3d/Soft/SoftPlainSampler.h"

#include "Platform/Direct3d/Soft/SoftTexels.h"

namespace {

struct Level {
    float width, height;   // in 256ths of a texel
    int32_t lastU, lastV;  // the maximum position, or for wrapping a mask
    int32_t pitch, start;
};

// The first of two neighbouring texels, and the share of the second.
struct PlainPlace {
    SimdInts texel, fraction;
};

template <bool WRAPS>
SIMD_INLINE PlainPlace FindBetween(const SimdFloats& place, float size, int32_t last) {
    SimdInts fixed = SimdToInts(place * size + 0.5f) - SOFT_HALF_TEXEL;
    if (WRAPS)
        fixed &= last;
    else
        fixed = SimdMin(SimdMax(fixed, SimdInts{}), last + SimdInts{});
    return {fixed >> SOFT_FRACTION_BITS, fixed & (SOFT_TEXEL - 1)};
}

template <bool WRAPS_U, bool WRAPS_V>
SIMD_INLINE SoftSplitTexels ReadLevel(const uint32_t* texels, const SimdFloats& u, const SimdFloats& v,
                                      const Level& level) {
    const PlainPlace x = FindBetween<WRAPS_U>(u, level.width, level.lastU);
    const PlainPlace y = FindBetween<WRAPS_V>(v, level.height, level.lastV);
    const SoftIndices at(y.texel * level.pitch + x.texel);
    texels += level.start;
    SoftWords upper[2], lower[2];
    SoftLoadPairs(texels, at, upper);
    SoftLoadPairs(texels + level.pitch, at, lower);
    return SoftMixFour(upper, lower, x.fraction, y.fraction);
}

template <bool WRAPS_U, bool WRAPS_V, bool MIXES_LEVELS>
class TPlainReader {
public:
    SIMD_INLINE TPlainReader(const SoftSampler& sampler)
        : m_texels(sampler.image->GetTexels()),
          m_width(static_cast<float>(sampler.image->GetSize().x)),
          m_height(static_cast<float>(sampler.image->GetSize().y)),
          m_lastLevel(sampler.mipFilter == D3D_FILTER_NONE
                          ? 0
                          : static_cast<int32_t>(sampler.image->GetLevels()) - 1) {
        for (uint32_t level = 0; level <= static_cast<uint32_t>(m_lastLevel); ++level) {
            const Coord2u size = SoftGetLevelSize(sampler.image->GetSize(), level);
            const auto width = static_cast<int32_t>(size.x) * SOFT_TEXEL,
                       height = static_cast<int32_t>(size.y) * SOFT_TEXEL;
            const auto getBack = [](bool wraps) { return wraps ? 1 : SOFT_TEXEL; };
            m_levels[level] = {static_cast<float>(width),
                               static_cast<float>(height),
                               width - getBack(WRAPS_U),
                               height - getBack(WRAPS_V),
                               static_cast<int32_t>(SoftGetPitch(size.x)),
                               sampler.image->GetLevelStarts()[level]};
        }
    }

    // Decodes the rows that the groups read.
    SIMD_INLINE void Prepare(const CSoftImage& image, const SoftSampling& sampling, uint32_t groups) const {
        constexpr float farAway = 1e4f;
        SimdFloats top = SoftSplat(farAway), bottom = SoftSplat(-farAway);
        SimdInts isNear = SoftSplat(-1);
        int32_t finest = INT32_MAX, coarsest = 0;
        for (uint32_t group = 0; group < groups; ++group) {
            const SimdFloats &u = sampling.coords[0][group], &v = sampling.coords[1][group];
            int32_t levels[2] = {};
            if (m_lastLevel) FindLevels(u, v, levels);
            finest = std::min(finest, std::min(levels[0], levels[1]));
            coarsest = std::max(coarsest, std::max(levels[0], levels[1]));
            const SimdFloats place = WRAPS_V ? v : SoftClamp(v, 0, 1);
            isNear &= SoftAbs(place) < farAway;
            top = SimdMin(top, place);
            bottom = SimdMax(bottom, place);
        }
        if (SoftAny(~isNear)) return image.NeedAllRows();
        float first = top[0], last = bottom[0];
        for (uint32_t lane = 1; lane < SIMD_LANES; ++lane) {
            first = std::min(first, top[lane]);
            last = std::max(last, bottom[lane]);
        }
        constexpr int32_t bits = MIXES_LEVELS ? SOFT_FRACTION_BITS : 0, mask = (1 << bits) - 1;
        for (int32_t level = finest >> bits; level <= (coarsest + mask) >> bits; ++level)
            image.NeedRows(static_cast<uint32_t>(level), first, last);
    }

    template <bool ONLY_ALPHA>
    SIMD_INLINE void Run(const SoftSampling& sampling, uint32_t groups) const {
        const SimdFloats *us = sampling.coords[0].values, *vs = sampling.coords[1].values;
        SimdFloats *red = sampling.results[0], *green = sampling.results[1], *blue = sampling.results[2],
                   *alpha = sampling.results[3];
        for (uint32_t group = 0; group < groups; ++group) {
            SimdFloats u = *us, v = *vs;
            us += sampling.coords[0].step, vs += sampling.coords[1].step;
            int32_t levels[2] = {};
            if (m_lastLevel) FindLevels(u, v, levels);
            if (!WRAPS_U) u = SoftClamp(u, 0, 1);
            if (!WRAPS_V) v = SoftClamp(v, 0, 1);

            const SoftSplitTexels texels = Read(u, v, levels);
            const auto blueRed = SimdInts(texels.blueRed), greenAlpha = SimdInts(texels.greenAlpha);
            alpha[group] = SimdToFloats(greenAlpha >> 16) * (1.f / 255);
            if (ONLY_ALPHA) continue;
            red[group] = SimdToFloats(blueRed >> 16) * (1.f / 255);
            green[group] = SimdToFloats(greenAlpha & 0xFF) * (1.f / 255);
            blue[group] = SimdToFloats(blueRed & 0xFF) * (1.f / 255);
        }
    }

private:
    // Finds the levels for both 2 × 2 squares of a group, with fractions if levels are mixed. The first and
    // third lane suffice.
    SIMD_INLINE void FindLevels(const SimdFloats& u, const SimdFloats& v, int32_t (&levels)[2]) const {
        const auto getSquares = [this](Float4 slopeU, Float4 slopeV) {
            slopeU *= m_width, slopeV *= m_height;
            return slopeU * slopeU + slopeV * slopeV;
        };
        const auto getAcross = [](Float4 upper) {
            return __builtin_shufflevector(upper, upper, 1, 1, 3, 3) - upper;
        };
        const Float4 upperU = SoftLowHalf(u), upperV = SoftLowHalf(v);
        const Float4 squares = _mm_max_ps(getSquares(getAcross(upperU), getAcross(upperV)),
                                          getSquares(SoftHighHalf(u) - upperU, SoftHighHalf(v) - upperV));
        constexpr int32_t exponentBits = 23, bias = 127;
        if (MIXES_LEVELS) {
            // Half the logarithm, accurate to a thousandth.
            const Int4 exponents = (Int4(squares) >> exponentBits) - bias;
            const Float4 rest =
                __builtin_convertvector(Int4(squares) & ((1 << exponentBits) - 1), Float4) * 0x1p-23f;
            const Float4 logarithm = __builtin_convertvector(exponents, Float4) + rest +
                                     rest * (1 - rest) * (0.423f - 0.16f * rest);
            const Int4 fixed = __builtin_convertvector(logarithm * (0.5f * SOFT_TEXEL), Int4);
            levels[0] = std::clamp(fixed[0], 0, m_lastLevel * SOFT_TEXEL);
            levels[1] = std::clamp(fixed[2], 0, m_lastLevel * SOFT_TEXEL);
            return;
        }
        // The nearest level changes when the squared size is twice a power of four.
        const Int4 exponents = (Int4(squares * 2.f) >> exponentBits) - bias;
        levels[0] = std::clamp(exponents[0] >> 1, 0, m_lastLevel);
        levels[1] = std::clamp(exponents[2] >> 1, 0, m_lastLevel);
    }

    // Usually both squares read the same two levels, and only mix them differently.
    SIMD_INLINE SoftSplitTexels Read(const SimdFloats& u, const SimdFloats& v,
                                     const int32_t (&levels)[2]) const {
        constexpr int32_t bits = MIXES_LEVELS ? SOFT_FRACTION_BITS : 0, mask = (1 << bits) - 1;
        const int32_t whole = levels[0] >> bits, otherWhole = levels[1] >> bits;
        const int32_t fraction = levels[0] & mask, otherFraction = levels[1] & mask;
        if (whole != otherWhole)
            return Join(ReadBetween(u, v, whole, fraction, fraction),
                        ReadBetween(u, v, otherWhole, otherFraction, otherFraction));
        return ReadBetween(u, v, whole, fraction, otherFraction);
    }

    SIMD_INLINE SoftSplitTexels ReadBetween(const SimdFloats& u, const SimdFloats& v, int32_t level,
                                            int32_t fraction, int32_t otherFraction) const {
        const SoftSplitTexels texels = ReadLevel<WRAPS_U, WRAPS_V>(m_texels, u, v, m_levels[level]);
        if (!MIXES_LEVELS || !(fraction | otherFraction)) return texels;
        const SimdInts fractions = {fraction, fraction, otherFraction, otherFraction,
                                    fraction, fraction, otherFraction, otherFraction};
        return SoftMix(texels, ReadLevel<WRAPS_U, WRAPS_V>(m_texels, u, v, m_levels[level + 1]), fractions);
    }

    // Takes the first square's texels from `first`, and the second square's from `second`.
    SIMD_INLINE static SoftSplitTexels Join(const SoftSplitTexels& first, const SoftSplitTexels& second) {
        const auto join = [](const SoftShorts& a, const SoftShorts& b) {
            return SoftShorts(__builtin_shufflevector(SimdInts(a), SimdInts(b), 0, 1, 10, 11, 4, 5, 14, 15));
        };
        return {join(first.blueRed, second.blueRed), join(first.greenAlpha, second.greenAlpha)};
    }

    const uint32_t* const m_texels;
    const float m_width, m_height;
    const int32_t m_lastLevel;
    Level m_levels[SOFT_LEVELS_MAX];
};

template <class Reader>
SIMD_INLINE void Run(const Reader& reader, const CSoftImage& image, const SoftSampling& sampling,
                     uint32_t groups) {
    if (image.MissesRows()) reader.Prepare(image, sampling, groups);
    if (sampling.needsOnlyAlpha)
        reader.template Run<true>(sampling, groups);
    else
        reader.template Run<false>(sampling, groups);
}

template <bool WRAPS_U, bool WRAPS_V>
SIMD_INLINE void ReadAll(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups) {
    if (sampler.mipFilter == D3D_FILTER_LINEAR)
        Run(TPlainReader<WRAPS_U, WRAPS_V, true>(sampler), *sampler.image, sampling, groups);
    else
        Run(TPlainReader<WRAPS_U, WRAPS_V, false>(sampler), *sampler.image, sampling, groups);
}

SOFT_KERNEL void SamplePlain(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups) {
    const bool wrapsU = sampler.addressU == D3D_ADDRESS_WRAP, wrapsV = sampler.addressV == D3D_ADDRESS_WRAP;
    if (wrapsU && wrapsV) return ReadAll<true, true>(sampler, sampling, groups);
    if (wrapsU) return ReadAll<true, false>(sampler, sampling, groups);
    if (wrapsV) return ReadAll<false, true>(sampler, sampling, groups);
    ReadAll<false, false>(sampler, sampling, groups);
}

}  // namespace

bool SoftIsPlain(const SoftSampler& sampler, const SoftSampling& sampling) {
    const CSoftImage& image = *sampler.image;
    const auto isPlainSide = [](ED3dAddress address, uint32_t size) {
        return address == D3D_ADDRESS_CLAMP || (address == D3D_ADDRESS_WRAP && std::has_single_bit(size));
    };
    return image.GetKind() <= SOFT_TEXEL_OPAQUE && !image.IsCube() &&
           isPlainSide(sampler.addressU, image.GetSize().x) &&
           isPlainSide(sampler.addressV, image.GetSize().y) && sampler.magFilter == D3D_FILTER_LINEAR &&
           sampler.minFilter == D3D_FILTER_LINEAR && !sampling.isLevelGiven && !sampler.mipBias &&
           !sampling.level.step && sampling.level[0][0] == 0;
}

void SoftSamplePlain(const SoftSampler& sampler, const SoftSampling& sampling, uint32_t groups) {
    SamplePlain(sampler, sampling, groups);
}
