#include "Vq/Ui/Controls/UiCtlTip.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Ui/Controls/IUiSkin.h"

namespace {

class CTipBox final : public CUiSkin {
    static constexpr Coord2f CLOSE_BUTTON = {4, 4};

public:
    void OnFrameGetInsets(FrameInsets& insets) override {
        Answer(insets, {7, 9, 7, HasFlag(UI_CTL_TIP_CLOSE) ? 20.0f : 9.0f});
    }
    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        if (HasFlag(UI_CTL_TIP_CLOSE) && IUiHitsCornerButton(hit, CLOSE_BUTTON))
            Answer(element, FRAME_HIT_CLOSE);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const bool isFilled = m_fill >> 24;
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && isFilled)
            FrameAddColor(m_frame, UiRectGrow(update.frameRect, -2), m_fill, FRAME_CONTENT_BACKGROUND);
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            AddThirds(update.frameRect, isFilled ? PICTURE_TIP_CLEAR : PICTURE_TIP, FRAME_CONTENT_DECORATION);
        if (update.HasLayer(UI_LAYER_BUTTONS) && HasFlag(UI_CTL_TIP_CLOSE))
            AddCloseButton(update, CLOSE_BUTTON);
    }
    void OnMessage(FrameMsg& msg) override {
        RedrawButtonsOnHover(msg);
        msg.On(UI_CTL_TIP_MSG_SET_FILL, [&](uint32_t fill) {
            if (std::exchange(m_fill, fill) != fill) FrameClearContent(m_frame);
        });
    }

private:
    uint32_t m_fill = 0;
};

class CHint final : public CUiSkin {
    static constexpr Coord2f CLOSE_BUTTON = {2, 10};

public:
    void OnFrameGetInsets(FrameInsets& insets) override {
        Answer(insets, {10, 12, 10, HasFlag(UI_CTL_HINT_CLOSE) ? 26.0f : 12.0f});
    }
    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        if (HasFlag(UI_CTL_HINT_CLOSE) && IUiHitsCornerButton(hit, CLOSE_BUTTON))
            Answer(element, FRAME_HIT_CLOSE);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            AddThirds(update.frameRect,
                      HasFlag(UI_CTL_HINT_WARNING)  ? PICTURE_HINT_WARNING
                      : HasFlag(UI_CTL_HINT_NOTICE) ? PICTURE_HINT_NOTICE
                                                    : PICTURE_HINT,
                      FRAME_CONTENT_DECORATION);
        if (!update.HasLayer(UI_LAYER_BUTTONS) || !HasFlag(UI_CTL_HINT_CLOSE)) return;
        const HFrameImageList& images = HasFlag(UI_CTL_HINT_WARNING | UI_CTL_HINT_NOTICE)
                                            ? UiArtGetImages<PICTURE_HINT_WARNING_CLOSE>()
                                            : UiArtGetImages<PICTURE_HINT_CLOSE>();
        const bool isLit = update.trackElement == FRAME_HIT_CLOSE || update.clickElement == FRAME_HIT_CLOSE;
        FrameAddImage(m_frame, IUiGetCornerButton(update.frameRect, CLOSE_BUTTON), images, isLit,
                      UI_LAYER_BUTTONS);
    }
    void OnMessage(FrameMsg& msg) override { RedrawButtonsOnHover(msg); }
};

class CTipPanel final : public CUiSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override {
        if (!HasFlag(UI_CTL_PANEL_OUTLINE))
            Answer(insets, HasFlag(UI_CTL_PANEL_GLOW) ? FrameInsets{4, 9, 4, 10} : FrameInsets{6, 4, 6, 4});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const uint32_t layer = HasFlag(UI_CTL_PANEL_OUTLINE) ? FRAME_CONTENT_TOP : FRAME_CONTENT_BACKGROUND;
        if (!update.HasLayer(layer)) return;
        const HGrModel model = AddThirds(update.frameRect, GetArt(), layer);
        if (HasFlag(UI_CTL_PANEL_HALF_OPACITY)) GrModelSetAlpha(model, 0x80);
    }

private:
    FrameArt GetArt() const {
        if (HasFlag(UI_CTL_PANEL_OUTLINE)) return PICTURE_PANEL_OUTLINE;
        if (HasFlag(UI_CTL_PANEL_GLOW)) return {PICTURE_PANEL_GLOW, GR_TEXOP_ADD_ALPHA};
        if (HasFlag(UI_CTL_PANEL_RAISED)) return PICTURE_PANEL_RAISED;
        if (HasFlag(UI_CTL_PANEL_DARK)) return PICTURE_PANEL_DARK;
        return HasFlag(UI_CTL_PANEL_FRAMED) ? PICTURE_PANEL_FRAMED : PICTURE_PANEL_SUNKEN;
    }
};

class CTextTip : public CUiSkin {
public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const CodedString& text) {
        FrameIgnoreMouse(
            Create(TEXT, CtlTextMlProc(text), FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE));
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float width = HasStyle(UI_TIP_STYLE_NARROW) ? 200 : HasStyle(UI_TIP_STYLE_WIDE) ? 600 : 400;
        desired = FrameMeasure(Child(TEXT), {std::min(width, available.x), available.y});
    }

protected:
    enum { TEXT };
};

class CFactoryTip final : public CTextTip {
public:
    void OnFrameCreate(const UiTipFactory& factory) {
        ASSERT(factory);
        std::unique_ptr<UiTip> content = factory();
        m_text = content->GetText();
        CTextTip::OnFrameCreate(m_text);
        for (const FrameMsgId id : content->GetMessages()) FrameRegisterMsg(m_frame, id);
        m_content = std::move(content);
    }
    void OnMessage(FrameMsg& msg) override {
        if (!m_content || msg.Is(FRAME_MSG_MEASURE) || !m_content->OnMessage(msg) || !Child(TEXT)) return;
        // Setting the text sends more messages here. An unchanged text ends the recursion.
        const CodedString text = m_content->GetText();
        if (std::exchange(m_text, text) != text) CtlTextMlSetCodedText(Child(TEXT), text);
    }

private:
    std::unique_ptr<UiTip> m_content;
    CodedString m_text;
};

}  // namespace

constinit const TFrameProc<> UiCtlTipProc = FrameProcOf<CTipBox>("UiCtlTip");
constinit const TFrameProc<> UiCtlHintProc = FrameProcOf<CHint>("UiCtlHint");
constinit const TFrameProc<> UiCtlPanelProc = FrameProcOf<CTipPanel>("UiCtlPanel");
constinit const TFrameProc<CodedString> UiTipTextProc = FrameProcOf<CTextTip>("UiTipText");
constinit const TFrameProc<UiTipFactory> UiTipFactoryProc = FrameProcOf<CFactoryTip>("UiTipFactory");
