#include "Sandbox/Content/People/Dress/Fabrics.h"

#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Vq/Const/ConstColor.h"

namespace {

constexpr PaintColor DYE_BASE = PaintRgb(CONST_COLOR_DYE_BASE);

void Light(PaintTexel& texel, float light) {
    texel.color = PaintLit(texel.color, std::clamp(light, -1.0f, 1.0f));
}

// Light from above and the front, which makes a form look round under any sun.
float KeyLight(const SurfacePoint& point) {
    return 0.28f * (0.75f * std::abs(point.normal.y) - point.normal.z - 0.5f);
}
// The position within a cell, from −0.5 to 0.5.
float InCell(float at, float pitch) { return at / pitch - std::round(at / pitch); }

// The position along the nearest edge, and the distance from it.
Coord2f FromEdge(const SurfacePoint& point, uint32_t edges) {
    const auto rest = [](float at, float fraction) {
        return fraction > 1e-3f ? at / fraction - at : INFINITY;
    };
    const auto [x, y] = point.form;
    const Coord2f choices[] = {
        {x, y}, {x, rest(y, point.fraction.y)}, {y, x}, {y, rest(x, point.fraction.x)}};
    Coord2f nearest = {0, INFINITY};
    for (size_t i = 0; i < std::size(choices); ++i)
        if (edges >> i & 1 && choices[i].y < nearest.y) nearest = choices[i];
    return nearest;
}

template <class Function>
Finish Marked(Finish finish, Function mark) {
    return [=](const SurfacePoint& point) {
        PaintTexel texel = finish(point);
        mark(point, texel);
        return texel;
    };
}

Finish Dyed(Finish finish) {
    return Marked(finish, [](const SurfacePoint&, PaintTexel& texel) { texel.alpha = 1; });
}

}  // namespace

// A fold has a light side and a dark one: the slope of stretched noise.
Finish FabricCloth(const PaintColor& color, EFabricFolds folds) {
    return [=](const SurfacePoint& point) {
        const float x = point.form.x * (folds == FABRIC_PLEATED ? 2.6f : 1), y = point.form.y;
        const Coord3f at = folds != FABRIC_WRINKLES
                               ? Coord3f{x * 0.5f + 0.3f * std::sin(y * 0.15f), y * 0.055f, 0}
                               : Coord3f{y * 0.5f + 0.9f * std::sin(x * 0.42f + y * 0.2f), x * 0.11f, 0};
        const float slope = NoiseSolid(at, 1, 1) - NoiseSolid(at + Coord3f{0.25f, 0, 0}, 1, 1);
        PaintTexel texel = {color, 0};
        Light(texel, 0.24f * PaintStep(0.02f, 0.16f, slope) - 0.36f * PaintStep(-0.02f, -0.17f, slope) +
                         KeyLight(point));
        return texel;
    };
}

Finish FabricLeather(const PaintColor& color) {
    return [=](const SurfacePoint& point) {
        const float worn = NoiseSolid(point.position * 0.45f, 2, 3) - 0.5f;
        PaintTexel texel = {color, 0};
        Light(texel, 0.45f * worn + 1.3f * KeyLight(point));
        return texel;
    };
}

// Reflects a bright sky, a dark horizon and warm ground.
Finish FabricMetal(const PaintColor& color) {
    return [=](const SurfacePoint& point) {
        const Coord3f normal = {point.normal.x, std::abs(point.normal.y), point.normal.z};
        const float facing = MathDot(normal, At(0.42f, 0.62f, 0.66f)) +
                             0.14f * (NoiseSolid(point.position * 0.6f, 3, 2) - 0.5f);
        PaintTexel texel = {color, 0};
        Light(texel, CurveValue({{-0.3f, -0.1f},
                                 {0.25f, -0.6f},
                                 {0.5f, -0.55f},
                                 {0.62f, 0},
                                 {0.85f, 0.1f},
                                 {0.95f, 0.55f},
                                 {1.02f, 0.95f}},
                                facing) +
                         0.4f * std::max(point.edge, 0.0f));
        return texel;
    };
}

Finish FabricMail() {
    return [](const SurfacePoint& point) {
        constexpr float RING = 0.8f;
        const float row = std::round(point.form.y / (0.7f * RING));
        const float out = MathLength(
            Coord2f{InCell(point.form.x + row * RING / 2, RING), InCell(point.form.y, 0.7f * RING) - 0.2f});
        PaintTexel texel = {PaintRgb(0x636B7A), 0};
        Light(texel, 0.3f - 0.85f * PaintStep(0.25f, 0.6f, out) + KeyLight(point));
        return texel;
    };
}

Finish FabricDyedCloth(float brightness, EFabricFolds folds) {
    return Dyed(FabricCloth(DYE_BASE * brightness, folds));
}
Finish FabricDyedLeather(float brightness) { return Dyed(FabricLeather(DYE_BASE * brightness)); }
Finish FabricDyedEnamel() { return Dyed(FabricMetal(DYE_BASE)); }

Finish FabricLeadedGlass(float paneSize) {
    return [=](const SurfacePoint& point) {
        constexpr uint32_t PANES[] = {0x48C0C8, 0x3C78D0, 0xE8B848, 0x90E0D8, 0x9060C0, 0x58B890};
        constexpr int32_t CELLS = 32;
        const NoiseStone pane = NoiseStones(point.form * (1 / (paneSize * CELLS)), {CELLS, CELLS}, 4);
        const PaintColor glass = PaintRgb(PANES[size_t(pane.id * 97) % std::size(PANES)]);
        return PaintTexel{PaintMix(FABRIC_SOOT, PaintLit(glass, 0.6f * pane.edge - 0.1f),
                                   PaintStep(0.05f, 0.15f, pane.edge)),
                          0};
    };
}

Finish FabricGlow() {
    return [](const SurfacePoint& point) {
        const float heat = PaintStep(0.25f, 0.7f, NoiseSolid(point.position * 0.7f, 5, 1));
        // Brighter than white, so that baked shadows don't darken it.
        return PaintTexel{PaintMix(PaintColor{1.7f, 0.55f, 0.05f}, PaintColor{1.8f, 1.05f, 0.3f}, heat), 0};
    };
}

Finish FabricOver(Finish under, Finish over, FabricShape distance) {
    return [=](const SurfacePoint& point) {
        const float outside = distance(point), share = FinishInside(point, outside);
        PaintTexel below = share < 1 ? under(point) : PaintTexel{},
                   above = share > 0 ? over(point) : PaintTexel{};
        Light(below, -0.7f * PaintStep(0.45f, 0, outside));
        Light(above, 0.35f * PaintStep(-0.35f, -0.1f, outside));
        return PaintTexel{PaintMix(below.color, above.color, share),
                          PaintMix(below.alpha, above.alpha, share)};
    };
}

Finish FabricBelow(Finish under, Finish over, float height) {
    return FabricOver(under, over, [=](const SurfacePoint& point) { return FabricHeight(point) - height; });
}

Finish FabricBanded(Finish under, Finish over, float height, float width) {
    return FabricOver(under, over, [=](const SurfacePoint& point) {
        return std::abs(FabricHeight(point) - height) - width / 2;
    });
}

Finish FabricOpened(Finish finish, Finish inner, Finish trim, Outline halfWidths) {
    const auto beside = [=](const SurfacePoint& point) {
        return point.position.y > 0 ? point.position.x - CurveValue(halfWidths, FabricHeight(point))
                                    : INFINITY;
    };
    return FabricOver(FabricOver(finish, inner, beside), trim,
                      [=](const SurfacePoint& point) { return std::abs(beside(point)) - 0.34f; });
}

Finish FabricStriped(Finish under, Finish over, float pitch) {
    return FabricOver(under, over, [=](const SurfacePoint& point) {
        return (std::abs(InCell(point.form.x, pitch)) - 0.18f) * pitch;
    });
}

Finish FabricLozenged(Finish under, Finish over, float pitch) {
    return FabricOver(under, over, [=](const SurfacePoint& point) {
        return (std::abs(InCell(point.form.x, pitch)) + std::abs(InCell(point.form.y, 1.6f * pitch)) - 0.5f) *
               pitch;
    });
}

Finish FabricWaved(Finish under, Finish over, float height) {
    return FabricOver(under, over, [=](const SurfacePoint& point) {
        const Coord2f at = {InCell(point.form.x, 1.3f * height), (point.form.y - height) / (1.3f * height)};
        const float swell = std::min(at.y + 0.3f, MathLength(at - Coord2f{0, -0.3f}) - 0.46f);
        return std::max(swell, 0.26f - MathLength(at - Coord2f{0.26f, -0.14f})) * 1.3f * height;
    });
}

Finish FabricEdged(Finish finish, Finish trim, float width, uint32_t edges) {
    return FabricOver(finish, trim,
                      [=](const SurfacePoint& point) { return FromEdge(point, edges).y - width; });
}

Finish FabricStitched(Finish finish, float inset, uint32_t edges) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        const auto [along, from] = FromEdge(point, edges);
        const float line = FinishInside(point, std::abs(from - inset) - 0.07f);
        Light(texel, 0.3f * PaintStep(inset, inset - 0.3f, from) +
                         line * (std::abs(InCell(along, 0.75f)) < 0.3f ? 0.8f : -0.6f));
    });
}

Finish FabricRiveted(Finish finish, float inset, uint32_t edges) {
    return FabricOver(finish, FinishPlain(PAINT_GOLD), [=](const SurfacePoint& point) {
        constexpr float PITCH = 2.4f;
        const auto [along, from] = FromEdge(point, edges);
        return 1.5f * (MathLength(Coord2f{InCell(along + PITCH / 2, PITCH) * PITCH, from - inset}) - 0.24f);
    });
}

Finish FabricEmbroidered(Finish finish, const PaintColor& thread, float inset, float size, uint32_t edges) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        const auto [along, from] = FromEdge(point, edges);
        const float out = std::abs(InCell(along, 2 * size)) * 2 * size + std::abs(from - inset);
        const float share =
            FinishInside(point, std::min(std::abs(out - 0.82f * size) - 0.17f * size, out - 0.33f * size));
        texel = {PaintMix(texel.color, thread, share), texel.alpha * (1 - share)};
    });
}

Finish FabricLapped(Finish finish, float pitch, float slant) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        const float up = InCell(point.form.y + slant * pitch * point.fraction.x, pitch) + 0.5f;
        Light(texel, PaintMix(-0.75f, 0.4f * PaintStep(0.35f, 0, up) - 0.75f * PaintStep(0.6f, 1, up),
                              PaintStep(0, 1.5f * point.texelSize, up * pitch)));
    });
}

Finish FabricScaled(Finish finish, float size) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        // The round end of a scale overlaps the row below.
        const float rows = point.form.y / (0.6f * size);
        for (float row = std::floor(rows) + 1;; --row) {
            const float across = InCell(point.form.x + row * size / 2, size), down = 0.6f * (row - rows);
            const float out = std::hypot(across, std::max(down, 0.0f)) / 0.52f;
            if (out > 1) continue;
            return Light(
                texel, 0.15f + 0.9f * down - 0.9f * PaintStep(0.75f, 1, out) * PaintStep(-0.1f, 0.1f, down));
        }
    });
}

Finish FabricQuilted(Finish finish, float pitch) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        const float a = InCell(point.form.x + point.form.y, pitch),
                    b = InCell(point.form.y - point.form.x, pitch);
        Light(texel,
              0.1f + 0.3f * (a + b) - 0.55f * PaintStep(0.36f, 0.5f, std::max(std::abs(a), std::abs(b))));
    });
}

Finish FabricBricked(Finish finish, float height) {
    return Marked(finish, [=](const SurfacePoint& point, PaintTexel& texel) {
        const float row = std::round(point.form.y / height), along = point.form.x + row * height;
        const float up = InCell(point.form.y, height),
                    joint = std::max(std::abs(up), 2 * std::abs(InCell(along, 2 * height)) - 0.5f);
        const float shade = NoiseHash(int32_t(std::round(along / (2 * height))), int32_t(row), 6) - 0.5f;
        Light(texel, 0.3f * shade + 0.35f * up + 0.05f - 0.7f * PaintStep(0.34f, 0.48f, joint));
    });
}
