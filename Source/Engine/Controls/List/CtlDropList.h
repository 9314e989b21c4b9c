// The drop list: it shows the selected one of its coded texts, and opens a list of all for the player to
// choose.
//
//     const FrameId sizes = Create(SIZE, CtlDropListProc(), CTL_STYLE_FOCUSABLE);
//     for (const Coord2u size : modes) CtlDropListAddItem(sizes, TextEncodeId(TEXT_SIZE, size.x, size.y), size);
//     notify.On(SIZE, CTL_DROPLIST_NOTIFY_SELECTED,
//               [&](size_t index) { Resize(CtlDropListGetItemData<Coord2u>(Child(SIZE), index)); });
//
// What the player goes to with keys is selected at once.
// With a sort function indexes change as the texts are decoded, and the selection stays with its item.
#pragma once

#include "Engine/Controls/CtlPopup.h"
#include "Engine/Controls/List/CtlList.h"

// From its first items, of which the first is selected.
extern const TFrameProc<TArray<CodedString>> CtlDropListProc;

// With CTL_STYLE_FOCUSABLE the player can type the first letters of an item, while the list is open.
constexpr uint32_t CTL_DROPLIST_STYLE_SINGLE_LINE = 0x2000;
constexpr uint32_t CTL_DROPLIST_LIST = 0;  // the child code of the open list

inline constexpr TFrameNotify<size_t> CTL_DROPLIST_NOTIFY_SELECTED;  // another item, by the player
inline constexpr TFrameNotify<> CTL_DROPLIST_NOTIFY_CLOSED;
inline constexpr TFrameNotify<> CTL_DROPLIST_NOTIFY_OPENED;  // by the player

// As an index: the item that was added last, wherever sorting has put it.
constexpr size_t CTL_DROPLIST_LAST = SIZE_MAX;

struct CtlDropListNewItem {
    CodedView text;
    FrameValue data;
};
struct CtlDropListNewData {
    size_t index;
    FrameValue data;
};
struct CtlDropListEntry {
    std::u16string_view text;
    const FrameValue& data;
};
// Whether `a` must come after `b`. It needn't be a strict order; equal items keep theirs.
using CtlDropListSortFunc = std::function<bool(const CtlDropListEntry& a, const CtlDropListEntry& b)>;

inline constexpr TFrameMsg<CtlDropListNewItem> CTL_DROPLIST_MSG_ADD_ITEM;
inline constexpr TFrameMsg<CtlDropListNewItem> CTL_DROPLIST_MSG_ADD_GREYED_ITEM;
inline constexpr TFrameMsg<> CTL_DROPLIST_MSG_CLEAR;
inline constexpr TFrameMsg<> CTL_DROPLIST_MSG_CLOSE;
inline constexpr TFrameMsg<FrameNothing, size_t> CTL_DROPLIST_MSG_GET_COUNT;
inline constexpr TFrameMsg<FrameNothing, std::optional<size_t>> CTL_DROPLIST_MSG_GET_SELECTION;
inline constexpr TFrameMsg<size_t, std::u16string> CTL_DROPLIST_MSG_GET_ITEM_TEXT;  // empty until decoded
inline constexpr TFrameMsg<size_t, FrameValue> CTL_DROPLIST_MSG_GET_ITEM_DATA;
inline constexpr TFrameMsg<> CTL_DROPLIST_MSG_OPEN;
inline constexpr TFrameMsg<float> CTL_DROPLIST_MSG_SET_MAX_HEIGHT;
inline constexpr TFrameMsg<size_t> CTL_DROPLIST_MSG_SELECT;
inline constexpr TFrameMsg<CtlDropListSortFunc> CTL_DROPLIST_MSG_SET_SORT_FUNC;
inline constexpr TFrameMsg<CtlDropListNewData> CTL_DROPLIST_MSG_SET_ITEM_DATA;

inline void CtlDropListAddItem(FrameId drop, CodedView text, FrameValue data = {}) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_ADD_ITEM, {text, std::move(data)});
}
inline void CtlDropListAddDisabledItem(FrameId drop, CodedView text, FrameValue data = {}) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_ADD_GREYED_ITEM, {text, std::move(data)});
}
inline void CtlDropListClear(FrameId drop) { FrameSendMsg(drop, CTL_DROPLIST_MSG_CLEAR); }
inline void CtlDropListClose(FrameId drop) { FrameSendMsg(drop, CTL_DROPLIST_MSG_CLOSE); }
// A focusable drop-down list takes the keyboard.
inline void CtlDropListOpen(FrameId drop) { FrameSendMsg(drop, CTL_DROPLIST_MSG_OPEN); }
inline bool CtlDropListIsOpen(FrameId drop) { return bool(FrameGetChild(drop, CTL_DROPLIST_LIST)); }
inline size_t CtlDropListGetCount(FrameId drop) { return FrameSendMsg(drop, CTL_DROPLIST_MSG_GET_COUNT); }
inline std::optional<size_t> CtlDropListGetSelection(FrameId drop) {
    return FrameSendMsg(drop, CTL_DROPLIST_MSG_GET_SELECTION);
}
inline void CtlDropListSetMaxHeight(FrameId drop, float height) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_SET_MAX_HEIGHT, height);
}
inline void CtlDropListSetSortFunc(FrameId drop, const CtlDropListSortFunc& sortsAfter) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_SET_SORT_FUNC, sortsAfter);
}

// An index often comes from a preference. For one without an item these do nothing, or give zeros.

template <class T>
T CtlDropListGetItemData(FrameId drop, size_t index) {
    const FrameValue data = FrameSendMsg(drop, CTL_DROPLIST_MSG_GET_ITEM_DATA, index);
    return data.Get<T>() ? *data.Get<T>() : T{};
}
inline void CtlDropListSetItemData(FrameId drop, size_t index, FrameValue data) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_SET_ITEM_DATA, {index, std::move(data)});
}
// Nobody is told.
inline void CtlDropListSelect(FrameId drop, size_t index) {
    FrameSendMsg(drop, CTL_DROPLIST_MSG_SELECT, index);
}

// For skins, besides FRAME_ELEMENT_BACKGROUND and FRAME_MSG_GET_INSETS

struct CtlDropListPlacement {
    FrameRecipe list;  // of one column, with CtlListProc among its classes
    CtlPopupOffsets offsets;
};
inline constexpr TFrameMsg<FrameNothing, CtlDropListPlacement> CTL_DROPLIST_MSG_GET_PLACEMENT;
inline CtlDropListPlacement CtlDropListGetPlacement(FrameId drop) {
    return FrameSendMsg(drop, CTL_DROPLIST_MSG_GET_PLACEMENT);
}
inline constexpr CtlTextRequestMsg CTL_DROPLIST_MSG_DRAW_TEXT;
