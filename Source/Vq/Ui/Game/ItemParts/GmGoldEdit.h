// Edits an amount of gold, in platinum and gold, between two limits. The upper one wins. On the interactive
// thread.
//
//     const FrameId edit = Create(AMOUNT, GmGoldEditProc(), GOLD_EDIT_STYLE_DEPOSIT, u"Amount");
//     notify.On(AMOUNT, GOLD_EDIT_NOTIFY_CHANGED, [&](uint32_t gold) { FrameEnable(Child(OK), gold); });
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmGoldEditProc;

// Where the upper limit comes from, and what it follows. Without any of these it is set.
constexpr uint32_t GOLD_EDIT_STYLE_DEPOSIT = 0x1000;
constexpr uint32_t GOLD_EDIT_STYLE_WITHDRAW = 0x2000;
constexpr uint32_t GOLD_EDIT_STYLE_CARRIED = 0x4000;

inline constexpr TFrameMsg<bool> GOLD_EDIT_MSG_FOLLOW{84};  // it does at first
inline constexpr TFrameMsg<FrameNothing, uint32_t> GOLD_EDIT_MSG_GET_VALUE{85};
inline constexpr TFrameMsg<FrameNothing, uint32_t> GOLD_EDIT_MSG_GET_MAX{86};
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_VALUE{87};
inline constexpr TFrameMsg<> GOLD_EDIT_MSG_SET_TO_MAX{88};
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_MAX{89};
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_MIN{90};
// Whether the player has typed more than he may. The digits that are left are marked, and aren't what he
// means: they mustn't be confirmed before he has changed them.
inline constexpr TFrameMsg<FrameNothing, bool> GOLD_EDIT_MSG_IS_REFUSED{91};

// By the player, or by a new limit.
inline constexpr TFrameNotify<uint32_t> GOLD_EDIT_NOTIFY_CHANGED{7};
// Of a limit that a style gives: it is another, which the first always is, or it lies below the lower one.
inline constexpr TFrameNotify<uint32_t> GOLD_EDIT_NOTIFY_MAX{8};
inline constexpr TFrameNotify<> GOLD_EDIT_NOTIFY_UNUSABLE{9};
inline constexpr TFrameNotify<> GOLD_EDIT_NOTIFY_REFUSED{10};  // or no longer

// Marks all that an amount's edit box says, as above.
void GmAmountMark(FrameId box, bool isRefused);
