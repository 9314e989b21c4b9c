// Records and messages for the party's windows, and for the choice of missions and battles.
//
//     FrameNotify(m_frame, SELECT_MISSION_NOTIFY_CHOSEN, {mission, foes});
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"

// The kinds of members in the party's windows, with the meaning of their ids.
enum EGmPartyMember : uint8_t {
    GM_PARTY_NOBODY,
    GM_PARTY_PLAYER,  // the player's id
    GM_PARTY_HERO,    // the agent, also for henchmen and minions
    GM_PARTY_HENCHMAN,
    GM_PARTY_MINION,           // also pets and other allies
    GM_PARTY_INVITE_RECEIVED,  // the other party
    GM_PARTY_INVITE_SENT,
    GM_PARTY_CHALLENGE,  // the battle
};
struct GmPartyMember {
    EGmPartyMember kind = GM_PARTY_NOBODY;
    uint32_t id = 0;

    explicit operator bool() const { return kind != GM_PARTY_NOBODY; }
    bool operator==(const GmPartyMember&) const = default;
};

struct GmPartySpawn {
    RectF rect;  // the button that asked for the window, on the screen
    uint32_t team;
};
struct GmMissionPick {
    uint32_t mission, foes;
};
// Invites or removes the current target, once the player has agreed.
inline constexpr TFrameMsg<> PARTY_MSG_ACT_ON_TARGET{84};
inline constexpr TFrameMsg<bool> PARTY_MSG_SHOW_MINIONS{88};
inline constexpr TFrameMsg<uint32_t> PARTY_MSG_SET_TEAM{90};
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_SELECTING_MISSION{91};
inline constexpr TFrameMsg<float> PARTY_MSG_SET_HEIGHT{92};
inline constexpr TFrameNotify<> PARTY_NOTIFY_CLOSE{7};
inline constexpr TFrameNotify<GmPartySpawn> PARTY_NOTIFY_SPAWN{8};
inline constexpr TFrameNotify<GmMissionPick> SELECT_MISSION_NOTIFY_CHOSEN{7};

// Broadcast to have the gamepad's cursor, or else the keyboard, go to the invitations that wait for an
// answer, or the cursor away from them. The reply says whether there are any, or whether it was there.
inline constexpr TFrameMsg<bool, bool> UI_MSG_PARTY_INVITES_FOCUS{UI_MSG_FIRST + 0x1C0};

// Broadcast when a hero's place among the player's heroes has changed, which is the number of his commander.
inline constexpr TFrameMsg<AgentId> UI_MSG_HERO_COMMANDER_REINDEX{UI_MSG_FIRST + 0x189};
inline constexpr TFrameMsg<FrameNothing, AgentId> PET_COMMANDER_MSG_GET_AGENT{84};

// Broadcasts about the commanders, with the hero's agent or, for the last two, the pet's.
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_CLOSED{UI_MSG_FIRST + 0x186};
inline constexpr TFrameMsg<AgentId, bool> UI_MSG_AGENT_COMMANDER_IS_OPEN{UI_MSG_FIRST + 0x187};
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_OPENED{UI_MSG_FIRST + 0x188};
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_CLOSED{UI_MSG_FIRST + 0x1B0};
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_OPENED{UI_MSG_FIRST + 0x1B3};
inline constexpr TFrameMsg<uint32_t> AUTO_TOURN_MSG_SHOW{84};
