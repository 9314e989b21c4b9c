#include "Engine/Controls/Edit/CtlIme.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr size_t READINGS_MAX = 20;
constexpr size_t ROWS_MIN = 4;  // so that the window doesn't grow with each key
constexpr Coord2f GAP = {3, 2};
constexpr uint32_t COLOR_WINDOW = 0x80000000, COLOR_MARK = 0xC8C83232;

class CCtlImeReading final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_IMEREADING_MSG_SHOW, [&](const ImeReading& reading) {
            m_reading = reading;
            m_reading.strings.SetCount(std::min(reading.strings.Count(), READINGS_MAX));
            CtlInvalidate(m_frame);
        });
        msg.On(CTL_IMEREADING_MSG_DRAW_TEXT,
               [&](const FrameTextRequest& request) { FrameAddTextEx(m_frame, request); });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {GAP.x, GAP.y, GAP.x, GAP.y}; }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const float height = FrameGetFontHeight(m_frame);
        float widest = height, sum = -GAP.x;
        for (const std::u16string& text : m_reading.strings) {
            widest = std::max(widest, GetWidth(text));
            sum += GetWidth(text) + GAP.x;
        }
        const auto rows = static_cast<float>(std::max(m_reading.strings.Count(), ROWS_MIN));
        desired = m_reading.horizontal ? Coord2f{std::max(sum, 0.0f), height}
                                       : Coord2f{widest, rows * (height + GAP.y) - GAP.y};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const float height = m_reading.horizontal ? update.size.y : FrameGetFontHeight(m_frame);
        float left = 0, top = update.size.y;
        for (size_t i = 0; i < m_reading.strings.Count(); ++i) {
            const std::u16string& text = m_reading.strings[i];
            const RectF rect = {left, top - height, update.size.x, top};
            if (update.HasLayer(FRAME_CONTENT_TEXT))
                FrameSendMsg(m_frame, CTL_IMEREADING_MSG_DRAW_TEXT,
                             {text, rect, FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE});
            if (m_reading.horizontal) {
                left += GetWidth(text) + GAP.x;
                continue;
            }
            if (i == m_reading.selected && update.HasLayer(FRAME_CONTENT_CLIENT))
                FrameDrawElement(m_frame, CTL_IMEREADING_ELEMENT_MARK, 0, rect, FRAME_CONTENT_CLIENT);
            top -= height + GAP.y;
        }
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element > CTL_IMEREADING_ELEMENT_MARK) return;
        const uint32_t color = draw.element == FRAME_ELEMENT_BACKGROUND ? COLOR_WINDOW : COLOR_MARK;
        model = FrameAddColor(m_frame, draw.rect, color, draw.layer);
    }

private:
    float GetWidth(std::u16string_view text) const {
        return FrameMeasureText(m_frame, text, {0, 0, FRAME_LENGTH_UNBOUNDED, 0}, {FRAME_TEXT_SINGLE_LINE}).x;
    }

    ImeReading m_reading = {};
};

}  // namespace

constinit const TFrameProc<> CtlImeReadingProc = FrameProcOf<CCtlImeReading>("CtlImeReading");
