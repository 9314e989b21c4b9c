#include "Engine/Map/Shore/Shore.h"

#include <map>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Shore/ShoreChain.h"

namespace {

constexpr int32_t RADIUS_CHUNKS = 5;
constexpr uint32_t SORT_ORDER = 6;  // over the water

struct Foam {
    HGrMaterial material;
    Coord2u dims;  // of its texture
};

// One chain's share of a chunk.
struct Waves {
    float frequency;
    std::array<HGrModel, 2> models;
};
using ShorePiece = TArray<Waves>;

}  // namespace

struct CShore {
    RectF mapRect;
    TArray<ShoreChain> chains;
    TArray<RectF> bounds;  // of each chain
    std::map<uint32_t, Foam> foams;
    HGrModel blankModel;  // drawn once, for its shader

    // Rows count from the south here.
    TCellWindow<ShorePiece> pieces{{2 * RADIUS_CHUNKS, 2 * RADIUS_CHUNKS}};
    double seconds = 0;
    float z = 0;
    uint32_t color = 0xFFFFFF;
};

namespace {

// `isDoubled`: light counts twice on this map. Without that, foam would be grey there, and couldn't be seen.
HGrMaterial MakeMaterial(const HGrTexture& texture, bool isDoubled) {
    constexpr uint32_t flags = GR_TEXFLAG_ANISOTROPIC | GR_TEXFLAG_TRANSFORM | GR_TEXFLAG_CLAMP_V;
    constexpr uint32_t textureByVertex = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA |
                                         DDI_ARG_BELOW_DIFFUSE_COLOR | DDI_ARG_BELOW_DIFFUSE_ALPHA;
    const GrPass pass = {GR_TEXOP_BLEND,
                         {{texture, textureByVertex, GR_TEXOP_MODULATE, GR_TEXOP_MODULATE, flags},
                          {nullptr, DDI_ARG_CONSTANT_COLOR | DDI_ARG_CONSTANT_ALPHA,
                           isDoubled ? GR_TEXOP_MODULATE_2X : GR_TEXOP_MODULATE, GR_TEXOP_MODULATE}}};
    const HGrMaterial material = GrMaterialCreatePasses({&pass, 1}, GR_MATERIAL_NO_DEPTH_WRITE, SORT_ORDER);
    if (!GrDeviceIsCreated() || GrDeviceValidateMaterial(material)) return material;
    return GrMaterialCreate({{texture, GR_TEXOP_BLEND, flags | GR_TEXFLAG_LIT | GR_TEXFLAG_DIFFUSE_ALPHA}},
                            GR_MATERIAL_NO_DEPTH_WRITE, SORT_ORDER);
}

Coord2u ReadDims(const FilePath& texture) {
    if (const Result<GrImageFile> file = GrImageLoadFromFile(texture)) return file->image.GetDims();
    LogWrite(LOG_ERROR, "Could not get texture dimensions for shore texture.");
    return {128, 128};
}

RectF GetBounds(std::span<const Coord2f> points) {
    const auto [west, east] = std::ranges::minmax(points, {}, &Coord2f::x);
    const auto [south, north] = std::ranges::minmax(points, {}, &Coord2f::y);
    return {west.x, south.y, east.x, north.y};
}

// Turns a row from the south into one from the north, and back.
Coord2i FlipRow(const CShore& shore, Coord2i chunk) {
    return {chunk.x, MapGetDims(shore.mapRect, CHUNK_DIMS).y - 1 - chunk.y};
}

void BuildPiece(const CShore& shore, Coord2i chunk, ShorePiece& piece) {
    const RectF rect = MapGetCellRect(shore.mapRect, FlipRow(shore, chunk), CHUNK_DIMS);
    for (size_t i = 0; i < shore.chains.Count(); ++i) {
        // Touching counts: the box of a straight shore has no area.
        if (!MathRectIsValid(MathRectIntersect(shore.bounds[i], rect))) continue;
        const ShoreChain& chain = shore.chains[i];
        const Foam& foam = shore.foams.at(chain.texture);
        const ShoreStrip strip = ShrBuildStrip(chain, rect, foam.dims);
        if (strip.vertices.IsEmpty()) continue;
        const HGrModel model =
            GrBuildModel(GrGeosetCreate(EFFECT_FVF, strip.vertices, strip.indices), foam.material);
        piece.Add({chain.frequency, {model, GrModelDuplicate(model)}});
    }
}

void Animate(const CShore& shore, const Waves& waves, TArray<HGrModel>& models) {
    // The second wave shows another stretch of the texture.
    constexpr struct {
        double phase;
        float along;
    } shifts[] = {{0, 0}, {0.5, -0.65f}};
    for (size_t i = 0; i < waves.models.size(); ++i) {
        const double cycles = shore.seconds * waves.frequency + shifts[i].phase;
        const ShoreWave wave = ShrGetWave(waves.frequency ? cycles - std::floor(cycles) : 0.5f);
        const HGrModel& model = waves.models[i];
        GrModelPlace(model, {0, 0, shore.z});
        GrModelSetTexMatrix(model, 0,
                            GrMatrixTranslateLocal(GR_MATRIX_IDENTITY, {shifts[i].along, wave.offset, 0}));
        GrModelSetColor(model, uint32_t(wave.alpha) << 24 | shore.color);
        models.Add(model);
    }
}

}  // namespace

void ShrDestroy::operator()(CShore* shore) const { delete shore; }

ShorePtr ShrCreate(const MapParams& map) {
    ShorePtr shore(new CShore);
    shore->mapRect = map.rect;
    return shore;
}

Result<ShorePtr> ShrLoad(const MapParams& map, std::span<const std::byte> data,
                         std::span<const FilePath> files) {
    ShorePtr shore = ShrCreate(map);
    shore->chains = TRY(ShrReadChains(data, files.size()));
    for (const ShoreChain& chain : shore->chains) {
        shore->bounds.Add(GetBounds(chain.points));
        if (shore->foams.contains(chain.texture)) continue;
        const FilePath& file = files[chain.texture];
        const HGrMaterial material =
            MakeMaterial(GrTextureCreateFromFile(file), map.flags & MAP_FLAG_MODULATE_2X);
        shore->foams[chain.texture] = {material, ReadDims(file)};
        if (!shore->blankModel) shore->blankModel = GrBuildBlankModel(EFFECT_FVF, material);
    }
    return shore;
}

void ShrUpdate(CShore& shore, const TrnLight& light) {
    shore.color = 0;
    for (const uint32_t shift : {0, 8, 16}) {
        const float value =
            light.sunDirection.z * (light.diffuseColor >> shift & 0xFF) * light.diffuseFactor +
            (light.ambientColor >> shift & 0xFF) * light.ambientFactor;
        shore.color |= std::clamp(MathFloorToInt(value), 0, 255) << shift;
    }
}

void ShrUpdateVisible(CShore& shore, float seconds, float waterLevel, const Coord3f& eye) {
    shore.seconds += seconds;
    // Waves rise with the tide, but don't sink into the sand with it.
    shore.z = std::min(waterLevel, 0.0f);
    const Coord2i middle = FlipRow(shore, MapGetCellClamped(shore.mapRect, {eye.x, eye.y}, CHUNK_DIMS));
    const Coord2i dims = MapGetDims(shore.mapRect, CHUNK_DIMS);
    const RectI around = {middle.x - RADIUS_CHUNKS, middle.y - RADIUS_CHUNKS, middle.x + RADIUS_CHUNKS,
                          middle.y + RADIUS_CHUNKS};
    shore.pieces.MoveTo(MathRectIntersect(around, {0, 0, dims.x, dims.y}),
                        [&](Coord2i chunk, ShorePiece& piece) { BuildPiece(shore, chunk, piece); });
}

void ShrCollectModels(CShore& shore, const CMapVisBits& visible, TArray<HGrModel>& models) {
    if (shore.blankModel) models.Add(std::exchange(shore.blankModel, nullptr));
    shore.pieces.VisitAll([&](Coord2i chunk, const ShorePiece& piece) {
        if (piece.IsEmpty() || !visible.Test(MAP_VIS_NORMAL, MAP_VIS_LEVEL_CHUNKS, FlipRow(shore, chunk)))
            return;
        for (const Waves& waves : piece) Animate(shore, waves, models);
    });
}
