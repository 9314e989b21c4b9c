#include "Platform/Direct3d/Soft/SoftPlane.h"

#include <algorithm>

void SoftPlane::RepeatEdges() const {
    for (uint32_t y = 0; y < size.y; ++y) GetRow(y)[size.x] = GetRow(y)[0];
    std::copy_n(GetRow(0), size.x + 1, GetRow(size.y));
}
