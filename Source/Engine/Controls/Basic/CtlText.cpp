#include "Engine/Controls/Basic/CtlText.h"

#include "Engine/Controls/Basic/CtlTint.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"

namespace {

constexpr std::pair<uint32_t, uint32_t> LAYOUT_FLAGS[] = {
    {CTLTEXT_STYLE_CENTER, FRAME_TEXT_CENTER},           {CTLTEXT_STYLE_RIGHT, FRAME_TEXT_RIGHT},
    {CTLTEXT_STYLE_BOTTOM, FRAME_TEXT_BOTTOM},           {CTLTEXT_STYLE_VCENTER, FRAME_TEXT_VCENTER},
    {CTLTEXT_STYLE_SINGLE_LINE, FRAME_TEXT_SINGLE_LINE},
};

class CCtlText final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const CodedString& text) {
        for (const auto& [style, flag] : LAYOUT_FLAGS)
            if (HasStyle(style)) m_format.layoutFlags |= flag;
        FrameIgnoreMouse(m_frame);
        FrameSetGamepadFlags(m_frame, 0, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP);
        m_text.SetCoded(text);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (m_text.Get().empty())
            desired = {0, HasStyle(CTLTEXT_STYLE_SINGLE_LINE) ? FrameGetFontHeight(m_frame) : 0};
        else
            desired = FrameMeasureText(m_frame, m_text.Get(), {0, 0, available.x, available.y}, m_format);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TEXT)) return;
        m_tint.models.Clear();
        const RectF rect = {0, 0, update.size.x, update.size.y};
        if (!HasStyle(CTLTEXT_STYLE_SINGLE_LINE) || !DrawCutLine(rect)) Draw(m_text.Get(), rect, m_format);
        m_tint.Apply();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
        msg.On(CTLTEXT_MSG_GET_CODED_TEXT, [&](CodedString& reply) {
            reply = m_text.GetCoded();
            if (reply.IsEmpty() && !m_text.Get().empty()) reply = TextEncodeId(TEXT_ID_LITERAL, m_text.Get());
        });
        msg.On(CTLTEXT_MSG_GET_COLOR, [&](uint32_t& reply) { reply = m_format.color; });
        msg.On(CTLTEXT_MSG_GET_DECODED_TEXT, [&](std::u16string& reply) { reply = m_text.Get(); });
        msg.On(CTLTEXT_MSG_SET_MODEL_COLOR, [&](uint32_t color) {
            ASSERT(HasStyle(CTLTEXT_STYLE_MODEL));
            m_tint.Set(color);
        });
        msg.On(CTLTEXT_MSG_SET_COLOR, [&](uint32_t color) {
            if (std::exchange(m_format.color, color) != color)
                FrameClearContentLayers(m_frame, CTL_TEXT_LAYER);
        });
        msg.On(CTLTEXT_MSG_SET_FONT_FLAGS, [&](uint32_t flags) {
            if (std::exchange(m_format.fontFlags, flags) != flags) CtlInvalidate(m_frame, CTL_TEXT_LAYER);
        });
        msg.On(CTLTEXT_MSG_SET_CODED_TEXT, [&](CodedView text) { m_text.SetCoded(text); });
        msg.On(CTLTEXT_MSG_SET_TEXT, [&](std::u16string_view text) { m_text.SetPlain(text); });
    }

private:
    void Draw(std::u16string_view text, const RectF& rect, const FrameTextFormat& format) {
        FrameAddText(m_frame, text, rect, format, FRAME_CONTENT_TEXT, {},
                     HasStyle(CTLTEXT_STYLE_MODEL) ? &m_tint.models : nullptr);
    }

    // A line without room for all of it ends in dots, so that nobody takes it for the whole.
    bool DrawCutLine(const RectF& rect) {
        constexpr std::u16string_view dots = u"…";
        size_t chars = 0;
        FrameMeasureText(m_frame, m_text.Get(), rect, m_format, {.chars = &chars});
        RectF start = rect;
        start.x1 -= FrameMeasureText(m_frame, dots, rect, m_format).x;
        if (chars >= m_text.Get().size() || start.x1 <= start.x0) return false;
        FrameTextFormat format = m_format;
        format.layoutFlags &= ~(FRAME_TEXT_CENTER | FRAME_TEXT_RIGHT);
        Draw(m_text.Get(), start, format);
        const float end = FrameMeasureText(m_frame, m_text.Get(), start, format).x;
        Draw(dots, {end, rect.y0, rect.x1, rect.y1}, format);
        return true;
    }

    CFrameText m_text{
        m_frame, [this] { CtlInvalidate(m_frame, CTL_TEXT_LAYER); },
        [this](bool isTemporary) { FrameNotify(m_frame, CTLTEXT_NOTIFY_DECODED, isTemporary); }};
    FrameTextFormat m_format;
    CtlTint m_tint = {0xFFFFFFFF};
};

}  // namespace

constinit const TFrameProc<CodedString> CtlTextProc = FrameProcOf<CCtlText>("CtlText");
