// Loses the game server in a game map, and takes the way back that the client offers.
#pragma once

#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"

inline void CutLineAndReturn(CPlayStage& stage) {
    const uint32_t mission = MissionCliGetMissionId();
    NetGameClientGameDisconnect(true);
    ASSERT_TRUE(stage.ui.WaitFor([&] { return stage.ui.Shows("DlgReconnect"); }));
    stage.ui.Wait(3.5f);  // the dialog holds Yes back at first
    stage.ui.Key(KEY_RETURN);
    stage.WaitForMap(mission);
    stage.Wait(1);
}
