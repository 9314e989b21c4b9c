#include "Engine/Gr/Effects/GrClothSight.h"

#include "Engine/Gr/Effects/ClothObject.h"
#include "Engine/Gr/Scene/IGrModel.h"

namespace {

// From either side.
bool Crosses(const Coord3f& from, const Coord3f& way, const std::array<Coord3f, 3>& triangle) {
    const Coord3f &a = triangle[0], ab = triangle[1] - a, ac = triangle[2] - a;
    const Coord3f normal = MathCross(way, ac), offset = from - a;
    const float volume = MathDot(ab, normal);
    if (volume == 0) return false;
    const Coord3f turned = MathCross(offset, ab);
    const float u = MathDot(offset, normal) / volume, v = MathDot(way, turned) / volume,
                t = MathDot(ac, turned) / volume;
    return u >= 0 && v >= 0 && u + v <= 1 && t >= 0 && t <= 1;
}

}  // namespace

bool CGrCloth::IsBetween(const Coord3f& from, const Coord3f& to) {
    Level& level = m_levels[m_level];
    const std::span<const Coord4f> positions = level.particles.GetPositions();
    const auto getCorner = [&](size_t index) {
        const Coord4f& at = positions[level.indices[index] % level.vertexCount];
        return Coord3f{at.x, at.y, at.z};
    };
    for (size_t i = 0; m_hasStepped && i + 2 < level.indices.Count(); i += 3)
        if (Crosses(from, to - from, {getCorner(i), getCorner(i + 1), getCorner(i + 2)})) return true;
    return false;
}

bool GrClothIsBetween(const HGrModel& model, const Coord3f& from, const Coord3f& to) {
    for (uint32_t submodel = 0; submodel < IGrModelGetSubmodelCount(model); ++submodel) {
        const HGrGeometry geometry = IGrModelGetSubmodelGeometry(model, submodel);
        auto* const cloth = dynamic_cast<CGrCloth*>(HandleGetObject(geometry));
        if (cloth && cloth->IsBetween(from, to)) return true;
    }
    return false;
}
