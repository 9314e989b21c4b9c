// A player who does anything, with any device, and yet stays in the game.
#pragma once

#include "Engine/Controls/Ctl.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

// Does one thing. `choose` gives a number below its argument.
inline void PlayAtRandom(CPlayStage& stage, const std::function<uint32_t(uint32_t)>& choose) {
    // The game's own menu would end the play.
    for (const FrameId window : CtlGetChildren(FrameGetParent(stage.client.GetGameFrame())))
        if (FrameTestStyles(window, FRAME_STYLE_POPUP)) FrameDestroy(window);
    stage.ui.PlayAtRandom(choose);
}
