// The slider: the player chooses a whole number by dragging its thumb, pressing its track or with the arrow
// keys.
//
//     CtlSliderSetValue(Create(VOLUME, CtlSliderProc({0, 100}), CTL_STYLE_FOCUSABLE), volume);
//     notify.On(VOLUME, CTL_SLIDER_NOTIFY_CHANGED, [&](int32_t value) { SetVolume(value); });
#pragma once

#include "Engine/Controls/Ctl.h"

// Includes both ends. A range that ends before it begins has only its minimum.
struct CtlSliderRange {
    int32_t min = 0, max = 0;
};
extern const TFrameProc<CtlSliderRange> CtlSliderProc;

constexpr uint32_t CTL_SLIDER_STYLE_VERTICAL = 0x2000;  // with the minimum at the bottom

inline constexpr TFrameNotify<> CTL_SLIDER_NOTIFY_PRESSED;
inline constexpr TFrameNotify<int32_t> CTL_SLIDER_NOTIFY_CHANGED;  // by the player
inline constexpr TFrameNotify<int32_t> CTL_SLIDER_NOTIFY_RELEASED;

inline constexpr TFrameMsg<CtlSliderRange> CTL_SLIDER_MSG_SET_RANGE;
inline constexpr TFrameMsg<int32_t> CTL_SLIDER_MSG_SET_VALUE;
inline constexpr TFrameMsg<FrameNothing, int32_t> CTL_SLIDER_MSG_GET_VALUE;

// The thumb stays where it is, so the value changes.
inline void CtlSliderSetRange(FrameId slider, CtlSliderRange range) {
    FrameSendMsg(slider, CTL_SLIDER_MSG_SET_RANGE, range);
}
// The nearest one in the range. Nobody is told.
inline void CtlSliderSetValue(FrameId slider, int32_t value) {
    FrameSendMsg(slider, CTL_SLIDER_MSG_SET_VALUE, value);
}
inline int32_t CtlSliderGetValue(FrameId slider) { return FrameSendMsg(slider, CTL_SLIDER_MSG_GET_VALUE); }

// For skins

constexpr uint32_t CTL_SLIDER_ELEMENT_TRACK = 1;
constexpr uint32_t CTL_SLIDER_ELEMENT_THUMB = 2;

struct CtlSliderMetrics {
    float trackThickness = 4;
    Coord2f thumbSize = {8, 16};
};
inline constexpr TFrameMsg<FrameNothing, CtlSliderMetrics> CTL_SLIDER_MSG_GET_METRICS;
inline CtlSliderMetrics CtlSliderGetMetrics(FrameId slider) {
    return FrameSendMsg(slider, CTL_SLIDER_MSG_GET_METRICS);
}
