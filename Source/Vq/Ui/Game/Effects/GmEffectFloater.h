// Shows a picture that follows curves of opacity and scale, about the middle of its frame. It notifies when
// they have ended, and then stays as it is. On the interactive thread.
//
//     Create(POP_IN, GmEffectFloaterProc({model, FADE_IN, POP}), FRAME_STYLE_FILL_PARENT);
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/HudBase/GmCurve.h"

struct GmEffectFloaterParams {
    HGrModel model;          // the unit square, which fills the frame at a scale of 1
    GmCurve opacity, scale;  // must be constants, since they aren't copied
};
extern const TFrameProc<GmEffectFloaterParams> GmEffectFloaterProc;
inline constexpr TFrameNotify<> EFFECT_FLOATER_NOTIFY_DONE;

HGrModel GmEffectBuildModel(const HFrameImageList& list, uint32_t image);
