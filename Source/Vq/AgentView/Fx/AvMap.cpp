#include "Vq/AgentView/Fx/AvMap.h"

#include "Engine/Map/Map.h"

static EMissionMap s_kind = MISSION_MAPS;
static uint32_t s_mission = MISSIONS;

void AvMapInit(EMissionMap kind, uint32_t mission) {
    s_kind = kind;
    s_mission = mission;
}

void AvMapShutdown() { AvMapInit(MISSION_MAPS, MISSIONS); }

EMissionMap AvMapGetKind() { return s_kind; }
uint32_t AvMapGetMissionFlags() { return ConstMissionGetClientData(s_mission).flags; }
uint32_t AvMapGetMissionRegion() { return ConstMissionGetClientData(s_mission).region; }

Coord3f AvMapGroundPoint(const AgentPoint& point) { return {point.x, point.y, MapGetAltitude(point, 1)}; }
Coord3f AvMapGroundPointBelow(Coord2f point) { return {point.x, point.y, MapGetTerrainAltitude(point) - 1}; }
