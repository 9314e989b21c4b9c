// What kind of map the views stand in, and points on its ground.
#pragma once

#include "Engine/Map/Base/AgentPoint.h"
#include "Vq/Const/ConstMission.h"

void AvMapInit(EMissionMap kind, uint32_t mission);
void AvMapShutdown();

// MISSION_MAPS, and a neutral row's values, between maps.
EMissionMap AvMapGetKind();
uint32_t AvMapGetMissionFlags();
uint32_t AvMapGetMissionRegion();

Coord3f AvMapGroundPoint(const AgentPoint& point);
// One unit above the terrain.
Coord3f AvMapGroundPointBelow(Coord2f point);
