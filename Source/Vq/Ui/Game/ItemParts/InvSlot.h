// A slot for an item, wherever the player keeps any: in a bag, on his body, among his bags. It shows the
// item, lets it be dragged away, answers drags over it, and applies tools to the item. Of all else it
// notifies its parent, who knows what the slot means. On the interactive thread.
//
//     const FrameId place = Create(PLACE_FIRST + slot, InvSlotProc());
//     FrameSendMsg(place, INV_SLOT_MSG_SET_FLAGS, INV_SLOT_FLAG_TAKES_ITEM | INV_SLOT_FLAG_SHOW_QUANTITY);
//     FrameSendMsg(place, INV_SLOT_MSG_SET_ITEM, item);
//     notify.On(notify.childCode, INV_SLOT_NOTIFY_ITEM_DROP, [&](const InvItemDrop& drop) {
//         FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {drop.item, m_bagSlot, slot, drop.isSplit});
//     });
//
// The slot also takes GM_CTL_ITEM_MSG_SET_LABEL and _SET_SIZE (GmCtlItemImage.h).
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Vq/Ui/Game/ItemParts/InvSlotRules.h"

extern const TFrameProc<> InvSlotProc;

// What an empty slot shows. Up to INV_PLACE_POUCH that is a picture of what belongs there.
enum EInvPlace : uint32_t {
    INV_PLACE_HELM,
    INV_PLACE_CHEST,
    INV_PLACE_GLOVES,
    INV_PLACE_LEGS,
    INV_PLACE_BOOTS = 5,
    INV_PLACE_PRIMARY_HAND,
    INV_PLACE_SECONDARY_HAND,
    INV_PLACE_COSTUME_HAT = 9,
    INV_PLACE_BACKPACK,
    INV_PLACE_BAG,
    INV_PLACE_POUCH,
    INV_PLACE_CURRENT_BAG,  // also drawn behind the bag in the slot, as INV_PLACE_WORN is
    INV_PLACE_COSTUME,
    INV_PLACE_PLAIN,
    INV_PLACE_WORN,
    INV_PLACE_NO_CAPE,
    INV_PLACE_CAPE,
    INV_PLACES,
};

// Begins to drag the slot's item as a tool, until the player presses what it shall be used on.
struct InvSlotTool {
    EGmDrag kind;
    HGrTexture overlay;  // on the cursor, or none
};
inline constexpr TFrameMsg<InvSlotTool> INV_SLOT_MSG_BEGIN_TOOL_DRAG;
inline constexpr TFrameMsg<EInvPlace> INV_SLOT_MSG_SET_STYLE;  // INV_PLACE_PLAIN at first
inline constexpr TFrameMsg<uint32_t> INV_SLOT_MSG_SET_CLASS_MASK;
inline constexpr TFrameMsg<uint32_t> INV_SLOT_MSG_SET_FLAGS;  // EInvSlotFlags
inline constexpr TFrameMsg<ItemId> INV_SLOT_MSG_SET_ITEM;     // also unlocks the slot
inline constexpr TFrameMsg<bool> INV_SLOT_MSG_SET_LOCKED;     // greyed, because the item is part of an offer

struct InvItemDrop {
    ItemId item;
    bool isSplit;  // the player wants to choose how many
};
// Points are in the parent's coordinates.
inline constexpr TFrameNotify<GmPageDrag> INV_SLOT_NOTIFY_PAGE_DROP;
inline constexpr TFrameNotify<Coord2f> INV_SLOT_NOTIFY_CLICK;
inline constexpr TFrameNotify<Coord2f> INV_SLOT_NOTIFY_DOUBLE_CLICK;
inline constexpr TFrameNotify<ItemId> INV_SLOT_NOTIFY_HOVER;  // an item is being held over the slot's own
inline constexpr TFrameNotify<InvItemDrop> INV_SLOT_NOTIFY_ITEM_DROP;
inline constexpr TFrameNotify<ItemId> INV_SLOT_NOTIFY_CLASS_DROP;  // to be worn in this slot
inline constexpr TFrameNotify<> INV_SLOT_NOTIFY_DRAG_DONE;

// A trash can. After a question it destroys the items that are dropped on it.
extern const TFrameProc<> InvTrashProc;
