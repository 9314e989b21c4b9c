// Placements: what callers say of a frame's place, and what they can ask.
#include "Engine/Frame/Layout/FrameRect.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

struct Range {
    float low, high;
};

// One axis of a placement; the low end is the left or the bottom.
struct Axis {
    float& low;
    float& high;
    bool followsLow, followsHigh;

    Range Get(float parent) const {
        if (followsLow && followsHigh) return {low, std::max(parent - high, low)};
        if (followsLow) return {std::min(low, high), high};
        if (followsHigh) return {std::min(parent - high, parent - low), parent - high};
        return {std::min(parent / 2 + high, parent / 2 - low), parent / 2 + high};
    }

    void Set(float position, float length, float parent) const {
        const bool isCentered = !followsLow && !followsHigh;
        low = followsLow ? position : (isCentered ? parent / 2 : parent) - position;
        high = followsHigh ? parent - position - length : position + length - (isCentered ? parent / 2 : 0);
    }

    void SetLength(float length) const {
        if (length < 0) length = 1;
        if (followsLow && followsHigh) return;
        if (followsLow) {
            high = low + length;
        } else if (followsHigh) {
            low = high + length;
        } else {
            const float offCenter = (high - low) / 2;
            low = length / 2 - offCenter;
            high = length / 2 + offCenter;
        }
    }
};

Axis GetX(FramePlacement& p) {
    return {p.left, p.right, (p.flags & FRAME_PLACE_LEFT) != 0, (p.flags & FRAME_PLACE_RIGHT) != 0};
}
Axis GetY(FramePlacement& p) {
    return {p.bottom, p.top, (p.flags & FRAME_PLACE_BOTTOM) != 0, (p.flags & FRAME_PLACE_TOP) != 0};
}

// Changes the rectangle record of a living frame, and has it laid out again.
template <class Function>
void ChangeRect(FrameId frameId, Function&& change) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    change(frame->rects);
    IFrameLayoutQueue(*frame);
}

void SetLimit(FrameId frameId, Coord2u FrameRects::*limit, Coord2u size) {
    Frame* frame = IFrameGet(frameId);
    if (frame && std::exchange(frame->rects.*limit, size) != size) IFrameLayoutQueue(*frame);
}

Coord2f WithForm(Coord2u own, Coord2f fromForm) {
    Coord2f size = {static_cast<float>(own.x), static_cast<float>(own.y)};
    IFrameSizeFill(size, fromForm);
    return size;
}

}  // namespace

Coord2f IFrameRectGetParentSize(const Frame& frame) {
    return frame.parent ? frame.parent->rects.client.Size() : FrameGetScreenSize();
}

RectF IFrameRectFromPlacement(const Frame& frame) {
    const Coord2f parent = IFrameRectGetParentSize(frame);
    if (!frame.parent) return RectF::At({}, parent);
    FramePlacement placement = frame.rects.placement;
    const Range x = GetX(placement).Get(parent.x), y = GetY(placement).Get(parent.y);
    return {x.low, y.low, x.high, y.high};
}

Coord2f IFrameRectGetDefaultSize(const Frame& frame) {
    return WithForm(frame.rects.defaultSize, IFrameFormGetDefaultSize(frame));
}

Coord2f IFrameRectGetMaxSize(const Frame& frame) {
    return WithForm(frame.rects.maxSize, IFrameFormGetMaxSize(frame));
}

Coord2f IFrameRectGetPosLeftTop(const Frame& frame) {
    if (!frame.parent) return {};
    const FrameRects& parent = frame.parent->rects;
    const RectF origin = IFrameRectMove(parent.client, parent.scrollOffset);
    return {frame.rects.frame.x0 - origin.x0, origin.y1 - frame.rects.frame.y1};
}

void IFrameRectSetPosLeftTop(Frame& frame, Coord2f position) {
    const Coord2f size = IFrameRectFromPlacement(frame).Size();
    const uint32_t toggled = frame.rects.placement.flags & FRAME_PLACE_TOGGLED;
    frame.rects.placement = {FRAME_PLACE_LEFT | FRAME_PLACE_TOP | toggled, position.x, position.y + size.y,
                             position.x + size.x, position.y};
    IFrameLayoutQueue(frame);
}

void FrameSetPlacement(FrameId frame, const FramePlacement& placement) {
    ChangeRect(frame, [&](FrameRects& rects) { rects.placement = placement; });
}

FramePlacement FrameGetPlacement(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->rects.placement : FramePlacement{.flags = 0};
}

void FrameSetPosSizeAnchored(FrameId frameId, Coord2f position, Coord2f size, uint32_t placeFlags) {
    Frame* frame = IFrameGet(frameId);
    if (!frame || !frame->parent) return;
    const Coord2f parent = IFrameRectGetParentSize(*frame);
    FramePlacement& placement = frame->rects.placement;
    placement.flags = placeFlags;
    GetX(placement).Set(position.x, size.x, parent.x);
    GetY(placement).Set(position.y, size.y, parent.y);
    IFrameLayoutQueue(*frame);
}

void FrameSetPosSize(FrameId frame, Coord2f position, Coord2f size) {
    FrameSetPosSizeAnchored(frame, position, size, FRAME_PLACE_LEFT | FRAME_PLACE_BOTTOM);
}

void FrameSetPos(FrameId frameId, Coord2f position) {
    if (const Frame* frame = IFrameGet(frameId))
        FrameSetPosSize(frameId, position, IFrameRectFromPlacement(*frame).Size());
}

void FrameSetSize(FrameId frame, Coord2f size) {
    FrameSetWidth(frame, size.x);
    FrameSetHeight(frame, size.y);
}

void FrameSetWidth(FrameId frame, float width) {
    ChangeRect(frame, [&](FrameRects& rects) { GetX(rects.placement).SetLength(width); });
}

void FrameSetHeight(FrameId frame, float height) {
    ChangeRect(frame, [&](FrameRects& rects) { GetY(rects.placement).SetLength(height); });
}

void FrameSetDefaultSize(FrameId frame, Coord2u size) { SetLimit(frame, &FrameRects::defaultSize, size); }
void FrameSetMaxSize(FrameId frame, Coord2u size) { SetLimit(frame, &FrameRects::maxSize, size); }

Coord2u FrameGetDefaultSize(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    const Coord2f size = frame ? IFrameRectGetDefaultSize(*frame) : Coord2f{};
    return {MathRoundToUnsigned(size.x), MathRoundToUnsigned(size.y)};
}

void FrameSetScrollOffset(FrameId frameId, Coord2f offset) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    offset = {MathRound(offset.x), MathRound(offset.y)};
    const bool wasScrolled = frame->HasState(FRAME_STATE_SCROLLED);
    if (std::exchange(frame->rects.scrollOffset, offset) == offset && wasScrolled) return;
    if (!wasScrolled) IFrameLayoutQueue(*frame);
    for (Frame& child : frame->children) IFrameLayoutQueue(child);
    IFrameStateChange(*frame, FRAME_STATE_SCROLLED, 0);
}

FramePosSize FrameGetPosSize(FrameId frameId) {
    const Frame* frame = IFrameGetOrRoot(frameId);
    if (!frame) return {};
    const RectF& rect = frame->rects.frame;
    const Coord2f origin = IFrameRectGetCorner(frame->parent ? frame->parent->rects.client : rect);
    return {IFrameRectGetCorner(rect) - origin, rect.Size(), IFrameRectGetParentSize(*frame),
            frame->rects.placement.flags};
}

FrameInsets FrameGetClientInsets(FrameId frameId) {
    Frame* frame = IFrameGet(frameId);
    return frame ? IFrameSend(*frame, FRAME_MSG_GET_INSETS) : FrameInsets{};
}

Coord2f FrameGetClientSize(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->rects.client.Size() : Coord2f{};
}

RectF FrameGetClientRect(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    if (!frame) return {};
    const RectF seen = MathRectIntersect(frame->rects.client, frame->rects.clip);
    return MathRectIsValid(seen) ? IFrameRectMove(seen, -IFrameRectGetCorner(frame->rects.client)) : RectF{};
}

RectF FrameGetScreenRect(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->rects.frame : RectF{};
}

RectF FrameGetClipRect(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->rects.clip : RectF{};
}
