#include "Vq/Ui/Game/Hud/GmMissionStatus.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionScores.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Hud/Assets.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/Score/ScoreBox.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

struct Status {
    CodedString text;
    uint32_t countdownSeconds = 0;
    bool showsMissionClock = false;
    bool mayCancel = false, mayEnter = false, offersBattles = false;
    uint32_t tournament = 0;
};

class CElement final : public CUiPanel {
    enum { ENTER, CANCEL, BATTLES, TIME, TEXT };
    static constexpr float TICK_SECONDS = 0.25f, URGENT_SECONDS = 30, TEXT_WIDTH_MAX = 300;
    static constexpr uint32_t ACCENT_COLOR = 0x40FF0000;

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const Status& status) {
        FrameIgnoreMouse(m_frame);
        m_status = status;
        m_seconds = static_cast<float>(status.countdownSeconds);
        if (status.mayEnter) UiCtlTipSetFill(m_frame, ACCENT_COLOR);
        constexpr UiPanelText look = {.textStyle = TEXT_STYLE_HEADER2,
                                      .fontFlags = GR_FONT_FLAG_OUTLINE,
                                      .styles = CTLTEXT_STYLE_CENTER};
        if (!status.text.IsEmpty()) AddText(TEXT, status.text, look);
        if (status.mayEnter) AddButton(ENTER, TEXT_JOIN);
        if (status.mayCancel) AddButton(CANCEL, TEXT_CANCEL);
        if (status.offersBattles) AddButton(BATTLES, TEXT_STATUS_BATTLES);
        EnableBattles(FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_QUERY));
        FrameRegisterMsg(m_frame, UI_MSG_TOURNAMENT_WINDOW_OPEN, UI_MSG_PARTY_ENTER_REFUSED,
                         UI_MSG_PARTY_BATTLE_LEAVE_REFUSED);
        if (status.countdownSeconds || status.showsMissionClock) {
            AddText(TIME, CodedView(), look);
            Tick(0);
        }
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override { Tick(timer.elapsed); }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {TEXT, TIME, BATTLES, ENTER, CANCEL}) {
            if (!Child(code)) continue;
            margins.PlaceCenteredRow(Child(code), {code == TEXT   ? FrameAtMost(TEXT_WIDTH_MAX)
                                                   : code == TIME ? FrameLength()
                                                                  : FrameAtLeast(100)});
            if (code == TEXT || code == TIME) margins.Shrink(4, FRAME_MARGINS_TOP);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t tournament = m_status.tournament;
        notify.On(ENTER, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameBroadcastMsg(UI_MSG_MISSION_ENTER_REQUEST, tournament); });
        notify.On(BATTLES, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_SHOW, tournament); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            // A server may also count down for a player without a party.
            if (!PartyCliGetPartyId()) return;
            PartyCliIsBattleStateSet() ? PartyCliBattleLeave() : PartyCliCancelEnterMission();
            UpdateCancel();
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_TOURNAMENT_WINDOW_OPEN, [&](bool isOpen) { EnableBattles(isOpen); });
        msg.On(UI_MSG_PARTY_ENTER_REFUSED, [&] { UpdateCancel(); });
        msg.On(UI_MSG_PARTY_BATTLE_LEAVE_REFUSED, [&] { UpdateCancel(); });
    }

private:
    void Tick(float elapsedSeconds) {
        m_seconds = m_status.showsMissionClock ? static_cast<float>(MissionCliGetClock().value_or(0)) / 1000
                                               : std::max(0.0f, m_seconds - elapsedSeconds);
        FrameSetTimer(m_frame, TIME, TICK_SECONDS);
        const uint32_t whole = MathRoundToUnsigned(m_seconds);
        if (std::exchange(m_shownSeconds, whole) == whole) return;
        CtlTextSetCodedText(Child(TIME), ConstTimeFormatDuration(whole));
        if (Child(ENTER) && m_seconds <= URGENT_SECONDS && !std::exchange(m_isUrgent, true))
            CtlBtnSetBlink(Child(ENTER), 0.5f);
    }

    void UpdateCancel() const {
        if (Child(CANCEL)) FrameEnable(Child(CANCEL), !PartyCliIsAnswerPending());
    }

    void EnableBattles(bool isWindowOpen) {
        if (Child(BATTLES)) FrameEnable(Child(BATTLES), !isWindowOpen);
    }

    Status m_status;
    float m_seconds = 0;
    std::optional<uint32_t> m_shownSeconds;
    bool m_isUrgent = false;
};
constinit const TFrameProc<Status> ElementProc = FrameProcOf<CElement>("GmMissionStatusElement");

class CPanel final : public CFrameClass {
    enum { SCORE_BOX, DEPARTURE, TOURNAMENT, CLOCK };
    static constexpr float GAP = 10;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        Create(SCORE_BOX, ScoreBoxListProc(), FRAME_STYLE_MEASURED);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_COUNTDOWN, UI_MSG_MISSION_TOURN_NEXT, UI_MSG_MISSION_CLOCK,
                         UI_MSG_MISSION_CLOCK_REMOVED, UI_MSG_PARTY_ENTERING, UI_MSG_PARTY_ENTER_STATE);
        MissionCliAnnounceClock();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Coord2f box = FrameMeasure(Child(SCORE_BOX), available);
        Coord2f size = {0, 0};
        const auto add = [&](Coord2f part, bool isBeside) {
            const float gap = size.x > 0 ? GAP : 0;
            size = isBeside ? Coord2f{size.x + gap + part.x, std::max(size.y, part.y)}
                            : Coord2f{std::max(size.x, part.x), size.y + gap + part.y};
        };
        for (const uint32_t code : {DEPARTURE, TOURNAMENT, CLOCK})
            if (Child(code)) add(FrameMeasureUnbounded(Child(code)), IsWide(box));
        if (FrameIsShown(Child(SCORE_BOX))) add(box, false);
        desired = {std::max(size.x, available.x), std::max(size.y, available.y)};
    }

    // Elements stand side by side above a wide score box, and one above the other above a tall one.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f room = layout.size, box = FrameMeasure(Child(SCORE_BOX), room);
        const float bottom = IsWide(box) ? PlaceBeside(room) : PlaceBelow(room);
        FrameSetPosSize(Child(SCORE_BOX), {(room.x - box.x) / 2, bottom - box.y}, box);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PARTY_COUNTDOWN, [&](const UiPartyCountdown& countdown) {
            if (countdown.text.IsEmpty()) return Set(DEPARTURE, {});
            Set(DEPARTURE, Status{.text = CodedString(countdown.text),
                                  .countdownSeconds = countdown.seconds,
                                  .mayCancel = countdown.mayCancel});
        });
        msg.On(UI_MSG_MISSION_TOURN_NEXT, [&](const UiTournamentNext& next) {
            enum : uint32_t { OFFERS_ENTER = 0x1, OFFERS_CANCEL = 0x2, OFFERS_BATTLES = 0x4 };
            if (next.text.IsEmpty()) return Set(TOURNAMENT, {});
            Set(TOURNAMENT, Status{.text = CodedString(next.text),
                                   .countdownSeconds = next.seconds,
                                   .mayCancel = (next.offers & OFFERS_CANCEL) != 0,
                                   .mayEnter = (next.offers & OFFERS_ENTER) != 0,
                                   .offersBattles = (next.offers & OFFERS_BATTLES) != 0,
                                   .tournament = next.tournament});
        });
        msg.On(UI_MSG_MISSION_CLOCK, [&](const UiMissionClock& clock) {
            const bool mayCancel = MissionCliIsInOutpost() &&
                                   MissionCliGetMissionType() != MISSION_TYPE_GUILD_HALL &&
                                   PartyCliIsLeader();
            Set(CLOCK, Status{.text = CodedString(clock.caption),
                              .showsMissionClock = !clock.hidesTime,
                              .mayCancel = mayCancel});
        });
        msg.On(UI_MSG_MISSION_CLOCK_REMOVED, [&] { Set(CLOCK, {}); });
        msg.On(UI_MSG_PARTY_ENTERING, [&](bool isEntering) { WaitForLeader(isEntering); });
        msg.On(MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN, [&](bool isOpen) { WaitForLeader(isOpen); });
        msg.On(UI_MSG_PARTY_ENTER_STATE, [&](bool isLocked) {
            if (isLocked) return;
            Set(DEPARTURE, {});
            if (PartyCliIsEnteringMission()) WaitForLeader(true);
        });
    }

private:
    static bool IsWide(Coord2f scoreBox) { return scoreBox.y < scoreBox.x; }

    // Both return where the room for the score box begins.

    // One element stands in the middle. Of several the first ends there, and the others begin there.
    float PlaceBeside(Coord2f room) const {
        TArray<FrameId> elements;
        for (const uint32_t code : {DEPARTURE, TOURNAMENT, CLOCK})
            if (Child(code)) elements.Add(Child(code));
        float x = 0, bottom = room.y;
        for (const FrameId element : elements) {
            const Coord2f size = FrameMeasureUnbounded(element);
            if (element == elements[0])
                x = elements.Count() == 1 ? (room.x - size.x) / 2 : (room.x - GAP) / 2 - size.x;
            FrameSetPosSize(element, {x, room.y - size.y}, size);
            x += size.x + GAP;
            bottom = std::min(bottom, room.y - size.y - GAP);
        }
        return bottom;
    }

    float PlaceBelow(Coord2f room) const {
        CFrameMargins margins = CFrameMargins::ForPlacing(room);
        for (const uint32_t code : {DEPARTURE, CLOCK, TOURNAMENT}) {
            if (!Child(code)) continue;
            margins.PlaceCenteredRow(Child(code));
            margins.Shrink(GAP, FRAME_MARGINS_TOP);
        }
        return margins.GetRect().y1;
    }

    void Set(uint32_t code, const std::optional<Status>& status) {
        FrameDestroy(Child(code));
        if (status) Create(code, ElementProc(*status), FRAME_STYLE_MEASURED);
        if (Child(SCORE_BOX)) FrameShow(Child(SCORE_BOX), !Child(DEPARTURE) && !Child(TOURNAMENT));
    }

    void WaitForLeader(bool waits) {
        if (PartyCliIsLeader()) return;
        if (!waits) return Set(DEPARTURE, {});
        const std::span<const PartyPlayer> players = PartyCliGetPlayers(PARTY_OWN);
        const CodedView name = players.empty() ? CodedView() : CharCliPlayerGetName(players[0].id);
        Set(DEPARTURE, Status{CodedString(TextEncodeId(
                           TEXT_STATUS_LEADER_WAIT, name.IsEmpty() ? TextEncodeId(TEXT_ID_UNKNOWN) : name))});
    }
};

}  // namespace

constinit const TFrameProc<> GmMissionStatusProc = FrameProcOf<CPanel>("GmMissionStatus");
