// What a press is meant for that follows soon on another.
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

// Whoever still clicks at something that has come so long ago has seen it.
constexpr uint32_t NOTICE_MS = 500;

struct Shown {
    FrameId place;
    RectF area;
};

// The last press of a button that counted.
struct Aim {
    FrameId place;  // where it went
    Coord2f position = {};
    TArray<Shown> shown;  // what could be pressed then, from the front
    FrameId newcomer;     // has been pressed since, without effect
    CIdleClock sinceNewcomer;
};
std::array<Aim, MOUSE_EXTRA_1> s_aims;  // for each button

TArray<Shown> GetShown(uint32_t mouseFlag) {
    TArray<Shown> shown;
    const std::span<Frame* const> frames = IFrameDrawGetOrder();
    const std::span<const RectF> areas = IFrameDrawGetHitAreas();
    for (size_t i = areas.size(); i-- > 0;) {
        if (frames[i]->mouseFlags & mouseFlag) shown.Add({IFrameMouseGetPlace(frames[i]), areas[i]});
        if (frames[i]->HasStyle(FRAME_STYLE_MODAL)) break;
    }
    return shown;
}

bool WasShown(const Aim& aim, FrameId place, Coord2f position) {
    const Coord2f point = FrameDenormalizePoint(position);
    const auto found = std::ranges::find_if(
        aim.shown, [&](const Shown& shown) { return MathRectContains(shown.area, point); });
    return found != aim.shown.end() && found->place == place;
}

}  // namespace

FrameId IFrameMouseGetPlace(const Frame* frame) {
    while (frame && frame->mouseFlags & FRAME_MOUSE_FLAG_ONE_WITH_PARENT) frame = frame->parent;
    return IFrameGetId(frame);
}

EFrameAim IFrameAimTake(const Frame* hit, Coord2f position, uint32_t button, bool isQuick) {
    Aim& aim = s_aims[button];
    const FrameId place = IFrameMouseGetPlace(hit);
    const bool isSame = place == aim.place;
    const uint32_t flag = 1u << button;
    // The player has gone on to something else if that was there already, or if what he hit before still is.
    // By gamepad he hasn't: a press is no quick one once he has moved the cursor, though a dialog may have.
    const auto hasGoneOn = [&] {
        return !(IFrameMouseGetPointer().flags & FRAME_MOUSE_BY_GAMEPAD) &&
               (WasShown(aim, place, position) ||
                IFrameMouseGetPlace(IFrameMouseHitTest(flag, aim.position).frame) == aim.place);
    };
    if (!isSame && isQuick && !hasGoneOn()) {
        if (std::exchange(aim.newcomer, place) != place) aim.sinceNewcomer.Touch();
        if (aim.sinceNewcomer.GetIdleMs() < NOTICE_MS) return FRAME_AIM_MISSED;
    }
    aim = {place, position, GetShown(flag), {}, {}};
    return isSame ? FRAME_AIM_SAME : FRAME_AIM_OTHER;
}

void IFrameAimReset() { s_aims = {}; }

void FrameForgetPress(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    const auto forget = [&](FrameId& place) {
        if (frame && IFrameContains(*frame, IFrameFind(place))) place = IFrameGetInertId();
    };
    for (Aim& aim : s_aims) {
        forget(aim.place);
        forget(aim.newcomer);
        for (Shown& shown : aim.shown) forget(shown.place);
    }
}
