// The list of rows and columns: cells with coded texts, images and data, under an optional header, with one
// selected row. It scrolls by whole rows, and a row that can't be seen costs only its memory.
//
//     const FrameId list = Create(MEMBERS, CtlListProc({.widths = {0.7f}}), CTL_STYLE_FOCUSABLE);
//     CtlListInsertRow(list, {{.text = member.name, .param = member.id}, {.text = member.rank}});
//     notify.On(MEMBERS, CTL_LIST_NOTIFY_PRESSED, [&](const CtlListPress& press) { Inspect(press.param); });
//
// Rows are counted with the header, which is row 0. Where a row is optional, none means the selected one.
#pragma once

#include "Engine/Controls/List/CtlListItem.h"

struct CtlListCreate {
    TArray<float> widths = {};  // of all columns but the last, as parts of the whole
    TArray<CtlListItem> headerItems = {};
};
extern const TFrameProc<CtlListCreate> CtlListProc;

constexpr uint32_t CTL_LIST_STYLE_HEADER = 0x2000;
constexpr uint32_t CTL_LIST_STYLE_SCROLL_ON_LEFT = 0x4000;
constexpr uint32_t CTL_LIST_STYLE_NO_SELECT = 0x8000;
constexpr uint32_t CTL_LIST_STYLE_ORIGIN_BOTTOM =
    0x1'0000;                                             // the rows are stacked upwards; not with a header
constexpr uint32_t CTL_LIST_STYLE_OWNER_DRAW = 0x2'0000;  // the parent measures and draws the cells
constexpr uint32_t CTL_LIST_STYLE_SCROLL_ALWAYS = 0x4'0000;

constexpr size_t CTL_LIST_INDEX_HEADER = 0;
constexpr uint32_t CTL_LIST_SCROLL = 0;  // the bar's child code

// Notifications

inline constexpr TFrameNotify<CtlListPointer> CTL_LIST_NOTIFY_DOUBLE_CLICKED;
// The row can still be read; also when the list is cleared or destroyed.
inline constexpr TFrameNotify<size_t> CTL_LIST_NOTIFY_DELETING;
inline constexpr TFrameNotify<CtlListPress> CTL_LIST_NOTIFY_PRESSED;
// The parent adds models to the list's frame, and names them in the reply. The list moves them to the cell.
inline constexpr TFrameNotify<CtlListDrawCell, TArray<HGrModel>> CTL_LIST_NOTIFY_DRAW_CELL;
// With the selected row, wherever the button went up.
inline constexpr TFrameNotify<CtlListRelease> CTL_LIST_NOTIFY_RELEASED;
inline constexpr TFrameNotify<CtlListMeasureCell, Coord2f> CTL_LIST_NOTIFY_MEASURE_CELL;
inline constexpr TFrameNotify<CtlListDrag> CTL_LIST_NOTIFY_DRAG_END;
inline constexpr TFrameNotify<CtlListDrag> CTL_LIST_NOTIFY_DRAG_MOVE;
inline constexpr TFrameNotify<CtlListDrag, int32_t> CTL_LIST_NOTIFY_DROP;
inline constexpr TFrameNotify<CtlListDrag, int32_t> CTL_LIST_NOTIFY_DRAG_OVER;
inline constexpr TFrameNotify<CtlListRelease> CTL_LIST_NOTIFY_RIGHT_RELEASED;
// The player has selected a row, perhaps the same one; or another has taken the place of a deleted selection.
inline constexpr TFrameNotify<std::optional<size_t>> CTL_LIST_NOTIFY_SELECTED;
inline constexpr TFrameNotify<CtlListPointer> CTL_LIST_NOTIFY_ENTERED;
inline constexpr TFrameNotify<CtlListPointer> CTL_LIST_NOTIFY_LEFT;

// Messages

struct CtlListNewRow {
    std::span<const CtlListItem> items;
    std::optional<size_t> row;
};
struct CtlListRowOrColumn {
    std::optional<size_t> row, column;
};
struct CtlListRaise {
    std::optional<size_t> row;
    Coord2f point;
};
struct CtlListMove {
    size_t from, to;
};
struct CtlListChange {
    CtlListCell cell;
    const CtlListItem& item;
};
inline constexpr TFrameMsg<CtlListNewRow> CTL_LIST_MSG_INSERT_ROW;
inline constexpr TFrameMsg<> CTL_LIST_MSG_CLEAR;
inline constexpr TFrameMsg<std::optional<size_t>> CTL_LIST_MSG_DELETE_ROW;
inline constexpr TFrameMsg<CtlListRowOrColumn> CTL_LIST_MSG_INVALIDATE;
inline constexpr TFrameMsg<CtlListKey, std::optional<size_t>> CTL_LIST_MSG_FIND;
inline constexpr TFrameMsg<Coord2f, std::optional<CtlListCell>> CTL_LIST_MSG_HIT_TEST;
inline constexpr TFrameMsg<CtlListRowOrColumn, std::optional<CtlListContent>> CTL_LIST_MSG_GET_ITEM;
inline constexpr TFrameMsg<FrameNothing, size_t> CTL_LIST_MSG_GET_COUNT;
inline constexpr TFrameMsg<FrameNothing, size_t> CTL_LIST_MSG_GET_TOP;
inline constexpr TFrameMsg<FrameNothing, std::optional<size_t>> CTL_LIST_MSG_GET_SELECTION;
inline constexpr TFrameMsg<CtlListRaise> CTL_LIST_MSG_RAISE_RELEASED;
inline constexpr TFrameMsg<CtlListMove> CTL_LIST_MSG_MOVE_ROW;
inline constexpr TFrameMsg<CtlListRaise> CTL_LIST_MSG_RAISE_RIGHT_RELEASED;
inline constexpr TFrameMsg<HFrameImageList> CTL_LIST_MSG_SET_IMAGE_LIST;
inline constexpr TFrameMsg<CtlListChange> CTL_LIST_MSG_SET_ITEM;
inline constexpr TFrameMsg<size_t> CTL_LIST_MSG_SET_TOP;
inline constexpr TFrameMsg<FrameRecipe> CTL_LIST_MSG_ADD_SCROLL_CLASS;
inline constexpr TFrameMsg<std::optional<size_t>> CTL_LIST_MSG_SELECT;

// An item for each column. Before that row, or else at the end.
inline void CtlListInsertRow(FrameId list, std::span<const CtlListItem> items,
                             std::optional<size_t> row = {}) {
    FrameSendMsg(list, CTL_LIST_MSG_INSERT_ROW, {items, row});
}
inline void CtlListInsertRow(FrameId list, std::initializer_list<CtlListItem> items,
                             std::optional<size_t> row = {}) {
    CtlListInsertRow(list, std::span(items), row);
}
// The header stays.
inline void CtlListClear(FrameId list) { FrameSendMsg(list, CTL_LIST_MSG_CLEAR); }
inline void CtlListDeleteRow(FrameId list, std::optional<size_t> row = {}) {
    FrameSendMsg(list, CTL_LIST_MSG_DELETE_ROW, row);
}
inline std::optional<size_t> CtlListFind(FrameId list, const CtlListKey& key) {
    return FrameSendMsg(list, CTL_LIST_MSG_FIND, key);
}
inline std::optional<CtlListCell> CtlListHitTest(FrameId list, Coord2f point) {
    return FrameSendMsg(list, CTL_LIST_MSG_HIT_TEST, point);
}
inline std::optional<CtlListContent> CtlListGetItem(FrameId list, std::optional<size_t> row,
                                                    size_t column = 0) {
    return FrameSendMsg(list, CTL_LIST_MSG_GET_ITEM, {row, column});
}
inline size_t CtlListGetCount(FrameId list) { return FrameSendMsg(list, CTL_LIST_MSG_GET_COUNT); }
// How many rows have scrolled out.
inline size_t CtlListGetTop(FrameId list) { return FrameSendMsg(list, CTL_LIST_MSG_GET_TOP); }
inline void CtlListSetTop(FrameId list, size_t top) { FrameSendMsg(list, CTL_LIST_MSG_SET_TOP, top); }
inline std::optional<size_t> CtlListGetSelection(FrameId list) {
    return FrameSendMsg(list, CTL_LIST_MSG_GET_SELECTION);
}
// And scrolls there; nobody is told. Here none means none, as does a row that is disabled or missing.
inline void CtlListSelect(FrameId list, std::optional<size_t> row) {
    FrameSendMsg(list, CTL_LIST_MSG_SELECT, row);
}
// As if a button had gone up at that point of the list.
inline void CtlListRaiseReleased(FrameId list, std::optional<size_t> row, Coord2f point = {}) {
    FrameSendMsg(list, CTL_LIST_MSG_RAISE_RELEASED, {row, point});
}
inline void CtlListRaiseRightReleased(FrameId list, std::optional<size_t> row, Coord2f point = {}) {
    FrameSendMsg(list, CTL_LIST_MSG_RAISE_RIGHT_RELEASED, {row, point});
}
inline void CtlListMoveRow(FrameId list, size_t from, size_t to) {
    FrameSendMsg(list, CTL_LIST_MSG_MOVE_ROW, {from, to});
}
inline void CtlListSetImageList(FrameId list, const HFrameImageList& images) {
    FrameSendMsg(list, CTL_LIST_MSG_SET_IMAGE_LIST, images);
}
// What the item leaves out stays, but for the look.
inline void CtlListSetItem(FrameId list, CtlListCell cell, const CtlListItem& item) {
    FrameSendMsg(list, CTL_LIST_MSG_SET_ITEM, {cell, item});
}
inline void CtlListAddScrollClass(FrameId list, const FrameRecipe& skin) {
    FrameSendMsg(list, CTL_LIST_MSG_ADD_SCROLL_CLASS, skin);
}

// For skins

constexpr uint32_t CTL_LIST_ELEMENT_SELECTION = 1;

struct CtlListMetrics {
    FrameRecipe scrollSkin;  // is put on top of the bar
    FrameInsets border = {};
    float rowGap = 0, columnGap = 0;
};
inline constexpr TFrameMsg<FrameNothing, CtlListMetrics> CTL_LIST_MSG_GET_METRICS;
inline CtlListMetrics CtlListGetMetrics(FrameId list) { return FrameSendMsg(list, CTL_LIST_MSG_GET_METRICS); }

// For cells without a look of their own.
inline constexpr CtlTextRequestMsg CTL_LIST_MSG_DRAW_TEXT;
inline constexpr CtlTextRequestMsg CTL_LIST_MSG_DRAW_GREYED_TEXT;
inline constexpr CtlTextRequestMsg CTL_LIST_MSG_DRAW_SELECTED_TEXT;
