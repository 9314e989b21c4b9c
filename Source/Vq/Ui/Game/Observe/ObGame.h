// A match that can be watched: its row in the list, and the card for the selected one. On the interactive
// thread.
//
//     Create(GAMES, UiCtlViewProc({0, GmCtlGroupListProc({ObGameEntryProc})}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//     Create(CARD, ObGameCardProc());
//     FrameSendMsg(Child(CARD), OB_GAME_CARD_MSG_SET_GAME, game.key);
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

extern const TFrameProc<uint32_t> ObGameEntryProc;

extern const TFrameProc<> ObGameCardProc;
inline constexpr TFrameMsg<uint32_t> OB_GAME_CARD_MSG_SET_GAME;  // 0 for none

struct ObservedGame;
// The groups of the list, in their order.
enum : uint32_t {
    OB_GROUP_EVENTS,
    OB_GROUPS_REMEMBERED = 9,  // Whether a lower group is open is remembered.
    OB_GROUP_OF_TYPES = 10,    // one for each type of match
};
uint32_t ObGameGetGroup(const ObservedGame& game);
CodedView ObGameGetGroupTitle(const ObservedGame& game);
