#include "Engine/Map/Base/MapVisBits.h"

namespace {

// Bit k of the result is set when bit 2k or 2k + 1 is.
uint32_t HalveBits(uint64_t bits) {
    bits = (bits | bits >> 1) & 0x5555555555555555;
    bits = (bits | bits >> 1) & 0x3333333333333333;
    bits = (bits | bits >> 2) & 0x0F0F0F0F0F0F0F0F;
    bits = (bits | bits >> 4) & 0x00FF00FF00FF00FF;
    bits = (bits | bits >> 8) & 0x0000FFFF0000FFFF;
    return static_cast<uint32_t>(bits | bits >> 16);
}

void HalveLevel(std::span<const uint32_t> fine, std::span<uint32_t> coarse, uint32_t coarseLevel) {
    const uint32_t fineWords = MapVisGetRowWords(coarseLevel - 1), words = MapVisGetRowWords(coarseLevel);
    for (uint32_t row = 0; row < MapVisGetSide(coarseLevel); ++row) {
        const uint32_t* upper = &fine[2 * row * fineWords];
        const auto both = [&](uint32_t word) -> uint64_t {
            return word < fineWords ? upper[word] | upper[word + fineWords] : 0;
        };
        for (uint32_t word = 0; word < words; ++word)
            coarse[row * words + word] = HalveBits(both(2 * word) | both(2 * word + 1) << 32);
    }
}

}  // namespace

CMapVisBits::CMapVisBits(Coord2i cameraChunk) : m_cameraChunk(cameraChunk) {
    for (auto& levels : m_levels)
        for (uint32_t level = 0; level < MAP_VIS_MIP_LEVELS; ++level)
            levels[level].SetCountRaw(MapVisGetSide(level) * MapVisGetRowWords(level));
    SetAllVisible();
}

void CMapVisBits::BuildCoarseLevels() {
    for (auto& levels : m_levels)
        for (uint32_t level = 1; level < MAP_VIS_MIP_LEVELS; ++level)
            HalveLevel(levels[level - 1], levels[level], level);
}

void CMapVisBits::SetAllVisible() {
    for (auto& levels : m_levels)
        for (TArray<uint32_t>& words : levels) std::ranges::fill(words, ~0u);
}
