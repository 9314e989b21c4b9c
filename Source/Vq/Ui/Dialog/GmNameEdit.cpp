#include "Vq/Ui/Dialog/GmNameEdit.h"

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Text/Assets.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Name/GmName.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"

namespace {

std::u16string Normalize(std::u16string name) {
    GmNameNormalize(name);
    return name;
}

std::u16string JoinWords(std::u16string_view typed) {
    std::u16string joined;
    for (const char16_t c : typed) {
        const bool isBlank = StrTrim(std::u16string_view(&c, 1)).empty();
        if (!isBlank || (!joined.empty() && joined.back() != u' ')) joined += isBlank ? u' ' : c;
    }
    return std::u16string(StrTrim(joined));
}

class CNameEdit final : public CFrameClass {
public:
    static FrameRecipe Base(const GmNameEdit&) { return CtlDefDlgProc(); }

    void OnFrameCreate(const GmNameEdit& edit) {
        m_name = edit.name;
        m_isExact = edit.isExact;
        GmNameEditCreate(m_frame, edit.prompt, edit.confirmCaption);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        GmNameEditValidate(m_frame, m_name, notify, m_isExact);
    }
    void Arrange(CFrameMargins& margins) override { GmNameEditLayout(m_frame, margins); }

private:
    std::u16string m_name;
    bool m_isExact = false;
};

}  // namespace

constinit const TFrameProc<GmNameEdit> GmNameEditProc = FrameProcOf<CNameEdit>("GmNameEdit");

void GmNameEditCreate(FrameId dialog, CodedView prompt, CodedView confirmCaption, uint32_t boxStyles) {
    constexpr uint32_t button = FRAME_STYLE_MEASURED | UI_CTL_BTN_STYLE_FACE;
    FrameCreate(dialog, FRAME_STYLE_MEASURED, NAME_EDIT_PROMPT, CtlTextProc(prompt));
    FrameSetFocus(FrameCreate(dialog,
                              FRAME_STYLE_MEASURED | CTL_STYLE_FOCUSABLE | CTL_EDIT_STYLE_CAPITALIZE |
                                  CTL_EDIT_STYLE_ENABLE_IME | boxStyles,
                              NAME_EDIT_BOX, UiCtlEditProc()));
    FrameCreate(dialog, button | CTL_BTN_STYLE_DEFAULT | FRAME_STYLE_DISABLED, NAME_EDIT_CONFIRM,
                UiCtlBtnProc(confirmCaption));
    FrameCreate(dialog, button | CTL_BTN_STYLE_CANCEL, NAME_EDIT_CANCEL,
                UiCtlBtnProc(TextEncodeId(TEXT_CANCEL)));
    FrameSetTextStyle(dialog, TEXT_STYLE_HEADER2);
}

void GmNameEditValidate(FrameId dialog, std::u16string_view name, FrameNotifyMsg& notify, bool isExact) {
    notify.On(NAME_EDIT_BOX, CTL_EDIT_NOTIFY_CHANGED, [&] {
        const std::u16string typed = CtlEditGetText(FrameGetChild(dialog, NAME_EDIT_BOX));
        FrameEnable(FrameGetChild(dialog, NAME_EDIT_CONFIRM),
                    isExact ? JoinWords(typed) == name : Normalize(typed) == Normalize(std::u16string(name)));
    });
    notify.On(NAME_EDIT_CONFIRM, CTL_BTN_NOTIFY_CLICKED, [&] {
        FrameNotify(dialog, NAME_EDIT_NOTIFY_ACCEPTED, name);
        FrameDestroy(dialog);
    });
    notify.On(NAME_EDIT_CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] {
        FrameNotify(dialog, NAME_EDIT_NOTIFY_CANCELLED);
        FrameDestroy(dialog);
    });
}

void GmNameEditLayout(FrameId dialog, CFrameMargins& margins) {
    constexpr float PROMPT_WIDTH = 300, LEAST_WIDTH = 240, BUTTON_WIDTH = 120;
    constexpr uint32_t row = FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y;
    const float gap = FrameGetFontHeight(dialog);
    margins.Place(FrameGetChild(dialog, NAME_EDIT_PROMPT), row | FRAME_MARGINS_LEFT,
                  {FrameAtMost(PROMPT_WIDTH)});
    margins.Shrink(gap, FRAME_MARGINS_TOP);
    margins.Place(FrameGetChild(dialog, NAME_EDIT_BOX), row | FRAME_MARGINS_FILL_X,
                  {FrameAtLeast(LEAST_WIDTH)});
    margins.Shrink(gap, FRAME_MARGINS_TOP);
    for (const uint32_t button : {NAME_EDIT_CANCEL, NAME_EDIT_CONFIRM})
        margins.Place(FrameGetChild(dialog, button),
                      FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X,
                      {FrameAtLeast(BUTTON_WIDTH)});
}
