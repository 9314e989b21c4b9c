// Missions on the maps: where they lie, what is explored, and where the player may travel. Each function
// reads the present state.
//
//     if (GmMapGetTravelMask(mission) & MAP_TRAVEL_MASK_ICON) ShowTag(mission);
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstMission.h"

// The mission's map on the world map: the game map or the outpost, as the player's own map is, or the other
// if there is only one. All zero if it has none.
WorldMapRect GmMapGetMissionMapRect(uint32_t mission);
// The player's own map on the world map. If it has no area, both corners are its location.
WorldMapRect GmMapGetPlace();
// The player's map on the mission's own picture, which begins at 0.
WorldMapRect GmMapGetPicturePlace();
// The one of the last two that the map's own windows show.
WorldMapRect GmMapGetShownPlace();
// The point of the mission's tag: its location, or the middle of its map.
std::optional<Coord2f> GmMapGetMissionLocation(uint32_t mission);
// Where a map that lies at `place` points to for a mission. None if `place` is empty or in another world.
std::optional<Coord2f> GmMapGetMissionMarkerPoint(const WorldMapRect& place, uint32_t mission);
uint32_t GmMapGetActiveQuestMission();  // MISSIONS for none

enum EMapTravelMask : uint32_t {
    MAP_TRAVEL_MASK_TRAVEL = 0x1,  // the player can open the place's panel, and travel there
    MAP_TRAVEL_MASK_ICON = 0x2,
    MAP_TRAVEL_MASK_NAME = 0x4,
};
uint32_t GmMapGetTravelMask(uint32_t mission);
// The mission itself, or the one to which travellers are sent instead.
uint32_t GmMapGetTravelTarget(uint32_t mission);

// The faction that holds the mission in the world of the factions, or MISSION_FACTION_NONE.
uint32_t GmMapGetMissionFaction(uint32_t mission);
// The colour's index for ConstColorGetAgentColorRecord.
uint32_t GmMapFactionColorIndex(uint32_t faction);
// The ports to which ships sail from a world. They may include the world's own port.
TArray<uint32_t> GmMapGetPortList(uint32_t sourceWorld);

// The ground

bool GmMapShowsFootprints();
// Whether the player sees the mission's own picture with all markers, not just the explored ground.
bool GmMapIsFullyRevealed();
// Everything counts as explored if the client knows no explored ground at all.
bool GmMapIsExplored(Coord2f mapPoint);
