#include "Engine/Map/Props/Data/PrCollision.h"

namespace {

constexpr float THIN_DISTANCE = 2;

float GetDistanceToLine(const Coord3f& point, const Coord3f& from, const Coord3f& to) {
    const Coord3f along = to - from, off = point - from;
    const float length = MathLength(along);
    return length > 0 ? MathLength(MathCross(along, off)) / length : MathLength(off);
}

bool CanDrop(const ModelOutlinePoint& kept, const ModelOutlinePoint& point, const ModelOutlinePoint& next) {
    return !(kept.flags & (MODEL_FLAG_COLLISION_SINGLE | MODEL_FLAG_COLLISION_END)) &&
           point.flags == kept.flags && point.layer == kept.layer && point.portal == kept.portal &&
           GetDistanceToLine(point.position, kept.position, next.position) < THIN_DISTANCE;
}

// Turned about the vertical alone, and on whole units.
Coord3f Place(const PrPose& pose, const Coord3f& v) {
    const Coord3f &f = pose.forward, &at = pose.position;
    return {MathRound(pose.scale * (v.y * f.x + f.y * v.x) + at.x),
            MathRound(pose.scale * (f.y * v.y - v.x * f.x) + at.y), pose.scale * v.z + at.z};
}

}  // namespace

TArray<ModelOutlinePoint> PrCollisionThin(std::span<const ModelOutlinePoint> outlines) {
    TArray<ModelOutlinePoint> kept;
    for (size_t i = 0; i < outlines.size(); ++i)
        if (!i || i + 1 == outlines.size() || !CanDrop(kept.Top(), outlines[i], outlines[i + 1]))
            kept.Add(outlines[i]);
    return kept;
}

void CPrCollision::AddOutline(std::span<const Coord2f> outline) {
    for (const Coord2f point : outline) m_ground.Add({point.x, point.y});
    if (!outline.empty()) m_ground.Top().flags = PATH_POINT_CHAIN_END;
}

Result<void> CPrCollision::AddModel(uint16_t propIndex, const PrPose& pose,
                                    std::span<const ModelOutlinePoint> outlines) {
    const auto getPlane = [&](uint8_t layer) {
        return uint16_t(layer ? m_planeProps.Count() - 1 + layer : 0);
    };
    uint8_t layers = 0, portals = 0;
    PathPoint* last = nullptr;
    for (const ModelOutlinePoint& source : outlines) {
        layers = std::max(layers, source.layer);
        portals = std::max(portals, source.portal);
        const Coord3f at = Place(pose, source.position);
        PathPoint point = {at.x, at.y, at.z, getPlane(source.layer), source.flags};
        if (source.portal) {
            point.flags |= PATH_POINT_PORTAL;
            point.portalId = uint16_t(m_portalCount + source.portal);
            point.pairPlane = getPlane(source.portalLayer);
        }
        const bool repeats = last && !(last->flags & PATH_POINT_CHAIN_END) && last->plane == point.plane &&
                             Coord3f{last->x, last->y, last->z} == at;
        if (!repeats)
            last = &(source.layer ? m_surfaces : m_ground).Emplace(point);
        else if (!(last->flags & PATH_POINT_SEED))
            *last = point;  // it may end the outline, or begin a portal
    }
    m_portalCount += portals;
    for (uint32_t i = 0; i < layers; ++i) m_planeProps.Add(propIndex);
    if (m_portalCount > UINT16_MAX || m_planeProps.Count() > UINT16_MAX)
        return Fail("the props have too many surfaces");
    return {};
}

PrBuildData CPrCollision::Finish() const {
    PrBuildData build = {m_ground, {}, {}};
    build.collisionPoints.Append(m_surfaces);
    if (m_planeProps.Count() > 1) build.planeProps = m_planeProps;
    for (size_t i = 0; i + 1 < m_ground.Count(); ++i)
        if (m_ground[i].flags & PATH_POINT_PORTAL)
            build.portalPoints.Append(std::array{m_ground[i].Xy(), m_ground[i + 1].Xy()});
    return build;
}
