// Records and messages for the party's windows, and for the choice of missions and battles.
//
//     FrameNotify(m_frame, SELECT_MISSION_NOTIFY_CHOSEN, {mission, foes});
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/FrameNotify.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

struct PartyMissionChoice;

// The kinds of members in the party's windows, with the meaning of their ids.
enum EGmPartyMember : uint8_t {
    GM_PARTY_NOBODY,
    GM_PARTY_PLAYER,  // the player's id
    GM_PARTY_HERO,    // the agent, also for henchmen and minions
    GM_PARTY_HENCHMAN,
    GM_PARTY_MINION,           // also pets and other allies
    GM_PARTY_INVITE_RECEIVED,  // the other party
    GM_PARTY_INVITE_SENT,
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
inline constexpr TFrameMsg<> PARTY_MSG_ACT_ON_TARGET;
inline constexpr TFrameMsg<bool> PARTY_MSG_SHOW_MINIONS;
inline constexpr TFrameMsg<uint32_t> PARTY_MSG_SET_TEAM;
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_SELECTING_MISSION;
inline constexpr TFrameMsg<float> PARTY_MSG_SET_HEIGHT;
inline constexpr TFrameNotify<> PARTY_NOTIFY_CLOSE;
inline constexpr TFrameNotify<GmPartySpawn> PARTY_NOTIFY_SPAWN;
inline constexpr TFrameNotify<GmMissionPick> SELECT_MISSION_NOTIFY_CHOSEN;

inline constexpr TFrameMsg<uint32_t> AUTO_TOURN_MSG_SHOW;

inline constexpr GmDialog<> DLG_PARTY_SEARCH({
    .name = u"PartySearch",
    .title = TEXT_DLG_PARTY_SEARCH,
    .place = {-160, 40, 716, 430, FRAME_FORM_RIGHT | FRAME_FORM_BOTTOM, {520, 300}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE | DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_PANEL_PARTY,
    .menu = {.place = 23,
             .name = TEXT_START_PARTY_SEARCH,
             .icon = 13,
             .pref = PREF_WINDOW_ICON_PARTY,
             .rules = GM_MENU_IN_OUTPOST | GM_MENU_NEEDS_PARTY_FORMING},
    .pref = PREF_WINDOW_PARTY_SEARCH,
});
// The party's own window, and the end of watching.
inline constexpr GmMenuItem START_MENU_PARTY = {
    .place = 22,
    .name = TEXT_START_PARTY,
    .key = CONST_KEY_PANEL_PARTY,
    .icon = 13,
    .pref = PREF_WINDOW_ICON_PARTY,
    .rules = GM_MENU_IN_GAME,
};
inline constexpr GmMenuItem START_MENU_LEAVE_OBSERVER = {
    .place = 32,
    .name = TEXT_START_LEAVE_OBSERVER,
    .key = CONST_KEY_PANEL_OBSERVE,
    .icon = 15,
    .pref = PREF_WINDOW_ICON_OBSERVE,
    .rules = GM_MENU_OBSERVING,
};
inline constexpr GmDialog<const PartyMissionChoice*> DLG_SELECT_MISSION({
    .name = u"SelectMission",
    .title = TEXT_DLG_SELECT_MISSION,
    .place = {.width = 520, .height = 540},
    .pref = PREF_WINDOW_SELECT_MISSION,
});
