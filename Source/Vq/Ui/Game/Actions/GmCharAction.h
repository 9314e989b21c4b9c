// A button that opens a menu of things to do with a named character. The player clicks it and then an entry,
// or drags from it to one. Its owner does what was chosen.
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
    uint32_t actions = 0;  // a bit for each
    std::u16string name = {};
};
// It takes its caption as any button does.
extern const TFrameProc<GmCharActionMenu> GmCharActionProc;
inline constexpr TFrameNotify<ECharAction> CHAR_ACTION_NOTIFY_CHOSEN{10};
// For its next opening.
inline constexpr TFrameMsg<GmCharActionMenu> CHAR_ACTION_MSG_SET_MENU{110};
