// The player's own character, in what he wears: a doll on which he tries another look. On the interactive
// thread.
//
//     const FrameId doll = Create(PREVIEW, LooksDollProc(CHAR_VISIBLE_IN_OUTPOST), DOLL_STYLE_BACKGROUND);
//     FrameSendMsg(doll, LOOKS_DOLL_MSG_LEAVE_SLOTS, 1u << ITEM_EQUIP_CHEST);
//     FrameSendMsg(doll, DOLL_MSG_SET_EQUIP_SLOT, {m_item, ITEM_EQUIP_CHEST, m_mix});
#pragma once

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

// With the costume that he has chosen to show there.
extern const TFrameProc<ECharVisibility> LooksDollProc;

constexpr uint32_t LOOKS_BACKGROUND_COLOR = 0xFF808080;  // while nothing else gives one

// A bit for each EItemEquipSlot that he doesn't follow from now on. It is empty until it gets a
// DOLL_MSG_SET_EQUIP_SLOT.
inline constexpr TFrameMsg<uint32_t> LOOKS_DOLL_MSG_LEAVE_SLOTS{98};
