#include <memory>

#include "Engine/Sound/Mp3/Mp3Decoder.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Sound/Mp3/Mp3Encode.h"

void FuzzInput(std::span<const std::byte> input) {
    static auto decoder = std::make_unique<CMp3Decoder>();
    if (!decoder->Open(input)) return;
    int16_t frame[MP3_MAX_FRAME_SAMPLES];
    // Every frame takes some of the input, so the stream can't go on for longer than this.
    size_t frames = 0;
    while (decoder->DecodeFrame(frame).result != MP3_END) ASSERT(++frames <= input.size());
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    for (const Mp3Encoding& encoding : {Mp3Encoding{44100, 2, 64, JOINT_STEREO}, {22050, 1, 16, MONO, true}})
        seeds.emplace_back(Mp3Encode(encoding, 0.3));
    return seeds;
}
