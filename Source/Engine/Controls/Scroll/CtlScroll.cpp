#include "Engine/Controls/Scroll/CtlScroll.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/CtlInput.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr uint32_t TIMER_REPEAT = 0;
constexpr float FIRST_REPEAT_SECONDS = 0.5f, REPEAT_SECONDS = 0.1f, SMOOTHING_SECONDS = 0.08f;
constexpr float PLAIN_THICKNESS = 12;
constexpr float SHORTEST_THUMB = 32;
constexpr uint32_t THUMB_LAYER = FRAME_CONTENT_IMAGE;

// Distances from the near end.
struct Geometry {
    float length, trackStart, trackEnd;
    float thumbStart, thumbLength;
    double step;  // for one position
};

class CCtlScroll final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const CtlScrollMetrics metrics = CtlScrollGetMetrics(m_frame);
        const float thickness = metrics.thickness ? metrics.thickness : PLAIN_THICKNESS;
        float length = 2 * (metrics.buttonLength ? metrics.buttonLength : PLAIN_THICKNESS);
        if (!HasStyle(CTL_SCROLL_STYLE_BUTTONS_ONLY)) length = std::max(length, Orient(available).x);
        desired = Orient({length, thickness});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const Geometry bar = GetGeometry();
        const auto draw = [&](uint32_t element, float start, float end, uint32_t layer) {
            const RectF rect = GetRect(start, end);
            if (update.HasLayer(layer) && !MathRectIsEmpty(rect))
                FrameDrawElement(m_frame, element, 0, rect, layer);
        };
        if (!HasStyle(CTL_SCROLL_STYLE_BUTTONS_ONLY)) {
            draw(CTL_SCROLL_ELEMENT_THUMB, bar.thumbStart, bar.thumbStart + bar.thumbLength, THUMB_LAYER);
            draw(CTL_SCROLL_ELEMENT_TRACK, bar.trackStart, bar.trackEnd, FRAME_CONTENT_CLIENT);
        }
        draw(CTL_SCROLL_ELEMENT_NEAR_BUTTON, 0, bar.trackStart, FRAME_CONTENT_CLIENT);
        draw(CTL_SCROLL_ELEMENT_FAR_BUTTON, bar.trackEnd, bar.length, FRAME_CONTENT_CLIENT);
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        constexpr uint32_t button = 0xFF606060, track = 0xFFC8C8C8, thumb = 0xFF808080;
        constexpr uint32_t colors[] = {0, button, button, track, thumb};
        if (draw.element == FRAME_ELEMENT_BACKGROUND || draw.element >= std::size(colors)) return;
        model = FrameAddColor(m_frame, draw.rect, colors[draw.element], draw.layer);
        Stop();
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || mouse.buttons != 1 << MOUSE_LEFT) return;
        m_smooth.reset();
        m_held = CTL_SCROLL_HIT_NONE;
        m_pointer = GetDistance(mouse.point);
        m_grab = m_pointer - GetGeometry().thumbStart;
        m_held = HitTest();
        FrameClearContent(m_frame);
        RepeatHeld(FIRST_REPEAT_SECONDS);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!CtlIsLeftHeld(mouse)) return;
        const float before = std::exchange(m_pointer, GetDistance(mouse.point));
        if (m_held != CTL_SCROLL_HIT_THUMB) return;
        FrameClearContentLayers(m_frame, FrameContentMask(THUMB_LAYER));
        if (const int32_t position = GetDraggedPosition(m_pointer); position != GetDraggedPosition(before))
            FrameNotify(m_frame, CTL_SCROLL_NOTIFY_POSITION, position);
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        m_held = CTL_SCROLL_HIT_NONE;
        FrameClearContent(m_frame);
        FrameKillTimer(m_frame, TIMER_REPEAT);
    }
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_REPEAT) RepeatHeld(REPEAT_SECONDS);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        switch (key.key) {
            case KEY_PAGE_DOWN: return Ask(CTL_SCROLL_HIT_FAR_TRACK);
            case KEY_PAGE_UP: return Ask(CTL_SCROLL_HIT_NEAR_TRACK);
            case KEY_DOWN:
            case KEY_RIGHT: return Ask(CTL_SCROLL_HIT_FAR_BUTTON);
            case KEY_UP:
            case KEY_LEFT: return Ask(CTL_SCROLL_HIT_NEAR_BUTTON);
        }
    }

    // On the far button.
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        const Geometry bar = GetGeometry();
        const RectF rect = GetRect(bar.trackEnd, bar.length);
        landing.point = rect.Center();
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (!m_smooth) return FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
        m_smooth->Step(update.seconds);
        const int64_t position = std::llround(m_smooth->value);
        if (position == std::llround(m_smooth->target)) m_smooth.reset();
        FrameNotify(m_frame, CTL_SCROLL_NOTIFY_POSITION, Clamp(position));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SCROLL_MSG_GET_HELD, [&](ECtlScrollHit& reply) { reply = m_held; });
        msg.On(CTL_SCROLL_MSG_GET_PAGE, [&](uint32_t& reply) { reply = m_page; });
        msg.On(CTL_SCROLL_MSG_GET_POS, [&](int32_t& reply) { reply = m_position; });
        msg.On(CTL_SCROLL_MSG_GET_RANGE, [&](CtlScrollRange& reply) { reply = m_range; });
        msg.On(CTL_SCROLL_MSG_SMOOTH_BY, [&](int32_t delta) { SmoothBy(delta); });
        msg.On(CTL_SCROLL_MSG_BRING_INTO_VIEW, [&](CtlScrollRange range) { BringIntoView(range); });
        msg.On(CTL_SCROLL_MSG_SET_PAGE, [&](uint32_t page) { Set(m_page, std::max(page, 1u)); });
        msg.On(CTL_SCROLL_MSG_SET_POS, [&](int32_t position) { Set(m_position, position); });
        msg.On(CTL_SCROLL_MSG_SET_RANGE, [&](CtlScrollRange range) {
            ASSERT(range.max >= range.min);
            Set(m_range, range);
        });
    }

private:
    bool IsHorizontal() const { return HasStyle(CTL_SCROLL_STYLE_HORIZONTAL); }
    bool IsReversed() const { return HasStyle(CTL_SCROLL_STYLE_REVERSE); }
    // Between width and height, and length and thickness.
    Coord2f Orient(Coord2f size) const { return IsHorizontal() ? size : Coord2f{size.y, size.x}; }
    float GetDistance(Coord2f point) const {
        return IsHorizontal() ? point.x : FrameGetClientSize(m_frame).y - point.y;
    }
    RectF GetRect(float start, float end) const {
        const Coord2f size = FrameGetClientSize(m_frame);
        return IsHorizontal() ? RectF{start, 0, end, size.y} : RectF{0, size.y - end, size.x, size.y - start};
    }

    // How many positions there are after the first.
    int64_t GetTravel() const {
        return std::max<int64_t>(int64_t{m_range.max} - m_range.min + 1 - std::max(m_page, 1u), 0);
    }
    int32_t Clamp(int64_t position) const {
        return static_cast<int32_t>(std::clamp<int64_t>(position, m_range.min, m_range.min + GetTravel()));
    }
    // Between steps from the near end and positions above the minimum.
    int64_t Mirror(int64_t steps) const { return IsReversed() ? GetTravel() - steps : steps; }

    template <class T>
    void Set(T& member, T value) {
        if (std::exchange(member, value) == value) return;
        m_position = Clamp(m_position);
        FrameClearContentLayers(m_frame, FrameContentMask(THUMB_LAYER));
    }

    Geometry GetGeometry() const {
        const auto [length, thickness] = Orient(FrameGetClientSize(m_frame));
        const float skinButton = CtlScrollGetMetrics(m_frame).buttonLength;
        const float button = std::min(skinButton ? skinButton : thickness, length / 2),
                    track = length - 2 * button;
        Geometry bar = {length, button, length - button, button, track, 0};
        const auto travel = static_cast<double>(GetTravel());
        if (travel == 0) return bar;

        bar.thumbLength = static_cast<float>(track * (m_page / (travel + m_page)));
        if (bar.thumbLength < SHORTEST_THUMB) bar.thumbLength = std::min(track / 2, SHORTEST_THUMB);
        const float play = track - bar.thumbLength;
        bar.step = play / travel;
        if (m_held == CTL_SCROLL_HIT_THUMB)
            bar.thumbStart += std::max(std::min(m_pointer - m_grab - button, play), 0.0f);
        else
            bar.thumbStart +=
                static_cast<float>(bar.step * static_cast<double>(Mirror(int64_t{m_position} - m_range.min)));
        return bar;
    }

    int32_t GetDraggedPosition(float pointer) const {
        const Geometry bar = GetGeometry();
        const int64_t steps = bar.step > 0 ? std::llround((pointer - m_grab - bar.trackStart) / bar.step) : 0;
        return Clamp(m_range.min + Mirror(steps));
    }

    ECtlScrollHit HitTest() const {
        const Geometry bar = GetGeometry();
        if (m_pointer < 0 || m_pointer > bar.length) return CTL_SCROLL_HIT_NONE;
        if (m_pointer < bar.trackStart) return CTL_SCROLL_HIT_NEAR_BUTTON;
        if (m_pointer > bar.trackEnd) return CTL_SCROLL_HIT_FAR_BUTTON;
        if (m_pointer < bar.thumbStart) return CTL_SCROLL_HIT_NEAR_TRACK;
        return m_pointer > bar.thumbStart + bar.thumbLength ? CTL_SCROLL_HIT_FAR_TRACK : CTL_SCROLL_HIT_THUMB;
    }

    // Repeats only while the pointer is on the held part, so paging stops when the thumb has come to the
    // pointer.
    void RepeatHeld(float seconds) {
        if (m_held == CTL_SCROLL_HIT_NONE || m_held == CTL_SCROLL_HIT_THUMB) return;
        FrameRestartTimer(m_frame, TIMER_REPEAT, seconds);
        if (HitTest() == m_held) Ask(m_held);
    }

    void Ask(ECtlScrollHit hit) const {
        const bool isForward =
            (hit == CTL_SCROLL_HIT_FAR_BUTTON || hit == CTL_SCROLL_HIT_FAR_TRACK) != IsReversed();
        if (hit == CTL_SCROLL_HIT_FAR_BUTTON || hit == CTL_SCROLL_HIT_NEAR_BUTTON)
            FrameNotify(m_frame, isForward ? CTL_SCROLL_NOTIFY_LINE_FORWARD : CTL_SCROLL_NOTIFY_LINE_BACK);
        else
            FrameNotify(m_frame, isForward ? CTL_SCROLL_NOTIFY_PAGE_FORWARD : CTL_SCROLL_NOTIFY_PAGE_BACK);
    }

    void SmoothBy(int32_t delta) {
        const double position = m_position;
        if (!m_smooth) m_smooth = {SMOOTHING_SECONDS, position, position, 0};
        if (std::llround(m_smooth->value) != m_position) m_smooth->value = position;
        m_smooth->target = Clamp(std::llround(m_smooth->target) + delta);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    // Scrolls the shortest way. What is longer than a page and fills it already stays.
    void BringIntoView(CtlScrollRange range) const {
        ASSERT(range.max >= range.min);
        const int64_t page = m_page;
        const bool beginsBefore = range.min < m_position, endsAfter = m_position + page < range.max;
        if (beginsBefore == endsAfter) return;
        const bool fits = int64_t{range.max} - range.min <= page;
        FrameNotify(m_frame, CTL_SCROLL_NOTIFY_POSITION,
                    Clamp(beginsBefore == fits ? range.min : range.max - page));
    }

    CtlScrollRange m_range;
    uint32_t m_page = 0;
    int32_t m_position = 0;
    ECtlScrollHit m_held = CTL_SCROLL_HIT_NONE;
    float m_pointer = 0;  // from the near end
    float m_grab = 0;     // from the thumb's start to the pointer
    std::optional<TSpringDamp<double>> m_smooth;
};

}  // namespace

constinit const TFrameProc<> CtlScrollProc = FrameProcOf<CCtlScroll>("CtlScroll");

bool CtlScrollIsNeeded(FrameId bar) {
    const CtlScrollRange range = CtlScrollGetRange(bar);
    return CtlScrollGetPage(bar) <= int64_t{range.max} - range.min;
}
