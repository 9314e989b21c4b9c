// The DXT encoder: finds the endpoints and indices that show 4 × 4 pixels best, for eight blocks at once: one
// in each SIMD lane.
//
// The colours of a block lie near a line. Every pixel gets a step on it, and the endpoints follow from all
// steps by least squares; with these, as coarse as 5:6:5 makes them, the steps are taken anew, and once more.
// Flat blocks look best as a mixture of two endpoints that shows their mean, so that competes too.
#pragma once

#include "Base/Rtl/Simd.h"

struct ImgDxtFitted {
    SimdInts endpoints;  // 0 in the low half, 1 in the high one
    SimdInts indices;
};

// HOLES: pixels may have a count of 0 instead of 1, and black as their colour. They don't matter to the
// others, but leave their block with one colour less, and get index 0.
template <bool HOLES>
class ImgDxtFitter {
public:
    static constexpr uint32_t PIXELS = 16;
    using Lanes = SimdFloats[PIXELS];

    // Blue, green and red from 0 to 255.
    SIMD_INLINE ImgDxtFitter(const Lanes (&colors)[3], const Lanes& counts)
        : m_colors(colors), m_counts(counts) {
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i) {
            for (uint32_t c = 0; c < 3; ++c) {
                m_sums[c] += colors[c][i];
                for (uint32_t d = c; d < 3; ++d) m_products[c][d] += colors[c][i] * colors[d][i];
            }
            if constexpr (HOLES) m_count += counts[i];
        }
        if constexpr (HOLES) {
            m_isWhole = m_count == float(PIXELS);
            m_last = m_isWhole ? m_last : SimdFloats{} + 2.0f;
            m_count = SimdMax(m_count, SimdFloats{} + 1.0f);
        } else {
            m_count += float(PIXELS);
        }
        m_perCount = 1.0f / m_count;
        m_squares = m_products[0][0] + m_products[1][1] + m_products[2][2];
    }

    SIMD_INLINE ImgDxtFitted Fit() {
        TakeFlat();
        Improve(Improve(TakeFirstSteps()));
        return MakeBlock();
    }

private:
    static constexpr float FIELD_MAX[3] = {31, 63, 31};
    static constexpr int32_t FIELD_SHIFT[3] = {0, 5, 11};
    static constexpr int32_t LOW_BITS = 0x55555555;

    SIMD_INLINE static SimdInts Widen(const SimdInts& field, uint32_t channel) {
        return channel == 1 ? field << 2 | field >> 4 : field << 3 | field >> 2;
    }
    // Where the divisor is 0, what this is multiplied with is 0 too.
    SIMD_INLINE static SimdFloats Divide(const SimdFloats& dividend, const SimdFloats& divisor) {
        return dividend / (divisor > 0.0f ? divisor : SimdFloats{} + 1.0f);
    }

    struct Candidate {
        SimdFloats error{};  // summed squares
        SimdInts endpoints[2]{};
        SimdInts steps{};  // two bits for each pixel
    };

    // Where the pixels lie between the endpoints.
    struct Steps {
        SimdFloats sum{}, squares{};
        SimdFloats colors[3]{};  // each times the pixel's step
        SimdFloats packed[2]{};  // two bits for each of eight pixels
    };

    // The mean of all, one third of the way between endpoints that are neighbours in every channel.
    SIMD_INLINE void TakeFlat() {
        SimdFloats shownSquares{}, product{};
        for (uint32_t c = 0; c < 3; ++c) {
            const SimdInts thirds = SimdToInts(m_sums[c] * m_perCount * (FIELD_MAX[c] * 3 / 255) + 0.5f);
            const SimdInts first = (thirds + 1) * 21846 >> 16, second = thirds - first * 2;
            m_best.endpoints[0] |= first << FIELD_SHIFT[c];
            m_best.endpoints[1] |= second << FIELD_SHIFT[c];
            const SimdFloats shown = SimdToFloats((Widen(first, c) * 2 + Widen(second, c) + 1) * 21846 >> 16);
            shownSquares += shown * shown;
            product += shown * m_sums[c];
        }
        m_best.steps += LOW_BITS;
        m_best.error = m_squares - 2.0f * product + m_count * shownSquares;
        if constexpr (HOLES) m_best.error = m_isWhole ? m_best.error : SimdFloats{} + 1e30f;
    }

    // Along the line on which all channels go with the one that varies most.
    SIMD_INLINE Steps TakeFirstSteps() const {
        const auto covariance = [&](uint32_t c, uint32_t d) {
            return m_products[c < d ? c : d][c < d ? d : c] - m_sums[c] * m_sums[d] * m_perCount;
        };
        const SimdFloats blue = covariance(0, 0), green = covariance(1, 1), red = covariance(2, 2);
        const SimdInts byGreen = green > blue, byRed = red > SimdMax(blue, green);
        SimdFloats direction[3];
        for (uint32_t c = 0; c < 3; ++c) {
            direction[c] = byGreen ? covariance(1, c) : covariance(0, c);
            direction[c] = byRed ? covariance(2, c) : direction[c];
        }

        Lanes positions;
        SimdFloats lowest = SimdFloats{} + 1e30f, highest = SimdFloats{} - 1e30f;
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i) {
            const SimdFloats at = positions[i] = Project(i, direction);
            const SimdInts counts = HOLES ? m_counts[i] > 0.0f : SimdInts{} - 1;
            lowest = HOLES ? (counts ? SimdMin(lowest, at) : lowest) : SimdMin(lowest, at);
            highest = HOLES ? (counts ? SimdMax(highest, at) : highest) : SimdMax(highest, at);
        }
        return TakeSteps(positions, lowest, Divide(m_last, highest - lowest));
    }

    SIMD_INLINE SimdFloats Project(uint32_t pixel, const SimdFloats (&direction)[3]) const {
        return m_colors[0][pixel] * direction[0] + m_colors[1][pixel] * direction[1] +
               m_colors[2][pixel] * direction[2];
    }

    SIMD_INLINE Steps TakeSteps(const Lanes& positions, const SimdFloats& start,
                                const SimdFloats& scale) const {
        Steps steps;
        float place = 1;
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i, place = i == PIXELS / 2 ? 1 : place * 4) {
            const SimdFloats at = (positions[i] - start) * scale;
            SimdFloats step = SimdRound(SimdMin(SimdMax(at, SimdFloats{}), m_last));
            if constexpr (HOLES) step *= m_counts[i];
            steps.sum += step;
            steps.squares += step * step;
            for (uint32_t c = 0; c < 3; ++c) steps.colors[c] += step * m_colors[c][i];
            steps.packed[i * 2 / PIXELS] += step * place;
        }
        return steps;
    }

    // Finds the best endpoints for the steps, and the best steps for these endpoints.
    SIMD_INLINE Steps Improve(const Steps& from) {
        // A pixel is shown as ((last − step) · first + step · second) / last.
        const SimdFloats mixed = m_last * from.sum - from.squares;
        const SimdFloats firstSquares = m_last * m_last * m_count - 2.0f * m_last * from.sum + from.squares;
        const SimdFloats determinant = firstSquares * from.squares - mixed * mixed;
        const SimdInts isLine = determinant > 0.5f;
        const SimdFloats inverse = Divide(m_last, determinant);
        Candidate candidate;
        SimdFloats first[3], span[3], firstDot{}, spanDot{}, crossDot{};
        for (uint32_t c = 0; c < 3; ++c) {
            const SimdFloats toSecond = from.colors[c], toFirst = m_last * m_sums[c] - toSecond;
            const SimdFloats mean = m_sums[c] * m_perCount;
            const SimdFloats ideal[2] = {
                isLine ? (from.squares * toFirst - mixed * toSecond) * inverse : mean,
                isLine ? (firstSquares * toSecond - mixed * toFirst) * inverse : mean};
            SimdFloats shown[2];
            for (uint32_t e = 0; e < 2; ++e) {
                const SimdFloats inRange = SimdMin(SimdMax(ideal[e] * (FIELD_MAX[c] / 255), SimdFloats{}),
                                                   SimdFloats{} + FIELD_MAX[c]);
                const SimdInts field = SimdToInts(inRange + 0.5f);
                candidate.endpoints[e] |= field << FIELD_SHIFT[c];
                shown[e] = SimdToFloats(Widen(field, c));
            }
            first[c] = shown[0];
            span[c] = shown[1] - shown[0];
            firstDot += first[c] * first[c];
            spanDot += span[c] * span[c];
            crossDot += first[c] * span[c];
        }

        Lanes positions;
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i) positions[i] = Project(i, span);
        const Steps steps = TakeSteps(positions, crossDot, Divide(m_last, spanDot));

        // The squared differences follow from the sums.
        const SimdFloats perStep = 1.0f / m_last;
        SimdFloats product{};
        for (uint32_t c = 0; c < 3; ++c)
            product += first[c] * m_sums[c] + span[c] * steps.colors[c] * perStep;
        const SimdFloats shownSquares = m_count * firstDot + 2.0f * crossDot * steps.sum * perStep +
                                        spanDot * steps.squares * perStep * perStep;
        candidate.error = m_squares - 2.0f * product + shownSquares;
        candidate.steps = SimdToInts(steps.packed[0]) | SimdToInts(steps.packed[1]) << 16;
        const SimdInts isBetter = candidate.error < m_best.error;
        m_best.error = isBetter ? candidate.error : m_best.error;
        m_best.steps = isBetter ? candidate.steps : m_best.steps;
        for (uint32_t e = 0; e < 2; ++e)
            m_best.endpoints[e] = isBetter ? candidate.endpoints[e] : m_best.endpoints[e];
        return steps;
    }

    // The number of colours depends on which endpoint is larger, and the order of the steps on which comes
    // first.
    SIMD_INLINE ImgDxtFitted MakeBlock() const {
        const SimdInts first = m_best.endpoints[0], second = m_best.endpoints[1];
        const SimdInts odd = m_best.steps & LOW_BITS, two = m_best.steps >> 1 & LOW_BITS;
        // With four colours, the steps 0 to 3 have the indices 0, 2, 3 and 1.
        SimdInts exchange = first < second;
        SimdInts indices = ((odd ^ two) << 1 | two) ^ (exchange & LOW_BITS);
        if constexpr (HOLES) {
            // With three colours, the steps 0 to 2 have the indices 0, 2 and 1.
            const SimdInts isReversed = first > second;
            const SimdInts ofThree = odd << 1 | (isReversed ? ~(odd | two) & LOW_BITS : two);
            indices = m_isWhole ? indices : ofThree;
            exchange = m_isWhole ? exchange : isReversed;
        }
        SimdInts endpoint0 = exchange ? second : first, endpoint1 = exchange ? first : second;
        // Equal endpoints would mean three colours: one moves away, and every pixel stays with the other.
        const SimdInts isEqual = (endpoint0 == endpoint1) & m_isWhole;
        const SimdInts isBlueFull = (endpoint0 & 31) == 31;
        indices = isEqual ? (isBlueFull ? SimdInts{} : SimdInts{} + LOW_BITS) : indices;
        endpoint0 += isEqual & ~isBlueFull & 1;
        endpoint1 -= isEqual & isBlueFull & 1;
        return {endpoint0 | endpoint1 << 16, indices};
    }

    const Lanes (&m_colors)[3];
    const Lanes& m_counts;
    SimdFloats m_count{}, m_perCount, m_sums[3]{}, m_products[3][3]{}, m_squares{};
    SimdInts m_isWhole = SimdInts{} - 1;      // without holes
    SimdFloats m_last = SimdFloats{} + 3.0f;  // the second endpoint's step

    Candidate m_best;
};
