#include "Vq/Ui/Game/Attributes/AttribFrame.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribPages.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Status/GmCtlBadgeList.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

enum EPage : uint32_t { PAGE_ACCOUNT, PAGE_FACTIONS, PAGE_TITLES, PAGE_SKILLS };
std::optional<uint32_t> s_lastPage;  // kept for the next time the window opens

GmChild MakeDeckBuilder(AgentId agent, uint32_t parts) {
    return GmPanelsEmbed(DLG_DECK_BUILDER, {agent, parts});
}

class CAttribWindow final : public CUiPanel {
    enum { ROSTER, PROFESSIONS, ATTRIBUTES, STATS, DOLL, PAGES, NAME, BADGES, PROFESSION };

public:
    void OnFrameCreate() {
        AgentId agent = CharCliAgentGetControlled();
        if (GmViewIsTouchLayout()) {
            GmCreate(m_frame, ROSTER, MakeDeckBuilder(0, DECK_BUILDER_PART_ROSTER),
                     FRAME_STYLE_PARENT_LAYOUT);
            if (const AgentId shown = FrameBroadcastMsg(UI_MSG_DECK_BUILDER_GET_AGENT)) agent = shown;
            GmCreate(m_frame, ATTRIBUTES, MakeDeckBuilder(0, DECK_BUILDER_PART_ATTRIBUTES),
                     FRAME_STYLE_PARENT_LAYOUT);
            GmCreate(m_frame, PROFESSIONS, MakeDeckBuilder(0, DECK_BUILDER_PART_PROFESSIONS),
                     FRAME_STYLE_PARENT_LAYOUT);
        }
        Create(STATS, AttribStatsProc(), FRAME_STYLE_PARENT_LAYOUT);
        const FrameId doll =
            Create(DOLL, GmAgentDollProc(), FRAME_STYLE_PARENT_LAYOUT | AGENT_DOLL_STYLE_PANEL);
        FrameSendMsg(doll, AGENT_DOLL_MSG_SET_INTERACTION, {.isRotatable = false});
        AddText(PROFESSION, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        AddText(NAME, CharCliPlayerGetName(MissionCliGetPlayerId()),
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        const FrameId badges =
            Create(BADGES, GmCtlBadgeListProc(CharCliPlayerGetBadges(MissionCliGetPlayerId())),
                   FRAME_STYLE_PARENT_LAYOUT);
        FrameSendMsg(badges, GM_BADGE_LIST_MSG_ENABLE_TIPS, true);
        AddPages(agent);
        SetAgent(agent);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_PROFESSIONS, UI_MSG_CHAR_BADGES, UI_MSG_DECK_BUILDER_AGENT,
                         UI_MSG_HERO_REMOVED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_AGENT_PROFESSIONS, [&](const UiProfessions& change) {
            if (change.agent == m_agent) ShowProfessions();
        });
        msg.On(UI_MSG_CHAR_BADGES, [&](const UiPlayerBadges& badges) {
            if (badges.player == MissionCliGetPlayerId())
                FrameSendMsg(Child(BADGES), GM_BADGE_LIST_MSG_SET_BADGES, badges.bits);
        });
        msg.On(UI_MSG_DECK_BUILDER_AGENT, [&](AgentId agent) { SetAgent(agent); });
        msg.On(UI_MSG_HERO_REMOVED, [&](const CharHero* hero) {
            if (hero->agent == m_agent) SetAgent(CharCliAgentGetControlled());
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [](uint32_t page) { s_lastPage = page; });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr uint32_t column = FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X;
        constexpr uint32_t aboveLeft = FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        if (Child(ROSTER)) {
            margins.Place(Child(ROSTER), column);
            margins.Shrink(8, FRAME_MARGINS_LEFT);
        }
        const FrameLength width = FrameExactly(GmViewIsTouchLayout() ? std::max(layout.size.x / 3, 50.0f)
                                                                     : margins.GetRect().Width());
        margins.Shrink(PlaceHead(margins, width.length) + 2, FRAME_MARGINS_TOP);
        if (!GmViewIsTouchLayout()) {
            margins.PlaceRow(Child(STATS));
            margins.Shrink(4, FRAME_MARGINS_TOP);
            margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
            return;
        }
        for (const uint32_t child : {STATS, PROFESSIONS})
            margins.Place(Child(child), aboveLeft, {.width = width});
        margins.Shrink(4, FRAME_MARGINS_TOP);
        // The pages stand beside the column, and take the whole height.
        const float right = margins.GetRect().x0 + width.length + 8;
        margins.Place(Child(ATTRIBUTES), column, {.width = width});
        FrameSetPosSize(Child(PAGES), {right, 0}, {std::max(layout.size.x - right, 0.0f), layout.size.y});
    }

private:
    void AddPages(AgentId agent) const {
        const FrameId pages = Create(PAGES, UiCtlTabPageProc(), FRAME_STYLE_PARENT_LAYOUT);
        const GmChild skills =
            GmViewIsTouchLayout() ? MakeDeckBuilder(agent, DECK_BUILDER_PART_SKILLS) : GmChild();
        if (skills)
            CtlPageAddPage(pages, TextEncodeId(TEXT_SKILLS), skills.styles, PAGE_SKILLS, skills.recipe);
        CtlPageAddPage(pages, TextEncodeId(TEXT_PAGE_FACTIONS), 0, PAGE_FACTIONS, AttribPageFactionProc());
        CtlPageAddPage(pages, TextEncodeId(TEXT_PAGE_TITLES), 0, PAGE_TITLES, AttribPageTitlesProc());
        CtlPageAddPage(pages, TextEncodeId(TEXT_PAGE_ACCOUNT), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, PAGE_ACCOUNT,
                       UiCtlViewProc({0, AttribPageAccountProc()}));
        if (!s_lastPage || !CtlPageGetPage(pages, *s_lastPage))
            s_lastPage = skills ? PAGE_SKILLS : PAGE_FACTIONS;
        CtlPageShowPage(pages, *s_lastPage);
    }

    // Returns the heading's height.
    float PlaceHead(const CFrameMargins& margins, float width) const {
        constexpr float portrait = 52, gap = 10, above = 8, between = 6;
        CFrameMargins head = margins;
        head.Shrink(margins.GetRect().Width() - width, FRAME_MARGINS_RIGHT);
        head.Place(Child(DOLL), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                   {FrameExactly(portrait), FrameExactly(portrait)});
        head.Shrink(gap, FRAME_MARGINS_LEFT);
        head.Shrink(above, FRAME_MARGINS_TOP);
        const Coord2f name = FrameMeasureUnbounded(Child(NAME));
        const RectF& free = head.GetRect();
        FrameSetPosSize(Child(BADGES), {free.x0 + name.x + 2, free.y1 - name.y + 1},
                        {std::max(free.Width() - name.x - 2, 0.0f), name.y + 1});
        constexpr uint32_t line = FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y;
        head.Place(Child(NAME), line);
        head.Shrink(between, FRAME_MARGINS_TOP);
        head.Place(Child(PROFESSION), line);
        return std::max(portrait, margins.GetRect().y1 - head.GetRect().y1);
    }

    void SetAgent(AgentId agent) {
        if (!agent || std::exchange(m_agent, agent) == agent) return;
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_AGENT, agent);
        // Frames the portrait again, since the agent's shoulders may be at another height than the last
        // one's.
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_FRAMING, {DOLL_PRESET_SHOULDERS, true});
        ShowProfessions();
        CtlTextSetCodedText(Child(NAME), CharCliAgentGetName(agent));
    }

    void ShowProfessions() const {
        const auto [primary, secondary] = AvCharGetProfessions(m_agent);
        if (!primary || std::max(primary, secondary) >= CHAR_PROFESSIONS) return;  // not known yet
        const CodedView name = TextEncodeId(ConstCharGetProfessionName(primary));
        CtlTextSetCodedText(Child(PROFESSION),
                            secondary ? TextEncodeId(TEXT_PROFESSIONS, name,
                                                     TextEncodeId(ConstCharGetProfessionName(secondary)))
                                      : name);
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> AttribFrameProc = FrameProcOf<CAttribWindow>("AttribFrame");
