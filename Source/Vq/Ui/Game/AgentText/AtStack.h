// Keeps rectangles from covering each other. The lowest come first, by their middle, and among equals the
// earlier. Each moves up until it is clear of those before it. The object reuses its memory from call to
// call.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

class CAtStack {
public:
    void Stack(std::span<RectF> rects);

private:
    TArray<std::pair<float, uint32_t>> m_order;  // middles and indices
    TArray<RectF> m_placed;                      // sorted by their lower edges
};
