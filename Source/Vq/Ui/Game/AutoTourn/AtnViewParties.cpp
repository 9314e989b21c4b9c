#include "Vq/Ui/Game/AutoTourn/AtnViewParties.h"

#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/AutoTourn/AtnPartyList.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

constexpr GmCtlMenuLook LAYOUT_LOOK = {
    .ground = {.sheet = PICTURE_SKILL_MENU_GROUNDS, .hovered = 1, .checked = 2, .disabled = 3},
    .signs = {.sheet = PICTURE_TOURN_SIGNS, .atRest = 2, .checked = 3},
    .signStep = -2u,  // The signs are in reverse order.
    .margin = 4};

struct Layout {
    EAtnLayout layout;
    TextId name, tip;
};
constexpr Layout LAYOUTS[] = {{ATN_LAYOUT_PLAIN, TEXT_TOURN_PLAIN, TEXT_TOURN_PLAIN_TIP},
                              {ATN_LAYOUT_PAIRS, TEXT_TOURN_PAIRS, TEXT_TOURN_PAIRS_TIP}};

class CViewParties final : public CUiPanel {
    enum { DETAIL, BACK, CLOSE, STATUS, INSTANCES, LAYOUT, PARTIES };
    static constexpr float ASK_SECONDS = 5;

public:
    void OnFrameCreate(const AtnPartiesCreate& create) {
        m_create = create;
        AddText(STATUS, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_VCENTER});
        Create(INSTANCES, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        Create(LAYOUT, UiCtlDropMenuProc(GmCtlMenuFaceProc({LAYOUT_LOOK})), FRAME_STYLE_MEASURED);
        FrameShow(AddButton(BACK, TEXT_BACK), create.hasBack);
        AddButton(CLOSE, TEXT_CLOSE);
        Create(PARTIES, AtnPartyListProc(), FRAME_STYLE_PARENT_LAYOUT);
        Create(DETAIL, AtnTournamentDetailProc(), FRAME_STYLE_MEASURED);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_TOURN_LIST, UI_MSG_MISSION_TOURN_INSTANCE,
                         UI_MSG_PARTY_BATTLES_CHANGED);
        SelectFirstInstance();
        Show();
        AskForParties();
    }

    void OnFrameTimer(const FrameMsgTimer&) override { AskForParties(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_TOURN_LIST, [&] { Show(); });
        msg.On(UI_MSG_PARTY_BATTLES_CHANGED, [&] { Show(); });
        msg.On(UI_MSG_MISSION_TOURN_INSTANCE, [&](const UiTournamentInstance& news) {
            if (news.tournament == m_create.tournament && news.instance == GetInstance()) Show();
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BACK, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ATN_PARTIES_NOTIFY_BACK); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, ATN_PARTIES_NOTIFY_CLOSE); });
        notify.On(INSTANCES, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            GetInstance() = static_cast<uint32_t>(index + 1);
            Show();
            AskForParties();
        });
        notify.On(LAYOUT, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            for (const Layout& layout : LAYOUTS)
                UiCtlDropMenuAdd(Child(LAYOUT), {.value = layout.layout,
                                                 .icon = GmCtlMenuFaceProc({LAYOUT_LOOK, layout.layout}),
                                                 .text = CodedString(TextEncodeId(layout.name))});
        });
        notify.On(LAYOUT, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t layout) {
            PrefSetValue(PREF_VALUE_AUTO_TOURN_PARTY_SORT, layout);
            Show();
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float buttonWidthMin = 120;
        const float line = FrameGetFontHeight(m_frame);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(DETAIL));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(BACK)}, 0, FrameAtLeast(buttonWidthMin));
        margins.Shrink(line, FRAME_MARGINS_BOTTOM);

        float height = 0;
        for (const uint32_t code : {LAYOUT, INSTANCES, STATUS})
            if (FrameIsShown(Child(code))) height = std::max(height, FrameMeasureUnbounded(Child(code)).y);
        CFrameMargins row = margins;
        row.Shrink(row.GetRect().Height() - height, FRAME_MARGINS_BOTTOM);
        for (const uint32_t code : {LAYOUT, INSTANCES})
            if (FrameIsShown(Child(code)))
                row.Place(Child(code), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        row.Place(Child(STATUS), FRAME_MARGINS_FILL);
        margins.Shrink(height + line / 2, FRAME_MARGINS_TOP);
        margins.Place(Child(PARTIES), FRAME_MARGINS_FILL);
    }

private:
    // The instance that was shown last. It is remembered after the window has been closed.
    uint32_t& GetInstance() const { return GmContextGet().tournamentInstances[m_create.tournament]; }

    void SelectFirstInstance() const {
        const Tournament* tournament = MissionCliTournGet(m_create.tournament);
        if (tournament && (!GetInstance() || GetInstance() > tournament->info.counts.instances))
            GetInstance() = std::max(1u, MissionCliTournGetFirstNotice(m_create.tournament));
    }
    void AskForParties() const {
        MissionCliTournRequestParty(m_create.tournament, static_cast<uint16_t>(GetInstance()));
        FrameRestartTimer(m_frame, 0, ASK_SECONDS);
    }

    void Show() {
        const Tournament* tournament = MissionCliTournGet(m_create.tournament);
        if (!tournament)
            return FrameNotify(m_frame,
                               m_create.hasBack ? ATN_PARTIES_NOTIFY_BACK : ATN_PARTIES_NOTIFY_CLOSE);
        const EAtnStage stage = AtnTournamentGetStage(tournament->info);
        const uint32_t instances =
            std::min<uint32_t>(tournament->info.counts.instances, TOURNAMENT_INSTANCES_MAX);
        const auto layout = static_cast<EAtnLayout>(PrefGetValue(PREF_VALUE_AUTO_TOURN_PARTY_SORT));
        FrameSendMsg(Child(DETAIL), ATN_DETAIL_MSG_SHOW, m_create.tournament);
        CtlTextSetCodedText(Child(STATUS), FormatStatus(tournament->info));
        ListInstances({stage, instances, MissionCliTournGetFirstNotice(m_create.tournament)});
        FrameShow(Child(INSTANCES), instances != 0);
        FrameShow(Child(LAYOUT), instances && stage != ATN_ENTERING);
        UiCtlDropMenuSetValue(Child(LAYOUT), layout);
        const Layout* shown = std::ranges::find(LAYOUTS, layout, &Layout::layout);
        FrameSetTip(UiCtlDropMenuGetButton(Child(LAYOUT)), 0, UiTipTextProc(TextEncodeId(shown->tip)));
        FrameSendMsg(Child(PARTIES), ATN_PARTY_LIST_MSG_SHOW, {m_create.tournament, GetInstance(), layout});
        FrameInvalidateLayout(m_frame);
    }
    static CodedView FormatStatus(const MissionMsgTournament& tournament) {
        switch (tournament.period) {
            case TOURNAMENT_ANNOUNCED:
            case TOURNAMENT_CANCELED: return TextEncodeId(TEXT_TOURN_NOT_NOW);
            case TOURNAMENT_REGISTRATION: return TextEncodeId(TEXT_TOURN_ENTERING);
            default: return TextEncodeId(TEXT_TOURN_MATCH, AtnTournamentFormatMatch(tournament));
        }
    }

    // What the drop list of instances depends on. While this is the same, an open list stays open.
    struct Instances {
        EAtnStage stage;
        uint32_t count, own;

        bool operator==(const Instances&) const = default;
    };
    void ListInstances(const Instances& instances) {
        if (m_instances == instances) return;
        m_instances = instances;
        CtlDropListClear(Child(INSTANCES));
        for (uint32_t instance = 1; instance <= instances.count; ++instance)
            CtlDropListAddItem(Child(INSTANCES),
                               TextEncodeId(instances.stage == ATN_ENTERING ? TEXT_TOURN_INSTANCE_ENTERED.id
                                            : instance == instances.own     ? TEXT_TOURN_INSTANCE_OWN.id
                                                                            : TEXT_TOURN_INSTANCE.id,
                                            instance));
        CtlDropListSelect(Child(INSTANCES), GetInstance() - 1);
    }

    AtnPartiesCreate m_create = {};
    std::optional<Instances> m_instances;
};

}  // namespace

constinit const TFrameProc<AtnPartiesCreate> AtnViewPartiesProc = FrameProcOf<CViewParties>("AtnViewParties");
