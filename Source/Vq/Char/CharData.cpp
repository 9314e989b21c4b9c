#include "Vq/Char/CharData.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

namespace {

constexpr struct {
    uint32_t shift, bits;
} s_appearanceSlot[CHAR_APPEARANCES] = {{15, 5}, {10, 5}, {24, 6}, {20, 4}, {30, 2}, {1, 4}, {0, 1}, {5, 5}};

constexpr uint32_t s_attribPoints[CHAR_ATTRIB_RANK_MAX] = {1, 2, 3, 4, 5, 6, 7, 9, 11, 13, 16, 20};

constexpr uint32_t s_prices[] = {50,  60,  70,  80,  90,  100, 125, 150, 175, 200, 250,
                                 300, 350, 400, 475, 550, 625, 700, 800, 900, 1000};

// Each step needs more experience than the last, up to this one.
constexpr uint32_t FIRST_EVEN_STEP = 22, EVEN_STEP_EXPERIENCE = 15'000;

constexpr uint64_t GetExperienceAt(uint64_t step) {
    const uint64_t rising = std::min<uint64_t>(step, FIRST_EVEN_STEP);
    return (300 * rising + 1700) * rising + (step - rising) * EVEN_STEP_EXPERIENCE;
}

}  // namespace

uint32_t CharDataAppearanceSet(ECharAppearance slot, uint32_t value) {
    ASSERT(slot < CHAR_APPEARANCES);
    return (value & MathBitMaskCreate(s_appearanceSlot[slot].bits)) << s_appearanceSlot[slot].shift;
}

uint32_t CharDataAppearanceGet(ECharAppearance slot, uint32_t word) {
    ASSERT(slot < CHAR_APPEARANCES);
    return word >> s_appearanceSlot[slot].shift & MathBitMaskCreate(s_appearanceSlot[slot].bits);
}

uint32_t CharDataAttribGetRankCost(uint32_t rank) {
    return rank ? CharDataAttribGetNextRankCost(rank - 1).value_or(0) : 0;
}

std::optional<uint32_t> CharDataAttribGetNextRankCost(uint32_t rank) {
    if (rank >= CHAR_ATTRIB_RANK_MAX) return {};
    return s_attribPoints[rank];
}

CharExperienceLevel CharDataExperienceGetLevel(uint32_t experience) {
    uint32_t step = 0;
    while (step < FIRST_EVEN_STEP && GetExperienceAt(step + 1) <= experience) ++step;
    if (step == FIRST_EVEN_STEP)
        step += static_cast<uint32_t>((experience - GetExperienceAt(step)) / EVEN_STEP_EXPERIENCE);
    return {step, static_cast<uint32_t>(GetExperienceAt(step)),
            static_cast<uint32_t>(std::min<uint64_t>(GetExperienceAt(step + 1), UINT32_MAX))};
}

uint32_t CharDataGetPriceStep(uint32_t index) {
    return s_prices[std::min<size_t>(index, std::size(s_prices) - 1)];
}
