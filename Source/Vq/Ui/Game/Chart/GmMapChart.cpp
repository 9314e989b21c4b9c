#include "Vq/Ui/Game/Chart/GmMapChart.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Map.h"

RectF GmMapChart::GetArea() const {
    const Coord2f half = size * (0.5f / scale);
    return {center.x - half.x, center.y - half.y, center.x + half.x, center.y + half.y};
}

Coord2f GmMapChart::FromFrame(Coord2f point) const {
    return {center.x + point.x * size.x / 2 / scale, center.y - point.y * size.y / 2 / scale};
}

Coord2f GmMapChart::ToLocal(Coord2f point) const {
    return {size.x / 2 + (point.x - center.x) * scale, size.y / 2 - (point.y - center.y) * scale};
}

Coord2f GmMapChart::FromLocal(Coord2f point) const {
    return {center.x + (point.x - size.x / 2) / scale, center.y - (point.y - size.y / 2) / scale};
}

RectF GmMapChart::GetVisibleArea(FrameId frame, const RectF& viewport) const {
    const auto convert = [&](Coord2f fractions) {
        return FromLocal(FrameConvertPoint({}, FrameDenormalizePoint(fractions), frame));
    };
    const Coord2f low = convert({viewport.x0, viewport.y0}), high = convert({viewport.x1, viewport.y1});
    return {low.x, high.y, high.x, low.y};
}

void GmMapSetCamera(const RectF& area) {
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    if (!MathRectIsEmpty(area)) GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, GmMapToModel(area), 1);
}

Coord2f GmMapWorldToMap(const WorldMapRect& place, Coord2f worldPoint) {
    const Coord2f corner = {float(place.x0), float(place.y0)};
    if (MathRectIsEmpty(place)) return corner;
    const RectF map = MapGetRect();
    return corner + Coord2f{(worldPoint.x - map.x0) / XY_DIST, (map.y1 - worldPoint.y) / XY_DIST};
}

Coord2f GmMapMapToWorld(const WorldMapRect& place, Coord2f mapPoint) {
    const RectF map = MapGetRect();
    return {map.x0 + (mapPoint.x - float(place.x0)) * XY_DIST,
            map.y1 - (mapPoint.y - float(place.y0)) * XY_DIST};
}

float GmMapClampCenter(float center, float seen, float low, float high) {
    if (high - low <= seen) return (low + high) / 2;
    return std::clamp(center, low + seen / 2, high - seen / 2);
}

std::optional<size_t> GmMapFindNearest(std::span<const Coord2f> points, Coord2f point, float reach) {
    std::optional<size_t> nearest;
    float nearestSq = reach * reach;
    for (size_t i = 0; i < points.size(); ++i)
        if (const float distanceSq = MathLengthSq(points[i] - point); distanceSq < nearestSq) {
            nearestSq = distanceSq;
            nearest = i;
        }
    return nearest;
}
