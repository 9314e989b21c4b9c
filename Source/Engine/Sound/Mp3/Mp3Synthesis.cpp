#include "Engine/Sound/Mp3/Mp3Synthesis.h"

#include <algorithm>
#include <cmath>

#include "Engine/Sound/Mp3/Mp3Tables.h"

namespace {

struct Factors {
    // 1 / (2 cos) for each halving of the transform, from 16 values down to 1.
    float halves[5][16];
    // The window in the order of use, each value four times. Sample j and sample 32 − j look at the same
    // rows, 16 + j in even slots back and 16 − j in odd ones, so their factors stand together.
    Float4 window[17][2][16];

    Factors() {
        for (int level = 0; level < 5; ++level) {
            const int n = 32 >> level;
            for (int k = 0; k < n / 2; ++k)
                halves[level][k] =
                    static_cast<float>(0.5 / std::cos(3.14159265358979323846 * (2 * k + 1) / (2 * n)));
        }
        for (int j = 0; j <= 16; ++j) {
            for (int i = 0; i < 8; ++i) {
                Set(window[j][0][2 * i], j == 16 ? 0 : MP3_SYNTHESIS_WINDOW[64 * i + j]);
                Set(window[j][0][2 * i + 1], -MP3_SYNTHESIS_WINDOW[64 * i + 32 + j]);
                if (j == 0 || j == 16) continue;
                Set(window[j][1][2 * i], -MP3_SYNTHESIS_WINDOW[64 * i + 32 - j]);
                Set(window[j][1][2 * i + 1], -MP3_SYNTHESIS_WINDOW[64 * i + 64 - j]);
            }
        }
    }

    static void Set(Float4& place, int32_t coefficient) {
        const float value = static_cast<float>(coefficient) * (32768.0f / 65536.0f);
        place = Float4{value, value, value, value};
    }
};
const Factors s_factors;

// x[j] becomes Σ x[k] · cos(π/2N · j · (2k + 1)): the even outputs are the transform of the folded half, the
// odd ones sums of neighbours of the other's.
template <int N>
inline void Cosine(Float4* x) {
    if constexpr (N > 1) {
        constexpr int level = N == 32 ? 0 : N == 16 ? 1 : N == 8 ? 2 : N == 4 ? 3 : 4;
        Float4 even[N / 2], odd[N / 2];
        for (int k = 0; k < N / 2; ++k) {
            even[k] = x[k] + x[N - 1 - k];
            odd[k] = (x[k] - x[N - 1 - k]) * s_factors.halves[level][k];
        }
        Cosine<N / 2>(even);
        Cosine<N / 2>(odd);
        for (int k = 0; k < N / 2; ++k) {
            x[2 * k] = even[k];
            x[2 * k + 1] = k + 1 < N / 2 ? odd[k] + odd[k + 1] : odd[k];
        }
    }
}

void Matrix(Mp3Synthesis& channel, int slots) {
    for (int slot = 0; slot < slots; slot += 4) {
        float* at = channel.rows[0] + MP3_HISTORY + slot;
        Float4 x[MP3_SUBBANDS];
        for (int b = 0; b < MP3_SUBBANDS; ++b) x[b] = Load4(at + b * MP3_COLUMNS);
        Cosine<MP3_SUBBANDS>(x);
        for (int b = 0; b < MP3_SUBBANDS; ++b) Store4(at + b * MP3_COLUMNS, x[b]);
    }
}

Int4 Round(Float4 value) {
    const Float4 high = value > 32767.0f ? Float4{32767, 32767, 32767, 32767} : value;
    const Float4 both = high < -32768.0f ? Float4{-32768, -32768, -32768, -32768} : high;
    // Adding this leaves the nearest whole number in the low bits, halves going to the even one.
    constexpr float magic = 12582912.0f;
    const Float4 shifted = both + magic;
    Int4 bits;
    std::memcpy(&bits, &shifted, sizeof(bits));
    return bits - 0x4B400000;
}

// Samples 0 to 31 of the four slots from column `slot` on.
void Window(const Mp3Synthesis& channel, int slot, Int4* samples) {
    for (int j = 0; j <= 16; ++j) {
        const float* a = channel.rows[j == 16 ? 0 : 16 + j] + MP3_HISTORY + slot;
        const float* b = channel.rows[16 - j] + MP3_HISTORY + slot;
        const Float4 *first = s_factors.window[j][0], *second = s_factors.window[j][1];
        Float4 sum{}, mirrored{};
        for (int i = 0; i < 16; i += 2) {
            const Float4 x = Load4(a - i), y = Load4(b - i - 1);
            sum += x * first[i] + y * first[i + 1];
            mirrored += x * second[i] + y * second[i + 1];
        }
        samples[j] = Round(sum);
        if (j > 0 && j < 16) samples[32 - j] = Round(mirrored);
    }
}

Int4 Pair(Int4 first, Int4 second) { return (first & 0xFFFF) | second << 16; }

}  // namespace

void Mp3SynthesisRun(Mp3Synthesis* channels, int channelCount, int slots, int16_t* samples) {
    for (int c = 0; c < channelCount; ++c) Matrix(channels[c], slots);
    const int slotSamples = 32 * channelCount, slotPairs = slotSamples / 2;
    for (int slot = 0; slot < slots; slot += 4) {
        // Two samples that follow each other in the output share a lane.
        Int4 left[32], right[32], pairs[32];
        Window(channels[0], slot, left);
        if (channelCount == 2) {
            Window(channels[1], slot, right);
            for (int j = 0; j < 32; ++j) pairs[j] = Pair(left[j], right[j]);
        } else {
            for (int j = 0; j < 16; ++j) pairs[j] = Pair(left[2 * j], left[2 * j + 1]);
        }
        const int used = std::min(4, slots - slot);
        for (int j = 0; j < slotPairs; j += 4) {
            Transpose4(pairs[j], pairs[j + 1], pairs[j + 2], pairs[j + 3]);
            for (int s = 0; s < used; ++s) Store4(samples + (slot + s) * slotSamples + 2 * j, pairs[j + s]);
        }
    }
    for (int c = 0; c < channelCount; ++c)
        for (float* row : channels[c].rows) std::copy(row + slots, row + slots + MP3_HISTORY, row);
}
