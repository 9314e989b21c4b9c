#include "Engine/Gr/Driver/DrvStates.h"

#include <bit>
#include <cmath>

namespace {

template <class States>
struct TField {
    uint32_t number;
    uint32_t States::*state;
};

constexpr TField<DrvPassStates> PASS_FIELDS[] = {
    {8, &DrvPassStates::fill},          {15, &DrvPassStates::alphaTest},
    {19, &DrvPassStates::sourceBlend},  {20, &DrvPassStates::destBlend},
    {22, &DrvPassStates::cull},         {24, &DrvPassStates::alphaReference},
    {25, &DrvPassStates::alphaCompare}, {27, &DrvPassStates::blend},
    {55, &DrvPassStates::stencilPass},  {56, &DrvPassStates::stencilCompare},
};
// These may stand there, but every pass has its own haze, and no program reads the factor.
constexpr uint32_t PASS_HAZE = 28, PASS_HAZE_COLOR = 34, PASS_TEXTURE_FACTOR = 60;

constexpr TField<DrvSamplerStates> SAMPLER_FIELDS[] = {
    {1, &DrvSamplerStates::addressU},       {2, &DrvSamplerStates::addressV},
    {3, &DrvSamplerStates::addressW},       {5, &DrvSamplerStates::magFilter},
    {6, &DrvSamplerStates::minFilter},      {7, &DrvSamplerStates::mipFilter},
    {10, &DrvSamplerStates::maxAnisotropy},
};
constexpr uint32_t SAMPLER_MIP_BIAS = 8;

// Calls set(number, value) for each state, and fails when that does.
template <size_t MaskWords, class Set>
bool Unpack(std::span<const uint32_t> words, Set&& set) {
    if (words.size() < MaskWords) return false;
    size_t next = MaskWords;
    for (uint32_t word = 0; word < MaskWords; ++word) {
        for (uint32_t mask = words[word]; mask; mask &= mask - 1) {
            if (next == words.size()) return false;
            if (!set(word * 32 + static_cast<uint32_t>(std::countr_zero(mask)), words[next++])) return false;
        }
    }
    return next == words.size();
}

template <class States, size_t N>
bool SetField(const TField<States> (&fields)[N], States& states, uint32_t number, uint32_t value) {
    for (const TField<States>& field : fields) {
        if (field.number != number) continue;
        states.*field.state = value;
        return true;
    }
    return false;
}

}  // namespace

std::optional<DrvPassStates> DrvReadPassStates(std::span<const uint32_t> words) {
    DrvPassStates states;
    const bool isGood = Unpack<2>(words, [&](uint32_t number, uint32_t value) {
        return number == PASS_HAZE || number == PASS_HAZE_COLOR || number == PASS_TEXTURE_FACTOR ||
               SetField(PASS_FIELDS, states, number, value);
    });
    return isGood ? std::optional(states) : std::nullopt;
}

std::optional<DrvSamplerStates> DrvReadSamplerStates(std::span<const uint32_t> words) {
    DrvSamplerStates states;
    const bool isGood = Unpack<1>(words, [&](uint32_t number, uint32_t value) {
        if (number != SAMPLER_MIP_BIAS) return SetField(SAMPLER_FIELDS, states, number, value);
        states.mipBias = std::bit_cast<float>(value);
        return std::isfinite(states.mipBias);
    });
    return isGood ? std::optional(states) : std::nullopt;
}
