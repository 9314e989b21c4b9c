// A label: one plain or coded text in the frame's style. The mouse goes through it.
//
//     Create(PRICE, CtlTextProc(TextEncodeId(TEXT_PRICE, gold)), CTLTEXT_STYLE_RIGHT);
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<CodedString> CtlTextProc;

constexpr uint32_t CTLTEXT_STYLE_CENTER = 0x4000;
constexpr uint32_t CTLTEXT_STYLE_RIGHT = 0x8000;
constexpr uint32_t CTLTEXT_STYLE_BOTTOM = 0x1'0000;
constexpr uint32_t CTLTEXT_STYLE_VCENTER = 0x2'0000;
constexpr uint32_t CTLTEXT_STYLE_SINGLE_LINE = 0x8'0000;
constexpr uint32_t CTLTEXT_STYLE_MODEL = 0x10'0000;  // for CtlTextSetModelColor

inline constexpr TFrameNotify<bool> CTLTEXT_NOTIFY_DECODED;  // whether for a temporary language

inline constexpr TFrameMsg<FrameNothing, CodedString> CTLTEXT_MSG_GET_CODED_TEXT;
inline constexpr TFrameMsg<FrameNothing, uint32_t> CTLTEXT_MSG_GET_COLOR;
inline constexpr TFrameMsg<FrameNothing, std::u16string> CTLTEXT_MSG_GET_DECODED_TEXT;
inline constexpr TFrameMsg<uint32_t> CTLTEXT_MSG_SET_MODEL_COLOR;
inline constexpr TFrameMsg<uint32_t> CTLTEXT_MSG_SET_COLOR;
inline constexpr TFrameMsg<uint32_t> CTLTEXT_MSG_SET_FONT_FLAGS;
inline constexpr TFrameMsg<CodedView> CTLTEXT_MSG_SET_CODED_TEXT;
inline constexpr TFrameMsg<std::u16string_view> CTLTEXT_MSG_SET_TEXT;

// A plain text comes as a literal.
inline CodedString CtlTextGetCodedText(FrameId label) {
    return FrameSendMsg(label, CTLTEXT_MSG_GET_CODED_TEXT);
}
inline uint32_t CtlTextGetColor(FrameId label) { return FrameSendMsg(label, CTLTEXT_MSG_GET_COLOR); }
// What it shows.
inline std::u16string CtlTextGetDecodedText(FrameId label) {
    return FrameSendMsg(label, CTLTEXT_MSG_GET_DECODED_TEXT);
}
// Tints the text without laying it out anew, which is cheap enough for every step of a fade.
inline void CtlTextSetModelColor(FrameId label, uint32_t color) {
    FrameSendMsg(label, CTLTEXT_MSG_SET_MODEL_COLOR, color);
}
// ARGB; 0 is that of the style.
inline void CtlTextSetColor(FrameId label, uint32_t color) {
    FrameSendMsg(label, CTLTEXT_MSG_SET_COLOR, color);
}
inline void CtlTextSetFontFlags(FrameId label, uint32_t flags) {
    FrameSendMsg(label, CTLTEXT_MSG_SET_FONT_FLAGS, flags);
}
inline void CtlTextSetCodedText(FrameId label, CodedView text) {
    FrameSendMsg(label, CTLTEXT_MSG_SET_CODED_TEXT, text);
}
inline void CtlTextSetText(FrameId label, std::u16string_view text) {
    FrameSendMsg(label, CTLTEXT_MSG_SET_TEXT, text);
}
