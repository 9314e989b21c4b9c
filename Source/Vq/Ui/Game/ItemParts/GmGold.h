// An amount of gold, with a thousand gold as one platinum. It shows a set amount, or follows the gold that
// the player carries or stores, which can be dragged by its coins. On the interactive thread.
//
//     FrameSendMsg(Create(PRICE, GmGoldProc(), GOLD_STYLE_AFFORD), GOLD_MSG_SET_AMOUNT, price);
//     Create(PURSE, GmGoldProc(), GOLD_STYLE_CARRIED);
//     notify.On(PURSE, GOLD_NOTIFY_DRAG_END, [&](const FrameMsgDrag& drag) { ... });
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

extern const TFrameProc<> GmGoldProc;

constexpr uint32_t GOLD_STYLE_LEFT = 0x1000;           // aligned to the left edge, not to the right
constexpr uint32_t GOLD_STYLE_SHOW_PLATINUM = 0x2000;  // also while the amount has none
constexpr uint32_t GOLD_STYLE_NO_DRAG = 0x4000;
constexpr uint32_t GOLD_STYLE_CARRIED = 0x8000;
constexpr uint32_t GOLD_STYLE_STORAGE = 0x10000;
// The amount is red while the player has less: in his purse, or in purse and storage together. Only one of
// the two.
constexpr uint32_t GOLD_STYLE_AFFORD = 0x20000;
constexpr uint32_t GOLD_STYLE_AFFORD_ACCOUNT = 0x40000;
constexpr uint32_t GOLD_STYLE_SINGLE = 0x80000;  // without platinum: one number, with a word behind it

inline constexpr TFrameMsg<uint32_t> GOLD_MSG_SET_AMOUNT;
// The player has dropped gold that he dragged from here. What happens then is up to the parent.
inline constexpr TFrameNotify<FrameMsgDrag> GOLD_NOTIFY_DRAG_END;

// How much gold the player can put into his storage, and take out of it.
uint32_t GmGoldGetDepositable();
uint32_t GmGoldGetStorageTakeable();

constexpr uint32_t GOLD_ICON_PLATINUM = 0, GOLD_ICON_GOLD = 1;
const HFrameImageList& GmGoldGetIcons();
CodedView GmGoldGetIconName(uint32_t icon);
