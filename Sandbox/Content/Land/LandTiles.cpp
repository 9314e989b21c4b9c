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

// Spots of two colours, with a fine grain.
void FillSoil(CTileCanvas& canvas, const Colors& colors, float bumpiness) {
    canvas.Fill([&](const Spot& spot) {
        const float mottle = PaintStep(0.05f, 0.95f, spot.Noise(8, 0, 4)), grain = spot.Noise(55, 1, 1);
        return PaintTexel{PaintMix(colors[0], colors[1], mottle) * (0.95f + 0.1f * grain), 1,
                          bumpiness * (spot.Noise(11, 2) - 0.5f)};
    });
}

// Dark blades below light ones give grass its depth.
void GrowGrass(CTileCanvas& canvas, const Colors& below, const Colors& above) {
    FillSoil(canvas, {below[0] * 0.85f, below[1] * 0.9f}, 1);
    canvas.Scatter({TILE_DAB_BLADE, 420, {5, 9}, 1.6f, below, 4});
    canvas.Scatter({TILE_DAB_BLADE, 190, {5, 10}, 1.5f, above, 5});
    canvas.Mottle(8, 0.24f);
}
constexpr TileFinish SWARD = {.relief = 0.05f, .occlusion = 0.13f, .raggedness = 0.16f, .softness = 0.27f};

CImage PaintGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x50722E, 0x688838), Between(0x668C38, 0x90A84C));
    return canvas.Finish(SWARD);
}

CImage PaintLushGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x466A2C, 0x5C7E34), Between(0x5A8234, 0x809E46));
    canvas.Scatter({TILE_DAB_LEAF, 12, {1.8f, 2.8f}, 0.9f, Between(0x4C7838, 0x669046), 7, true});
    return canvas.Finish(SWARD);
}

CImage PaintDryGrass(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x5E7832, 0x768E3C), Between(0x78943E, 0xA8B058));
    return canvas.Finish(SWARD);
}

CImage PaintMeadow(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x50722E, 0x688838), Between(0x688E3A, 0x92AA4E));
    canvas.Scatter({TILE_DAB_FLOWER, 12, {1.4f, 2}, 1, Between(0xE8E6D4, 0xFFFFF4), 2, true});
    canvas.Scatter({TILE_DAB_FLOWER, 44, {1.1f, 1.6f}, 1, Between(0xE8C430, 0xF8E058)});
    canvas.Scatter({TILE_DAB_FLOWER, 4, {1.4f, 1.9f}, 1, Between(0x8C78D8, 0xC088D8), 3, true});
    return canvas.Finish(SWARD);
}

CImage PaintHeath(CTileCanvas& canvas) {
    GrowGrass(canvas, Between(0x445C2A, 0x5A7030), Between(0x54702E, 0x7C8C3C));
    canvas.Scatter({TILE_DAB_LEAF, 26, {1.4f, 2.2f}, 0.7f, Between(0x40582A, 0x668038), 16});
    canvas.Scatter({TILE_DAB_LEAF, 7, {1, 1.5f}, 0.9f, Between(0x7A5C70, 0xA07898), 12, true});
    return canvas.Finish({.relief = 0.06f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.27f});
}

CImage PaintWorn(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x7E7C4C, 0x9C8E62), 1.5f);
    canvas.Scatter({TILE_DAB_STONE, 30, {1, 2.4f}, 0.75f, GRAVEL});
    canvas.Scatter({TILE_DAB_BLADE, 230, {3, 6}, 1.2f, Between(0x6C843A, 0x949C50), 4});
    canvas.Scatter({TILE_DAB_BLADE, 75, {4, 9}, 1.5f, Between(0x5E8234, 0x90A24C), 8});
    return canvas.Finish({.relief = 0.07f, .occlusion = 0.12f, .raggedness = 0.24f, .softness = 0.22f});
}

CImage PaintForest(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x4E4E2E, 0x587034), 2);
    canvas.Scatter({TILE_DAB_LEAF, 240, {2.2f, 3.8f}, 0.65f, Between(0x585432, 0x7C7040)});
    canvas.Scatter({TILE_DAB_BLADE, 10, {8, 16}, 1.7f, Between(0x4A3826, 0x6E5838), 1, true});
    canvas.Scatter({TILE_DAB_LEAF, 60, {2.2f, 3.8f}, 0.65f, Between(0x846C38, 0xA08C4C)});
    canvas.Scatter({TILE_DAB_BLADE, 100, {4, 8}, 1.5f, Between(0x48702E, 0x6C903E), 6});
    return canvas.Finish({.relief = 0.06f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.2f});
}

CImage PaintEarth(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x66523A, 0x7A6646), 4);
    canvas.Scatter({TILE_DAB_STONE, 240, {1.4f, 3.6f}, 0.8f, Between(0x625038, 0x846E4C)});
    canvas.Scatter({TILE_DAB_STONE, 12, {1.2f, 2.6f}, 0.75f, GRAVEL});
    canvas.Scatter({TILE_DAB_BLADE, 7, {3, 6}, 1.4f, GREEN_BLADES, 5, true});
    return canvas.Finish({.relief = 0.1f, .occlusion = 0.14f, .raggedness = 0.14f, .softness = 0.14f});
}

CImage PaintRoad(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x8E7654, 0xB4A078), 3);
    canvas.Scatter({TILE_DAB_STONE, 200, {0.8f, 1.7f}, 0.8f, Between(0x8C7654, 0xC6B28A)});
    canvas.Scatter({TILE_DAB_STONE, 26, {1.8f, 4.4f}, 0.72f, Between(0x867C6A, 0xC4B89E), 1, true});
    canvas.Scatter({TILE_DAB_BLADE, 14, {2.5f, 5}, 1.3f, Between(0x74803C, 0x98984E), 5, true});
    return canvas.Finish({.relief = 0.17f, .occlusion = 0.18f, .raggedness = 0.1f, .softness = 0.2f});
}

CImage PaintCobbles(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const CTileCanvas::Slab slab = CTileCanvas::GetSlab(spot, 8, 1.2f);
        // Colours of the stones: grey, sandy or reddish.
        const PaintColor hue =
            slab.id < 0.45f   ? PaintMix(PaintRgb(0x7C8286), PaintRgb(0x92918A), slab.id / 0.45f)
            : slab.id < 0.85f ? PaintMix(PaintRgb(0xA0967E), PaintRgb(0xB8AA8A), (slab.id - 0.45f) / 0.4f)
                              : PaintRgb(0xA48C78);
        const PaintColor stone = hue * (0.88f + 0.24f * spot.Noise(22, 0));
        const PaintColor joint =
            PaintMix(PaintRgb(0x6C5E44), PaintRgb(0x56682E), PaintStep(0.45f, 0.65f, spot.Noise(4, 1)));
        return PaintTexel{PaintMix(joint, stone, PaintStep(0.1f, 1.1f, slab.edge)), 1,
                          2.4f * PaintStep(-0.8f, 4.5f, slab.edge)};
    });
    return canvas.Finish(
        {.relief = 0.16f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.05f, .grain = 5});
}

CImage PaintSand(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const float ripples =
            std::cos(2 * MATH_PI * (7 * spot.at.x + 2 * spot.at.y)) * (spot.Noise(3, 3) - 0.25f);
        const PaintColor color = PaintMix(PaintRgb(0xB8A880), PaintRgb(0xD0C29C), spot.Noise(8, 0, 4));
        return PaintTexel{color * (0.96f + 0.08f * spot.Noise(70, 1, 1)), 1,
                          1.1f * ripples + 3.5f * spot.Noise(8, 2)};
    });
    canvas.Scatter({TILE_DAB_STONE, 70, {0.6f, 1.1f}, 0.8f, Between(0xA09070, 0xE4DAC0)});
    canvas.Scatter({TILE_DAB_STONE, 5, {1.2f, 2.2f}, 0.75f, Between(0x988C78, 0xF0E8D8), 2, true});
    return canvas.Finish(
        {.relief = 0.16f, .occlusion = 0.08f, .raggedness = 0.1f, .softness = 0.3f, .grain = 5});
}

CImage PaintSilt(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x94926A, 0xA8A074), 3);
    canvas.Scatter({TILE_DAB_STONE, 14, {1.5f, 3.5f}, 0.75f, GRAVEL, 1, true});
    canvas.Scatter({TILE_DAB_BLADE, 12, {6, 12}, 1.5f, Between(0x5C7848, 0x748850), 5, true});
    return canvas.Finish({});
}

CImage PaintPebbles(CTileCanvas& canvas) {
    FillSoil(canvas, Between(0x948666, 0xAC9C78), 1);
    canvas.Scatter({TILE_DAB_STONE, 420, {1.3f, 2.8f}, 0.78f, Between(0x868074, 0xB8AC94)});
    canvas.Scatter({TILE_DAB_STONE, 95, {2.6f, 5.5f}, 0.74f, Between(0x88888A, 0xC0B6A0)});
    return canvas.Finish(
        {.relief = 0.13f, .occlusion = 0.16f, .raggedness = 0.16f, .softness = 0.1f, .grain = 3});
}

// Blocks with different light, ledges, and cracks here and there.
CImage PaintStone(CTileCanvas& canvas, const Colors& colors, const PaintColor& lichen) {
    canvas.Fill([&](const Spot& spot) {
        const CTileCanvas::Slab block = CTileCanvas::GetSlab(spot, 3, 9),
                                chip = CTileCanvas::GetSlab(spot, 7, 5);
        const float crack = PaintStep(2.6f, -0.6f, block.edge) * PaintStep(0.3f, 0.55f, spot.Noise(4, 3, 2));
        const float hairline =
            PaintStep(1.1f, -0.5f, chip.edge) * PaintStep(0.5f, 0.62f, spot.Noise(4, 5, 2));
        const float layers = spot.Noise(4, 0, 4) * 7,
                    ledge = std::floor(layers) + PaintStep(0.7f, 1, layers - std::floor(layers));
        PaintColor color =
            PaintMix(colors[0], colors[1], 0.5f + 1.1f * (block.id - 0.5f) + 0.45f * (chip.id - 0.5f));
        color = PaintMix(color * (0.88f + 0.24f * spot.Noise(14, 1)), lichen,
                         0.6f * PaintStep(0.57f, 0.68f, spot.Noise(9, 2, 4)));
        return PaintTexel{color * (1 - 0.22f * crack - 0.1f * hairline), 1,
                          1.3f * ledge + 3.2f * PaintStep(-2, 9, block.edge) - 1.6f * crack - hairline +
                              1.3f * spot.Noise(28, 4, 2)};
    });
    return canvas.Finish(
        {.relief = 0.2f, .occlusion = 0.16f, .raggedness = 0.2f, .softness = 0.24f, .grain = 5});
}
CImage PaintPaleRock(CTileCanvas& canvas) {
    return PaintStone(canvas, Between(0x8A8476, 0xB0A894), PaintRgb(0xA8A068));
}
CImage PaintRock(CTileCanvas& canvas) {
    return PaintStone(canvas, Between(0x767068, 0x9C9484), PaintRgb(0x8A8C58));
}
CImage PaintDarkRock(CTileCanvas& canvas) {
    return PaintStone(canvas, Between(0x585858, 0x7C7870), PaintRgb(0x5C6A44));
}

CImage PaintSnow(CTileCanvas& canvas) {
    canvas.Fill([](const Spot& spot) {
        const float drift = spot.Noise(4, 0, 4);
        return PaintTexel{PaintMix(PaintRgb(0xC8D2E0), PaintRgb(0xE8ECF0), drift), 1, 7 * drift};
    });
    return canvas.Finish({.relief = 0.07f, .occlusion = 0.04f, .raggedness = 0.6f, .softness = 0.08f});
}

struct Tile {
    const char* name;
    CImage (*paint)(CTileCanvas& canvas);
    uint8_t type;  // the tile with the higher type covers the other
    uint8_t flags;
};
constexpr Tile TILES[LAND_TILES] = {
    {"Forest", PaintForest, 9, LAND_SURFACE_LEAVES | TRN_TILE_FERTILE},
    {"Heath", PaintHeath, 15, LAND_SURFACE_GRASS},
    {"LushGrass", PaintLushGrass, 14, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Grass", PaintGrass, 12, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Meadow", PaintMeadow, 13, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"DryGrass", PaintDryGrass, 11, LAND_SURFACE_GRASS | TRN_TILE_FERTILE},
    {"Worn", PaintWorn, 10, LAND_SURFACE_EARTH},
    {"Road", PaintRoad, 7, LAND_SURFACE_EARTH | TRN_TILE_BARE},
    {"Earth", PaintEarth, 6, LAND_SURFACE_EARTH},
    {"DarkRock", PaintDarkRock, 1, LAND_SURFACE_ROCK},
    {"Rock", PaintRock, 2, LAND_SURFACE_ROCK},
    {"Cobbles", PaintCobbles, 8, LAND_SURFACE_PAVING | TRN_TILE_BARE},
    {"PaleRock", PaintPaleRock, 3, LAND_SURFACE_ROCK},
    {"Pebbles", PaintPebbles, 5, LAND_SURFACE_ROCK},
    {"Silt", PaintSilt, 0, LAND_SURFACE_SAND},
    {"Sand", PaintSand, 4, LAND_SURFACE_SAND},
    {"Snow", PaintSnow, 16, LAND_SURFACE_SNOW},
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
        ground.tileTypes.Add(TILES[tile].type);
        ground.tileFlags.Add(TILES[tile].flags);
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
