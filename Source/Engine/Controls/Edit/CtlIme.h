// The two windows of an input method that shows none of its own: the candidates for what is being composed,
// and the keys that led there. An edit box opens, places and closes them, and skins name theirs in
// CTL_EDIT_MSG_GET_CHILD_CLASSES. They answer to the input method alone.
//
//     static FrameRecipe Base() { return CtlImeCandProc(); }                                a skin
//     msg.On(CTL_IMECAND_MSG_GET_METRICS, [](CtlImeCandMetrics& metrics) { metrics.scroll = UiCtlScrollProc(); });
#pragma once

#include "Engine/Controls/Ctl.h"

// The candidates

extern const TFrameProc<> CtlImeCandProc;
// The plain children of the candidates' window.
extern const TFrameProc<> CtlImeCandNextBtnProc, CtlImeCandPrevBtnProc, CtlImeCandItemProc;

enum : uint32_t {
    CTL_IMECAND_NEXT,
    CTL_IMECAND_PREV,
    CTL_IMECAND_FIRST_SLOT,  // of IME_PAGE_SIZE_MAX
    CTL_IMECAND_SCROLL = 13,
    CTL_IMECAND_PAGE_TEXT,
};

inline constexpr TFrameMsg<ImeCandidates> CTL_IMECAND_MSG_SHOW;
inline void CtlImeCandShow(FrameId window, const ImeCandidates& candidates) {
    FrameSendMsg(window, CTL_IMECAND_MSG_SHOW, candidates);
}

// The reply starts as the plain ones.
struct CtlImeCandMetrics {
    FrameRecipe next, prev, item, scroll, pageText;
    // At the left of each.
    float buttonGap = 2;
    float scrollGap = 0;
    float pageTextGap = 6;
    float numberWidthHorizontal = 16;
    float minWidthVertical = 60;
    float numberWidthVertical = 24;
};
inline constexpr TFrameMsg<FrameNothing, CtlImeCandMetrics> CTL_IMECAND_MSG_GET_METRICS;
CtlImeCandMetrics CtlImeCandGetMetrics(FrameId window);

// The reading

extern const TFrameProc<> CtlImeReadingProc;

inline constexpr TFrameMsg<ImeReading> CTL_IMEREADING_MSG_SHOW;
inline void CtlImeReadingShow(FrameId window, const ImeReading& reading) {
    FrameSendMsg(window, CTL_IMEREADING_MSG_SHOW, reading);
}

inline constexpr CtlTextRequestMsg CTL_IMEREADING_MSG_DRAW_TEXT;
constexpr uint32_t CTL_IMEREADING_ELEMENT_MARK = 1;
