// The sky's dome, with stars, sun or moon, and clouds that drift in front of them.
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Scenery/Cumulus.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Vistas/Vista.h"

namespace {

constexpr float DOME_RADIUS = 42'000, STAR_RADIUS = 39'000, CLOUD_RADIUS = 35'000;
enum ESort : uint32_t { SORT_LIGHTS = 4, SORT_CLOUDS };
constexpr uint32_t CLOUD_BONE = 1;

// Most of the texture's rows are near the horizon. The lowest ones are below it.
Coord3f GetDirection(Coord2f uv) {
    const float up = 1 - uv.y;
    return SkyAngles(2 * MATH_PI * uv.x, (MATH_PI / 2 + 0.05f) * up * (0.3f + 0.7f * up) - 0.05f)
        .GetDirection();
}

Mesh MakeDome(float radius) {
    constexpr Coord2u CELLS = {48, 24};
    return ShapeGrid(CELLS, [&](uint32_t column, uint32_t row) {
        const Coord2f uv = {float(column) / CELLS.x, float(row) / CELLS.y};
        return MeshVertex{.position = GetDirection(uv) * radius,
                          .normal = AXIS_UP,
                          .uv = {uv.x, std::clamp(uv.y, 0.01f, 0.99f)}};
    });
}

ByteArray MakeGradient(const Vista& vista) {
    CCanvas canvas({512, 256});
    canvas.Fill([&](Coord2f uv) { return PaintTexel{VistaGetSkyColor(vista, GetDirection(uv))}; });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

// Long clouds on a level sheet, with lit edges towards the sun.
ByteArray MakeClouds(const Vista& vista) {
    const auto getDensity = [&](Coord2f at, int layers) {
        return NoiseFieldLayered({0.55f * at.x, 0.9f * at.y}, vista.seed, layers, 0.56f);
    };
    CCanvas canvas({2048, 256});
    canvas.Fill([&](Coord2f uv) {
        const Coord3f direction = GetDirection(uv);
        const float height = -direction.z;
        if (height < 0.02f) return PaintTexel{vista.horizon, 0};
        const Coord2f at = Coord2f{direction.x, direction.y} * (1.25f / (height + 0.1f));
        const float density = getDensity(at, 6) - 0.08f - 0.2f * height;
        const float sunward = PaintStep(0.3f, 1, MathDot(direction, vista.toSun));
        const PaintColor lit = vista.cloudLit + vista.glow * (0.45f * sunward);
        if (density <= 0) return PaintTexel{lit, 0};
        const float shadow = density + 1.5f * (getDensity(at * 1.04f, 3) - getDensity(at, 3));
        return PaintTexel{PaintMix(lit, vista.cloudShade, PaintStep(-0.05f, 0.45f, shadow)),
                          0.88f * PaintStep(0, 0.3f, density) * PaintStep(0.02f, 0.16f, height)};
    });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

ModelLook LookFar(FileId texture, EGrTexOp op, ESort sort, TModelKeys<uint32_t> colors = {{0, 0xFFFFFFFF}}) {
    ModelLook look = LookGlow(texture, std::move(colors));
    look.layers[0].op = op;
    look.sortOrder = sort;
    return look;
}

// Three groups that twinkle independently. A third of the stars form a band.
void AddStars(ModelDesc& sky) {
    constexpr uint32_t COLORS[] = {0xFFFFFF, 0xC0D8FF, 0xFFE4C0};
    for (uint32_t set = 0; set < std::size(COLORS); ++set) {
        Mesh stars;
        for (int32_t star = 0; star < 620; ++star) {
            const auto chance = [&](int32_t what) { return NoiseHash(star, what, set); };
            const float spread = star % 3 ? 2 * chance(1) - 1 : 0.14f * (chance(1) - chance(3));
            const Coord3f way =
                TurnAbout({0.5f, 1, 0}, 1)
                    .Apply(SkyAngles(2 * MATH_PI * chance(0), std::asin(spread)).GetDirection());
            const Coord3f above = way.z > 0 ? -way : way;
            const float size = (130 + 260 * std::pow(chance(2), 7.0f)) * PaintStep(0, 0.4f, -above.z);
            if (size > 60) stars += VistaMakeCard(above * STAR_RADIUS, size);
        }
        const float seconds = 2.3f + 0.9f * float(set);
        const uint32_t bright = 0xF0000000 | COLORS[set], dim = 0x90000000 | COLORS[set];
        sky.meshes.Add({stars, LookFar(VISTA_FILE_DOT, GR_TEXOP_ADD_ALPHA, SORT_LIGHTS,
                                       {{0, bright}, {seconds / 2, dim}, {seconds, bright}})});
    }
}

}  // namespace

PaintColor VistaGetSkyColor(const Vista& vista, const Coord3f& direction) {
    const float height = std::max(-direction.z, 0.0f), facing = MathDot(direction, vista.toSun);
    const float round = 0.42f * std::exp(30 * (facing - 1)) + 0.16f * std::exp(3.5f * (facing - 1));
    const float low = std::exp(-9 * height) * (0.12f + 0.3f * std::exp(2 * (facing - 1)));
    return PaintMix(vista.zenith, vista.horizon, std::exp(-3.6f * height)) + vista.glow * (round + low);
}

Mesh VistaMakeCard(const Coord3f& at, float size) {
    const Coord2f level = {at.x, at.y};
    return ShapeCard(size, size)
        .Moved(At(0, 0, -size / 2))
        .Turned(AXIS_X, std::atan2(-at.z, MathLength(level)))
        .Turned(-AXIS_UP, VistaTurnInwards(level))
        .Moved(at);
}

ModelDesc VistaMakeSky(const Vista& vista) {
    constexpr float DRIFT_SECONDS = 240;
    const auto drift = [](float phase) { return TurnAbout(AXIS_UP, 0.14f * std::sin(2 * MATH_PI * phase)); };
    ModelDesc sky = {.bones = {{}, {0}},
                     .sequences = {{.seconds = DRIFT_SECONDS,
                                    .motions = {{CLOUD_BONE, ModelKeysOf(DRIFT_SECONDS, 32, drift)}}}}};
    // Doesn't write depth, since ambient occlusion would then darken the dome.
    ModelLook gradient = VistaLookBaked(vista.textures + VISTA_SKY);
    gradient.bits |= MDLEXP_MTL_NO_DEPTH_WRITE;
    sky.meshes.Add({MakeDome(DOME_RADIUS), gradient});
    if (vista.isNight) {
        AddStars(sky);
        sky.meshes.Add({VistaMakeCard(vista.toSun * STAR_RADIUS, 9500),
                        LookFar(VISTA_FILE_MOON, GR_TEXOP_BLEND, SORT_LIGHTS)});
    } else {
        sky.meshes.Add({VistaMakeCard(vista.toSun * STAR_RADIUS, 22'000),
                        LookFar(SCENERY_FILE_SUN, GR_TEXOP_ADD_ALPHA, SORT_LIGHTS, {{0, 0xFFFFE0B0}})});
    }
    sky.meshes.Add({MakeDome(CLOUD_RADIUS).OnBones({CLOUD_BONE}),
                    LookFar(vista.textures + VISTA_CLOUDS, GR_TEXOP_BLEND, SORT_CLOUDS)});
    VistaAddRanges(sky, vista);
    return sky;
}

void VistaListTextures(CCatalog& catalog, const Vista& vista) {
    VistaListLandTextures(catalog, vista);
    catalog.Add(vista.textures + VISTA_SKY, StrPrintf("Vistas/%sGradient", vista.name),
                [&vista] { return MakeGradient(vista); });
    catalog.Add(vista.textures + VISTA_CLOUDS, StrPrintf("Vistas/%sClouds", vista.name),
                [&vista] { return MakeClouds(vista); });
}
