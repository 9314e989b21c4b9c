#include "Vq/Ui/Account/Concise/ActDlgConcise.h"

#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/ActPanel.h"
#include "Vq/Ui/Account/Concise/Assets.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"

namespace {

class CConciseOffer final : public CActPanel {
    enum { CHOOSE_SHORT, CHOOSE_FULL, QUESTION, SHORT, FULL };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_MODAL | FRAME_STYLE_POPUP;
        return CActPanel::Base();
    }

    void OnFrameCreate() {
        const CodedView name = TextEncodeId(ConstSkillGetData(SKILL_IN_EXAMPLES).name);
        AddMarkup(QUESTION, TEXT_CONCISE_QUESTION);
        AddMarkup(FULL,
                  TextEncodeId(TEXT_CONCISE_FULL, name, GmSkGetDescriptionInForm(SKILL_IN_EXAMPLES, false)));
        AddButton(CHOOSE_FULL, TEXT_CONCISE_CHOOSE_FULL);
        AddMarkup(SHORT,
                  TextEncodeId(TEXT_CONCISE_SHORT, name, GmSkGetDescriptionInForm(SKILL_IN_EXAMPLES, true)));
        AddButton(CHOOSE_SHORT, TEXT_CONCISE_CHOOSE_SHORT);
        FrameGamepadRegister(m_frame);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float widthMin = 400;
        const float line = FrameGetFontHeight(m_frame);
        const FrameLength width =
            FrameExactly(std::max({widthMin, FrameMeasureUnbounded(Child(CHOOSE_SHORT)).x,
                                   FrameMeasureUnbounded(Child(CHOOSE_FULL)).x}));
        margins.Shrink(line / 2, FRAME_MARGINS_EDGES);
        margins.PlaceCenteredRow(Child(QUESTION), {width});
        for (const auto& [text, button] : {std::pair(FULL, CHOOSE_FULL), std::pair(SHORT, CHOOSE_SHORT)}) {
            margins.Shrink(2 * line, FRAME_MARGINS_TOP);
            margins.PlaceCenteredRow(Child(text), {width});
            margins.Shrink(line, FRAME_MARGINS_TOP);
            margins.PlaceCenteredRow(Child(button));
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHOOSE_SHORT, CTL_BTN_NOTIFY_CLICKED, [&] { Choose(true); });
        notify.On(CHOOSE_FULL, CTL_BTN_NOTIFY_CLICKED, [&] { Choose(false); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { FrameAddClass(m_frame, UiCtlDlgProc()); });
    }

private:
    void Choose(bool isConcise) const {
        PrefSetFlag(PREF_FLAG_CONCISE_SKILL_TEXT, isConcise);
        PrefSetFlag(PREF_FLAG_OFFER_CONCISE_TEXT, false);
        FrameNotify(m_frame, isConcise ? ACT_CONCISE_NOTIFY_CONCISE : ACT_CONCISE_NOTIFY_FULL);
        FrameDestroy(m_frame);
    }
};

}  // namespace

constinit const TFrameProc<> ActDlgConciseSkillTextOfferProc =
    FrameProcOf<CConciseOffer>("ActDlgConciseSkillTextOffer");
