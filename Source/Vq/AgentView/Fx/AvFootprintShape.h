// Cuts a flat decal along the terrain's triangles, so that each piece lies on the ground.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct AvDecalCorner {
    Coord2f position, uv;
};

// Appends the pieces' corners and triangles. Indices count from the first new corner. The triangles keep the
// convex quad's winding.
void AvDecalCut(const std::array<AvDecalCorner, 4>& quad, TArray<AvDecalCorner>& corners,
                TArray<uint16_t>& indices);
