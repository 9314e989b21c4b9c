#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"
#include "Vq/Ui/Game/Skills/Deck/Assets.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckChoice.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckPanels.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr Coord2f TOGGLE_SIZE = {64, 12};

// The skill that was last selected for the agent; null if the context has no place for him.
uint32_t* FindRemembered(AgentId agent) {
    auto& remembered = GmContextGet().deckBuilderState;
    if (agent && agent == CharCliAgentGetControlled()) return &remembered[0];
    const std::span<const CharHero> heroes = CharCliGetHeroes();
    const size_t index = std::ranges::find(heroes, agent, &CharHero::agent) - heroes.begin();
    return index < heroes.size() && index + 1 < remembered.size() ? &remembered[index + 1] : nullptr;
}

// The tab with which the player changes between the list of skills and the rows.
class CToggle final : public CFrameClass {
public:
    struct Shared {
        const HFrameImageList images = UiArtCreateImageList(PICTURE_DECK_TOGGLE);
    };
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_CLICK_ON_PRESS;
        return UiCtlBtnProc();
    }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = TOGGLE_SIZE;
        Stop();
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        model = FrameAddImage(m_frame, UiRectGrow(draw.rect, {0, 2, 0, 2}), FrameGetShared<Shared>().images,
                              2 * CtlBtnIsChecked(m_frame) + FrameHasMouseFocus(m_frame), draw.layer);
    }
};
constinit const TFrameProc<> GmDeckBuilderToggleProc = FrameProcOf<CToggle>("GmDeckBuilderToggle");

class CSkillsPanel final : public CFrameClass {
    enum { TOGGLE, ROWS, BAR, LIST, EMPTY_NOTICE, LOCKED_NOTICE };

public:
    void OnFrameCreate() {
        Create(TOGGLE, GmDeckBuilderToggleProc());
        Create(ROWS, UiCtlViewProc({0, GmDeckBuilderSkillRowsProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        Create(BAR, GmSkBarProc(),
               SKILL_BAR_STYLE_ONE_ROW | SKILL_SLOT_STYLE_ALWAYS_TIP | FRAME_STYLE_PARENT_LAYOUT);
        FrameSendMsg(Create(LIST, GmCtlSkListProc(), GM_CTL_SKILL_LIST_STYLE_NO_CARD),
                     GM_CTL_SKILL_LIST_MSG_SET_PREF_TYPE, SKILL_LIST_PREF_DECK_BUILDER);
        CreateNotice(EMPTY_NOTICE, CtlTextProc(TextEncodeId(TEXT_DECK_NO_SKILLS)));
        if (!MissionCliIsInOutpost()) {
            const TextId why = MissionCliIsChapter5Mission() ? TEXT_DECK_LENT : TEXT_DECK_ONLY_IN_OUTPOSTS;
            UiCtlTextShyWatch(CreateNotice(LOCKED_NOTICE, UiCtlTextShyProc(TextEncodeId(why))), BAR);
        }
        if (m_sealed.seed) CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_DECK_SEALED));
        ShowByMode();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, UI_MSG_SEALED_DECK, UI_MSG_SEALED_DECK_SETTINGS,
                         UI_MSG_PROFESSIONS_CHANGED, UI_MSG_SKILLBAR_CHANGED, UI_MSG_SKILL_GAINED,
                         UI_MSG_SKILL_COPY_REMOVED, UI_MSG_SKILLS_RESET, UI_MSG_UNLOCKED_SKILL_ADDED,
                         UI_MSG_UNLOCKED_SKILL_REMOVED, UI_MSG_UNLOCKED_SKILLS);
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.IsOfEngine()) return;
        if (msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); })) return;
        if (msg.On(UI_MSG_PREF_CHANGED, [&] { ShowByMode(); })) return;
        msg.On(UI_MSG_SEALED_DECK, [&](uint32_t seed) {
            m_sealed.seed = seed;
            m_sealed.count = SEALED_DECK_SIZE;
        });
        msg.On(UI_MSG_SEALED_DECK_SETTINGS,
               [&](const UiSealedDeckSettings& settings) { m_sealed = settings; });
        // All other broadcasts that the panel listens to may change the choice of skills.
        UpdateList();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TOGGLE, CTL_BTN_NOTIFY_CLICKED,
                  [] { PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, !PrefGetFlag(PREF_FLAG_DECK_SKILL_LIST)); });
        notify.On(LIST, GM_SKILL_NOTIFY_MAY_DRAG, [](bool& mayDrag) { mayDrag = MissionCliIsInOutpost(); });
        notify.On(LIST, GM_SKILL_NOTIFY_DRAG_SIZE,
                  [&](Coord2f& size) { size = FrameSendMsg(Child(BAR), GM_SKILL_BAR_MSG_GET_ICON_SIZE); });
        notify.On(LIST, GM_CTL_SKILL_LIST_NOTIFY_SELECTED, [&](const GmSkListEntry& entry) {
            if (uint32_t* remembered = FindRemembered(m_agent); remembered && !m_isUpdating)
                *remembered = entry.skill;
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr uint32_t MIDDLE = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        const auto cover = [&](uint32_t notice, const RectF& rect) {
            if (Child(notice)) FrameSetPosSize(Child(notice), {rect.x0, rect.y0}, rect.Size());
        };
        if (!PrefGetFlag(PREF_FLAG_DECK_SKILL_LIST)) {
            margins.Place(Child(TOGGLE), FRAME_MARGINS_TOP | MIDDLE);
            margins.Shrink(4, FRAME_MARGINS_TOP);
            margins.Place(Child(ROWS), FRAME_MARGINS_FILL);
            return;
        }
        cover(LOCKED_NOTICE, margins.Place(Child(BAR), FRAME_MARGINS_BOTTOM | MIDDLE));
        margins.Place(Child(TOGGLE), FRAME_MARGINS_BOTTOM | MIDDLE);
        margins.Shrink(2, FRAME_MARGINS_BOTTOM);
        cover(EMPTY_NOTICE, margins.Place(Child(LIST), FRAME_MARGINS_FILL));
    }

private:
    FrameId CreateNotice(uint32_t code, const FrameRecipe& text) const {
        const FrameId notice = Create(code, text, CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER);
        FrameAddClass(notice, UiCtlPanelProc());
        FrameSetLayer(notice, 1);
        return notice;
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        FrameSendMsg(Child(ROWS), GM_MSG_SET_AGENT, agent);
        FrameSendMsg(Child(BAR), GM_SKILL_BAR_MSG_SET_AGENT, agent);
        FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_SET_USER, agent);
        FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_SET_CAPTION,
                     TextEncodeId(TEXT_SKILLS_OF, CharCliAgentGetName(agent)));
        m_isUpdating = true;
        FrameSendMsg(Child(LIST), GM_CTL_SKILL_LIST_MSG_CLEAR);
        m_listed.Clear();
        UpdateList();
    }

    // Adds and removes only what has changed, so that the list keeps its scroll position.
    void UpdateList() {
        TArray<uint32_t> listed = GmDeckGetChoice(m_agent, m_sealed);
        for (uint32_t& skill : listed) skill = GmSkGetShown(skill);
        std::ranges::sort(listed);
        std::vector<uint32_t> gained, lost;
        std::ranges::set_difference(listed, m_listed, std::back_inserter(gained));
        std::ranges::set_difference(m_listed, listed, std::back_inserter(lost));
        m_listed = std::move(listed);

        const FrameId list = Child(LIST);
        m_isUpdating = true;
        for (const uint32_t skill : lost) FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_REMOVE, skill);
        for (const uint32_t skill : gained) FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, {skill});
        const uint32_t* remembered = FindRemembered(m_agent);
        if (remembered && *remembered != FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_GET_SELECTION).skill)
            FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SELECT, *remembered);
        m_isUpdating = false;
        ShowByMode();
    }

    void ShowByMode() const {
        const bool showsList = PrefGetFlag(PREF_FLAG_DECK_SKILL_LIST);
        FrameShow(Child(ROWS), !showsList);
        FrameShow(Child(BAR), showsList);
        FrameShow(Child(LIST), showsList && !m_listed.IsEmpty());
        FrameShow(Child(EMPTY_NOTICE), showsList && m_listed.IsEmpty());
        if (Child(LOCKED_NOTICE)) FrameShow(Child(LOCKED_NOTICE), showsList);
        CtlBtnSetChecked(Child(TOGGLE), !showsList);
        FrameInvalidateLayout(m_frame);
    }

    AgentId m_agent = 0;
    UiSealedDeckSettings m_sealed = GmSkGetSealedDeckSettings();
    TArray<uint32_t> m_listed;  // sorted, as the list shows them
    bool m_isUpdating = false;  // a selection that happens meanwhile isn't the player's
};

}  // namespace

constinit const TFrameProc<> GmDeckBuilderSkillsPanelProc =
    FrameProcOf<CSkillsPanel>("GmDeckBuilderSkillsPanel");
