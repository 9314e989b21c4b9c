// The input guide: what the gamepad's buttons do at the moment. The rows change with the modifier that is
// held.
//
//     Create(GUIDE, GmInputGuideProc(INPUT_GUIDE_FIGHTING));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Msg/FrameMsg.h"

enum EInputGuide : uint32_t { INPUT_GUIDE_PEACEFUL, INPUT_GUIDE_FIGHTING, INPUT_GUIDE_WINDOW };

extern const TFrameProc<EInputGuide> GmInputGuideProc;
inline constexpr TFrameMsg<EInputGuide> INPUT_GUIDE_MSG_SET_CATEGORY{84};
