// The message box: a modal popup in the middle of the screen, with markup text, one to three buttons and, if
// wanted, an icon and a check box. It tells its parent what was chosen, and closes. Its buttons have no
// captions until the caller gives them some.
//
//     Create(ASK, DlgMsgProc(question), DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_WARNING);
//     DlgMsgSetYesText(Child(ASK), TextEncodeId(TEXT_DELETE));
//     DlgMsgSetNoText(Child(ASK), TextEncodeId(TEXT_KEEP));
//     notify.On(ASK, DLG_MSG_NOTIFY_YES, [&] { Delete(); });
#pragma once

#include "Engine/Controls/Basic/CtlImage.h"

// The icons: information, warning and error. They are kept until the frame engine stops.
void DlgMsgInit(const HFrameImageList& icons);

extern const TFrameProc<CodedString> DlgMsgProc;

// Enter presses the first button of each layout, and Escape the last. Without any it has Cancel alone.
constexpr uint32_t DLG_MSG_STYLE_BTN_CANCEL = 0x1000;
constexpr uint32_t DLG_MSG_STYLE_BTN_CHECK = 0x2000;
constexpr uint32_t DLG_MSG_STYLE_BTN_NO = 0x4000;
constexpr uint32_t DLG_MSG_STYLE_BTN_OK = 0x8000;
constexpr uint32_t DLG_MSG_STYLE_BTN_YES = 0x1'0000;
constexpr uint32_t DLG_MSG_STYLE_OK_CANCEL = DLG_MSG_STYLE_BTN_OK | DLG_MSG_STYLE_BTN_CANCEL;
constexpr uint32_t DLG_MSG_STYLE_YES_NO = DLG_MSG_STYLE_BTN_YES | DLG_MSG_STYLE_BTN_NO;
constexpr uint32_t DLG_MSG_STYLE_YES_NO_CANCEL = DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_BTN_CANCEL;

constexpr uint32_t DLG_MSG_STYLE_ICON_ERROR = 0x2'0000;
constexpr uint32_t DLG_MSG_STYLE_ICON_WARNING = 0x4'0000;
constexpr uint32_t DLG_MSG_STYLE_ICON_INFO = 0x8'0000;
constexpr uint32_t DLG_MSG_STYLE_STAY_OPEN = 0x10'0000;
constexpr uint32_t DLG_MSG_STYLE_WIDE = 0x40'0000;

// Child codes. The text is a view.
enum : uint32_t {
    DLG_MSG_ICON,
    DLG_MSG_TEXT,
    DLG_MSG_CANCEL,
    DLG_MSG_CHECK,
    DLG_MSG_NO,
    DLG_MSG_OK,
    DLG_MSG_YES
};

inline constexpr TFrameNotify<uint32_t> DLG_MSG_NOTIFY_LINK;  // its id
inline constexpr TFrameNotify<> DLG_MSG_NOTIFY_CANCEL;
inline constexpr TFrameNotify<bool> DLG_MSG_NOTIFY_CHECK;  // the box stays
inline constexpr TFrameNotify<> DLG_MSG_NOTIFY_NO;
inline constexpr TFrameNotify<> DLG_MSG_NOTIFY_OK;
inline constexpr TFrameNotify<> DLG_MSG_NOTIFY_YES;

// A skin's answer is put on top of the buttons and the text's view.
struct DlgMsgClasses {
    FrameRecipe button, text;
};
inline constexpr TFrameMsg<FrameNothing, DlgMsgClasses> DLG_MSG_GET_CLASSES;
inline constexpr TFrameMsg<FrameNothing, bool> DLG_MSG_IS_CHECKED;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_TEXT;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_CANCEL_TEXT;
inline constexpr TFrameMsg<bool> DLG_MSG_SET_CHECKED;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_CHECK_TEXT;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_NO_TEXT;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_OK_TEXT;
inline constexpr TFrameMsg<CodedView> DLG_MSG_SET_YES_TEXT;
inline constexpr TFrameMsg<CtlImgTexture> DLG_MSG_SET_ICON;

inline DlgMsgClasses DlgMsgGetClasses(FrameId box) { return FrameSendMsg(box, DLG_MSG_GET_CLASSES); }
// Only for a box with the check box.
inline bool DlgMsgIsChecked(FrameId box) { return FrameSendMsg(box, DLG_MSG_IS_CHECKED); }
// The setters below do nothing for a part that the box lacks.
inline void DlgMsgSetText(FrameId box, CodedView text) { FrameSendMsg(box, DLG_MSG_SET_TEXT, text); }
inline void DlgMsgSetCancelText(FrameId box, CodedView text) {
    FrameSendMsg(box, DLG_MSG_SET_CANCEL_TEXT, text);
}
inline void DlgMsgSetCheckText(FrameId box, CodedView text) {
    FrameSendMsg(box, DLG_MSG_SET_CHECK_TEXT, text);
}
inline void DlgMsgSetNoText(FrameId box, CodedView text) { FrameSendMsg(box, DLG_MSG_SET_NO_TEXT, text); }
inline void DlgMsgSetOkText(FrameId box, CodedView text) { FrameSendMsg(box, DLG_MSG_SET_OK_TEXT, text); }
inline void DlgMsgSetYesText(FrameId box, CodedView text) { FrameSendMsg(box, DLG_MSG_SET_YES_TEXT, text); }
