// Shows a page that may be larger than itself, under an optional header, with scroll bars while they are
// needed. It stands in for its page: messages that it doesn't know go there, and the page's notifications
// come up as its own.
//
//     const FrameId log = Create(LOG, CtlViewProc({0, CtlFrameListProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//     CtlFrameListAddItem(log, 0, line.id, CtlTextMlProc(line.text));
#pragma once

#include "Engine/Controls/Scroll/CtlScroll.h"

// Makes a page or a header.
struct CtlViewPart {
    uint32_t styles = 0;
    FrameRecipe recipe;
};
// From its page, which may be left out.
extern const TFrameProc<CtlViewPart> CtlViewProc;

// Where a page sits that is smaller than the view; without these, at the top left.
constexpr uint32_t CTL_VIEW_STYLE_PAGE_BOTTOM = 0x2000;
constexpr uint32_t CTL_VIEW_STYLE_PAGE_RIGHT = 0x4000;
// The edges of its bars. It scrolls only along the axes that have one.
constexpr uint32_t CTL_VIEW_STYLE_SCROLL_ON_BOTTOM = 0x8000;
constexpr uint32_t CTL_VIEW_STYLE_SCROLL_ON_LEFT = 0x1'0000;
constexpr uint32_t CTL_VIEW_STYLE_SCROLL_ON_RIGHT = 0x2'0000;
constexpr uint32_t CTL_VIEW_STYLE_SCROLL_ON_TOP = 0x4'0000;
constexpr uint32_t CTL_VIEW_STYLE_SCROLL_ALWAYS = 0x8'0000;  // the bars stay when the page fits

// Child codes. The holder clips the page, which is its child 0.
enum : uint32_t { CTL_VIEW_HOLDER, CTL_VIEW_HEADER, CTL_VIEW_BAR_H, CTL_VIEW_BAR_V };

// In UI units from the page's left or top; zeros without a bar.
struct CtlViewScrollData {
    uint32_t page = 0;
    CtlScrollRange range;
    int32_t position = 0;
};
struct CtlViewPageSize {
    Coord2f size;
    CtlViewScrollData horizontal, vertical;
};
// After a layout that has changed the page's size or the room for it. The view counts down from the highest
// number, which leaves the others to the page.
inline constexpr TFrameNotify<CtlViewPageSize> CTL_VIEW_NOTIFY_PAGE_SIZE;

inline constexpr TFrameMsg<bool> CTL_VIEW_MSG_SHOW_HEADER;
inline constexpr TFrameMsg<int32_t> CTL_VIEW_MSG_SET_SCROLL_POS_V;
inline constexpr TFrameMsg<CtlViewPart> CTL_VIEW_MSG_SET_PAGE;
inline constexpr TFrameMsg<int32_t> CTL_VIEW_MSG_SET_SCROLL_STEP;
inline constexpr TFrameMsg<int32_t> CTL_VIEW_MSG_SET_SCROLL_POS_H;
inline constexpr TFrameMsg<CtlViewPart> CTL_VIEW_MSG_SET_HEADER;
inline constexpr TFrameMsg<RectF> CTL_VIEW_MSG_SCROLL_TO_RECT;
inline constexpr TFrameMsg<bool> CTL_VIEW_MSG_SET_OPTION;
inline constexpr TFrameMsg<FrameNothing, CtlViewScrollData> CTL_VIEW_MSG_GET_SCROLL_DATA_V;
inline constexpr TFrameMsg<FrameNothing, FrameId> CTL_VIEW_MSG_GET_PAGE;
// A skin's answer is put on top of each bar.
inline constexpr TFrameMsg<FrameNothing, FrameRecipe> CTL_VIEW_MSG_GET_SCROLL_CLASS;
inline constexpr TFrameMsg<FrameNothing, CtlViewScrollData> CTL_VIEW_MSG_GET_SCROLL_DATA_H;
inline constexpr TFrameMsg<FrameNothing, FrameId> CTL_VIEW_MSG_GET_HEADER;

// The view must have a header.
inline void CtlViewShowHeader(FrameId view, bool show) { FrameSendMsg(view, CTL_VIEW_MSG_SHOW_HEADER, show); }
inline void CtlViewSetScrollPosV(FrameId view, int32_t position) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_SCROLL_POS_V, position);
}
inline void CtlViewSetScrollPosH(FrameId view, int32_t position) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_SCROLL_POS_H, position);
}
// The page or header before is destroyed.
inline void CtlViewSetPage(FrameId view, uint32_t styles, const FrameRecipe& recipe) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_PAGE, {styles, recipe});
}
inline void CtlViewSetHeader(FrameId view, uint32_t styles, const FrameRecipe& recipe) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_HEADER, {styles, recipe});
}
// For a notch of the wheel, or a click on a bar's button.
inline void CtlViewSetScrollStep(FrameId view, int32_t units) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_SCROLL_STEP, units);
}
// In the page's coordinates.
inline void CtlViewScrollToRect(FrameId view, const RectF& rect) {
    FrameSendMsg(view, CTL_VIEW_MSG_SCROLL_TO_RECT, rect);
}
// With its bars hidden it scrolls only by these functions.
inline void CtlViewSetOption(FrameId view, bool showsBars) {
    FrameSendMsg(view, CTL_VIEW_MSG_SET_OPTION, showsBars);
}
inline CtlViewScrollData CtlViewGetScrollDataV(FrameId view) {
    return FrameSendMsg(view, CTL_VIEW_MSG_GET_SCROLL_DATA_V);
}
inline CtlViewScrollData CtlViewGetScrollDataH(FrameId view) {
    return FrameSendMsg(view, CTL_VIEW_MSG_GET_SCROLL_DATA_H);
}
inline FrameId CtlViewGetPage(FrameId view) { return FrameSendMsg(view, CTL_VIEW_MSG_GET_PAGE); }
inline FrameId CtlViewGetHeader(FrameId view) { return FrameSendMsg(view, CTL_VIEW_MSG_GET_HEADER); }
inline FrameRecipe CtlViewGetScrollClass(FrameId view) {
    return FrameSendMsg(view, CTL_VIEW_MSG_GET_SCROLL_CLASS);
}
