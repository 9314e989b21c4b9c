#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/AutoTourn/AtnTournament.h"
#include "Vq/Ui/Game/Controls/GmCard.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

class CTournamentEntry final : public CGmListRow {
    enum { TITLE, TAKES_PART };
    static constexpr float HEIGHT = 28;

    void Build() override {
        constexpr uint32_t styles = CTLTEXT_STYLE_VCENTER;
        GmCtlRowSetTitle(m_frame,
                         AddText(TITLE, TEXT_ID_EMPTY, {.fontFlags = GR_FONT_FLAG_GLOW, .styles = styles}));
        AddText(TAKES_PART, TEXT_TOURN_TAKES_PART, {.textStyle = TEXT_STYLE_DEEMPHASIS, .styles = styles});
    }
    void Refresh() override {
        const Tournament* tournament = MissionCliTournGet(GetId());
        if (!tournament) return;
        CtlTextSetCodedText(Child(TITLE), AtnTournamentFormatTitle(tournament->info));
        FrameShow(Child(TAKES_PART), MissionCliTournGetFirstNotice(GetId()) != 0);
        FrameInvalidateLayout(m_frame);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        const FrameMarginsParams high = {.height = FrameExactly(HEIGHT)};
        if (FrameIsShown(Child(TAKES_PART))) {
            margins.Place(Child(TAKES_PART),
                          FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, high);
            margins.Shrink(2, FRAME_MARGINS_RIGHT);
        }
        margins.PlaceRow(Child(TITLE), high);
    }
};
constinit const TFrameProc<uint32_t> TournamentEntryProc =
    FrameProcOf<CTournamentEntry>("AtnTournamentEntry");

class CTournaments final : public CUiPanel {
    enum { CLOSE, VIEW, HEADING, TOURNAMENTS, DETAIL };

public:
    void OnFrameCreate() {
        AddText(HEADING, TEXT_TOURN_HEADING);
        const FrameId tournaments =
            Create(TOURNAMENTS,
                   UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST | CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR,
                                  CtlFrameListSelectProc()}),
                   CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(tournaments, UiCtlPanelProc());
        Create(DETAIL, AtnTournamentDetailProc(), FRAME_STYLE_MEASURED);
        AddButton(CLOSE, TEXT_CLOSE);
        AddButton(VIEW, TEXT_TOURN_VIEW);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_TOURN_LIST, UI_MSG_PARTY_BATTLES_CHANGED);
        List();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_TOURN_LIST, [&] { List(); });
        msg.On(UI_MSG_PARTY_BATTLES_CHANGED, [&] { List(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TOURNAMENTS, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t) { Show(); });
        notify.On(TOURNAMENTS, CTL_FRAMELIST_NOTIFY_DESELECTED, [&](uint32_t) { Show(); });
        notify.On(TOURNAMENTS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& entry) {
            entry.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { CtlBtnClick(Child(VIEW)); });
        });
        notify.On(VIEW, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (const uint32_t tournament = GetSelected())
                FrameNotify(m_frame, ATN_TOURNAMENTS_NOTIFY_VIEW, tournament);
        });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ATN_TOURNAMENTS_NOTIFY_CLOSE); });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float buttonWidthMin = 120;
        const float line = FrameGetFontHeight(m_frame);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(HEADING));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(VIEW)}, 0, FrameAtLeast(buttonWidthMin));
        margins.Shrink(line, FRAME_MARGINS_BOTTOM);

        GmCardPlace(margins, Child(DETAIL), {.gap = line});
        margins.Place(Child(TOURNAMENTS), FRAME_MARGINS_FILL);
    }

private:
    uint32_t GetSelected() const { return CtlFrameListGetSelection(Child(TOURNAMENTS)).value_or(0); }

    // Lists the tournaments by their start.
    void List() const {
        TArray<const Tournament*> tournaments;
        for (const Tournament& tournament : MissionCliTournGetAll()) tournaments.Add(&tournament);
        std::ranges::stable_sort(tournaments, {},
                                 [](const Tournament* tournament) { return tournament->info.times.start; });
        TArray<uint32_t> ids;
        for (const Tournament* tournament : tournaments) ids.Add(tournament->id);
        GmListFollow(Child(TOURNAMENTS), ids, TournamentEntryProc);
        Show();
    }
    void Show() const {
        FrameSendMsg(Child(DETAIL), ATN_DETAIL_MSG_SHOW, GetSelected());
        FrameEnable(Child(VIEW), GetSelected() != 0);
        FrameInvalidateLayout(m_frame);
    }
};

}  // namespace

constinit const TFrameProc<> AtnTournamentsProc = FrameProcOf<CTournaments>("AtnTournaments");
