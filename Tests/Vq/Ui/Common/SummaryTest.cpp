#include <gtest/gtest.h>

#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Common/UiChSummary.h"

TEST(Summary, WhatWouldLockAnAccountOutIsUnusable) {
    const auto read = [](const CharacterSummary& summary) {
        return UiChSummaryRead(MissionCliEncodeCharacterSummary(summary));
    };
    EXPECT_TRUE(read({.mission = MISSION_TOWN}));
    EXPECT_FALSE(read({.mission = MISSIONS}));
    EXPECT_FALSE(read({.secondaryProfession = 15}));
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
