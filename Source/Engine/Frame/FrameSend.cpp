// Messages, notifications and subscriptions of a frame, and changes to its classes.
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrame.h"

void FrameSendMsg(FrameId frameId, FrameMsg& msg) {
    ASSERT(!msg.IsOfEngine());
    if (Frame* frame = IFrameGet(frameId)) frame->chain.Send(msg);
}

static std::function<void(const FrameNotifyMsg&)> s_notifyObserver;

void IFrameSetNotifyObserver(std::function<void(const FrameNotifyMsg&)> observer) {
    s_notifyObserver = std::move(observer);
}

void IFrameNotify(Frame& frame, const FrameMsg& content) {
    if (!frame.parent) return;
    FrameNotifyMsg notify(frame.id, frame.childCode, content);
    if (s_notifyObserver) s_notifyObserver(notify);
    IFrameSend(frame, FRAME_MSG_NOTIFY_SELF, {}, notify);
    if (!frame.isDead && !notify.IsHandled()) IFrameSend(*frame.parent, FRAME_MSG_NOTIFY, {}, notify);
}

void FrameNotify(FrameId frameId, const FrameMsg& content) {
    ASSERT(!content.IsOfEngine());
    if (Frame* frame = IFrameGet(frameId)) IFrameNotify(*frame, content);
}

void FrameRegisterMsg(FrameId frameId, FrameMsgId message) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    for (const auto& [id, subscription] : frame->subscriptions)
        if (id == message) return;
    frame->subscriptions.Emplace(message,
                                 FrameSubscribe(message, [frame](FrameMsg& msg) { frame->chain.Send(msg); }));
}

void FrameUnregisterMsg(FrameId frameId, FrameMsgId message) {
    if (Frame* frame = IFrameGet(frameId))
        frame->subscriptions.RemoveIf([&](const auto& entry) { return entry.first == message; });
}

uint32_t FrameAddClass(FrameId frameId, const FrameRecipe& recipe) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return 0;
    const uint32_t index = frame->chain.Add(recipe);
    IFrameDrawUpdateHitArea(*frame);
    return index;
}

void FrameSetClass(FrameId frameId, uint32_t index, const FrameRecipe& recipe) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->chain.Replace(index, recipe);
    IFrameDrawUpdateHitArea(*frame);
}

void FrameRemoveClass(FrameId frameId, uint32_t index) {
    if (Frame* frame = IFrameGet(frameId)) frame->chain.Remove(index);
}

void FrameSetClassFlags(FrameId frameId, const FrameProc& proc, uint32_t set, uint32_t clear) {
    if (Frame* frame = IFrameGet(frameId)) frame->chain.SetFlags(proc, set, clear);
}

bool FrameHasClass(FrameId frameId, const FrameProc& proc) {
    const Frame* frame = IFrameGet(frameId);
    return frame && frame->chain.Has(proc);
}
