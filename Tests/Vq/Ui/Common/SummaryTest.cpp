#include <gtest/gtest.h>

#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Common/UiChSummary.h"

TEST(Summary, WhatDoesntExistIsLeftOut) {
    const auto read = [](const CharacterSummary& summary) {
        return UiChSummaryRead(MissionCliEncodeCharacterSummary(summary));
    };
    EXPECT_EQ(read({.mission = MISSION_TOWN})->mission, MISSION_TOWN);
    const auto unknown =
        read({.appearance = ~0u, .chapter = 15, .secondaryProfession = 15, .mission = 0xFFFF});
    EXPECT_EQ(unknown->mission, MISSIONS);
    EXPECT_EQ(unknown->chapter + unknown->secondaryProfession +
                  CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, unknown->appearance),
              0u);
    EXPECT_FALSE(UiChSummaryRead({}));
    EXPECT_EQ(UiChSummaryRead(std::as_bytes(std::span<const uint32_t>({1, 0}))), UiChSummaryMakeNew(1));
}

TEST(Summary, OnlyRealChangesAndRememberedPlacesCount) {
    CharacterSummary summary = UiChSummaryMakeNew();
    const CharacterSummary inTown = {.level = 2, .mission = MISSION_TOWN, .isPvp = true};
    EXPECT_TRUE(UiChSummaryUpdate(summary, inTown, true));
    EXPECT_FALSE(UiChSummaryUpdate(summary, inTown, true));

    CharacterSummary elsewhere = inTown;
    elsewhere.mission = MISSION_COUNTRY;
    EXPECT_FALSE(UiChSummaryUpdate(summary, elsewhere, false));
    elsewhere.mission = MISSION_ARENA;
    elsewhere.level = 3;
    EXPECT_TRUE(UiChSummaryUpdate(summary, elsewhere, true));
    EXPECT_EQ(summary.mission, MISSION_TOWN);
}
