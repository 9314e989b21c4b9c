#include "Engine/Controls/Value/CtlSlider.h"

#include "Engine/Controls/CtlInput.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

constexpr float FIRST_STEP_SECONDS = 0.25f;
constexpr uint32_t COLOR_TRACK = 0xFFC8C8C8, COLOR_THUMB = 0xFF808080;

class CCtlSlider final : public CFrameClass {
    enum { TIMER_FIRST_STEP, TIMER_WALK };

public:
    static FrameRecipe Base() { return CtlDefProc(); }
    void OnFrameCreate(const CtlSliderRange& range) {
        m_range = range;
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        landing.point = GetThumbRect().Center();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SLIDER_MSG_SET_RANGE, [&](CtlSliderRange range) {
            m_range = range;
            CtlInvalidate(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
        });
        msg.On(CTL_SLIDER_MSG_SET_VALUE, [&](int32_t value) { SetStep(int64_t{value} - m_range.min); });
        msg.On(CTL_SLIDER_MSG_GET_VALUE, [&](int32_t& value) { value = GetValue(); });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { FrameInvalidateSize(m_frame); });
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        FrameNotify(m_frame, CTL_SLIDER_NOTIFY_PRESSED);
        const RectF thumb = GetThumbRect();
        const Coord2f point = mouse.point;
        if (point.x >= thumb.x0 && point.x <= thumb.x1 && point.y >= thumb.y0 && point.y <= thumb.y1) {
            m_grab = Along(point) - Along({thumb.x0 + thumb.x1, thumb.y0 + thumb.y1}) / 2;
            m_grabPoint = point;
            return;
        }
        m_target = GetStepAt(Along(point));
        if (Walk(1)) FrameRestartTimer(m_frame, TIMER_FIRST_STEP, FIRST_STEP_SECONDS);
    }

    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!CtlIsLeftHeld(mouse)) return;
        if (!m_grab) {
            m_target = GetStepAt(Along(mouse.point));
        } else if (std::exchange(m_grabPoint, mouse.point) != mouse.point) {
            // Only a real move: where a pixel has several steps, a mere press would change the value.
            Choose(GetStepAt(Along(mouse.point) - *m_grab));
        }
    }

    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        m_grab.reset();
        FrameKillTimer(m_frame, TIMER_FIRST_STEP);
        FrameKillTimer(m_frame, TIMER_WALK);
        FrameNotify(m_frame, CTL_SLIDER_NOTIFY_RELEASED, GetValue());
    }

    // The whole range takes a second, however many steps it has.
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        const auto steps = static_cast<float>(CountSteps());
        const int64_t due = timer.code == TIMER_WALK ? static_cast<int64_t>(timer.elapsed * steps) : 1;
        if (Walk(std::max<int64_t>(due, 1))) FrameRestartTimer(m_frame, TIMER_WALK, 1 / steps);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key == KEY_DOWN || key.key == KEY_RIGHT) Choose(GetStep() + 1);
        if (key.key == KEY_UP || key.key == KEY_LEFT) Choose(GetStep() - 1);
    }

    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const CtlSliderMetrics metrics = CtlSliderGetMetrics(m_frame);
        const float across =
            std::max(metrics.trackThickness, IsVertical() ? metrics.thumbSize.x : metrics.thumbSize.y);
        const float along = std::min(static_cast<float>(CountSteps()) * across / 2, FRAME_LENGTH_UNBOUNDED);
        desired = IsVertical() ? Coord2f{across, along} : Coord2f{along, across};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameDrawElement(m_frame, CTL_SLIDER_ELEMENT_THUMB, 0, GetThumbRect(), FRAME_CONTENT_IMAGE);
        if (!update.HasLayer(FRAME_CONTENT_CLIENT)) return;
        const float half = CtlSliderGetMetrics(m_frame).trackThickness / 2;
        const Coord2f middle = update.size * 0.5f;
        const RectF track = IsVertical() ? RectF{middle.x - half, 0, middle.x + half, update.size.y}
                                         : RectF{0, middle.y - half, update.size.x, middle.y + half};
        FrameDrawElement(m_frame, CTL_SLIDER_ELEMENT_TRACK, 0, track, FRAME_CONTENT_CLIENT);
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element != CTL_SLIDER_ELEMENT_TRACK && draw.element != CTL_SLIDER_ELEMENT_THUMB) return;
        Stop();
        const bool standsOut = draw.element == CTL_SLIDER_ELEMENT_THUMB && FrameIsEnabled(m_frame);
        model = FrameAddColor(m_frame, draw.rect, standsOut ? COLOR_THUMB : COLOR_TRACK, draw.layer);
    }

private:
    bool IsVertical() const { return HasStyle(CTL_SLIDER_STYLE_VERTICAL); }
    float Along(Coord2f point) const { return IsVertical() ? point.y : point.x; }

    // Steps count from the minimum.
    int64_t CountSteps() const { return std::max<int64_t>(int64_t{m_range.max} - m_range.min, 0); }
    int64_t ToStep(double fraction) const {
        return std::llround(fraction * static_cast<double>(CountSteps()));
    }
    double ToFraction(int64_t step) const {
        return CountSteps()
                   ? std::clamp(static_cast<double>(step) / static_cast<double>(CountSteps()), 0.0, 1.0)
                   : 0;
    }
    int64_t GetStep() const { return ToStep(m_fraction); }
    int32_t GetValue() const { return static_cast<int32_t>(m_range.min + GetStep()); }

    int64_t GetStepAt(float place) const {
        const float thumb = Along(CtlSliderGetMetrics(m_frame).thumbSize);
        const float length = Along(FrameGetClientSize(m_frame)) - thumb;
        return length > 0 ? ToStep(std::clamp((place - thumb / 2) / length, 0.0f, 1.0f)) : GetStep();
    }

    RectF GetThumbRect() const {
        const Coord2f size = CtlSliderGetMetrics(m_frame).thumbSize,
                      room = FrameGetClientSize(m_frame) - size;
        const float along = std::max(Along(room), 0.0f) * static_cast<float>(ToFraction(GetStep()));
        const Coord2f corner =
            FrameSnapPointToPixel(IsVertical() ? Coord2f{room.x / 2, along} : Coord2f{along, room.y / 2});
        return RectF::At(corner, size);
    }

    // Whether the value has changed.
    bool SetStep(int64_t step) {
        const int64_t before = GetStep();
        m_fraction = ToFraction(step);
        if (GetStep() == before) return false;
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
        return true;
    }
    bool Choose(int64_t step) {
        if (!SetStep(step)) return false;
        FrameNotify(m_frame, CTL_SLIDER_NOTIFY_CHANGED, GetValue());
        return true;
    }
    bool Walk(int64_t steps) { return Choose(std::clamp(m_target, GetStep() - steps, GetStep() + steps)); }

    CtlSliderRange m_range;
    double m_fraction = 0;
    int64_t m_target = 0;         // the step where the track is pressed
    std::optional<float> m_grab;  // how far from its middle the thumb is held
    Coord2f m_grabPoint = {};
};

}  // namespace

constinit const TFrameProc<CtlSliderRange> CtlSliderProc = FrameProcOf<CCtlSlider>("CtlSlider");
