#include "Vq/Ui/Pregame/Create/CrPanels.h"

namespace {

class CLabel final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString& text, uint32_t& styles) {
        styles |= CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE;
        return CtlTextProc(text);
    }
    void OnFrameCreate() {
        FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER2);
        CtlTextSetColor(m_frame, UI_COLOR_GOLD);
        CtlTextSetFontFlags(m_frame, GR_FONT_FLAG_SHADOW);
    }
    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {24, 0, 0, 0};
        Stop();
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrame(m_frame, update.frameRect, PICTURE_CREATE_LABEL, FRAME_CONTENT_BACKGROUND);
    }
};

}  // namespace

constinit const TFrameProc<CodedString> CrLabelProc = FrameProcOf<CLabel>("CrLabel");

std::optional<uint32_t> CrFindPointedChild(FrameId parent, uint32_t count,
                                           const FrameMsgMouseFocusChanged& change) {
    for (uint32_t code = 0; change.focus && code < count; ++code)
        if (FrameContains(FrameGetChild(parent, code), change.focus)) return code;
    return {};
}
