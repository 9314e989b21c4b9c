// The panel beside a place on the world map: its picture and description, who holds it, and the choice of a
// district to arrive in. For a quay it shows where ships sail to. The parent starts the journey that the
// panel asks for. On the interactive thread.
//
//     Create(INFO, GmMapInfoProc({mission, anchor}));
//     notify.On(INFO, MAP_INFO_NOTIFY_TRAVEL, [&] { Travel(FrameSendMsg(Child(INFO), MAP_INFO_MSG_GET_TARGET)); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

struct GmMapInfo {
    uint32_t mission = MISSION_NOWHERE;
    Coord2f anchor = {};  // the place's point in the parent
};
extern const TFrameProc<GmMapInfo> GmMapInfoProc;

inline constexpr TFrameNotify<> MAP_INFO_NOTIFY_TRAVEL;
inline constexpr TFrameMsg<FrameNothing, UiDistrict> MAP_INFO_MSG_GET_TARGET;
