// Real encodings for the decoder's tests and measurements.
#pragma once

#include <lame/lame.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <random>
#include <vector>

struct Mp3Encoding {
    int rate;
    int channels;
    int kbps;
    MPEG_mode mode = STEREO;
    bool hasCrc = false;
    bool isRightSilent = false;
};

// Both sides at full scale 1; of a mono encoding only the left one counts.
inline std::vector<std::byte> Mp3EncodeSamples(const Mp3Encoding& encoding, const std::vector<float>& left,
                                               const std::vector<float>& right) {
    lame_t lame = lame_init();
    lame_set_in_samplerate(lame, encoding.rate);
    lame_set_out_samplerate(lame, encoding.rate);
    lame_set_num_channels(lame, encoding.channels);
    lame_set_mode(lame, encoding.channels == 1 ? MONO : encoding.mode);
    lame_set_brate(lame, encoding.kbps);
    lame_set_error_protection(lame, encoding.hasCrc);
    lame_set_bWriteVbrTag(lame, 0);
    lame_init_params(lame);
    std::vector<std::byte> bytes(left.size() * 2 + 16384);
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    const int room = static_cast<int>(bytes.size()), count = static_cast<int>(left.size());
    int size = lame_encode_buffer_ieee_float(lame, left.data(), right.data(), count, out, room);
    size += lame_encode_flush(lame, out + size, room - size);
    lame_close(lame);
    bytes.resize(static_cast<size_t>(size));
    return bytes;
}

// Tones that glide, and drum strokes that make the encoder switch to short blocks.
inline std::vector<std::byte> Mp3Encode(const Mp3Encoding& encoding, double seconds) {
    const auto count = static_cast<size_t>(seconds * encoding.rate);
    std::vector<float> left(count), right(count);
    std::mt19937 random(1);
    for (size_t i = 0; i < count; ++i) {
        const double t = static_cast<double>(i) / encoding.rate;
        const double stroke = std::exp(-30 * std::fmod(t, 0.23));
        const double noise = static_cast<double>(random()) / 4294967296.0 - 0.5;
        left[i] = static_cast<float>(0.3 * std::sin(900 * t * (1 + 0.3 * t)) + 0.2 * std::sin(7000 * t) +
                                     stroke * noise);
        right[i] =
            static_cast<float>(0.4 * std::sin(1300 * t) + 0.1 * std::sin(15000 * t) - 0.7 * stroke * noise);
    }
    if (encoding.isRightSilent) std::fill(right.begin(), right.end(), 0.0f);
    return Mp3EncodeSamples(encoding, left, right);
}
