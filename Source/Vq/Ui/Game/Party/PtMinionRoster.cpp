#include "Vq/Ui/Game/Party/PtMinionRoster.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtRoster.h"

namespace {

class CMinionRoster final : public CUiPanel {
    enum { LIST };

public:
    void OnFrameCreate() {
        const auto makeRow = [](uint32_t row) { return PtMakeMemberRow(row); };
        Create(LIST, UiCtlViewProc({0, GmCtlGroupListProc({makeRow})}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_MINION_ADDED,
                                UI_MSG_PARTY_MINION_REMOVED);
        PtRegisterMemberListMsgs(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_MINION_ADDED, UI_MSG_PARTY_MINION_REMOVED);
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) FitList();
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        desired.y = std::min(desired.y, PtGetWindowHeightMax());
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(LIST), FRAME_MARGINS_FILL); }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL,
                  [](TArray<GmCtlGroup>& groups) { PtAddMinionGroups(PARTY_OWN, groups); });
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [&] { FitList(); });
    }

private:
    // Even if the player has stretched the window.
    void FitList() const { FrameSetHeight(m_frame, 0); }
};

}  // namespace

constinit const TFrameProc<> PtMinionRosterProc = FrameProcOf<CMinionRoster>("PtMinionRoster");

void PtAddMinionGroups(uint32_t party, TArray<GmCtlGroup>& groups) {
    GmCtlGroup minions = {
        .code = 0, .title = CodedString(TextEncodeId(TEXT_DLG_MINIONS)), .hasInertName = true};
    GmCtlGroup spirits = {
        .code = 1, .title = CodedString(TextEncodeId(TEXT_PT_SPIRITS)), .hasInertName = true};
    for (const AgentId agent : PartyCliGetMinions(party)) {
        const uint32_t flags = CharCliMinionGetClassData(agent).flags;
        if (flags & CHAR_CLASS_FLAG_SPIRIT)
            spirits.ids.Add(PtGetRow({GM_PARTY_MINION, agent}));
        else if (flags & CHAR_CLASS_FLAG_MINION)
            minions.ids.Add(PtGetRow({GM_PARTY_MINION, agent}));
    }
    groups.Add(std::move(minions));
    groups.Add(std::move(spirits));
}
