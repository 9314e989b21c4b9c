// The vertices that clouds, lightning and streaks write.
#pragma once

#include <span>

#include "Engine/Gr/Ddi/DdiDraw.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"

struct EffectVertex {
    Coord3f position;
    uint32_t color;
    Coord2f uv;
};
constexpr uint32_t EFFECT_FVF = GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1);
static_assert(sizeof(EffectVertex) == GrVertexSize(EFFECT_FVF));

constexpr size_t EFFECT_VERTICES_MAX = 0x10000;  // that an index can name

// Where to write. The caller of Output made as much room as the effect said.
inline EffectVertex* EffectGetVertices(const DdiDynamicOutput& output, size_t count) {
    ASSERT(output.vertices.size() == count * sizeof(EffectVertex));
    return reinterpret_cast<EffectVertex*>(output.vertices.data());
}

inline uint32_t EffectGetColor(uint32_t color, uint32_t materialFlags) {
    return materialFlags & GR_MATERIAL_HALF_COLOR ? color >> 1 & 0x7F7F7F7F : color;
}
