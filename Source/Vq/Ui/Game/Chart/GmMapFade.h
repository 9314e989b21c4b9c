// The dark around a map. It fills the room between two rectangles, and fades out over a band inside the inner
// one.
//
//     m_fade = GmMapCreateFadeFrameModel(land, 16, seen);
//     GmMapUpdateFadeFrameModel(m_fade, land, 16, seen);                                 when either has changed
//
// Rectangles are in the model's coordinates, with y up.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

HGrModel GmMapCreateFadeFrameModel(const RectF& inner, float band, const RectF& outer);
void GmMapUpdateFadeFrameModel(const HGrModel& model, const RectF& inner, float band, const RectF& outer);
