#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImgAdjust.h"
#include "Vq/Const/ConstItemColor.h"

namespace {

auto Tie(const GrColorAdjust& adjust) {
    return std::array{adjust.brightness, adjust.contrast, adjust.hue, adjust.saturation, adjust.value};
}

}  // namespace

TEST(ConstColor, ADyeTurnsItsBaseIntoTheColourThatWasAskedFor) {
    for (const uint32_t base : {CONST_COLOR_DYE_BASE, CONST_COLOR_HAIR_BASE, CONST_COLOR_SKIN_BASE})
        for (const uint32_t rgb : {0x2C4C9Cu, 0x3C7C3Cu, 0x5A3828u, 0x808080u, 0xD87898u}) {
            const GrColorAdjust adjust = ConstColorDyeToAdjust(ConstColorFindDye(base, rgb));
            ImgAdjMatrix matrix;
            matrix.AddHueSaturation(adjust.hue, adjust.saturation, adjust.value);
            for (uint32_t channel = 0; channel < 3; ++channel) {
                float dyed = 0;
                for (uint32_t from = 0; from < 3; ++from)
                    dyed += matrix.rows[channel][from] * float(base >> 8 * from & 0xFF);
                EXPECT_NEAR(dyed, rgb >> 8 * channel & 0xFF, 3) << std::hex << base << " to " << rgb;
            }
        }
}

TEST(ConstColor, EveryChoiceOfHairAndSkinHasAColourOfItsOwn) {
    for (const auto& [slot, getRange] : {std::pair(CHAR_APPEARANCE_HAIR_COLOR, &ConstColorHairGetRange),
                                         {CHAR_APPEARANCE_SKIN_COLOR, &ConstColorSkinGetRange}})
        for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race)
            for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
                const std::span<const DyeColor> colors = getRange(race, CHAR_SEX_FEMALE, profession);
                EXPECT_EQ(colors.size(),
                          ConstCharGetAppearanceCount(slot, race, profession, CHAR_SEX_FEMALE));
                EXPECT_EQ(std::ranges::adjacent_find(colors), colors.end());
            }
}

TEST(ConstItemColor, DyesThatDontExistChangeNothing) {
    const auto dyed = [](uint16_t dyes, uint32_t material = 0) {
        return Tie(ConstItemColorGetAdjust(dyes, ITEM_FLAG_DYED, material));
    };
    for (const uint16_t dyes : std::initializer_list<uint16_t>{0, 0xE, 0xF, 0xFE, 0xEF0F})
        EXPECT_EQ(dyed(dyes), Tie({})) << dyes;
    EXPECT_EQ(dyed(0x2F5), dyed(0x25));
    EXPECT_NE(dyed(0x25), dyed(0x5));
    EXPECT_EQ(dyed(0x5, 200), dyed(0x5, 1));

    const auto undyed = Tie(ConstItemColorGetAdjust(ITEM_COLOR_IDENTITY_UNDYED, 0, 0));
    for (size_t i = 0; i < undyed.size(); ++i) EXPECT_NEAR(undyed[i], Tie({})[i], 0.001f);
}
