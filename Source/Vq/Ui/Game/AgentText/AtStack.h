// Keeps rectangles from covering each other. They take their places by rising middle, the earlier first among
// equals, and each goes up until it is free of those before it. It keeps its memory from call to call.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

class CAtStack {
public:
    void Stack(std::span<RectF> rects);

private:
    TArray<std::pair<float, uint32_t>> m_order;  // middles, and indexes
    TArray<RectF> m_placed;                      // by their lower edges
};
