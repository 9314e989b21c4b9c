#include "Vq/Ui/Controls/UiCtlText.h"

#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

namespace {

class CLabel : public CUiSkin {
public:
    static FrameRecipe Base(const CodedString& text) { return CtlTextProc(text); }
};

class CHeading final : public CLabel {
public:
    void OnFrameCreate() { FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER2); }
    void OnFrameGetInsets(FrameInsets& insets) override {
        const float room = HasStyle(CTLTEXT_STYLE_VCENTER) ? FrameGetFontHeight(m_frame) / 2 : 0;
        Answer(insets, {0, room, 0, room});
    }
};

class CStrip final : public CLabel {
public:
    void OnFrameCreate() {
        CtlTextSetColor(m_frame, UI_COLOR_WHITE);
        CtlTextSetFontFlags(m_frame, GR_FONT_FLAG_SHADOW);
        FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER2);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {12, 8, 12, 8}); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(UI_LAYER_BUTTONS)) AddThirds(update.frameRect, PICTURE_RIBBON, UI_LAYER_BUTTONS);
    }
};

class CCaption final : public CLabel {
public:
    void OnFrameCreate() { FrameSetTextStyle(m_frame, TEXT_STYLE_LABEL); }
};

class CShyText final : public CLabel {
public:
    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_MOUSE_FOCUS_CHANGED); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_TEXT_SHY_MSG_WATCH, [&](std::optional<uint32_t> code) {
            m_watched = code;
            Follow(FrameGetMouseFocus());
        });
        msg.On(FRAME_MSG_MOUSE_FOCUS_CHANGED,
               [&](const FrameMsgMouseFocusChanged& change) { Follow(change.focus); });
    }

private:
    void Follow(FrameId hovered) {
        constexpr float faint = 0.2f, outSeconds = 0.2f, inSeconds = 0.6f;
        const FrameId sibling = m_watched ? FrameGetChild(FrameGetParent(m_frame), *m_watched) : FrameId();
        const bool isFaded = sibling && hovered && FrameContains(sibling, hovered);
        if (std::exchange(m_isFaded, isFaded) == isFaded) return;
        if (isFaded)
            FrameFadeOpacity(m_frame, 1, faint, outSeconds);
        else
            FrameFadeOpacity(m_frame, faint, 1, inSeconds);
    }

    std::optional<uint32_t> m_watched;
    bool m_isFaded = false;
};

class CStatFrame final : public CUiSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {6, 4, 6, 2}); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            AddThirds(update.frameRect, PICTURE_PANEL_SUNKEN, FRAME_CONTENT_BACKGROUND);
    }
};

class CStatValue final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text, uint32_t& styles) {
        styles |= CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_CENTER;
        return CtlTextProc(text);
    }

    void OnFrameCreate() {
        CtlTextSetColor(m_frame, UI_COLOR_TEXT);
        CtlTextSetFontFlags(m_frame, GR_FONT_FLAG_GLOW);
        FrameAddClass(m_frame, UiCtlStatFrameProc());
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        PassOn();
        desired.y = std::max(desired.y, 23.0f);
    }
};

class CStat final : public CUiSkin {
    enum { NAME, VALUE };

public:
    void OnFrameCreate() {
        CtlTextSetColor(Create(NAME, CtlTextProc(), CTLTEXT_STYLE_SINGLE_LINE | FRAME_STYLE_MEASURED),
                        UI_COLOR_GOLD);
        Create(VALUE, UiCtlStatValueProc(), FRAME_STYLE_MEASURED);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {0, 2, 0, 2}); }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(VALUE), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(5, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_STAT_MSG_SET_NAME, [&](CodedView name) { CtlTextSetCodedText(Child(NAME), name); });
        msg.On(UI_CTL_STAT_MSG_SET_TEXT, [&](CodedView text) { CtlTextSetCodedText(Child(VALUE), text); });
        msg.On(UI_CTL_STAT_MSG_SET_NUMBER, [&](int64_t number) {
            CtlTextSetCodedText(Child(VALUE), number < 0 ? TextEncodeId(TEXT_NEGATIVE_NUMBER, -number)
                                                         : TextEncodeId(TEXT_ID_NUMBER, number));
        });
    }
};

}  // namespace

constinit const TFrameProc<CodedString> UiCtlTextProc = FrameProcOf<CHeading>("UiCtlText");
constinit const TFrameProc<CodedString> UiCtlTextStripProc = FrameProcOf<CStrip>("UiCtlTextStrip");
constinit const TFrameProc<CodedString> UiCtlTextStyle3Proc = FrameProcOf<CCaption>("UiCtlTextStyle3");
constinit const TFrameProc<CodedString> UiCtlTextShyProc = FrameProcOf<CShyText>("UiCtlTextShy");
constinit const TFrameProc<> UiCtlStatProc = FrameProcOf<CStat>("UiCtlStat");
constinit const TFrameProc<CodedString> UiCtlStatValueProc = FrameProcOf<CStatValue>("UiCtlStatValue");
constinit const TFrameProc<> UiCtlStatFrameProc = FrameProcOf<CStatFrame>("UiCtlStatFrame");
