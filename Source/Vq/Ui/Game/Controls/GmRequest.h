// A request that waits for the game server's answer, as a member of the window that sends it. The window
// reads its state in its own Refresh, so a window that is made anew starts with its buttons enabled. On the
// interactive thread.
//
//     notify.On(BUY, CTL_BTN_NOTIFY_CLICKED, [&] {
//         m_purchase.Begin();
//         CharCliTransact(m_service, given, received);
//     });
//     msg.On(UI_MSG_VENDOR_TRANSACT_DONE, [&](ECharTransaction) { m_purchase.End(); });
//     msg.On(UI_MSG_VENDOR_TRANSACT_FAILED,
//            [&](const UiMerchantFailure& failure) { m_purchase.Refuse(GetText(failure.error)); });
//
//     void Refresh() {
//         FrameEnable(Child(BUY), !m_purchase.IsWaiting());
//         CtlTextSetCodedText(Child(REFUSAL), m_purchase.GetRefusal());
//     }
//     CGmRequest m_purchase{[this] { Refresh(); }};
//
// The request also ends when the connection is cut and, as a refusal, when no answer comes for some seconds.
#pragma once

#include "Engine/Event/Event.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/Text.h"

class CGmRequest {
public:
    // `onChange` is called after each change, and never by the constructor.
    explicit CGmRequest(std::function<void()> onChange) : m_onChange(std::move(onChange)) {}
    CGmRequest(const CGmRequest&) = delete;
    CGmRequest& operator=(const CGmRequest&) = delete;

    // To be called before sending, since the answer may come at once.
    void Begin(float patienceSeconds = 15);
    // End and Refuse do nothing unless the request waits, so that an answer to another window's request
    // passes by.
    void End();
    void Refuse(CodedView why);

    bool IsWaiting() const { return m_timeout != nullptr; }
    // The last refusal, until the next Begin; otherwise TEXT_ID_EMPTY.
    const CodedString& GetRefusal() const { return m_refusal; }

private:
    void Stop(CodedView refusal);

    const std::function<void()> m_onChange;
    CodedString m_refusal{TextEncodeId(TEXT_ID_EMPTY)};
    EventTimer m_timeout;
    FrameSubscription m_onCut;
};
