#include "Sandbox/Content/Sample/TextureContent.h"

#include <cmath>

#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Sample/TextureMaterials.h"

namespace {

constexpr struct {
    const char* name;
    CImage (*draw)();
    EGrFormat format;
} TEXTURES[TEXTURE_CONTENTS] = {
    {"Sample/Checker", TextureDrawChecker, GR_FORMAT_DXT1},
    {"Sample/Stone", TextureDrawStone, GR_FORMAT_DXT1},
    {"Sample/Wood", TextureDrawWood, GR_FORMAT_DXT1},
    {"Sample/Grass", TextureDrawGrass, GR_FORMAT_DXT1},
    {"Sample/Glass", TextureDrawGlass, GR_FORMAT_DXT5},
};

// The direction from the cube's centre through a pixel.
Coord3f GetDirection(uint32_t face, float x, float y) {
    switch (face) {
        case 0: return {1, -y, -x};
        case 1: return {-1, -y, x};
        case 2: return {x, 1, y};
        case 3: return {x, -1, -y};
        case 4: return {x, -y, 1};
        default: return {-x, -y, -1};
    }
}

Coord3f GetSkyColor(const Coord3f& direction) {
    const float up = -direction.z;
    if (up < 0) return PaintMix({0.62f, 0.66f, 0.66f}, {0.20f, 0.22f, 0.17f}, PaintStep(0, -0.12f, up));
    Coord3f color = PaintMix({0.78f, 0.85f, 0.90f}, {0.16f, 0.36f, 0.68f}, std::sqrt(up));
    // Clouds are on a plane overhead, and fade towards the horizon.
    const Coord2f onPlane = {direction.x / (up + 0.08f) * 0.08f, direction.y / (up + 0.08f) * 0.08f};
    const float cloud = PaintStep(0.48f, 0.72f, NoiseLayered(onPlane, {16, 16}, 90, 6));
    color = PaintMix(color, {0.97f, 0.97f, 0.98f}, cloud * PaintStep(0.02f, 0.25f, up) * 0.9f);
    const Coord3f sun = {0.48f, 0.64f, -0.60f};
    const float towardsSun = direction.x * sun.x + direction.y * sun.y + direction.z * sun.z;
    const float glow = std::exp((towardsSun - 1) * 60) * 0.6f + PaintStep(0.9975f, 0.9985f, towardsSun);
    return PaintMix(color, {1, 0.96f, 0.82f}, std::min(glow, 1.0f));
}

ByteArray MakeSky() {
    std::array<CImage, 6> faces;
    for (uint32_t face = 0; face < faces.size(); ++face) {
        CCanvas canvas({128, 128});
        canvas.Fill([&](Coord2f at) {
            return PaintTexel{GetSkyColor(MathNormalize(GetDirection(face, at.x * 2 - 1, at.y * 2 - 1)))};
        });
        faces[face] = canvas.Finish();
    }
    return TextureFileMakeCube(faces, GR_FORMAT_DXT1);
}

}  // namespace

CImage TextureContentDraw(ETextureContent which) {
    ASSERT(which < TEXTURE_CONTENTS);
    return TEXTURES[which].draw();
}

void TextureContentListFiles(CCatalog& catalog) {
    for (uint8_t i = 0; i < TEXTURE_CONTENTS; ++i)
        catalog.Add(TextureContentGetFileId(ETextureContent{i}), TEXTURES[i].name,
                    [i] { return TextureFileMake(TEXTURES[i].draw(), TEXTURES[i].format); });
    catalog.Add(TEXTURE_CONTENT_SKY_FILE, "Sample/Sky", MakeSky);
}
