// Small pictures that lie flat on a map and move: a quad for each, all in one dynaset.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

struct GmMapQuad {
    Coord2f center;
    uint32_t color;  // ARGB
    RectF uv;        // y0 is the top
};

constexpr uint32_t GM_MAP_QUAD_FVF = GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1);
// As many as 16-bit indices reach; the others are left out.
void GmMapSetQuads(const HGrDynaset& dynaset, std::span<const GmMapQuad> quads, float halfSize);
