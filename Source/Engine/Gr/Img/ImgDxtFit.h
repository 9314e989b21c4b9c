// The DXT encoder: finds the endpoints and indices that show 4 × 4 pixels, for eight blocks at once: one in
// each SIMD lane.
//
// Colours are compared in the YCbCr of BT.709, where brightness counts twice. The first endpoints lie on the
// line on which the other channels follow the one that varies most, by least squares. From there on single
// channels of single endpoints move by one step as long as that brings the block nearer to its pixels.
#pragma once

#include <cstdint>

#include "Base/Rtl/Simd.h"

struct ImgDxtFitted {
    SimdInts endpoints;  // 0 in the low half, 1 in the high one
    SimdInts indices;
};

// HOLES: some pixels may not count. Their block has one colour less, and they get its last index.
template <bool HOLES>
class ImgDxtFitter {
public:
    static constexpr uint32_t PIXELS = 16;
    using Lanes = SimdInts[PIXELS];

    // Blue, green and red from 0 to 255, and for each pixel −1 if it counts, else 0.
    SIMD_INLINE ImgDxtFitter(const Lanes (&colors)[3], const Lanes& counts) : m_counts(counts) {
        for (uint32_t i = 0; i < PIXELS; ++i) {
            ToYuv(colors[2][i], colors[1][i], colors[0][i], m_yuv[0][i], m_yuv[1][i], m_yuv[2][i]);
            const SimdInts counting = HOLES ? counts[i] : SimdInts{} - 1;
            m_count -= counting;
            for (uint32_t c = 0; c < 3; ++c) m_sums[c] += colors[c][i] & counting;
        }
        m_isWhole = m_count == int32_t{PIXELS};
    }

    SIMD_INLINE ImgDxtFitted Fit() {
        SimdInts endpoints[2];
        FindLine(endpoints);
        Improve(endpoints);
        return {m_best.endpoints[0] | m_best.endpoints[1] << 16, m_best.indices};
    }

private:
    typedef double Doubles __attribute__((vector_size(8 * SIMD_LANES)));
    typedef int64_t Longs __attribute__((vector_size(8 * SIMD_LANES)));

    struct Candidate {
        SimdInts endpoints[2]{}, indices{};
        SimdInts differences[3]{};  // of the pixels from what is shown, summed up: blue, green, red
    };

    SIMD_INLINE static Doubles ToDoubles(const SimdInts& v) { return __builtin_convertvector(v, Doubles); }
    SIMD_INLINE static SimdInts Abs(const SimdInts& v) { return SimdMax(v, -v); }

    // 24 bits each.
    SIMD_INLINE static void ToYuv(const SimdInts& r, const SimdInts& g, const SimdInts& b, SimdInts& y,
                                  SimdInts& u, SimdInts& v) {
        y = r * 13992 + g * 47053 + b * 4748;
        u = b * 32897 - g * 25356 - r * 7540 + 8388480;
        v = r * 32897 - g * 29881 - b * 3015 + 8388480;
    }

    // Both ends of the line as 5:6:5, in the order that tells how many colours there are.
    SIMD_INLINE void FindLine(SimdInts (&endpoints)[2]) const {
        SimdInts lowest[3], highest[3], ranges[3];
        Doubles sums[3]{};
        for (uint32_t c = 0; c < 3; ++c) {
            lowest[c] = SimdInts{} + INT32_MAX;
            highest[c] = SimdInts{};
            SimdInts sum{};
            for (uint32_t i = 0; i < PIXELS; ++i) {
                const SimdInts& value = m_yuv[c][i];
                lowest[c] = SimdMin(lowest[c], HOLES ? value | (~m_counts[i] & INT32_MAX) : value);
                highest[c] = SimdMax(highest[c], HOLES ? value & m_counts[i] : value);
                sum += HOLES ? value & m_counts[i] : value;
            }
            ranges[c] = SimdMax(highest[c] - lowest[c], SimdInts{});
            sums[c] = ToDoubles(sum);
        }
        const SimdInts byV = (ranges[2] > ranges[0] * 2) & (ranges[2] > ranges[1]);
        const SimdInts byU = ~byV & (ranges[1] > ranges[0] * 2);
        const auto choose = [&](const SimdInts& y, const SimdInts& u, const SimdInts& v) {
            return byV ? v : byU ? u : y;
        };

        const Doubles count = ToDoubles(SimdMax(m_count, SimdInts{} + 1));
        const SimdInts low = choose(lowest[0], lowest[1], lowest[2]);
        const SimdInts high = choose(highest[0], highest[1], highest[2]);
        const Longs byVLong = __builtin_convertvector(byV, Longs),
                    byULong = __builtin_convertvector(byU, Longs);
        const Doubles sum = byVLong ? sums[2] : byULong ? sums[1] : sums[0];
        const Doubles mean = sum / count;
        Doubles squares{}, products[3]{};
        for (uint32_t i = 0; i < PIXELS; ++i) {
            Doubles offset = ToDoubles(choose(m_yuv[0][i], m_yuv[1][i], m_yuv[2][i])) - mean;
            if constexpr (HOLES) offset *= -ToDoubles(m_counts[i]);
            squares += offset * offset;
            for (uint32_t c = 0; c < 3; ++c) products[c] += offset * ToDoubles(m_yuv[c][i]);
        }

        Doubles ends[2][3];
        for (uint32_t c = 0; c < 3; ++c) {
            const Doubles slope = products[c] / squares;
            const Longs isSteady = (squares >= 1.0) & (slope <= 100.0) & (slope >= -100.0);
            const Doubles used = isSteady ? slope : Doubles{};
            const Doubles start = (sums[c] - used * sum) / count;
            const SimdInts isItself = c == 2 ? byV : c == 1 ? byU : ~(byU | byV);
            const Longs isItselfLong = __builtin_convertvector(isItself, Longs);
            for (uint32_t e = 0; e < 2; ++e) {
                const Doubles at = ToDoubles(e ? high : low), value = used * at + start;
                ends[e][c] = isItselfLong ? at : Truncate(value < 0.0 ? Doubles{} : value);
            }
        }
        for (uint32_t e = 0; e < 2; ++e) endpoints[e] = Quantise(ends[e], e ? 254 : 0);

        const SimdInts isEqual = endpoints[0] == endpoints[1], isBlueFull = (endpoints[1] & 31) == 31;
        endpoints[0] += isEqual & isBlueFull;
        endpoints[1] -= isEqual & ~isBlueFull;
        Order(endpoints);
    }

    // Values are not negative.
    SIMD_INLINE static Doubles Truncate(const Doubles& v) {
        return __builtin_convertvector(__builtin_convertvector(v, Longs), Doubles);
    }

    SIMD_INLINE static SimdInts Quantise(const Doubles (&yuv)[3], int32_t rounding) {
        const auto toByte = [](const Doubles& sum) {
            const Doubles value = sum * 0x1p-32;
            return __builtin_convertvector(value < 0.0     ? Doubles{}
                                           : value > 255.0 ? Doubles{} + 255.0
                                                           : value,
                                           SimdInts);
        };
        const Doubles y = yuv[0] * 65536.0;
        const SimdInts red = toByte(y + yuv[2] * 103197.0 - 865677082624.0);
        const SimdInts green = toByte(y - yuv[1] * 12272.0 - yuv[2] * 30688.0 + 360378793984.0);
        const SimdInts blue = toByte(y + yuv[1] * 121613.0 - 1020160638976.0);
        const auto narrow = [rounding](const SimdInts& v, int32_t most) {
            return (v * most + rounding) * 32897 >> 23;  // / 255
        };
        return narrow(red, 31) << 11 | narrow(green, 63) << 5 | narrow(blue, 31);
    }

    // Four colours when the first endpoint is the larger one.
    SIMD_INLINE void Order(SimdInts (&endpoints)[2]) const {
        const SimdInts larger = SimdMax(endpoints[0], endpoints[1]),
                       smaller = SimdMin(endpoints[0], endpoints[1]);
        endpoints[0] = m_isWhole ? larger : smaller;
        endpoints[1] = m_isWhole ? smaller : larger;
    }

    SIMD_INLINE SimdInts Evaluate(Candidate& candidate) const {
        SimdInts colors[4][3], yuv[4][3];
        for (uint32_t e = 0; e < 2; ++e) {
            const SimdInts& end = candidate.endpoints[e];
            const SimdInts blue = end & 31, green = end >> 5 & 63, red = end >> 11;
            colors[e][0] = blue << 3 | blue >> 2;
            colors[e][1] = green << 2 | green >> 4;
            colors[e][2] = red << 3 | red >> 2;
        }
        for (uint32_t c = 0; c < 3; ++c) {
            const SimdInts &first = colors[0][c], &second = colors[1][c];
            const SimdInts half = (first + second + 1) >> 1;
            colors[2][c] = (first * 2 + second + 1) * 21846 >> 16;  // / 3
            colors[3][c] = (first + second * 2 + 1) * 21846 >> 16;
            if constexpr (HOLES) colors[2][c] = m_isWhole ? colors[2][c] : half;
        }
        for (uint32_t k = 0; k < 4; ++k) {
            ToYuv(colors[k][2], colors[k][1], colors[k][0], yuv[k][0], yuv[k][1], yuv[k][2]);
            // Farther away than any pixel, so that only those that don't count get it.
            if (HOLES && k == 3) yuv[k][0] = m_isWhole ? yuv[k][0] : SimdInts{} + (1 << 28);
        }

        SimdInts error{}, shown[4]{};  // how many pixels have each colour
        candidate.indices = SimdInts{};
        for (uint32_t i = 0; i < PIXELS; ++i) {
            SimdInts nearest, index{};
            for (int32_t k = 0; k < 4; ++k) {
                const SimdInts distance = Abs(m_yuv[0][i] - yuv[k][0]) * 2 + Abs(m_yuv[1][i] - yuv[k][1]) +
                                          Abs(m_yuv[2][i] - yuv[k][2]);
                if (!k) {
                    nearest = distance;
                    continue;
                }
                const SimdInts isNearer = distance < nearest;
                nearest = SimdMin(distance, nearest);
                index = isNearer ? SimdInts{} + k : index;
            }
            const SimdInts counting = HOLES ? m_counts[i] : SimdInts{} - 1;
            error += nearest & counting;
            for (int32_t k = 1; k < 4; ++k) shown[k] -= (index == k) & counting;
            candidate.indices |= (index | (~counting & 3)) << 2 * i;
        }
        shown[0] = m_count - shown[1] - shown[2] - shown[3];
        for (uint32_t c = 0; c < 3; ++c) {
            candidate.differences[c] = m_sums[c];
            for (uint32_t k = 0; k < 4; ++k) candidate.differences[c] -= shown[k] * colors[k][c];
        }
        return error;
    }

    // The six moves: each channel of either endpoint. One that has helped is tried again.
    SIMD_INLINE void Improve(const SimdInts (&first)[2]) {
        constexpr int32_t GOOD_ENOUGH = 1 << 19, MOVES = 6;
        Candidate candidate;
        candidate.endpoints[0] = first[0];
        candidate.endpoints[1] = first[1];
        SimdInts move{}, least = SimdInts{} + INT32_MAX, isOpen = SimdInts{} - 1;
        while (true) {
            const SimdInts error = Evaluate(candidate);
            const SimdInts isBetter = isOpen & (error < least);
            const auto keep = [&](SimdInts& best, const SimdInts& now) { best = isBetter ? now : best; };
            keep(least, error);
            keep(m_best.indices, candidate.indices);
            for (uint32_t e = 0; e < 2; ++e) keep(m_best.endpoints[e], candidate.endpoints[e]);
            for (uint32_t c = 0; c < 3; ++c) keep(m_best.differences[c], candidate.differences[c]);
            move += isBetter & (move > 0);
            isOpen &= (move < MOVES) & (least >= m_count * GOOD_ENOUGH);
            if (!SimdAny(isOpen)) return;

            const SimdInts isGreen = (move >> 1) == 1, isRed = (move >> 1) == 2, isSecond = (move & 1) == 1;
            const SimdInts unit = isRed ? SimdInts{} + 2048 : isGreen ? SimdInts{} + 32 : SimdInts{} + 1;
            const SimdInts field = isRed     ? SimdInts{} + 0xF800
                                   : isGreen ? SimdInts{} + 0x7E0
                                             : SimdInts{} + 31;
            const SimdInts& difference = isRed     ? m_best.differences[2]
                                         : isGreen ? m_best.differences[1]
                                                   : m_best.differences[0];
            const SimdInts from = isSecond ? m_best.endpoints[1] : m_best.endpoints[0];
            const SimdInts to = (from & ~field) | ((from + (difference > 0 ? unit : -unit)) & field);
            candidate.endpoints[0] = isSecond ? m_best.endpoints[0] : to;
            candidate.endpoints[1] = isSecond ? to : m_best.endpoints[1];
            Order(candidate.endpoints);
            move += 1;
        }
    }

    const Lanes& m_counts;
    SimdInts m_yuv[3][PIXELS];
    SimdInts m_count{}, m_sums[3]{}, m_isWhole;
    Candidate m_best;
};
