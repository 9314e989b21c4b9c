// Textures that the client uses if a model or a map has none of its own.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Vq/Const/ConstColor.h"

namespace {

// Where an item's slot shows it.
constexpr RectI PARCEL_PLACE = {0, 11, 47, 58};
Sdf Parcel() { return SdfBox({-0.66f, -0.42f, 0.66f, 0.66f}, 0.16f); }
Sdf Ribbon() {
    return SdfBox({-0.1f, -0.44f, 0.1f, 0.68f}) | SdfBox({-0.68f, 0.04f, 0.68f, 0.22f}) |
           SdfRing({-0.22f, -0.6f}, 0.17f, 0.06f) | SdfRing({0.22f, -0.6f}, 0.17f, 0.06f);
}

}  // namespace

void PaintItemUnknown(CCanvas& canvas) {
    canvas.Brush(PARCEL_PLACE)
        .Draw(Parcel(), PAINT_PAPER)
        .Draw(Ribbon(), PaintRgb(CONST_COLOR_DYE_BASE), 0.04f, 0.07f);
}

void PaintItemUnknownMask(CCanvas& canvas) { canvas.Brush(PARCEL_PLACE).Mark(Ribbon(), PAINT_WHITE); }

// A blue sky above a bright horizon and brown ground. Up is −z.
ByteArray MakeDaylightCube() {
    constexpr PaintColor SKY = PaintRgb(0x6C9CDC), HORIZON = PaintRgb(0xF0E8D4), GROUND = PaintRgb(0x54483A);
    const auto paint = [&](Coord3f out, Coord3f right, Coord3f down) {
        CCanvas face({16, 16});
        face.Brush().Each([&](Coord2f at, PaintTexel& texel) {
            const float up = -MathNormalize(out + right * at.x + down * at.y).z;
            texel = {
                PaintMix(GROUND, PaintMix(HORIZON, SKY, PaintStep(0, 0.7f, up)), PaintStep(-0.2f, 0, up))};
        });
        return face.Finish();
    };
    constexpr Coord3f X = {1, 0, 0}, Y = {0, 1, 0}, Z = {0, 0, 1};
    const CImage faces[] = {paint(X, -Z, -Y), paint(-X, Z, -Y), paint(Y, X, Z),
                            paint(-Y, X, -Z), paint(Z, X, -Y),  paint(-Z, -X, -Y)};
    return TextureFileMakeCube(faces, GR_FORMAT_DXT1);
}
