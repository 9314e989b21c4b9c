// A request that waits for the game server's answer, as a member of the window that sends it. The window
// shows its state wherever it shows all else, so a window that is made anew starts awake. On the interactive
// thread.
//
//     notify.On(BUY, CTL_BTN_NOTIFY_CLICKED, [&] {
//         m_purchase.Begin();
//         CharCliTransact(m_service, given, received);
//     });
//     msg.On(UI_MSG_VENDOR_TRANSACT_DONE, [&](ECharTransaction) { m_purchase.End(); });
//     msg.On(UI_MSG_VENDOR_TRANSACT_FAILED,
//            [&](const UiVendorFailure& failure) { m_purchase.Refuse(GetText(failure.error)); });
//
//     void Refresh() {
//         FrameEnable(Child(BUY), !m_purchase.IsWaiting());
//         CtlTextSetCodedText(Child(REFUSAL), m_purchase.GetRefusal());
//     }
//     CGmRequest m_purchase{[this] { Refresh(); }};
//
// It also ends with a cut line and, as a refusal, when no answer comes for some seconds.
#pragma once

#include "Engine/Event/Event.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/Text.h"

class CGmRequest {
public:
    // Is called after each change, and never by the constructor.
    explicit CGmRequest(std::function<void()> onChange) : m_onChange(std::move(onChange)) {}
    CGmRequest(const CGmRequest&) = delete;
    CGmRequest& operator=(const CGmRequest&) = delete;

    // Before sending: the answer may come at once.
    void Begin(float patienceSeconds = 15);
    // These two do nothing unless it waits, so that an answer to somebody else's request passes by.
    void End();
    void Refuse(CodedView why);

    bool IsWaiting() const { return m_timeout != nullptr; }
    // Until the next begins; else TEXT_ID_EMPTY.
    const CodedString& GetRefusal() const { return m_refusal; }

private:
    void Stop(CodedView refusal);

    const std::function<void()> m_onChange;
    CodedString m_refusal{TextEncodeId(TEXT_ID_EMPTY)};
    EventTimer m_timeout;
    FrameSubscription m_onCut;
};
