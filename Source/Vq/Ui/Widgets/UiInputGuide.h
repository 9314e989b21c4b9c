// The input guide: what the gamepad's buttons do at the moment. The rows change with the modifier that is
// held.
//
//     Create(GUIDE, UiInputGuideProc(INPUT_GUIDE_OUTPOST));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Msg/FrameMsg.h"

enum EInputGuide : uint32_t {
    INPUT_GUIDE_COUNTRY,
    INPUT_GUIDE_OUTPOST,
    INPUT_GUIDE_WINDOW,  // the world map
};

extern const TFrameProc<EInputGuide> UiInputGuideProc;
inline constexpr TFrameMsg<EInputGuide> INPUT_GUIDE_MSG_SET_CATEGORY;
