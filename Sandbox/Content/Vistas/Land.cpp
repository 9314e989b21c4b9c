// The near hills, the distant mountains, and the lake or the clouds between them.
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Vistas/Vista.h"

namespace {

constexpr VistaRing LAND = {110, 7500}, RANGES = {10'000, 27'000}, SHEET = {180, 20'000};
constexpr PaintColor GRASS = PaintRgb(0x5C8444), DRY_GRASS = PaintRgb(0x94984C), FOREST = PaintRgb(0x34583C);
constexpr PaintColor ROCK = PaintRgb(0x888480), SAND = PaintRgb(0xC0AC84), SNOW = PaintRgb(0xF4F6FF);
constexpr uint32_t RIPPLING = 1;  // the id of the animation of the sheet's grain

PaintColor Tint(const PaintColor& a, const PaintColor& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

// From 1 directly below the sun to 0 at an angle of `radians` from it.
float GetSunward(const Vista& vista, Coord2f at, float radians) {
    const Coord2f sun = {vista.toSun.x, vista.toSun.y};
    return PaintStep(radians, 0, std::abs(std::atan2(MathCross(sun, at), MathDot(sun, at))));
}

// The mountains leave a gap for the sun, and are higher at a greater distance.
float GetRangeHeight(const Vista& vista, Coord2f at) {
    const float distance = MathLength(at), crest = NoiseFieldRidged(at * (1.0f / 7500), vista.seed, 5);
    const float rise =
        PaintStep(RANGES.inner - 2000, 22'000, distance) * (1 - 0.72f * GetSunward(vista, at, 0.7f));
    const float edges = PaintStep(RANGES.inner, 12'000, distance) * PaintStep(RANGES.outer, 23'000, distance);
    return vista.level - 120 + vista.peakHeight * rise * edges * (0.12f + crest);
}

PaintColor GetLight(const Vista& vista, const Coord3f& normal) {
    return vista.skylight * (0.65f - 0.35f * normal.z) +
           vista.sunlight * PaintStep(-0.1f, 0.75f, MathDot(normal, vista.toSun));
}

// Calls paint(point, normal). The normals come from the heights of the surrounding texels.
template <class Height, class Painter>
ByteArray PaintRelief(const VistaRing& ring, Coord2u dims, Height&& getHeight, Painter&& paint) {
    CCanvas points(dims), canvas(dims);
    points.Fill([&](Coord2f uv) {
        const Coord2f at = ring.GetPlace(uv);
        return PaintTexel{At(at.x, at.y, getHeight(at))};
    });
    const auto rows = int32_t(dims.y);
    for (int32_t y = 0; y < rows; ++y)
        for (int32_t x = 0; x < int32_t(dims.x); ++x) {
            const Coord3f round = points.At(x + 1, y).color - points.At(x - 1, y).color;
            const Coord3f out =
                points.At(x, std::min(y + 1, rows - 1)).color - points.At(x, std::max(y - 1, 0)).color;
            canvas.At(x, y) = {paint(points.At(x, y).color, MathNormalize(MathCross(out, round)))};
        }
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

ByteArray MakeLand(const Vista& vista) {
    const auto getHeight = [&](Coord2f at) { return vista.ground.GetHeight(at); };
    return PaintRelief(LAND, {512, 512}, getHeight, [&](const Coord3f& point, const Coord3f& normal) {
        const float patch = NoiseFieldLayered(Coord2f{point.x, point.y} * 0.004f, vista.seed, 3, 0.7f);
        PaintColor color =
            PaintMix(GRASS, patch > 0 ? DRY_GRASS : FOREST, std::min(std::abs(patch) * 1.3f, 1.0f));
        color = PaintMix(color, ROCK, PaintStep(0.86f, 0.76f, 0.1f * patch - normal.z));
        const float above = -point.z - vista.level;
        if (vista.sheet != VISTA_SHEET_CLOUDS)
            color = PaintMix(color, SAND, PaintStep(16, 6, above + 10 * patch));
        PaintColor light = GetLight(vista, normal);
        for (const VistaLamp& lamp : vista.lamps) {
            const float near = std::max(1 - MathLength(lamp.at - point) / lamp.reach, 0.0f);
            light += lamp.color * (near * near);
        }
        const float misted = vista.sheet == VISTA_SHEET_CLOUDS ? PaintStep(260, 0, above + 90 * patch) : 0;
        const float far = vista.isNight ? 0 : 0.4f * PaintStep(800, LAND.outer, MathLength(point));
        return PaintMix(PaintMix(Tint(color, light), vista.horizon, far), vista.cloudLit, misted);
    });
}

// Air in front of distant land is almost as bright as the sky behind it.
PaintColor GetAirColor(const Vista& vista, Coord2f at) {
    return PaintMix(VistaGetSkyColor(vista, MathNormalize(At(at.x, at.y, 0.1f * MathLength(at)))),
                    vista.zenith, 0.3f);
}

PaintColor GetFarCloudColor(const Vista& vista, Coord2f at) {
    return PaintMix(vista.cloudLit, GetAirColor(vista, at), 0.4f);
}

ByteArray MakeRanges(const Vista& vista) {
    const auto getHeight = [&](Coord2f at) { return GetRangeHeight(vista, at); };
    return PaintRelief(RANGES, {2048, 128}, getHeight, [&](const Coord3f& point, const Coord3f& normal) {
        const Coord2f at = {point.x, point.y};
        const float height = (-point.z - vista.level) / vista.peakHeight;
        const float line = height - 0.25f * normal.z + 0.07f * NoiseField(at * 0.002f, 3);
        const PaintColor color = PaintMix(PaintMix(FOREST, ROCK, PaintStep(0.3f, 0.45f, line)), SNOW,
                                          PaintStep(0.64f, 0.69f, line));
        const float air = 0.2f + 0.3f * PaintStep(RANGES.inner, RANGES.outer, MathLength(at)) +
                          0.4f * PaintStep(0.18f, -0.03f, height);
        const PaintColor seen =
            PaintMix(Tint(color, GetLight(vista, normal)) * 0.85f, GetAirColor(vista, at), air);
        if (vista.sheet != VISTA_SHEET_CLOUDS) return seen;
        const float billows = 0.09f * NoiseFieldLayered(at * 0.0008f, 4, 3);
        return PaintMix(seen, GetFarCloudColor(vista, at),
                        PaintStep(0.11f, 0.03f, height + billows * PaintStep(0, 0.04f, height)));
    });
}

// For each column of a texture, the steepest slope from the sheet's centre to a peak.
TArray<float> FindSkyline(const Vista& vista, uint32_t columns) {
    TArray<float> skyline;
    for (uint32_t column = 0; column < columns; ++column) {
        float& slope = skyline.Emplace(0.0f);
        for (float y = 0.1f; y < 0.9f; y += 0.03f) {
            const Coord2f at = RANGES.GetPlace({(float(column) + 0.5f) / float(columns), y});
            slope = std::max(slope, (GetRangeHeight(vista, at) - vista.level) / MathLength(at));
        }
    }
    return skyline;
}

ByteArray MakeLake(const Vista& vista) {
    constexpr uint32_t COLUMNS = 1024;
    const TArray<float> skyline = FindSkyline(vista, COLUMNS);
    CCanvas canvas({COLUMNS, 512});
    canvas.Fill([&](Coord2f uv) {
        const Coord2f at = SHEET.GetPlace(uv);
        const float distance = MathLength(at), ripple = NoiseLayered(uv, {110, 180}, vista.seed, 2);
        const float slope = (VISTA_EYE_HEIGHT - vista.level) / distance * (0.6f + 0.8f * ripple);
        const PaintColor sky = VistaGetSkyColor(vista, MathNormalize(At(at.x, at.y, slope * distance)));
        const float hidden = PaintStep(0.02f, -0.02f, slope - 0.7f * skyline[size_t(uv.x * COLUMNS)]);
        const float path = GetSunward(vista, at, 0.09f + 0.7f * slope);
        const float glitter = 0.2f * path + PaintStep(1.05f, 1.4f, ripple + 0.7f * path);
        return PaintTexel{PaintMix(sky * 0.72f, GetAirColor(vista, at) * 0.62f, hidden) +
                          PaintMix(vista.glow, PAINT_LIGHT, 0.6f) * (0.6f * glitter)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

ByteArray MakeCloudSea(const Vista& vista) {
    const auto getHeight = [&](Coord2f at) {
        return -330 * NoiseFieldRidged(at * (1.0f / 2200), vista.seed, 3);
    };
    return PaintRelief(SHEET, {512, 256}, getHeight, [&](const Coord3f& point, const Coord3f& normal) {
        const float shaded = PaintStep(0.5f, -0.3f, MathDot(normal, vista.toSun));
        return PaintMix(PaintMix(vista.cloudLit, vista.cloudShade, 0.7f * shaded),
                        GetFarCloudColor(vista, {point.x, point.y}),
                        PaintStep(6000, 12'000, MathLength(point)));
    });
}

// Adds a second layer that repeats after `period` units.
ModelMeshDesc AddGrain(const Mesh& mesh, FileId texture, float period, uint32_t animation = 0) {
    ModelLook look = VistaLookBaked(texture);
    look.layers.Add({.texture = VISTA_FILE_GRAIN,
                     .op = GR_TEXOP_MODULATE_2X,
                     .flags = 0,
                     .texArray = 1,
                     .texAnimationId = animation});
    return {mesh.Changed([&](MeshVertex& vertex) {
                vertex.secondUv = Coord2f{vertex.position.x, vertex.position.y} * (1 / period);
            }),
            look};
}

}  // namespace

float VistaGround::GetHeight(Coord2f at) const {
    float rise = 0;
    for (const VistaHill& hill : hills) {
        const float away = MathLengthSq(at - hill.at) / (hill.radius * hill.radius);
        if (away < 9) rise += hill.height * std::exp(-away);
    }
    const float distance = MathLength(at);
    rise += (20 + 0.16f * rise) * NoiseFieldLayered(at * (1.0f / 900), 5, 4);
    return PaintMix(terraceHeight, floor + rise * PaintStep(LAND.outer, 0.75f * LAND.outer, distance),
                    PaintStep(terraceRadius, 2.2f * terraceRadius, distance));
}

Mesh VistaRing::MakeMesh(Coord2u cells, const std::function<float(Coord2f)>& getHeight) const {
    return ShapeGrid(cells, [&](uint32_t column, uint32_t row) {
        const Coord2f uv = {float(column) / float(cells.x), float(row) / float(cells.y)};
        const Coord2f at = GetPlace({column == cells.x ? 0 : uv.x, uv.y});
        // The texture wraps, so its first and last rows aren't used.
        return MeshVertex{.position = At(at.x, at.y, getHeight(at)),
                          .normal = AXIS_UP,
                          .uv = {uv.x, std::clamp(uv.y, 0.006f, 0.994f)}};
    });
}

ModelLook VistaLookBaked(FileId texture) { return {{{texture, GR_TEXOP_LOAD, 0}}, MDLEXP_MTL_TWO_SIDED}; }

void VistaAddLand(ModelDesc& model, const Vista& vista) {
    const Mesh land = LAND.MakeMesh({128, 84}, [&](Coord2f at) { return vista.ground.GetHeight(at); });
    model.meshes.Add(AddGrain(land.Where([&](const Coord3f& at) { return -at.z > vista.level - 70; }),
                              vista.textures + VISTA_LAND, 150));
}

void VistaAddRanges(ModelDesc& model, const Vista& vista) {
    model.meshes.Add({RANGES.MakeMesh({480, 30}, [&](Coord2f at) { return GetRangeHeight(vista, at); }),
                      VistaLookBaked(vista.textures + VISTA_RANGES)});
    const Mesh sheet = SHEET.MakeMesh({96, 32}, [&](Coord2f) { return vista.level; });
    if (vista.sheet == VISTA_SHEET_CLOUDS) {
        model.meshes.Add({sheet, VistaLookBaked(vista.textures + VISTA_SHEET)});
        return;
    }
    if (vista.sheet == VISTA_SHEET_GLAZE) {
        // Only visible from above, so that the water doesn't reflect it.
        ModelLook glaze = LookGlow(vista.textures + VISTA_SHEET,
                                   {{0, PaintPackColor(PAINT_WHITE, vista.isNight ? 0.8f : 0.74f)}});
        glaze.layers[0].op = GR_TEXOP_BLEND;
        glaze.bits = MDLEXP_MTL_NO_DEPTH_WRITE;
        model.meshes.Add({sheet.InsideOut().Moved(AXIS_UP * 2), glaze});
        return;
    }
    model.texAnimations.Add({RIPPLING, {{0, {0, 0, 0}}, {40, {0, 1, 0}}}});
    model.meshes.Add(AddGrain(sheet, vista.textures + VISTA_SHEET, 1400, RIPPLING));
}

void VistaListLandTextures(CCatalog& catalog, const Vista& vista) {
    const auto add = [&](EVistaTexture texture, const char* name, ByteArray (*make)(const Vista&)) {
        catalog.Add(vista.textures + texture, StrPrintf("Vistas/%s%s", vista.name, name),
                    [&vista, make] { return make(vista); });
    };
    add(VISTA_LAND, "Land", MakeLand);
    add(VISTA_RANGES, "Ranges", MakeRanges);
    add(VISTA_SHEET, "Sheet", vista.sheet == VISTA_SHEET_CLOUDS ? MakeCloudSea : MakeLake);
}
