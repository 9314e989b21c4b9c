// The window of the player's party. An observer has one for each team that he pulls out.
#include "Vq/Ui/Game/Party/GmParty.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtFrame.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

void AddCompanion(uint32_t player) {
    const AgentId agent = CharCliPlayerGetAgent(player);
    if (agent && agent != CharCliAgentGetControlled()) GmApiAddRecentPlayer(player, FRIEND_CATEGORY_PARTY);
}

FrameRecipe MakeWindow() { return GmViewIsTouchLayout() ? PtFrameMobileProc() : PtFrameProc(); }

class CParty {
public:
    explicit CParty(IGmView& view) : m_view(view) {
        view.isObserver ? ListenAsObserver() : ListenAsPlayer();
        view.On(GM_VIEW_MSG_TOGGLE, [this](const GmMenuItem* item) {
            if (item == &START_MENU_PARTY) Toggle();
        });
        view.On(GM_VIEW_MSG_BUILT, [this](const GmViewBuilt& built) {
            if (built.hadPartyWindow) Open();
        });
        view.On(UI_MSG_PARTY_PLAYER_ADDED, [](const TUiOfParty<const PartyPlayer*>& added) {
            if (added.party == PARTY_OWN) AddCompanion(added.value->id);
        });
        view.On(UI_MSG_PARTY_MEMBERSHIP_LOCK, [&](bool isLocked) {
            if (isLocked) view.CloseDialog(DLG_PARTY_SEARCH);
        });
        view.On(UI_MSG_PARTY_SEARCH_TOGGLE, [&] { view.ToggleDialog(DLG_PARTY_SEARCH); });
    }

private:
    void ListenAsPlayer() {
        m_view.On(UI_MSG_PARTY_ASSIGNED, [this] {
            for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN)) AddCompanion(player.id);
            Renew();
        });
    }

    void ListenAsObserver() {
        const auto begin = [this] {
            Renew();
            Show(PrefGetFlag(PREF_FLAG_OBSERVE_PARTY));
            m_view.OpenDialog(DLG_MAP_WINDOW);
        };
        m_view.On(UI_MSG_PARTY_LIST_COMPLETE, begin);
        // The list may have been complete before there was a view.
        m_view.On(GM_VIEW_MSG_BUILT, [begin](const GmViewBuilt& built) {
            if (!built.hadPartyWindow && PartyCliIsListComplete()) begin();
        });
        for (const uint32_t code : {CONTROL_PARTY_MAIN, CONTROL_PARTY_SPAWNED})
            m_view.On(code, [this](const FrameNotifyMsg& notify) { OnObservedNotify(notify); });
        m_view.On(GM_VIEW_MSG_TOGGLE, [this](const GmMenuItem* item) {
            if (item == &START_MENU_LEAVE_OBSERVER)
                m_view.Ask(CONTROL_CONFIRM_LEAVE_OBSERVER, TextEncodeId(TEXT_STOP_OBSERVING),
                           DLG_MSG_STYLE_ICON_WARNING);
        });
        m_view.On(CONTROL_CONFIRM_LEAVE_OBSERVER, DLG_MSG_NOTIFY_YES,
                  [] { FrameBroadcastMsg(UI_MSG_OBSERVE_RETURN); });
    }

    void Open() {
        constexpr float touchHeight = 192;
        if (m_view.isObserver ? !PartyCliIsListComplete() : !PartyCliGetPartyId()) return;
        if (const FrameId open = m_view.children.Get(CONTROL_PARTY_MAIN)) return FrameActivate(open);

        // In the touch layout the view places the window, also when it grows for an invitation.
        const bool isTouch = GmViewIsTouchLayout();
        const FrameId window = m_view.children.Create(
            CONTROL_PARTY_MAIN, MakeWindow(),
            {FRAME_STYLE_POPUP | (isTouch ? FRAME_STYLE_PARENT_LAYOUT : 0), 0, isTouch ? u"" : u"Party"});
        FrameSetGamepadFlags(window, FRAME_GAMEPAD_FLAG_SCOPE, 0);
        if (isTouch) {
            FrameSendMsg(window, PARTY_MSG_SET_HEIGHT, touchHeight);
            FrameSendMsg(window, PARTY_MSG_SHOW_MINIONS, true);
        }
        if (m_view.children.Has(DLG_SELECT_MISSION))
            FrameSendMsg(window, PARTY_MSG_SET_SELECTING_MISSION, true);
        FrameSetForm(m_view.frame, m_view.isObserver ? u"GmView-Party-Observing" : u"GmView-Party");
        GmViewApplyWindowPref(window, true, false, PREF_WINDOW_PARTY);
    }

    void Close() { m_view.children.Destroy(CONTROL_PARTY_MAIN); }
    void Renew() {
        Close();
        Open();
    }

    void Toggle() {
        CGmViewFrames& children = m_view.children;
        const bool exists = children.Has(CONTROL_PARTY_MAIN);
        if (!m_view.isObserver) {
            // In an outpost the window always stays open.
            if (m_view.isGameMap && exists) return Close();
            if (m_view.isGameMap || exists) Open();
            return;
        }
        Show(children.IsHidden(CONTROL_PARTY_MAIN));
        const bool isShown = !children.IsHidden(CONTROL_PARTY_MAIN);
        PrefSetFlag(PREF_FLAG_OBSERVE_PARTY, isShown);
        children.ShowSpawnedParties();
        if (isShown && !exists && !children.Has(CONTROL_PARTY_SPAWNED)) Open();
    }

    // An observer's windows

    void Show(bool show) { m_view.children.SetShown(CONTROL_PARTY_MAIN, SHOW_OWN_CONDITION, show); }

    uint32_t CountWindows() const {
        const CGmViewFrames& children = m_view.children;
        return m_spawnedCount + (children.Has(CONTROL_PARTY_MAIN) && !children.IsHidden(CONTROL_PARTY_MAIN));
    }

    void Spawn(FrameId from, const GmPartySpawn& spawn) {
        if (CountWindows() >= MissionCliEnumTeams().Count()) return;
        const FrameId window =
            m_view.children.Create(CONTROL_PARTY_SPAWNED, MakeWindow(), {FRAME_STYLE_POPUP});
        ++m_spawnedCount;
        FrameSendMsg(window, PARTY_MSG_SET_TEAM, spawn.team);
        FrameSetDefaultSize(window, FrameGetDefaultSize(from));
        // Its upper edge lies at that of the button, which it covers in the middle.
        const Coord2f size = FrameGetPosSize(from).size;
        FrameSetPosSize(window, {(spawn.rect.x0 + spawn.rect.x1 - size.x) / 2, spawn.rect.y1 - size.y}, size);
    }

    void OnObservedNotify(const FrameNotifyMsg& notify) {
        notify.On(PARTY_NOTIFY_SPAWN, [&](const GmPartySpawn& spawn) { Spawn(notify.frame, spawn); });
        notify.On(PARTY_NOTIFY_CLOSE, [&] {
            if (notify.childCode == CONTROL_PARTY_MAIN)
                Show(false);
            else if (m_spawnedCount)
                --m_spawnedCount;
            if (!CountWindows()) PrefSetFlag(PREF_FLAG_OBSERVE_PARTY, false);
        });
    }

    IGmView& m_view;
    uint32_t m_spawnedCount = 0;
};

}  // namespace

std::shared_ptr<void> GmPartyJoin(IGmView& view) { return std::make_shared<CParty>(view); }
