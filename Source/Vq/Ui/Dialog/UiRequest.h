// Sends a request from a dialog, and waits for the answer. Meanwhile the dialog is disabled, and the player
// can cancel. A failure opens an error box, which may offer to send the request again. Afterwards the dialog
// is enabled.
//
//     UiRequestStart(m_frame, DELETING, NET_EVENT_CHARACTER_DELETE, NET_TRANSACTION_CHARACTER_DELETE,
//                    [name] { NetGameClientCharacterDelete(name); });
//     notify.On(DELETING, UI_REQUEST_NOTIFY_SUCCEEDED<NetCharacterDeleteResult>,
//               [&](const NetCharacterDeleteResult& result) { RemoveCard(result.name); });
//
// The request is a child of the dialog, and ends with it. Destroying the child ends the waiting, but doesn't
// take the request back.
#pragma once

#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"

// A request ends with one of these two notifications. The dialog is enabled by then, and may start another
// request with the same code.
template <class Record = FrameNothing>
inline constexpr TFrameNotify<Record> UI_REQUEST_NOTIFY_SUCCEEDED;
inline constexpr TFrameNotify<uint32_t> UI_REQUEST_NOTIFY_GAVE_UP;  // the error code, also after a cancel

// Comes before the error box. The dialog may change the failure, or suppress the box; the request then gives
// up.
struct UiRequestFailure : UiFailure {
    bool showsBox = true;
};
inline constexpr TFrameNotify<FrameNothing, UiRequestFailure> UI_REQUEST_NOTIFY_FAILED;

struct UiRequestDesc {
    std::function<void()> send;
    // Cancels the request, whose answer is then NET_ERR_CANCELED. Without this function Cancel gives up at
    // once.
    std::function<void()> cancel = {};
    // Receives the network's events. It calls UiRequestSucceed or UiRequestFail when one of them is the
    // answer.
    std::function<void(FrameId request, const FrameMsgNet& net)> onNet = {};
};
// Replaces an existing child with the code.
FrameId UiRequestStart(FrameId dialog, uint32_t childCode, UiRequestDesc desc);

// For answers that come in another way, such as a broadcast. Both functions do nothing unless the request
// waits.
inline constexpr TFrameMsg<const FrameMsg*> UI_REQUEST_MSG_SUCCEED;
inline constexpr TFrameMsg<UiFailure> UI_REQUEST_MSG_FAIL;
template <class Record = FrameNothing>
void UiRequestSucceed(FrameId request, const Record& record = {}) {
    FrameNothing nothing;
    const FrameMsg content(UI_REQUEST_NOTIFY_SUCCEEDED<Record>.msg, record, nothing);
    FrameSendMsg(request, UI_REQUEST_MSG_SUCCEED, &content);
}
inline void UiRequestFail(FrameId request, const UiFailure& failure) {
    FrameSendMsg(request, UI_REQUEST_MSG_FAIL, failure);
}

// A request of the network client (NetGameClient.h).
template <class Record>
FrameId UiRequestStart(FrameId dialog, uint32_t childCode, TEventMessage<Record> answer, ENetTransaction kind,
                       std::function<void()> send) {
    const auto onNet = [answer](FrameId request, const FrameMsgNet& net) {
        net.On(answer, [&](const Record& record) {
            record.result ? UiRequestFail(request, UiFailureOf(answer, record))
                          : UiRequestSucceed(request, record);
        });
    };
    return UiRequestStart(dialog, childCode, {std::move(send), [kind] { NetGameClientCancel(kind); }, onNet});
}
