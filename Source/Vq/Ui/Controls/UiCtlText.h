// Labels in the game's look, which speak CtlText.h, and the stat line: a name beside a value in a box. On the
// interactive thread.
//
//     Create(HEADING, UiCtlTextProc(TextEncodeId(TEXT_SOUND)));
//     UiCtlStatSetName(Create(ARMOR, UiCtlStatProc()), TextEncodeId(TEXT_ARMOR));
//     UiCtlStatSetNumber(Child(ARMOR), armor);
#pragma once

#include "Engine/Controls/Basic/CtlText.h"

// A heading. With CTLTEXT_STYLE_VCENTER it keeps half a line free above and below.
extern const TFrameProc<CodedString> UiCtlTextProc;
// A heading on a ribbon.
extern const TFrameProc<CodedString> UiCtlTextStripProc;
// A label in the text style of controls' captions.
extern const TFrameProc<CodedString> UiCtlTextStyle3Proc;

// A label that fades while the pointer is over the sibling with the given code.
extern const TFrameProc<CodedString> UiCtlTextShyProc;
inline constexpr TFrameMsg<std::optional<uint32_t>> UI_CTL_TEXT_SHY_MSG_WATCH;
inline void UiCtlTextShyWatch(FrameId text, std::optional<uint32_t> siblingCode) {
    FrameSendMsg(text, UI_CTL_TEXT_SHY_MSG_WATCH, siblingCode);
}

extern const TFrameProc<> UiCtlStatProc;
// The box with the value, and the class that draws the box.
extern const TFrameProc<CodedString> UiCtlStatValueProc;
extern const TFrameProc<> UiCtlStatFrameProc;

inline constexpr TFrameMsg<CodedView> UI_CTL_STAT_MSG_SET_NAME;
inline constexpr TFrameMsg<CodedView> UI_CTL_STAT_MSG_SET_TEXT;
inline constexpr TFrameMsg<int32_t> UI_CTL_STAT_MSG_SET_NUMBER;
inline void UiCtlStatSetName(FrameId stat, CodedView name) {
    FrameSendMsg(stat, UI_CTL_STAT_MSG_SET_NAME, name);
}
inline void UiCtlStatSetNumber(FrameId stat, int32_t number) {
    FrameSendMsg(stat, UI_CTL_STAT_MSG_SET_NUMBER, number);
}
