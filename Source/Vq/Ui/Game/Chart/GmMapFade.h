// The dark around a map: it covers all between two rectangles, and dies away over a band within the inner
// one.
//
//     m_fade = GmMapCreateFadeFrameModel(land, 16, seen);
//     GmMapUpdateFadeFrameModel(m_fade, land, 16, seen);                                 when either has changed
//
// Rectangles are the model's, with y up.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

HGrModel GmMapCreateFadeFrameModel(const RectF& inner, float band, const RectF& outer);
void GmMapUpdateFadeFrameModel(const HGrModel& model, const RectF& inner, float band, const RectF& outer);
