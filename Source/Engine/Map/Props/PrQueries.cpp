#include "Engine/Map/Props/PrLayer.h"

size_t PrGetCount(const PrLayer& props) { return props.props.size(); }

std::optional<uint32_t> PrFindProp(const PrLayer& props, uint32_t propId) {
    const auto found = props.indexById.find(propId);
    return found != props.indexById.end() ? std::optional(found->second) : std::nullopt;
}

const HModel& PrPropGetModel(const PrLayer& props, uint32_t propIndex) { return props.Get(propIndex).model; }

const FilePath& PrPropGetModelName(const PrLayer& props, uint32_t propIndex) {
    return props.Get(propIndex).modelData->name;
}

float PrPropGetOpacity(const PrLayer& props, uint32_t propIndex) { return props.Get(propIndex).fade.opacity; }

std::optional<float> PrQueryAltitude(const PrLayer& props, uint32_t propIndex, uint32_t floor,
                                     const Coord3f& point, float radius) {
    const HModel& model = props.Get(propIndex).model;
    return model ? ModelQueryHeight(model, point, floor + 1, radius) : std::nullopt;
}

bool PrQueryPropBounds(const PrLayer& props, uint32_t propIndex, const Coord3f& origin,
                       const Coord3f& direction, float distance) {
    constexpr float DISTANCE_MIN = 0.1f;
    const Prop& prop = props.Get(propIndex);
    const ModelBounds& bounds = prop.modelData->bounds;
    const Coord3f way = direction * distance;
    float entry, exit;
    if (distance < DISTANCE_MIN ||
        !MathSegmentCircleIntersect2d(prop.Xy(), prop.pose.scale * bounds.radius, {origin.x, origin.y},
                                      {way.x, way.y}, entry, exit))
        return false;
    const float entryZ = origin.z + way.z * entry, exitZ = origin.z + way.z * exit;
    return std::max(entryZ, exitZ) > prop.pose.position.z - prop.pose.scale * bounds.upper &&
           std::min(entryZ, exitZ) < prop.pose.position.z - prop.pose.scale * bounds.lower;
}

bool PrQueryPropGeometry(const PrLayer& props, uint32_t propIndex, const Coord3f& origin,
                         const Coord3f& direction, float& distance) {
    bool isHit = false;
    for (const HGrModel& model : props.GetDrawn(props.Get(propIndex)))
        isHit |= GrModelIntersectRay(model, origin, direction, 0, distance);
    return isHit;
}

std::optional<PrFloor> PrQueryIntersect(const PrLayer& props, const Coord3f& origin, const Coord3f& direction,
                                        float& distance) {
    std::optional<PrFloor> nearest;
    for (const Prop* prop : props.visible[MAP_VIS_NORMAL]) {
        if (!prop->model) continue;
        // A model names the first of its floors that is near enough, which needn't be the nearest.
        uint32_t layer;
        for (float limit = distance; ModelIntersectRay(prop->model, origin, direction, 0, limit, layer);) {
            nearest = {uint32_t(prop - props.props.data()), layer - 1};
            distance = limit;
            limit = std::nextafter(limit * 0.9999f, -INFINITY);
        }
    }
    return nearest;
}
