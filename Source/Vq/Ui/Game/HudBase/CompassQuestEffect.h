// A pulse that draws the eye to something that has just changed: two rings grow, turn and fade within a
// second, around the frame's middle. Then the frame destroys itself. On the interactive thread.
//
//     FrameDestroy(Child(PULSE));
//     FrameSetPosSize(Create(PULSE, CompassQuestEffectProc(65)), corner, {65, 65});
#pragma once

#include "Engine/Frame/FrameClass.h"

// The parameter is the rings' greatest radius.
extern const TFrameProc<float> CompassQuestEffectProc;
