#include "Engine/Map/Zones/ZnPack.h"

#include <numeric>

#include "Base/Rtl/Log.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"

namespace {

constexpr uint32_t TEXTURE_CLASS_MAX = 12, SHEET_CLASS_MIN = 1, SHEET_CLASS_MAX = 16;

// Two blocks of a class make one of the next, side by side and one over the other by turns. So the blocks of
// the smallest class follow a Z curve, and a larger one is a run of them.
Coord2u GetCorner(uint64_t block) {
    Coord2u corner{};
    for (uint32_t sizeClass = 0; sizeClass < SHEET_CLASS_MAX; ++sizeClass) {
        if (!(block >> sizeClass & 1)) continue;
        const Coord2u dims = ZnGetClassDims(sizeClass);
        corner += sizeClass % 2 ? Coord2u{0, dims.y} : Coord2u{dims.x, 0};
    }
    return corner;
}

}  // namespace

ZnPacking ZnPack(std::span<const uint32_t> sizeClasses) {
    const auto getClass = [&](size_t i) { return sizeClasses[i] > TEXTURE_CLASS_MAX ? 0 : sizeClasses[i]; };
    uint64_t blocks = 0;
    for (size_t i = 0; i < sizeClasses.size(); ++i) blocks += 1u << getClass(i);
    const bool fits = blocks <= 1u << SHEET_CLASS_MAX;
    if (!fits) LogWrite(LOG_ERROR, "Maximum groundcover texture budget exceeded");
    uint32_t sheetClass = SHEET_CLASS_MIN;
    while (sheetClass < SHEET_CLASS_MAX && 1u << sheetClass < blocks) ++sheetClass;

    // With the largest first, each run begins at a multiple of its length.
    std::vector<size_t> order(sizeClasses.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), getClass);
    ZnPacking packing = {ZnGetClassDims(sheetClass), {}};
    packing.places.SetCount(order.size());
    for (uint64_t next = 0; const size_t i : order) {
        const Coord2u corner = GetCorner(fits ? next : 0), end = corner + ZnGetClassDims(getClass(i));
        packing.places[i] = {corner.x, corner.y, end.x, end.y};
        next += 1u << getClass(i);
    }
    return packing;
}
