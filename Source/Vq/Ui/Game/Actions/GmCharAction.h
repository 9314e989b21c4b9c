// A button that opens a menu of actions for a named character. The player clicks the button and then an
// entry, or drags from one to the other. The owner carries out the chosen action.
//
//     Create(ACTIONS, GmCharActionProc({1 << CHAR_ACTION_WHISPER | 1 << CHAR_ACTION_IGNORE, name}));
//     notify.On(ACTIONS, CHAR_ACTION_NOTIFY_CHOSEN, [&](ECharAction action) { Do(action); });
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

enum ECharAction : uint32_t {
    CHAR_ACTION_WHISPER,
    CHAR_ACTION_BEFRIEND,
    CHAR_ACTION_UNFRIEND,
    CHAR_ACTION_IGNORE,
    CHAR_ACTION_STOP_IGNORING,
    CHAR_ACTION_RENAME,
    CHAR_ACTIONS,
};

struct GmCharActionMenu {
    uint32_t actions = 0;  // a bit for each ECharAction
    std::u16string name = {};
};
// The caption is set as for any button.
extern const TFrameProc<GmCharActionMenu> GmCharActionProc;
inline constexpr TFrameNotify<ECharAction> CHAR_ACTION_NOTIFY_CHOSEN;
// Sets the menu for the next time that it opens.
inline constexpr TFrameMsg<GmCharActionMenu> CHAR_ACTION_MSG_SET_MENU;
