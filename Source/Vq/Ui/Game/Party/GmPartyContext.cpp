#include "Vq/Ui/Game/Party/GmPartyContext.h"

#include "Vq/Ui/Controls/UiPanel.h"

namespace {

class CPartyContext final : public CUiPanel {
    enum { QUESTION, ACCEPT, CANCEL };

public:
    void OnFrameCreate(const GmPartyContext& context) {
        m_action = context.action;
        AddMarkup(QUESTION, context.question, {.color = UI_COLOR_TEXT});
        AddButton(ACCEPT, context.accept, {CTL_BTN_STYLE_KEYS, u"Accept", UI_CTL_BTN_MIN_WIDTH_100});
        AddButton(CANCEL, context.cancel, {CTL_BTN_STYLE_CANCEL, u"Cancel", UI_CTL_BTN_MIN_WIDTH_100});
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float width = 300, gap = 12;
        margins.PlaceRow(Child(QUESTION),
                         {.width = margins.IsMeasuring() ? FrameExactly(width) : FrameLength()});
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(ACCEPT)}, 4);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, PARTY_CONTEXT_NOTIFY_CHOSEN, m_action); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
    }

private:
    GmPartyAction m_action;
};

}  // namespace

constinit const TFrameProc<GmPartyContext> GmPartyContextProc = FrameProcOf<CPartyContext>("GmPartyContext");
