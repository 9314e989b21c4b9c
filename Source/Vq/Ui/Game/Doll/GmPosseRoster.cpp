#include "Vq/Ui/Game/Doll/GmPosseRoster.h"

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"

namespace {

// Broadcast by a roster that has changed the selection of all.
constexpr TFrameMsg<AgentId> UI_MSG_POSSE_SELECTION;

// A doll, or without an agent an empty place.
class CPosseDoll final : public CFrameClass {
public:
    static FrameRecipe Base(AgentId agent, uint32_t& styles) {
        styles |= AGENT_DOLL_STYLE_ENABLE_BACKGROUND | AGENT_DOLL_STYLE_PANEL |
                  (agent ? AGENT_DOLL_STYLE_NAME_TIP : 0);
        return GmAgentDollProc();
    }
    void OnFrameCreate(AgentId agent) {
        constexpr uint32_t EMPTY = 0xFF000000;
        FrameSendMsg(m_frame, AGENT_DOLL_MSG_SET_INTERACTION, {.isRotatable = false});
        FrameSendMsg(m_frame, AGENT_DOLL_MSG_SET_BACKGROUND_COLOR,
                     {agent ? DOLL_GROUND_AT_REST : EMPTY, true});
        if (!agent) return;
        FrameSendMsg(m_frame, AGENT_DOLL_MSG_SET_AGENT, agent);
        FrameSendMsg(m_frame, AGENT_DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }

    static void SetSelected(FrameId doll, bool isSelected) {
        FrameSendMsg(doll, AGENT_DOLL_MSG_SET_BACKGROUND_COLOR,
                     {isSelected ? DOLL_GROUND_CHOSEN : DOLL_GROUND_AT_REST});
        FrameSendMsg(doll, AGENT_DOLL_MSG_SET_SELECTED, isSelected);
    }
};
constinit const TFrameProc<AgentId> PosseDollProc = FrameProcOf<CPosseDoll>("PosseDoll");

class CPosseRoster final : public CFrameClass {
    static constexpr uint32_t PLACES = 8;
    static constexpr uint32_t FIRST_DOLL = 0x100'0000;  // plus the agent; lower codes are empty places

public:
    // The selection of all rosters. It exists as long as one of them does.
    struct Shared {
        std::weak_ptr<AgentId> selected;
    };

    static FrameRecipe Base() { return CtlFrameListProc(); }

    void OnFrameCreate() {
        std::weak_ptr<AgentId>& shared = FrameGetShared<Shared>().selected;
        m_shared = shared.lock();
        if (!m_shared) shared = m_shared = std::make_shared<AgentId>(CharCliAgentGetControlled());
        m_selected = *m_shared;
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_EXTRA_MEMBERS, UI_MSG_PARTY_HERO_ADDED,
                         UI_MSG_PARTY_HERO_REMOVED, UI_MSG_POSSE_SELECTION);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        Stop();
        CFrameClass::OnFrameLayout(layout);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        Stop();
        CFrameClass::OnFrameMeasure(available, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr float SHAPE = 1.5f, WIDTH = 45;  // the most, unless the height allows more
        const TArray<FrameId> dolls = CtlGetChildren(m_frame);
        const auto count = static_cast<float>(dolls.Count());
        const RectF room = margins.GetRect();
        const bool isColumn = HasStyle(HERO_ROSTER_STYLE_COLUMN);
        const float width = isColumn && room.Height() < FRAME_LENGTH_UNBOUNDED
                                ? room.Height() / count / SHAPE
                                : std::min(WIDTH, room.Width() / count);
        for (const FrameId doll : dolls)
            margins.Place(doll,
                          FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP |
                              (isColumn ? FRAME_MARGINS_CONSUME_Y : FRAME_MARGINS_CONSUME_X),
                          {FrameExactly(width), FrameExactly(width * SHAPE)});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        Stop();
        notify.On(AGENT_DOLL_NOTIFY_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
            if (mouse.button == MOUSE_LEFT && notify.childCode >= FIRST_DOLL)
                Select(notify.childCode - FIRST_DOLL);
        });
        notify.On(AGENT_DOLL_NOTIFY_MOUSE_FOCUS, [&](bool isOver) {
            if (notify.childCode >= FIRST_DOLL)
                FrameSendMsg(notify.frame, AGENT_DOLL_MSG_SET_HIGHLIGHT, isOver);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(HERO_ROSTER_MSG_GET_AGENT, [&](AgentId& agent) { agent = m_selected; });
        msg.On(HERO_ROSTER_MSG_SET_AGENT, [&](AgentId agent) { Select(agent); });
        msg.On(UI_MSG_POSSE_SELECTION, [&](AgentId agent) { Select(agent); });
        msg.On(UI_MSG_PARTY_ASSIGNED, [&] { Refresh(); });
        msg.On(UI_MSG_PARTY_EXTRA_MEMBERS, [&](const TUiOfParty<uint32_t>& change) {
            if (change.party == PARTY_OWN) Refresh();
        });
        msg.On(UI_MSG_PARTY_HERO_ADDED, [&](const TUiOfParty<const PartyHero*>& added) {
            if (added.party == PARTY_OWN) Refresh();
        });
        msg.On(UI_MSG_PARTY_HERO_REMOVED, [&](const UiPartyHeroRemoved& removed) {
            if (removed.party == PARTY_OWN) Refresh();
        });
    }

private:
    void Refresh() {
        TArray<uint32_t> codes;
        const auto add = [&](AgentId agent) {
            if (agent && !std::ranges::count(codes, FIRST_DOLL + agent)) codes.Add(FIRST_DOLL + agent);
        };
        const AgentId own = CharCliAgentGetControlled();
        add(own);
        for (const PartyHero& hero : PartyCliGetHeroes(PARTY_OWN))
            if (hero.owner == MissionCliGetPlayerId()) add(hero.agent);
        // Selects another agent before the selected one's doll is destroyed.
        if (!std::ranges::count(codes, FIRST_DOLL + m_selected)) Select(own);
        for (uint32_t place = 0; codes.Count() < PLACES; ++place) codes.Add(place);

        GmListFollow(m_frame, codes, [](uint32_t code) {
            return GmListItem(PosseDollProc(code < FIRST_DOLL ? 0 : code - FIRST_DOLL));
        });
        Mark(true);
    }

    void Select(AgentId agent) {
        if (agent == m_selected) return;
        Mark(false);
        m_selected = agent;
        Mark(true);
        FrameNotify(m_frame, HERO_ROSTER_NOTIFY_SELECTED, agent);
        if (std::exchange(*m_shared, agent) != agent) FrameBroadcastMsg(UI_MSG_POSSE_SELECTION, agent);
    }
    void Mark(bool isSelected) const {
        if (const FrameId doll = m_selected ? Child(FIRST_DOLL + m_selected) : FrameId())
            CPosseDoll::SetSelected(doll, isSelected);
    }

    std::shared_ptr<AgentId> m_shared;
    AgentId m_selected = 0;
};

}  // namespace

constinit const TFrameProc<> GmPosseRosterProc = FrameProcOf<CPosseRoster>("GmPosseRoster");
