#include "Engine/Sound/Mp3/Mp3Scale.h"

#include <algorithm>
#include <array>
#include <bit>

#include "Engine/Sound/Mp3/Mp3Tables.h"

namespace {

enum ELayout { LAYOUT_LONG, LAYOUT_SHORT, LAYOUT_MIXED, LAYOUTS };

ELayout LayoutOf(const Mp3Granule& granule) {
    return !granule.IsShort() ? LAYOUT_LONG : granule.isMixed ? LAYOUT_MIXED : LAYOUT_SHORT;
}

Mp3BandList MakeList(uint32_t rate, ELayout layout) {
    const Mp3Bands& bands = MP3_BANDS[rate];
    Mp3BandList list{};
    if (layout != LAYOUT_SHORT) {
        const bool isMpeg1 = rate < 3;
        list.longCount = layout == LAYOUT_LONG ? 22 : isMpeg1 ? 8 : 6;
        for (; list.count < list.longCount; ++list.count) {
            const uint16_t start = bands.longStart[list.count];
            const auto width = static_cast<uint16_t>(bands.longStart[list.count + 1] - start);
            list.bands[list.count] = {start, width, 0, false, 0};
        }
    }
    if (layout != LAYOUT_LONG) {
        for (int band = layout == LAYOUT_MIXED ? 3 : 0; band < 13; ++band) {
            const uint16_t start = bands.shortStart[band];
            const auto width = static_cast<uint16_t>(bands.shortStart[band + 1] - start);
            for (uint8_t window = 0; window < 3; ++window) {
                const auto position = static_cast<uint16_t>(3 * start + window * width);
                list.bands[list.count++] = {position, width, window, true, start};
            }
        }
    }
    return list;
}

constexpr uint8_t s_lengths1[16][2] = {{0, 0}, {0, 1}, {0, 2}, {0, 3}, {3, 0}, {1, 1}, {1, 2}, {1, 3},
                                       {2, 1}, {2, 2}, {2, 3}, {3, 1}, {3, 2}, {3, 3}, {4, 2}, {4, 3}};
constexpr uint8_t s_counts1[LAYOUTS][2] = {{11, 10}, {18, 18}, {17, 18}};

// How MPEG-2 codes the four lengths in one number: from `first` on, the digits to the bases below.
struct Split {
    uint16_t first;
    uint8_t bases[4];
    uint8_t counts[LAYOUTS][4];
};
constexpr Split s_splits2[6] = {
    {0, {5, 5, 4, 4}, {{6, 5, 5, 5}, {9, 9, 9, 9}, {6, 9, 9, 9}}},
    {400, {5, 5, 4, 1}, {{6, 5, 7, 3}, {9, 9, 12, 6}, {6, 9, 12, 6}}},
    {500, {4, 3, 1, 1}, {{11, 10, 0, 0}, {18, 18, 0, 0}, {15, 18, 0, 0}}},
    {0, {5, 6, 6, 1}, {{7, 7, 7, 0}, {12, 12, 12, 0}, {6, 15, 12, 0}}},
    {180, {4, 4, 4, 1}, {{6, 6, 6, 3}, {12, 9, 9, 6}, {6, 12, 9, 6}}},
    {244, {4, 3, 1, 1}, {{8, 8, 5, 0}, {15, 12, 9, 0}, {6, 18, 9, 0}}},
};

constexpr uint8_t s_preflag[22] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 1, 1, 2, 2, 3, 3, 3, 2, 0};
// First long band of each group that the second granule can take over.
constexpr uint8_t s_reuseGroups[5] = {0, 6, 11, 16, 21};

// 2 to the power of quarters / 4.
float QuarterPower(int quarters) {
    constexpr float roots[4] = {1, 1.189207115f, 1.414213562f, 1.681792831f};
    const int exponent = std::max(quarters >> 2, -126);
    return roots[quarters & 3] * std::bit_cast<float>(static_cast<uint32_t>(exponent + 127) << 23);
}

}  // namespace

const Mp3BandList& Mp3GetBands(const Mp3Header& header, const Mp3Granule& granule) {
    static const auto s_lists = [] {
        std::array<std::array<Mp3BandList, LAYOUTS>, 9> lists;
        for (uint32_t rate = 0; rate < 9; ++rate)
            for (int layout = 0; layout < LAYOUTS; ++layout)
                lists[rate][static_cast<size_t>(layout)] = MakeList(rate, static_cast<ELayout>(layout));
        return lists;
    }();
    return s_lists[header.BandIndex()][LayoutOf(granule)];
}

void Mp3ScalesRead(CMp3Bits& bits, const Mp3Header& header, const Mp3Granule& granule,
                   bool isIntensityChannel, uint8_t reuse, Mp3Scales& scales) {
    const ELayout layout = LayoutOf(granule);
    scales.preflag = granule.preflag;
    int band = 0;
    if (header.isMpeg1) {
        const uint8_t* lengths = s_lengths1[granule.scaleCompress & 15];
        const int firstCount = s_counts1[layout][0], count = firstCount + s_counts1[layout][1];
        const Mp3Scales before = scales;
        for (; band < count; ++band) scales.values[band] = 0, scales.notIntensity[band] = 7;
        if (layout == LAYOUT_LONG) {
            for (int group = 0; group < 4; ++group) {
                for (band = s_reuseGroups[group]; band < s_reuseGroups[group + 1]; ++band) {
                    const bool isReused = reuse & (8 >> group);
                    scales.values[band] = isReused
                                              ? before.values[band]
                                              : static_cast<uint8_t>(bits.Read(lengths[band >= firstCount]));
                }
            }
        } else {
            for (band = 0; band < count; ++band)
                scales.values[band] = static_cast<uint8_t>(bits.Read(lengths[band >= firstCount]));
        }
    } else {
        uint32_t number = isIntensityChannel ? granule.scaleCompress >> 1 : granule.scaleCompress;
        const Split* split = s_splits2 + (isIntensityChannel ? 5 : 2);
        while (number < split->first) --split;
        scales.preflag = split == s_splits2 + 2;
        number -= split->first;
        uint32_t lengths[4];
        for (int part = 3; part >= 0; --part) {
            lengths[part] = part ? number % split->bases[part] : number;
            number /= split->bases[part];
        }
        for (int part = 0; part < 4; ++part) {
            for (int i = 0; i < split->counts[layout][part]; ++i, ++band) {
                scales.values[band] = static_cast<uint8_t>(bits.Read(lengths[part]));
                scales.notIntensity[band] = static_cast<uint8_t>((1 << lengths[part]) - 1);
            }
        }
    }
    // The last band has no factor of its own.
    const uint8_t lastMark = band ? scales.notIntensity[band - 1] : 7;
    for (; band < MP3_BANDS_MAX; ++band) scales.values[band] = 0, scales.notIntensity[band] = lastMark;
}

void Mp3ScalesToGains(const Mp3BandList& list, const Mp3Granule& granule, const Mp3Scales& scales,
                      float* gains) {
    const int step = granule.isScaleDoubled ? 4 : 2;
    const int base = granule.globalGain - 210;
    for (int band = 0; band < list.longCount; ++band) {
        const int scale = scales.values[band] + (scales.preflag ? s_preflag[band] : 0);
        gains[band] = QuarterPower(base - step * scale);
    }
    for (int band = list.longCount; band < list.count; ++band)
        gains[band] = QuarterPower(base - step * scales.values[band] -
                                   8 * granule.subblockGain[list.bands[band].window]);
}
