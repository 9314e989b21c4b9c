// The flat models that frames are drawn with, not yet in a layer. Texture coordinates begin at the upper
// left. For the engine alone.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"

HGrModel IFrameModelBuildQuad(const RectF& rect, Coord2f texUpperLeft, Coord2f texLowerRight,
                              const HGrMaterial& material);
// For coordinates that are the centres of the first and last texels: those come to the first and last pixels.
HGrModel IFrameModelBuildImage(const RectF& rect, Coord2f firstTexel, Coord2f lastTexel,
                               const HGrMaterial& material);
HGrModel IFrameModelBuildColor(const RectF& rect, uint32_t color);
HGrModel IFrameModelBuildArtQuad(const RectF& rect, const FrameArt& art, Coord2u sourcePosition,
                                 Coord2u sourceSize);
HGrModel IFrameModelBuildArtFrame(const RectF& rect, const FrameInsets& border, const FrameArt& art);
HGrModel IFrameModelBuildDashedRect(const RectF& rect, uint32_t color, uint32_t pattern);
