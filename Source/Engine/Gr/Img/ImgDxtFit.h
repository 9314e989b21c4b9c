// Finds the endpoints and indices that show 4 × 4 pixels best, for eight blocks at once: one in each lane.
//
// The colours of a block lie near a line. Every pixel gets a step on it, and the endpoints follow from all
// steps by least squares; with these (as coarse as 5:6:5 makes them) the steps are taken anew, and once more.
// Flat blocks look best as a mixture of two endpoints that shows their mean, so that competes too.
#pragma once

#include "Engine/Gr/Img/ImgSimd.h"

struct ImgDxtFitted {
    ImgInts endpoints;  // 0 in the low half, 1 in the high one
    ImgInts indices;
};

namespace ImgDxtFit {

constexpr uint32_t PIXELS = 16;
constexpr uint32_t ROUNDS = 2;

// Blue, green and red.
constexpr int32_t FIELD_MAX[3] = {31, 63, 31};
constexpr int32_t FIELD_SHIFT[3] = {0, 5, 11};

IMG_INLINE ImgInts Widen(const ImgInts& field, uint32_t channel) {
    return channel == 1 ? field << 2 | field >> 4 : field << 3 | field >> 2;
}

// Sums over the pixels: of their steps from the first endpoint to the second, the squares, and with the
// colours.
struct StepSums {
    ImgFloats steps{}, squares{}, colors[3]{};
};
IMG_INLINE StepSums SumSteps(const ImgFloats (&colors)[3][PIXELS], const ImgFloats (&steps)[PIXELS]) {
    StepSums sums;
    for (uint32_t i = 0; i < PIXELS; ++i) {
        sums.steps += steps[i];
        sums.squares += steps[i] * steps[i];
        for (uint32_t c = 0; c < 3; ++c) sums.colors[c] += steps[i] * colors[c][i];
    }
    return sums;
}

// Two bits for each pixel, the first in the lowest.
IMG_INLINE ImgInts PackSteps(const ImgFloats (&steps)[PIXELS]) {
    ImgFloats low{}, high{};
    for (uint32_t i = PIXELS / 2; i-- > 0;) {
        low = low * 4.0f + steps[i];
        high = high * 4.0f + steps[i + PIXELS / 2];
    }
    return ImgToInts(low) | ImgToInts(high) << 16;
}

struct Candidate {
    ImgFloats error;  // summed squares
    ImgInts endpoints[2]{};
    ImgInts steps{};
};
IMG_INLINE void KeepBetter(Candidate& best, const Candidate& other) {
    const ImgInts better = other.error < best.error;
    best.error = better ? other.error : best.error;
    for (uint32_t e = 0; e < 2; ++e) best.endpoints[e] = better ? other.endpoints[e] : best.endpoints[e];
    best.steps = better ? other.steps : best.steps;
}

// Everything about the pixels that the candidates are measured with.
struct Totals {
    ImgFloats count{}, colors[3]{}, squares{};
};

// The mean of all, one third of the way between endpoints that are neighbours in every channel.
IMG_INLINE Candidate FitFlat(const Totals& totals) {
    Candidate flat;
    ImgFloats shownSquares{}, product{};
    for (uint32_t c = 0; c < 3; ++c) {
        const ImgFloats mean = totals.colors[c] / totals.count;
        const ImgInts thirds = ImgToInts(mean * (static_cast<float>(FIELD_MAX[c]) * 3 / 255) + 0.5f);
        const ImgInts first = (thirds + 1) * 21846 >> 16;
        const ImgInts second = thirds - first * 2;
        flat.endpoints[0] |= first << FIELD_SHIFT[c];
        flat.endpoints[1] |= second << FIELD_SHIFT[c];
        const ImgFloats shown = ImgToFloats((Widen(first, c) * 2 + Widen(second, c) + 1) * 21846 >> 16);
        shownSquares += shown * shown;
        product += shown * totals.colors[c];
    }
    flat.error = totals.squares - 2.0f * product + totals.count * shownSquares;
    flat.steps += 0x55555555;
    return flat;
}

// `last` is the second endpoint's step: 3, or 2 in blocks with transparent pixels. Those have a count of 0
// and black as their colour.
template <bool MIXED>
IMG_INLINE ImgDxtFitted Fit(const ImgFloats (&colors)[3][PIXELS], const ImgFloats (&counts)[PIXELS]) {
    const ImgFloats zero{};
    Totals totals;
    ImgFloats variances[3]{}, blueGreen{}, blueRed{}, greenRed{};
    for (uint32_t i = 0; i < PIXELS; ++i) {
        const ImgFloats blue = colors[0][i], green = colors[1][i], red = colors[2][i];
        for (uint32_t c = 0; c < 3; ++c) {
            totals.colors[c] += colors[c][i];
            variances[c] += colors[c][i] * colors[c][i];
        }
        blueGreen += blue * green;
        blueRed += blue * red;
        greenRed += green * red;
        if constexpr (MIXED) totals.count += counts[i];
    }
    if constexpr (MIXED)
        totals.count = ImgMax(totals.count, zero + 1.0f);
    else
        totals.count += static_cast<float>(PIXELS);
    totals.squares = variances[0] + variances[1] + variances[2];
    const ImgInts allCount = totals.count == static_cast<float>(PIXELS);
    const ImgFloats last = MIXED ? (allCount ? zero + 3.0f : zero + 2.0f) : zero + 3.0f;

    // The line's direction: how all channels go with the one that varies most.
    const ImgFloats perCount = 1.0f / totals.count;
    const ImgFloats* sums = totals.colors;
    for (uint32_t c = 0; c < 3; ++c) variances[c] -= sums[c] * sums[c] * perCount;
    blueGreen -= sums[0] * sums[1] * perCount;
    blueRed -= sums[0] * sums[2] * perCount;
    greenRed -= sums[1] * sums[2] * perCount;
    const ImgInts byGreen = variances[1] > variances[0];
    const ImgInts byRed = variances[2] > ImgMax(variances[0], variances[1]);
    const ImgFloats alongBlue = byRed ? blueRed : byGreen ? blueGreen : variances[0];
    const ImgFloats alongGreen = byRed ? greenRed : byGreen ? variances[1] : blueGreen;
    const ImgFloats alongRed = byRed ? variances[2] : byGreen ? greenRed : blueRed;

    ImgFloats steps[PIXELS];
    ImgFloats lowest = zero + 1e30f, highest = zero - 1e30f;
    for (uint32_t i = 0; i < PIXELS; ++i) {
        steps[i] = colors[0][i] * alongBlue + colors[1][i] * alongGreen + colors[2][i] * alongRed;
        const ImgInts counted = counts[i] > zero;
        lowest = ImgMin(lowest, MIXED ? (counted ? steps[i] : lowest) : steps[i]);
        highest = ImgMax(highest, MIXED ? (counted ? steps[i] : highest) : steps[i]);
    }
    const ImgFloats range = highest - lowest;
    const ImgFloats scale = last / (range > zero ? range : zero + 1.0f);
    for (uint32_t i = 0; i < PIXELS; ++i) {
        steps[i] = ImgRound((steps[i] - lowest) * scale);
        if constexpr (MIXED) steps[i] *= counts[i];
    }

    Candidate best = FitFlat(totals);
    if constexpr (MIXED) best.error = allCount ? best.error : zero + 1e30f;
    StepSums stepSums = SumSteps(colors, steps);
    for (uint32_t round = 0; round < ROUNDS; ++round) {
        // Least squares: a pixel's colour is ((last − step) · first + step · second) / last.
        const ImgFloats secondSquares = stepSums.squares;
        const ImgFloats mixed = last * stepSums.steps - secondSquares;
        const ImgFloats firstSquares =
            last * last * totals.count - 2.0f * last * stepSums.steps + secondSquares;
        const ImgFloats determinant = firstSquares * secondSquares - mixed * mixed;
        const ImgInts spread = determinant > 0.5f;
        const ImgFloats inverse = last / (spread ? determinant : zero + 1.0f);
        Candidate candidate;
        ImgFloats start[3], span[3];
        ImgFloats spanSquared{}, startSquared{}, startSpan{};
        for (uint32_t c = 0; c < 3; ++c) {
            const ImgFloats mean = sums[c] * perCount;
            const ImgFloats toSecond = stepSums.colors[c], toFirst = last * sums[c] - toSecond;
            const ImgFloats ideal[2] = {
                spread ? (secondSquares * toFirst - mixed * toSecond) * inverse : mean,
                spread ? (firstSquares * toSecond - mixed * toFirst) * inverse : mean,
            };
            ImgFloats shown[2];
            for (uint32_t e = 0; e < 2; ++e) {
                const float most = static_cast<float>(FIELD_MAX[c]);
                const ImgFloats field = ImgMin(ImgMax(ideal[e] * (most / 255), zero), zero + most) + 0.5f;
                const ImgInts whole = ImgToInts(field);
                candidate.endpoints[e] |= whole << FIELD_SHIFT[c];
                shown[e] = ImgToFloats(Widen(whole, c));
            }
            start[c] = shown[0];
            span[c] = shown[1] - shown[0];
            spanSquared += span[c] * span[c];
            startSquared += start[c] * start[c];
            startSpan += start[c] * span[c];
        }

        const ImgFloats perSpan = last / (spanSquared > zero ? spanSquared : zero + 1.0f);
        for (uint32_t i = 0; i < PIXELS; ++i) {
            const ImgFloats along = colors[0][i] * span[0] + colors[1][i] * span[1] + colors[2][i] * span[2];
            steps[i] = ImgRound(ImgMin(ImgMax((along - startSpan) * perSpan, zero), last));
            if constexpr (MIXED) steps[i] *= counts[i];
        }
        stepSums = SumSteps(colors, steps);
        const ImgFloats perStep = 1.0f / last;
        ImgFloats product{};
        for (uint32_t c = 0; c < 3; ++c)
            product += start[c] * sums[c] + span[c] * stepSums.colors[c] * perStep;
        const ImgFloats shownSquares = totals.count * startSquared +
                                       2.0f * startSpan * stepSums.steps * perStep +
                                       spanSquared * stepSums.squares * perStep * perStep;
        candidate.error = totals.squares - 2.0f * product + shownSquares;
        candidate.steps = PackSteps(steps);
        KeepBetter(best, candidate);
    }

    // From steps to indices, with the endpoints in the order that the number of colours asks for.
    ImgInts first = best.endpoints[0], second = best.endpoints[1];
    const ImgInts odd = 0x55555555 & best.steps, two = 0x55555555 & best.steps >> 1;
    ImgInts indices = (odd ^ two) << 1 | two;
    ImgInts exchange = first < second;
    indices ^= exchange & 0x55555555;
    if constexpr (MIXED) {
        const ImgInts reversed = first > second;
        const ImgInts zeroStep = 0x55555555 & ~(odd | two);
        const ImgInts threeColors = odd << 1 | (reversed ? zeroStep : two);
        indices = allCount ? indices : threeColors;
        exchange = allCount ? exchange : reversed;
    }
    const ImgInts high = exchange ? second : first, low = exchange ? first : second;
    first = high;
    second = low;
    // Equal endpoints would mean three colours: one moves away, and every pixel stays with the other.
    const ImgInts equal = (first == second) & allCount;
    const ImgInts atTop = (first & 31) == 31;
    indices = equal ? (atTop ? ImgInts{} : ImgInts{} + 0x55555555) : indices;
    first += equal & ~atTop & 1;
    second -= equal & atTop & 1;
    return {first | second << 16, indices};
}

}  // namespace ImgDxtFit
