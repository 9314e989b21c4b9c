// The sandbox's maps, for game servers: their files, start points, positions for characters, and the props
// that can be switched. Constants only. All spots can be reached on foot.
//
//     const PlaceInfo& town = PLACES[PLACE_TOWN];
//     Spawn(player, town.fileId, town.start.at, town.start.facingRadians);
//     Spawn(smith, town.fileId, town.GetSpot("forge").at);
#pragma once

#include <algorithm>
#include <span>
#include <string_view>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Math.h"
#include "Vq/Const/ConstMission.h"

enum EPlace { PLACE_TOWN, PLACE_COUNTRY, PLACE_ARENA, PLACE_CAMP, PLACE_HARBOUR, PLACE_COUNT };

// Angles are anticlockwise from +x.
constexpr float PLACE_EAST = 0, PLACE_NORTH = MATH_PI / 2, PLACE_WEST = MATH_PI, PLACE_SOUTH = -MATH_PI / 2;

struct PlaceSpot {
    std::string_view name;
    Coord2f at;
    float facingRadians = PLACE_EAST;
    uint32_t plane = 0;
};

struct PlaceInfo {
    FileId fileId;
    std::string_view name;
    PlaceSpot start;
    std::span<const PlaceSpot> spots;  // names that begin with "exit" lead to another place

    // A map file with only the map's parameters and paths, as a client converts them.
    constexpr FileId GetPathsFileId() const { return fileId + 0x100; }
    // Null if there is no such spot.
    constexpr const PlaceSpot* FindSpot(std::string_view spotName) const {
        const auto spot = std::ranges::find(spots, spotName, &PlaceSpot::name);
        return spot != spots.end() ? &*spot : nullptr;
    }
    // The spot must exist.
    constexpr const PlaceSpot& GetSpot(std::string_view spotName) const { return *FindSpot(spotName); }
};

// A gate's passage is surface 0, and blocks sight in state 2. Props.h has its sequences.
enum EPlacePropId : uint16_t {
    PLACE_ID_GATE = 1,
    PLACE_ID_SECOND_GATE,
    PLACE_ID_BRIDGE,
    PLACE_ID_BELL_TOWER,
    // The first banner of each team in the arena. A colour changes their red or blue.
    PLACE_ID_RED_BANNERS = 0x10,
    PLACE_ID_BLUE_BANNERS = 0x20,
};
constexpr uint32_t PLACE_TEAM_BANNERS = 6;

enum ETownPlane : uint32_t { TOWN_PLANE_BRIDGE = 1, TOWN_PLANE_GATE, TOWN_PLANE_STAIRS, TOWN_PLANE_TERRACE };
enum ECountryPlane : uint32_t { COUNTRY_PLANE_BRIDGE = 1, COUNTRY_PLANE_JETTY };
enum EHarbourPlane : uint32_t { HARBOUR_PLANE_WEST_JETTY = 1, HARBOUR_PLANE_EAST_JETTY };

inline constexpr PlaceSpot TOWN_SPOTS[] = {
    {"exit to the downs", {-4150, -1100}},
    {"before the gate", {-1900, 0}},
    {"bridge", {-2900, 0}, PLACE_EAST, TOWN_PLANE_BRIDGE},
    {"under the bridge", {-2610, 0}, PLACE_NORTH},
    {"ford", {-2950, -2500}},
    {"terrace", {1730, 0}, PLACE_WEST, TOWN_PLANE_TERRACE},
    {"well", {330, -330}, PLACE_NORTH},
    {"herald", {-450, 145}, PLACE_SOUTH},
    {"potter", {300, 390}, PLACE_SOUTH},
    {"fruiterer", {1060, 390}, PLACE_SOUTH},
    {"glazier", {1060, -390}, PLACE_NORTH},
    {"forge", {560, -1490}, PLACE_NORTH},
    {"kilns", {800, -1640}, PLACE_NORTH},
    {"garden", {700, 1650}, PLACE_SOUTH},
    {"windmill", {-1750, 2750}, PLACE_SOUTH},
    {"captain", {420, 130}, PLACE_WEST},
    {"elder", {1300, -120}, PLACE_WEST},
    {"trainer", {900, 270}, PLACE_WEST},
    {"henchmen", {440, -290}, PLACE_WEST},
    {"storekeeper", {110, -540}, PLACE_NORTH},
    {"steward", {1600, -70}, PLACE_WEST, TOWN_PLANE_TERRACE},
    {"quartermaster", {-250, -110}, PLACE_NORTH + 0.6f},
    {"setter", {640, -205}, PLACE_WEST + 0.4f},
    {"priser", {850, 480}, PLACE_WEST + 0.7f},
    {"warden", {-1080, 110}, PLACE_SOUTH},
    {"lever", {-1120, -120}, PLACE_NORTH},
};

inline constexpr PlaceSpot COUNTRY_SPOTS[] = {
    {"exit to the town", {-8700, -3300}},
    {"exit to the yard", {8300, -5600}, PLACE_WEST},
    {"hamlet", {-5400, -2600}},
    {"bridge", {-2500, -2500}, PLACE_EAST, COUNTRY_PLANE_BRIDGE},
    {"crossroads", {-300, -2200}},
    {"jetty", {-600, 1300}, PLACE_NORTH, COUNTRY_PLANE_JETTY},
    {"wood's edge", {1500, -2500}},
    {"clearing", {4500, -3300}, PLACE_WEST},
    {"chest", {4750, -3200}, PLACE_WEST},
    {"catapult", {-5500, 500}, PLACE_NORTH},
    {"stone ring", {-5800, 3600}},
    {"rotunda", {5200, 3800}, PLACE_WEST},
    {"below the rotunda", {3480, 3250}, 0.3f},
};

inline constexpr PlaceSpot ARENA_SPOTS[] = {
    {"exit to the downs", {-2350, 0}},    {"red team", {-1750, 0}},
    {"blue team", {1750, 0}, PLACE_WEST}, {"middle", {0, 0}},
    {"herald", {-400, 200}, PLACE_WEST},  {"henchmen", {-400, -230}, PLACE_WEST},
};

inline constexpr PlaceSpot CAMP_SPOTS[] = {
    {"exit to the downs", {-2700, -120}},
    {"herald", {170, 90}, PLACE_WEST},
    {"henchmen", {120, -170}, PLACE_WEST},
};

inline constexpr PlaceSpot HARBOUR_SPOTS[] = {
    {"exit by ship", {480, 1530}, PLACE_SOUTH, HARBOUR_PLANE_EAST_JETTY},
    {"herald", {-300, 470}, PLACE_SOUTH + 0.5f},
    {"henchmen", {420, 470}, PLACE_SOUTH},
};

inline constexpr PlaceInfo PLACES[PLACE_COUNT] = {
    {0x310010, "Kilnford", {"start", {130, -60}}, TOWN_SPOTS},
    {0x310011, "The Tessel Downs", {"start", {-7900, -3200}}, COUNTRY_SPOTS},
    {0x310012, "The Proving Yard", {"start", {-700, 0}}, ARENA_SPOTS},
    {0x310013, "The Rotunda's Foot", {"start", {-330, -20}}, CAMP_SPOTS},
    {0x310014, "Grouthaven", {"start", {0, 230}, PLACE_NORTH}, HARBOUR_SPOTS},
};

// The maps of missions. Several missions can use the same place.
struct PlaceMission {
    uint32_t mission;
    EPlace place;
    bool isOutpost;
};
inline constexpr PlaceMission PLACE_MISSIONS[] = {
    {MISSION_TOWN, PLACE_TOWN, true},     {MISSION_COUNTRY, PLACE_COUNTRY, false},
    {MISSION_ARENA, PLACE_ARENA, true},   {MISSION_ARENA, PLACE_ARENA, false},
    {MISSION_RUIN, PLACE_CAMP, true},     {MISSION_RUIN, PLACE_COUNTRY, false},
    {MISSION_HALL, PLACE_ARENA, true},    {MISSION_HAVEN, PLACE_HARBOUR, true},
    {MISSION_SEALED, PLACE_ARENA, true},  {MISSION_DUELS, PLACE_ARENA, true},
    {MISSION_SEALED, PLACE_ARENA, false},
};
