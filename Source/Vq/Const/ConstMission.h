// The game's chapters, worlds and places. Each place is a mission, whether a town or a match. The server
// decides which map file it uses.
//
//     CtlTextSetCodedText(label, TextEncodeId(ConstMissionGetClientData(mission).name));
#pragma once

#include <span>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"
#include "Engine/Text/CodedString.h"

constexpr uint32_t CHAPTERS = 6, WORLDS = 9;
constexpr uint32_t WORLDS_WITH_MISSIONS = 6;

// Worlds that rules refer to by name.
constexpr uint32_t WORLD_OF_BEGINNERS = 1, WORLD_FAR_COAST = 2, WORLD_OF_MATCHES = 3, WORLD_BORDER = 4,
                   WORLD_UNDER = 5;

// The existing places. All other rows are hidden.
enum : uint32_t {
    MISSION_NOWHERE,
    MISSION_TOWN,
    MISSION_COUNTRY,
    MISSION_ARENA,
    MISSION_RUIN,
    MISSION_HALL,
    MISSION_QUAY,  // the port for journeys to the far quay; neither has a map
    // On the far coast.
    MISSION_HAVEN = 379,
    MISSION_FAR_QUAY,
    MISSION_PANS,  // this and the next three are held by guilds
    MISSION_MILL,
    MISSION_STAIR,
    MISSION_WATCH,
    MISSION_SEALED = 796,  // an outpost for sealed decks
    MISSION_DUELS,         // an outpost for duellists
    MISSIONS = 877,        // also stands for none
};

// Missions for which the client makes an exception. Of a run, the first and the last are named.
enum : uint32_t {
    MISSION_WITH_INNER_PART = 17,  // the map shows one tag for it and MISSION_INNER_PART
    MISSION_GATED = 38,            // a story, once all three gates have been won
    MISSION_WITH_MATCH_ICON = 75,  // its matches have an icon of their own in the observers' list
    MISSION_FIRST_GATE = 116,
    MISSION_SECOND_GATE,
    MISSION_THIRD_GATE,
    MISSION_WITHOUT_POINTS = 212,    // the first attribute points open no window
    MISSION_PASSAGE = 374,           // has a tag of its own on the map, which MISSION_STAIR shares
    MISSION_BY_KEYS = 467,           // a click on the ground doesn't walk, and bars move smoothly
    MISSION_OF_TOURNAMENTS = 549,    // where one goes to take part
    MISSION_UNANNOUNCED = 646,       // its name isn't shown to who arrives
    MISSION_WITH_FALSE_WATER = 677,  // which sounds like the ground below
    MISSION_PAIRS_FIRST = 686,       // games in which two face each other
    MISSION_PAIRS_LAST = 688,
    MISSION_ALL_SKILLS_FIRST = 721,  // everybody has every skill
    MISSION_ALL_SKILLS_LAST = 725,
    MISSION_FIRST_RIFT = 756,  // rifts have a tag of their own on the map
    MISSION_SECOND_RIFT,
    MISSION_THIRD_RIFT,
    MISSION_SEALED_GAME_FIRST = 823,  // decks are sealed, as in MISSION_SEALED
    MISSION_SEALED_GAME_LAST = 836,
    MISSION_INNER_PART = 837,
    MISSION_WITHOUT_PREVIEW = 855,  // the loading screen shows the region's picture instead
    MISSION_FARTHEST_PORT = 857,    // no chapter's port, but the way on from the last world's
};

// The purpose of a map: parties gather in an outpost, and fight in a game. A mission may have both.
enum EMissionMap : uint8_t { MISSION_MAP_OUTPOST, MISSION_MAP_GAME, MISSION_MAPS };

// The types that rows have or rules refer to, of 22.
enum EMissionType : uint8_t {
    MISSION_TYPE_COMPETITIVE = 0,
    MISSION_TYPE_ARENA = 1,
    MISSION_TYPE_COUNTRY = 2,
    MISSION_TYPE_GUILD_BATTLE = 3,
    MISSION_TYPE_GUILD_HALL = 4,
    MISSION_TYPE_STORY = 5,
    MISSION_TYPE_LADDER = 6,
    MISSION_TYPE_TRAINING = 7,
    MISSION_TYPE_TOURNAMENT = 8,
    MISSION_TYPE_TRIAL = 9,  // against the clock or a score
    MISSION_TYPE_OUTPOST = 10,
    MISSION_TYPE_CHALLENGE = 11,
    MISSION_TYPE_TEAM_ARENA = 12,  // where teams meet
    MISSION_TYPE_TOWN = 13,
    MISSION_TYPE_FRONTIER = 14,
    MISSION_TYPE_DUEL_HALL = 15,
    MISSION_TYPE_DUEL = 16,
    MISSION_TYPE_DEPTHS = 17,
    MISSION_TYPE_DUNGEON = 18,
    MISSION_TYPE_INTERNATIONAL = 19,  // an outpost where all territories meet
    MISSION_TYPE_UNREACHABLE = 21,
    MISSION_TYPES = 22,
};

enum EMissionFlags : uint32_t {
    MISSION_FLAG_HIDDEN = 0x20,
    MISSION_FLAG_WARN_SMALL_PARTY = 0x100,
    MISSION_FLAG_NOT_REMEMBERED = 0x400,  // isn't stored as a character's last place
    MISSION_FLAG_BY_PORT = 0x10000,
    MISSION_FLAG_MATCH = 0x40000,  // team colours, and no limited skills
    MISSION_FLAG_NO_PARTY_FORMING = 0x80000,
    MISSION_FLAG_CHOICE = 0x100000,  // the leader chooses one of several missions
    MISSION_FLAG_NO_PARTY = 0x1000000,
    MISSION_FLAG_NO_HEROES = 0x4000000,
    MISSION_FLAG_TRAVEL_TO_SUCCESSOR = 0x8000000,
};

constexpr uint32_t MISSION_FACTION_NONE = 4, MISSION_UNLOCK_NONE = 1452;

// In world-map units, which are terrain tiles. y grows southwards. All 0 stands for none.
using WorldMapRect = TRect<uint32_t>;

struct MissionClientData {
    uint8_t chapter = 0, world = 0, region = 0;
    EMissionType type = MISSION_TYPE_COUNTRY;
    uint32_t flags = 0;
    FileId picture = 0;
    uint8_t partySizeMin = 1, partySizeMax = 8, playersMin = 1, playersMax = 8;
    uint32_t factionThreshold = 0;  // if not 0, a guild can hold the place
    uint8_t faction = MISSION_FACTION_NONE;
    uint8_t levelMin = 1, levelMax = 20;
    uint32_t unlockBit = MISSION_UNLOCK_NONE;
    uint32_t successor = MISSIONS;
    Coord2u location = {};
    WorldMapRect outpostRect = {}, gameRect = {};
    FileId mapPicture = 0;  // shown instead of the world map
    uint8_t stage = 0;
    TextId name = TEXT_ID_UNKNOWN, description = TEXT_ID_EMPTY;
};

// MISSIONS itself, which is the mission during character creation, has a neutral row.
const MissionClientData& ConstMissionGetClientData(uint32_t mission);
std::span<const uint16_t> ConstMissionGetWorldMissions(uint32_t world);

struct MissionChapterData {
    uint32_t port;  // where travellers from other worlds arrive, or MISSIONS
};
MissionChapterData ConstMissionGetChapterData(uint32_t chapter);

TextId ConstChapterGetNameText(uint32_t chapter);
TextId ConstChapterGetText2(uint32_t chapter);  // a shorter name
TextId ConstChapterGetText3(uint32_t chapter);  // includes the game's name

constexpr uint32_t CONST_WORLD_CHUNK_SIZE = 512;

struct WorldData {
    uint32_t chapter;
    Coord2u chunks, parchments, satellites;  // the world map's size in tiles of each kind
    WorldMapRect rect;                       // the area that players can reach
};
const WorldData& ConstWorldGetData(uint32_t world);
