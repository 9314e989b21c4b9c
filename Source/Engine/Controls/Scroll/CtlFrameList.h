// A list whose items are whole frames, known by their child codes and stacked from the top down. It is mostly
// the page of a view. The selecting kind has one selected item, with which it speaks as Ctl.h tells.
//
//     CtlFrameListAddItem(Child(FRIENDS), 0, record.id, FriendRowProc(record));
//     notify.On(FRIENDS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
//         item.On(FRIEND_ROW_NOTIFY_INVITE, [&] { Invite(item.childCode); });
//     });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> CtlFrameListProc;
extern const TFrameProc<> CtlFrameListSelectProc;

constexpr uint32_t CTL_FRAMELIST_STYLE_KEEP_HIDDEN = 0x2000;  // a hidden item leaves a gap
constexpr uint32_t CTL_FRAMELIST_STYLE_OWN_WIDTH = 0x4000;    // that of its widest item, not all there is
// When the selected item goes, the next is selected, or else the one before.
constexpr uint32_t CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR = 0x8000;
constexpr uint32_t CTL_FRAMELIST_STYLE_SELECT_FIRST = 0x1'0000;  // that is added to the empty list

inline constexpr TFrameNotify<FrameNotifyMsg> CTL_FRAMELIST_NOTIFY_ITEM;
// With the item's code.
inline constexpr TFrameNotify<uint32_t> CTL_FRAMELIST_NOTIFY_DESELECTED;
inline constexpr TFrameNotify<uint32_t> CTL_FRAMELIST_NOTIFY_SELECTED;

struct CtlFrameListNewItem {
    uint32_t styles;
    uint32_t code;
    FrameRecipe recipe;
};
enum ECtlFrameListRelation : uint8_t {
    CTL_FRAMELIST_AFTER,
    CTL_FRAMELIST_BEFORE,
    CTL_FRAMELIST_FIRST,
    CTL_FRAMELIST_LAST
};
struct CtlFrameListPlace {
    ECtlFrameListRelation relation;
    uint32_t siblingCode;
};
struct CtlFrameListMove {
    uint32_t code;
    CtlFrameListPlace place;
};
struct CtlFrameListShow {
    uint32_t code;
    bool show;
};

// Layout and measuring get the items that take room, in their order.
using CtlFrameListLayoutHandler = std::function<void(std::span<const FrameId> items, const FrameMsgLayout&)>;
using CtlFrameListMeasureHandler = std::function<Coord2f(std::span<const FrameId> items, Coord2f available)>;
// Whether `a` must come after `b`. It needn't be a strict order; equal items keep theirs.
using CtlFrameListSortHandler = std::function<bool(FrameId a, FrameId b)>;

inline constexpr TFrameMsg<> CTL_FRAMELIST_MSG_CLEAR;
inline constexpr TFrameMsg<CtlFrameListNewItem, FrameId> CTL_FRAMELIST_MSG_ADD_ITEM;
inline constexpr TFrameMsg<uint32_t> CTL_FRAMELIST_MSG_DELETE_ITEM;
inline constexpr TFrameMsg<CtlFrameListPlace, FrameId> CTL_FRAMELIST_MSG_GET_RELATIVE_ITEM;
inline constexpr TFrameMsg<CtlFrameListPlace, FrameId> CTL_FRAMELIST_MSG_GET_RELATIVE_SHOWN_ITEM;
inline constexpr TFrameMsg<uint32_t, FrameId> CTL_FRAMELIST_MSG_GET_ITEM_FRAME_ID;
inline constexpr TFrameMsg<uint32_t, RectF> CTL_FRAMELIST_MSG_GET_ITEM_RECT;
inline constexpr TFrameMsg<FrameNothing, bool> CTL_FRAMELIST_MSG_IS_EMPTY;
inline constexpr TFrameMsg<uint32_t, bool> CTL_FRAMELIST_MSG_IS_ITEM_SHOWN;
inline constexpr TFrameMsg<CtlFrameListMove> CTL_FRAMELIST_MSG_MOVE_ITEM;
inline constexpr TFrameMsg<> CTL_FRAMELIST_MSG_SORT;
inline constexpr TFrameMsg<uint32_t> CTL_FRAMELIST_MSG_SORT_ITEM;
inline constexpr TFrameMsg<CtlFrameListLayoutHandler> CTL_FRAMELIST_MSG_SET_LAYOUT_HANDLER;
inline constexpr TFrameMsg<CtlFrameListMeasureHandler> CTL_FRAMELIST_MSG_SET_MEASURE_HANDLER;
inline constexpr TFrameMsg<CtlFrameListSortHandler> CTL_FRAMELIST_MSG_SET_SORT_HANDLER;
inline constexpr TFrameMsg<CtlFrameListShow> CTL_FRAMELIST_MSG_SHOW_ITEM;
inline constexpr TFrameMsg<> CTL_FRAMELIST_MSG_CLEAR_SELECTION;
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> CTL_FRAMELIST_MSG_GET_SELECTION;
inline constexpr TFrameMsg<uint32_t> CTL_FRAMELIST_MSG_SELECT;

// A code must be that of an item, unless the function says otherwise.

inline void CtlFrameListClear(FrameId list) { FrameSendMsg(list, CTL_FRAMELIST_MSG_CLEAR); }
// At the end, or where the sort handler puts it.
inline FrameId CtlFrameListAddItem(FrameId list, uint32_t styles, uint32_t code, const FrameRecipe& recipe) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_ADD_ITEM, {styles, code, recipe});
}
inline void CtlFrameListDeleteItem(FrameId list, uint32_t code) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_DELETE_ITEM, code);
}
// None at the list's ends. FrameGetChildCode tells the item's code.
inline FrameId CtlFrameListGetRelativeItem(FrameId list, ECtlFrameListRelation relation,
                                           uint32_t siblingCode = 0) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_GET_RELATIVE_ITEM, {relation, siblingCode});
}
inline FrameId CtlFrameListGetRelativeShownItem(FrameId list, ECtlFrameListRelation relation,
                                                uint32_t siblingCode = 0) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_GET_RELATIVE_SHOWN_ITEM, {relation, siblingCode});
}
// There needn't be an item with the code. The rectangle is on the screen.
inline FrameId CtlFrameListGetItemFrameId(FrameId list, uint32_t code) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_GET_ITEM_FRAME_ID, code);
}
inline RectF CtlFrameListGetItemRect(FrameId list, uint32_t code) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_GET_ITEM_RECT, code);
}
inline bool CtlFrameListIsEmpty(FrameId list) { return FrameSendMsg(list, CTL_FRAMELIST_MSG_IS_EMPTY); }
inline bool CtlFrameListIsItemShown(FrameId list, uint32_t code) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_IS_ITEM_SHOWN, code);
}
inline void CtlFrameListMoveItem(FrameId list, uint32_t code, ECtlFrameListRelation relation,
                                 uint32_t siblingCode = 0) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_MOVE_ITEM, {code, {relation, siblingCode}});
}
inline void CtlFrameListSort(FrameId list) { FrameSendMsg(list, CTL_FRAMELIST_MSG_SORT); }
inline void CtlFrameListSortItem(FrameId list, uint32_t code) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SORT_ITEM, code);
}
// Null brings the list's own way back.
inline void CtlFrameListSetLayoutHandler(FrameId list, const CtlFrameListLayoutHandler& handler) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SET_LAYOUT_HANDLER, handler);
}
inline void CtlFrameListSetMeasureHandler(FrameId list, const CtlFrameListMeasureHandler& handler) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SET_MEASURE_HANDLER, handler);
}
inline void CtlFrameListSetSortHandler(FrameId list, const CtlFrameListSortHandler& handler) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SET_SORT_HANDLER, handler);
}
inline void CtlFrameListShowItem(FrameId list, uint32_t code, bool show) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SHOW_ITEM, {code, show});
}

// The selecting list

inline void CtlFrameListClearSelection(FrameId list) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_CLEAR_SELECTION);
}
inline std::optional<uint32_t> CtlFrameListGetSelection(FrameId list) {
    return FrameSendMsg(list, CTL_FRAMELIST_MSG_GET_SELECTION);
}
// The item must be shown.
inline void CtlFrameListSelect(FrameId list, uint32_t code) {
    FrameSendMsg(list, CTL_FRAMELIST_MSG_SELECT, code);
}
