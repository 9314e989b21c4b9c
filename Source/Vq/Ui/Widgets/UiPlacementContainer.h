// Two containers for the game view's pop-ups. Both let the mouse through. On the interactive thread.
//
//     const FrameId hints = Create(HINTS, UiFrameQueueProc({.order = 1}), 0, u"Hint");
//     UiFrameQueueAdd(hints, {HintProc(text), hintId});
//     FrameNotify(m_frame, UI_QUEUED_NOTIFY_FINISHED);                    the hint, when it has been read
#pragma once

#include "Engine/Frame/FrameClass.h"

// The placement container aligns its children towards the screen edges that it is nearest to.

extern const TFrameProc<> UiPlacementContainerProc;

struct UiContainerItem {
    FrameRecipe recipe;
    uint32_t childCode = 0;
    uint32_t styles = 0;
};
FrameId UiPlacementContainerAdd(FrameId container, const UiContainerItem& item);

// The queue is a placement container that shows its children one after another. Among all queues only one
// child is active at a time: the oldest in the queues of the highest order.

struct UiFrameQueueDesc {
    uint32_t order = 0;
    bool isPrivate = false;  // takes no turns with other queues
};
extern const TFrameProc<UiFrameQueueDesc> UiFrameQueueProc;
constexpr uint32_t UI_FRAME_QUEUE_STYLE_END_WHEN_EMPTY = 0x1000;

inline constexpr TFrameMsg<uint32_t> UI_FRAME_QUEUE_MSG_DEQUEUE;  // a hidden child is destroyed
inline constexpr TFrameMsg<UiContainerItem, FrameId> UI_FRAME_QUEUE_MSG_ENQUEUE;
// The queue stores the turn in a child's user data. If that is UI_QUEUED_LATER after the child's creation,
// the child waits until it notifies UI_QUEUED_NOTIFY_AGAIN.
constexpr uint32_t UI_QUEUED_LATER = UINT32_MAX;
inline FrameId UiFrameQueueAdd(FrameId queue, const UiContainerItem& item) {
    return FrameSendMsg(queue, UI_FRAME_QUEUE_MSG_ENQUEUE, item);
}

inline FrameId UiFrameQueueGetItem(FrameId queue, uint32_t childCode) {
    return FrameGetChild(queue, childCode);
}

// Messages to a queued child
inline constexpr TFrameMsg<> UI_QUEUED_MSG_ACTIVATED;
inline constexpr TFrameMsg<FrameNothing, bool> UI_QUEUED_MSG_DEQUEUED;  // the reply, true at first, hides it
inline constexpr TFrameMsg<> UI_QUEUED_MSG_OTHER_WAITS;
// Notifications from a queued child
inline constexpr TFrameNotify<> UI_QUEUED_NOTIFY_FINISHED;
inline constexpr TFrameNotify<> UI_QUEUED_NOTIFY_YIELD;  // lets the next child come, but stays visible
inline constexpr TFrameNotify<> UI_QUEUED_NOTIFY_HIDE;   // hides the child, but keeps its turn
inline constexpr TFrameNotify<> UI_QUEUED_NOTIFY_AGAIN;
inline constexpr TFrameNotify<FrameNothing, bool> UI_QUEUED_NOTIFY_IS_ACTIVE;
inline constexpr TFrameNotify<FrameNothing, bool> UI_QUEUED_NOTIFY_IS_SIBLING_QUEUED;
