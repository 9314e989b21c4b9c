// The party's windows, and the choice of missions and battles.
//
//     FrameNotify(m_frame, SELECT_MISSION_NOTIFY_CHOSEN, {mission, foes});
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"

struct PartyMissionChoice;

struct GmPartyContext {
    uint32_t action = 0, player = 0;
    AgentId agent = 0;
};
struct GmPartySpawn {
    RectF rect;  // of the tab that was pulled out, in its window
    uint32_t team;
};
struct GmMissionPick {
    uint32_t mission, foes;
};
inline constexpr TFrameMsg<> PARTY_MSG_FOCUS{84};
inline constexpr TFrameMsg<GmPartyContext> PARTY_MSG_CONTEXT_ACTION{85};
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_COMPACT{88};
inline constexpr TFrameMsg<GmMissionPick> PARTY_MSG_ENTER_MISSION{89};
inline constexpr TFrameMsg<uint32_t> PARTY_MSG_SET_TEAM{90};
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_SELECTING_MISSION{91};
inline constexpr TFrameMsg<float> PARTY_MSG_SET_WIDTH{92};
inline constexpr TFrameNotify<> PARTY_NOTIFY_CLOSE{7};
inline constexpr TFrameNotify<GmPartySpawn> PARTY_NOTIFY_SPAWN{8};
inline constexpr TFrameNotify<const PartyMissionChoice*> PARTY_NOTIFY_SELECT_MISSION{9};
inline constexpr TFrameNotify<GmPartyContext> PARTY_NOTIFY_CONTEXT_MENU{10};
inline constexpr TFrameNotify<GmPartyContext> PARTY_CONTEXT_NOTIFY_CHOSEN{7};
inline constexpr TFrameNotify<GmMissionPick> SELECT_MISSION_NOTIFY_CHOSEN{7};

inline constexpr TFrameMsg<FrameNothing, AgentId> PET_COMMANDER_MSG_GET_AGENT{84};
inline constexpr TFrameMsg<uint32_t> AUTO_TOURN_MSG_SHOW{84};
