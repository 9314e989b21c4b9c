// Cuts a flat shape along the terrain's triangles, so that each piece can lie on the ground.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct AvDecalCorner {
    Coord2f position, uv;
};

// Appends the pieces' corners, and their triangles with indices that count from the first of these. The
// triangles turn the way that the convex quad does.
void AvDecalCut(const std::array<AvDecalCorner, 4>& quad, TArray<AvDecalCorner>& corners,
                TArray<uint16_t>& indices);
