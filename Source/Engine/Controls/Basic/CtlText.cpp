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
        FrameAddText(m_frame, m_text.Get(), {0, 0, update.size.x, update.size.y}, m_format,
                     FRAME_CONTENT_TEXT, {}, HasStyle(CTLTEXT_STYLE_MODEL) ? &m_tint.models : nullptr);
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
    CFrameText m_text{
        m_frame, [this] { CtlInvalidate(m_frame, CTL_TEXT_LAYER); },
        [this](bool isTemporary) { FrameNotify(m_frame, CTLTEXT_NOTIFY_DECODED, isTemporary); }};
    FrameTextFormat m_format;
    CtlTint m_tint = {0xFFFFFFFF};
};

}  // namespace

constinit const TFrameProc<CodedString> CtlTextProc = FrameProcOf<CCtlText>("CtlText");
