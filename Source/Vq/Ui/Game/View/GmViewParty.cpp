// The party's windows, and the commanders of heroes and pets.
#include "Engine/Controls/Ctl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/IGmView.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

constexpr uint32_t SELECT_MISSION = DialogGetCode(DLG_SELECT_MISSION);

void RenewPartyWindow(GmView& view) {
    GmViewShowPartyWindow(view, false);
    GmViewShowPartyWindow(view, true);
}

void ShowPartyBattle(GmView& view, bool show) {
    if (!PartyCliIsLeader()) return;
    if (!show) return GmViewCloseDialog(view, DLG_PARTY_BATTLE);
    GmViewOpenDialog(view, DLG_PARTY_BATTLE);
}

void AddCompanion(uint32_t player) {
    const AgentId agent = CharCliPlayerGetAgent(player);
    if (agent && agent != CharCliAgentGetControlled()) GmViewAddRecentPlayer(player, false);
}

void OnPartyAssigned(GmView& view) {
    for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN)) AddCompanion(player.id);
    RenewPartyWindow(view);
    view.panels.commanders.refresh();
}

void OnEnterState(GmView& view, bool isLocked) {
    if (!view.isGameMap && MissionCliGetMissionFlags() & MISSION_FLAG_NO_PARTY_FORMING)
        view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION, !isLocked);
    if (!isLocked && PartyCliIsEnteringMission() && !view.children.Has(CONTROL_PARTY_REFUSAL))
        ShowPartyBattle(view, true);
}

void OnRefusalRead(GmView& view) {
    if (!PartyCliIsEnteringMission()) return;
    ShowPartyBattle(view, true);
    if (const FrameId container = view.children.Get(CONTROL_MISSION_STATUS))
        GmSend(FrameGetChild(container, 0), MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN, true);
}

void OfferRedirect(GmView& view) {
    const FrameId prompt =
        view.children.Replace(CONTROL_PARTY_REDIRECT, view.panels.partyRedirect(), {0, 2, u"DlgRedirect"});
    if (!prompt) return;
    FrameAddClass(prompt, UiCtlPanelProc());
    FrameSetForm(view.frame, u"GmView-Popup");
}

void ListenToMembers(GmView& view) {
    view.On(UI_MSG_PARTY_PLAYER_ADDED, [](const TUiOfParty<const PartyPlayer*>& added) {
        if (added.party == PARTY_OWN) AddCompanion(added.value->id);
    });
    view.On(UI_MSG_PARTY_HERO_ADDED, [&](const TUiOfParty<const PartyHero*>& added) {
        if (added.value->owner == MissionCliGetPlayerId()) view.panels.commanders.add(added.value->hero);
    });
    view.On(UI_MSG_PARTY_HERO_REMOVED, [&](const UiPartyHeroRemoved& removed) {
        if (removed.owner != MissionCliGetPlayerId()) return;
        FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_CLOSE, removed.hero);
        view.panels.commanders.remove(removed.hero);
    });
    view.On(UI_MSG_PARTY_MEMBERSHIP_LOCK, [&](bool isLocked) {
        if (isLocked) GmViewCloseDialog(view, DLG_PARTY_SEARCH);
    });
    view.On(UI_MSG_PARTY_SEARCH_TOGGLE, [&] { GmViewToggleDialog(view, DLG_PARTY_SEARCH); });
}

void ListenToMissions(GmView& view) {
    view.On(UI_MSG_PARTY_ENTERING, [&](bool isEntering) {
        if (!isEntering) ShowPartyBattle(view, false);
    });
    view.On(UI_MSG_PARTY_BATTLE_SHOW, [&](bool show) { ShowPartyBattle(view, show); });
    view.On(UI_MSG_PARTY_ENTER_STATE, [&](bool isLocked) { OnEnterState(view, isLocked); });
    view.On(UI_MSG_PARTY_REDIRECT_OFFERED, [&] { OfferRedirect(view); });
    view.On(UI_MSG_PARTY_REFUSAL, [&](const UiPartyBattleAnswer& answer) {
        if (PartyCliIsLeader() && answer.notice == PARTY_NOTICES && !answer.text.IsEmpty())
            UiMsgBoxCreate(view.frame, CONTROL_PARTY_REFUSAL, answer.text,
                           answer.reason == PARTY_REASON_OK ? UI_MSG_BOX_STYLE_NO_ICON : 0);
    });
    view.On(CONTROL_PARTY_REFUSAL, UI_MSG_BOX_NOTIFY_CLOSED, [&] { OnRefusalRead(view); });

    view.On(CONTROL_PARTY_MAIN, PARTY_NOTIFY_SELECT_MISSION,
            [&](const PartyMissionChoice* choice) { GmViewOpenDialog(view, DLG_SELECT_MISSION, choice); });
    view.On(SELECT_MISSION, FRAME_NOTIFY_DESTROYED,
            [&] { view.children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_SET_SELECTING_MISSION, false); });
    view.On(SELECT_MISSION, SELECT_MISSION_NOTIFY_CHOSEN, [&](const GmMissionPick& pick) {
        view.children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_ENTER_MISSION, pick);
    });

    view.On(CONTROL_PARTY_MAIN, PARTY_NOTIFY_CONTEXT_MENU,
            [&](const GmPartyContext& context) { GmViewOpenDialog(view, DLG_PARTY_CONTEXT_MENU, context); });
    view.On(DialogGetCode(DLG_PARTY_CONTEXT_MENU), PARTY_CONTEXT_NOTIFY_CHOSEN,
            [&](const GmPartyContext& context) {
                if (context.action && context.agent)
                    view.children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_CONTEXT_ACTION, context);
                GmViewCloseDialog(view, DLG_PARTY_CONTEXT_MENU);
            });
}

// An observer has a window for each team that he pulls out.

uint32_t CountPartyWindows(const GmView& view) {
    return view.spawnedPartyCount +
           (view.children.Has(CONTROL_PARTY_MAIN) && !view.children.IsHidden(CONTROL_PARTY_MAIN));
}

void SpawnPartyWindow(GmView& view, FrameId from, const GmPartySpawn& spawn) {
    if (CountPartyWindows(view) >= MissionCliEnumTeams().Count()) return;
    const FrameId window =
        view.children.Create(CONTROL_PARTY_SPAWNED, view.panels.party(), {FRAME_STYLE_POPUP});
    ++view.spawnedPartyCount;
    FrameSendMsg(window, PARTY_MSG_SET_TEAM, spawn.team);
    const Coord2f size = FrameGetPosSize(from).size;
    const Coord2f top =
        FrameConvertPoint(from, {(spawn.rect.x0 + spawn.rect.x1) / 2, spawn.rect.y1}, view.frame);
    FrameSetPosSize(window, top - Coord2f{size.x / 2, size.y}, size);
    FrameSetDefaultSize(window, FrameGetDefaultSize(from));
}

void OnObservedPartyNotify(GmView& view, FrameNotifyMsg& notify) {
    notify.On(PARTY_NOTIFY_SPAWN,
              [&](const GmPartySpawn& spawn) { SpawnPartyWindow(view, notify.frame, spawn); });
    notify.On(PARTY_NOTIFY_CLOSE, [&] {
        if (notify.childCode == CONTROL_PARTY_MAIN)
            view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION, false);
        else if (view.spawnedPartyCount)
            --view.spawnedPartyCount;
        if (!CountPartyWindows(view)) PrefSetFlag(PREF_FLAG_OBSERVE_PARTY, false);
    });
}

void ListenAsObserver(GmView& view) {
    view.On(UI_MSG_PARTY_LIST_COMPLETE, [&] {
        RenewPartyWindow(view);
        view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION, PrefGetFlag(PREF_FLAG_OBSERVE_PARTY));
        GmViewOpenDialog(view, DLG_MAP_WINDOW);
    });
    for (const uint32_t code : {CONTROL_PARTY_MAIN, CONTROL_PARTY_SPAWNED})
        view.answers[code].Add([&](FrameNotifyMsg& notify) { OnObservedPartyNotify(view, notify); });
    view.On(CONTROL_CONFIRM_LEAVE_OBSERVER, DLG_MSG_NOTIFY_YES,
            [] { FrameBroadcastMsg(UI_MSG_OBSERVE_RETURN); });
}

// Commanders

FrameId FindHeroCommander(const GmView& view, uint32_t hero) {
    const GmHeroCommander* commander = GmHeroCommanderFind(hero);
    return commander ? DialogGetFrame(view, EGmDialog{commander->slot}) : FrameId();
}

void OpenHeroCommander(GmView& view, uint32_t hero) {
    const GmHeroCommander* commander = GmHeroCommanderFind(hero);
    const CharHeroData* data = CharCliHeroFindByHero(hero);
    if (commander && data && data->agent)
        GmSend(GmViewOpenDialog(view, EGmDialog{commander->slot}), GM_MSG_SET_AGENT, data->agent);
}

void OpenPetCommander(GmView& view, AgentId agent) {
    const CharPet* pet = CharCliPetFind(agent);
    if (!pet) return;
    const CharHero* hero = CharCliHeroFind(pet->owner);
    if (pet->owner == CharCliAgentGetControlled())
        GmViewOpenDialog(view, DLG_PET_COMMANDER_PLAYER, agent);
    else if (const GmHeroCommander* commander = hero ? GmHeroCommanderFind(hero->hero) : nullptr)
        GmViewOpenDialog(view, EGmDialog{DLG_PET_COMMANDER_HERO_FIRST + commander->slot}, agent);
}

void ClosePetCommanders(const GmView& view, AgentId agent) {
    for (uint32_t dialog = DLG_PET_COMMANDER_PLAYER; dialog < DLG_PVP_ITEM_CREATE; ++dialog)
        if (const FrameId frame = DialogGetFrame(view, EGmDialog{dialog});
            frame && FrameSendMsg(frame, PET_COMMANDER_MSG_GET_AGENT) == agent)
            FrameClose(frame);
}

void ListenToCommanders(GmView& view) {
    view.On(UI_MSG_HERO_COMMANDER_OPEN, [&](uint32_t hero) { OpenHeroCommander(view, hero); });
    view.On(UI_MSG_HERO_COMMANDER_CLOSE, [&](uint32_t hero) {
        if (const FrameId frame = FindHeroCommander(view, hero)) FrameClose(frame);
    });
    view.On(UI_MSG_HERO_COMMANDER_TOGGLE, [&](uint32_t hero) {
        FrameBroadcastMsg(
            FindHeroCommander(view, hero) ? UI_MSG_HERO_COMMANDER_CLOSE : UI_MSG_HERO_COMMANDER_OPEN, hero);
    });
    view.On(UI_MSG_COMMANDER_OPEN_FOR, [&](AgentId pet) { OpenPetCommander(view, pet); });
    view.On(UI_MSG_COMMANDERS_CLOSE_FOR, [&](AgentId pet) { ClosePetCommanders(view, pet); });
    view.On(UI_MSG_COMMANDER_TOGGLE_FOR, [&](AgentId pet) {
        FrameBroadcastMsg(UI_MSG_COMMANDER_IS_OPEN_FOR, pet) ? ClosePetCommanders(view, pet)
                                                             : OpenPetCommander(view, pet);
    });
}

}  // namespace

void GmViewAddRecentPlayer(uint32_t player, bool hasTraded) {
    const std::u16string_view name = ChatCopyName(CharCliPlayerGetCharName(player));
    if (!name.empty()) FriendAdd(name, name, hasTraded ? FRIEND_CATEGORY_TRADE : FRIEND_CATEGORY_PARTY);
}

void GmViewShowPartyWindow(GmView& view, bool show) {
    constexpr float touchWidth = 192;
    if (!show) return view.children.Destroy(CONTROL_PARTY_MAIN);
    if (view.isObserver ? !PartyCliIsListComplete() : !PartyCliGetPartyId()) return;
    if (const FrameId open = view.children.Get(CONTROL_PARTY_MAIN)) return FrameActivate(open);

    const bool isTouch = GmViewIsTouchLayout();
    const FrameId window = view.children.Create(CONTROL_PARTY_MAIN, view.panels.party(),
                                                {FRAME_STYLE_POPUP, 0, isTouch ? u"" : u"Party"});
    if (!window) return;
    FrameSetGamepadFlags(window, FRAME_GAMEPAD_FLAG_SCOPE, 0);
    if (isTouch) {
        FrameSendMsg(window, PARTY_MSG_SET_WIDTH, touchWidth);
        FrameSendMsg(window, PARTY_MSG_SET_COMPACT, true);
    }
    if (view.children.Has(SELECT_MISSION)) FrameSendMsg(window, PARTY_MSG_SET_SELECTING_MISSION, true);
    FrameSetForm(view.frame, u"GmView-Party");
    GmViewApplyWindowPref(window, true, false, PREF_WINDOW_PARTY);
}

void GmViewTogglePartyWindow(GmView& view) {
    if (!view.children.IsBuilt(CONTROL_PARTY_MAIN, static_cast<bool>(view.panels.party))) return;
    const bool exists = view.children.Has(CONTROL_PARTY_MAIN);
    if (!view.isObserver) {
        // In an outpost it always stays.
        if (view.isGameMap || exists) GmViewShowPartyWindow(view, !view.isGameMap || !exists);
        return;
    }
    view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION,
                           view.children.IsHidden(CONTROL_PARTY_MAIN));
    const bool isShown = !view.children.IsHidden(CONTROL_PARTY_MAIN);
    PrefSetFlag(PREF_FLAG_OBSERVE_PARTY, isShown);
    view.children.ShowSpawnedParties();
    if (isShown && !exists && !view.children.Has(CONTROL_PARTY_SPAWNED)) GmViewShowPartyWindow(view, true);
}

void GmViewConfirmLeaveObserver(GmView& view) {
    GmViewAsk(view, CONTROL_CONFIRM_LEAVE_OBSERVER, TextEncodeId(TEXT_STOP_OBSERVING),
              DLG_MSG_STYLE_ICON_WARNING);
}

void GmViewListenToParty(GmView& view) {
    if (view.isObserver)
        ListenAsObserver(view);
    else
        view.On(UI_MSG_PARTY_ASSIGNED, [&] { OnPartyAssigned(view); });
    ListenToMembers(view);
    ListenToMissions(view);
    ListenToCommanders(view);
}
