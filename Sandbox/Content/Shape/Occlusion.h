// Ambient occlusion from depth maps: the mesh is drawn from many directions. The openness of a point is the
// share of directions from which it is visible. This is a hundred times faster than ray casting.
#pragma once

#include "Sandbox/Content/Shape/Mesh.h"

class COcclusion {
public:
    // Only returns results for points on `mesh`; `others` only occlude it. A `fineness` below 1 uses fewer
    // and smaller views: half of it takes an eighth of the time.
    COcclusion(const Mesh& mesh, const Mesh& others, float fineness = 1);

    // From 0, hidden, to 1.
    float GetOpenness(const Coord3f& position, const Coord3f& normal) const;

private:
    struct View {
        Coord3f toward;  // the direction to the sky
        Coord3f right, down;
        Coord2f origin;
        Coord2u dims;
        float pixelSize;
        std::vector<float> heights;

        Coord2f Project(const Coord3f& p) const {
            return Coord2f{MathDot(p, right), MathDot(p, down)} - origin;
        }
    };
    static View Frame(const Mesh& mesh, const Coord3f& toward, float pixels);
    static void Draw(const Mesh& mesh, View& view);

    TArray<View> m_views;
};

// Calls `function`(index, barycentric weights) for each pixel whose centre is inside the triangle.
template <class Function>
void RasterTriangle(Coord2f a, Coord2f b, Coord2f c, Coord2u dims, Function&& function) {
    constexpr float SLACK = -1e-4f;  // prevents gaps between adjacent triangles
    const float area = MathCross(b - a, c - a);
    if (std::abs(area) < 1e-9f) return;
    const auto pixel = [](float at, uint32_t count) {
        return static_cast<uint32_t>(std::clamp(at + 0.5f, 0.0f, float(count)));
    };
    const uint32_t x0 = pixel(std::min({a.x, b.x, c.x}) - 0.01f, dims.x),
                   x1 = pixel(std::max({a.x, b.x, c.x}), dims.x);
    const uint32_t y0 = pixel(std::min({a.y, b.y, c.y}) - 0.01f, dims.y),
                   y1 = pixel(std::max({a.y, b.y, c.y}), dims.y);
    const Coord2f toB = (b - a) * (1 / area), toC = (c - a) * (1 / area);
    for (uint32_t y = y0; y < y1; ++y)
        for (uint32_t x = x0; x < x1; ++x) {
            const Coord2f p = Coord2f{float(x) + 0.5f, float(y) + 0.5f} - a;
            const float ofB = MathCross(p, toC), ofC = MathCross(toB, p), ofA = 1 - ofB - ofC;
            if (std::min({ofA, ofB, ofC}) >= SLACK) function(size_t{y} * dims.x + x, Coord3f{ofA, ofB, ofC});
        }
}
