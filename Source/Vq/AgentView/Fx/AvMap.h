// The kind of map that the views stand in, and points on its ground.
#pragma once

#include "Engine/Map/Base/AgentPoint.h"
#include "Vq/Const/ConstMission.h"

void AvMapInit(EMissionMap kind, uint32_t mission);
void AvMapShutdown();

// Between maps these return MISSION_MAPS, and the values of a neutral row.
EMissionMap AvMapGetKind();
uint32_t AvMapGetMissionFlags();
uint32_t AvMapGetMissionRegion();

Coord3f AvMapGroundPoint(const AgentPoint& point);
// One unit above the terrain.
Coord3f AvMapGroundPointBelow(Coord2f point);
