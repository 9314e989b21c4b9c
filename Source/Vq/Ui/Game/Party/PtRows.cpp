// The rows of a party's members: their bars, and the buttons beside these.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtPartyEntry.h"
#include "Vq/Ui/Game/Party/PtRoster.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Game/Status/GmAgentStatus.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr uint32_t BESIDE = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
constexpr float COMMANDER_EDGE = 20, READY_EDGE = 24;
constexpr float FRAME_OVERHANG = 5;  // how far the bars' frame reaches beyond them

struct MemberRow {
    uint32_t row;
    PtRoster roster;
};

// A member's bars, which the player clicks to select him. In a game map the click only targets him.
class CMemberRow : public CGmListRow {
public:
    static FrameRecipe Base() { return MissionCliIsInOutpost() ? GmCtlRowProc() : CtlDefProc(); }

    void OnFrameCreate(const MemberRow& create) {
        m_roster = create.roster;
        if (!MissionCliIsInOutpost())
            FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        CGmListRow::OnFrameCreate(create.row);
    }
    void OnFrameEnable(bool enable) override { FrameEnable(Child(BARS), enable); }
    // The bars alone show who is selected, without the light behind other lists' rows.
    void OnFrameUpdateContent(const FrameMsgUpdateContent&) override { Stop(); }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BARS, AGENT_STATUS_NOTIFY_SELECTED,
                  [&] { FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION); });
    }
    void Arrange(CFrameMargins& margins) override { PlaceBars(margins); }

protected:
    enum : uint32_t { BARS, COMMANDER, READY, CALL };

    void Build() override { AddBars(GetMember().id); }
    void Refresh() override {}
    void OnRowMessage(FrameMsg& msg) override {
        if (!MissionCliIsInOutpost()) return;
        msg.On(CTL_ITEM_MSG_SELECT, [&] { Light(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { Light(false); });
    }

    GmPartyMember GetMember() const { return PtGetRowMember(GetId()); }

    // The bars can be given another agent later.
    void AddBars(AgentId agent, uint32_t styles = AGENT_STATUS_STYLE_TRACK_VIEW) const {
        styles |=
            AGENT_STATUS_STYLE_CHARACTER | AGENT_STATUS_STYLE_SHOW_HEALTH | AGENT_STATUS_STYLE_HIGHLIGHT;
        if (m_roster.IsBrief()) styles |= AGENT_STATUS_STYLE_NO_DOT;
        if (m_roster.isObserved) styles |= AGENT_STATUS_STYLE_TEAM_COLOR | AGENT_STATUS_STYLE_FAINT;
        Create(BARS, GmAgentStatusProc(agent), FRAME_STYLE_MEASURED | styles);
    }
    // On a screen with coarse pixels the name needs more room.
    RectF PlaceBars(CFrameMargins& margins) const {
        constexpr float height = 22, roomForCoarsePixels = 4;
        return margins.PlaceRow(
            Child(BARS), {.height = FrameExactly(
                              FrameSnapToPixel(height + (FrameGetPixelSize() > 1) * roomForCoarsePixels))});
    }
    void Light(bool isSelected) {
        m_isSelected = isSelected;
        FrameSendMsg(Child(BARS), AGENT_STATUS_MSG_SET_TARGETED, isSelected);
    }

    PtRoster m_roster;
    bool m_isSelected = false;
};

class CHenchmanRow final : public CMemberRow {};

// The button of a commander window, with his number.
class CCommanderButton final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK;
        return GmCtlPictureBtnProc({{.sheet = PICTURE_PT_COMMANDERS, .checked = 1}});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](CtlBtnCaption caption) {
            constexpr uint32_t hovered = 0xFFFFFF00;
            Stop();
            caption.rect = UiRectGrow(caption.rect, {0, 1, 0, -1});
            caption.fontFlags |= GR_FONT_FLAG_GLOW;
            CtlAddText(m_frame, caption,
                       !FrameIsEnabled(m_frame)      ? UI_COLOR_DISABLED
                       : FrameHasMouseFocus(m_frame) ? hovered
                                                     : UI_COLOR_WHITE);
        });
    }
};
constinit const TFrameProc<> CommanderButtonProc = FrameProcOf<CCommanderButton>("PtAgentCommanderBtn");

// The row of a hero or pet who can be commanded. It shows his number, and whether his commander window is
// open.
class CCommandedRow : public CMemberRow {
public:
    void Arrange(CFrameMargins& margins) override {
        if (Child(COMMANDER))
            margins.Place(Child(COMMANDER), BESIDE);
        else if (GetMember().kind == GM_PARTY_HERO)
            margins.Shrink(COMMANDER_EDGE, FRAME_MARGINS_LEFT);
        margins.Shrink(Child(COMMANDER) ? FRAME_OVERHANG : 2, FRAME_MARGINS_LEFT);
        PlaceBars(margins);
    }

protected:
    void ShowNumber(size_t number, bool isOpen) {
        if (!Child(COMMANDER)) Create(COMMANDER, CommanderButtonProc(), FRAME_STYLE_MEASURED);
        CtlBtnSetCodedText(Child(COMMANDER), TextEncodeId(TEXT_ID_NUMBER, number));
        CtlBtnSetChecked(Child(COMMANDER), isOpen);
    }
};

class CHeroRow final : public CCommandedRow {
public:
    void Arrange(CFrameMargins& margins) override {
        // The player's own heroes stand right of the menu in which he says whether he is ready.
        if (Child(COMMANDER) && MissionCliIsInOutpost()) margins.Shrink(READY_EDGE, FRAME_MARGINS_LEFT);
        CCommandedRow::Arrange(margins);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CMemberRow::OnFrameNotify(notify);
        notify.On(COMMANDER, CTL_BTN_NOTIFY_CHECKED,
                  [&] { FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_OPEN, GetHero()); });
        notify.On(COMMANDER, CTL_BTN_NOTIFY_UNCHECKED,
                  [&] { FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_CLOSE, GetHero()); });
        notify.On(COMMANDER, CTL_BTN_NOTIFY_CLICKED, [&] { Refresh(); });
    }

private:
    void Build() override {
        AddBars(GetMember().id, MissionCliIsInOutpost() ? 0 : AGENT_STATUS_STYLE_TRACK_VIEW);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_COMMANDER_CLOSED, UI_MSG_AGENT_COMMANDER_OPENED);
    }
    // A hero's number counts from 1 among the heroes of the player.
    void Refresh() override {
        size_t number = 1;
        for (const PartyHero& hero : PartyCliGetHeroes(m_roster.party)) {
            if (hero.owner != MissionCliGetPlayerId()) continue;
            if (hero.agent == GetMember().id)
                return ShowNumber(number, FrameBroadcastMsg(UI_MSG_AGENT_COMMANDER_IS_OPEN, hero.agent));
            ++number;
        }
    }
    void OnRowMessage(FrameMsg& msg) override {
        CMemberRow::OnRowMessage(msg);
        for (const bool isOpen : {false, true})
            msg.On(isOpen ? UI_MSG_AGENT_COMMANDER_OPENED : UI_MSG_AGENT_COMMANDER_CLOSED,
                   [&](AgentId agent) {
                       if (agent == GetMember().id && Child(COMMANDER))
                           CtlBtnSetChecked(Child(COMMANDER), isOpen);
                   });
    }

    uint32_t GetHero() const {
        const PartyHero* hero = PartyCliFindHero(m_roster.party, GetMember().id);
        return hero ? hero->hero : HERO_UNUSED;
    }
};

// A pet has a commander window; minions and allies have none. They aren't members, so they can't be selected.
class CMinionRow final : public CCommandedRow {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const AgentId agent = GetMember().id;
        notify.On(COMMANDER, CTL_BTN_NOTIFY_CHECKED,
                  [&] { FrameBroadcastMsg(UI_MSG_COMMANDER_OPEN_FOR, agent); });
        notify.On(COMMANDER, CTL_BTN_NOTIFY_UNCHECKED,
                  [&] { FrameBroadcastMsg(UI_MSG_COMMANDERS_CLOSE_FOR, agent); });
        notify.On(COMMANDER, CTL_BTN_NOTIFY_CLICKED, [&] { Refresh(); });
    }

private:
    void Build() override {
        CMemberRow::Build();
        FrameRegisterMsg(m_frame, UI_MSG_PET_COMMANDER_CLOSED, UI_MSG_PET_COMMANDER_OPENED);
    }
    void Refresh() override {
        const AgentId agent = GetMember().id;
        if (const size_t number = GmPetGetNumber(agent))
            ShowNumber(number, FrameBroadcastMsg(UI_MSG_COMMANDER_IS_OPEN_FOR, agent));
        else
            FrameDestroy(Child(COMMANDER));
    }
    void OnRowMessage(FrameMsg& msg) override {
        CMemberRow::OnRowMessage(msg);
        for (const bool isOpen : {false, true})
            msg.On(isOpen ? UI_MSG_PET_COMMANDER_OPENED : UI_MSG_PET_COMMANDER_CLOSED, [&](AgentId agent) {
                if (agent == GetMember().id && Child(COMMANDER)) CtlBtnSetChecked(Child(COMMANDER), isOpen);
            });
    }
};

constexpr GmCtlMenuLook READY_LOOK = {
    .ground = {.sheet = PICTURE_SKILL_MENU_GROUNDS, .checked = 2, .disabled = 3},
    .signs = {.sheet = PICTURE_PT_SIGNS, .atRest = 19}};
enum EReady : uint32_t { IS_READY, IS_NOT_READY };  // in the order of their pictures
constexpr TextId READY_TEXTS[] = {TEXT_PT_READY, TEXT_PT_NOT_READY};

struct PartyCall {
    bool isNewest, isAtLeft;

    bool operator==(const PartyCall&) const = default;
};
constexpr TFrameMsg<PartyCall> CALL_MSG_SET;

// Shown while the player has a called target. A click targets it. That of the newest call names the key.
class CCallButton final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlBtnProc(); }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        Stop();
        desired = {32, 16};
    }
    // Brings the window to the front, in case another one covers the button.
    void OnFrameMouseFocus(bool isOver) override {
        if (isOver) FrameActivate(m_frame);
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const float growth = FrameHasMouseFocus(m_frame) ? 0.1f : 0;
        const float x = draw.rect.Width() * growth, y = draw.rect.Height() * growth;
        model =
            FrameAddImage(m_frame, UiRectGrow(draw.rect, {x, y, x, y}), UiArtGetImages<PICTURE_PT_CALLS>(),
                          2u * m_call.isNewest + m_call.isAtLeft, draw.layer);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CALL_MSG_SET, [&](const PartyCall& call) {
            if (std::exchange(m_call, call) != call) FrameClearContent(m_frame);
        });
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](CtlBtnCaption caption) {
            constexpr size_t ROOM = 2;
            Stop();
            if (!m_call.isNewest || caption.text.size() > ROOM) return;
            caption.rect = m_call.isAtLeft ? RectF{12, 0, 32, 13} : RectF{0, 0, 18, 13};
            caption.fontFlags |= GR_FONT_FLAG_GLOW;
            CtlAddText(m_frame, caption, caption.isHidden ? UI_COLOR_DISABLED : UI_COLOR_WHITE);
        });
    }

private:
    PartyCall m_call = {};
};
constinit const TFrameProc<> CallButtonProc = FrameProcOf<CCallButton>("PtAssistButton");

class CPlayerRow final : public CMemberRow {
public:
    void Arrange(CFrameMargins& margins) override {
        if (Child(READY)) {
            margins.Place(Child(READY), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
            margins.Shrink(3, FRAME_MARGINS_LEFT);
        }
        RectF bars = PlaceBars(margins);
        if (!margins.IsMeasuring() && Child(CALL))
            FrameMarginsPlace(Child(CALL), FRAME_MARGINS_CENTER | GmCornerOf(m_frame).GetOuterEdge(), bars);
    }
    void OnFrameRect(const FrameMsgRectChanged&) override { ShowCall(); }
    void OnFrameKeyRemap() override { ShowCall(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CMemberRow::OnFrameNotify(notify);
        notify.On(CALL, CTL_BTN_NOTIFY_CLICKED, [&] {
            const PartyPlayer* player = FindPlayer();
            if (player && AvValidate(player->calledTarget)) AvSetTarget(player->calledTarget);
        });
        notify.On(READY, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] {
            for (const EReady value : {IS_READY, IS_NOT_READY})
                UiCtlDropMenuAdd(Child(READY), {.value = value,
                                                .icon = GmCtlMenuFaceProc({READY_LOOK, value}),
                                                .text = CodedString(TextEncodeId(READY_TEXTS[value]))});
        });
        notify.On(READY, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t value) {
            if (value != GetReady()) PartyCliSetReady(value == IS_READY);
        });
    }

private:
    void Build() override {
        AddBars(0);
        const bool isOwn = GetMember().id == MissionCliGetPlayerId() && !MissionCliIsObserver();
        if (isOwn && MissionCliIsInOutpost())
            Create(READY, UiCtlDropMenuProc(GmCtlMenuFaceProc({READY_LOOK, GetReady()})),
                   FRAME_STYLE_MEASURED);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_VIEW_CREATED, UI_MSG_AGENT_PROFESSIONS, FRAME_MSG_KEY_REMAP);
    }

    void Refresh() override {
        if (!FindPlayer()) return;
        ShowPlayer();
        if (Child(READY)) {
            UiCtlDropMenuSetValue(Child(READY), GetReady());
            FrameSetTip(UiCtlDropMenuGetButton(Child(READY)), 0,
                        UiTipTextProc(TextEncodeId(READY_TEXTS[GetReady()])));
        }
        ShowCall();
    }

    void OnRowMessage(FrameMsg& msg) override {
        CMemberRow::OnRowMessage(msg);
        msg.On(UI_MSG_AGENT_VIEW_CREATED, [&] { ShowPlayer(); });
        msg.On(UI_MSG_AGENT_PROFESSIONS, [&] { ShowPlayer(); });
    }

    const PartyPlayer* FindPlayer() const { return PartyCliFindPlayer(m_roster.party, GetMember().id); }
    EReady GetReady() const {
        return PartyCliIsPlayerReady(PARTY_OWN, GetMember().id) ? IS_READY : IS_NOT_READY;
    }

    // The server may announce the player's character later than the player.
    void ShowPlayer() {
        const AgentId agent = CharCliPlayerGetAgent(GetMember().id);
        if (!m_isBound || agent != m_agent) {
            m_isBound = true;
            m_agent = agent;
            FrameSendMsg(Child(BARS), AGENT_STATUS_MSG_SET_PLAYER, GetMember().id);
            if (MissionCliIsInOutpost()) Light(m_isSelected);
        }
        // Binding has enabled the bars.
        const PartyPlayer* player = FindPlayer();
        FrameSendMsg(Child(BARS), AGENT_STATUS_MSG_ENABLE, player && player->flags & PARTY_PLAYER_PRESENT);
    }

    void ShowCall() {
        const PartyPlayer* player = FindPlayer();
        if (!player || !player->calledTarget || !(player->flags & PARTY_PLAYER_PRESENT))
            return FrameDestroy(Child(CALL));
        if (!Child(CALL)) {
            Create(CALL, CallButtonProc(), FRAME_STYLE_PARENT_LAYOUT);
            FrameSetLayer(Child(CALL), 1);
            CtlBtnSetBlink(Child(CALL), 0.5f);
        }
        FrameSendMsg(Child(CALL), CALL_MSG_SET,
                     {PartyCliGetCaller(0) == player, !GmCornerOf(m_frame).isRight});
        CtlBtnSetCodedText(Child(CALL), UiInputGetKeyName(CONST_KEY_TARGET_CALLED));
    }

    bool m_isBound = false;
    AgentId m_agent = 0;
};

constinit const TFrameProc<MemberRow> PtPlayerProc = FrameProcOf<CPlayerRow>("PtPlayer");
constinit const TFrameProc<MemberRow> PtHeroProc = FrameProcOf<CHeroRow>("PtHero");
constinit const TFrameProc<MemberRow> PtHenchmanProc = FrameProcOf<CHenchmanRow>("PtHenchman");
constinit const TFrameProc<MemberRow> PtTeamAgentProc = FrameProcOf<CMinionRow>("PtTeamAgent");

}  // namespace

GmListItem PtMakeMemberRow(uint32_t row, const PtRoster& roster) {
    switch (PtGetRowMember(row).kind) {
        case GM_PARTY_PLAYER: return PtPlayerProc({row, roster});
        case GM_PARTY_HERO: return PtHeroProc({row, roster});
        case GM_PARTY_HENCHMAN: return PtHenchmanProc({row, roster});
        case GM_PARTY_MINION: return PtTeamAgentProc({row, roster});
        default: return PtPartyEntryProc(row);
    }
}
