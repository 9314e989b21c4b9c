#include "Vq/Ui/Game/Party/GmPartyContext.h"

#include "Engine/Text/Assets.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class CPartyContext final : public CUiPanel {
    enum { QUESTION, ACCEPT, CANCEL };

public:
    void OnFrameCreate(const GmPartyContext& context) {
        m_context = context;
        const bool isPlayer = context.member.kind == GM_PARTY_PLAYER;
        const auto question = context.invites ? isPlayer ? TEXT_PT_ASK_INVITE : TEXT_PT_ASK_HIRE
                              : isPlayer      ? TEXT_PT_ASK_REMOVE
                                              : TEXT_PT_ASK_DISMISS;
        AddMarkup(QUESTION, TextEncodeId(question, context.name), {.color = UI_COLOR_TEXT});
        AddButton(ACCEPT, context.invites ? TEXT_PT_INVITE : TEXT_PT_REMOVE,
                  {CTL_BTN_STYLE_KEYS, u"Accept", UI_CTL_BTN_MIN_WIDTH_100});
        AddButton(CANCEL, TEXT_CANCEL, {CTL_BTN_STYLE_CANCEL, u"Cancel", UI_CTL_BTN_MIN_WIDTH_100});
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float width = 300, gap = 12;
        margins.PlaceRow(Child(QUESTION),
                         {.width = margins.IsMeasuring() ? FrameExactly(width) : FrameLength()});
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(ACCEPT)}, 4);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACCEPT, CTL_BTN_NOTIFY_CLICKED, [&] { Act(); });
        for (const uint32_t button : {ACCEPT, CANCEL})
            notify.On(button, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
    }

private:
    // Much may have changed since the question.
    void Act() const {
        const GmPartyMember& member = m_context.member;
        if (PtGetMemberName(member) != m_context.name) return;
        if (!m_context.invites && PtSelectionCanRemove(member)) PtSelectionRemove(member);
        if (m_context.invites && PtCanAdd(member)) PtInvite(member);
    }

    GmPartyContext m_context;
};

}  // namespace

constinit const TFrameProc<GmPartyContext> GmPartyContextProc = FrameProcOf<CPartyContext>("GmPartyContext");

void PtActOnTarget() {
    if (!MissionCliIsInOutpost() || !PtCanFormParty()) return;
    const GmPartyMember target = PtMemberOfAgent(AvGetTarget());
    if (!target) return FrameBroadcastMsg(UI_MSG_PARTY_SEARCH_TOGGLE);
    const bool invites = !PtIsInParty(PARTY_OWN, target);
    if (invites ? PtCanAdd(target) : PtSelectionCanRemove(target))
        GmViewGet().OpenDialog(DLG_PARTY_CONTEXT_MENU,
                               GmPartyContext{invites, target, PtGetMemberName(target)});
}
