#include "Sandbox/Content/Audio/Loudness.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

namespace {

// A filter with two poles and two zeros.
struct Biquad {
    double b0, b1, b2, a1, a2;
    double first = 0, second = 0;

    double Pass(double in) {
        const double out = b0 * in + first;
        first = b1 * in - a1 * out + second;
        second = b2 * in - a2 * out;
        return out;
    }
};

// The two stages of the K weighting, for any rate: a head lifts what is above 1.7 kHz, and the ear misses the
// deep.
Biquad GetHead(double rate) {
    constexpr double HERTZ = 1681.974, GAIN = 1.584865, SLOPE = 0.4996668, QUALITY = 0.7071752;
    const double k = std::tan(MATH_PI * HERTZ / rate), middle = std::pow(GAIN, SLOPE);
    const double a0 = 1 + k / QUALITY + k * k;
    return {(GAIN + middle * k / QUALITY + k * k) / a0, 2 * (k * k - GAIN) / a0,
            (GAIN - middle * k / QUALITY + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / QUALITY + k * k) / a0};
}
Biquad GetEar(double rate) {
    constexpr double HERTZ = 38.13547, QUALITY = 0.5003270;
    const double k = std::tan(MATH_PI * HERTZ / rate), a0 = 1 + k / QUALITY + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / QUALITY + k * k) / a0};
}

double ToLufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-10)); }

}  // namespace

float LoudnessMeasure(std::span<const TArray<float>> channels, uint32_t rate) {
    // Blocks of 0.4 seconds overlap by three quarters.
    const size_t step = rate / 10, steps = std::max<size_t>(channels[0].Count() / step, 4);
    TArray<double> powers;
    powers.SetCount(steps);
    for (const TArray<float>& channel : channels) {
        Biquad head = GetHead(rate), ear = GetEar(rate);
        for (size_t i = 0; i < std::min(channel.Count(), steps * step); ++i) {
            const double heard = ear.Pass(head.Pass(channel[i]));
            powers[i / step] += heard * heard / static_cast<double>(step);
        }
    }
    TArray<double> blocks;
    for (size_t i = 0; i + 4 <= steps; ++i)
        blocks.Add((powers[i] + powers[i + 1] + powers[i + 2] + powers[i + 3]) / 4);
    // Pauses don't count, nor does what is 10 LU below the rest.
    const auto getMean = [&](double gateLufs) {
        double sum = 0, count = 0;
        for (const double block : blocks)
            if (ToLufs(block) > gateLufs) sum += block, ++count;
        return count ? sum / count : 0;
    };
    constexpr double SILENCE = -70, BELOW = 10;
    return static_cast<float>(ToLufs(getMean(std::max(ToLufs(getMean(SILENCE)) - BELOW, SILENCE))));
}
