// The input guide: what the gamepad's buttons do at the moment. The rows change with the modifier that is
// held.
//
//     Create(GUIDE, UiInputGuideProc(INPUT_GUIDE_FIGHTING));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Msg/FrameMsg.h"

enum EInputGuide : uint32_t {
    INPUT_GUIDE_PEACEFUL,
    INPUT_GUIDE_FIGHTING,
    INPUT_GUIDE_WINDOW,   // the world map
    INPUT_GUIDE_POINTER,  // screens before the game, and any window of it
};

extern const TFrameProc<EInputGuide> UiInputGuideProc;
inline constexpr TFrameMsg<EInputGuide> INPUT_GUIDE_MSG_SET_CATEGORY;
