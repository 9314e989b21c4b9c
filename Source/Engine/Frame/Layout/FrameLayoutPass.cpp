// Measuring, and the pass that turns the queued frames' placements into rectangles.
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// A round places all that were queued at its start, so each generation of the tree takes one. Frames that
// never settle wait for the next pass after this many.
constexpr int ROUNDS_MAX = 200;
constexpr float TOLERANCE = 0.1f;

using LayoutQueue = TList<Frame, &Frame::layoutLink>;
LayoutQueue s_queue;
uint32_t s_epoch = 0;

bool IsNear(float a, float b) { return std::abs(a - b) < TOLERANCE; }

struct Change {
    bool isChanged = false, isResized = false;
};
Change Store(RectF& stored, const RectF& rect) {
    if (IsNear(stored.x0, rect.x0) && IsNear(stored.y0, rect.y0) && IsNear(stored.x1, rect.x1) &&
        IsNear(stored.y1, rect.y1))
        return {};
    const bool isResized = !IsNear(stored.Width(), rect.Width()) || !IsNear(stored.Height(), rect.Height());
    stored = rect;
    return {true, isResized};
}

RectF MakeValid(const RectF& rect) {
    return {std::min(rect.x0, rect.x1), std::min(rect.y0, rect.y1), rect.x1, rect.y1};
}

Coord2f Max(Coord2f a, Coord2f b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

void InvalidateLayout(Frame& frame) {
    IFrameLayoutQueue(frame);
    IFrameStateChange(frame, FRAME_STATE_LAYOUT_DIRTY, 0);
}

// As far as placement and form say it.
Coord2f GetGivenSize(const Frame& frame, const RectF& placed) {
    Coord2f size = placed.Size();
    if (IFrameSizeHasGap(size))
        IFrameSizeFill(size, IFrameFormGetSize(frame, IFrameRectGetParentSize(frame)));
    return size;
}

void InvalidateSize(Frame& frame) {
    if (frame.isDead) return;
    IFrameLayoutTellParent(frame);
    IFrameNotify(frame, FRAME_NOTIFY_RESIZED);
    if (IFrameSizeHasGap(GetGivenSize(frame, IFrameRectFromPlacement(frame)))) IFrameLayoutQueue(frame);
}

// Positions in the parent's coordinates.
std::optional<Coord2f> GetFormPosition(const Frame& frame, Coord2f size) {
    const RectF& parent = frame.parent->rects.client;
    const std::optional<Coord2f> fromTop =
        IFrameFormGetPosition(frame, {parent.x0, FrameGetScreenSize().y - parent.y1}, parent.Size(), size);
    if (!fromTop) return {};
    return Coord2f{fromTop->x, parent.Height() - fromTop->y - size.y};
}
Coord2f GetDesiredPosition(const Frame& frame, const RectF& placed, Coord2f size) {
    const uint32_t flags = frame.rects.placement.flags;
    if (flags & FRAME_PLACE_FORM) return GetFormPosition(frame, size).value_or(Coord2f{});
    const bool hangsDown = flags & FRAME_PLACE_TOP && placed.Height() == 0;
    return {placed.x0, hangsDown ? placed.y0 - size.y : placed.y0};
}

RectF GetDesiredRect(Frame& frame) {
    const Coord2f screen = FrameGetScreenSize();
    if (!frame.parent) return RectF::At({}, screen);
    const FrameRects& parent = frame.parent->rects;
    if (frame.HasStyle(FRAME_STYLE_FILL_PARENT)) return parent.client;

    const RectF placed = IFrameRectFromPlacement(frame);
    Coord2f size = GetGivenSize(frame, placed);
    if (IFrameSizeHasGap(size)) {
        Coord2f available = size;
        IFrameSizeFill(available, screen);
        IFrameSizeFill(size, IFrameMeasure(frame, available));
    }
    size = Max(size, IFrameRectGetDefaultSize(frame));

    if (frame.HasStyle(FRAME_STYLE_MODAL) && frame.HasStyle(FRAME_STYLE_POPUP))
        return RectF::At((screen - size) * 0.5f, size);
    const Coord2f origin = IFrameRectGetCorner(parent.client) + parent.scrollOffset;
    return RectF::At(origin + GetDesiredPosition(frame, placed, size), size);
}

RectF KeepOnScreen(const RectF& rect) {
    const Coord2f screen = FrameGetScreenSize();
    const auto getShift = [](float low, float high, float end) {
        return low < 0 ? -low : std::min(end - high, 0.0f);
    };
    const Coord2f shift = {getShift(rect.x0, rect.x1, screen.x), getShift(rect.y0, rect.y1, screen.y)};
    return MathRectIntersect(IFrameRectMove(rect, shift), RectF::At({}, screen));
}

RectF GetClip(const Frame& frame) {
    if (frame.parent && (frame.HasStyle(FRAME_STYLE_RENDER_3D) || frame.HasState(FRAME_STATE_SCROLLED)))
        return MakeValid(MathRectIntersect(frame.rects.client, frame.parent->rects.clip));
    return frame.parent && !frame.IsFloating() ? frame.parent->rects.clip
                                               : RectF::At({}, FrameGetScreenSize());
}

void Solve(Frame& frame, const RectF& desired) {
    ASSERT(MathRectIsValid(desired));
    FrameRects& rects = frame.rects;
    const Change outer =
        Store(rects.frame, frame.HasStyle(FRAME_STYLE_POPUP) ? KeepOnScreen(desired) : desired);
    if (outer.isChanged) IFrameDrawUpdateHitArea(frame);
    IFrameStateSet(frame, FRAME_STATE_CLIPPED, !MathRectOverlap(rects.frame, IFrameRectVisibleArea(frame)));

    const FrameInsets insets = IFrameSend(frame, FRAME_MSG_GET_INSETS);
    if (frame.isDead) return;
    const Change client =
        Store(rects.client, MakeValid({rects.frame.x0 + insets.left, rects.frame.y0 + insets.bottom,
                                       rects.frame.x1 - insets.right, rects.frame.y1 - insets.top}));
    const Change clip = Store(rects.clip, GetClip(frame));
    if (clip.isChanged) IFrameDrawInvalidateCommands();
    if (outer.isResized || client.isResized)
        IFrameContentInvalidate(frame, FRAME_CONTENT_ALL);
    else
        IFrameContentOnMove(frame);

    const bool wasPlaced = frame.HasState(FRAME_STATE_PLACED);
    if (client.isChanged || clip.isChanged || !wasPlaced)
        for (Frame& child : frame.children) IFrameLayoutQueue(child);
    if (client.isResized || frame.HasState(FRAME_STATE_LAYOUT_DIRTY)) {
        IFrameStateChange(frame, 0, FRAME_STATE_LAYOUT_DIRTY);
        IFrameSend(frame, FRAME_MSG_LAYOUT, {rects.client.Size(), IFrameRectGetLocal(rects)});
    }
    if (frame.parent && (outer.isChanged || !wasPlaced)) {
        const RectF& parent = frame.parent->rects.client;
        IFrameSend(frame, FRAME_MSG_RECT_CHANGED,
                   {IFrameRectGetCorner(rects.frame) - IFrameRectGetCorner(parent), rects.frame.Size(),
                    parent.Size()});
    }
}

void Place(Frame& frame) {
    // A parent queues its children when it is placed.
    if (frame.parent && !frame.parent->HasState(FRAME_STATE_PLACED)) return;
    const RectF desired = GetDesiredRect(frame);
    if (!frame.isDead) Solve(frame, desired);
    if (!frame.isDead && !frame.anchors.IsEmpty()) IFrameAnchorsPlace(frame);
    IFrameStateChange(frame, FRAME_STATE_PLACED, 0);
}

void Forget(Frame& frame) {
    frame.state &= ~FRAME_STATE_PLACED;
    frame.rects.frame = frame.rects.client = frame.rects.clip = {};
    frame.layoutLink.Unlink();
    for (Frame& child : frame.children) Forget(child);
}

}  // namespace

Coord2f IFrameMeasure(Frame& frame, Coord2f available) {
    if (available.x <= 0) available.x = FRAME_LENGTH_UNBOUNDED;
    if (available.y <= 0) available.y = FRAME_LENGTH_UNBOUNDED;
    const FrameInsets insets = IFrameSend(frame, FRAME_MSG_GET_INSETS);
    const Coord2f border = {insets.left + insets.right, insets.bottom + insets.top};
    const Coord2f client = Max(Max(available, IFrameRectGetDefaultSize(frame)) - border, {0, 0});

    Coord2f desired = IFrameSend(frame, FRAME_MSG_MEASURE, client);
    if (IFrameSizeHasGap(desired)) {
        const Coord2f form = IFrameFormGetDefaultSize(frame);
        IFrameSizeFill(desired, {std::min(form.x, client.x), std::min(form.y, client.y)});
    }
    if (IFrameSizeHasGap(desired) && !frame.anchors.IsEmpty())
        IFrameSizeFill(desired, IFrameAnchorsMeasure(frame, client));
    return frame.isDead ? Coord2f{} : desired + border;
}

void IFrameLayoutQueue(Frame& frame) {
    if (!frame.isDead) s_queue.LinkTail(frame);
}

void IFrameLayoutTellParent(const Frame& frame) {
    if (!frame.parent) return;
    if (frame.HasStyle(FRAME_STYLE_PARENT_SIZE)) InvalidateSize(*frame.parent);
    if (frame.HasStyle(FRAME_STYLE_PARENT_LAYOUT)) InvalidateLayout(*frame.parent);
}

// Each frame queues its children when it is placed anew, so the root is enough.
void IFrameRelayoutAll() {
    ++s_epoch;
    Forget(IFrameGetRoot());
    IFrameLayoutQueue(IFrameGetRoot());
    IFrameDrawInvalidateOrder();
}

void IFrameLayoutPass() {
    LayoutQueue current;
    for (int round = 0; round < ROUNDS_MAX && !s_queue.IsEmpty(); ++round) {
        current.TakeAll(s_queue);
        while (Frame* frame = current.Head()) {
            frame->layoutLink.Unlink();
            Place(*frame);
        }
    }
    if (const Frame* restless = s_queue.Head())
        LogPrintfThrottled(LOG_ERROR, "Frame: The layout of '%s' never settles", FrameGetPath(restless->id));
}

Coord2f FrameMeasure(FrameId frameId, Coord2f available) {
    Frame* frame = IFrameGet(frameId);
    return frame ? IFrameMeasure(*frame, available) : Coord2f{};
}

uint32_t FrameGetLayoutEpoch() { return s_epoch; }

void FrameInvalidateSize(FrameId frameId) {
    if (Frame* frame = IFrameGet(frameId)) InvalidateSize(*frame);
}

void FrameInvalidateLayout(FrameId frameId) {
    if (Frame* frame = IFrameGet(frameId)) InvalidateLayout(*frame);
}
