// What a vertex remembers of the surface that it stands for: the planes of its triangles, as a quadric, and
// their texture coordinates. Both are weighted by area, and add up as vertices merge.
#pragma once

#include <numbers>

#include "Base/Rtl/Math.h"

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

    // Of standing for all of it at one place: the mean of how far the surface moves and how far its texture
    // does.
    float Cost(const Coord3f& p, Coord2f uv) const {
        constexpr float TEXTURE_SCALE = std::numbers::sqrt2_v<float> / (2 * MATH_PI);
        const float offPlanes = p.x * (xx * p.x + 2 * (xy * p.y + xz * p.z + xw)) +
                                p.y * (yy * p.y + 2 * (yz * p.z + yw)) + p.z * (zz * p.z + 2 * zw) + ww;
        const float offTexture = texWeight * MathLengthSq(uv) - 2 * (uv.x * u + uv.y * v) + uvSquared;
        const float positionError = std::sqrt(std::abs(offPlanes) * weight);
        const float textureError =
            texWeight * std::sqrt(std::sqrt(std::abs(offTexture) * texWeight) * TEXTURE_SCALE);
        if (!(weight > 0)) return 0;
        const float cost = (positionError + textureError) / (weight + texWeight);
        return cost >= 0 ? cost : INFINITY;  // what has overflowed is no number
    }
};
