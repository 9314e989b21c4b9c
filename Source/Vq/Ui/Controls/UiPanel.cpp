#include "Vq/Ui/Controls/UiPanel.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Ui/Controls/UiCtlList.h"

namespace {

FrameId Dress(FrameId text, const UiPanelText& look, const TFrameMsg<uint32_t>& setColor,
              const TFrameMsg<uint32_t>& setFontFlags) {
    if (look.textStyle != FRAME_TEXT_STYLE_DEFAULT) FrameSetTextStyle(text, look.textStyle);
    if (look.color) FrameSendMsg(text, setColor, look.color);
    if (look.fontFlags) FrameSendMsg(text, setFontFlags, look.fontFlags);
    return text;
}

}  // namespace

FrameId CUiPanel::AddText(uint32_t code, CodedView text, const UiPanelText& look) const {
    return Dress(Create(code, CtlTextProc(text), FRAME_STYLE_MEASURED | look.styles, look.name), look,
                 CTLTEXT_MSG_SET_COLOR, CTLTEXT_MSG_SET_FONT_FLAGS);
}

FrameId CUiPanel::AddMarkup(uint32_t code, CodedView text, const UiPanelText& look) const {
    return Dress(Create(code, CtlTextMlProc(text), FRAME_STYLE_MEASURED | look.styles, look.name), look,
                 CTL_TEXTML_MSG_SET_COLOR, CTL_TEXTML_MSG_SET_FONT_FLAGS);
}

FrameId CUiPanel::AddButton(uint32_t code, CodedView caption, const UiPanelButton& look) const {
    return Create(code, UiCtlBtnProc(caption).WithFlags(look.classFlags),
                  FRAME_STYLE_MEASURED | UI_CTL_BTN_STYLE_FACE | look.styles, look.name);
}

FrameId CUiPanel::AddList(uint32_t code, uint32_t styles, std::u16string_view name) const {
    return Create(code, UiCtlViewProc({0, CtlFrameListProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT | styles,
                  name);
}

FrameId CUiPanel::AddSelectList(uint32_t code, uint32_t styles, std::u16string_view name) const {
    return Create(code, UiCtlViewProc({0, CtlFrameListSelectProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT | styles,
                  name);
}
