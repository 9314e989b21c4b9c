#include "Engine/Sound/Mp3/Mp3Hybrid.h"

#include <algorithm>
#include <cmath>

// Each transform works on four subbands at once, one in each lane.

namespace {

constexpr double PI = 3.14159265358979323846;

// Factors of the butterflies between neighbouring subbands.
struct Butterflies {
    Float4 cs[2], ca[2];

    Butterflies() {
        constexpr double c[8] = {-0.6, -0.535, -0.33, -0.185, -0.095, -0.041, -0.0142, -0.0037};
        for (int i = 0; i < 8; ++i) {
            const double length = std::sqrt(1 + c[i] * c[i]);
            cs[i / 4][i % 4] = static_cast<float>(1 / length);
            ca[i / 4][i % 4] = static_cast<float>(c[i] / length);
        }
    }
};
const Butterflies s_butterflies;

Float4 Reverse(Float4 v) { return __builtin_shufflevector(v, v, 3, 2, 1, 0); }

void ReduceAlias(float* spectrum, int boundaries) {
    for (float* at = spectrum + 18; boundaries > 0; --boundaries, at += 18) {
        for (int half = 0; half < 2; ++half) {
            float *up = at + 4 * half, *down = at - 4 * half - 4;
            const Float4 cs = s_butterflies.cs[half], ca = s_butterflies.ca[half];
            const Float4 above = Load4(up), below = Reverse(Load4(down));
            Store4(up, above * cs + below * ca);
            Store4(down, Reverse(below * cs - above * ca));
        }
    }
}

// The long transform of 18 lines to 36 samples comes down to two 9-point cosine transforms: adding each
// line to the next doubles a cosine's argument, at the price of a factor for every output. That factor
// and the sign that the output gets are part of the window.
struct LongWindows {
    float first[4][18], second[4][18];  // by block type, for the two halves of the 36 samples
    float odd[9];

    LongWindows() {
        for (int block = 0; block < 4; ++block) {
            for (int i = 0; i < 18; ++i) {
                const int m1 = i < 9 ? 9 + i : 26 - i, m2 = i < 9 ? 8 - i : i - 9;
                first[block][i] = static_cast<float>(Shape(block, i) * (i < 9 ? 1 : -1) / Factor(m1, 72));
                second[block][i] = static_cast<float>(-Shape(block, 18 + i) / Factor(m2, 72));
            }
        }
        for (int m = 0; m < 9; ++m) odd[m] = static_cast<float>(1 / Factor(m, 36));
    }

    static double Factor(int m, int n) { return 2 * std::cos(PI * (2 * m + 1) / n); }
    static double Shape(int block, int i) {
        if (block == MP3_BLOCK_STOP) i = 35 - i;
        if (block == MP3_BLOCK_NORMAL || block == MP3_BLOCK_SHORT || i < 18)
            return std::sin((i + 0.5) * PI / 36);
        return i < 24 ? 1 : i < 30 ? std::sin((i - 18 + 0.5) * PI / 12) : 0;
    }
};
const LongWindows s_long;

// out[m] = Σ in[j] · cos(π/18 · j · (2m + 1))
inline void Cosine9(const Float4* in, Float4* out) {
    constexpr float c10 = 0.98480775f, c20 = 0.93969262f, c30 = 0.86602540f, c40 = 0.76604444f,
                    c50 = 0.64278761f, c70 = 0.34202014f, c80 = 0.17364818f;
    const Float4 half6 = in[0] + in[6] * 0.5f;
    const Float4 even0 = half6 + in[2] * c20 + in[4] * c40 + in[8] * c80;
    const Float4 even1 = in[0] - in[6] + (in[2] - in[4] - in[8]) * 0.5f;
    const Float4 even2 = half6 - in[2] * c80 - in[4] * c20 + in[8] * c40;
    const Float4 even3 = half6 - in[2] * c40 + in[4] * c80 - in[8] * c20;
    const Float4 mid3 = in[3] * c30;
    const Float4 odd0 = in[1] * c10 + mid3 + in[5] * c50 + in[7] * c70;
    const Float4 odd1 = (in[1] - in[5] - in[7]) * c30;
    const Float4 odd2 = in[1] * c50 - mid3 - in[5] * c70 + in[7] * c10;
    const Float4 odd3 = in[1] * c70 - mid3 + in[5] * c10 - in[7] * c50;
    out[0] = even0 + odd0;
    out[1] = even1 + odd1;
    out[2] = even2 + odd2;
    out[3] = even3 + odd3;
    out[4] = in[0] - in[2] + in[4] - in[6] + in[8];
    out[5] = even3 - odd3;
    out[6] = even2 - odd2;
    out[7] = even1 - odd1;
    out[8] = even0 - odd0;
}

void TransformLong(const Float4* lines, int block, Float4* overlap, Float4* out) {
    Float4 sums[18], even[9], odd[9], evenOut[9], oddOut[9], c[18];
    sums[0] = lines[0];
    for (int k = 1; k < 18; ++k) sums[k] = lines[k] + lines[k - 1];
    odd[0] = sums[1];
    for (int j = 0; j < 9; ++j) even[j] = sums[2 * j];
    for (int j = 1; j < 9; ++j) odd[j] = sums[2 * j + 1] + sums[2 * j - 1];
    Cosine9(even, evenOut);
    Cosine9(odd, oddOut);
    for (int m = 0; m < 9; ++m) {
        const Float4 half = oddOut[m] * s_long.odd[m];
        c[m] = evenOut[m] + half;
        c[17 - m] = evenOut[m] - half;
    }
    const float *first = s_long.first[block], *second = s_long.second[block];
    for (int i = 0; i < 9; ++i) {
        out[i] = overlap[i] + c[9 + i] * first[i];
        out[9 + i] = overlap[9 + i] + c[17 - i] * first[9 + i];
        overlap[i] = c[8 - i] * second[i];
        overlap[9 + i] = c[i] * second[9 + i];
    }
}

struct ShortWindow {
    float factors[12][6];

    ShortWindow() {
        for (int i = 0; i < 12; ++i)
            for (int k = 0; k < 6; ++k)
                factors[i][k] = static_cast<float>(std::cos(PI / 24 * (2 * i + 7) * (2 * k + 1)) *
                                                   std::sin(PI / 12 * (i + 0.5)));
    }
};
const ShortWindow s_short;

void TransformShort(const Float4* lines, Float4* overlap, Float4* out) {
    Float4 sum[36] = {};
    for (int window = 0; window < 3; ++window) {
        const Float4* x = lines + 6 * window;
        for (int i = 0; i < 12; ++i) {
            const float* f = s_short.factors[i];
            sum[6 + 6 * window + i] +=
                x[0] * f[0] + x[1] * f[1] + x[2] * f[2] + x[3] * f[3] + x[4] * f[4] + x[5] * f[5];
        }
    }
    for (int i = 0; i < 18; ++i) {
        out[i] = overlap[i] + sum[i];
        overlap[i] = sum[18 + i];
    }
}

void Transform(const Mp3Granule& granule, int group, const Float4* lines, Float4* overlap, Float4* out) {
    const int block = granule.isWindowSwitched ? granule.block : MP3_BLOCK_NORMAL;
    const bool isMixed = granule.isWindowSwitched && granule.isMixed && group == 0;
    Float4 mixedOverlap[18], mixedOut[18];
    if (isMixed) {
        std::copy(overlap, overlap + 18, mixedOverlap);
        TransformLong(lines, MP3_BLOCK_NORMAL, mixedOverlap, mixedOut);
    }
    if (granule.IsShort())
        TransformShort(lines, overlap, out);
    else
        TransformLong(lines, block, overlap, out);
    if (isMixed) {
        for (int i = 0; i < 18; ++i) {
            overlap[i] = __builtin_shufflevector(mixedOverlap[i], overlap[i], 0, 1, 6, 7);
            out[i] = __builtin_shufflevector(mixedOut[i], out[i], 0, 1, 6, 7);
        }
    }
}

}  // namespace

void Mp3HybridRun(const Mp3Granule& granule, int count, float* spectrum, Mp3Overlap& overlap, float* out,
                  size_t stride) {
    int subbands = (count + 17) / 18;
    if (!granule.IsShort()) {
        // The butterflies carry the last sounding subband into the next.
        subbands = std::min(subbands + 1, MP3_SUBBANDS);
        ReduceAlias(spectrum, subbands - 1);
    } else if (granule.isMixed) {
        ReduceAlias(spectrum, 1);  // between its two long subbands
    }
    for (int group = 0; group < MP3_SUBBANDS / 4; ++group) {
        Float4 samples[20];
        Float4* state = overlap.values[group];
        if (group * 4 < subbands) {
            Float4 lines[20];
            const float* at = spectrum + 72 * group;
            for (int k = 0; k < 16; k += 4) {
                for (int b = 0; b < 4; ++b) lines[k + b] = Load4(at + 18 * b + k);
                Transpose4(lines[k], lines[k + 1], lines[k + 2], lines[k + 3]);
            }
            lines[16] = Float4{at[16], at[34], at[52], at[70]};
            lines[17] = Float4{at[17], at[35], at[53], at[71]};
            Transform(granule, group, lines, state, samples);
        } else {
            std::copy(state, state + 18, samples);
            std::fill(state, state + 18, Float4{});
        }
        // Every second sample of every second subband changes its sign.
        for (int i = 1; i < 18; i += 2) samples[i] *= Float4{1, -1, 1, -1};
        samples[18] = samples[19] = Float4{};
        for (int s = 0; s < 20; s += 4) {
            Transpose4(samples[s], samples[s + 1], samples[s + 2], samples[s + 3]);
            for (int b = 0; b < 4; ++b)
                Store4(out + static_cast<size_t>(group * 4 + b) * stride + s, samples[s + b]);
        }
    }
}
