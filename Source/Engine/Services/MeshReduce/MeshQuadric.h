// What a vertex remembers of the surface that it stands for: the planes of its triangles, as a quadric, and
// their texture coordinates. Both are weighted by area, and add up as vertices merge.
#pragma once

#include <numbers>
#include <utility>

#include "Base/Rtl/Float4.h"
#include "Base/Rtl/Math.h"

inline Float4 Sqrt4(Float4 values) { return __builtin_ia32_sqrtps(values); }

struct alignas(64) MeshQuadric {
    float xx, xy, xz, xw, yy, yz, yw, zz, zw, ww, weight;
    float texWeight, u, v, uvSquared;
    float padding;

    // The stiffness makes leaving the plane dearer without adding to the weight.
    static MeshQuadric OfPlane(const Coord3f& normal, const Coord3f& point, float weight,
                               float stiffness = 1) {
        const auto [a, b, c] = normal;
        const float d = -MathDot(normal, point), w = weight * stiffness;
        return {w * a * a, w * a * b, w * a * c, w * a * d, w * b * b, w * b * c, w * b * d, w * c * c,
                w * c * d, w * d * d, weight,    0,         0,         0,         0,         0};
    }
    void SetTexCoord(Coord2f uv) {
        texWeight = weight;
        u = weight * uv.x;
        v = weight * uv.y;
        uvSquared = weight * MathLengthSq(uv);
    }

    MeshQuadric operator+(const MeshQuadric& b) const {
        return {xx + b.xx,
                xy + b.xy,
                xz + b.xz,
                xw + b.xw,
                yy + b.yy,
                yz + b.yz,
                yw + b.yw,
                zz + b.zz,
                zw + b.zw,
                ww + b.ww,
                weight + b.weight,
                texWeight + b.texWeight,
                u + b.u,
                v + b.v,
                uvSquared + b.uvSquared,
                padding + b.padding};
    }
    MeshQuadric& operator+=(const MeshQuadric& b) { return *this = *this + b; }

    // The costs of a vertex at `a`, and of one at `b`, that stands for all of this surface: the mean of how
    // far the surface moves and how far its texture does. Both at once, since SIMD takes four square roots in
    // the time of one.
    std::pair<float, float> GetCosts(const Coord3f& a, Coord2f uvA, const Coord3f& b, Coord2f uvB) const {
        constexpr float TEXTURE_SCALE = std::numbers::sqrt2_v<float> / (2 * MATH_PI);
        if (!(weight > 0)) return {0, 0};
        const Float4 x = {a.x, b.x}, y = {a.y, b.y}, z = {a.z, b.z}, s = {uvA.x, uvB.x}, t = {uvA.y, uvB.y};
        const Float4 offPlanes = x * (xx * x + 2 * (xy * y + xz * z + xw)) +
                                 y * (yy * y + 2 * (yz * z + yw)) + z * (zz * z + 2 * zw) + ww;
        const Float4 offTexture = texWeight * (s * s + t * t) - 2 * (s * u + t * v) + uvSquared;
        const Float4 squares =
            __builtin_shufflevector(offPlanes * weight, offTexture * texWeight, 0, 1, 4, 5);
        const Float4 errors = Sqrt4(squares < 0 ? -squares : squares);
        const Float4 ofTexture =
            texWeight * Sqrt4(__builtin_shufflevector(errors, errors, 2, 3, 2, 3) * TEXTURE_SCALE);
        Float4 costs = (errors + ofTexture) * (1 / (weight + texWeight));
        costs = costs >= 0 ? costs : INFINITY;  // what has overflowed is no number
        return {costs[0], costs[1]};
    }
};
