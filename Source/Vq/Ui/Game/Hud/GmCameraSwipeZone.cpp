#include "Vq/Ui/Game/Hud/GmCameraSwipeZone.h"

#include "Base/Rtl/Math.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTouch.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Game/Panels/GmTouchMsg.h"

bool PressGesture::Move(Coord2f point) {
    constexpr float slack = 3;
    return MathLengthSq(point - start) >= slack * slack && !std::exchange(isDrag, true);
}

bool PressGesture::Tick(float seconds) {
    constexpr float tapSecondsMax = 0.2f;
    return (heldSeconds += seconds) >= tapSecondsMax && !std::exchange(isDrag, true);
}

namespace {

Coord2f GetWindowInches() {
    const Coord2u pixels = EventGetLastWindowSize(), dpi = EventGetLastDpi();
    const auto inches = [](uint32_t length, uint32_t density) {
        return static_cast<float>(length) / static_cast<float>(density ? density : 96);
    };
    return {inches(pixels.x, dpi.x), inches(pixels.y, dpi.y)};
}

class CSwipeZone final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetTouchFlags(FrameIgnoreMouse(m_frame), FRAME_TOUCH_FLAG_TAKES, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        // Ignores the first update after the press, which includes time from before it.
        if (m_press && !std::exchange(m_isPressNew, false) && m_press->Tick(update.seconds))
            BeginDrag(m_press->start);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(SWIPE_ZONE_MSG_SET_SCALE, [&](Coord2f scale) {
            m_scale.scale = scale;
            m_measuresInches = false;
        });
        msg.On(SWIPE_ZONE_MSG_SET_SCALE_AND_RANGE, [&](const GmSwipeScale& scale) {
            m_scale = scale;
            m_measuresInches = true;
        });
        msg.On(FRAME_MSG_TOUCH_DOWN, [&](const FrameMsgTouch& touch, bool& takes) {
            if (m_press) return;
            takes = true;
            m_press = PressGesture{touch.contact, touch.point};
            m_isPressNew = true;
            FrameNotify(m_frame, SWIPE_ZONE_NOTIFY_TOUCH, {touch.contact, touch.point});
        });
        msg.On(FRAME_MSG_TOUCH_MOVE, [&](const FrameMsgTouch& touch) {
            if (!Follows(touch)) return;
            if (m_press->Move(touch.point)) return BeginDrag(touch.point);
            if (m_press->isDrag)
                FrameNotify(m_frame, SWIPE_ZONE_NOTIFY_DRAG,
                            {touch.contact, Scale(touch.point - std::exchange(m_last, touch.point))});
        });
        for (const auto* end : {&FRAME_MSG_TOUCH_UP, &FRAME_MSG_TOUCH_CANCEL})
            msg.On(*end, [&](const FrameMsgTouch& touch) {
                if (!Follows(touch)) return;
                const PressGesture press = *m_press;
                m_press.reset();
                FrameNotify(m_frame, press.isDrag ? SWIPE_ZONE_NOTIFY_DRAG_END : SWIPE_ZONE_NOTIFY_TAP,
                            {press.contact, press.start});
            });
    }

private:
    bool Follows(const FrameMsgTouch& touch) const { return m_press && m_press->contact == touch.contact; }

    void BeginDrag(Coord2f point) {
        m_last = point;
        FrameNotify(m_frame, SWIPE_ZONE_NOTIFY_DRAG_BEGIN, {m_press->contact, point});
    }

    // The larger the screen, the further the finger has to move for the same turn.
    Coord2f Scale(Coord2f step) const {
        if (m_measuresInches) {
            const Coord2f inches = GetWindowInches(), share = FrameNormalizePoint(step);
            const float range = m_scale.high - m_scale.low;
            const float size =
                range != 0 ? std::clamp((std::min(inches.x, inches.y) - m_scale.low) / range, 0.0f, 1.0f) : 0;
            step = Coord2f{share.x * inches.x, share.y * inches.y} *
                   (1 / std::lerp(m_scale.lowFactor, m_scale.highFactor, size));
        }
        return {step.x * m_scale.scale.x, step.y * m_scale.scale.y};
    }

    std::optional<PressGesture> m_press;
    bool m_isPressNew = false;
    Coord2f m_last = {};
    GmSwipeScale m_scale = {{8, 4}, 0, 1, 0, 1};
    bool m_measuresInches = false;
};

}  // namespace

constinit const TFrameProc<> GmCameraSwipeZoneProc = FrameProcOf<CSwipeZone>("GmCameraSwipeZone");
