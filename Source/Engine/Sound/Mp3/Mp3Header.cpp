#include "Engine/Sound/Mp3/Mp3Header.h"

#include <algorithm>

#include "Engine/Sound/Mp3/Mp3Bits.h"

namespace {

constexpr uint16_t s_kbps[2][15] = {
    {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
    {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320},
};
constexpr uint32_t s_rates[3] = {44100, 48000, 32000};

}  // namespace

std::optional<Mp3Header> Mp3HeaderParse(const uint8_t* bytes) {
    const uint8_t version = bytes[1], rate = bytes[2], mode = bytes[3];
    constexpr uint8_t layer3 = 1;
    if (bytes[0] != 0xFF || (version & 0xE0) != 0xE0 || (version >> 1 & 3) != layer3) return {};
    const uint8_t kbpsIndex = rate >> 4;
    Mp3Header header{};
    header.rateIndex = rate >> 2 & 3;
    // Frames of the free format, with index 0, don't tell their length.
    if (kbpsIndex == 0 || kbpsIndex == 15 || header.rateIndex == 3) return {};

    header.isMpeg1 = version & 8;
    header.isMpeg25 =
        !(version & 16);  // beside MPEG-1 a reserved version, whose frames only go with each other
    header.hasCrc = !(version & 1);
    constexpr uint8_t joint = 1, mono = 3;
    header.channels = mode >> 6 == mono ? 1 : 2;
    header.isMidSide = mode >> 6 == joint && mode & 0x20;
    header.isIntensity = mode >> 6 == joint && mode & 0x10;
    header.granules = header.isMpeg1 ? 2 : 1;
    header.sampleRate = s_rates[header.rateIndex] >> (header.isMpeg1 ? 0 : header.isMpeg25 ? 2 : 1);
    header.sideInfoBytes =
        header.isMpeg1 ? (header.channels == 1 ? 17 : 32) : (header.channels == 1 ? 9 : 17);

    const uint32_t frameBytes =
        s_kbps[header.isMpeg1][kbpsIndex] * 1000 * 72 * header.granules / header.sampleRate;
    const uint32_t padding = rate >> 1 & 1, spent = header.HeaderBytes() + header.sideInfoBytes;
    header.mainDataBytes = std::max(frameBytes + padding, spent) - spent;
    return header;
}

Mp3SideInfo Mp3SideInfoParse(const Mp3Header& header, const uint8_t* bytes) {
    CMp3Bits bits(bytes, 0);
    auto read = [&](uint32_t count) { return static_cast<uint8_t>(bits.Read(count)); };
    Mp3SideInfo info{};
    info.mainDataBegin = bits.Read(header.isMpeg1 ? 9 : 8);
    read(header.isMpeg1 ? (header.channels == 1 ? 5 : 3) : header.channels);
    if (header.isMpeg1)
        for (int channel = 0; channel < header.channels; ++channel) info.reuse[channel] = read(4);

    for (int index = 0; index < header.granules; ++index) {
        for (int channel = 0; channel < header.channels; ++channel) {
            Mp3Granule& granule = info.granules[index][channel];
            granule.dataBits = static_cast<uint16_t>(bits.Read(12));
            granule.bigValues = static_cast<uint16_t>(bits.Read(9));
            granule.globalGain = read(8);
            granule.scaleCompress = static_cast<uint16_t>(bits.Read(header.isMpeg1 ? 4 : 9));
            granule.isWindowSwitched = read(1);
            if (granule.isWindowSwitched) {
                granule.block = static_cast<EMp3Block>(read(2));
                granule.isMixed = read(1);
                for (int i = 0; i < 2; ++i) granule.tables[i] = read(5);
                for (uint8_t& gain : granule.subblockGain) gain = read(3);
            } else {
                for (uint8_t& table : granule.tables) table = read(5);
                granule.regionCounts[0] = read(4);
                granule.regionCounts[1] = read(3);
            }
            if (header.isMpeg1) granule.preflag = read(1);
            granule.isScaleDoubled = read(1);
            granule.countTable = read(1);
        }
    }
    return info;
}
