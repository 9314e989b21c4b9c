#include <gtest/gtest.h>

#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapTagImages.h"

namespace {

struct Image {
    FileId picture;
    uint32_t cell = 0;
    bool pulses = false;
    bool operator==(const Image&) const = default;
};
std::vector<Image> Get(const GmMapTagState& state) {
    std::vector<Image> images;
    for (const GmMapTagImage& image : GmMapGetTagImages(state))
        images.push_back({image.art ? image.art->picture.fileId : 0, image.cell, image.pulses});
    return images;
}

TEST(MapTagImages, TellHowFarThePlayerHasCome) {
    constexpr uint32_t STORY = MISSION_TYPE_STORY;
    const struct {
        GmMapTagState state;
        std::vector<Image> images;
    } cases[] = {
        {{.icon = STORY}, {{PICTURE_TAG_STORY.fileId}, {PICTURE_TAG_STORY_GLOW.fileId, 0, true}}},
        {{.icon = STORY, .isHovered = true, .hasFirstGoal = true, .hasSecondGoal = true},
         {{PICTURE_TAG_STORY_MASTERED.fileId},
          {PICTURE_TAG_STORY_WON.fileId},
          {PICTURE_TAG_STORY.fileId, 1}}},
        {{.mission = 8, .icon = STORY, .isSmall = true},
         {{PICTURE_TAG_PINS.fileId, 3}, {PICTURE_TAG_PINS_GLOW.fileId, 3, true}}},
        {{.mission = 8, .icon = MISSION_TYPE_TOWN, .isSmall = true}, {{PICTURE_TAG_PINS.fileId, 8}}},
        {{.mission = 8, .icon = MISSION_TYPE_OUTPOST, .isSmall = true}, {}},
        {{.world = 4, .icon = STORY, .inHardMode = true, .medal = 3},
         {{PICTURE_TAG_HARD_FIRST.fileId},
          {PICTURE_TAG_HARD_SECOND.fileId},
          {PICTURE_TAG_HARD_THIRD.fileId},
          {PICTURE_TAG_HARD_MASTERED.fileId}}},
        {{.world = 4, .icon = STORY, .inHardMode = true, .medal = 1},
         {{PICTURE_TAG_HARD_FIRST.fileId}, {PICTURE_TAG_HARD_STORY.fileId}}},
        {{.world = 5, .icon = STORY, .medal = 1},
         {{PICTURE_TAG_UNDER_STORY.fileId}, {PICTURE_TAG_UNDER_FIRST.fileId}}},
        {{.icon = MISSION_TYPE_COUNTRY}, {}},
        {{.icon = MISSION_TYPE_COUNTRY, .inHardMode = true}, {{PICTURE_TAG_HARD_COUNTRY.fileId, 1}}},
        {{.icon = MISSION_TYPE_COUNTRY, .inHardMode = true, .isCleared = true},
         {{PICTURE_TAG_HARD_COUNTRY.fileId, 0}}},
        {{.icon = MISSION_TYPE_DUNGEON, .hasFirstGoal = true}, {{PICTURE_TAG_DUNGEON.fileId, 1}}},
    };
    for (const auto& [state, images] : cases)
        EXPECT_TRUE(Get(state) == images) << "world " << state.world << ", icon " << state.icon;
}

TEST(MapTagImages, TellWhoHoldsAPlaceAndWhatItStandsFor) {
    const std::vector<Image> held = {{PICTURE_TAG_FAR_OUTPOST.fileId}, {PICTURE_TAG_FAR_HOLDER.fileId}, {0}};
    EXPECT_TRUE(Get({.world = 2, .icon = MISSION_TYPE_OUTPOST, .faction = 1}) == held);
    EXPECT_EQ(Get({.world = 2, .icon = MISSION_TYPE_OUTPOST}).size(), 1u);

    const auto get = [](uint32_t mission, bool isSmall) {
        return GmMapGetTagImages(
            {.mission = mission, .flags = MISSION_FLAG_TRAVEL_TO_SUCCESSOR, .isSmall = isSmall});
    };
    EXPECT_EQ(get(MISSION_PASSAGE, false)[0].art->size, (Coord2f{128, 128}));
    EXPECT_EQ(get(MISSION_PASSAGE, true)[0].art->size, (Coord2f{64, 64}));
    EXPECT_EQ(get(MISSION_FIRST_RIFT, true)[0].art->size, (Coord2f{32, 32}));
    EXPECT_EQ(get(MISSION_PASSAGE + 1, false)[0].kind, MAP_TAG_UNKNOWN);
    EXPECT_TRUE(Get({.flags = MISSION_FLAG_BY_PORT, .icon = MISSION_TYPE_OUTPOST}) ==
                std::vector<Image>{{PICTURE_TAG_QUAY.fileId}});
}

// What can be drawn: no art is asked for an image that it doesn't have.
TEST(MapTagImages, ExistForEveryState) {
    for (uint32_t bits = 0; bits < 128; ++bits)
        for (uint32_t world = 0; world < WORLDS_WITH_MISSIONS; ++world)
            for (uint32_t icon = 0; icon < MISSION_TYPES; ++icon) {
                const GmMapTagState state = {.mission = bits * 5,
                                             .world = world,
                                             .icon = icon,
                                             .isSmall = (bits & 1) != 0,
                                             .isHovered = (bits & 2) != 0,
                                             .inHardMode = (bits & 4) != 0,
                                             .hasFirstGoal = (bits & 8) != 0,
                                             .hasSecondGoal = (bits & 16) != 0,
                                             .isCleared = (bits & 32) != 0,
                                             .medal = bits >> 3 & 3,
                                             .faction = bits & 64 ? 1 : MISSION_FACTION_NONE};
                for (const GmMapTagImage& image : GmMapGetTagImages(state)) {
                    const Coord2u cells = image.art ? image.art->picture.cells : Coord2u{2, 1};
                    ASSERT_LT(image.cell, cells.x * cells.y);
                }
            }
}

}  // namespace
