// Decodes MPEG audio Layer III (MP3) from memory, one frame a call, into 16-bit samples at the stream's own
// rate. A decoder belongs to one thread at a time and allocates nothing after it was made.
//
//     CMp3Decoder decoder;
//     const auto format = decoder.Open(bytes);                        // the bytes stay the caller's
//     while (decoder.DecodeFrame(samples).result != MP3_END) ...
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

#include "Engine/Sound/Mp3/Mp3Scale.h"
#include "Engine/Sound/Mp3/Mp3Synthesis.h"

struct Mp3Format {
    uint32_t sampleRate;
    uint32_t channels;

    // The samples of both channels together, in every frame.
    size_t FrameSamples() const { return (sampleRate < 32000 ? 576 : 1152) * channels; }
};
constexpr size_t MP3_MAX_FRAME_SAMPLES = 1152 * 2;

enum EMp3Result {
    MP3_FRAME,    // samples were written
    MP3_SILENT,   // the frame needs data from before the start, so it gives nothing; the next one may
    MP3_NO_ROOM,  // the frame waits for a call with more room
    MP3_END,
};
struct Mp3Decoded {
    EMp3Result result;
    size_t samples = 0;  // of both channels together
};

class CMp3Decoder {
public:
    // None when there is no frame near the start. Opening again starts from the first frame.
    std::optional<Mp3Format> Open(std::span<const std::byte> bytes);
    Mp3Decoded DecodeFrame(std::span<int16_t> samples);

private:
    // One frame's own data and, before it, what earlier frames left: at most 511 bytes.
    static constexpr size_t RESERVOIR = 511;
    // A damaged frame may read on for the full length of four granules.
    static constexpr size_t MAIN_DATA_BYTES = 8192;

    std::optional<Mp3SideInfo> ReadSide(const Mp3Header& header, size_t at) const;
    bool FindFrame();
    bool IsFollowed(const Mp3Header& header, size_t at) const;
    // False when the data that the frame refers to isn't there.
    bool FillMainData();
    void DecodeGranules(int16_t* samples);

    const uint8_t* m_bytes = nullptr;
    size_t m_byteCount = 0;
    size_t m_at = 0;
    bool m_isFound = false;  // m_header and m_side hold a frame that is still to be decoded
    bool m_hasReference = false;
    Mp3Header m_reference;
    Mp3Header m_header;
    Mp3SideInfo m_side;

    uint8_t m_mainData[MAIN_DATA_BYTES];
    size_t m_mainDataEnd = 0;
    size_t m_mainDataStart = 0;  // of the current frame's granules

    Mp3Scales m_scales[2];
    Mp3Overlap m_overlap[2];
    Mp3Synthesis m_synthesis[2];
};
