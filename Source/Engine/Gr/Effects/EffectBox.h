// The box that holds what an effect draws.
#pragma once

#include <algorithm>
#include <limits>

#include "Base/Rtl/Coord.h"

struct EffectBox {
    // Nothing yet.
    Coord3f low = {INFINITE, INFINITE, INFINITE};
    Coord3f high = {-INFINITE, -INFINITE, -INFINITE};

    void Add(const Coord3f& p) { Add({p, p}); }
    void Add(const EffectBox& box) {
        const Coord3f &l = box.low, &h = box.high;
        low = {std::min(low.x, l.x), std::min(low.y, l.y), std::min(low.z, l.z)};
        high = {std::max(high.x, h.x), std::max(high.y, h.y), std::max(high.z, h.z)};
    }

private:
    static constexpr float INFINITE = std::numeric_limits<float>::infinity();
};
