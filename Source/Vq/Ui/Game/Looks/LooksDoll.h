// The player's own character, in what he wears: a doll on which he tries another look. On the interactive
// thread.
//
//     FrameSendMsg(doll, LOOKS_DOLL_MSG_LEAVE_SLOTS, 1u << ITEM_EQUIP_CHEST);
//     FrameSendMsg(doll, DOLL_MSG_SET_EQUIP_SLOT, {m_item, ITEM_EQUIP_CHEST, m_mix});
#pragma once

#include "Vq/Ui/Game/Doll/GmDoll.h"

extern const TFrameProc<> LooksDollProc;

// A bit for each EItemEquipSlot that he doesn't follow from now on, but leaves to DOLL_MSG_SET_EQUIP_SLOT.
inline constexpr TFrameMsg<uint32_t> LOOKS_DOLL_MSG_LEAVE_SLOTS{98};
