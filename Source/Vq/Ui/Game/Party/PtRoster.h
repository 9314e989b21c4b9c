// The list of a party: its players, each with his heroes, then henchmen, pets and allies and, in an outpost,
// the invitations that the player's own party has sent. It follows the party client by itself, and is mostly
// the page of a view. On the interactive thread.
//
//     Create(ROSTER, UiCtlViewProc({0, PtRosterProc({PARTY_OWN})}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//     notify.On(ROSTER, PT_ROSTER_NOTIFY_SELECTED, [&](const GmPartyMember& member) { ... });
#pragma once

#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Party/PtUtil.h"

struct PtRoster {
    uint32_t party = PARTY_OWN;
    // For the HUD of observers: faint, with the team's name and in its colours.
    bool isObserved = false;

    // Whether levels, status dots and unimportant companions are left out.
    bool IsBrief() const { return isObserved || GmViewIsTouchLayout(); }
};
extern const TFrameProc<PtRoster> PtRosterProc;

// In an outpost the player has selected a member or an invitation. GM_PARTY_NOBODY when the selection has
// gone.
inline constexpr TFrameNotify<GmPartyMember> PT_ROSTER_NOTIFY_SELECTED;

inline constexpr TFrameMsg<bool> PT_ROSTER_MSG_SHOW_MINIONS;  // only in a game map
// To a panel around the roster: how much of its height is the list's.
inline constexpr TFrameMsg<FrameNothing, float> PT_ROSTER_MSG_GET_HEIGHT;
inline GmPartyMember PtRosterGetSelection(FrameId roster) {
    const std::optional<uint32_t> row = CtlFrameListGetSelection(roster);
    return row ? PtGetRowMember(*row) : GmPartyMember();
}

// The row for any list of members, by PtGetRow.
GmListItem PtMakeMemberRow(uint32_t row, const PtRoster& roster = {});
