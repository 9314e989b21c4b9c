#include "Vq/Ui/Widgets/UiPlacementContainer.h"

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Common/UiCommon.h"

namespace {

class CPlacementContainer final : public CFrameClass {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }

    void OnFrameRect(const FrameMsgRectChanged& changed) override {
        const Coord2f end = changed.position + changed.size;
        const uint32_t anchors = UiGetPlacementAnchors({changed.position.x, changed.position.y, end.x, end.y},
                                                       changed.parentSize, true);
        if (std::exchange(m_anchors, anchors) != anchors) FrameInvalidateLayout(m_frame);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (const FrameId child : CtlGetChildren(m_frame)) {
            const Coord2f size = FrameMeasure(child, layout.size), room = layout.size - size;
            FrameSetPosSize(child,
                            {room.x * GetShare(FRAME_PLACE_LEFT, FRAME_PLACE_RIGHT),
                             room.y * GetShare(FRAME_PLACE_BOTTOM, FRAME_PLACE_TOP)},
                            size);
        }
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }

private:
    // The share of the free room that lies before the child.
    float GetShare(uint32_t low, uint32_t high) const {
        return m_anchors & low ? 0 : m_anchors & high ? 1 : 0.5f;
    }

    uint32_t m_anchors = 0;
};

std::optional<uint32_t> GetOrdinal(FrameId child) {
    const uint32_t* ordinal = FrameGetUserValue(child).Get<uint32_t>();
    return ordinal && *ordinal != UI_QUEUED_LATER ? std::optional(*ordinal) : std::nullopt;
}

// The first queued sibling, beginning with the child itself.
FrameId FindQueued(FrameId child) {
    while (child && !GetOrdinal(child)) child = CtlGetNextSibling(child);
    return child;
}

struct FrameQueueGroup {
    struct Queue {
        FrameId frame;
        uint32_t order;
    };

    void Enqueue(FrameId child) {
        counter = (counter + 1) % UI_QUEUED_LATER;
        FrameSetUserData(child, counter);
        FrameSetOrder(child, FRAME_ORDER_BEFORE);
    }

    void ActivateNext() {
        active = {};
        uint32_t activeOrder = 0;
        for (const auto [queue, order] : queues) {
            if (active && order != activeOrder) break;
            if (FrameIsDestroying(queue)) continue;
            const FrameId first = FindQueued(FrameGetRelative(queue, FRAME_REL_FIRST_CHILD));
            if (!first || (active && GetOrdinal(active) <= GetOrdinal(first))) continue;
            active = first;
            activeOrder = order;
        }
        if (!active) return;
        const FrameId child = active, queue = FrameGetParent(child);
        FrameShow(child, true);
        FrameSendMsg(child, UI_QUEUED_MSG_ACTIVATED);
        FrameBroadcastMsg(UI_MSG_QUEUED_FRAME_SHOWN, true);
        FrameInvalidateSize(queue);
        FrameInvalidateLayout(queue);
    }

    TArray<Queue> queues;  // the highest order first
    FrameId active;
    uint32_t counter = 0;
};

class CFrameQueue final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiPlacementContainerProc(); }

    void OnFrameCreate(const UiFrameQueueDesc& desc) {
        if (!desc.isPrivate) m_group = &FrameGetShared<FrameQueueGroup>();
        TArray<FrameQueueGroup::Queue>& queues = m_group->queues;
        if (queues.IsEmpty()) m_group->counter = 0;
        const auto higher =
            std::ranges::count_if(queues, [&](const auto& each) { return each.order > desc.order; });
        queues.Insert(static_cast<size_t>(higher), {m_frame, desc.order});
    }

    void OnFrameDestroy() override {
        m_group->queues.RemoveIf([&](const auto& queue) { return queue.frame == m_frame; });
        if (m_group->active && !FrameIsValid(m_group->active)) m_group->ActivateNext();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const FrameId child = notify.frame;
        notify.On(FRAME_NOTIFY_DESTROYED, [&] {
            Dequeue(child, true);
            const bool isLast = !CtlGetPrevSibling(child);
            if (isLast && HasStyle(UI_FRAME_QUEUE_STYLE_END_WHEN_EMPTY)) FrameDestroy(m_frame);
        });
        notify.On(UI_QUEUED_NOTIFY_FINISHED, [&] { Dequeue(child, true); });
        notify.On(UI_QUEUED_NOTIFY_YIELD, [&] { Dequeue(child, false); });
        notify.On(UI_QUEUED_NOTIFY_HIDE, [&] { Hide(child); });
        notify.On(UI_QUEUED_NOTIFY_AGAIN, [&] {
            if (child == m_group->active || GetOrdinal(child)) return;
            m_group->Enqueue(child);
            if (!m_group->active) m_group->ActivateNext();
        });
        notify.On(UI_QUEUED_NOTIFY_IS_ACTIVE, [&](bool& isActive) { isActive = child == m_group->active; });
        notify.On(UI_QUEUED_NOTIFY_IS_SIBLING_QUEUED,
                  [&](bool& isQueued) { isQueued = bool(FindQueued(CtlGetNextSibling(child))); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_FRAME_QUEUE_MSG_ENQUEUE,
               [&](const UiContainerItem& item, FrameId& child) { child = Add(item); });
        msg.On(UI_FRAME_QUEUE_MSG_DEQUEUE, [&](uint32_t childCode) { Remove(Child(childCode)); });
    }

private:
    FrameId Add(const UiContainerItem& item) {
        const FrameId child = UiPlacementContainerAdd(m_frame, item);
        FrameShow(child, false);
        if (FrameGetUserData<uint32_t>(child) == UI_QUEUED_LATER) return child;
        m_group->Enqueue(child);
        if (!m_group->active)
            m_group->ActivateNext();
        else if (FrameGetParent(m_group->active) == m_frame)
            FrameSendMsg(m_group->active, UI_QUEUED_MSG_OTHER_WAITS);
        return child;
    }

    void Remove(FrameId child) {
        if (!child || !FrameIsShown(child)) return FrameDestroy(child);
        if (!GetOrdinal(child)) return;
        bool hides = true;
        FrameSendMsg(child, UI_QUEUED_MSG_DEQUEUED, {}, hides);
        Dequeue(child, hides);
    }

    void Dequeue(FrameId child, bool hides) {
        FrameSetUserData(child, UI_QUEUED_LATER);
        FrameSetOrder(child, FRAME_ORDER_BEFORE);
        if (hides) Hide(child);
        if (child == m_group->active) m_group->ActivateNext();
    }

    static void Hide(FrameId child) {
        if (!FrameIsShown(child)) return;
        FrameShow(child, false);
        FrameBroadcastMsg(UI_MSG_QUEUED_FRAME_SHOWN, false);
    }

    FrameQueueGroup m_private;
    FrameQueueGroup* m_group = &m_private;
};

}  // namespace

constinit const TFrameProc<> UiPlacementContainerProc =
    FrameProcOf<CPlacementContainer>("UiPlacementContainer");
constinit const TFrameProc<UiFrameQueueDesc> UiFrameQueueProc = FrameProcOf<CFrameQueue>("UiFrameQueue");

FrameId UiPlacementContainerAdd(FrameId container, const UiContainerItem& item) {
    return FrameCreate(container, item.styles | FRAME_STYLE_MEASURED, item.childCode, item.recipe);
}
