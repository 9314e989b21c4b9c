// What a place for an item makes of the thing that is dragged over it. InvSlot.h shows the place.
#pragma once

#include "Vq/Ui/Game/Panels/GmDragMsg.h"

// The answers to a drag. Whoever drags can tell from them what would happen.
enum EInvAnswer : int32_t {
    INV_ANSWER_REFUSED = 0,
    INV_ANSWER_UPGRADE = 2,
    INV_ANSWER_PLACE = 3,
    INV_ANSWER_TRASH = 4,
    INV_ANSWER_TAKE_BACK = GM_DROP_DISCARD,  // from the player's offer, and it never left its place
    INV_ANSWER_WEAR = 6,
    INV_ANSWER_DYE = 7,
    INV_ANSWER_OPEN = 8,                // a bag in use shows what is in it; a drop does nothing
    INV_ANSWER_SALVAGE_WITH_CARE = 11,  // more than materials is at stake, so the player is asked
    INV_ANSWER_SALVAGE = 12,
    INV_ANSWER_APPLY = 13,
};

enum EInvSlotFlags : uint32_t {
    INV_SLOT_FLAG_TAKES_EMPTY_BAG = 0x1,
    INV_SLOT_FLAG_TAKES_FULL_BAG = 0x2,
    INV_SLOT_FLAG_TAKES_ITEM = 0x4,
    INV_SLOT_FLAG_UNUSABLE = 0x8,
    INV_SLOT_FLAG_WEAPON_SET = 0x20,  // a mark, as the next
    INV_SLOT_FLAG_MARK2 = 0x40,
    INV_SLOT_FLAG_TIP_SIDE = 0x80,           // the tip opens beside it
    INV_SLOT_FLAG_NO_DRAG = 0x100,           // and it takes nothing by its class
    INV_SLOT_FLAG_NO_SWAP_EQUIPPED = 0x200,  // with an item in it, it refuses those that are worn
    INV_SLOT_FLAG_HIGHLIGHT = 0x400,
    INV_SLOT_FLAG_SHOW_QUANTITY = 0x800,
};

struct InvPlace {
    ItemId item = 0;
    uint32_t flags = 0;      // EInvSlotFlags
    uint32_t classMask = 0;  // a bit for each equipment slot whose items it takes to be worn
};

// The dragged item may have gone, and so may the place's.
EInvAnswer InvSlotGetAnswer(const InvPlace& place, EGmDrag kind, ItemId dragged);
// A bag in use for equipment alone isn't opened for anything else.
bool InvSlotOpensFor(ItemId placeItem, ItemId dragged);
