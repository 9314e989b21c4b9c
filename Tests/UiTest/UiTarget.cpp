// What a player does to a frame that was found.
#include <deque>

#include "Engine/Frame/Input/FrameTouch.h"
#include "Engine/Frame/Input/IFrameGamepad.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/UiTest/UiTest.h"

namespace {

// A map of where the directional pad leads, drawn while walking it. A place is the frame under the cursor.
class CPadMap {
public:
    void Note(FrameId from, uint32_t button, FrameId to) { m_ways[from][button] = to; }

    // The first press on the shortest way to one that hasn't been tried; none when all have.
    std::optional<uint32_t> ChooseButton(FrameId here, Coord2f towardsGoal) {
        std::array<std::pair<float, uint32_t>, 4> buttons = {{{towardsGoal.x, GAMEPAD_PAD_LEFT},
                                                              {-towardsGoal.x, GAMEPAD_PAD_RIGHT},
                                                              {towardsGoal.y, GAMEPAD_PAD_DOWN},
                                                              {-towardsGoal.y, GAMEPAD_PAD_UP}}};
        std::ranges::sort(buttons);
        std::map<FrameId, std::optional<uint32_t>> firstPress = {{here, {}}};
        for (std::deque<FrameId> queue = {here}; !queue.empty(); queue.pop_front())
            for (const auto& [rank, button] : buttons) {
                const FrameId place = queue.front();
                const uint32_t first = firstPress[place].value_or(button);
                const auto way = m_ways[place].find(button);
                if (way == m_ways[place].end()) return first;
                if (firstPress.emplace(way->second, first).second) queue.push_back(way->second);
            }
        return {};
    }

private:
    std::map<FrameId, std::map<uint32_t, FrameId>> m_ways;
};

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
    if (CheckReachable(FRAME_MOUSE_FLAG_HOVER)) Approach();
}

// Presses do nothing to what has just come.
void UiTarget::Look(uint32_t button) const {
    const auto isSeen = [&] {
        const Frame* frame = IFrameFind(m_frame);
        return IFrameAimIsSeen(button) && (!frame || IFrameAimIsWindowSeen(*frame));
    };
    for (int looks = 0; looks < 10 && !isSeen(); ++looks) m_ui->Step(100);
}
void UiTarget::Approach(uint32_t button) const {
    m_ui->MouseMove(GetPoint());
    Look(button);
}

void UiTarget::Click(uint32_t button) const {
    if (!CheckReachable(1u << button)) return;
    Approach(button);
    m_ui->ClickAt(GetPoint(), button);
}

void UiTarget::DoubleClick() const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_LEFT)) return;
    Approach();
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
    Approach();
    const Coord2f start = GetPoint();
    m_ui->MouseDown();
    // Controls begin a drag at one move, and follow it from the next.
    for (const float share : {0.25f, 0.5f, 1.0f}) m_ui->MouseMove(start + way * share);
    m_ui->MouseUp();
}

void UiTarget::Tap() const {
    if (!CheckReachable(FRAME_MOUSE_FLAG_LEFT, FRAME_TOUCH_FLAG_TAKES)) return;
    Look();
    m_ui->TouchDown(GetPoint());
    m_ui->TouchUp();
}

void UiTarget::ReachByPad() const {
    constexpr int pressesMax = 1000;
    // Any input wakes the gamepad, once the mouse has been left alone.
    if (!IFrameGamepadCursorIsOn()) m_ui->Step(3000);
    m_ui->PadStick(GAMEPAD_AXIS_LEFT_STICK, {});
    m_ui->Settle();

    CPadMap map;
    for (int presses = 0; presses < pressesMax && Exists() && IFrameGamepadCursorIsOn(); ++presses) {
        const Frame *here = IFrameGamepadCursorGetTarget(), &goal = *IFrameFind(m_frame);
        const bool isOnTarget = here && here->input.gamepadFlags & FRAME_GAMEPAD_FLAG_TARGET;
        if (here == &goal ||
            (isOnTarget && StandsFor(here, goal, goal.input.gamepadFlags & FRAME_GAMEPAD_FLAG_TARGET)))
            return Look();
        const FrameId from = IFrameGetId(here);
        const std::optional<uint32_t> button =
            map.ChooseButton(from, GetPoint() - IFrameGamepadCursorGetPoint());
        if (!button) break;
        m_ui->Pad(*button);
        map.Note(from, *button, IFrameGetId(IFrameGamepadCursorGetTarget()));
    }
    ADD_FAILURE() << "The directional pad doesn't reach " << FrameGetPath(m_frame) << ":\n" << m_ui->Dump();
}
