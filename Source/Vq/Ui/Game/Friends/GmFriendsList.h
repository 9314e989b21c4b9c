// The window with the player's friends, ignored players, and players whom he has met lately. On the
// interactive thread.
//
//     panels.dialogs[DLG_FRIENDS] = &GmFriendsListProc;
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmFriendsListProc;

constexpr size_t FRIEND_NAME_ROOM = 20;  // with a terminator

// The dialog in which the player renames a friend. The parameter is the friend's id. It closes by itself.
extern const TFrameProc<uint32_t> GmFriendsListRenameProc;
