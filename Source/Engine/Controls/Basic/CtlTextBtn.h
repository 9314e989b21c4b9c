// A text that can be clicked, like a link: by the mouse or, with the focus, by Enter and Space.
//
//     Create(HELP, CtlTextBtnProc(TextEncodeId(TEXT_FORGOT_PASSWORD)));
//     notify.On(HELP, CTL_TEXTBTN_NOTIFY_CLICKED, [&] { OpenHelp(); });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<CodedString> CtlTextBtnProc;

constexpr uint32_t CTL_TEXTBTN_STYLE_CLICK_ON_PRESS = 0x2000;
constexpr uint32_t CTL_TEXTBTN_STYLE_TINT = 0x4000;  // it shows nothing before CTL_TEXTBTN_MSG_SET_TINT

// At first.
constexpr uint32_t CTL_TEXTBTN_COLOR = 0xFF64BEEB, CTL_TEXTBTN_HOVER_COLOR = 0xFF78D2FF;

// Whether it is a double click, which only a click on the press can be.
inline constexpr TFrameNotify<bool> CTL_TEXTBTN_NOTIFY_CLICKED;
inline constexpr TFrameNotify<bool> CTL_TEXTBTN_NOTIFY_HOVER;  // the pointer came, or left
inline constexpr TFrameNotify<> CTL_TEXTBTN_NOTIFY_DECODED;

inline constexpr TFrameMsg<> CTL_TEXTBTN_MSG_CLICK;
inline constexpr TFrameMsg<FrameNothing, uint32_t> CTL_TEXTBTN_MSG_GET_COLOR;
inline constexpr TFrameMsg<FrameNothing, uint32_t> CTL_TEXTBTN_MSG_GET_HOVER_COLOR;
inline constexpr TFrameMsg<FrameNothing, std::u16string> CTL_TEXTBTN_MSG_GET_TEXT;
inline constexpr TFrameMsg<FrameNothing, size_t> CTL_TEXTBTN_MSG_GET_TEXT_LENGTH;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTBTN_MSG_SET_COLOR;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTBTN_MSG_SET_FONT_FLAGS;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTBTN_MSG_SET_HOVER_COLOR;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTBTN_MSG_SET_TINT;
inline constexpr TFrameMsg<CodedView> CTL_TEXTBTN_MSG_SET_CODED_TEXT;
inline constexpr TFrameMsg<std::u16string_view> CTL_TEXTBTN_MSG_SET_TEXT;

// Not while it is held down.
inline void CtlTextBtnClick(FrameId button) { FrameSendMsg(button, CTL_TEXTBTN_MSG_CLICK); }
inline std::u16string CtlTextBtnGetText(FrameId button) {
    return FrameSendMsg(button, CTL_TEXTBTN_MSG_GET_TEXT);
}
inline void CtlTextBtnSetColor(FrameId button, uint32_t color) {
    FrameSendMsg(button, CTL_TEXTBTN_MSG_SET_COLOR, color);
}
// At first it is underlined.
inline void CtlTextBtnSetFontFlags(FrameId button, uint32_t flags) {
    FrameSendMsg(button, CTL_TEXTBTN_MSG_SET_FONT_FLAGS, flags);
}
inline void CtlTextBtnSetHoverColor(FrameId button, uint32_t color) {
    FrameSendMsg(button, CTL_TEXTBTN_MSG_SET_HOVER_COLOR, color);
}
inline void CtlTextBtnSetCodedText(FrameId button, CodedView text) {
    FrameSendMsg(button, CTL_TEXTBTN_MSG_SET_CODED_TEXT, text);
}
inline void CtlTextBtnSetText(FrameId button, std::u16string_view text) {
    FrameSendMsg(button, CTL_TEXTBTN_MSG_SET_TEXT, text);
}
