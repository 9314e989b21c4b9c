#include <gtest/gtest.h>

#include "Vq/Const/ConstAppearance.h"

TEST(ConstAppearance, JoinedListsHaveTheirLengthsAndSplitBack) {
    const struct {
        ECharAppearance slot;
        ECharSex sex;
        uint32_t counts[CHAR_PROFESSIONS - 1];
    } lists[] = {
        {CHAR_APPEARANCE_HAIR_COLOR, CHAR_SEX_FEMALE, {24, 27, 24, 28, 30, 30, 7, 7, 16, 16}},
        {CHAR_APPEARANCE_HAIR, CHAR_SEX_MALE, {26, 27, 28, 27, 25, 27, 8, 9, 11, 12}},
        {CHAR_APPEARANCE_HAIR, CHAR_SEX_FEMALE, {29, 29, 26, 32, 29, 28, 10, 10, 13, 11}},
        {CHAR_APPEARANCE_SKIN_COLOR, CHAR_SEX_MALE, {22, 21, 20, 20, 18, 22, 6, 7, 8, 8}},
    };
    for (const auto& [slot, sex, counts] : lists)
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
            ASSERT_EQ(ConstCharGetAppearanceChoiceCount(slot, profession, sex), counts[profession - 1])
                << slot << " " << profession;
            for (uint32_t index = 0; index < counts[profession - 1]; ++index) {
                const AppearanceChoice choice =
                    ConstCharSplitAppearanceIndex(slot, index, profession, sex).value();
                EXPECT_LT(choice.local, ConstCharGetAppearanceCount(slot, choice.chapter, profession, sex));
                EXPECT_EQ(ConstCharJoinAppearanceIndex(slot, choice, profession, sex), index);
            }
        }
    const auto split = [](uint32_t index) {
        return ConstCharSplitAppearanceIndex(CHAR_APPEARANCE_HAIR_COLOR, index, 2, CHAR_SEX_MALE);
    };
    EXPECT_EQ(split(9), (AppearanceChoice{1, 6}));
    EXPECT_EQ(split(11), (AppearanceChoice{2, 0}));
    EXPECT_FALSE(split(27));
    EXPECT_EQ(split(32), (AppearanceChoice{0, 0}));
}
