#include <limits>

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

bool HasAll(uint32_t flags, uint32_t mask) { return (flags & mask) == mask; }

// The few frames that may be hit, from the front. They are taken first, since their handlers may change the
// order.
void Collect(Coord2f point, float radius, CFrameWalk& candidates) {
    const std::span<Frame* const> frames = IFrameDrawGetOrder();
    const std::span<const RectF> areas = IFrameDrawGetHitAreas();
    const RectF reach = {point.x - radius, point.y - radius, point.x + radius, point.y + radius};
    for (size_t i = areas.size(); i-- > 0;) {
        const RectF& area = areas[i];
        if (!((area.x0 <= reach.x1) & (area.x1 >= reach.x0) & (area.y0 <= reach.y1) & (area.y1 >= reach.y0)))
            continue;
        candidates.Add(*frames[i]);
        if (frames[i]->HasStyle(FRAME_STYLE_MODAL)) return;
    }
}

uint32_t Ask(Frame& frame, Coord2f point, bool isInside) {
    uint32_t element = isInside ? FRAME_HIT_CLIENT : FRAME_HIT_NONE;
    const auto send = [&](const auto& message, const RectF& rect) {
        IFrameSend(frame, message, {point - IFrameRectGetCorner(rect), rect.Size()}, element);
    };
    send(FRAME_MSG_HIT_TEST, frame.rects.frame);
    if (element == FRAME_HIT_CLIENT) send(FRAME_MSG_HIT_TEST_CLIENT, frame.rects.client);
    return frame.isDead ? FRAME_HIT_NONE : element;
}

uint32_t Test(Frame& frame, Coord2f point) {
    if (!MathRectContains(IFrameRectVisibleArea(frame), point)) return FRAME_HIT_NONE;
    return Ask(frame, point, MathRectContains(frame.rects.frame, point));
}

Coord2f Clamp(Coord2f point, const RectF& rect) {
    return {std::max(std::min(point.x, rect.x1), rect.x0), std::max(std::min(point.y, rect.y1), rect.y0)};
}

}  // namespace

FrameHit IFrameHitTestPoint(Coord2f point, uint32_t mouseMask) {
    CFrameWalk candidates;
    Collect(point, 0, candidates);
    for (Frame& frame : candidates)
        if (HasAll(frame.mouseFlags, mouseMask))
            if (const uint32_t element = Test(frame, point)) return {&frame, element};
    return {};
}

FrameHit IFrameHitTestNearest(Coord2f point, float radius, uint32_t mouseMask) {
    CFrameWalk candidates;
    Collect(point, radius, candidates);
    FrameHit best;
    float bestDistanceSq = std::numeric_limits<float>::max();
    for (Frame& frame : candidates) {
        const RectF& rect = frame.rects.frame;
        const bool isBackground =
            best.frame && MathRectIntersect(rect, best.frame->rects.frame) == best.frame->rects.frame;
        if (isBackground || !HasAll(frame.mouseFlags, mouseMask)) continue;
        // What its parent cuts off takes no clicks, such as the lower half of a list's last row.
        const RectF visible = MathRectIntersect(rect, IFrameRectVisibleArea(frame));
        if (MathRectIsEmpty(visible)) continue;
        const Coord2f nearest = Clamp(point, visible);
        const float distanceSq = MathLengthSq(nearest - point);
        // A frame that is further away may still hold the point itself, beyond its rectangle. Asked about its
        // edge, it would take what isn't there.
        const uint32_t element =
            distanceSq <= radius * radius ? Ask(frame, nearest, true) : Test(frame, point);
        if (!element || distanceSq >= bestDistanceSq) continue;
        best = {&frame, element};
        bestDistanceSq = distanceSq;
    }
    return best.frame && !best.frame->isDead ? best : FrameHit{};
}

FrameHit IFrameHitTestTouch(Coord2f point, uint32_t touchMask, uint32_t mouseMask) {
    CFrameWalk candidates;
    Collect(point, 0, candidates);
    for (Frame& frame : candidates) {
        const bool takesTouch = HasAll(frame.touchFlags, touchMask);
        const bool takesMouse = mouseMask && HasAll(frame.mouseFlags, mouseMask);
        if (!takesTouch && !takesMouse) continue;
        if (const uint32_t element = Test(frame, point))
            return {&frame, takesMouse ? FRAME_HIT_NONE : element};
    }
    return {};
}
