#include "Engine/Frame/Msg/FrameMsg.h"

#include <unordered_map>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"

// Subscribers that have left stay in their channel while it broadcasts, so that its walks can go by index.
struct FrameChannel {
    TArray<std::unique_ptr<FrameSubscriber>> subscribers;
    size_t leftCount = 0;
    uint32_t broadcastDepth = 0;
};

struct FrameSubscriber {
    FrameChannel& channel;
    std::function<void(FrameMsg&)> function;
    bool hasLeft = false;
};

namespace {

// Never destroyed, since static objects may hold subscriptions.
std::unordered_map<FrameMsgId, FrameChannel>& GetChannels() {
    static auto& channels = *new std::unordered_map<FrameMsgId, FrameChannel>;
    return channels;
}

// Not for each one who leaves: a long list's rows all do so at once.
void Sweep(FrameChannel& channel) {
    if (channel.broadcastDepth || channel.leftCount * 2 <= channel.subscribers.Count()) return;
    channel.leftCount = 0;
    // What a function holds may end further subscriptions when it goes, so the channel is in order first.
    TArray<std::unique_ptr<FrameSubscriber>> all = std::exchange(channel.subscribers, {});
    for (auto& subscriber : all)
        if (!subscriber->hasLeft) channel.subscribers.Add(std::move(subscriber));
}

}  // namespace

FrameSubscription FrameSubscribe(FrameMsgId message, std::function<void(FrameMsg&)> function) {
    FrameChannel& channel = GetChannels()[message];
    channel.subscribers.Add(std::make_unique<FrameSubscriber>(channel, std::move(function)));
    return FrameSubscription(channel.subscribers.Top().get());
}

void FrameSubscriberClose::operator()(FrameSubscriber* subscriber) const {
    subscriber->hasLeft = true;
    ++subscriber->channel.leftCount;
    Sweep(subscriber->channel);
}

void IFrameBroadcast(FrameMsg& msg) {
    const auto found = GetChannels().find(msg.GetId());
    if (found == GetChannels().end()) return;
    FrameChannel& channel = found->second;
    ++channel.broadcastDepth;
    for (size_t i = 0, count = channel.subscribers.Count(); i < count; ++i)
        if (FrameSubscriber& subscriber = *channel.subscribers[i]; !subscriber.hasLeft)
            subscriber.function(msg);
    --channel.broadcastDepth;
    Sweep(channel);
}

void FrameBroadcastMsg(FrameMsg& msg) {
    ASSERT(!msg.IsOfEngine());
    msg.m_isBroadcast = true;
    IFrameBroadcast(msg);
}
