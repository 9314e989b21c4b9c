#include "Engine/Sound/Mp3/Mp3Decoder.h"

#include <gtest/gtest.h>
#include <mpg123.h>

#include <memory>

#include "Engine/Sound/Mp3/Mp3Spectrum.h"
#include "Engine/Sound/Mp3/Mp3Stereo.h"
#include "Mp3Encode.h"

namespace {

// What an independent decoder makes of it, at our full scale.
std::vector<float> ReferenceDecode(const std::vector<std::byte>& bytes) {
    mpg123_handle* handle = mpg123_new(nullptr, nullptr);
    mpg123_param(handle, MPG123_REMOVE_FLAGS, MPG123_GAPLESS, 0);
    mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_FORCE_FLOAT | MPG123_QUIET, 0);
    mpg123_open_feed(handle);
    mpg123_feed(handle, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    std::vector<float> samples;
    std::vector<float> block(65536);
    for (;;) {
        size_t done = 0;
        const int result =
            mpg123_read(handle, reinterpret_cast<unsigned char*>(block.data()), block.size() * 4, &done);
        samples.insert(samples.end(), block.begin(), block.begin() + static_cast<ptrdiff_t>(done / 4));
        if (result != MPG123_OK && result != MPG123_NEW_FORMAT) break;
    }
    mpg123_delete(handle);
    for (float& sample : samples) sample *= 32768;
    return samples;
}

struct Decoded {
    std::optional<Mp3Format> format;
    std::vector<int16_t> samples;
};

Decoded Decode(const std::vector<std::byte>& bytes) {
    auto decoder = std::make_unique<CMp3Decoder>();
    Decoded decoded{decoder->Open(bytes), {}};
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    while (decoded.format) {
        const Mp3Decoded result = decoder->DecodeFrame(frame);
        if (result.result == MP3_END) break;
        decoded.samples.insert(decoded.samples.end(), frame, frame + result.samples);
    }
    return decoded;
}

void ExpectClose(const std::vector<int16_t>& ours, const std::vector<float>& reference,
                 const std::string& what) {
    ASSERT_GT(reference.size(), 20000u) << what;
    ASSERT_GE(ours.size(), reference.size()) << what;
    double worst = 0, loudest = 0;
    size_t offCount = 0;
    for (size_t i = 0; i < reference.size(); ++i) {
        const float clipped = std::fmin(std::fmax(std::nearbyint(reference[i]), -32768.0f), 32767.0f);
        worst = std::max<double>(worst, std::fabs(ours[i] - clipped));
        offCount += ours[i] != clipped;
        loudest = std::max<double>(loudest, std::fabs(clipped));
    }
    EXPECT_LE(worst, 1) << what;
    EXPECT_LT(offCount, reference.size() / 50) << what;
    EXPECT_GT(loudest, 10000) << what;
}

}  // namespace

TEST(Mp3, AgreesWithAnIndependentDecoder) {
    const Mp3Encoding encodings[] = {
        {44100, 2, 128, JOINT_STEREO}, {44100, 2, 320, STEREO, true}, {48000, 2, 64, JOINT_STEREO},
        {32000, 1, 96, MONO},          {44100, 1, 40, MONO},          {22050, 2, 64, JOINT_STEREO},
        {24000, 1, 32, MONO, true},    {16000, 2, 160, STEREO},       {11025, 2, 32, JOINT_STEREO},
        {12000, 1, 16, MONO},          {8000, 2, 24, JOINT_STEREO},
    };
    for (const Mp3Encoding& encoding : encodings) {
        const std::string what =
            std::to_string(encoding.rate) + " Hz, " + std::to_string(encoding.kbps) + " kbit/s";
        const auto bytes = Mp3Encode(encoding, 3);
        const Decoded ours = Decode(bytes);
        ASSERT_TRUE(ours.format) << what;
        EXPECT_EQ(ours.format->sampleRate, static_cast<uint32_t>(encoding.rate));
        EXPECT_EQ(ours.format->channels, static_cast<uint32_t>(encoding.channels));
        ExpectClose(ours.samples, ReferenceDecode(bytes), what);
    }
}

// A silent right channel leaves every band to intensity, and its positions of 0 put all sound on the right.
TEST(Mp3, DecodesIntensityStereo) {
    Mp3Encoding encoding{44100, 2, 128, STEREO};
    encoding.isRightSilent = true;
    auto bytes = Mp3Encode(encoding, 2);
    const Decoded plain = Decode(bytes);
    for (size_t at = 0; at + 4 < bytes.size();) {
        const auto header = Mp3HeaderParse(reinterpret_cast<const uint8_t*>(&bytes[at]));
        ASSERT_TRUE(header);
        bytes[at + 3] = (bytes[at + 3] & std::byte(0x0F)) | std::byte(0x50);
        at += header->FrameBytes();
    }
    const Decoded moved = Decode(bytes);
    ASSERT_EQ(moved.samples.size(), plain.samples.size());
    for (size_t i = 0; i < plain.samples.size(); i += 2) {
        ASSERT_EQ(moved.samples[i], 0) << i;
        ASSERT_EQ(moved.samples[i + 1], plain.samples[i]) << i;
    }
}

// The last band has no scale factor of its own, and that of a band which still sounds is no position.
TEST(Mp3, TheLastBandTakesOnlyARealIntensityPosition) {
    for (const bool isMpeg1 : {true, false}) {
        const Mp3Header header =
            *Mp3HeaderParse(std::array<uint8_t, 4>{0xFF, uint8_t(isMpeg1 ? 0xFB : 0xF3), 0x90, 0x50}.data());
        const Mp3Granule granule{};
        const Mp3Band& before = Mp3GetBands(header, granule).bands[20];
        Mp3Scales scales{};
        scales.values[20] = 5;
        std::ranges::fill(scales.notIntensity, 7);
        float left[MP3_LINES] = {}, right[MP3_LINES] = {};
        left[MP3_LINES - 1] = right[before.start] = 1;
        Mp3StereoApply(header, granule, granule, scales, MP3_LINES, left, right);
        EXPECT_FLOAT_EQ(left[MP3_LINES - 1], isMpeg1 ? 0.5f : 1);
        EXPECT_FLOAT_EQ(right[MP3_LINES - 1], isMpeg1 ? 0.5f : 1);
    }
}

TEST(Mp3, AQuadrupleThatRunsPastItsDataIsLeftOut) {
    const Mp3Header header = *Mp3HeaderParse(std::array<uint8_t, 4>{0xFF, 0xFB, 0x90, 0x40}.data());
    Mp3Granule granule{};
    granule.countTable = 1;
    const uint8_t data[8 + MP3_BITS_PADDING] = {};  // eight bits of it are four ones
    const std::array<float, 64> gains = {1, 1, 1};
    for (const size_t dataEnd : {8, 12, 15, 16}) {
        CMp3Bits bits(data, 0);
        float spectrum[MP3_LINES];
        const int count = Mp3SpectrumRead(bits, header, granule, gains.data(), dataEnd, spectrum);
        EXPECT_EQ(count, dataEnd < 16 ? 4 : 8);
        EXPECT_EQ(spectrum[3], 1);
        EXPECT_EQ(spectrum[4], dataEnd < 16 ? 0 : 1);
    }
}

TEST(Mp3, TheLongPartOfAMixedBlockIsLikeALongBlock) {
    const auto run = [](bool isMixed) {
        Mp3Granule granule{};
        granule.isWindowSwitched = granule.isMixed = isMixed;
        granule.block = isMixed ? MP3_BLOCK_SHORT : MP3_BLOCK_NORMAL;
        alignas(16) float spectrum[MP3_LINES] = {};
        spectrum[17] = 1;  // at the border between the first two subbands
        Mp3Overlap overlap{};
        std::vector<float> samples(MP3_SUBBANDS * 20);
        Mp3HybridRun(granule, MP3_LINES, spectrum, overlap, samples.data(), 20);
        return samples;
    };
    EXPECT_EQ(run(true), run(false));
}

TEST(Mp3, FallsForNoFalseFrames) {
    auto bytes = Mp3Encode({44100, 2, 128, JOINT_STEREO}, 1);
    const Decoded whole = Decode(bytes);
    // The stream goes on at another rate, and some of its bytes look like a header of the first one.
    auto other = Mp3Encode({32000, 2, 128, JOINT_STEREO}, 1);
    std::copy_n(bytes.begin(), 4, other.begin() + 1000);
    auto changing = bytes;
    changing.insert(changing.end(), other.begin(), other.end());
    EXPECT_EQ(Decode(changing).samples.size(), whole.samples.size());

    // A single frame among other data
    std::vector<std::byte> among(100);
    const auto first = Mp3HeaderParse(reinterpret_cast<const uint8_t*>(bytes.data()));
    among.insert(among.end(), bytes.begin(), bytes.begin() + first->FrameBytes());
    among.resize(among.size() + 100);
    EXPECT_EQ(Decode(among).samples.size(), first->Samples() * 2);

    // Frames that don't tell their length
    for (size_t at = 0; at < bytes.size();) {
        const auto header = Mp3HeaderParse(reinterpret_cast<const uint8_t*>(&bytes[at]));
        bytes[at + 2] &= std::byte(0x0F);
        at += header->FrameBytes();
    }
    EXPECT_FALSE(Decode(bytes).format);
}

TEST(Mp3, GetsThroughDamage) {
    const auto bytes = Mp3Encode({44100, 2, 128, JOINT_STEREO}, 1);
    const Decoded whole = Decode(bytes);
    const size_t frameSamples = whole.format->FrameSamples();

    // Other data before the first frame, as long as it is found within the search.
    std::vector<std::byte> shifted(4093);
    shifted.insert(shifted.end(), bytes.begin(), bytes.end());
    EXPECT_EQ(Decode(shifted).samples, whole.samples);
    shifted.insert(shifted.begin(), std::byte());
    EXPECT_FALSE(Decode(shifted).format);

    // Cut in the middle of a frame: the rest of it is silence, and nothing after it.
    const std::vector<std::byte> cut(bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(bytes.size() / 2));
    const Decoded half = Decode(cut);
    EXPECT_LE(half.samples.size(), whole.samples.size() / 2 + 2 * frameSamples);
    EXPECT_TRUE(std::equal(half.samples.begin(),
                           half.samples.end() - static_cast<ptrdiff_t>(3 * frameSamples),
                           whole.samples.begin()));

    // Without its first frames the stream refers to data that isn't there, which costs only those frames.
    const auto header = Mp3HeaderParse(reinterpret_cast<const uint8_t*>(bytes.data()));
    const size_t third = 3 * header->FrameBytes();
    const Decoded late = Decode({bytes.begin() + static_cast<ptrdiff_t>(third), bytes.end()});
    EXPECT_GT(late.samples.size(), whole.samples.size() - 8 * frameSamples);
    EXPECT_LT(late.samples.size(), whole.samples.size() - 3 * frameSamples);
}

TEST(Mp3, AFrameWaitsForRoom) {
    const auto bytes = Mp3Encode({44100, 2, 128, JOINT_STEREO}, 1);
    const Decoded whole = Decode(bytes);
    auto decoder = std::make_unique<CMp3Decoder>();
    ASSERT_TRUE(decoder->Open(bytes));
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    EXPECT_EQ(decoder->DecodeFrame(std::span(frame).first(100)).result, MP3_NO_ROOM);
    EXPECT_EQ(decoder->DecodeFrame(frame).result, MP3_FRAME);
    EXPECT_TRUE(std::equal(frame, frame + MP3_MAX_FRAME_SAMPLES, whole.samples.begin()));
}
