// Where the active quest leads, on both maps.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Ui/Game/Map/GmMapView.h"

// Whatever may change it, for FrameRegisterMsg.
void GmMapRegisterQuest(FrameId frame);
bool GmMapIsQuestChange(const FrameMsg& msg);
// On the world map a quest in another place is marked there, too.
void GmMapShowQuest(CGmMapView& view, const WorldMapRect& place, bool isWorldMap);
