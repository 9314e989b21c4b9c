// Notifications: a frame tells its own classes what happened to it and then, unless one has handled that, its
// parent, which knows its children by their codes.
//
//     inline constexpr TFrameNotify<int32_t> CTL_SLIDER_NOTIFY_CHANGED;
//     FrameNotify(m_frame, CTL_SLIDER_NOTIFY_CHANGED, m_value);
//     notify.On(VOLUME, CTL_SLIDER_NOTIFY_CHANGED, [&](int32_t value) { SetVolume(value); });    the parent
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"

template <class Data = FrameNothing, class Reply = FrameNothing>
struct TFrameNotify {
    constexpr explicit TFrameNotify(uint32_t engineNumber = 0) : msg(engineNumber) {}

    const TFrameMsg<Data, Reply> msg;
};

inline constexpr TFrameNotify<FrameNothing, bool> FRAME_NOTIFY_CLOSE{1};  // true refuses
inline constexpr TFrameNotify<> FRAME_NOTIFY_CREATED{2};
inline constexpr TFrameNotify<> FRAME_NOTIFY_DESTROYED{3};  // comes while the frame is still whole
inline constexpr TFrameNotify<> FRAME_NOTIFY_RESIZED{4};    // the size that it wants has changed

class FrameNotifyMsg {
public:
    FrameNotifyMsg(FrameId sender, uint32_t code, const FrameMsg& content)
        : frame(sender), childCode(code), m_content(content) {}

    const FrameId frame;
    const uint32_t childCode;

    FrameMsgId GetId() const { return m_content.GetId(); }
    template <class Data, class Reply>
    bool Is(const TFrameNotify<Data, Reply>& notification) const {
        return m_content.Is(notification.msg);
    }
    bool IsOfEngine() const { return GetId()->engineNumber; }
    const FrameMsg& GetContent() const { return m_content; }

    // As FrameMsg::On, for a notification of the child with that code,
    template <class Data, class Reply, class Function>
    bool On(uint32_t code, const TFrameNotify<Data, Reply>& notification, Function&& function) const {
        return code == childCode && On(notification, function);
    }
    // or of whichever child.
    template <class Data, class Reply, class Function>
    bool On(const TFrameNotify<Data, Reply>& notification, Function&& function) const {
        return m_content.On(notification.msg, function);
    }

    // In OnFrameNotifySelf: keeps it from the parent.
    void SetHandled() { m_isHandled = true; }
    bool IsHandled() const { return m_isHandled; }

private:
    const FrameMsg& m_content;
    bool m_isHandled = false;
};

// For the test driver: sees each notification before anybody gets it.
void IFrameSetNotifyObserver(std::function<void(const FrameNotifyMsg&)> observer);

// GetContent of a notification that came in can be passed on with this, as the frame's own.
void FrameNotify(FrameId frame, const FrameMsg& content);
template <class Data, class Reply>
auto FrameNotify(FrameId frame, const TFrameNotify<Data, Reply>& notification,
                 const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(notification.msg, data, [&](FrameMsg& content) { FrameNotify(frame, content); });
}
// With a reply that the caller has prepared.
template <class Data, class Reply>
void FrameNotify(FrameId frame, const TFrameNotify<Data, Reply>& notification,
                 const std::type_identity_t<Data>& data, std::type_identity_t<Reply>& reply) {
    FrameNotify(frame, FrameMsg(notification.msg, data, reply));
}
