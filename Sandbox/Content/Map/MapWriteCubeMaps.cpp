#include "Engine/Map/Layers/MapCubeMaps.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Sandbox/Content/Land/LandTiles.h"
#include "Sandbox/Content/Map/MapSteps.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/TextureFile.h"

namespace {

constexpr uint32_t SIDE = 32;
constexpr float REACH = 20000;
constexpr PaintColor HORIZON = PaintRgb(0xC4D8E8), ZENITH = PaintRgb(0x4884D0), WATER = PaintRgb(0x2C6C9C);

// The centre of each face, and the directions of its x and y.
constexpr struct {
    Coord3f middle, right, down;
} FACES[] = {{{1, 0, 0}, {0, 0, -1}, {0, -1, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
             {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}},
             {{0, 0, 1}, {1, 0, 0}, {0, -1, 0}},  {{0, 0, -1}, {-1, 0, 0}, {0, -1, 0}}};

PaintColor GetSurfaceColor(uint32_t tileFlags) {
    switch (tileFlags & TRN_TILE_SURFACE_MASK) {
        case LAND_SURFACE_GRASS: return PaintRgb(0x6C9440);
        case LAND_SURFACE_LEAVES: return PaintRgb(0x545830);
        case LAND_SURFACE_ROCK:
        case LAND_SURFACE_PAVING: return PAINT_STONE;
        case LAND_SURFACE_SAND: return PaintRgb(0xD0BC88);
        case LAND_SURFACE_SNOW: return PaintRgb(0xE8F0F8);
        default: return PaintRgb(0x907450);
    }
}

PaintColor Look(const MapDesc& map, const Coord3f& eye, const Coord3f& direction) {
    const TrnGround& ground = map.ground;
    const std::optional<float> distance = TrnQueryIntersect(ground, eye, direction, REACH);
    if (!distance) return map.sky(direction);
    const Coord3f hit = eye + direction * *distance;
    if (hit.z > 0) return PaintMix(WATER, map.sky({direction.x, direction.y, -direction.z}), 0.5f);

    const Coord2f at = {hit.x, hit.y};
    const Coord3f toSun = {-std::cos(ground.shading.lightElevation), 0,
                           -std::sin(ground.shading.lightElevation)};
    const PaintColor lit =
        PaintLit(GetSurfaceColor(TrnMapGetTileFlags(ground, MapGetCell(ground.mapRect, at, XY_DIST))),
                 MathDot(TrnQueryGeoCellNormal(ground, at), toSun) - 0.4f);
    return PaintMix(lit, map.sky(MathNormalize(Coord3f{direction.x, direction.y, 0})), *distance / REACH);
}

}  // namespace

PaintColor MapPaintPlainSky(const Coord3f& direction) {
    return PaintMix(HORIZON, ZENITH, std::clamp(-1.5f * direction.z, 0.0f, 1.0f));
}

ByteArray MapWriteCubeMaps(const MapDesc& map) {
    TArray<CubeMapFile> samples;
    for (const Coord3f& eye : map.cubeMaps) {
        std::array<CImage, std::size(FACES)> faces;
        for (size_t i = 0; i < faces.size(); ++i) {
            CCanvas canvas({SIDE, SIDE});
            canvas.Fill([&, face = FACES[i]](Coord2f at) {
                const Coord3f way = face.middle + face.right * (2 * at.x - 1) + face.down * (2 * at.y - 1);
                return PaintTexel{Look(map, eye, MathNormalize(way))};
            });
            faces[i] = canvas.Finish();
        }
        samples.Add({eye, samples.IsEmpty(), TextureFileMakeCube(faces, GR_FORMAT_DXT1)});
    }
    return CubeMapWrite(samples);
}
