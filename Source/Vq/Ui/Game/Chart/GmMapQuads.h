// Small pictures that lie flat on a map and move: a quad for each, all in one dynaset.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

struct GmMapQuad {
    Coord2f center;
    uint32_t color;     // ARGB
    RectF uv;           // y0 is the top
    float radians = 0;  // turned counterclockwise
};

class CGmMapQuads {
public:
    // They are cut from this picture. Those of a higher sort order (EGrSort) lie over others.
    explicit CGmMapQuads(const HGrTexture& texture, uint32_t sortOrder = GR_SORT_TRANSLUCENT);

    // As many as 16-bit indices reach; the others are left out.
    void Set(std::span<const GmMapQuad> quads, float halfSize) const;
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_geometry;
    HGrModel m_model;
};
