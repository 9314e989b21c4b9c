#include "Vq/Ui/Game/Skills/Deck/GmDeckBuilder.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Deck/Assets.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckPanels.h"
#include "Vq/Ui/Game/Templates/TemplatesStorageMenu.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

CodedView NameProfessions(AgentId agent, ECharProfession primary, ECharProfession secondary) {
    const auto name = [](ECharProfession profession) {
        return TextEncodeId(ConstCharGetProfessionName(profession));
    };
    const CodedView text =
        secondary ? TextEncodeId(TEXT_DECK_PROFESSIONS, name(primary), name(secondary)) : name(primary);
    const CharHero* hero = CharCliHeroFind(agent);
    const CharHeroData* data = hero ? CharCliHeroFindByHero(hero->hero) : nullptr;
    return data ? TextConcatId(text, data->isFemale ? TEXT_ID_OF_WOMAN : TEXT_ID_OF_MAN) : text;
}

class CDeckBuilder final : public CUiPanel {
    enum { ATTRIBUTES, PROFESSIONS, SEPARATOR, LABEL, ROSTER, SKILLS, TEMPLATES };

public:
    void OnFrameCreate(const GmDeckBuilderParams& params) {
        m_isWhole = !params.parts;
        CreateParts(m_isWhole ? ~0u : params.parts);
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        if (params.agent) GmSend(Child(ROSTER), HERO_ROSTER_MSG_SET_AGENT, params.agent);
        const AgentId selected = GmSend(Child(ROSTER), HERO_ROSTER_MSG_GET_AGENT);
        SetAgent(selected ? selected : ChooseAgent(params.agent));
        if (GetShown(ATTRIBUTES)) PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, false);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_PROFESSION_MASK, UI_MSG_PROFESSIONS_CHANGED,
                         UI_MSG_HERO_REMOVED, UI_MSG_DECK_BUILDER_GET_AGENT, UI_MSG_DECK_BUILDER_AGENT);
    }

    void OnFrameDestroy() override {
        m_agent = 0;
        FrameBroadcastMsg(UI_MSG_DECK_BUILDER_AGENT, 0);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_DECK_BUILDER_AGENT, [&](AgentId agent) {
            if (agent) SetAgent(agent);
        });
        msg.On(UI_MSG_DECK_BUILDER_GET_AGENT, [&](AgentId& agent) {
            if (m_agent) agent = m_agent;
        });
        msg.On(UI_MSG_HERO_REMOVED, [&](const CharHero* hero) {
            if (hero->agent == m_agent) SetAgent(CharCliAgentGetControlled());
        });
        const auto onProfessions = [&](AgentId agent) {
            if (agent == m_agent) ListProfessions();
        };
        msg.On(UI_MSG_CHAR_PROFESSION_MASK, [&](const UiAgentValue& mask) { onProfessions(mask.agent); });
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& change) { onProfessions(change.agent); });
        for (const auto* message : {&FRAME_MSG_DRAG_OVER, &FRAME_MSG_DROP})
            msg.On(*message, [](const FrameMsgDrag& drag, int32_t& result) {
                const GmSkillDrag* dragged = drag.data.Get<GmSkillDrag>();
                if (dragged && dragged->hotKey != dragged->NO_HOT_KEY && MissionCliIsInOutpost())
                    result = GM_DROP_DISCARD;
            });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROSTER, HERO_ROSTER_NOTIFY_SELECTED, [&](AgentId agent) { SetAgent(agent); });
        notify.On(PROFESSIONS, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            CharCliProfessionSetSecondary(m_agent,
                                          CtlDropListGetItemData<ECharProfession>(Child(PROFESSIONS), index));
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t ABOVE = FRAME_MARGINS_TOP | FRAME_MARGINS_ROW;
        constexpr uint32_t BESIDE = FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X;
        const auto place = [&](uint32_t child, uint32_t flags, float gap) {
            if (!GetShown(child)) return;
            margins.Place(Child(child), flags);
            margins.Shrink(gap, flags & FRAME_MARGINS_EDGES);
        };
        const bool isTouch = GmViewIsTouchLayout();
        place(ROSTER, isTouch ? BESIDE : ABOVE, 3);
        place(SEPARATOR, isTouch ? BESIDE : ABOVE, isTouch ? 3 : 0);
        if (GetShown(PROFESSIONS)) ArrangeProfessions(margins);
        place(ATTRIBUTES, ABOVE, 6);
        margins.Place(Child(SKILLS), FRAME_MARGINS_FILL);
        if (m_isWhole && !margins.IsMeasuring()) LimitSize(margins.GetRect().Height());
    }

private:
    // Keeps the window so high that skills can be read and dragged.
    void LimitSize(float skillsHeight) const {
        constexpr float LEAST_WIDTH = 380, LEAST_SKILLS_HEIGHT = 190;
        const float others = FrameGetPosSize(m_frame).size.y - skillsHeight;
        FrameSetDefaultSize(m_frame,
                            {uint32_t(LEAST_WIDTH), MathRoundToUnsigned(others + LEAST_SKILLS_HEIGHT)});
    }

    void CreateParts(uint32_t parts) const {
        // Where the mission lends the skills, these parts have nothing to choose, and are hidden.
        const uint32_t styles =
            FRAME_STYLE_MEASURED | (MissionCliIsChapter5Mission() ? FRAME_STYLE_HIDDEN : 0);
        if (parts & DECK_BUILDER_PART_ROSTER) {
            const bool isTouch = GmViewIsTouchLayout();
            Create(ROSTER, GmPosseRosterProc(), styles | (isTouch ? HERO_ROSTER_STYLE_COLUMN : 0));
            Create(SEPARATOR, UiCtlSeparatorProc(), styles | (isTouch ? UI_CTL_SEPARATOR_STYLE_VERTICAL : 0));
        }
        if (parts & DECK_BUILDER_PART_PROFESSIONS) {
            Create(TEMPLATES, TemplatesStorageMenuProc(ACCOUNT_TEMPLATE_TYPE_SKILL), styles);
            AddText(
                LABEL, TEXT_DECK_PROFESSION,
                {TEXT_STYLE_HEADER2, UI_COLOR_GOLD, GR_FONT_FLAG_SHADOW, styles | CTLTEXT_STYLE_SINGLE_LINE});
            Create(PROFESSIONS, UiCtlDropListProc(), styles | CTL_DROPLIST_STYLE_SINGLE_LINE);
        }
        if (parts & DECK_BUILDER_PART_ATTRIBUTES)
            FrameAddClass(Create(ATTRIBUTES, GmDeckBuilderAttribPanelProc(), styles), UiCtlPanelProc());
        if (parts & DECK_BUILDER_PART_SKILLS)
            Create(SKILLS, GmDeckBuilderSkillsPanelProc(), FRAME_STYLE_PARENT_LAYOUT);
    }

    FrameId GetShown(uint32_t child) const {
        return Child(child) && FrameIsShown(Child(child)) ? Child(child) : FrameId();
    }

    // Without an agent, a new deck builder shows the same as those that are open.
    static AgentId ChooseAgent(AgentId given) {
        const AgentId agent = given ? given : FrameBroadcastMsg(UI_MSG_DECK_BUILDER_GET_AGENT);
        return agent ? agent : CharCliAgentGetControlled();
    }

    void ArrangeProfessions(CFrameMargins& margins) const {
        constexpr uint32_t NEXT = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        float height = 0;
        for (const uint32_t child : {TEMPLATES, LABEL, PROFESSIONS})
            if (Child(child)) height = std::max(height, FrameMeasureUnbounded(Child(child)).y);
        if (!margins.IsMeasuring()) {
            CFrameMargins row = margins;
            row.Shrink(row.GetRect().Height() - height, FRAME_MARGINS_BOTTOM);
            row.Shrink(1, FRAME_MARGINS_LEFT);
            if (row.Place(Child(TEMPLATES), NEXT).Width() > 0) row.Shrink(10, FRAME_MARGINS_LEFT);
            row.Place(Child(LABEL), NEXT);
            row.Shrink(5, FRAME_MARGINS_LEFT);
            row.Place(Child(PROFESSIONS), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
        }
        margins.Shrink(height, FRAME_MARGINS_TOP);
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        for (const uint32_t child : {ATTRIBUTES, SKILLS, TEMPLATES})
            GmSend(Child(child), GM_MSG_SET_AGENT, agent);
        ListProfessions();
        if (m_isWhole) SetTitle();
        FrameBroadcastMsg(UI_MSG_DECK_BUILDER_AGENT, agent);
    }

    void SetTitle() const {
        const CodedView title =
            TextEncodeId(MissionCliIsChapter5Mission() ? TEXT_DECK_TITLE_LENT : TEXT_DECK_TITLE);
        FrameSetTitle(m_frame, GetShown(ROSTER) && m_agent
                                   ? TextEncodeId(TEXT_DLG_OF, title, CharCliAgentGetName(m_agent))
                                   : title);
    }

    void ListProfessions() const {
        const FrameId list = Child(PROFESSIONS);
        if (!list) return;
        CtlDropListClear(list);
        const ECharProfession primary = CharCliAgentGetPrimaryProfession(m_agent);
        const ECharProfession secondary = CharCliAgentGetSecondaryProfession(m_agent);
        const bool areSound =
            primary && primary != secondary && std::max(primary, secondary) < CHAR_PROFESSIONS;
        const uint32_t choices = CharCliHeroFind(m_agent) ? ~0u : CharCliAgentGetSecondaryChoices(m_agent);
        for (uint8_t index = 0; areSound && index < CHAR_PROFESSIONS; ++index) {
            const ECharProfession choice{index};
            if (choice != secondary && (!choice || choice == primary || !(choices >> choice & 1))) continue;
            CtlDropListAddItem(list, NameProfessions(m_agent, primary, choice), choice);
            if (choice == secondary) CtlDropListSelect(list, CTL_DROPLIST_LAST);
        }
        FrameEnable(list, MissionCliIsInOutpost() && CtlDropListGetCount(list) > 1);
    }

    AgentId m_agent = 0;
    bool m_isWhole = false;
};

}  // namespace

constinit const TFrameProc<GmDeckBuilderParams> GmDeckBuilderProc =
    FrameProcOf<CDeckBuilder>("GmDeckBuilder");

void GmDeckBuilderJoin(IGmView& view) {
    view.On(UI_MSG_DECK_BUILDER_OPEN,
            [&](AgentId agent) { view.ToggleDialog(DLG_DECK_BUILDER, GmDeckBuilderParams{agent}); });
    // The second level brings the first attribute points.
    view.On(UI_MSG_CHAR_STAT_CHANGED, [&](uint32_t stat) {
        const bool allowsPoints = !(MissionCliGetMissionFlags() & MISSION_FLAG_MATCH) &&
                                  MissionCliGetMissionId() != MISSION_WITHOUT_POINTS;
        if (stat == CHAR_STAT_LEVEL && CharCliGetStat(CHAR_STAT_LEVEL) == 2 && allowsPoints)
            view.OpenDialog(DLG_DECK_BUILDER);
    });
}
