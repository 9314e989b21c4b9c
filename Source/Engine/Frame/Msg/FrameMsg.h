// Messages to frames, and broadcasts to all who subscribed. A message is a constant with a number, a data
// type and a reply type, in the header of whoever owns it:
//
//     inline constexpr TFrameMsg<UiFriendResult> UI_MSG_FRIEND_RESULT{UI_MSG_FIRST + 0x2C};
//     FrameBroadcastMsg(UI_MSG_FRIEND_RESULT, {name, code});
//     msg.On(UI_MSG_FRIEND_RESULT, [&](const UiFriendResult& result) { Show(result); });      in OnMessage
//
// Nothing is stored: data and reply live as long as the call. Broadcasts need neither a device nor a running
// frame engine. On the interactive thread.
#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "Base/Rtl/Assert.h"
#include "Engine/Frame/Msg/FrameId.h"

// Below are the engine's; each kind of control counts its own from here.
constexpr uint32_t FRAME_MSG_EX = 84;
constexpr uint32_t UI_MSG_FIRST = 0x1000'0000;          // the game's broadcasts
constexpr uint32_t UI_MSG_PRIVATE_FIRST = 0x2000'0000;  // those within one screen

struct FrameNothing {};

template <class DataType = FrameNothing, class ReplyType = FrameNothing>
struct TFrameMsg {
    using Data = DataType;
    using Reply = ReplyType;
    uint32_t id;
};

// A message on its way. It can be passed on unopened.
class FrameMsg {
public:
    template <class Data, class Reply>
    FrameMsg(TFrameMsg<Data, Reply> message, const std::type_identity_t<Data>& data,
             std::type_identity_t<Reply>& reply)
        : m_id(message.id), m_types(&s_types<Data, Reply>), m_data(&data), m_reply(&reply) {}
    FrameMsg(const FrameMsg&) = delete;
    FrameMsg& operator=(const FrameMsg&) = delete;

    uint32_t GetId() const { return m_id; }
    // Kinds of controls reuse numbers, so the types must agree too.
    template <class Data, class Reply>
    bool Is(TFrameMsg<Data, Reply> message) const {
        return m_id == message.id && m_types == &s_types<Data, Reply>;
    }

    // Calls the function if this is that message, and tells whether it did. The function takes nothing,
    // (const Data&), (const Data&, Reply&) or, where there is no data, (Reply&).
    template <class Data, class Reply, class Function>
    bool On(TFrameMsg<Data, Reply> message, Function&& function) const {
        if (m_id != message.id) return false;
        if (!Is(message)) {
            m_metOtherTypes = true;
            return false;
        }
        m_wasOpened = true;
        const Data& data = *static_cast<const Data*>(m_data);
        Reply& reply = *static_cast<Reply*>(m_reply);
        if constexpr (std::is_invocable_v<Function&>)
            function();
        else if constexpr (std::is_invocable_v<Function&, const Data&, Reply&>)
            function(data, reply);
        else if constexpr (std::is_same_v<Data, FrameNothing>)
            function(reply);
        else
            function(data);
        return true;
    }

    // Whether all who asked for its number expected other types: it was probably sent to the wrong kind.
    bool WasMisunderstood() const { return m_metOtherTypes && !m_wasOpened; }

private:
    // Only the address counts.
    template <class Data, class Reply>
    static inline char s_types;

    uint32_t m_id;
    mutable bool m_wasOpened = false;
    mutable bool m_metOtherTypes = false;
    const char* m_types;
    const void* m_data;
    void* m_reply;
};

// Hands a message to a function that sends it, with a reply that starts as zeros, and returns that reply.
template <class Data, class Reply, class Send>
auto FrameMsgAsk(TFrameMsg<Data, Reply> message, const Data& data, Send&& send) {
    Reply reply{};
    FrameMsg msg(message, data, reply);
    send(msg);
    if constexpr (!std::is_same_v<Reply, FrameNothing>) return reply;
}

// Reaches the subscribers in the order in which they came, also from inside another broadcast. Who subscribes
// meanwhile gets the next one; who leaves before his turn gets nothing. All share one reply.
void FrameBroadcastMsg(FrameMsg& msg);
template <class Data, class Reply>
auto FrameBroadcastMsg(TFrameMsg<Data, Reply> message, const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [](FrameMsg& msg) { FrameBroadcastMsg(msg); });
}
// With a reply that the caller has prepared.
template <class Data, class Reply>
void FrameBroadcastMsg(TFrameMsg<Data, Reply> message, const std::type_identity_t<Data>& data,
                       std::type_identity_t<Reply>& reply) {
    FrameMsg msg(message, data, reply);
    FrameBroadcastMsg(msg);
}

// A subscription, which ends when this goes; also from inside its own function.
struct FrameSubscriber;
struct FrameSubscriberClose {
    void operator()(FrameSubscriber* subscriber) const;
};
using FrameSubscription = std::unique_ptr<FrameSubscriber, FrameSubscriberClose>;

// For what is no frame, such as a test of a module that broadcasts. Frames have FrameRegisterMsg.
[[nodiscard]] FrameSubscription FrameSubscribe(uint32_t messageId, std::function<void(FrameMsg&)> function);
template <class Data, class Reply, class Function>
[[nodiscard]] FrameSubscription FrameSubscribe(TFrameMsg<Data, Reply> message, Function function) {
    return FrameSubscribe(message.id, [=](FrameMsg& msg) mutable { msg.On(message, function); });
}

// For the engine alone: the same for its own messages.
void IFrameBroadcast(FrameMsg& msg);
template <class Data, class Reply>
auto IFrameBroadcast(TFrameMsg<Data, Reply> message, const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [](FrameMsg& msg) { IFrameBroadcast(msg); });
}
// Logs a message that was misunderstood.
void IFrameMsgReportTypes(const FrameMsg& msg);
