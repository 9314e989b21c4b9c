// The scroll bar. It never moves itself: it asks its parent, which owns what is scrolled and sends the new
// position back.
//
//     CtlScrollSetRange(bar, {0, rowCount - 1});
//     CtlScrollSetPage(bar, visibleRows);
//     notify.On(BAR, CTL_SCROLL_NOTIFY_POSITION, [&](int32_t row) { CtlScrollSetPos(bar, row); ShowFrom(row);
//     });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> CtlScrollProc;

// The bar's near end is the top, or the left.
constexpr uint32_t CTL_SCROLL_STYLE_HORIZONTAL = 0x2000;
constexpr uint32_t CTL_SCROLL_STYLE_REVERSE = 0x4000;  // positions count from the far end
constexpr uint32_t CTL_SCROLL_STYLE_BUTTONS_ONLY = 0x8000;

// Forward is towards the higher positions.
inline constexpr TFrameNotify<> CTL_SCROLL_NOTIFY_LINE_FORWARD;
inline constexpr TFrameNotify<> CTL_SCROLL_NOTIFY_LINE_BACK;
inline constexpr TFrameNotify<> CTL_SCROLL_NOTIFY_PAGE_FORWARD;
inline constexpr TFrameNotify<> CTL_SCROLL_NOTIFY_PAGE_BACK;
inline constexpr TFrameNotify<int32_t> CTL_SCROLL_NOTIFY_POSITION;

// Includes both ends.
struct CtlScrollRange {
    int32_t min = 0, max = 0;

    bool operator==(const CtlScrollRange&) const = default;
};

enum ECtlScrollHit : uint8_t {
    CTL_SCROLL_HIT_NONE,
    CTL_SCROLL_HIT_FAR_BUTTON,
    CTL_SCROLL_HIT_NEAR_BUTTON,
    CTL_SCROLL_HIT_FAR_TRACK,
    CTL_SCROLL_HIT_NEAR_TRACK,
    CTL_SCROLL_HIT_THUMB,
};

inline constexpr TFrameMsg<FrameNothing, ECtlScrollHit> CTL_SCROLL_MSG_GET_HELD;
inline constexpr TFrameMsg<FrameNothing, uint32_t> CTL_SCROLL_MSG_GET_PAGE;
inline constexpr TFrameMsg<FrameNothing, int32_t> CTL_SCROLL_MSG_GET_POS;
inline constexpr TFrameMsg<FrameNothing, CtlScrollRange> CTL_SCROLL_MSG_GET_RANGE;
inline constexpr TFrameMsg<int32_t> CTL_SCROLL_MSG_SMOOTH_BY;
inline constexpr TFrameMsg<CtlScrollRange> CTL_SCROLL_MSG_BRING_INTO_VIEW;
inline constexpr TFrameMsg<uint32_t> CTL_SCROLL_MSG_SET_PAGE;
inline constexpr TFrameMsg<int32_t> CTL_SCROLL_MSG_SET_POS;
inline constexpr TFrameMsg<CtlScrollRange> CTL_SCROLL_MSG_SET_RANGE;

// What the mouse holds down.
inline ECtlScrollHit CtlScrollGetHeld(FrameId bar) { return FrameSendMsg(bar, CTL_SCROLL_MSG_GET_HELD); }
inline uint32_t CtlScrollGetPage(FrameId bar) { return FrameSendMsg(bar, CTL_SCROLL_MSG_GET_PAGE); }
inline int32_t CtlScrollGetPos(FrameId bar) { return FrameSendMsg(bar, CTL_SCROLL_MSG_GET_POS); }
inline CtlScrollRange CtlScrollGetRange(FrameId bar) { return FrameSendMsg(bar, CTL_SCROLL_MSG_GET_RANGE); }
// Sends CTL_SCROLL_NOTIFY_POSITION in each step until the bar has moved that far.
inline void CtlScrollSmoothBy(FrameId bar, int32_t delta) {
    FrameSendMsg(bar, CTL_SCROLL_MSG_SMOOTH_BY, delta);
}
// Shows the range from `min` to before `max`. Sends CTL_SCROLL_NOTIFY_POSITION at most once.
inline void CtlScrollBringIntoView(FrameId bar, CtlScrollRange range) {
    FrameSendMsg(bar, CTL_SCROLL_MSG_BRING_INTO_VIEW, range);
}
// The setters below keep the page inside the range, and notify nobody. A page is at least 1.
inline void CtlScrollSetPage(FrameId bar, uint32_t page) { FrameSendMsg(bar, CTL_SCROLL_MSG_SET_PAGE, page); }
inline void CtlScrollSetPos(FrameId bar, int32_t position) {
    FrameSendMsg(bar, CTL_SCROLL_MSG_SET_POS, position);
}
inline void CtlScrollSetRange(FrameId bar, CtlScrollRange range) {
    FrameSendMsg(bar, CTL_SCROLL_MSG_SET_RANGE, range);
}
// Whether the range is longer than a page.
bool CtlScrollIsNeeded(FrameId bar);

// For skins

constexpr uint32_t CTL_SCROLL_ELEMENT_FAR_BUTTON = 1;
constexpr uint32_t CTL_SCROLL_ELEMENT_NEAR_BUTTON = 2;
constexpr uint32_t CTL_SCROLL_ELEMENT_TRACK = 3;
constexpr uint32_t CTL_SCROLL_ELEMENT_THUMB = 4;

// What stays 0 is the bar's own choice.
struct CtlScrollMetrics {
    float thickness = 0;
    float buttonLength = 0;
};
inline constexpr TFrameMsg<FrameNothing, CtlScrollMetrics> CTL_SCROLL_MSG_GET_METRICS;
inline CtlScrollMetrics CtlScrollGetMetrics(FrameId bar) {
    return FrameSendMsg(bar, CTL_SCROLL_MSG_GET_METRICS);
}
