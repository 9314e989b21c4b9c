// Edits an amount of gold, in platinum and gold, between a minimum and a maximum. On the interactive thread.
//
//     const FrameId edit = Create(AMOUNT, GmGoldEditProc(), GOLD_EDIT_STYLE_DEPOSIT, u"Amount");
//     notify.On(AMOUNT, GOLD_EDIT_NOTIFY_CHANGED, [&](uint32_t gold) { FrameEnable(Child(OK), gold != 0); });
#pragma once

#include "Engine/Frame/FrameClass.h"

extern const TFrameProc<> GmGoldEditProc;

// The source of the maximum, which then follows it: what the player can deposit, withdraw, or carries.
// Without any of these styles GOLD_EDIT_MSG_SET_MAX sets it.
constexpr uint32_t GOLD_EDIT_STYLE_DEPOSIT = 0x1000;
constexpr uint32_t GOLD_EDIT_STYLE_WITHDRAW = 0x2000;
constexpr uint32_t GOLD_EDIT_STYLE_CARRIED = 0x4000;

// Whether the maximum follows its source, as it does at first.
inline constexpr TFrameMsg<bool> GOLD_EDIT_MSG_FOLLOW;
inline constexpr TFrameMsg<FrameNothing, uint32_t> GOLD_EDIT_MSG_GET_VALUE;
inline constexpr TFrameMsg<FrameNothing, uint32_t> GOLD_EDIT_MSG_GET_MAX;
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_VALUE;
inline constexpr TFrameMsg<> GOLD_EDIT_MSG_SET_TO_MAX;
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_MAX;
inline constexpr TFrameMsg<uint32_t> GOLD_EDIT_MSG_SET_MIN;

// The player or a new maximum has changed the value.
inline constexpr TFrameNotify<uint32_t> GOLD_EDIT_NOTIFY_CHANGED;
// Only with a style that gives the maximum: it is new, and UNUSABLE when it is below the minimum.
inline constexpr TFrameNotify<uint32_t> GOLD_EDIT_NOTIFY_MAX;
inline constexpr TFrameNotify<> GOLD_EDIT_NOTIFY_UNUSABLE;
