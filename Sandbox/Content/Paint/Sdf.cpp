#include "Sandbox/Content/Paint/Sdf.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Math.h"

Sdf SdfCircle(Coord2f middle, float radius) {
    return [=](Coord2f at) { return MathLength(at - middle) - radius; };
}

Sdf SdfRing(Coord2f middle, float radius, float width) {
    return SdfOutline(SdfCircle(middle, radius), width);
}

Sdf SdfLine(Coord2f from, Coord2f to, float width) {
    return [=](Coord2f at) { return std::sqrt(MathSegmentDistSq2d(at, from, to)) - width; };
}

Sdf SdfBox(const RectF& rect, float cornerRadius) {
    return [=](Coord2f at) {
        const float x = std::max(rect.x0 - at.x, at.x - rect.x1) + cornerRadius;
        const float y = std::max(rect.y0 - at.y, at.y - rect.y1) + cornerRadius;
        return std::hypot(std::max(x, 0.0f), std::max(y, 0.0f)) + std::min(std::max(x, y), 0.0f) -
               cornerRadius;
    };
}

Sdf SdfPolygon(TArray<Coord2f> corners) {
    return [corners = std::move(corners)](Coord2f at) {
        float distanceSq = INFINITY;
        bool isInside = false;
        Coord2f b = corners.Top();
        for (const Coord2f a : corners) {
            distanceSq = std::min(distanceSq, MathSegmentDistSq2d(at, a, b));
            if ((a.y > at.y) != (b.y > at.y) && at.x < a.x + (b.x - a.x) * (at.y - a.y) / (b.y - a.y))
                isInside = !isInside;
            b = a;
        }
        return isInside ? -std::sqrt(distanceSq) : std::sqrt(distanceSq);
    };
}

Sdf SdfStar(uint32_t points, float outerRadius, float innerRadius) {
    TArray<Coord2f> corners;
    for (uint32_t i = 0; i < points * 2; ++i) {
        const float angle = MATH_PI * static_cast<float>(i) / static_cast<float>(points);
        corners.Add(Coord2f{std::sin(angle), -std::cos(angle)} * (i % 2 ? innerRadius : outerRadius));
    }
    return SdfPolygon(std::move(corners));
}

Sdf SdfGrown(Sdf shape, float by) {
    return [=](Coord2f at) { return shape(at) - by; };
}

Sdf SdfOutline(Sdf shape, float width) {
    return [=](Coord2f at) { return std::abs(shape(at)) - width; };
}

Sdf SdfPlaced(Sdf shape, Coord2f offset, float scale, float radians) {
    const Coord2f along = Coord2f{std::cos(radians), std::sin(radians)} * (1 / scale);
    return [=](Coord2f at) {
        return shape({MathDot(along, at - offset), MathCross(along, at - offset)}) * scale;
    };
}

Sdf operator|(Sdf a, Sdf b) {
    return [=](Coord2f at) { return std::min(a(at), b(at)); };
}

Sdf operator&(Sdf a, Sdf b) {
    return [=](Coord2f at) { return std::max(a(at), b(at)); };
}

Sdf operator-(Sdf a, Sdf b) {
    return [=](Coord2f at) { return std::max(a(at), -b(at)); };
}
