// An edit box that completes what is typed from a set of candidates, and lists those that begin with it. It
// speaks all of CtlEdit.h too, and has one line.
//
//     const FrameId to = Create(RECIPIENT, CtlEditAutoCompleteProc(), CTL_EDIT_STYLE_ENABLE_IME);
//     CtlEditAutoCompleteSetCandidates(to, friendNames);
#pragma once

#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Controls/CtlPopup.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Controls/Scroll/CtlView.h"

extern const TFrameProc<> CtlEditAutoCompleteProc;

constexpr uint32_t CTL_EDIT_AUTOCOMPLETE_STYLE_SHOW_ALWAYS = 0x400'0000;  // the list comes with the focus
constexpr uint32_t CTL_EDIT_AUTOCOMPLETE_LIST = 0;                        // its child code

inline constexpr TFrameMsg<std::span<const CodedString>> CTL_EDIT_AUTOCOMPLETE_MSG_SET_CANDIDATES;
// Candidates that differ only in case count as one. Those that stay keep their place in an open list.
inline void CtlEditAutoCompleteSetCandidates(FrameId edit, std::span<const CodedString> candidates) {
    FrameSendMsg(edit, CTL_EDIT_AUTOCOMPLETE_MSG_SET_CANDIDATES, candidates);
}

// For skins

struct CtlEditAutoCompleteMetrics {
    const TFrameProc<CodedString>* item = &CtlTextSelectableProc;
    const TFrameProc<CtlViewPart>* list = &CtlViewProc;
    CtlPopupOffsets offsets;
    float maxHeight = 100;
};
inline constexpr TFrameMsg<FrameNothing, CtlEditAutoCompleteMetrics> CTL_EDIT_AUTOCOMPLETE_MSG_GET_METRICS;
inline CtlEditAutoCompleteMetrics CtlEditAutoCompleteGetMetrics(FrameId edit) {
    return FrameSendMsg(edit, CTL_EDIT_AUTOCOMPLETE_MSG_GET_METRICS);
}
