// Finds the endpoints and indices that show 4 × 4 pixels best, for eight blocks at once: one in each lane.
//
// The colours of a block lie near a line. Every pixel gets a step on it, and the endpoints follow from all
// steps by least squares; with these, as coarse as 5:6:5 makes them, the steps are taken anew, and once more.
// Flat blocks look best as a mixture of two endpoints that shows their mean, so that competes too.
#pragma once

#include "Engine/Gr/Img/ImgSimd.h"

struct ImgDxtFitted {
    ImgInts endpoints;  // 0 in the low half, 1 in the high one
    ImgInts indices;
};

// HOLES: pixels may have a count of 0 instead of 1, and black as their colour. They don't matter to the
// others, but leave their block with one colour less, and get index 0.
template <bool HOLES>
class ImgDxtFitter {
public:
    static constexpr uint32_t PIXELS = 16;
    using Lanes = ImgFloats[PIXELS];

    // Blue, green and red from 0 to 255.
    IMG_INLINE ImgDxtFitter(const Lanes (&colors)[3], const Lanes& counts)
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
            m_last = m_isWhole ? m_last : ImgFloats{} + 2.0f;
            m_count = ImgMax(m_count, ImgFloats{} + 1.0f);
        } else {
            m_count += float(PIXELS);
        }
        m_perCount = 1.0f / m_count;
        m_squares = m_products[0][0] + m_products[1][1] + m_products[2][2];
    }

    IMG_INLINE ImgDxtFitted Fit() {
        TakeFlat();
        Improve(Improve(TakeFirstSteps()));
        return MakeBlock();
    }

private:
    static constexpr float FIELD_MAX[3] = {31, 63, 31};
    static constexpr int32_t FIELD_SHIFT[3] = {0, 5, 11};
    static constexpr int32_t LOW_BITS = 0x55555555;

    IMG_INLINE static ImgInts Widen(const ImgInts& field, uint32_t channel) {
        return channel == 1 ? field << 2 | field >> 4 : field << 3 | field >> 2;
    }
    // Where the divisor is 0, what this is multiplied with is 0 too.
    IMG_INLINE static ImgFloats Divide(const ImgFloats& dividend, const ImgFloats& divisor) {
        return dividend / (divisor > 0.0f ? divisor : ImgFloats{} + 1.0f);
    }

    struct Candidate {
        ImgFloats error{};  // summed squares
        ImgInts endpoints[2]{};
        ImgInts steps{};  // two bits for each pixel
    };

    // Where the pixels lie between the endpoints.
    struct Steps {
        ImgFloats sum{}, squares{};
        ImgFloats colors[3]{};  // each times the pixel's step
        ImgFloats packed[2]{};  // two bits for each of eight pixels
    };

    // The mean of all, one third of the way between endpoints that are neighbours in every channel.
    IMG_INLINE void TakeFlat() {
        ImgFloats shownSquares{}, product{};
        for (uint32_t c = 0; c < 3; ++c) {
            const ImgInts thirds = ImgToInts(m_sums[c] * m_perCount * (FIELD_MAX[c] * 3 / 255) + 0.5f);
            const ImgInts first = (thirds + 1) * 21846 >> 16, second = thirds - first * 2;
            m_best.endpoints[0] |= first << FIELD_SHIFT[c];
            m_best.endpoints[1] |= second << FIELD_SHIFT[c];
            const ImgFloats shown = ImgToFloats((Widen(first, c) * 2 + Widen(second, c) + 1) * 21846 >> 16);
            shownSquares += shown * shown;
            product += shown * m_sums[c];
        }
        m_best.steps += LOW_BITS;
        m_best.error = m_squares - 2.0f * product + m_count * shownSquares;
        if constexpr (HOLES) m_best.error = m_isWhole ? m_best.error : ImgFloats{} + 1e30f;
    }

    // Along the line on which all channels go with the one that varies most.
    IMG_INLINE Steps TakeFirstSteps() const {
        const auto covariance = [&](uint32_t c, uint32_t d) {
            return m_products[c < d ? c : d][c < d ? d : c] - m_sums[c] * m_sums[d] * m_perCount;
        };
        const ImgFloats blue = covariance(0, 0), green = covariance(1, 1), red = covariance(2, 2);
        const ImgInts byGreen = green > blue, byRed = red > ImgMax(blue, green);
        ImgFloats direction[3];
        for (uint32_t c = 0; c < 3; ++c) {
            direction[c] = byGreen ? covariance(1, c) : covariance(0, c);
            direction[c] = byRed ? covariance(2, c) : direction[c];
        }

        Lanes positions;
        ImgFloats lowest = ImgFloats{} + 1e30f, highest = ImgFloats{} - 1e30f;
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i) {
            const ImgFloats at = positions[i] = Project(i, direction);
            const ImgInts counts = HOLES ? m_counts[i] > 0.0f : ImgInts{} - 1;
            lowest = HOLES ? (counts ? ImgMin(lowest, at) : lowest) : ImgMin(lowest, at);
            highest = HOLES ? (counts ? ImgMax(highest, at) : highest) : ImgMax(highest, at);
        }
        return TakeSteps(positions, lowest, Divide(m_last, highest - lowest));
    }

    IMG_INLINE ImgFloats Project(uint32_t pixel, const ImgFloats (&direction)[3]) const {
        return m_colors[0][pixel] * direction[0] + m_colors[1][pixel] * direction[1] +
               m_colors[2][pixel] * direction[2];
    }

    IMG_INLINE Steps TakeSteps(const Lanes& positions, const ImgFloats& start, const ImgFloats& scale) const {
        Steps steps;
        float place = 1;
#pragma GCC unroll 16
        for (uint32_t i = 0; i < PIXELS; ++i, place = i == PIXELS / 2 ? 1 : place * 4) {
            const ImgFloats at = (positions[i] - start) * scale;
            ImgFloats step = ImgRound(ImgMin(ImgMax(at, ImgFloats{}), m_last));
            if constexpr (HOLES) step *= m_counts[i];
            steps.sum += step;
            steps.squares += step * step;
            for (uint32_t c = 0; c < 3; ++c) steps.colors[c] += step * m_colors[c][i];
            steps.packed[i * 2 / PIXELS] += step * place;
        }
        return steps;
    }

    // Finds the best endpoints for the steps, and the best steps for these endpoints.
    IMG_INLINE Steps Improve(const Steps& from) {
        // A pixel is shown as ((last − step) · first + step · second) / last.
        const ImgFloats mixed = m_last * from.sum - from.squares;
        const ImgFloats firstSquares = m_last * m_last * m_count - 2.0f * m_last * from.sum + from.squares;
        const ImgFloats determinant = firstSquares * from.squares - mixed * mixed;
        const ImgInts isLine = determinant > 0.5f;
        const ImgFloats inverse = Divide(m_last, determinant);
        Candidate candidate;
        ImgFloats first[3], span[3], firstDot{}, spanDot{}, crossDot{};
        for (uint32_t c = 0; c < 3; ++c) {
            const ImgFloats toSecond = from.colors[c], toFirst = m_last * m_sums[c] - toSecond;
            const ImgFloats mean = m_sums[c] * m_perCount;
            const ImgFloats ideal[2] = {
                isLine ? (from.squares * toFirst - mixed * toSecond) * inverse : mean,
                isLine ? (firstSquares * toSecond - mixed * toFirst) * inverse : mean};
            ImgFloats shown[2];
            for (uint32_t e = 0; e < 2; ++e) {
                const ImgFloats inRange =
                    ImgMin(ImgMax(ideal[e] * (FIELD_MAX[c] / 255), ImgFloats{}), ImgFloats{} + FIELD_MAX[c]);
                const ImgInts field = ImgToInts(inRange + 0.5f);
                candidate.endpoints[e] |= field << FIELD_SHIFT[c];
                shown[e] = ImgToFloats(Widen(field, c));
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
        const ImgFloats perStep = 1.0f / m_last;
        ImgFloats product{};
        for (uint32_t c = 0; c < 3; ++c)
            product += first[c] * m_sums[c] + span[c] * steps.colors[c] * perStep;
        const ImgFloats shownSquares = m_count * firstDot + 2.0f * crossDot * steps.sum * perStep +
                                       spanDot * steps.squares * perStep * perStep;
        candidate.error = m_squares - 2.0f * product + shownSquares;
        candidate.steps = ImgToInts(steps.packed[0]) | ImgToInts(steps.packed[1]) << 16;
        const ImgInts isBetter = candidate.error < m_best.error;
        m_best.error = isBetter ? candidate.error : m_best.error;
        m_best.steps = isBetter ? candidate.steps : m_best.steps;
        for (uint32_t e = 0; e < 2; ++e)
            m_best.endpoints[e] = isBetter ? candidate.endpoints[e] : m_best.endpoints[e];
        return steps;
    }

    // The number of colours depends on which endpoint is larger, and the order of the steps on which comes
    // first.
    IMG_INLINE ImgDxtFitted MakeBlock() const {
        const ImgInts first = m_best.endpoints[0], second = m_best.endpoints[1];
        const ImgInts odd = m_best.steps & LOW_BITS, two = m_best.steps >> 1 & LOW_BITS;
        // Of four colours, the steps 0 to 3 have the indices 0, 2, 3 and 1.
        ImgInts exchange = first < second;
        ImgInts indices = ((odd ^ two) << 1 | two) ^ (exchange & LOW_BITS);
        if constexpr (HOLES) {
            // Of three, the steps 0 to 2 have the indices 0, 2 and 1.
            const ImgInts isReversed = first > second;
            const ImgInts ofThree = odd << 1 | (isReversed ? ~(odd | two) & LOW_BITS : two);
            indices = m_isWhole ? indices : ofThree;
            exchange = m_isWhole ? exchange : isReversed;
        }
        ImgInts endpoint0 = exchange ? second : first, endpoint1 = exchange ? first : second;
        // Equal endpoints would mean three colours: one moves away, and every pixel stays with the other.
        const ImgInts isEqual = (endpoint0 == endpoint1) & m_isWhole;
        const ImgInts isBlueFull = (endpoint0 & 31) == 31;
        indices = isEqual ? (isBlueFull ? ImgInts{} : ImgInts{} + LOW_BITS) : indices;
        endpoint0 += isEqual & ~isBlueFull & 1;
        endpoint1 -= isEqual & isBlueFull & 1;
        return {endpoint0 | endpoint1 << 16, indices};
    }

    const Lanes (&m_colors)[3];
    const Lanes& m_counts;
    ImgFloats m_count{}, m_perCount, m_sums[3]{}, m_products[3][3]{}, m_squares{};
    ImgInts m_isWhole = ImgInts{} - 1;      // without holes
    ImgFloats m_last = ImgFloats{} + 3.0f;  // the second endpoint's step

    Candidate m_best;
};
