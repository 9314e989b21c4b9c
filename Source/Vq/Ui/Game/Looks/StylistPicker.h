// A row of small dolls, each with another choice for one slot of the player's looks. It builds only those
// that can be seen, one in each step, and frees them when they have been scrolled away. On the interactive
// thread.
//
//     FrameSendMsg(Child(HAIR), STYLIST_PICKER_MSG_SET_BASE, word);
//     notify.On(HAIR, STYLIST_NOTIFY_CHOSEN, [&](uint32_t hair) { SetHair(hair); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstAppearance.h"

extern const TFrameProc<ECharAppearance> GmStylistPickerProc;

// The appearance that all of them share.
inline constexpr TFrameMsg<uint32_t> STYLIST_PICKER_MSG_SET_BASE{84};
// Brings the choice into view too. Nobody is told.
inline constexpr TFrameMsg<uint32_t> STYLIST_PICKER_MSG_SELECT{85};

inline constexpr TFrameNotify<uint32_t> STYLIST_NOTIFY_CHOSEN{7};
