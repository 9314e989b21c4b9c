// A frame's header and side information, as they stand in the stream.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

struct Mp3Header {
    bool isMpeg1;
    bool isMpeg25;
    bool hasCrc;
    bool isMidSide;
    bool isIntensity;
    uint8_t rateIndex;
    uint8_t channels;
    uint8_t granules;
    uint32_t sampleRate;
    uint32_t sideInfoBytes;
    uint32_t mainDataBytes;  // that this frame adds

    uint32_t HeaderBytes() const { return hasCrc ? 6 : 4; }
    uint32_t FrameBytes() const { return HeaderBytes() + sideInfoBytes + mainDataBytes; }
    uint32_t Samples() const { return granules * 576; }  // for each channel
    // Index of its band table.
    uint32_t BandIndex() const { return (isMpeg1 ? 0 : isMpeg25 ? 6 : 3) + rateIndex; }
    // Whether a frame of the same stream can have this header.
    bool IsLike(const Mp3Header& other) const {
        return isMpeg1 == other.isMpeg1 && isMpeg25 == other.isMpeg25 && rateIndex == other.rateIndex;
    }
};

// None when the four bytes are no acceptable Layer III header.
std::optional<Mp3Header> Mp3HeaderParse(const uint8_t* bytes);

enum EMp3Block : uint8_t { MP3_BLOCK_NORMAL, MP3_BLOCK_START, MP3_BLOCK_SHORT, MP3_BLOCK_STOP };

// One granule of one channel.
struct Mp3Granule {
    uint16_t dataBits;  // scale factors and spectrum
    uint16_t bigValues;
    uint16_t scaleCompress;
    uint8_t globalGain;
    EMp3Block block;
    bool isWindowSwitched;
    bool isMixed;
    bool preflag;
    bool isScaleDoubled;
    uint8_t tables[3];
    uint8_t subblockGain[3];
    uint8_t regionCounts[2];
    uint8_t countTable;

    bool IsShort() const { return isWindowSwitched && block == MP3_BLOCK_SHORT; }
};

struct Mp3SideInfo {
    uint32_t mainDataBegin;  // bytes before this frame's own
    uint8_t reuse[2];        // by channel: the groups of scale factors that the second granule takes over
    Mp3Granule granules[2][2];
};

// The bytes are followed by padding for the bit reader.
Mp3SideInfo Mp3SideInfoParse(const Mp3Header& header, const uint8_t* bytes);
