#include "Vq/Const/ConstMission.h"

#include <array>
#include <numeric>

#include "Vq/Const/Assets.h"
#include "Vq/Const/ConstTextIds.h"

namespace {

constexpr WorldData s_worldData[WORLDS] = {
    {1, {16, 32}, {4, 8}, {2, 4}, {0, 0, 8192, 9216}},   {1, {4, 8}, {1, 2}, {1, 2}, {286, 190, 1536, 1440}},
    {2, {16, 12}, {4, 3}, {2, 2}, {0, 0, 6144, 4608}},   {0, {4, 8}, {2, 4}, {1, 2}, {416, 256, 1632, 1280}},
    {3, {16, 12}, {4, 3}, {2, 2}, {0, 0, 6144, 4608}},   {3, {4, 8}, {2, 4}, {1, 2}, {384, 0, 1664, 960}},
    {4, {8, 16}, {2, 4}, {2, 4}, {0, 0, 4096, 3072}},    {1, {16, 32}, {4, 8}, {2, 4}, {0, 0, 8192, 9216}},
    {0, {4, 8}, {2, 4}, {1, 2}, {416, 256, 1632, 1280}},
};

// Each world has the missions from its number here up to the next world's.
constexpr uint16_t FIRST_MISSIONS[WORLDS_WITH_MISSIONS + 1] = {1, 363, 379, 547, 730, 853, MISSIONS};

constexpr auto s_missionIds = [] {
    std::array<uint16_t, MISSIONS> ids;
    std::iota(ids.begin(), ids.end(), uint16_t(0));
    return ids;
}();

// From MISSION_TOWN on. The town lies at the country's western edge, and the ruin within the country.
constexpr MissionClientData PLACES[] = {
    {.region = 1,
     .type = MISSION_TYPE_TOWN,
     .picture = PICTURE_MISSION_TOWN.fileId,
     .location = {2112, 2176},
     .outpostRect = {2048, 2112, 2176, 2240}},
    {.region = 2,
     .type = MISSION_TYPE_COUNTRY,
     .picture = PICTURE_MISSION_COUNTRY.fileId,
     .location = {2304, 2176},
     .gameRect = {2176, 2048, 2432, 2304}},
    {.region = 3,
     .type = EMissionType{12},  // an arena where teams meet
     .flags = MISSION_FLAG_MATCH | MISSION_FLAG_NOT_REMEMBERED,
     .picture = PICTURE_MISSION_ARENA.fileId,
     .partySizeMax = 4,
     .playersMax = 4,
     .location = {2080, 2304},
     .outpostRect = {2048, 2272, 2112, 2336},
     .gameRect = {2048, 2272, 2112, 2336}},
    {.region = 4,
     .type = MISSION_TYPE_STORY,
     .picture = PICTURE_MISSION_RUIN.fileId,
     .partySizeMax = 4,
     .playersMax = 4,
     .location = {2376, 2104},
     .outpostRect = {2048, 2112, 2176, 2240},
     .gameRect = {2176, 2048, 2432, 2304}},
    {.type = MISSION_TYPE_GUILD_HALL,
     .flags = MISSION_FLAG_HIDDEN | MISSION_FLAG_NOT_REMEMBERED,
     .picture = PICTURE_MISSION_ARENA.fileId,
     .outpostRect = {2048, 2272, 2112, 2336}},
};

constexpr auto s_missionClientData = [] {
    std::array<MissionClientData, MISSIONS + 1> rows;
    rows.fill({.flags = MISSION_FLAG_HIDDEN,
               .picture = PICTURE_MISSION_NOWHERE.fileId,
               .name = CONST_TEXTS_MISSION[MISSION_NOWHERE],
               .description = CONST_TEXTS_MISSION_DESCRIPTION[MISSION_NOWHERE]});
    for (uint32_t mission = MISSION_TOWN; const MissionClientData& place : PLACES) {
        rows[mission] = place;
        rows[mission].name = CONST_TEXTS_MISSION[mission];
        rows[mission].description = CONST_TEXTS_MISSION_DESCRIPTION[mission];
        ++mission;
    }
    constexpr uint32_t lastText = CONST_TEXTS_MISSION.count - 1;
    rows[MISSION_SEALED] = {.type = MISSION_TYPE_ARENA,
                            .flags = MISSION_FLAG_HIDDEN | MISSION_FLAG_NOT_REMEMBERED,
                            .picture = PICTURE_MISSION_ARENA.fileId,
                            .name = CONST_TEXTS_MISSION[lastText],
                            .description = CONST_TEXTS_MISSION_DESCRIPTION[lastText]};
    for (uint8_t world = 0; world < WORLDS_WITH_MISSIONS; ++world)
        for (uint32_t mission = FIRST_MISSIONS[world]; mission < FIRST_MISSIONS[world + 1]; ++mission) {
            rows[mission].world = world;
            rows[mission].chapter = static_cast<uint8_t>(s_worldData[world].chapter);
        }
    return rows;
}();

}  // namespace

const MissionClientData& ConstMissionGetClientData(uint32_t mission) {
    ASSERT(mission <= MISSIONS);
    return s_missionClientData[mission];
}

std::span<const uint16_t> ConstMissionGetWorldMissions(uint32_t world) {
    ASSERT(world < WORLDS);
    if (world >= WORLDS_WITH_MISSIONS) return {};
    return {s_missionIds.data() + FIRST_MISSIONS[world], s_missionIds.data() + FIRST_MISSIONS[world + 1]};
}

MissionChapterData ConstMissionGetChapterData(uint32_t chapter) {
    ASSERT(chapter < CHAPTERS);
    return {chapter == s_missionClientData[MISSION_TOWN].chapter ? MISSION_TOWN : MISSIONS};
}

TextId ConstChapterGetNameText(uint32_t chapter) { return CONST_TEXTS_CHAPTER[chapter]; }
TextId ConstChapterGetText2(uint32_t chapter) { return CONST_TEXTS_CHAPTER_SHORT[chapter]; }
TextId ConstChapterGetText3(uint32_t chapter) { return CONST_TEXTS_CHAPTER_LONG[chapter]; }

const WorldData& ConstWorldGetData(uint32_t world) {
    ASSERT(world < WORLDS);
    return s_worldData[world];
}
