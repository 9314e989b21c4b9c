// Messages to frames, and broadcasts to all who subscribed. A message is a constant with a data type and a
// reply type, in the header of whoever owns it:
//
//     inline constexpr TFrameMsg<UiFriendResult> UI_MSG_FRIEND_RESULT;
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

struct FrameNothing {};

// A message is known by its declaration, so it has no copies. Lists of messages with different types hold
// ids: {&UI_MSG_GOLD_CHANGED, &UI_MSG_ITEM_CHANGED}.
struct FrameMsgBase {
    // Only the engine numbers its own. CFrameClass finds its handlers by them, and two equal ones there don't
    // compile.
    constexpr explicit FrameMsgBase(uint32_t itsEngineNumber = 0) : engineNumber(itsEngineNumber) {}
    FrameMsgBase(const FrameMsgBase&) = delete;
    FrameMsgBase& operator=(const FrameMsgBase&) = delete;

    const uint32_t engineNumber;
};
using FrameMsgId = const FrameMsgBase*;

template <class DataType = FrameNothing, class ReplyType = FrameNothing>
struct TFrameMsg : FrameMsgBase {
    using Data = DataType;
    using Reply = ReplyType;
    using FrameMsgBase::FrameMsgBase;
};

// A message on its way. It can be passed on unopened.
class FrameMsg {
public:
    template <class Data, class Reply>
    FrameMsg(const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data,
             std::type_identity_t<Reply>& reply)
        : m_id(&message), m_data(&data), m_reply(&reply) {}
    FrameMsg(const FrameMsg&) = delete;
    FrameMsg& operator=(const FrameMsg&) = delete;

    FrameMsgId GetId() const { return m_id; }
    const void* GetData() const { return m_data; }  // for who knows its type otherwise
    bool Is(const FrameMsgBase& message) const { return m_id == &message; }
    bool IsOfEngine() const { return m_id->engineNumber; }
    bool IsBroadcast() const { return m_isBroadcast; }

    // Calls the function if this is that message, and tells whether it did. The function takes nothing,
    // (const Data&), (const Data&, Reply&) or, where there is no data, (Reply&).
    template <class Data, class Reply, class Function>
    bool On(const TFrameMsg<Data, Reply>& message, Function&& function) const {
        if (m_id != &message) return false;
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

private:
    friend void FrameBroadcastMsg(FrameMsg& msg);

    FrameMsgId m_id;
    bool m_isBroadcast = false;
    const void* m_data;
    void* m_reply;
};

// Hands a message to a function that sends it, with a reply that starts as zeros, and returns that reply.
template <class Data, class Reply, class Send>
auto FrameMsgAsk(const TFrameMsg<Data, Reply>& message, const Data& data, Send&& send) {
    Reply reply{};
    FrameMsg msg(message, data, reply);
    send(msg);
    if constexpr (!std::is_same_v<Reply, FrameNothing>) return reply;
}

// Reaches the subscribers in the order in which they came, also from inside another broadcast. Who subscribes
// meanwhile gets the next one; who leaves before his turn gets nothing. All share one reply.
void FrameBroadcastMsg(FrameMsg& msg);
template <class Data, class Reply>
auto FrameBroadcastMsg(const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [](FrameMsg& msg) { FrameBroadcastMsg(msg); });
}
// With a reply that the caller has prepared.
template <class Data, class Reply>
void FrameBroadcastMsg(const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data,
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
[[nodiscard]] FrameSubscription FrameSubscribe(FrameMsgId message, std::function<void(FrameMsg&)> function);
template <class Data, class Reply, class Function>
[[nodiscard]] FrameSubscription FrameSubscribe(const TFrameMsg<Data, Reply>& message, Function function) {
    return FrameSubscribe(&message,
                          [&message, function](FrameMsg& msg) mutable { msg.On(message, function); });
}

// For the engine alone: the same for its own messages.
void IFrameBroadcast(FrameMsg& msg);
template <class Data, class Reply>
auto IFrameBroadcast(const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [](FrameMsg& msg) { IFrameBroadcast(msg); });
}
