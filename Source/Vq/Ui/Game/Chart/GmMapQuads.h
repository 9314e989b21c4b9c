// Small flat pictures that move on a map: a quad for each, all in one dynaset.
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
    // The pictures are cut from `texture`. Quads with a higher sort order (EGrSort) lie over others.
    explicit CGmMapQuads(const HGrTexture& texture, uint32_t sortOrder = GR_SORT_TRANSLUCENT,
                         EGrTexOp op = GR_TEXOP_BLEND);

    // Draws as many quads as 16-bit indices allow, and leaves out the others.
    void Set(std::span<const GmMapQuad> quads, float halfSize) const;
    const HGrModel& GetModel() const { return m_model; }

private:
    HGrDynaset m_geometry;
    HGrModel m_model;
};
