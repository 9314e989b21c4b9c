// The point where the active quest leads, for the world map and the map window.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Ui/Game/Map/GmMapView.h"

// Registers a frame for all broadcasts that may change the active quest's goal.
void GmMapRegisterQuest(FrameId frame);
bool GmMapIsQuestChange(const FrameMsg& msg);
// Marks the active quest's goal on a map. The world map also marks a goal in another place, there.
void GmMapShowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap);
// Does so on such a broadcast. While no quest is active, the goal of the one that it tells of is marked.
void GmMapFollowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap, const FrameMsg& msg);
