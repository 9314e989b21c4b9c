// The rows of a party's members: their bars, and the buttons beside these.
#include "Engine/Controls/Basic/CtlImage.h"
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
constexpr float COMMANDER_EDGE = 20;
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
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BARS, AGENT_STATUS_NOTIFY_SELECTED,
                  [&] { FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION); });
    }
    void Arrange(CFrameMargins& margins) override { PlaceBars(margins); }

protected:
    enum : uint32_t { BARS, COMMANDER, READY, CALL, CROWN };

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
        if (!Child(COMMANDER)) {
            Create(COMMANDER, GmCtlPictureBtnProc({{.sheet = PICTURE_PT_COMMANDERS, .checked = 1}}),
                   CTL_BTN_STYLE_CHECK | FRAME_STYLE_MEASURED);
        }
        CtlBtnSetCodedText(Child(COMMANDER), TextEncodeId(TEXT_ID_NUMBER, number));
        CtlBtnSetChecked(Child(COMMANDER), isOpen);
    }
};

class CHeroRow final : public CCommandedRow {
public:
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

// A pet has a commander window; minions and allies have none.
class CMinionRow final : public CCommandedRow {
public:
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CMemberRow::OnFrameNotify(notify);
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

// Shown while the player has a called target. A click targets it.
class CCallButton final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmCtlPictureBtnProc({{.sheet = PICTURE_PT_CALLS}}); }
    // Brings the window to the front, in case another one covers the button.
    void OnFrameMouseFocus(bool isOver) override {
        if (isOver) FrameActivate(m_frame);
    }
};
constinit const TFrameProc<> CallButtonProc = FrameProcOf<CCallButton>("PtAssistButton");

class CPlayerRow final : public CMemberRow {
public:
    void Arrange(CFrameMargins& margins) override {
        if (Child(READY)) {
            margins.Place(Child(READY), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
            margins.Shrink(3, FRAME_MARGINS_LEFT);
        }
        // The crown stands beside the bars, which the name may fill.
        if (Child(CROWN)) {
            margins.Place(Child(CROWN), FRAME_MARGINS_CENTER | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X,
                          {FrameExactly(18), FrameExactly(18)});
            margins.Shrink(FRAME_OVERHANG, FRAME_MARGINS_RIGHT);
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
        const PartyPlayer* player = FindPlayer();
        if (!player) return;
        FindAgent();
        FrameSendMsg(Child(BARS), AGENT_STATUS_MSG_ENABLE, (player->flags & PARTY_PLAYER_PRESENT) != 0);
        if (Child(READY)) {
            UiCtlDropMenuSetValue(Child(READY), GetReady());
            FrameSetTip(UiCtlDropMenuGetButton(Child(READY)), 0,
                        UiTipTextProc(TextEncodeId(READY_TEXTS[GetReady()])));
        }
        ShowCall();
        ShowCrown();
    }

    void OnRowMessage(FrameMsg& msg) override {
        CMemberRow::OnRowMessage(msg);
        msg.On(UI_MSG_AGENT_VIEW_CREATED, [&] { FindAgent(); });
        msg.On(UI_MSG_AGENT_PROFESSIONS, [&] { FindAgent(); });
    }

    const PartyPlayer* FindPlayer() const { return PartyCliFindPlayer(m_roster.party, GetMember().id); }
    EReady GetReady() const {
        return PartyCliIsPlayerReady(PARTY_OWN, GetMember().id) ? IS_READY : IS_NOT_READY;
    }

    // The server may announce the player's character later than the player.
    void FindAgent() {
        const AgentId agent = CharCliPlayerGetAgent(GetMember().id);
        if (m_isBound && agent == m_agent) return;
        m_isBound = true;
        m_agent = agent;
        FrameSendMsg(Child(BARS), AGENT_STATUS_MSG_SET_PLAYER, GetMember().id);
        if (MissionCliIsInOutpost()) Light(m_isSelected);
    }

    // Marks the leader of several players, who is the first in the list. Not in a game map, where the bars
    // need the room.
    void ShowCrown() const {
        const std::span<const PartyPlayer> players = PartyCliGetPlayers(m_roster.party);
        const bool leads = MissionCliIsInOutpost() && players.size() > 1 && players[0].id == GetMember().id;
        if (leads == static_cast<bool>(Child(CROWN))) return;
        if (!leads) return FrameDestroy(Child(CROWN));
        FrameSetLayer(Create(CROWN, CtlImageListProc({UiArtGetImages<PICTURE_PT_SIGNS>(), 0}),
                             FRAME_STYLE_PARENT_LAYOUT),
                      1);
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
        const bool isNewest = PartyCliGetCaller(0) == player;
        const uint32_t cell = 2 * isNewest + !GmCornerOf(m_frame).isRight;
        GmCtlPictureBtnSetCells(Child(CALL), {.sheet = PICTURE_PT_CALLS, .first = cell});
        m_keyName.Decode(isNewest && !FrameIsGamepadActive() ? UiInputGetKeyName(CONST_KEY_TARGET_CALLED)
                                                             : TextEncodeId(TEXT_ID_EMPTY),
                         [this](std::u16string_view name) {
                             constexpr size_t ROOM = 2;
                             if (Child(CALL)) CtlBtnSetText(Child(CALL), name.size() <= ROOM ? name : u"");
                         });
    }

    bool m_isBound = false;
    AgentId m_agent = 0;
    CTextDecoding m_keyName;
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
