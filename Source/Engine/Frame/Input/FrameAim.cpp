// Whether a press is meant for what it hits. Nobody can mean what has come under the pointer by itself, or
// has changed what it does, before he can have seen that.
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// It takes longer to see something and to decide.
constexpr uint32_t NOTICE_MS = 200;
// A hand that slips so far hasn't chosen another place.
constexpr float SLIP = 8;

// What a press of a button would hit.
struct Aim {
    FrameId place;
    Coord2f point = {};      // where the pointer was when it got there
    CIdleClock sinceChange;  // runs when that was not the player's doing
    FrameId pressed;         // where the last press went that counted
};
std::array<Aim, MOUSE_EXTRA_1> s_aims;  // for each button
CIdleClock s_sincePicture;

// A press may have come right after the last picture, however long the step has taken since.
bool HasShown(const CIdleClock& sinceChange) {
    const uint32_t idleMs = sinceChange.GetIdleMs();
    return idleMs >= NOTICE_MS && idleMs - NOTICE_MS >= s_sincePicture.GetIdleMs();
}

}  // namespace

FrameId IFrameMouseGetPlace(const Frame* frame) {
    while (frame && frame->mouseFlags & FRAME_MOUSE_FLAG_ONE_WITH_PARENT) frame = frame->parent;
    return IFrameGetId(frame);
}

void IFrameAimFollow(bool isPlayersMove) {
    const Coord2f point = FrameDenormalizePoint(IFrameMouseGetPointer().position);
    for (uint32_t button = 0; button < s_aims.size(); ++button) {
        Aim& aim = s_aims[button];
        const FrameId place = IFrameMouseGetPlace(IFrameMouseHitTest(1u << button).frame);
        if (std::exchange(aim.place, place) == place) continue;
        if (!isPlayersMove)
            aim.sinceChange.Touch();
        else if (MathLength(point - aim.point) > SLIP)
            aim.sinceChange = {};
        else
            continue;
        aim.point = point;
    }
}

void IFrameAimUpdate() { s_sincePicture.Touch(); }

bool IFrameAimIsSeen(uint32_t button) {
    const Aim& aim = s_aims[button];
    const Frame* frame = IFrameFind(aim.place);
    return HasShown(aim.sinceChange) && (!frame || IFrameAimIsWindowSeen(*frame));
}

bool IFrameAimIsWindowSeen(const Frame& frame) { return HasShown(IFrameGetWindow(frame).input.sinceUnasked); }

EFrameAim IFrameAimTake(const Frame* hit, uint32_t button) {
    if (!IFrameAimIsSeen(button)) return FRAME_AIM_MISSED;
    const FrameId place = IFrameMouseGetPlace(hit);
    return std::exchange(s_aims[button].pressed, place) == place ? FRAME_AIM_SAME : FRAME_AIM_OTHER;
}

void IFrameAimReset() {
    s_aims = {};
    s_sincePicture = {};
}

void FrameForgetPress(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    for (Aim& aim : s_aims) {
        if (IFrameContains(*frame, IFrameFind(aim.place))) aim.sinceChange.Touch();
        if (IFrameContains(*frame, IFrameFind(aim.pressed))) aim.pressed = IFrameGetInertId();
    }
}
