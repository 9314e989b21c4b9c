#include "Vq/Ui/Game/Status/GmAgentStatus.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Game/Actions/GmCoreAction.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Status/Assets.h"
#include "Vq/Ui/Game/Status/GmAgentStatusDot.h"

namespace {

constexpr uint32_t BAR_STEPS = 2048;

struct BarLook {
    EUiStatSkin skin = UI_CTL_PROGRESS_STAT_SKINS;
    uint32_t value = 0, limit = BAR_STEPS;
    std::optional<uint32_t> number = {}, team = {};
    int32_t arrows = 0;
};

// A bar that passes on only changes, since it is updated in every frame.
struct Bar {
    void Show(const BarLook& look) {
        if (look.value != shown.value) CtlProgressSetCurr(frame, look.value);
        if (look.number != shown.number)
            CtlProgressSetCodedText(frame,
                                    look.number ? TextEncodeId(TEXT_ID_NUMBER, *look.number) : CodedView());
        if (look.limit != shown.limit) FrameSendMsg(frame, UI_CTL_PROGRESS_STAT_MSG_SET_LIMIT, look.limit);
        if (look.arrows != shown.arrows) UiCtlProgressSetRate(frame, look.arrows);
        if (look.team != shown.team) FrameSendMsg(frame, UI_CTL_PROGRESS_STAT_MSG_SET_TEAM, look.team);
        if (look.skin != shown.skin) UiCtlProgressStatSetSkin(frame, look.skin);
        shown = look;
    }

    FrameId frame;
    BarLook shown;
};

uint32_t ToSteps(float fraction) {
    return static_cast<uint32_t>(std::clamp<int32_t>(MathRoundToInt(fraction * BAR_STEPS), 0, BAR_STEPS));
}

EUiStatSkin GetHealthSkin(uint32_t status) {
    return status & CHAR_STATUS_POISONED    ? UI_STAT_SKIN_POISONED
           : status & CHAR_STATUS_BLEEDING  ? UI_STAT_SKIN_BLEEDING
           : status & CHAR_STATUS_WITHERING ? UI_STAT_SKIN_HEXED
                                            : UI_STAT_SKIN_HEALTH;
}

class CAgentStatus final : public CFrameClass {
    enum { ACTION, READY_MARK, NAME, HEALTH, ENERGY, DOT };
    static constexpr float ENERGY_HEIGHT = 12;

public:
    struct Shared {
        HFrameImageList marks = UiArtCreateImageList(PICTURE_PARTY_MARKS);
    };

    void OnFrameCreate(AgentId agent) {
        if (HasStyle(AGENT_STATUS_STYLE_SHOW_ACTION))
            Create(ACTION, GmCoreActionProc(), FRAME_STYLE_PARENT_LAYOUT);
        if (HasStyle(AGENT_STATUS_STYLE_SHOW_ENERGY)) m_energy.frame = CreateBar(ENERGY);
        if (HasStyle(AGENT_STATUS_STYLE_SHOW_HEALTH)) m_health.frame = CreateBar(HEALTH);
        if (!HasStyle(AGENT_STATUS_STYLE_STAT | AGENT_STATUS_STYLE_NO_DOT))
            Create(DOT, GmAgentStatusDotProc(), FRAME_STYLE_PARENT_LAYOUT);
        if (!HasStyle(AGENT_STATUS_STYLE_STAT))
            Create(NAME, GmAgentDollLabelProc(),
                   FRAME_STYLE_PARENT_LAYOUT |
                       Translate(AGENT_STATUS_STYLE_NO_DOT, AGENT_LABEL_STYLE_NO_LEVEL) |
                       Translate(AGENT_STATUS_STYLE_FAINT, AGENT_LABEL_STYLE_DIM) |
                       Translate(AGENT_STATUS_STYLE_CHARACTER, AGENT_LABEL_STYLE_CHARACTER));
        Bind(agent, 0);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE, UI_MSG_AGENT_VIEW_CREATED, UI_MSG_AGENT_VIEW_DESTROYED,
                         UI_MSG_CHAR_STATUS_CHANGED, UI_MSG_TARGET_CHANGED, UI_MSG_PARTY_PLAYER_READY);
    }

    void OnFrameUpdate(const FrameMsgUpdate&) override { RefreshBars(); }
    void OnFrameEnable(bool enable) override { GmTakeMouse(m_frame, enable); }
    void OnFrameMouseFocus(bool isOver) override { Set(m_isHovered, isOver); }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        const bool isDouble = mouse.flags & FRAME_MOUSE_DOUBLE_CLICK,
                   isStat = HasStyle(AGENT_STATUS_STYLE_STAT);
        uint32_t flags = UiMsgGameSelect::FLAG_DUE_TO_CLICK;
        if (isDouble) flags |= UiMsgGameSelect::FLAG_DBL_CLICK;
        if (!isDouble || isStat) flags |= UiMsgGameSelect::FLAG_NO_INTERACT;
        if (isStat && GmChatIsCallKeyDown() && AvCharHasData(m_agent)) CallOut();
        FrameBroadcastMsg(m_player ? UI_MSG_GAME_SELECT_PLAYER : UI_MSG_GAME_SELECT,
                          {flags, m_player ? m_player : m_agent});
        if (MissionCliIsInOutpost()) FrameNotify(m_frame, AGENT_STATUS_NOTIFY_SELECTED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = HasStyle(AGENT_STATUS_STYLE_THIN) ? GmMeasureThinBar(available) : Coord2f{available.x, 22};
        if (m_health.frame && m_energy.frame) desired.y += ENERGY_HEIGHT;
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr uint32_t beside = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        if (Child(ACTION)) {
            margins.Place(Child(ACTION), FRAME_MARGINS_LEFT | beside);
            margins.Shrink(3, FRAME_MARGINS_LEFT);
        }
        if (m_health.frame && m_energy.frame)
            margins.PlaceBottomRow(m_energy.frame, {.height = FrameExactly(ENERGY_HEIGHT)});
        margins.Place(m_health.frame ? m_health.frame : m_energy.frame, FRAME_MARGINS_FILL);
        margins.Shrink(3, FRAME_MARGINS_LEFT);
        margins.Shrink(4, FRAME_MARGINS_RIGHT);
        if (IsShown(READY_MARK))
            margins.Place(Child(READY_MARK), FRAME_MARGINS_LEFT | beside,
                          {FrameExactly(24), FrameExactly(24)});
        if (IsShown(DOT)) {
            margins.Place(Child(DOT), FRAME_MARGINS_RIGHT | beside);
            margins.Shrink(4, FRAME_MARGINS_RIGHT);
        }
        const bool isCharacter = HasStyle(AGENT_STATUS_STYLE_CHARACTER) || AvGetType(m_agent) == AV_TYPE_CHAR;
        if (isCharacter) margins.Shrink(2, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_CENTER | (isCharacter ? FRAME_MARGINS_LEFT : 0));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { Bind(agent, 0); });
        msg.On(AGENT_STATUS_MSG_SET_PLAYER,
               [&](uint32_t player) { Bind(CharCliPlayerGetAgent(player), player); });
        msg.On(AGENT_STATUS_MSG_ENABLE, [&](bool enable) { Enable(enable); });
        msg.On(AGENT_STATUS_MSG_SET_TARGETED, [&](bool isTarget) { Set(m_isTarget, isTarget); });
        msg.On(AGENT_STATUS_MSG_SET_NAME,
               [&](CodedView name) { GmSend(Child(NAME), AGENT_LABEL_MSG_SET_NAME_TEXT, name); });
        msg.On(AGENT_STATUS_MSG_SET_SUBTEXT, [&](const GmProfessions& text) {
            GmSend(Child(NAME), AGENT_LABEL_MSG_SET_PROFESSIONS, text);
        });

        msg.On(UI_MSG_AGENT_VIEW_CREATED, [&](AgentId agent) {
            if (agent == m_agent) Set(m_hasView, true);
        });
        msg.On(UI_MSG_AGENT_VIEW_DESTROYED, [&](AgentId agent) {
            if (agent == m_agent) Set(m_hasView, false);
        });
        msg.On(UI_MSG_CHAR_STATUS_CHANGED, [&](const UiCharStatusChange& change) {
            if (change.agent == m_agent) Set(m_isDead, change.status & CHAR_STATUS_DEAD);
        });
        msg.On(UI_MSG_TARGET_CHANGED, [&](const UiTargetChange& change) { OnTarget(change.manualTarget); });
        msg.On(UI_MSG_PARTY_PLAYER_READY, [&] { RefreshReadyMark(); });
    }

private:
    uint32_t Translate(uint32_t style, uint32_t childStyle) const { return HasStyle(style) ? childStyle : 0; }
    bool IsShown(uint32_t code) const { return Child(code) && FrameIsShown(Child(code)); }

    FrameId CreateBar(uint32_t code) {
        const FrameId bar =
            Create(code, UiCtlProgressStatProc(),
                   FRAME_STYLE_PARENT_LAYOUT | UI_CTL_PROGRESS_STAT_STYLE_ALWAYS_TEXT |
                       Translate(AGENT_STATUS_STYLE_THIN, UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME) |
                       Translate(AGENT_STATUS_STYLE_FAINT, UI_CTL_PROGRESS_STAT_STYLE_FAINT) |
                       Translate(AGENT_STATUS_STYLE_OPEN_RIGHT, UI_CTL_PROGRESS_STAT_STYLE_OPEN_RIGHT) |
                       Translate(AGENT_STATUS_STYLE_OPEN_LEFT, UI_CTL_PROGRESS_STAT_STYLE_OPEN_LEFT));
        CtlProgressSetMax(bar, BAR_STEPS);
        FrameSetLayer(bar, -1);
        return bar;
    }

    void Bind(AgentId agent, uint32_t player) {
        // Empties the bars, so that the new agent's values don't run up or down from the last one's.
        for (Bar* bar : {&m_energy, &m_health})
            if (agent != m_agent && bar->frame) bar->Show({});
        m_agent = agent;
        m_player = player;
        m_isEnabled = true;
        m_isDead = AvCharHasData(agent) && AvCharIsDead(agent);
        m_isTarget = false;
        m_isHovered = FrameHasMouseFocus(m_frame);
        m_hasView = AvValidate(agent);
        for (const uint32_t code : {ACTION, DOT}) GmSend(Child(code), GM_MSG_SET_AGENT, agent);
        if (player)
            GmSend(Child(NAME), AGENT_LABEL_MSG_SET_PLAYER, player);
        else
            GmSend(Child(NAME), GM_MSG_SET_AGENT, agent);
        if (Child(DOT)) FrameShow(Child(DOT), true);
        GmTakeMouse(m_frame, true);
        RefreshFeedback();
        RefreshBars();
        RefreshReadyMark();
        FrameInvalidateLayout(m_frame);
        OnTarget(AvGetManualTarget());
    }

    void Enable(bool enable) {
        if (enable == m_isEnabled) return;
        Set(m_isEnabled, enable);
        if (Child(DOT)) FrameShow(Child(DOT), enable);
        GmSend(Child(NAME), AGENT_LABEL_MSG_SET_LIVE, enable);
        GmTakeMouse(m_frame, enable || MissionCliIsInOutpost());
        RefreshBars();
    }

    // In an outpost the selection in the party's window stays while the player targets others.
    void OnTarget(AgentId target) {
        const bool isTarget = m_agent && m_agent == target, isNew = isTarget && !m_isTarget;
        if (isTarget || !MissionCliIsInOutpost()) Set(m_isTarget, isTarget);
        if (isNew && MissionCliIsInOutpost()) FrameNotify(m_frame, AGENT_STATUS_NOTIFY_SELECTED);
    }

    void CallOut() const {
        if (m_isDead) return CharCliSendCallout(CHAR_CALLOUT_DEAD, m_agent);
        if (m_health.frame) CharCliSendCallout(CHAR_CALLOUT_HEALTH, m_agent);
        if (m_energy.frame) CharCliSendCallout(CHAR_CALLOUT_ENERGY, m_agent);
    }

    void Set(bool& state, bool value) {
        if (std::exchange(state, value) != value) RefreshFeedback();
    }

    uint32_t GetNameColor() const {
        if (!m_isEnabled) return CTL_COLOR_DISABLED;
        if (m_isDead) return UI_COLOR_DISABLED;
        if (!m_hasView && HasStyle(AGENT_STATUS_STYLE_TRACK_VIEW)) return 0xFFC0C0C0;
        return m_isTarget && HasStyle(AGENT_STATUS_STYLE_HIGHLIGHT) ? 0xFFFFEB46 : UI_COLOR_WHITE;
    }

    void RefreshFeedback() {
        GmSend(Child(NAME), AGENT_LABEL_MSG_SET_COLOR, GetNameColor());
        if (!HasStyle(AGENT_STATUS_STYLE_HIGHLIGHT)) return;
        for (const FrameId bar : {m_energy.frame, m_health.frame}) {
            GmSend(bar, UI_CTL_PROGRESS_STAT_MSG_SET_HOVERED, m_isHovered);
            GmSend(bar, UI_CTL_PROGRESS_STAT_MSG_SET_SELECTED, m_isTarget);
        }
    }

    void RefreshReadyMark() {
        constexpr uint32_t readyImage = 1;
        const bool isOther = m_player && m_agent != CharCliAgentGetControlled();
        const PartyPlayer* member = isOther && MissionCliIsInOutpost() && !MissionCliIsObserver()
                                        ? PartyCliFindPlayer(PARTY_OWN, m_player)
                                        : nullptr;
        FrameDestroy(Child(READY_MARK));
        if (member && member->flags & PARTY_PLAYER_READY)
            FrameSetLayer(Create(READY_MARK, CtlImageListProc({FrameGetShared<Shared>().marks, readyImage}),
                                 FRAME_STYLE_PARENT_LAYOUT),
                          1);
    }

    void RefreshBars() {
        if (m_energy.frame) m_energy.Show(GetEnergyLook());
        if (m_health.frame) m_health.Show(GetHealthLook());
    }

    BarLook GetEnergyLook() const {
        if (!m_isEnabled) return {UI_STAT_SKIN_DISABLED};
        if (!AvCharHasData(m_agent)) return {UI_STAT_SKIN_BLANK};
        return Fill(UI_STAT_SKIN_ENERGY, AvCharGetEnergy(m_agent), 0.33f, 0);
    }

    BarLook GetHealthLook() const {
        constexpr float maimedShare = 0.8f;
        constexpr uint32_t noTeam = 7;
        if (!m_isEnabled) return {UI_STAT_SKIN_DISABLED};
        if (!AvCharHasData(m_agent))
            return HasStyle(AGENT_STATUS_STYLE_CHARACTER) ? BarLook{UI_STAT_SKIN_HEALTH, BAR_STEPS}
                                                          : BarLook{UI_STAT_SKIN_BLANK};
        const AvStat health = AvCharGetHealth(m_agent);
        BarLook look = Fill(UI_STAT_SKIN_HEALTH, health, 2, 1);
        if (HasStyle(AGENT_STATUS_STYLE_TEAM_COLOR)) {
            look.team = AvValidate(m_agent) ? AvCharGetTeamColor(m_agent) : noTeam;
            return look;
        }
        look.skin = GetHealthSkin(health.status);
        if (health.status & CHAR_STATUS_MAIMED) {
            look.value = ToSteps(maimedShare * std::min(health.fraction, health.current));
            look.limit = ToSteps(maimedShare);
        }
        return look;
    }

    // An arrow stands for `arrowPoints` a second. `least` is the lowest number shown for a living agent.
    BarLook Fill(EUiStatSkin skin, const AvStat& stat, float arrowPoints, float least) const {
        const float fraction = std::min(stat.fraction, stat.current),
                    maximum = static_cast<float>(stat.maximum);
        BarLook look = {skin, ToSteps(fraction), ToSteps(stat.current)};
        if (!HasStyle(AGENT_STATUS_STYLE_STAT)) return look;
        const float points = std::floor(std::max(least, fraction * maximum) + 0.001f);
        look.number = stat.status & CHAR_STATUS_DEAD ? 0 : MathRoundToUnsigned(points);
        look.arrows = MathRoundToInt(stat.rate * maximum / arrowPoints);
        return look;
    }

    AgentId m_agent = 0;
    uint32_t m_player = 0;
    Bar m_health, m_energy;
    bool m_isEnabled = true, m_isDead = false, m_isHovered = false, m_isTarget = false, m_hasView = false;
};

GmChild GetOwnBar(uint32_t styles, uint32_t touchStyles) {
    return {GmAgentStatusProc(), AGENT_STATUS_STYLE_STAT | AGENT_STATUS_STYLE_THIN | styles |
                                     (GmViewIsTouchLayout() ? touchStyles : 0)};
}

}  // namespace

constinit const TFrameProc<AgentId> GmAgentStatusProc = FrameProcOf<CAgentStatus>("GmAgentStatus");

GmChild GmAgentStatusGetHealthBar() {
    return GetOwnBar(AGENT_STATUS_STYLE_SHOW_HEALTH, AGENT_STATUS_STYLE_OPEN_RIGHT);
}
GmChild GmAgentStatusGetEnergyBar() {
    return GetOwnBar(AGENT_STATUS_STYLE_SHOW_ENERGY, AGENT_STATUS_STYLE_OPEN_LEFT);
}
