// Frustum culling: which cells of a grid on the ground the current camera sees.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Geom/GrFrustum.h"

struct GrCullSpan {
    int32_t first, end;  // columns; both 0 when the row isn't seen

    bool operator==(const GrCullSpan&) const = default;
};
// Fills a span for each row from `firstRow` on. Row r covers y from r · step.y to (r + 1) · step.y.
void GrCullGrid(Coord2f step, int32_t firstRow, std::span<GrCullSpan> rows);
