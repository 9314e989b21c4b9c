// The textures of effects. Most are white, with their shape in the alpha, and get their colour from the
// model.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

float Bell(float distance, float width) { return std::exp(-distance * distance / (width * width)); }

// `alphaAt` returns the alpha for x and y from −1 to 1.
template <class Function>
ByteArray MakeWhite(Coord2u dims, Function&& alphaAt) {
    CCanvas canvas(dims);
    canvas.Fill([&](Coord2f at) { return PaintTexel{PAINT_WHITE, alphaAt(at * 2 - Coord2f{1, 1})}; });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

float Glow(Coord2f at) {
    return (0.55f * Bell(MathLength(at), 0.2f) + 0.45f * Bell(MathLength(at), 0.55f)) *
           PaintStep(1, 0.6f, MathLength(at));
}

float Spark(Coord2f at) {
    const float rays = Bell(at.x, 0.07f) * PaintStep(1, 0, std::abs(at.y)) +
                       Bell(at.y, 0.07f) * PaintStep(1, 0, std::abs(at.x));
    return rays + 0.8f * Glow(at * 1.4f);
}

float Smoke(Coord2f at) {
    return PaintStep(0.95f, 0.1f, MathLength(at)) *
           PaintStep(0.15f, 0.8f, NoiseLayered(at * 0.5f, {4, 4}, 2));
}

float Bolt(Coord2f at) {
    return Bell(at.y, 0.16f) + 0.4f * Bell(at.y, 0.55f) * PaintStep(1, 0.7f, std::abs(at.y));
}

// Brightest at the tip of the blade, with fine threads in the direction of the swing.
float Trail(Coord2f at) {
    const float combed = 0.55f + 0.45f * NoiseSmooth({0, at.y / 2}, {1, 18}, 3);
    return (0.7f * PaintStep(-1, 1, at.y) * combed + 0.6f * Bell(at.y - 0.86f, 0.09f)) *
           PaintStep(1, 0.92f, at.y);
}

// Rays of light from the bottom edge, with different heights.
float Rays(Coord2f at) {
    const float shaft = NoiseLayered({at.x / 2, 0}, {14, 1}, 4, 2), height = (1 - at.y) / 2;
    return (0.25f + 0.75f * PaintStep(0.35f, 0.75f, shaft)) * PaintStep(0.25f + 0.75f * shaft, 0, height) *
           PaintStep(0, 0.03f, height);
}

// A flame whose edges are cut by rising noise, which repeats after the sixteen frames.
ByteArray MakeFlames() {
    constexpr uint32_t FRAMES = 16;
    CCanvas canvas({256, 256}, {4, 4});
    for (uint32_t frame = 0; frame < FRAMES; ++frame)
        canvas.Brush(frame).Each([&](Coord2f at, PaintTexel& texel) {
            const Coord2f flow = {at.x / 2, at.y / 3 + float(frame) / FRAMES};
            const float up = (0.9f - at.y) / 1.8f,
                        x = at.x + 0.9f * up * (NoiseSmooth(flow, {2, 3}, 5) - 0.5f);
            const float width = 1.5f * std::sqrt(std::max(up, 0.0f)) * (1 - up) + 1e-3f;
            const float heat =
                up < 1 ? 1 - std::abs(x) / width - 1.1f * up * NoiseLayered(flow, {6, 4}, 6, 2) : -1;
            const PaintColor color =
                PaintMix(PaintMix(PaintRgb(0xE8380C), PaintRgb(0xFF9A20), PaintStep(0.1f, 0.45f, heat)),
                         PaintRgb(0xFFF0B0), PaintStep(0.5f, 0.95f, heat));
            texel = {color, PaintStep(-0.05f, 0.3f, heat) * PaintStep(0, 0.1f, up)};
        });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT5);
}

// Two rings with a band of signs between them, around a wreath of petals.
ByteArray MakeRunes() {
    constexpr int SIGNS = 20, PETALS = 8;
    const auto inSector = [](Coord2f at, int count) {
        const float sectors = std::atan2(at.y, at.x) / (2 * MATH_PI) * float(count),
                    nearest = std::round(sectors);
        const float radians = (sectors - nearest) * 2 * MATH_PI / float(count);
        return std::pair(Coord2f{std::sin(radians), std::cos(radians)} * MathLength(at),
                         (int(nearest) + count) % count);
    };
    TArray<Sdf> signs;
    for (int i = 0; i < SIGNS; ++i) {
        const auto knot = [&](int n) {
            return Coord2f{0.045f * std::floor(3 * NoiseHash(i, n, 7) - 1),
                           0.755f + 0.055f * std::floor(3 * NoiseHash(i, n, 8))};
        };
        signs.Add(SdfLine({0, 0.755f}, {0, 0.865f}, 0.004f) | SdfLine(knot(0), knot(1), 0.004f) |
                  SdfLine(knot(1), knot(2), 0.004f) | SdfCircle(knot(3), 0.012f));
    }
    const Sdf rings = SdfRing({}, 0.92f, 0.009f) | SdfRing({}, 0.7f, 0.005f) | SdfRing({}, 0.2f, 0.004f);
    const Sdf petal = SdfOutline(SdfCircle({0.2f, 0.44f}, 0.32f) & SdfCircle({-0.2f, 0.44f}, 0.32f), 0.004f) |
                      SdfCircle({0, 0.47f}, 0.02f);
    return MakeWhite({256, 256}, [&](Coord2f at) {
        const auto [inSign, sign] = inSector(at, SIGNS);
        const float distance =
            std::max(std::min({rings(at), signs[sign](inSign), petal(inSector(at, PETALS).first)}), 0.0f);
        return (0.75f * Bell(distance, 0.007f) + 0.3f * Bell(distance, 0.035f) + 0.1f) *
               PaintStep(1, 0.9f, MathLength(at));
    });
}

}  // namespace

void SpritesListFiles(CCatalog& catalog) {
    catalog.Add(THINGS_GLOW, "Things/Glow", [] { return MakeWhite({64, 64}, Glow); });
    catalog.Add(THINGS_SPARK, "Things/Spark", [] { return MakeWhite({32, 32}, Spark); });
    catalog.Add(THINGS_FLAMES, "Things/Flames", MakeFlames);
    catalog.Add(THINGS_SMOKE, "Things/Smoke", [] { return MakeWhite({64, 64}, Smoke); });
    catalog.Add(THINGS_BOLT, "Things/Bolt", [] { return MakeWhite({8, 32}, Bolt); });
    catalog.Add(THINGS_TRAIL, "Things/Trail", [] { return MakeWhite({8, 128}, Trail); });
    catalog.Add(THINGS_RUNES, "Things/Runes", MakeRunes);
    catalog.Add(THINGS_RAYS, "Things/Rays", [] { return MakeWhite({128, 64}, Rays); });
}
