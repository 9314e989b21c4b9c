// The downloader's picture: a tower on a ridge above a misty valley, at dawn.
#include <cmath>

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/Png.h"

namespace {

// Positions in the picture are from 0 to 1, with y pointing down.
constexpr Coord2u DIMS = {640, 360};
constexpr float ASPECT = static_cast<float>(DIMS.x) / DIMS.y, PIXEL = 1.0f / DIMS.y;
constexpr Coord2f SUN = {0.30f, 0.44f};
constexpr float TOWER_X = 0.72f;

constexpr PaintColor NIGHT = PaintRgb(0x1E2B52), VIOLET = PaintRgb(0x7A6390), DAWN = PaintRgb(0xF5A868);
constexpr PaintColor DARK = PaintRgb(0x121A2C);

float GetSunDistance(Coord2f at) { return std::hypot((at.x - SUN.x) * ASPECT, at.y - SUN.y); }

PaintColor GetAir(Coord2f at) {
    const PaintColor air =
        PaintMix(PaintMix(NIGHT, VIOLET, PaintStep(-0.05f, 0.36f, at.y)), DAWN, PaintStep(0.2f, 0.6f, at.y));
    return PaintMix(air, PaintRgb(0xFFDE9C), 0.9f * std::exp(-4.2f * GetSunDistance(at)));
}

PaintColor PaintSky(Coord2f at) {
    PaintColor color = PaintMix(GetAir(at), PAINT_LIGHT, 1 - PaintStep(0.047f, 0.056f, GetSunDistance(at)));
    const auto getCloud = [](Coord2f p) { return NoiseLayered({p.x + 0.1f * p.y, p.y}, {3, 14}, 5); };
    const float cloud = PaintStep(0.52f, 0.68f, getCloud(at)) * (1 - PaintStep(0.3f, 0.44f, at.y));
    // The sun lights the clouds from below.
    const float light = PaintStep(-0.05f, 0.08f, getCloud(at) - getCloud({at.x, at.y + 0.014f}));
    const PaintColor lit = PaintMix(DAWN, VIOLET, PaintStep(0.2f, 1.1f, GetSunDistance(at)));
    return PaintMix(color, PaintMix(PaintMix(NIGHT, VIOLET, 0.55f), lit, light), 0.8f * cloud);
}

struct Ridge {
    float top, height;
    int32_t peaks;
    float darkness;
    float firHeight = 0;
    float towerHill = 0;
};
constexpr Ridge RIDGES[] = {
    {0.37f, 0.24f, 5, 0.22f},         {0.45f, 0.22f, 4, 0.42f},
    {0.55f, 0.16f, 3, 0.62f, 0.018f}, {0.69f, 0.10f, 4, 0.84f, 0.04f, 0.24f},
    {0.77f, 0.14f, 2, 1.00f, 0.09f},
};
constexpr uint32_t TOWER_RIDGE = 3;

float GetGround(uint32_t index, float x) {
    const Ridge& ridge = RIDGES[index];
    const float hill = ridge.towerHill * std::exp(-std::pow((x - TOWER_X) / 0.15f, 2.0f));
    return ridge.top + ridge.height * NoiseLayered({x, 0}, {ridge.peaks, 1}, 20 + index) - hill;
}

// The skyline: the ground, or a fir on it.
float GetSkyline(uint32_t index, float x) {
    const Ridge& ridge = RIDGES[index];
    float top = GetGround(index, x);
    if (!ridge.firHeight) return top;
    const float spacing = ridge.firHeight * 0.2f;
    for (int32_t fir = static_cast<int32_t>(x / spacing) - 2; fir <= static_cast<int32_t>(x / spacing) + 2;
         ++fir) {
        const float middle = (static_cast<float>(fir) + NoiseHash(fir, 0, index)) * spacing;
        if (ridge.towerHill && std::abs(middle - TOWER_X) < 0.07f) continue;
        const float tip =
            GetGround(index, middle) - ridge.firHeight * (0.35f + 0.65f * NoiseHash(fir, 1, index));
        top = std::min(top, tip + std::abs(x - middle) * ASPECT * 3.2f);
    }
    return top;
}

void PaintRidge(CCanvas& canvas, uint32_t index) {
    constexpr int SAMPLES = 4;  // per pixel, for the steep sides of the firs
    for (int32_t x = 0; x < int32_t{DIMS.x}; ++x) {
        float tops[SAMPLES];
        for (int i = 0; i < SAMPLES; ++i)
            tops[i] = GetSkyline(index, (static_cast<float>(x) + (i + 0.5f) / SAMPLES) / DIMS.x);
        const float ground = GetGround(index, static_cast<float>(x) / DIMS.x);
        for (int32_t y = 0; y < int32_t{DIMS.y}; ++y) {
            const Coord2f at = {static_cast<float>(x) / DIMS.x, static_cast<float>(y) * PIXEL};
            float cover = 0;
            for (const float top : tops) cover += PaintStep(-PIXEL, PIXEL, at.y - top) / SAMPLES;
            if (!cover) continue;
            // There is mist in the valleys, but not in the foreground.
            const float depth = PaintStep(0, 0.2f + RIDGES[index].towerHill, at.y - ground);
            const float mist =
                index + 1 < std::size(RIDGES) ? 0.4f * depth * (0.5f + NoiseLayered(at, {4, 16}, index)) : 0;
            const PaintColor rock = PaintMix(PaintMix(NIGHT, VIOLET, 0.3f), DARK, RIDGES[index].darkness);
            canvas.At(x, y).Cover(
                PaintMix(GetAir({at.x, 0.47f}), rock, std::sqrt(RIDGES[index].darkness) * (1 - mist)), cover);
        }
    }
}

void PaintTower(CCanvas& canvas) {
    constexpr int32_t HALF = 64;
    const auto x = static_cast<int32_t>(TOWER_X * DIMS.x),
               y = static_cast<int32_t>(GetGround(TOWER_RIDGE, TOWER_X) * DIMS.y);
    const Sdf tower =
        SdfPolygon({{-0.2f, 1}, {-0.13f, -0.3f}, {0.13f, -0.3f}, {0.2f, 1}}) |
        SdfBox({-0.19f, -0.42f, 0.19f, -0.26f}) |
        SdfPolygon({{-0.24f, -0.42f}, {-0.08f, -0.62f}, {0, -0.92f}, {0.08f, -0.62f}, {0.24f, -0.42f}});
    const Sdf hall =
        SdfPolygon({{0.1f, 0.3f}, {0.5f, 0.3f}, {0.66f, 0.56f}, {0.6f, 0.56f}, {0.6f, 1}, {0.1f, 1}});
    const Sdf turret = SdfBox({-0.44f, 0.32f, -0.28f, 1}) | SdfBox({-0.4f, 0.62f, 0, 1}) |
                       SdfPolygon({{-0.48f, 0.33f}, {-0.36f, 0.02f}, {-0.24f, 0.33f}});
    const Sdf walls = tower | hall | turret;
    const Sdf windows =
        SdfLine({0, -0.16f}, {0, -0.08f}, 0.028f) | SdfLine({-0.02f, 0.26f}, {-0.02f, 0.32f}, 0.02f) |
        SdfLine({0.3f, 0.63f}, {0.3f, 0.68f}, 0.02f) | SdfLine({0.45f, 0.63f}, {0.45f, 0.68f}, 0.02f);
    canvas.Brush(RectI{x - HALF, y - 2 * HALF + 14, x + HALF, y + 14})
        .Mark(walls, PaintRgb(0x292A3E))
        .Mark(walls - SdfPlaced(walls, {0.03f, 0}), DAWN, 0.55f)
        .Glow(windows, PAINT_GOLD, 0.12f, 0.35f)
        .Mark(windows, PaintRgb(0xFFDE9C));
}

}  // namespace

ByteArray MakeSplash() {
    CCanvas canvas(DIMS);
    canvas.Fill([](Coord2f at) { return PaintTexel{PaintSky(at)}; });
    for (uint32_t i = 0; i < std::size(RIDGES); ++i) {
        if (i == TOWER_RIDGE) PaintTower(canvas);
        PaintRidge(canvas, i);
    }
    return PngEncode(canvas.Finish());
}
