#include "Engine/Controls/Basic/CtlTextBtn.h"

#include "Engine/Controls/Basic/CtlTint.h"
#include "Engine/Controls/CtlInput.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"

namespace {

class CCtlTextBtn final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const CodedString& text) {
        FrameSetCursor(m_frame, FRAME_CURSOR_HAND);
        m_text.SetCoded(text);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (m_press.Down(mouse) && ClicksOnPress()) Click(mouse.flags & FRAME_MOUSE_DOUBLE_CLICK);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override { m_press.Move(mouse); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (m_press.Up(mouse) && mouse.isOver && !ClicksOnPress()) Click();
    }
    void OnFrameMouseFocus(bool isOver) override {
        FrameClearContent(m_frame);
        FrameNotify(m_frame, CTL_TEXTBTN_NOTIFY_HOVER, isOver);
    }

    void OnFrameFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (!CtlIsClickKey(key.key)) return;
        Stop();
        if (!key.repeat && m_press.Set(true) && ClicksOnPress()) Click();
    }
    void OnFrameKeyUp(const FrameMsgKeyUp& key) override {
        if (CtlIsClickKey(key.key) && m_press.Set(false) && key.isReleased && !ClicksOnPress()) Click();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasureText(m_frame, m_text.Get(), {0, 0, available.x, available.y},
                                   {.fontFlags = m_fontFlags});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TEXT)) return;
        m_tint.models.Clear();
        CtlAddText(m_frame,
                   {m_text.Get(),
                    update.frameRect,
                    FRAME_TEXT_VCENTER,
                    m_fontFlags,
                    {},
                    HasStyle(CTL_TEXTBTN_STYLE_TINT) ? &m_tint.models : nullptr},
                   FrameHasMouseFocus(m_frame) ? m_hoverColor : m_color);
        m_tint.Apply();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
        msg.On(CTL_TEXTBTN_MSG_CLICK, [&] {
            if (!m_press.IsPressed()) Click();
        });
        msg.On(CTL_TEXTBTN_MSG_GET_COLOR, [&](uint32_t& reply) { reply = m_color; });
        msg.On(CTL_TEXTBTN_MSG_GET_HOVER_COLOR, [&](uint32_t& reply) { reply = m_hoverColor; });
        msg.On(CTL_TEXTBTN_MSG_GET_TEXT, [&](std::u16string& reply) { reply = m_text.Get(); });
        msg.On(CTL_TEXTBTN_MSG_GET_TEXT_LENGTH, [&](size_t& reply) { reply = m_text.Get().size(); });
        msg.On(CTL_TEXTBTN_MSG_SET_COLOR, [&](uint32_t color) { SetColor(m_color, color); });
        msg.On(CTL_TEXTBTN_MSG_SET_HOVER_COLOR, [&](uint32_t color) { SetColor(m_hoverColor, color); });
        msg.On(CTL_TEXTBTN_MSG_SET_FONT_FLAGS, [&](uint32_t flags) {
            if (std::exchange(m_fontFlags, flags) != flags) CtlInvalidate(m_frame);
        });
        msg.On(CTL_TEXTBTN_MSG_SET_TINT, [&](uint32_t color) { m_tint.Set(color); });
        msg.On(CTL_TEXTBTN_MSG_SET_CODED_TEXT, [&](CodedView text) { m_text.SetCoded(text); });
        msg.On(CTL_TEXTBTN_MSG_SET_TEXT, [&](std::u16string_view text) { m_text.SetPlain(text); });
    }

private:
    bool ClicksOnPress() const { return HasStyle(CTL_TEXTBTN_STYLE_CLICK_ON_PRESS); }
    void Click(bool isDouble = false) const { FrameNotify(m_frame, CTL_TEXTBTN_NOTIFY_CLICKED, isDouble); }
    void SetColor(uint32_t& member, uint32_t color) const {
        if (std::exchange(member, color) != color) FrameClearContent(m_frame);
    }

    CFrameText m_text{m_frame, nullptr, [this](bool) { FrameNotify(m_frame, CTL_TEXTBTN_NOTIFY_DECODED); }};
    CtlPress m_press;
    uint32_t m_color = CTL_TEXTBTN_COLOR;
    uint32_t m_hoverColor = CTL_TEXTBTN_HOVER_COLOR;
    uint32_t m_fontFlags = GR_FONT_FLAG_UNDERLINE;
    CtlTint m_tint = {0};
};

}  // namespace

constinit const TFrameProc<CodedString> CtlTextBtnProc = FrameProcOf<CCtlTextBtn>("CtlTextBtn");
