#include "Engine/Frame/Input/FrameTouch.h"

#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr uint32_t DOUBLE_TAP_MS = 500;
constexpr float DOUBLE_TAP_REACH = 32;  // a finger doesn't hit the same point again
// A finger that moves so far, or stays so long, isn't tapping.
constexpr float TAP_SLACK = 6;
constexpr uint32_t TAP_MS = 250;
// How far a finger may come down beside a control and still mean it.
constexpr float AIM_REACH = 8;

struct Touch {
    std::array<FrameId, INPUT_CONTACTS> holders;
    std::optional<uint32_t> primary;  // the contact that acts as the mouse
    Coord2f aim = {};                 // from there to what it means
    FrameId pulled;                   // what takes it if it doesn't tap, but pulls
    // The primary contact may become a double tap, or a drag that follows a tap: until that shows, it has
    // pressed nothing.
    bool isUndecided = false;
    uint32_t lastPrimary = 0;
    Coord2f lastPoint = {};  // where that one came down
    CIdleClock sincePrimary;
} s_touch;

uint32_t GetContacts(const Frame& frame) {
    uint32_t contacts = 0;
    for (uint32_t contact = 0; contact < INPUT_CONTACTS; ++contact)
        if (s_touch.holders[contact] == frame.id) contacts |= 1u << contact;
    return contacts;
}

FrameMsgTouch MakeTouchMessage(const Frame& frame, const InputTouch& event, bool isOver) {
    return {event.contact, IFrameMouseToLocal(frame, {event.x, event.y}), isOver, GetContacts(frame)};
}

FrameHit HitTest(const InputTouch& event, uint32_t mouseFlags) {
    return IFrameHitTestTouch(FrameDenormalizePoint({event.x, event.y}), FRAME_TOUCH_FLAG_TAKES, mouseFlags);
}

// Whether a frame has taken it.
bool OfferTouch(const InputTouch& event) {
    const auto [frame, element] = HitTest(event, s_touch.primary ? 0 : FRAME_MOUSE_FLAG_LEFT);
    if (!frame || (GetContacts(*frame) && !(frame->touchFlags & FRAME_TOUCH_FLAG_MULTIPLE))) return false;
    if (element != FRAME_HIT_NONE) IFrameActivate(*frame);
    if (!IFrameIsTreeEnabled(*frame)) return false;

    s_touch.holders[event.contact] = frame->id;
    const FrameMsgTouch message = MakeTouchMessage(*frame, event, true);
    bool isTaken = IFrameSend(*frame, FRAME_MSG_TOUCH_DOWN, message);
    if (!frame->isDead) IFrameNotify(*frame, FRAME_NOTIFY_TOUCH_DOWN, message, isTaken);
    return isTaken;
}

bool IsControl(const Frame* frame) { return frame && frame->input.gamepadFlags & FRAME_GAMEPAD_FLAG_TARGET; }

// Many controls are smaller than a fingertip.
Coord2f AimTouch(Coord2f point) {
    if (IsControl(IFrameHitTestPoint(point, FRAME_MOUSE_FLAG_LEFT).frame)) return point;
    const Frame* nearest = IFrameHitTestNearest(point, AIM_REACH, FRAME_MOUSE_FLAG_LEFT).frame;
    if (!IsControl(nearest)) return point;
    const auto [x0, y0, x1, y1] = nearest->rects.frame;
    const auto pull = [](float from, float low, float high) {
        return high - low > 2 ? std::clamp(from, low + 1, high - 1) : (low + high) / 2;
    };
    return {pull(point.x, x0, x1), pull(point.y, y0, y1)};
}

Coord2f GetAimed(const InputTouch& event) { return Coord2f{event.x, event.y} + s_touch.aim; }

bool IsBeyondTap(const InputTouch& event) {
    return MathLength(FrameDenormalizePoint({event.x, event.y}) - s_touch.lastPoint) > TAP_SLACK;
}

FrameId FindPulled(Coord2f position) {
    const Frame* frame = IFrameHitTestPoint(FrameDenormalizePoint(position), FRAME_MOUSE_FLAG_LEFT).frame;
    for (; frame && !(frame->touchFlags & FRAME_TOUCH_FLAG_FOLLOWS); frame = frame->parent)
        if (frame->touchFlags & FRAME_TOUCH_FLAG_PULLED) return frame->id;
    return {};
}

void PressMouse(Coord2f position, uint32_t inputFlags) {
    s_touch.isUndecided = false;
    s_touch.pulled = FindPulled(position);
    IFrameMousePress(FRAME_INPUT_TOUCH, position, inputFlags);
}

// Or a long press: what isn't a double tap after all.
void BeginDrag() { PressMouse(FrameNormalizePoint(s_touch.lastPoint) + s_touch.aim, 0); }

// Takes the press back, and gives the finger to what it pulls at.
void BeginPull(const InputTouch& event) {
    s_touch.primary.reset();
    IFrameMouseRelease(FRAME_INPUT_TOUCH, GetAimed(event), true);
    Frame* pulled = IFrameFind(s_touch.pulled);
    if (!pulled) return;
    s_touch.holders[event.contact] = pulled->id;
    const Coord2f start = FrameNormalizePoint(s_touch.lastPoint);
    IFrameSend(
        *pulled, FRAME_MSG_TOUCH_DOWN,
        MakeTouchMessage(*pulled, {event.contact, start.x, start.y, event.pressure, event.modifiers}, true));
}

void MovePrimary(const InputTouch& event) {
    if (s_touch.isUndecided) {
        if (!IsBeyondTap(event)) return;
        BeginDrag();
    }
    IFrameMouseMove(FRAME_INPUT_TOUCH, GetAimed(event));
    if (IFrameFind(s_touch.pulled) && !IFrameMouseIsDragging() && IsBeyondTap(event)) BeginPull(event);
}

void EndTouch(const InputTouch& event, bool isCancelled) {
    if (event.contact >= INPUT_CONTACTS) return;
    if (Frame* frame = IFrameFind(std::exchange(s_touch.holders[event.contact], {})))
        IFrameSend(*frame, isCancelled ? FRAME_MSG_TOUCH_CANCEL : FRAME_MSG_TOUCH_UP,
                   MakeTouchMessage(*frame, event, false));
    if (s_touch.primary != event.contact) return;
    s_touch.primary.reset();
    if (s_touch.isUndecided) {
        if (isCancelled) return;
        PressMouse(GetAimed(event), INPUT_MOUSE_DOUBLE_CLICK);
    }
    IFrameMouseRelease(FRAME_INPUT_TOUCH, GetAimed(event), isCancelled);
}

}  // namespace

void IFrameTouchOnDown(const InputTouch& event) {
    // The end of the finger that had this number may have got lost.
    EndTouch(event, true);
    if (event.contact >= INPUT_CONTACTS || OfferTouch(event) || s_touch.primary) return;

    const Coord2f point = FrameDenormalizePoint({event.x, event.y});
    const bool isDoubleTap = event.contact == s_touch.lastPrimary &&
                             s_touch.sincePrimary.GetIdleMs() < DOUBLE_TAP_MS &&
                             MathLength(point - s_touch.lastPoint) <= DOUBLE_TAP_REACH;
    s_touch.lastPoint = point;
    s_touch.primary = s_touch.lastPrimary = event.contact;
    s_touch.sincePrimary.Touch();
    s_touch.aim = FrameNormalizePoint(AimTouch(point) - point);
    s_touch.isUndecided = isDoubleTap;
    IFrameMouseBeginTouch(event.modifiers);
    IFrameMouseMove(FRAME_INPUT_TOUCH, GetAimed(event));
    if (!isDoubleTap) PressMouse(GetAimed(event), 0);
}

void IFrameTouchOnMove(const InputTouch& event) {
    if (event.contact >= INPUT_CONTACTS) return;
    if (s_touch.primary == event.contact) MovePrimary(event);
    Frame* frame = IFrameFind(s_touch.holders[event.contact]);
    if (!frame) return;
    const bool isOver = HitTest(event, 0).frame == frame;
    if (s_touch.holders[event.contact])
        IFrameSend(*frame, FRAME_MSG_TOUCH_MOVE, MakeTouchMessage(*frame, event, isOver));
}

void IFrameTouchUpdate() {
    if (s_touch.primary && s_touch.isUndecided && s_touch.sincePrimary.GetIdleMs() >= TAP_MS) BeginDrag();
}

void IFrameTouchOnUp(const InputTouch& event) { EndTouch(event, false); }
void IFrameTouchOnCancel(const InputTouch& event) { EndTouch(event, true); }

void IFrameTouchWithdraw(Frame& frame) {
    for (uint32_t contact = 0; contact < INPUT_CONTACTS; ++contact) {
        if (s_touch.holders[contact] != frame.id) continue;
        s_touch.holders[contact] = {};
        IFrameSend(frame, FRAME_MSG_TOUCH_UP, {contact, {}, false, GetContacts(frame)});
    }
}

void IFrameTouchReset() { s_touch = {}; }

void FrameSetTouchFlags(FrameId frameId, uint32_t set, uint32_t clear) {
    if (Frame* frame = IFrameGet(frameId)) frame->touchFlags = (frame->touchFlags & ~clear) | set;
}
