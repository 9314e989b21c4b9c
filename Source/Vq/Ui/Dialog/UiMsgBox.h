// Message and error boxes, as children of the screen that has something to say. A box notifies and then
// destroys itself.
//
//     UiErrorShow(m_frame, ERROR_BOX, NET_EVENT_CHARACTER_DELETE, result);
//     notify.On(ERROR_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { FrameEnable(m_frame, true); });
//
// A dialog that sends a request and waits has all this in UiRequest.h.
#pragma once

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Dialog/UiErrorText.h"

inline constexpr TFrameNotify<> UI_MSG_BOX_NOTIFY_CLOSED{7};
// In its place, when the player wants to try again or has given his password once more.
inline constexpr TFrameNotify<> UI_MSG_BOX_NOTIFY_RETRY{8};

constexpr uint32_t UI_MSG_BOX_STYLE_NO_ICON = 0x1000;
constexpr uint32_t UI_MSG_BOX_STYLE_WIDE = 0x2000;

// A text and OK. Each of these replaces a child that has the code.
FrameId UiMsgBoxCreate(FrameId parent, uint32_t childCode, CodedView text, uint32_t styles = 0);

// The code decides what the box offers: OK, another try, a restart for an update, or a log-in.
FrameId UiErrorShowText(FrameId parent, uint32_t childCode, CodedView text, uint32_t code);
FrameId UiErrorShow(FrameId parent, uint32_t childCode, const UiFailure& failure);
template <class Record>
FrameId UiErrorShow(FrameId parent, uint32_t childCode, TEventMessage<Record> operation,
                    const Record& record) {
    return UiErrorShow(parent, childCode, UiFailureOf(operation, record));
}
inline FrameId UiErrorShowCode(FrameId parent, uint32_t childCode, uint32_t code) {
    return UiErrorShow(parent, childCode, {.code = code});
}
inline FrameId UiScreenShowCreateError(FrameId parent, uint32_t childCode, uint32_t code,
                                       std::u16string_view name) {
    return UiErrorShow(parent, childCode, UiFailureOfCreation(code, name));
}
FrameId UiReauthBoxShow(FrameId parent, uint32_t childCode);

// The engine's message box (DlgMsg.h) in a skinned window, its buttons captioned OK, Cancel, Yes and No.
extern const TFrameProc<CodedString> UiQuestionProc;
// Asks before something is lost, in the place of a child that has the code.
//
//     UiQuestionShow(m_frame, ASK, TextEncodeId(TEXT_DELETE_ASK, name));
//     notify.On(ASK, DLG_MSG_NOTIFY_YES, [&] { Delete(name); });
FrameId UiQuestionShow(FrameId parent, uint32_t childCode, CodedView question,
                       uint32_t styles = DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_WARNING);

// "Waiting for the server", with Cancel (DLG_MSG_NOTIFY_CANCEL). It shows itself only after three seconds,
// and stays until its parent destroys it.
extern const TFrameProc<> DlgNetCancelProc;
