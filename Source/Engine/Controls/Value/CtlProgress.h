// The progress bar: a value as a part of a maximum, with a text. It can run by itself, and the mouse goes
// through it. One that is taller than wide fills upwards, and shows no text.
//
//     const FrameId bar = Create(HEALTH, CtlProgressProc(), CTL_PROGRESS_STYLE_TEXT_COUNT);
//     CtlProgressSetMax(bar, 480);
//     CtlProgressSetCurr(bar, 120);
//     CtlProgressSetSpeed(bar, regeneration);
#pragma once

#include "Engine/Controls/Ctl.h"

// At 0 of 100.
extern const TFrameProc<> CtlProgressProc;

constexpr uint32_t CTL_PROGRESS_STYLE_TEXT_PERCENT = 0x2000;  // "33%"
constexpr uint32_t CTL_PROGRESS_STYLE_TEXT_COUNT = 0x4000;    // "3 / 8"
constexpr uint32_t CTL_PROGRESS_AUTO_TEXT_STYLE_MASK =
    CTL_PROGRESS_STYLE_TEXT_PERCENT | CTL_PROGRESS_STYLE_TEXT_COUNT;

inline constexpr TFrameNotify<> CTL_PROGRESS_NOTIFY_STOPPED;  // it has run to one of its ends

inline constexpr TFrameMsg<FrameNothing, uint32_t> CTL_PROGRESS_MSG_GET_CURR;
inline constexpr TFrameMsg<FrameNothing, uint32_t> CTL_PROGRESS_MSG_GET_MAX;
inline constexpr TFrameMsg<uint32_t> CTL_PROGRESS_MSG_SET_CURR;
inline constexpr TFrameMsg<float> CTL_PROGRESS_MSG_SET_SPEED;
inline constexpr TFrameMsg<uint32_t> CTL_PROGRESS_MSG_SET_MAX;
inline constexpr TFrameMsg<uint32_t> CTL_PROGRESS_MSG_SET_PERCENT;
inline constexpr TFrameMsg<CodedView> CTL_PROGRESS_MSG_SET_CODED_TEXT;

inline uint32_t CtlProgressGetCurr(FrameId bar) { return FrameSendMsg(bar, CTL_PROGRESS_MSG_GET_CURR); }
// A value above the maximum looks full.
inline void CtlProgressSetCurr(FrameId bar, uint32_t curr) {
    FrameSendMsg(bar, CTL_PROGRESS_MSG_SET_CURR, curr);
}
// Below 0 it runs down.
inline void CtlProgressSetSpeed(FrameId bar, float incrementsPerSecond) {
    FrameSendMsg(bar, CTL_PROGRESS_MSG_SET_SPEED, incrementsPerSecond);
}
inline void CtlProgressSetMax(FrameId bar, uint32_t max) { FrameSendMsg(bar, CTL_PROGRESS_MSG_SET_MAX, max); }
inline void CtlProgressSetPercent(FrameId bar, uint32_t percent) {
    FrameSendMsg(bar, CTL_PROGRESS_MSG_SET_PERCENT, percent);
}
// Not for one whose style gives it a text.
inline void CtlProgressSetCodedText(FrameId bar, CodedView text) {
    FrameSendMsg(bar, CTL_PROGRESS_MSG_SET_CODED_TEXT, text);
}

// For skins

constexpr uint32_t CTL_PROGRESS_ELEMENT_FILL = 1;  // drawn lying; the reply is turned upright where need be
inline constexpr CtlTextRequestMsg CTL_PROGRESS_MSG_DRAW_TEXT;

struct CtlProgressDraw : FrameMsgUpdateContent {
    uint32_t curr, max;
    std::u16string_view text;

    // From 0 to 1.
    float GetFraction() const {
        return max ? static_cast<float>(std::min(curr, max)) / static_cast<float>(max) : 0;
    }
};
inline constexpr TFrameMsg<CtlProgressDraw> CTL_PROGRESS_MSG_DRAW;

// What has changed, and must be drawn anew.
constexpr uint32_t CTL_PROGRESS_CHANGED_BAR = 0x3, CTL_PROGRESS_CHANGED_TEXT = 0x4;
inline constexpr TFrameMsg<uint32_t> CTL_PROGRESS_MSG_INVALIDATE;
inline void CtlProgressInvalidate(FrameId bar, uint32_t changed) {
    FrameSendMsg(bar, CTL_PROGRESS_MSG_INVALIDATE, changed);
}

// An upright bar is built in a rectangle that lies, and its models are then turned.
inline bool CtlProgressRectIsVertical(const RectF& rect) { return rect.Height() > rect.Width(); }
inline RectF CtlProgressRotateRect(const RectF& rect) { return {rect.y0, -rect.x1, rect.y1, -rect.x0}; }
void CtlProgressRotateModels(std::span<const HGrModel> models);
