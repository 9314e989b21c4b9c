// A request to a server, from the dialog's point of view. While it runs the dialog is disabled and the player
// can cancel; a failure becomes an error box, which may send the request again. Then the dialog is enabled.
//
//     UiRequestStart(m_frame, DELETING, NET_EVENT_CHARACTER_DELETE, NET_TRANSACTION_CHARACTER_DELETE,
//                    [name] { NetGameClientCharacterDelete(name); });
//     notify.On(DELETING, UI_REQUEST_NOTIFY_SUCCEEDED<NetCharacterDeleteResult>,
//               [&](const NetCharacterDeleteResult& result) { RemoveCard(result.name); });
//
// The request is a child of the dialog, and ends with it. Destroying it stops the waiting, not the request.
#pragma once

#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"

// It ends in one of these two. The dialog is enabled by then, and may start the next one with the same code.
template <class Record = FrameNothing>
inline constexpr TFrameNotify<Record> UI_REQUEST_NOTIFY_SUCCEEDED{7};
inline constexpr TFrameNotify<uint32_t> UI_REQUEST_NOTIFY_GAVE_UP{8};  // with the result code; also a cancel

// Comes before the error box. The dialog may change the failure, or deal with it itself: then it gives up.
struct UiRequestFailure : UiFailure {
    bool showsBox = true;
};
inline constexpr TFrameNotify<FrameNothing, UiRequestFailure> UI_REQUEST_NOTIFY_FAILED{9};

struct UiRequestDesc {
    std::function<void()> send;
    // The answer still comes, with NET_ERR_CANCELED. Without this function Cancel gives up at once.
    std::function<void()> cancel = {};
    // Sees the network's events, and calls one of the two functions below when the answer is among them.
    std::function<void(FrameId request, const FrameMsgNet& net)> onNet = {};
};
// Replaces a child that has the code.
FrameId UiRequestStart(FrameId dialog, uint32_t childCode, UiRequestDesc desc);

// For answers that come another way, such as a broadcast. Both do nothing unless the request waits.
inline constexpr TFrameMsg<const FrameMsg*> UI_REQUEST_MSG_SUCCEED{84};
inline constexpr TFrameMsg<UiFailure> UI_REQUEST_MSG_FAIL{85};
template <class Record = FrameNothing>
void UiRequestSucceed(FrameId request, const Record& record = {}) {
    FrameNothing nothing;
    const FrameMsg content(UI_REQUEST_NOTIFY_SUCCEEDED<Record>.AsMsg(), record, nothing);
    FrameSendMsg(request, UI_REQUEST_MSG_SUCCEED, &content);
}
inline void UiRequestFail(FrameId request, const UiFailure& failure) {
    FrameSendMsg(request, UI_REQUEST_MSG_FAIL, failure);
}

// One of the network client's.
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
