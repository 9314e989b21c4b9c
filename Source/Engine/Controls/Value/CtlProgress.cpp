#include "Engine/Controls/Value/CtlProgress.h"

#include "Base/Rtl/Format.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr float HEIGHT_IN_FONT_HEIGHTS = 1.5f;
constexpr float LEAST_FONT_HEIGHTS_FOR_TEXT = 0.85f;

uint32_t Saturate(uint64_t value) { return static_cast<uint32_t>(std::min<uint64_t>(value, UINT32_MAX)); }

class CCtlProgress final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PROGRESS_MSG_GET_CURR, [&](uint32_t& curr) { curr = m_curr; });
        msg.On(CTL_PROGRESS_MSG_GET_MAX, [&](uint32_t& max) { max = m_max; });
        msg.On(CTL_PROGRESS_MSG_SET_CURR, [&](uint32_t curr) { Set(m_curr, curr); });
        msg.On(CTL_PROGRESS_MSG_SET_MAX, [&](uint32_t max) { Set(m_max, max); });
        msg.On(CTL_PROGRESS_MSG_SET_PERCENT,
               [&](uint32_t percent) { Set(m_curr, Saturate(uint64_t{percent} * m_max / 100)); });
        msg.On(CTL_PROGRESS_MSG_SET_SPEED, [&](float speed) { SetSpeed(speed); });
        msg.On(CTL_PROGRESS_MSG_SET_CODED_TEXT, [&](CodedView text) {
            ASSERT(!HasAutoText());
            if (text != m_text.GetCoded()) m_text.SetCoded(text);
        });
        msg.On(CTL_PROGRESS_MSG_DRAW_TEXT,
               [&](const FrameTextRequest& request) { FrameAddTextEx(m_frame, request); });
        msg.On(CTL_PROGRESS_MSG_DRAW, [&](const CtlProgressDraw& draw) {
            if (draw.HasLayer(FRAME_CONTENT_CLIENT)) DrawFill(draw);
            if (draw.HasLayer(FRAME_CONTENT_TEXT)) DrawText(draw);
        });
        msg.On(CTL_PROGRESS_MSG_INVALIDATE, [&](uint32_t changed) {
            if (changed & CTL_PROGRESS_CHANGED_BAR)
                FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_CLIENT));
            if (changed & CTL_PROGRESS_CHANGED_TEXT)
                FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_TEXT));
        });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (m_speed == 0) return;
        if (m_curr <= m_max) {
            m_due += double{update.seconds} * std::abs(m_speed);
            const auto steps = static_cast<uint32_t>(std::min<double>(m_due, UINT32_MAX));
            if (!steps) return;
            m_due -= steps;
            Set(m_curr,
                m_speed > 0 ? m_curr + std::min(steps, m_max - m_curr) : m_curr - std::min(steps, m_curr));
            if (m_curr != 0 && m_curr != m_max) return;
        }
        SetSpeed(0);
        FrameNotify(m_frame, CTL_PROGRESS_NOTIFY_STOPPED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, HEIGHT_IN_FONT_HEIGHTS * FrameGetFontHeight(m_frame)};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const std::u16string text = GetText();
        FrameSendMsg(m_frame, CTL_PROGRESS_MSG_DRAW, {update, m_curr, m_max, text});
    }

private:
    bool HasAutoText() const { return HasStyle(CTL_PROGRESS_AUTO_TEXT_STYLE_MASK); }

    std::u16string GetText() const {
        if (HasStyle(CTL_PROGRESS_STYLE_TEXT_PERCENT))
            return StrPrintf(u"%u%%", m_max ? Saturate(uint64_t{m_curr} * 100 / m_max) : 0);
        return HasAutoText() ? StrPrintf(u"%u / %u", m_curr, m_max) : m_text.Get();
    }

    void Set(uint32_t& member, uint32_t value) {
        if (std::exchange(member, value) == value) return;
        CtlProgressInvalidate(m_frame,
                              CTL_PROGRESS_CHANGED_BAR | (HasAutoText() ? CTL_PROGRESS_CHANGED_TEXT : 0));
    }

    void SetSpeed(float speed) {
        m_speed = std::isfinite(speed) ? speed : 0;
        m_due = 0;
        if (m_speed != 0)
            FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        else
            FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void DrawFill(const CtlProgressDraw& draw) const {
        const bool isVertical = CtlProgressRectIsVertical(draw.frameRect);
        RectF fill = isVertical ? CtlProgressRotateRect(draw.frameRect) : draw.frameRect;
        fill.x1 = fill.x0 + fill.Width() * draw.GetFraction();
        const HGrModel model =
            FrameDrawElement(m_frame, CTL_PROGRESS_ELEMENT_FILL, 0, fill, FRAME_CONTENT_CLIENT);
        if (model && isVertical) CtlProgressRotateModels({&model, 1});
    }

    void DrawText(const CtlProgressDraw& draw) const {
        if (draw.text.empty() || CtlProgressRectIsVertical(draw.frameRect)) return;
        if (draw.frameRect.Height() < LEAST_FONT_HEIGHTS_FOR_TEXT * FrameGetFontHeight(m_frame)) return;
        FrameSendMsg(m_frame, CTL_PROGRESS_MSG_DRAW_TEXT,
                     {draw.text, draw.frameRect,
                      FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE, GR_FONT_FLAG_SHADOW});
    }

    uint32_t m_curr = 0, m_max = 100;
    float m_speed = 0;
    double m_due = 0;  // the part of a step that the time so far has left over
    CFrameText m_text{m_frame, [this] { CtlProgressInvalidate(m_frame, CTL_PROGRESS_CHANGED_TEXT); }};
};

}  // namespace

constinit const TFrameProc<> CtlProgressProc = FrameProcOf<CCtlProgress>("CtlProgress");

void CtlProgressRotateModels(std::span<const HGrModel> models) {
    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    GrTransformMultiply(GR_TRANSFORM_WORLD, {0, -1, 0, 0}, {1, 0, 0, 0}, {0, 0, 1, 0});
    for (const HGrModel& model : models) GrModelSetTransform(model, 0);
}
