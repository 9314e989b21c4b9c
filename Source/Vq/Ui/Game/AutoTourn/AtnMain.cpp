#include "Vq/Ui/Game/AutoTourn/AtnMain.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AutoTourn/Assets.h"
#include "Vq/Ui/Game/AutoTourn/AtnTournament.h"
#include "Vq/Ui/Game/AutoTourn/AtnViewParties.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

class CMain final : public CUiPanel {
    enum { PARTIES, TOURNAMENTS };

public:
    void OnFrameCreate(AgentId host) {
        FrameSetTitle(m_frame,
                      AgentValidate(host) ? CharCliAgentGetName(host) : TextEncodeId(TEXT_TOURN_WINDOW));
        Create(TOURNAMENTS, AtnTournamentsProc(), FRAME_STYLE_FILL_PARENT);
        FrameRegisterMsg(m_frame, UI_MSG_TOURNAMENT_WINDOW_QUERY);
        FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_OPEN, true);
    }
    void OnFrameDestroy() override { FrameBroadcastMsg(UI_MSG_TOURNAMENT_WINDOW_OPEN, false); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(AUTO_TOURN_MSG_SHOW, [&](uint32_t tournament) { Show(tournament, false); });
        msg.On(UI_MSG_TOURNAMENT_WINDOW_QUERY, [](bool& isOpen) { isOpen = true; });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TOURNAMENTS, ATN_TOURNAMENTS_NOTIFY_VIEW,
                  [&](uint32_t tournament) { Show(tournament, true); });
        notify.On(TOURNAMENTS, ATN_TOURNAMENTS_NOTIFY_CLOSE, [&] { FrameClose(m_frame); });
        notify.On(PARTIES, ATN_PARTIES_NOTIFY_BACK, [&] { Show(0, true); });
        notify.On(PARTIES, ATN_PARTIES_NOTIFY_CLOSE, [&] { FrameClose(m_frame); });
    }

private:
    // The tournament may have ended already. Then the list is shown.
    void Show(uint32_t tournament, bool hasBack) const {
        const bool isKnown = MissionCliTournGet(tournament) != nullptr;
        FrameDestroy(Child(PARTIES));
        if (isKnown) Create(PARTIES, AtnViewPartiesProc({tournament, hasBack}), FRAME_STYLE_FILL_PARENT);
        FrameShow(Child(TOURNAMENTS), !isKnown);
    }
};

}  // namespace

constinit const TFrameProc<AgentId> AtnMainProc = FrameProcOf<CMain>("AtnMain");

void AtnJoin(IGmView& view) {
    view.On(UI_MSG_AUTO_TOURN_TOGGLE, [&] { view.ToggleDialog(DLG_AUTO_TOURN); });
    view.On(UI_MSG_TOURNAMENT_WINDOW_SHOW, [&](uint32_t tournament) {
        GmSend(view.OpenDialog(DLG_AUTO_TOURN), AUTO_TOURN_MSG_SHOW, tournament);
    });
}
