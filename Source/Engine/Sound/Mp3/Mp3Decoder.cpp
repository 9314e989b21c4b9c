#include "Engine/Sound/Mp3/Mp3Decoder.h"

#include <algorithm>
#include <cstring>

#include "Engine/Sound/Mp3/Mp3Stereo.h"

// Bytes of other data that may lie before a frame.
constexpr size_t SYNC_SEARCH_BYTES = 4096;

std::optional<Mp3Format> CMp3Decoder::Open(std::span<const std::byte> bytes) {
    *this = {};
    m_bytes = reinterpret_cast<const uint8_t*>(bytes.data());
    m_byteCount = bytes.size();
    if (!FindFrame()) return {};
    return Mp3Format{m_header.sampleRate, m_header.channels};
}

// Any bytes may look like a header, but hardly like two that agree.
bool CMp3Decoder::IsFollowed(const Mp3Header& header, size_t at) const {
    const size_t next = at + header.FrameBytes();
    if (next + 4 > m_byteCount) return next == m_byteCount;
    const auto following = Mp3HeaderParse(m_bytes + next);
    return following && following->IsLike(header);
}

std::optional<Mp3SideInfo> CMp3Decoder::ReadSide(const Mp3Header& header, size_t at) const {
    const size_t start = at + header.HeaderBytes();
    if (header.sideInfoBytes > m_byteCount || start > m_byteCount - header.sideInfoBytes) return {};
    uint8_t side[32 + MP3_BITS_PADDING] = {};
    std::memcpy(side, m_bytes + start, header.sideInfoBytes);
    return Mp3SideInfoParse(header, side);
}

bool CMp3Decoder::FindFrame() {
    if (m_isFound) return true;
    const size_t start = m_at, end = std::min(m_byteCount, m_at + SYNC_SEARCH_BYTES + 1);
    for (size_t at = start; at + 4 <= end; ++at) {
        const auto header = Mp3HeaderParse(m_bytes + at);
        if (!header || (m_hasReference && !header->IsLike(m_reference))) continue;
        const auto side = ReadSide(*header, at);
        if (!side) break;
        const bool isSure = at == start || IsFollowed(*header, at);
        // A file's only frame has none behind it, and needs nothing from one before.
        if (!isSure && (m_isFound || m_hasReference || side->mainDataBegin)) continue;
        m_isFound = true;
        m_header = *header;
        m_side = *side;
        m_at = at + header->HeaderBytes() + header->sideInfoBytes;
        if (isSure) break;
    }
    if (m_isFound && !std::exchange(m_hasReference, true)) m_reference = m_header;
    return m_isFound;
}

bool CMp3Decoder::FillMainData() {
    const size_t kept = std::min(m_mainDataEnd, RESERVOIR);
    std::memmove(m_mainData, m_mainData + m_mainDataEnd - kept, kept);
    const size_t there = std::min<size_t>(m_header.mainDataBytes, m_byteCount - m_at);
    if (there) std::memcpy(m_mainData + kept, m_bytes + m_at, there);
    m_at += there;
    // What is missing at the end of the file, or left from a longer frame, reads as zeros.
    const size_t oldEnd = m_mainDataEnd;
    m_mainDataEnd = kept + m_header.mainDataBytes;
    if (oldEnd > kept + there) std::memset(m_mainData + kept + there, 0, oldEnd - kept - there);
    if (m_mainDataEnd > kept + there) std::memset(m_mainData + kept + there, 0, m_mainDataEnd - kept - there);
    if (m_side.mainDataBegin > kept) return false;
    m_mainDataStart = kept - m_side.mainDataBegin;
    return true;
}

void CMp3Decoder::DecodeGranules(int16_t* samples) {
    const int channels = m_header.channels;
    size_t position = m_mainDataStart * 8;
    for (int index = 0; index < m_header.granules; ++index) {
        alignas(16) float spectrum[2][MP3_LINES];
        int counts[2] = {};
        for (int channel = 0; channel < channels; ++channel) {
            const Mp3Granule& granule = m_side.granules[index][channel];
            const size_t dataEnd = position + granule.dataBits;
            CMp3Bits bits(m_mainData, position);
            const bool isIntensityChannel = channel == 1 && m_header.isIntensity;
            Mp3ScalesRead(bits, m_header, granule, isIntensityChannel, index ? m_side.reuse[channel] : 0,
                          m_scales[channel]);
            float gains[MP3_BANDS_MAX];
            Mp3ScalesToGains(Mp3GetBands(m_header, granule), granule, m_scales[channel], gains);
            counts[channel] = Mp3SpectrumRead(bits, m_header, granule, gains, dataEnd, spectrum[channel]);
            position = dataEnd;
        }
        const auto& granules = m_side.granules[index];
        if (channels == 2 && (m_header.isMidSide || m_header.isIntensity)) {
            Mp3StereoApply(m_header, granules[0], granules[1], m_scales[1], counts[1], spectrum[0],
                           spectrum[1]);
            counts[0] = counts[1] = std::max(counts[0], counts[1]);
        }
        for (int channel = 0; channel < channels; ++channel) {
            const Mp3Granule& granule = granules[channel];
            if (granule.IsShort()) {
                Mp3Reorder(Mp3GetBands(m_header, granule), spectrum[channel]);
                counts[channel] = MP3_LINES;
            }
            Mp3HybridRun(granule, counts[channel], spectrum[channel], m_overlap[channel],
                         m_synthesis[channel].GranuleStart(index), MP3_COLUMNS);
        }
    }
    Mp3SynthesisRun(m_synthesis, channels, m_header.granules * MP3_SLOTS, samples);
}

Mp3Decoded CMp3Decoder::DecodeFrame(std::span<int16_t> samples) {
    if (!FindFrame()) return {MP3_END};
    const size_t count = m_header.Samples() * m_header.channels;
    if (count > samples.size()) return {MP3_NO_ROOM};
    m_isFound = false;
    if (!FillMainData()) return {MP3_SILENT};
    DecodeGranules(samples.data());
    return {MP3_FRAME, count};
}
