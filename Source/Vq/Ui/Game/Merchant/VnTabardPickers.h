// What a guild's cape is designed with: three pickers, each for its own part of the tabard. On the
// interactive thread.
//
//     FrameSendMsg(Create(COLORS, VnTabardColorProc()), TABARD_PICKER_MSG_SHOW, tabard);
//     notify.On(COLORS, TABARD_PICKER_NOTIFY_CHANGED, [&] {
//         tabard = FrameSendMsg(Child(COLORS), TABARD_PICKER_MSG_APPLY, tabard);
//     });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstTabard.h"

extern const TFrameProc<> VnTabardColorProc, VnTabardEmblemProc, VnTabardPatternProc;

inline constexpr TFrameMsg<> TABARD_PICKER_MSG_RANDOMIZE;  // sends no notification
inline constexpr TFrameMsg<GuildTabard, GuildTabard>
    TABARD_PICKER_MSG_APPLY;  // the tabard with this picker's part changed
inline constexpr TFrameMsg<GuildTabard> TABARD_PICKER_MSG_SHOW;
inline constexpr TFrameNotify<> TABARD_PICKER_NOTIFY_CHANGED;  // the player has changed it
