#include "Sandbox/Content/Shape/Finishes.h"

#include "Sandbox/Content/Paint/Noise.h"

namespace {

constexpr float DULL = 0.15f;  // the alpha of surfaces that hardly shine

// From −1 to 1.
float Blotches(const Coord3f& position, float size, uint32_t seed, int layers = 3) {
    return 2 * NoiseSolid(position * (1 / size), seed, layers) - 1;
}

// 1 in the joints between bands that are one unit wide.
float Joints(float bands, float width) {
    return 1 - PaintStep(0, width, std::abs(bands - std::round(bands)));
}

}  // namespace

Finish FinishPlain(const PaintColor& color, float blotchSize) {
    return [=](const SurfacePoint& point) {
        return PaintTexel{PaintLit(color, 0.2f * Blotches(point.position, blotchSize, 1)), DULL};
    };
}

Finish FinishMetal(const PaintColor& color) {
    return [=](const SurfacePoint& point) {
        const float facing = MathDot(point.normal, MathNormalize(At(0.55f, 0.2f, 0.8f))) +
                             0.25f * Blotches(point.position, 7, 2, 2);
        const float reflection = 0.55f * PaintStep(0.25f, 0.8f, facing) -
                                 0.5f * PaintStep(0.3f, -0.15f, facing) +
                                 0.25f * PaintStep(-0.5f, -0.95f, facing);
        const float wear = 0.1f * Blotches(point.position, 0.7f, 3, 2) + 0.45f * std::max(point.edge, 0.0f);
        return PaintTexel{PaintLit(color, std::clamp(reflection + wear, -1.0f, 1.0f)), point.openness};
    };
}

Finish FinishWood(const PaintColor& color, float grainWidth, float plankWidth) {
    return [=](const SurfacePoint& point) {
        const float planks = plankWidth > 0 ? point.form.x / plankWidth : 0.5f, plank = std::floor(planks);
        const float drift = 1.5f * Blotches(point.position, 14 * grainWidth, 4, 2);
        const Coord3f inGrain = {point.form.x / grainWidth + drift, point.form.y / (22 * grainWidth),
                                 7 * plank};
        const float grain = Blotches(inGrain, 1, 5, 2),
                    joint = plankWidth > 0 ? Joints(planks, 1.6f * point.texelSize / plankWidth) : 0;
        const float tone = plankWidth > 0 ? 0.3f * NoiseHash(int32_t(plank), 0, 6) - 0.15f : 0;
        const float light = 0.3f * grain - 0.3f * PaintStep(-0.3f, -0.55f, grain) + tone - 0.9f * joint;
        return PaintTexel{PaintLit(color, std::max(light, -1.0f)), DULL};
    };
}

Finish FinishWrapped(const PaintColor& color, float strapWidth) {
    return [=](const SurfacePoint& point) {
        const float turns = point.form.y / strapWidth + point.fraction.x, across = turns - std::floor(turns);
        const float light =
            0.45f * across - 0.15f - 0.8f * Joints(turns, 0.2f) + 0.15f * Blotches(point.position, 1, 7);
        return PaintTexel{PaintLit(color, std::max(light, -1.0f)), DULL};
    };
}

Finish FinishStone(const PaintColor& color, float size, float moss) {
    return [=](const SurfacePoint& point) {
        const float vein = std::abs(Blotches(point.position, 1.5f * size, 8));
        const float crack =
            PaintStep(0.025f, 0, vein) * PaintStep(-0.1f, 0.3f, Blotches(point.position, size, 9));
        const float blotch = Blotches(point.position, size / 2, 10, 4);
        PaintTexel texel = {PaintLit(color, 0.35f * blotch - 0.55f * crack), DULL};
        const float mossy = PaintStep(1.3f, 1.5f, MathDot(point.normal, AXIS_UP) + moss + 0.7f * blotch);
        texel.color = PaintMix(texel.color, PaintLit(PaintMix(PAINT_GREEN, PAINT_BRASS, 0.3f), blotch - 0.3f),
                               moss > 0 ? mossy : 0);
        return texel;
    };
}

Finish FinishGem(const PaintColor& color) {
    return [=](const SurfacePoint& point) {
        const float facet = Blotches(point.normal, 0.4f, 11, 1);
        return PaintTexel{PaintLit(
            color,
            std::clamp(0.1f + 0.7f * facet + 0.3f * Blotches(point.position, 2, 12) + 0.6f * point.edge,
                       -1.0f, 1.0f))};
    };
}
