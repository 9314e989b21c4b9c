#include "Vq/Const/ConstMission.h"

#include <array>
#include <numeric>

#include "Vq/Const/Assets.h"
#include "Vq/Const/ConstTextIds.h"
#include "Vq/Const/ConstWorldMap.h"

namespace {

constexpr WorldData s_worldData[WORLDS] = {
    {1, {16, 32}, {4, 8}, {2, 4}, {0, 0, 8192, 9216}},   {1, {4, 8}, {1, 2}, {1, 2}, {286, 190, 1536, 1440}},
    {2, {16, 12}, {4, 3}, {2, 2}, {0, 0, 6144, 4608}},   {0, {4, 8}, {2, 4}, {1, 2}, {416, 256, 1632, 1280}},
    {3, {16, 12}, {4, 3}, {2, 2}, {0, 0, 6144, 4608}},   {3, {4, 8}, {2, 4}, {1, 2}, {384, 0, 1664, 960}},
    {4, {8, 16}, {2, 4}, {2, 4}, {0, 0, 4096, 3072}},    {1, {16, 32}, {4, 8}, {2, 4}, {0, 0, 8192, 9216}},
    {0, {4, 8}, {2, 4}, {1, 2}, {416, 256, 1632, 1280}},
};

// The first mission of each world. Its last one comes before the next world's first.
constexpr uint16_t FIRST_MISSIONS[WORLDS_WITH_MISSIONS + 1] = {1, 363, 379, 547, 730, 853, MISSIONS};

constexpr auto s_missionIds = [] {
    std::array<uint16_t, MISSIONS> ids;
    std::iota(ids.begin(), ids.end(), uint16_t(0));
    return ids;
}();

// In the order of their texts, which follow those of MISSION_NOWHERE. A place's label must be beside its
// charted area, and on the overview at least 490 units from any other.
struct Place {
    uint32_t mission;
    MissionClientData data;
};
constexpr WorldMapRect TOWN_RECT = {3264, 3712, 3392, 3840}, COUNTRY_RECT = {3712, 3776, 3968, 4032},
                       ARENA_RECT = {4320, 4160, 4416, 4256};
// An outpost that a guild holds for its faction. Outposts around it are closed to others.
constexpr MissionClientData MakeHolding(uint8_t faction, Coord2u location) {
    return {.type = MISSION_TYPE_OUTPOST,
            .picture = PICTURE_MISSION_HAVEN.fileId,
            .faction = faction,
            .location = location};
}
constexpr Place PLACES[] = {
    {MISSION_TOWN,
     {.region = 1,
      .type = MISSION_TYPE_TOWN,
      .picture = PICTURE_MISSION_TOWN.fileId,
      .location = {3374, 3804},
      .outpostRect = TOWN_RECT}},
    {MISSION_COUNTRY,
     {.region = 2,
      .type = MISSION_TYPE_COUNTRY,
      .flags = MISSION_FLAG_SHOWS_CLEARED,
      .picture = PICTURE_MISSION_COUNTRY.fileId,
      .location = {3784, 3972},
      .gameRect = COUNTRY_RECT}},
    {MISSION_ARENA,
     {.region = 3,
      .type = MISSION_TYPE_TEAM_ARENA,
      .flags = MISSION_FLAG_MATCH | MISSION_FLAG_NOT_REMEMBERED,
      .picture = PICTURE_MISSION_ARENA.fileId,
      .partySizeMax = 4,
      .playersMax = 4,
      .location = {4402, 4178},
      .outpostRect = ARENA_RECT,
      .gameRect = ARENA_RECT,
      .mapPicture = WORLD_MAP_PICTURE_ARENA,
      .stage = 1}},
    // The ruin lies on the downs, but its players explore these anew, beginning behind its hill.
    {MISSION_RUIN,
     {.region = 4,
      .type = MISSION_TYPE_STORY,
      .flags = MISSION_FLAG_WARN_SMALL_PARTY,
      .picture = PICTURE_MISSION_RUIN.fileId,
      .partySizeMin = 2,
      .partySizeMax = 4,
      .playersMax = 4,
      .location = {3932, 3836},
      .outpostRect = {4000, 3776, 4096, 3872},
      .gameRect = {COUNTRY_RECT.x0, COUNTRY_RECT.y0 + WORLD_MAP_REPEAT, COUNTRY_RECT.x1,
                   COUNTRY_RECT.y1 + WORLD_MAP_REPEAT},
      .mapPicture = WORLD_MAP_PICTURE_COUNTRY,
      .stage = 7}},
    {MISSION_HALL,
     {.type = MISSION_TYPE_GUILD_HALL,
      .picture = PICTURE_MISSION_ARENA.fileId,
      .location = {2802, 3250},
      .outpostRect = {2720, 3232, 2816, 3328}}},
    {MISSION_QUAY,
     {.type = MISSION_TYPE_OUTPOST,
      .flags = MISSION_FLAG_BY_PORT,
      .picture = PICTURE_MISSION_QUAY.fileId,
      .location = {2768, 4020}}},
    {MISSION_HAVEN,
     {.region = 20,
      .type = MISSION_TYPE_OUTPOST,
      .picture = PICTURE_MISSION_HAVEN.fileId,
      .factionThreshold = 3,
      .location = {3152, 2128},
      .outpostRect = {3104, 2080, 3200, 2176}}},
    {MISSION_FAR_QUAY,
     {.type = MISSION_TYPE_OUTPOST,
      .flags = MISSION_FLAG_BY_PORT,
      .picture = PICTURE_MISSION_QUAY.fileId,
      .location = {2808, 2490}}},
    {MISSION_PANS, MakeHolding(0, {3020, 2000})},
    {MISSION_MILL, MakeHolding(0, {2990, 2230})},
    {MISSION_STAIR, MakeHolding(1, {3310, 2040})},
    {MISSION_WATCH, MakeHolding(1, {3310, 2210})},
    {MISSION_SEALED,
     {.type = MISSION_TYPE_ARENA,
      .flags = MISSION_FLAG_HIDDEN | MISSION_FLAG_NOT_REMEMBERED | MISSION_FLAG_CHOICE,
      .picture = PICTURE_MISSION_ARENA.fileId,
      .outpostRect = ARENA_RECT,
      .gameRect = ARENA_RECT,
      .mapPicture = WORLD_MAP_PICTURE_ARENA}},
    {MISSION_DUELS,
     {.type = MISSION_TYPE_DUEL_HALL,
      .flags = MISSION_FLAG_HIDDEN | MISSION_FLAG_NOT_REMEMBERED,
      .picture = PICTURE_MISSION_ARENA.fileId,
      .outpostRect = ARENA_RECT,
      .mapPicture = WORLD_MAP_PICTURE_ARENA}},
};

constexpr auto s_missionClientData = [] {
    std::array<MissionClientData, MISSIONS + 1> rows;
    rows.fill({.flags = MISSION_FLAG_HIDDEN,
               .picture = PICTURE_MISSION_NOWHERE.fileId,
               .name = CONST_TEXTS_MISSION[MISSION_NOWHERE],
               .description = CONST_TEXTS_MISSION_DESCRIPTION[MISSION_NOWHERE]});
    for (uint32_t text = 1; const Place& place : PLACES) {
        rows[place.mission] = place.data;
        rows[place.mission].name = CONST_TEXTS_MISSION[text];
        rows[place.mission].description = CONST_TEXTS_MISSION_DESCRIPTION[text++];
    }
    for (uint8_t world = 0; world < WORLDS_WITH_MISSIONS; ++world)
        for (uint32_t mission = FIRST_MISSIONS[world]; mission < FIRST_MISSIONS[world + 1]; ++mission) {
            rows[mission].world = world;
            rows[mission].chapter = static_cast<uint8_t>(s_worldData[world].chapter);
        }
    // They lie in the yard of the arena.
    for (const uint32_t mission : {MISSION_SEALED, MISSION_DUELS}) rows[mission].world = 0;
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
    for (const uint32_t port : {MISSION_TOWN, MISSION_HAVEN})
        if (s_missionClientData[port].chapter == chapter) return {port};
    return {MISSIONS};
}

TextId ConstChapterGetNameText(uint32_t chapter) { return CONST_TEXTS_CHAPTER[chapter]; }
TextId ConstChapterGetText2(uint32_t chapter) { return CONST_TEXTS_CHAPTER_SHORT[chapter]; }
TextId ConstChapterGetText3(uint32_t chapter) { return CONST_TEXTS_CHAPTER_LONG[chapter]; }

const WorldData& ConstWorldGetData(uint32_t world) {
    ASSERT(world < WORLDS);
    return s_worldData[world];
}
