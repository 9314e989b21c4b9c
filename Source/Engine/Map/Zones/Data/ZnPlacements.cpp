#include "Engine/Map/Zones/Data/ZnPopulator.h"
#include "Engine/Model/Format/ModelInfo.h"

namespace {

enum ECylinder : uint32_t { CYLINDER_DRAWN, CYLINDER_OBSTACLE };

// A model may become an impostor where it is so many times as far away as it is large.
constexpr double IMPOSTOR_SIZES = 5.2083335 / 0.767327;
constexpr float IMPOSTOR_DISTANCE_MIN = 3000, IMPOSTOR_DISTANCE_MAX = 16000;

}  // namespace

ZnModelInfo ZnModelReadInfo(std::span<const std::byte> bytes) {
    const ModelInfo file = ModelReadInfo(bytes);
    ZnModelInfo info = {.neverFades = (file.geometryClassFlags & MODEL_CLASS_NEVER_FADES) != 0};
    for (const auto& [index, cylinder] : file.cylinders) {
        if (!MapIsPlace({cylinder.radius, cylinder.upper, 0}) || cylinder.radius < 0) continue;
        if (index == CYLINDER_OBSTACLE) {
            info.width = cylinder.radius;
            info.height = cylinder.upper;
        } else if (index == CYLINDER_DRAWN) {
            if (info.height == 0) info.height = cylinder.upper;
            const float distance = float(std::max(cylinder.upper, 2 * cylinder.radius) * IMPOSTOR_SIZES);
            info.impostorDistance = std::clamp(distance, IMPOSTOR_DISTANCE_MIN, IMPOSTOR_DISTANCE_MAX);
        }
    }
    return info;
}

TArray<ZnPlacement> ZnQueryPlacements(const ZnData& data, const TrnGround& ground,
                                      const std::function<ZnModelInfo(const FilePath& model)>& getInfo,
                                      uint32_t minMipLevel, bool skipZeroRadius) {
    ASSERT(minMipLevel < ZONE_LEVEL_COUNT);
    if (data.zones.IsEmpty()) return {};
    std::vector<float> widths(data.models.Count());
    for (const uint32_t model : data.CollectModels(minMipLevel, ZONE_LEVEL_COUNT))
        widths[model] = getInfo(data.models[model].file).width;

    CZnPopulator populator(data, ground);
    TArray<ZnPlacement> placements;
    const auto add = [&](const ZnProp& prop) {
        const float radius = prop.scale * widths[prop.choice->model];
        if (prop.choice->flags & ZN_PLACE_NO_OBSTACLE || (skipZeroRadius && radius == 0)) return;
        placements.Add({data.models[prop.choice->model].file, prop, radius});
    };
    // All that lies in one of the largest cells at a time, so that the populator still knows the coarser
    // ones. A map that isn't aligned with them has finer cells beyond them.
    constexpr uint32_t TOP = ZONE_LEVEL_COUNT - 1;
    const RectI tops = ZnGetCells(data.mapRect, TOP);
    MapForEachCell({tops.x0 - 1, tops.y0 - 1, tops.x1 + 1, tops.y1 + 1}, [&](Coord2i top) {
        for (uint32_t level = ZONE_LEVEL_COUNT; level-- > minMipLevel;) {
            const int32_t side = 1 << (TOP - level);
            MapForEachCell(
                {top.x * side, top.y * side, (top.x + 1) * side, (top.y + 1) * side},
                [&](Coord2i cell) { std::ranges::for_each(populator.GetProps(level, cell), add); });
        }
    });
    return placements;
}
