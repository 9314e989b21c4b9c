#include "Sandbox/Content/Land/LandTiles.h"

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Sandbox/Content/Land/TileCanvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"

namespace {

using Spot = CTileCanvas::Spot;
using Colors = std::array<PaintColor, 2>;

constexpr Colors Between(uint32_t dark, uint32_t light) { return {PaintRgb(dark), PaintRgb(light)}; }

constexpr Colors GRAVEL = Between(0x8A8172, 0xB8AC96);
constexpr Colors GREEN_BLADES = Between(0x557E2C, 0x7CA03C);

// Mottled between two colours, with a fine grain.
void FillSoil(CTileCanvas& canvas, const Colors& colors, float bumpiness) {
    canvas.Fill([&](const Spot& spot) {
        const float mottle = PaintStep(0.2f, 0.8f, spot.Noise(4, 0, 4)), grain = spot.Noise(55, 1, 1);
        return PaintTexel{PaintMix(colors[0], colors[1], mottle) * (0.95f + 0.1f * grain), 1,
                          bumpiness * (spot.Noise(11, 2) - 0.5f)};
    });
}

// Dark blades below and light ones above give a sward its depth.
void GrowGrass(CTileCanvas& canvas, const Colors& below, const Colors& above) {
    FillSoil(canvas, {below[0] * 0.85f, below[1] * 0.9f}, 1);
    canvas.Scatter({TILE_DAB_BLADE, 420, {5, 9}, 1.6f, below, 4});
    canvas.Scatter({TILE_DAB_BLADE, 190, {5, 10}, 1.5f, above, 5});
}
constexpr TileFinish SWARD = {.relief = 0.05f, .occlusion = 0.13f, .raggedness = 0.16f, .softness = 0.27f};

CImage PaintGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x4A7229, 0x628A31), Between(0x638E33, 0x8AAA44));
    return canvas.Finish(SWARD);
}

CImage PaintLushGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x3E6A29, 0x547F30), Between(0x548432, 0x76A041));
    canvas.Scatter({TILE_DAB_LEAF, 9, {1.6f, 2.4f}, 0.9f, Between(0x4F8A3C, 0x6FA650), 7, true});
    return canvas.Finish(SWARD);
}

CImage PaintDryGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x5A782D, 0x728E36), Between(0x769438, 0xA6B050));
    return canvas.Finish(SWARD);
}

CImage PaintMeadow(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x4A7229, 0x628A31), Between(0x659034, 0x8CAC46));
    canvas.Scatter({TILE_DAB_FLOWER, 5, {1.5f, 2.1f}, 1, Between(0xE8E6D4, 0xFFFFF4), 4, true});
    canvas.Scatter({TILE_DAB_FLOWER, 26, {1.1f, 1.6f}, 1, Between(0xE8C430, 0xF8E058)});
    canvas.Scatter({TILE_DAB_FLOWER, 3, {1.4f, 1.9f}, 1, Between(0x8C78D8, 0xC088D8), 3, true});
    return canvas.Finish(SWARD);
}

CImage PaintWorn(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x767240, 0x8E8450), 1.5f);
    canvas.Scatter({TILE_DAB_STONE, 24, {1, 2.4f}, 0.75f, GRAVEL});
    canvas.Scatter({TILE_DAB_BLADE, 170, {3, 6}, 1.3f, Between(0x647C32, 0x8C9646), 4});
    canvas.Scatter({TILE_DAB_BLADE, 60, {4, 9}, 1.5f, Between(0x5E8430, 0x94A448), 7});
    return canvas.Finish({.relief = 0.06f, .occlusion = 0.1f, .raggedness = 0.22f, .softness = 0.2f});
}

CImage PaintForest(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x454226, 0x4E5E2A), 2);
    canvas.Scatter({TILE_DAB_LEAF, 330, {2.2f, 3.8f}, 0.65f, Between(0x54482A, 0x7A6634)});
    canvas.Scatter({TILE_DAB_BLADE, 10, {8, 16}, 1.7f, Between(0x4A3826, 0x6E5838), 1, true});
    canvas.Scatter({TILE_DAB_LEAF, 70, {2.2f, 3.8f}, 0.65f, Between(0x80622E, 0x9C8440)});
    canvas.Scatter({TILE_DAB_BLADE, 60, {4, 8}, 1.5f, Between(0x40682A, 0x648A38), 6});
    return canvas.Finish({.relief = 0.06f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.15f});
}

CImage PaintEarth(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x6A5034, 0x7E6240), 4);
    canvas.Scatter({TILE_DAB_STONE, 240, {1.4f, 3.6f}, 0.8f, Between(0x664C32, 0x866A46)});
    canvas.Scatter({TILE_DAB_STONE, 12, {1.2f, 2.6f}, 0.75f, GRAVEL});
    canvas.Scatter({TILE_DAB_BLADE, 7, {3, 6}, 1.4f, GREEN_BLADES, 5, true});
    return canvas.Finish({.relief = 0.1f, .occlusion = 0.14f, .raggedness = 0.14f, .softness = 0.14f});
}

CImage PaintRoad(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0xA08660, 0xB49A70), 3);
    canvas.Scatter({TILE_DAB_STONE, 200, {0.8f, 1.7f}, 0.8f, Between(0x94805E, 0xC0AC86)});
    canvas.Scatter({TILE_DAB_STONE, 13, {1.8f, 4}, 0.72f, Between(0x9A8C74, 0xB8AA8E), 1, true});
    return canvas.Finish({.relief = 0.11f, .occlusion = 0.12f, .raggedness = 0.1f, .softness = 0.2f});
}

CImage PaintCobbles(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const CTileCanvas::Slab slab = CTileCanvas::GetSlab(spot, 8, 1.2f);
        const PaintColor stone =
            PaintMix(PaintRgb(0x7E7E7C), PaintRgb(0xB0A48C), slab.id) * (0.88f + 0.24f * spot.Noise(22, 0));
        const PaintColor joint =
            PaintMix(PaintRgb(0x6C5E44), PaintRgb(0x56682E), PaintStep(0.45f, 0.65f, spot.Noise(4, 1)));
        return PaintTexel{PaintMix(joint, stone, PaintStep(0.1f, 1.1f, slab.edge)), 1,
                          2.4f * PaintStep(-0.8f, 4.5f, slab.edge)};
    });
    return canvas.Finish({.relief = 0.16f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.05f});
}

CImage PaintSand(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const float ripples =
            std::cos(2 * MATH_PI * (7 * spot.at.x + 2 * spot.at.y)) * (spot.Noise(3, 3) - 0.25f);
        const PaintColor color = PaintMix(PaintRgb(0xCDB686), PaintRgb(0xDCC898), spot.Noise(4, 0, 4));
        return PaintTexel{color * (0.96f + 0.08f * spot.Noise(70, 1, 1)), 1,
                          0.5f * ripples + 3.5f * spot.Noise(8, 2)};
    });
    canvas.Scatter({TILE_DAB_STONE, 14, {0.8f, 1.6f}, 0.75f, Between(0xA89878, 0xF0E8D4), 1, true});
    return canvas.Finish({.relief = 0.13f, .occlusion = 0.05f, .raggedness = 0.1f, .softness = 0.3f});
}

CImage PaintSilt(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x94926A, 0xA8A074), 3);
    canvas.Scatter({TILE_DAB_STONE, 14, {1.5f, 3.5f}, 0.75f, GRAVEL});
    canvas.Scatter({TILE_DAB_BLADE, 12, {6, 12}, 1.5f, Between(0x5C7848, 0x748850), 5, true});
    return canvas.Finish({});
}

CImage PaintPebbles(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x948666, 0xAC9C78), 1);
    canvas.Scatter({TILE_DAB_STONE, 420, {1.3f, 2.8f}, 0.78f, Between(0x868074, 0xB8AC94)});
    canvas.Scatter({TILE_DAB_STONE, 95, {2.6f, 5.5f}, 0.74f, Between(0x88888A, 0xC0B6A0)});
    return canvas.Finish({.relief = 0.13f, .occlusion = 0.16f, .raggedness = 0.16f, .softness = 0.1f});
}

// Weathered ledges, broken by cracks that come and go.
CImage PaintStone(CTileCanvas& canvas, const Colors& colors, const PaintColor& lichen) {
    canvas.Fill([&](const Spot& spot) {
        const CTileCanvas::Slab slab = CTileCanvas::GetSlab(spot, 4, 7);
        const float crack = PaintStep(2.2f, -0.3f, slab.edge) * PaintStep(0.42f, 0.6f, spot.Noise(5, 3, 2));
        const float layers = spot.Noise(4, 0, 4) * 9,
                    ledge = std::floor(layers) + PaintStep(0.6f, 1, layers - std::floor(layers));
        PaintColor color = PaintMix(colors[0], colors[1], 0.5f * slab.id + 0.5f * spot.Noise(7, 1, 4));
        color = PaintMix(color, lichen, 0.55f * PaintStep(0.58f, 0.7f, spot.Noise(9, 2, 4)));
        return PaintTexel{color * (1 - 0.2f * crack), 1,
                          1.5f * ledge - 2.2f * crack + 1.6f * spot.Noise(24, 4)};
    });
    return canvas.Finish({.relief = 0.15f, .occlusion = 0.17f, .raggedness = 0.14f, .softness = 0.25f});
}
CImage PaintRock(CTileCanvas& canvas) {
    return PaintStone(canvas, Between(0x7E7A72, 0xA8A08E), PaintRgb(0x98985E));
}
CImage PaintDarkRock(CTileCanvas& canvas) {
    return PaintStone(canvas, Between(0x666668, 0x8C8880), PaintRgb(0x66744A));
}

CImage PaintSnow(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const float drift = spot.Noise(4, 0, 4);
        return PaintTexel{PaintMix(PaintRgb(0xD4DEEE), PaintRgb(0xF0F4FA), drift), 1, 7 * drift};
    });
    return canvas.Finish({.relief = 0.07f, .occlusion = 0.04f, .raggedness = 0.3f, .softness = 0.12f});
}

struct Tile {
    const char* name;
    CImage (*paint)(CTileCanvas& canvas);
    uint32_t flags;
};
constexpr Tile TILES[LAND_TILES] = {
    {"Silt", PaintSilt, LAND_SURFACE_SAND},
    {"DarkRock", PaintDarkRock, LAND_SURFACE_ROCK},
    {"Rock", PaintRock, LAND_SURFACE_ROCK},
    {"Sand", PaintSand, LAND_SURFACE_SAND},
    {"Pebbles", PaintPebbles, LAND_SURFACE_ROCK},
    {"Earth", PaintEarth, LAND_SURFACE_EARTH},
    {"Road", PaintRoad, LAND_SURFACE_EARTH | TRN_TILE_BARE},
    {"Cobbles", PaintCobbles, LAND_SURFACE_PAVING | TRN_TILE_BARE},
    {"Forest", PaintForest, LAND_SURFACE_LEAVES | TRN_TILE_FERTILE},
    {"Worn", PaintWorn, LAND_SURFACE_EARTH},
    {"DryGrass", PaintDryGrass, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Grass", PaintGrass, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Meadow", PaintMeadow, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"LushGrass", PaintLushGrass, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Snow", PaintSnow, LAND_SURFACE_SNOW},
};

ByteArray MakeRipples() {
    constexpr uint32_t SIDE = 128;
    CCanvas canvas({SIDE, SIDE});
    canvas.Fill([](Coord2f at) {
        const auto slope = [&](Coord2f step) {
            return 0.5f + 3 * (NoiseLayered(at + step, {9, 9}, 5, 3) - NoiseLayered(at - step, {9, 9}, 5, 3));
        };
        return PaintTexel{{slope({1.0f / SIDE, 0}), slope({0, 1.0f / SIDE}), 1}};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
}

}  // namespace

CImage LandPaintTile(ELandTile tile) {
    CTileCanvas canvas(tile + 1);
    return TILES[tile].paint(canvas);
}

void LandSetTiles(TrnGround& ground) {
    for (uint8_t tile = 0; tile < LAND_TILES; ++tile) {
        ground.tileTypes.Add(tile);
        ground.tileFlags.Add(static_cast<uint8_t>(TILES[tile].flags));
        ground.tileTextures.Add(LAND_FILE_TILES + tile);
    }
    if (ground.flags & MAP_FLAG_SHINE_TEXTURE) ground.shineTexture = LAND_FILE_RIPPLES;
}

void LandListFiles(CCatalog& catalog) {
    for (uint8_t tile = 0; tile < LAND_TILES; ++tile)
        catalog.Add(LAND_FILE_TILES + tile, StrPrintf("Land/%s", TILES[tile].name),
                    [tile] { return TerrainWriteTile(LandPaintTile(static_cast<ELandTile>(tile))); });
    catalog.Add(LAND_FILE_RIPPLES, "Land/Ripples", MakeRipples);
}
