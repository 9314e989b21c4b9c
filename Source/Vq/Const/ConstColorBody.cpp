// Colours of hair and skin. Each people has a colour ramp, along which each profession's choices are spread.
#include <array>

#include "Base/Rtl/Assert.h"
#include "Vq/Const/ConstColor.h"

namespace {

using Ramp = std::array<uint32_t, 7>;
using ColorCounts = uint8_t[CHAR_RACES][CHAR_PROFESSIONS];

constexpr Ramp HAIR_RAMPS[CHAR_RACES] = {
    {0x1E1814, 0x4A2E1C, 0x8A5A30, 0xA8441C, 0xD09A48, 0xEAD49A, 0xC8C6C0},
    {0x121418, 0x2C2430, 0x58321E, 0x7C2A1E, 0x94704A, 0x8C8C92, 0xE4E2DC},
    {0x16120E, 0x3E2414, 0x6E2418, 0xB46A28, 0xD8B878, 0x7A7670, 0xE8E0D0},
    {0x3A2C20, 0x54402C, 0x6C5438, 0x846C4C, 0x988468, 0xACA08C, 0xC0BCB4},
};
constexpr Ramp SKIN_RAMPS[CHAR_RACES] = {
    {0xF8C8A4, 0xEEB892, 0xDDA582, 0xC88E68, 0xA87050, 0x825238, 0x5A3828},
    {0xF4CEA4, 0xE8C094, 0xD8B084, 0xC49A6C, 0xAC8054, 0x8E6640, 0x6C4A30},
    {0xE0B48C, 0xC8966C, 0xAC7850, 0x905E3C, 0x74482E, 0x623E28, 0x503222},
    {0xD8BCA4, 0xCCAC92, 0xC09C80, 0xB08C70, 0xA07C60, 0x8C6C54, 0x785C48},
};

constexpr ColorCounts HAIR_COUNTS = {{0, 8, 7, 5, 11, 8, 10},
                                     {0, 8, 8, 5, 11, 8, 10, 7, 7},
                                     {0, 16, 16, 16, 16, 16, 16, 0, 0, 16, 16},
                                     {0, 2}};
constexpr ColorCounts SKIN_COUNTS = {
    {0, 8, 7, 7, 7, 6, 9}, {0, 7, 7, 6, 6, 6, 6, 6, 7}, {0, 8, 8, 8, 8, 8, 8, 0, 0, 8, 8}, {0, 2}};

constexpr uint32_t Sample(const Ramp& ramp, uint32_t step, uint32_t lastStep) {
    const uint32_t along = step * uint32_t(ramp.size() - 1), from = along / lastStep,
                   weight = along % lastStep;
    if (!weight) return ramp[from];
    uint32_t rgb = 0;
    for (const int shift : {0, 8, 16})
        rgb |=
            ((ramp[from] >> shift & 0xFF) * (lastStep - weight) + (ramp[from + 1] >> shift & 0xFF) * weight) /
                lastStep
            << shift;
    return rgb;
}

// Both sexes share the list.
template <size_t COUNT>
class TColorList {
public:
    constexpr TColorList(uint32_t baseRgb, const Ramp (&ramps)[CHAR_RACES], const ColorCounts& counts) {
        size_t next = 0;
        for (uint32_t race = 0; race < CHAR_RACES; ++race)
            for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession) {
                const uint32_t count = counts[race][profession];
                m_colorInfo[race][profession] = {next, count};
                for (uint32_t i = 0; i < count; ++i)
                    m_colors[next++] = ConstColorFindDye(baseRgb, Sample(ramps[race], i, count - 1));
            }
        ASSERT(next == COUNT);
    }

    std::span<const DyeColor> GetRange(uint32_t race, ECharSex sex, uint32_t profession) const {
        ASSERT(race < CHAR_RACES && sex < CHAR_APPEARANCE_SEXES && profession < CHAR_PROFESSIONS);
        const auto [first, count] = m_colorInfo[race][profession];
        return std::span(m_colors).subspan(first, count);
    }
    // All colours are natural, so any may be chosen for a random character.
    uint32_t GetFlags(uint32_t index) const {
        ASSERT(index < COUNT);
        return CONST_COLOR_FLAG_RANDOM;
    }

private:
    std::pair<size_t, size_t> m_colorInfo[CHAR_RACES][CHAR_PROFESSIONS];
    DyeColor m_colors[COUNT];
};

constexpr TColorList<243> s_hairPalette(CONST_COLOR_HAIR_BASE, HAIR_RAMPS, HAIR_COUNTS);
constexpr TColorList<161> s_skin(CONST_COLOR_SKIN_BASE, SKIN_RAMPS, SKIN_COUNTS);

}  // namespace

std::span<const DyeColor> ConstColorHairGetRange(uint32_t race, ECharSex sex, uint32_t profession) {
    return s_hairPalette.GetRange(race, sex, profession);
}
std::span<const DyeColor> ConstColorSkinGetRange(uint32_t race, ECharSex sex, uint32_t profession) {
    return s_skin.GetRange(race, sex, profession);
}
uint32_t ConstColorHairGetFlags(uint32_t index) { return s_hairPalette.GetFlags(index); }
uint32_t ConstColorSkinGetFlags(uint32_t index) { return s_skin.GetFlags(index); }
