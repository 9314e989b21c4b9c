// The party's windows, and the choice of missions and battles.
//
//     FrameNotify(m_frame, SELECT_MISSION_NOTIFY_CHOSEN, {mission, foes});
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"

// Whom a row, a menu or a question of the party's windows is about.
enum EGmPartyMember : uint8_t {
    GM_PARTY_NOBODY,
    GM_PARTY_PLAYER,  // by his player id
    GM_PARTY_HERO,    // by their agents
    GM_PARTY_HENCHMAN,
    GM_PARTY_MINION,           // also pets and other allies
    GM_PARTY_INVITE_RECEIVED,  // by the other party
    GM_PARTY_INVITE_SENT,
};
struct GmPartyMember {
    EGmPartyMember kind = GM_PARTY_NOBODY;
    uint32_t id = 0;

    explicit operator bool() const { return kind != GM_PARTY_NOBODY; }
    bool operator==(const GmPartyMember&) const = default;
};

struct GmPartySpawn {
    RectF rect;  // of the button that asked for it, on the screen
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

// A broadcast: his place among the player's heroes has changed, by which his commander is numbered.
inline constexpr TFrameMsg<AgentId> UI_MSG_HERO_COMMANDER_REINDEX{UI_MSG_FIRST + 0x189};
inline constexpr TFrameMsg<FrameNothing, AgentId> PET_COMMANDER_MSG_GET_AGENT{84};

// The commanders of heroes, by the hero's agent. The last two are of pets, by theirs.
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_CLOSED{UI_MSG_FIRST + 0x186};
inline constexpr TFrameMsg<AgentId, bool> UI_MSG_AGENT_COMMANDER_IS_OPEN{UI_MSG_FIRST + 0x187};
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_OPENED{UI_MSG_FIRST + 0x188};
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_CLOSED{UI_MSG_FIRST + 0x1B0};
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_OPENED{UI_MSG_FIRST + 0x1B3};
inline constexpr TFrameMsg<uint32_t> AUTO_TOURN_MSG_SHOW{84};
