#include "Tests/Vq/Main/Player/Order.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmDialogTable.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

constexpr uint32_t PATIENCE = 30;

std::string DescribeWindows(const CSession& session) {
    std::string windows;
    for (uint32_t dialog = 0; dialog < DLGS; ++dialog)
        if (const FrameId frame = session.stage.GetDialog(EGmDialog{dialog}))
            windows += FrameGetPath(frame) + '\n';
    return windows;
}

void Walk(CSession& session) {
    const auto getPlace = [&] { return session.stage.GetOwn().GetPoint().Xy(); };
    const Coord2f start = getPlace();
    float way = 0;
    // There may be a wall on one side.
    for (const uint32_t command : {CMD_KEY_MOVE_FORWARD, CMD_KEY_MOVE_BACKWARD}) {
        session.stage.Command(command, 0, 1);
        session.stage.Wait(0.5f);
        if (!session.IsPlaying() || session.stage.GetOwn().isDead) return;
        way = std::max(way, MathLength(getPlace() - start));
    }
    if (way < 20)
        TrialFail(StrPrintf("She can't walk from %.0f, %.0f\n%s", start.x, start.y, session.ui.Dump()));
}

}  // namespace

void OrderReturnToGame(CSession& session) {
    for (uint32_t tries = 0; tries < 2 * PATIENCE && !session.IsPlaying(); ++tries) {
        // Whoever watches a match has this key to leave it.
        if (MissionCliIsObserver()) session.stage.Command(CONST_KEY_PANEL_OBSERVE);
        switch (UiGetState()) {
            case UI_STATE_PREGAME_LOGIN: session.stage.client.Choose(session.ada); break;
            case UI_STATE_PREGAME_CHAR_SELECT:
                // Another card may be chosen.
                session.stage.client.BeginPlay(session.ada);
                break;
            case UI_STATE_GAME: session.ui.Key(KEY_RETURN); break;
            case UI_STATE_LOADING: break;
            default: session.ui.Key(KEY_ESCAPE);
        }
        session.stage.Wait(1);
    }
    if (!session.IsPlaying())
        TrialFail(
            StrPrintf("She can't get back into the game from state %u\n%s", UiGetState(), session.ui.Dump()));
}

void OrderCloseWindows(CSession& session) {
    for (uint32_t i = 0; i < PATIENCE && (FrameGetFocus() || !DescribeWindows(session).empty()); ++i) {
        session.ui.Key(KEY_ESCAPE);
        session.ui.Wait(0.3f);
    }
    for (uint32_t dialog = 0; dialog < DLGS; ++dialog) {
        const FrameId frame = session.stage.GetDialog(EGmDialog{dialog});
        if (!frame || !(GmDialogGetInfo(EGmDialog{dialog}).windowFlags & UI_CTL_DLG_CLOSE)) continue;
        constexpr Coord2f closeButton = {-4, -4};
        UiTarget(session.ui, frame).At(closeButton).Click();
        session.ui.Wait(0.3f);
    }
    if (const std::string left = DescribeWindows(session); !left.empty())
        TrialFail("Can't be closed: " + left);
}

void OrderCheckScreen(CSession& session) {
    if (const std::string faults = session.ui.Audit(); !faults.empty()) TrialFail(faults);
}

void OrderCheck(CSession& session, const Choose&) {
    TrialTell("looks whether all is in order");
    for (CBadLine* line : session.stage.client.sandbox->GetLines()) line->delayMs = line->jitterMs = 0;
    session.ui.ReleaseAll();
    session.stage.Wait(3);
    OrderCheckScreen(session);
    OrderReturnToGame(session);
    OrderCloseWindows(session);
    if (session.IsPlaying() && !session.stage.GetOwn().isDead) Walk(session);
}
