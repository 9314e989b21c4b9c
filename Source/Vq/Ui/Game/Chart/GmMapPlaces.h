// What the maps know of missions: where they lie, what is explored, and where the player may travel. Each
// function looks at the state of the moment.
//
//     if (GmMapGetTravelMask(mission) & MAP_TRAVEL_MASK_ICON) ShowTag(mission);
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstMission.h"

// On the world map, as the kind of map that the player is on has it; or where it only has the other, that.
// All zero when it has none.
WorldMapRect GmMapGetMissionMapRect(uint32_t mission);
// Of the map that the player is on. Without one of its own, its location is both corners.
WorldMapRect GmMapGetPlace();
// The same map on a mission's own picture, which begins there.
WorldMapRect GmMapGetPicturePlace();
// As its own windows show it.
WorldMapRect GmMapGetShownPlace();
// Where its tag stands: at its location, or in the middle of its map.
std::optional<Coord2f> GmMapGetMissionLocation(uint32_t mission);
// Where to point at a mission from a map that lies at `place`. None when that is empty, or in another world.
std::optional<Coord2f> GmMapGetMissionMarkerPoint(const WorldMapRect& place, uint32_t mission);
uint32_t GmMapGetActiveQuestMission();  // MISSIONS for none

enum EMapTravelMask : uint32_t {
    MAP_TRAVEL_MASK_TRAVEL = 0x1,  // he can go there, and look at what it is
    MAP_TRAVEL_MASK_ICON = 0x2,
    MAP_TRAVEL_MASK_NAME = 0x4,
};
uint32_t GmMapGetTravelMask(uint32_t mission);
// The mission itself, or the one that travellers to it are sent to.
uint32_t GmMapGetTravelTarget(uint32_t mission);

// Which faction holds it, in the one world where they do; or MISSION_FACTION_NONE.
uint32_t GmMapGetMissionFaction(uint32_t mission);
// For ConstColorGetAgentColorRecord.
uint32_t GmMapFactionColorIndex(uint32_t faction);
// Where ships sail to from a world. The same port may lie in it.
TArray<uint32_t> GmMapGetPortList(uint32_t sourceWorld);

// The ground

bool GmMapShowsFootprints();
// Whether the player sees the mission's own picture, with all markers, instead of what he has explored.
bool GmMapIsFullyRevealed();
// Where no ground at all is known, all of it counts as explored.
bool GmMapIsExplored(Coord2f mapPoint);
