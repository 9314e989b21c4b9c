// How a slot for an item (InvSlot.h) answers to what is dragged over it.
#pragma once

#include "Vq/Ui/Game/Panels/GmDragMsg.h"

// A slot's answers to a drag, by which the source chooses the cursor.
enum EInvAnswer : int32_t {
    INV_ANSWER_REFUSED = 0,
    INV_ANSWER_UPGRADE = 2,
    INV_ANSWER_PLACE = 3,
    INV_ANSWER_TRASH = 4,
    INV_ANSWER_WEAR = 6,
    INV_ANSWER_DYE = 7,
    INV_ANSWER_OPEN = 8,                // a bag in use shows what is in it; a drop does nothing
    INV_ANSWER_SALVAGE_WITH_CARE = 11,  // more than materials could be lost, so the player is asked
    INV_ANSWER_SALVAGE = 12,
    INV_ANSWER_APPLY = 13,
};

enum EInvSlotFlags : uint32_t {
    INV_SLOT_FLAG_TAKES_EMPTY_BAG = 0x1,
    INV_SLOT_FLAG_TAKES_FULL_BAG = 0x2,
    INV_SLOT_FLAG_TAKES_ITEM = 0x4,
    INV_SLOT_FLAG_UNUSABLE = 0x8,
    INV_SLOT_FLAG_WEAPON_SET = 0x20,  // shows a mark, as INV_SLOT_FLAG_MARK2 does
    INV_SLOT_FLAG_MARK2 = 0x40,
    INV_SLOT_FLAG_TIP_SIDE = 0x80,           // the tip opens beside it
    INV_SLOT_FLAG_NO_DRAG = 0x100,           // nor does the slot take items by classMask
    INV_SLOT_FLAG_NO_SWAP_EQUIPPED = 0x200,  // if filled, the slot refuses worn items
    INV_SLOT_FLAG_HIGHLIGHT = 0x400,
    INV_SLOT_FLAG_SHOW_QUANTITY = 0x800,
};

struct InvPlace {
    ItemId item = 0;
    uint32_t flags = 0;      // EInvSlotFlags
    uint32_t classMask = 0;  // a bit for each equipment slot whose items can be worn here
};

// The slot's item and the dragged one may be gone.
EInvAnswer InvSlotGetAnswer(const InvPlace& place, EGmDrag kind, ItemId dragged);
// Whether the bag in the slot opens under a dragged item. The equipment bag opens only for equipment.
bool InvSlotOpensFor(ItemId placeItem, ItemId dragged);
