// Has the player watch the match that goes on in the arena.
#pragma once

#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"

inline void Observe(CPlayStage& stage) {
    MissionCliObserveRefresh();
    stage.Wait(1);
    MissionCliObserveGame(MissionCliObserveGetGames()[0].key);
    stage.WaitForMap(MISSION_ARENA);
    stage.Wait(1);
}
