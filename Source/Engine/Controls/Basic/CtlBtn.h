// The button: a push button, check box or radio button, with a caption and an image. An underscore in the
// caption marks its mnemonic, which clicks it alone or with Alt.
//
//     Create(CONFIRM, CtlBtnProc(TextEncodeId(TEXT_OK)), CTL_BTN_STYLE_DEFAULT | CTL_BTN_STYLE_WIDTH_3);
//     notify.On(CONFIRM, CTL_BTN_NOTIFY_CLICKED, [&] { Save(); });
#pragma once

#include "Engine/Controls/Ctl.h"

// From its coded caption, which may be empty.
extern const TFrameProc<CodedString> CtlBtnProc;

constexpr uint32_t CTL_BTN_STYLE_CANCEL = 0x2000;   // Escape clicks it, whoever has the focus in its window
constexpr uint32_t CTL_BTN_STYLE_DEFAULT = 0x4000;  // so does Enter, and Space where nobody else wants that
constexpr uint32_t CTL_BTN_STYLE_CHECK = 0x1'0000;
constexpr uint32_t CTL_BTN_STYLE_CLICK_ON_PRESS = 0x2'0000;
constexpr uint32_t CTL_BTN_STYLE_PUSH_LIKE = 0x4'0000;  // checked without a mark
constexpr uint32_t CTL_BTN_STYLE_RADIO = 0x8'0000;
constexpr uint32_t CTL_BTN_STYLE_GROUP = 0x10'0000;  // the first of the radio buttons that exclude each other
// The button's least width, in heights.
constexpr uint32_t CTL_BTN_STYLE_WIDTH_3 = 0x20'0000;
constexpr uint32_t CTL_BTN_STYLE_WIDTH_4_5 = 0x40'0000;
constexpr uint32_t CTL_BTN_STYLE_WIDTH_6 = 0x60'0000;
constexpr uint32_t CTL_BTN_STYLE_WIDTH_MASK = 0x60'0000;
constexpr uint32_t CTL_BTN_STYLE_KEYS = 0x80'0000;  // Enter and Space click it where nobody else wants them

inline constexpr TFrameNotify<> CTL_BTN_NOTIFY_CLICKED;  // after the other two
inline constexpr TFrameNotify<> CTL_BTN_NOTIFY_CHECKED;
inline constexpr TFrameNotify<> CTL_BTN_NOTIFY_UNCHECKED;  // only of a check box

inline constexpr TFrameMsg<> CTL_BTN_MSG_CLICK;
inline constexpr TFrameMsg<bool> CTL_BTN_MSG_SET_CHECKED;
inline constexpr TFrameMsg<FrameNothing, bool> CTL_BTN_MSG_IS_CHECKED;
inline constexpr TFrameMsg<FrameNothing, bool> CTL_BTN_MSG_IS_PUSHED;
inline constexpr TFrameMsg<uint32_t> CTL_BTN_MSG_SET_IMAGE_INDEX;
inline constexpr TFrameMsg<HFrameImageList> CTL_BTN_MSG_SET_IMAGE_LIST;
inline constexpr TFrameMsg<CodedView> CTL_BTN_MSG_SET_CODED_TEXT;
inline constexpr TFrameMsg<std::optional<float>> CTL_BTN_MSG_SET_BLINK;
inline constexpr TFrameMsg<std::u16string_view> CTL_BTN_MSG_SET_TEXT;

// Not while it is held down.
inline void CtlBtnClick(FrameId button) { FrameSendMsg(button, CTL_BTN_MSG_CLICK); }
// Tells nobody, and leaves the others of a group alone.
inline void CtlBtnSetChecked(FrameId button, bool isChecked) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_CHECKED, isChecked);
}
inline bool CtlBtnIsChecked(FrameId button) { return FrameSendMsg(button, CTL_BTN_MSG_IS_CHECKED); }
inline bool CtlBtnIsPushed(FrameId button) { return FrameSendMsg(button, CTL_BTN_MSG_IS_PUSHED); }
inline void CtlBtnSetImageIndex(FrameId button, uint32_t index) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_IMAGE_INDEX, index);
}
inline void CtlBtnSetImageList(FrameId button, const HFrameImageList& list) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_IMAGE_LIST, list);
}
inline void CtlBtnSetImage(FrameId button, const HFrameImageList& list, uint32_t index) {
    CtlBtnSetImageList(button, list);
    CtlBtnSetImageIndex(button, index);
}
inline void CtlBtnSetCodedText(FrameId button, CodedView text) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_CODED_TEXT, text);
}
// The caption is hidden and shown in turn, each for so many seconds; none stops that.
inline void CtlBtnSetBlink(FrameId button, std::optional<float> seconds) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_BLINK, seconds);
}
inline void CtlBtnSetText(FrameId button, std::u16string_view text) {
    FrameSendMsg(button, CTL_BTN_MSG_SET_TEXT, text);
}

// For skins, besides FRAME_ELEMENT_BACKGROUND and FRAME_MSG_GET_INSETS

constexpr uint32_t CTL_BTN_ELEMENT_MARK = 1;

struct CtlBtnCaption : FrameTextRequest {
    bool isHidden = false;  // in this half of a blink
};
inline constexpr TFrameMsg<CtlBtnCaption> CTL_BTN_MSG_DRAW_CAPTION;

enum ECtlBtnImageMode : uint8_t {
    CTL_BTN_IMAGE_LEFT,  // at its own size, before the caption
    CTL_BTN_IMAGE_STRETCH,
    CTL_BTN_IMAGE_GROW,    // in the middle, and enlarged until it covers the button
    CTL_BTN_IMAGE_SHRINK,  // in the middle, and reduced until it fits
};
struct CtlBtnMetrics {
    Coord2f markSize = {};
    float markGap = 0;  // to the caption
    ECtlBtnImageMode imageMode = CTL_BTN_IMAGE_LEFT;
    FrameInsets imageInsets = {};
};
inline constexpr TFrameMsg<FrameNothing, CtlBtnMetrics> CTL_BTN_MSG_GET_METRICS;
inline CtlBtnMetrics CtlBtnGetMetrics(FrameId button) {
    return FrameSendMsg(button, CTL_BTN_MSG_GET_METRICS);
}
