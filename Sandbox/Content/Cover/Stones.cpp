// Small stones, boulders and crags. Colours are dark, since maps double the light.
#include "Sandbox/Content/Cover/CoverFiles.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

struct Lump {
    Coord3f middle, radii;
};
struct Stone {
    ECoverModel model;
    const char* name;
    float radius, height;  // as an obstacle; 0: walkers step over it
    uint32_t textureSide, sides;
    Lump lumps[3];
};
constexpr Stone STONES[] = {
    {COVER_STONES,
     "Stones",
     0,
     0,
     64,
     7,
     {{At(0, 0, 3), {15, 12, 11}}, {At(19, 9, 1), {8, 7, 6}}, {At(-9, 19, 1), {6, 5, 4}}}},
    {COVER_BOULDER,
     "Boulder",
     40,
     52,
     256,
     12,
     {{At(0, 0, 16), {52, 42, 46}}, {At(40, 24, 2), {22, 19, 19}}, {At(-30, -38, 0), {14, 12, 10}}}},
    {COVER_CRAG,
     "Crag",
     46,
     100,
     256,
     12,
     {{At(0, 0, 30), {48, 38, 88}}, {At(-34, 20, 10), {32, 34, 44}}, {At(30, -26, 2), {25, 21, 22}}}},
};

// A sphere with slices cut off.
Mesh Chisel(const Lump& lump, uint32_t sides, uint32_t seed) {
    const auto cut = [&](Coord3f point) {
        for (int32_t i = 0; i < 14; ++i) {
            const auto chance = [&](int32_t what) { return NoiseHash(i, what, seed) - 0.5f; };
            const Coord3f normal = MathNormalize(Coord3f{chance(0), chance(1), chance(2) - 0.1f});
            point -= normal * std::max(MathDot(point, normal) - 0.72f - 0.2f * chance(3), 0.0f);
        }
        return point;
    };
    return ShapeBall({1, 1, 1}, sides).Warped(cut).Scaled(lump.radii).Moved(lump.middle).Smoothed(0.5f);
}

CSculpture Sculpt(const Stone& stone) {
    CSculpture sculpture({stone.textureSide, stone.textureSide});
    const float size = stone.lumps[0].radii.x;
    for (uint32_t seed = stone.model * 3; const Lump& lump : stone.lumps)
        sculpture.Add(
            Chisel(lump, &lump == stone.lumps ? stone.sides : 7, ++seed),
            FinishStone(PaintRgb(0x605D54), 0.9f * size, stone.model == COVER_BOULDER ? 0.5f : 0.15f));
    return sculpture;
}

ByteArray MakeStoneModel(const Stone& stone) {
    ModelDesc model = {.meshes = {{Sculpt(stone).GetMesh(), LookPainted(CoverGetTexture(stone.model))}},
                       .costLimits = {1, 3},
                       .allowsImpostors = stone.radius > 0};
    if (stone.radius > 0) model.SetObstacle(stone.radius, stone.height);
    return ModelWrite(model);
}

}  // namespace

TArray<TerrainCaster> CoverGetStoneCasters(FileId model) {
    for (const Stone& stone : STONES)
        if (stone.model == model && stone.radius > 0)
            return {{TERRAIN_CASTER_POST, {}, {0.8f * stone.radius, 0}, 0, 0.85f * stone.height}};
    return {};
}

void CoverListStones(CCatalog& catalog) {
    for (const Stone& stone : STONES) {
        catalog.Add(stone.model, StrPrintf("Cover/%s", stone.name), [&] { return MakeStoneModel(stone); });
        catalog.Add(CoverGetTexture(stone.model), StrPrintf("Cover/%sTexture", stone.name),
                    [&] { return TextureFileMake(Sculpt(stone).Bake().Finish(), GR_FORMAT_DXT1); });
    }
}
