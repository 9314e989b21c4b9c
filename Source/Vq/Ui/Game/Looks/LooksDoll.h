// A doll of the player's own character in his clothes, on which he tries another look. On the interactive
// thread.
//
//     const FrameId doll = Create(PREVIEW, LooksDollProc(CHAR_VISIBLE_IN_OUTPOST), DOLL_STYLE_BACKGROUND);
//     FrameSendMsg(doll, LOOKS_DOLL_MSG_LEAVE_SLOTS, 1u << ITEM_EQUIP_CHEST);
//     FrameSendMsg(doll, DOLL_MSG_SET_EQUIP_SLOT, {m_item, ITEM_EQUIP_CHEST, m_mix});
#pragma once

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

// The parameter is the kind of map whose choice of visible costumes the doll follows.
extern const TFrameProc<ECharVisibility> LooksDollProc;
// Class flag: what the player changes meanwhile doesn't show before LOOKS_DOLL_MSG_LEAVE_SLOTS.
constexpr uint32_t LOOKS_DOLL_KEEPS_CLOTHES = 0x1;

constexpr uint32_t LOOKS_BACKGROUND_COLOR = 0xFF808080;  // while the window sets no other

// The slots, a bit for each EItemEquipSlot, that no longer follow the character's equipment. They are empty
// until DOLL_MSG_SET_EQUIP_SLOT fills them.
inline constexpr TFrameMsg<uint32_t> LOOKS_DOLL_MSG_LEAVE_SLOTS;
