// Lays the tufts' textures out on one sheet. Sizes are classes (ZnGetClassDims). A plain function; any
// thread.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

struct ZnPacking {
    Coord2u dims;
    TArray<TRect<uint32_t>> places;  // one for each texture
};
// A texture above 512 x 512 gets the smallest place. When they don't fit on 2,048 x 2,048, that is logged,
// and all lie in its corner.
ZnPacking ZnPack(std::span<const uint32_t> sizeClasses);
