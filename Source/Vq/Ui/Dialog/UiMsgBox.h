// Message and error boxes. A box is a child of the screen that shows it; it notifies, and then destroys
// itself.
//
//     UiErrorShow(m_frame, ERROR_BOX, NET_EVENT_CHARACTER_DELETE, result);
//     notify.On(ERROR_BOX, UI_MSG_BOX_NOTIFY_CLOSED, [&] { FrameEnable(m_frame, true); });
//
// UiRequest.h has the same for a dialog that sends a request and waits for the answer.
#pragma once

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Dialog/UiErrorText.h"

inline constexpr TFrameNotify<> UI_MSG_BOX_NOTIFY_CLOSED;
// Instead of CLOSED, when the player wants to try again, or has confirmed his password.
inline constexpr TFrameNotify<> UI_MSG_BOX_NOTIFY_RETRY;

constexpr uint32_t UI_MSG_BOX_STYLE_NO_ICON = 0x1000;
constexpr uint32_t UI_MSG_BOX_STYLE_WIDE = 0x2000;

// A box with a text and OK. All functions here replace an existing child with the code.
FrameId UiMsgBoxCreate(FrameId parent, uint32_t childCode, CodedView text, uint32_t styles = 0);

// The error's code decides what the box offers: OK, another try, a restart for an update, or a log-in.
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

// The engine's message box (DlgMsg.h) in a skinned window, its buttons captioned OK, Cancel, Yes and No. One
// that opens by itself, and whose Yes destroys something, needs FRAME_STYLE_LEAVES_KEYS.
extern const TFrameProc<CodedString> UiQuestionProc;
// Asks before something is lost.
//
//     UiQuestionShow(m_frame, ASK, TextEncodeId(TEXT_DELETE_ASK, name));
//     notify.On(ASK, DLG_MSG_NOTIFY_YES, [&] { Delete(name); });
FrameId UiQuestionShow(FrameId parent, uint32_t childCode, CodedView question,
                       uint32_t styles = DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_WARNING);

// "Waiting for the server", with a Cancel button (DLG_MSG_NOTIFY_CANCEL). The dialog stays hidden for the
// first three seconds. Its parent destroys it.
extern const TFrameProc<> DlgNetCancelProc;
