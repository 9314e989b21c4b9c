#include "Sandbox/TextureContent.h"

#include <cmath>
#include <cstring>

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"
#include "Sandbox/TextureMaterials.h"
#include "Sandbox/TextureNoise.h"

namespace {

constexpr struct {
    CImage (*draw)();
    EGrFormat format;
} TEXTURES[TEXTURE_CONTENTS] = {
    {TextureDrawChecker, GR_FORMAT_DXT1}, {TextureDrawStone, GR_FORMAT_DXT1},
    {TextureDrawWood, GR_FORMAT_DXT1},    {TextureDrawGrass, GR_FORMAT_DXT1},
    {TextureDrawGlass, GR_FORMAT_DXT5},   {TextureDrawIcons, GR_FORMAT_DXT5},
};

// Grows by the chain's smaller levels.
CImage Finish(const CImage& pixels, EGrFormat format) {
    CImage chain(GR_FORMAT_ARGB8888, pixels.GetDims());
    ImgBlt(chain.GetView().Sub(0, 1), pixels);
    ImgMipGenerate(chain, 1);
    CImage texture(format, pixels.GetDims());
    ImgBlt(texture, chain);
    return texture;
}

// Where the middle of a cube looks through a pixel.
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
    if (up < 0) return TextureMix({0.62f, 0.66f, 0.66f}, {0.20f, 0.22f, 0.17f}, TextureStep(0, -0.12f, up));
    Coord3f color = TextureMix({0.78f, 0.85f, 0.90f}, {0.16f, 0.36f, 0.68f}, std::sqrt(up));
    // Clouds lie on a plane overhead and fade towards the horizon.
    const Coord2f onPlane = {direction.x / (up + 0.08f) * 0.08f, direction.y / (up + 0.08f) * 0.08f};
    const float cloud = TextureStep(0.48f, 0.72f, TextureNoiseLayered(onPlane, {16, 16}, 90, 6));
    color = TextureMix(color, {0.97f, 0.97f, 0.98f}, cloud * TextureStep(0.02f, 0.25f, up) * 0.9f);
    const Coord3f sun = {0.48f, 0.64f, -0.60f};
    const float towardsSun = direction.x * sun.x + direction.y * sun.y + direction.z * sun.z;
    const float glow = std::exp((towardsSun - 1) * 60) * 0.6f + TextureStep(0.9975f, 0.9985f, towardsSun);
    return TextureMix(color, {1, 0.96f, 0.82f}, std::min(glow, 1.0f));
}

}  // namespace

CImage TextureContentDraw(ETextureContent which) {
    ASSERT(which < TEXTURE_CONTENTS);
    return TEXTURES[which].draw();
}

ByteArray TextureContentBuildFile(ETextureContent which, std::string_view extension) {
    auto file = GrImageWriteMemory(extension, Finish(TextureContentDraw(which), TEXTURES[which].format));
    ASSERT(file);
    return *std::move(file);
}

ByteArray TextureContentBuildSky() {
    constexpr uint32_t side = 128;
    constexpr size_t headerSize = 128;
    ByteArray cube;
    for (uint32_t face = 0; face < 6; ++face) {
        CImage pixels(GR_FORMAT_ARGB8888, {side, side}, 1);
        for (uint32_t i = 0; i < side * side; ++i) {
            const auto coord = [](uint32_t v) { return (2 * static_cast<float>(v) + 1) / side - 1; };
            const Coord3f direction = GetDirection(face, coord(i % side), coord(i / side));
            const float length = std::hypot(direction.x, direction.y, direction.z);
            const uint32_t color = TexturePackColor(GetSkyColor(direction * (1 / length)), 1);
            std::memcpy(&pixels.GetBits()[i * 4], &color, 4);
        }
        const auto file = GrImageWriteMemory("dds", Finish(pixels, GR_FORMAT_DXT1));
        ASSERT(file);
        cube.Append(std::span<const std::byte>(*file).subspan(face ? headerSize : 0));
    }
    // The header's flags for a cube with all its faces.
    const uint32_t isCube = 0xFE00;
    std::memcpy(&cube[112], &isCube, sizeof(isCube));
    return cube;
}
