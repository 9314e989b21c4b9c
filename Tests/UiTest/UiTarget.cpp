// What a player does to a frame that was found.
#include "Engine/Frame/Input/FrameTouch.h"
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/UiTest/UiTest.h"

namespace {

// Input meant for a frame may go to a part of it or, where it takes none, to what it lies on.
bool StandsFor(const Frame* receiver, const Frame& frame, bool frameTakesIt) {
    return receiver &&
           (IFrameContains(frame, receiver) || (!frameTakesIt && IFrameContains(*receiver, &frame)));
}

}  // namespace

RectF UiTarget::GetRect() const { return Exists() ? FrameGetScreenRect(m_frame) : RectF{}; }

Coord2f UiTarget::GetPoint() const {
    const Frame* frame = IFrameFind(m_frame);
    if (!frame) return {};
    if (m_point) return IFrameRectGetCorner(frame->rects.frame) + *m_point;
    return MathRectIntersect(frame->rects.frame, IFrameRectVisibleArea(*frame)).Center();
}

UiTarget UiTarget::At(Coord2f point) const {
    const Coord2f size = GetRect().Size();
    return {*m_ui, m_frame,
            Coord2f{point.x < 0 ? size.x + point.x : point.x, point.y < 0 ? size.y + point.y : point.y}};
}

bool UiTarget::IsReachable() const {
    const Frame* frame = IFrameFind(m_frame);
    return frame && IFrameIsVisible(*frame) &&
           StandsFor(IFrameHitTestPoint(GetPoint(), FRAME_MOUSE_FLAG_LEFT).frame, *frame,
                     frame->mouseFlags & FRAME_MOUSE_FLAG_LEFT);
}

bool UiTarget::TakesPress() const {
    const Frame* frame = IFrameFind(m_frame);
    return frame && IFrameHitTestPoint(GetPoint(), FRAME_MOUSE_FLAG_LEFT).frame == frame;
}

bool UiTarget::CheckReachable(uint32_t mouseFlags, uint32_t touchFlags) const {
    m_ui->Step(1);
    const Frame* frame = IFrameFind(m_frame);
    if (!frame || !IFrameIsVisible(*frame)) {
        ADD_FAILURE() << "The target " << FrameGetPath(m_frame) << " can't be seen:\n" << m_ui->Dump();
        return false;
    }
    const Frame* hit = (touchFlags ? IFrameHitTestTouch(GetPoint(), touchFlags, mouseFlags)
                                   : IFrameHitTestPoint(GetPoint(), mouseFlags))
                           .frame;
    if (StandsFor(hit, *frame, frame->mouseFlags & mouseFlags)) return true;
    ADD_FAILURE() << "Input for " << FrameGetPath(m_frame) << " goes to "
                  << (hit ? FrameGetPath(hit->id) : "nothing") << ":\n"
                  << m_ui->Dump();
    return false;
}

void UiTarget::Hover() const {
    if (CheckReachable(FRAME_MOUSE_FLAG_HOVER)) m_ui->MouseMove(GetPoint());
}

void UiTarget::Click(uint32_t button) const {
    if (CheckReachable(1u << button)) m_ui->ClickAt(GetPoint(), button);
}

void UiTarget::DoubleClick() const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_LEFT)) return;
    m_ui->ClickAt(GetPoint());
    m_ui->MouseDown(MOUSE_LEFT, true);
    m_ui->MouseUp();
}

void UiTarget::Wheel(float notches) const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_WHEEL)) return;
    m_ui->MouseMove(GetPoint());
    m_ui->MouseWheel(notches);
}

void UiTarget::DragBy(Coord2f way) const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_LEFT)) return;
    const Coord2f start = GetPoint();
    m_ui->MouseMove(start);
    m_ui->MouseDown();
    // Controls begin a drag at one move, and follow it from the next.
    for (const float share : {0.25f, 0.5f, 1.0f}) m_ui->MouseMove(start + way * share);
    m_ui->MouseUp();
}

void UiTarget::Tap() const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_LEFT, FRAME_TOUCH_FLAG_TAKES)) return;
    m_ui->TouchDown(GetPoint());
    m_ui->TouchUp();
}

void UiTarget::ReachByPad() const {
    constexpr int stepsMax = 1000;
    constexpr float nearEnough = 3;
    // Any input wakes the gamepad, once the mouse has been left alone.
    if (!IFrameGamepadCursorIsOn()) m_ui->Step(3000);
    m_ui->PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
    m_ui->Settle();

    for (int steps = 0; steps < stepsMax && Exists() && IFrameGamepadCursorIsOn(); ++steps) {
        const Coord2f way = GetPoint() - IFrameGamepadCursorGetPoint();
        const float distance = MathLength(way);
        if (distance <= nearEnough) break;
        // A harder push may be a jump.
        const float tilt = std::clamp(std::cbrt(distance / 40), 0.3f, 0.7f);
        m_ui->PadStick(GAMEPAD_AXIS_LEFT_STICK, way * (tilt / distance));
    }
    m_ui->PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
    m_ui->Settle();
    const Frame *goal = IFrameFind(m_frame), *here = IFrameGamepadCursorGetTarget();
    if (goal && IFrameGamepadCursorIsOn() &&
        StandsFor(here, *goal, goal->mouseFlags & FRAME_MOUSE_FLAGS_DEFAULT))
        return;
    ADD_FAILURE() << "The gamepad's cursor doesn't reach " << FrameGetPath(m_frame) << ":\n" << m_ui->Dump();
}
