#include "Vq/Ui/Game/Observe/ObGameSelect.h"

#include <map>

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Text.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCountdown.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCard.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Observe/Assets.h"
#include "Vq/Ui/Game/Observe/ObAutoPool.h"
#include "Vq/Ui/Game/Observe/ObGame.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Msg/UiMsgObserve.h"

namespace {

CObAutoPool s_autoPool;  // kept for the next window

EPrefFlag GetClosedPref(uint32_t group) {
    return static_cast<EPrefFlag>(PREF_FLAG_OBSERVE_CATEGORY_0_COLLAPSED + group);
}

// The matches by group, the latest first.
std::map<uint32_t, TArray<const ObservedGame*>> GetGroups() {
    std::map<uint32_t, TArray<const ObservedGame*>> groups;
    for (const ObservedGame& game : MissionCliObserveGetGames()) groups[ObGameGetGroup(game)].Add(&game);
    for (auto& [group, games] : groups) std::ranges::stable_sort(games, {}, &ObservedGame::elapsedMinutes);
    return groups;
}

class CGameSelect final : public CUiPanel {
    enum { HEADING, GAMES, NO_GAMES, CLOSE, OBSERVE, AUTO, CARD };
    // The client asks for a new list after 15 seconds at the earliest, and a timer may end a frame early.
    static constexpr float REPEAT_SECONDS = 15.25f;

public:
    void OnFrameCreate() {
        AddText(HEADING, TEXT_OBSERVE_HEADING);
        const FrameId noGames =
            Create(NO_GAMES, UiCtlViewProc({0, CtlTextProc(TextEncodeId(TEXT_OBSERVE_NO_GAMES))}),
                   FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        Create(AUTO, ObGameSelectAutoProc(), FRAME_STYLE_MEASURED);
        const FrameId games = Create(GAMES, UiCtlViewProc({0, GmCtlGroupListProc({ObGameEntryProc})}),
                                     FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        for (const FrameId view : {games, noGames}) FrameAddClass(view, UiCtlPanelProc());
        Create(CARD, ObGameCardProc(), FRAME_STYLE_MEASURED);
        AddButton(CLOSE, TEXT_CLOSE);
        AddButton(OBSERVE, TEXT_DLG_OBSERVE);

        FrameRegisterMsg(m_frame, UI_MSG_MISSION_OBSERVE_LIST, UI_MSG_OBSERVE_RESULT);
        List();
        AskForList();
    }

    void OnFrameTimer(const FrameMsgTimer&) override { AskForList(); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_OBSERVE_LIST, [&] { List(); });
        msg.On(UI_MSG_OBSERVE_RESULT, [&] { m_request.End(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(GAMES, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(GAMES, GM_CTL_GROUP_LIST_NOTIFY_OPEN, [&](const GmCtlGroupOpen& group) {
            if (group.code < OB_GROUPS_REMEMBERED) PrefSetFlag(GetClosedPref(group.code), !group.isOpen);
            s_autoPool.SetExcluded(GetGames(false));
        });
        notify.On(GAMES, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t) { Show(); });
        notify.On(GAMES, CTL_FRAMELIST_NOTIFY_DESELECTED, [&](uint32_t) { Show(); });
        notify.On(GAMES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& game) {
            game.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { CtlBtnClick(Child(OBSERVE)); });
        });
        notify.On(OBSERVE, CTL_BTN_NOTIFY_CLICKED, [&] { Observe(GetSelected()); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
        notify.On(AUTO, OB_AUTO_NOTIFY_DUE, [&] {
            // A match that the player has chosen himself has priority. The server's answer starts the
            // countdown again.
            if (m_request.IsWaiting()) return;
            const uint32_t game = s_autoPool.Pick();
            if (!MissionCliObserveFindGame(game)) return FrameSendMsg(Child(AUTO), OB_AUTO_MSG_RESTART);
            CtlFrameListSelect(Child(GAMES), game);
            Observe(game);
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float buttonWidthMin = 120;
        const float line = FrameGetFontHeight(m_frame);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(HEADING));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(AUTO));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(OBSERVE)}, 0, FrameAtLeast(buttonWidthMin));

        margins.Place(Child(NO_GAMES), FRAME_MARGINS_FILL);
        GmCardPlace(margins, Child(CARD), {.isWanted = !MissionCliObserveGetGames().empty()});
        margins.Place(Child(GAMES), FRAME_MARGINS_FILL);
    }

private:
    void AskForList() const {
        FrameSetTimer(m_frame, 0, REPEAT_SECONDS);
        MissionCliObserveRefresh();
    }

    uint32_t GetSelected() const { return CtlFrameListGetSelection(Child(GAMES)).value_or(0); }

    void List() {
        const bool hasGames = !MissionCliObserveGetGames().empty();
        FrameShow(Child(GAMES), hasGames);
        FrameShow(Child(NO_GAMES), !hasGames);
        FrameInvalidateLayout(m_frame);
        GmCtlGroupListRefresh(Child(GAMES));
        // Doesn't select another match in place of one that has just ended: the player may be about to press
        // the button. It does so with the next list.
        if (!GetSelected()) SelectFirst();
        s_autoPool.SetExcluded(GetGames(false));
        s_autoPool.Update(GetGames(true));
        Show();
    }
    void SelectFirst() const {
        const auto groups = GetGroups();
        if (groups.empty()) return CtlFrameListClearSelection(Child(GAMES));
        CtlFrameListSelect(Child(GAMES), groups.begin()->second[0]->key);
    }
    void Fill(TArray<GmCtlGroup>& groups) const {
        for (const auto& [group, games] : GetGroups()) {
            groups.Add({.code = group,
                        .title = CodedString(ObGameGetGroupTitle(*games[0])),
                        .isOpen = group >= OB_GROUPS_REMEMBERED || !PrefGetFlag(GetClosedPref(group))});
            for (const ObservedGame* game : games) groups.Top().ids.Add(game->key);
        }
    }

    // The matches in open groups, or in closed ones.
    TArray<uint32_t> GetGames(bool isOpen) const {
        TArray<uint32_t> keys;
        for (const auto& [group, games] : GetGroups())
            if (GmCtlGroupListIsOpen(Child(GAMES), group) == isOpen)
                for (const ObservedGame* game : games) keys.Add(game->key);
        return keys;
    }

    void Observe(uint32_t game) {
        if (!MissionCliObserveFindGame(game)) return;
        m_request.Begin();
        MissionCliObserveGame(game);
    }

    void Show() const {
        const uint32_t game = GetSelected();
        FrameSendMsg(Child(CARD), OB_GAME_CARD_MSG_SET_GAME, game);
        FrameEnable(Child(OBSERVE), MissionCliObserveFindGame(game) && !m_request.IsWaiting());
    }

    // After a refusal the countdown starts again, so that a client without a player goes on to the next
    // match.
    CGmRequest m_request{[this] {
        Show();
        if (!m_request.IsWaiting()) FrameSendMsg(Child(AUTO), OB_AUTO_MSG_RESTART);
    }};
};

class CGameSelectAuto final : public CUiPanel {
    enum { CHOICE, REMAINING };
    static constexpr float WAIT_SECONDS = 15;

public:
    void OnFrameCreate() {
        Create(CHOICE, UiCtlBtnProc(TextEncodeId(TEXT_OBSERVE_AUTO)),
               FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK);
        if (!PrefGetFlag(PREF_FLAG_OBSERVE_AUTO)) return;
        CtlBtnSetChecked(Child(CHOICE), true);
        Start();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(OB_AUTO_MSG_RESTART, [&] {
            if (Child(REMAINING)) Start();
        });
    }
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (m_wait.Advance(update.seconds)) Show();
        if (m_wait.GetSeconds() < 0) return;
        FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
        FrameNotify(m_frame, OB_AUTO_NOTIFY_DUE);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHOICE, CTL_BTN_NOTIFY_CHECKED, [&] {
            PrefSetFlag(PREF_FLAG_OBSERVE_AUTO, true);
            Start();
        });
        notify.On(CHOICE, CTL_BTN_NOTIFY_UNCHECKED, [&] {
            PrefSetFlag(PREF_FLAG_OBSERVE_AUTO, false);
            FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
            FrameDestroy(Child(REMAINING));
        });
    }

    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(CHOICE));
        if (!Child(REMAINING)) return;
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(REMAINING));
    }

private:
    void Start() {
        m_wait = {-WAIT_SECONDS};
        if (!Child(REMAINING))
            AddText(REMAINING, TEXT_ID_EMPTY,
                    {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_CENTER});
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        Show();
    }
    void Show() const {
        const CodedView text = TextConcatId(TextEncodeId(TEXT_OBSERVE_AUTO_WAIT), TEXT_ID_LITERAL, u" ");
        CtlTextSetCodedText(Child(REMAINING), TextConcatCoded(text, m_wait.Format()));
    }

    UiCountdown m_wait;
};

}  // namespace

constinit const TFrameProc<> ObGameSelectProc = FrameProcOf<CGameSelect>("ObGameSelect");
constinit const TFrameProc<> ObGameSelectAutoProc = FrameProcOf<CGameSelectAuto>("ObGameSelectAuto");
