// The scenes before the game: the small files that they share, and the list of scenes.
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Props/Parts.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Content/Vistas/Fittings.h"

namespace {

// Calls paint(position from −1 to 1).
template <class Painter>
ByteArray MakeSprite(uint32_t side, Painter&& paint) {
    CCanvas canvas({side, side});
    canvas.Fill([&](Coord2f uv) { return paint(uv * 2 - Coord2f{1, 1}); });
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

PaintTexel PaintGrain(Coord2f at) {
    return {PAINT_WHITE * (0.33f + 0.34f * NoiseLayered(at * 0.5f + Coord2f{0.5f, 0.5f}, {12, 12}, 7, 4))};
}

PaintTexel PaintDot(Coord2f at) {
    return {PAINT_WHITE, std::exp(-6 * MathLengthSq(at)) * PaintStep(1, 0.7f, MathLength(at))};
}

PaintTexel PaintMoon(Coord2f at) {
    constexpr float RADIUS = 0.36f;
    const float out = MathLength(at) / RADIUS;
    const float seas = PaintStep(-0.1f, 0.3f, NoiseFieldLayered(at * 3.6f, 12, 5, 0.5f));
    const PaintColor face =
        PaintMix(PaintRgb(0xE4DCC4), PaintRgb(0x949CB0), 0.5f * seas + 0.25f * PaintStep(0.7f, 1, out));
    const float disc = PaintStep(1.01f, 0.98f, out);
    return {PaintMix(PaintRgb(0xA0B0D0), face, disc),
            std::max(disc, 0.45f * std::exp(2.2f * (1 - out)) * PaintStep(1, 0.6f, MathLength(at)))};
}

// A paper lantern, narrower at the bottom, where the flame is.
PaintTexel PaintLantern(Coord2f at) {
    const float paper = PaintStep(
        0.03f, -0.03f, SdfBox({-0.17f, -0.25f, 0.17f, 0.25f}, 0.11f)({at.x * (1 + 0.6f * at.y), at.y}));
    return {PaintMix(PaintRgb(0xFF7828), PaintRgb(0xFFE8A8), paper * PaintStep(-0.35f, 0.25f, at.y)),
            std::max(paper, 0.55f * std::exp(-3.2f * MathLength(at)) * PaintStep(1, 0.6f, MathLength(at)))};
}

// Grass, and next to it grass with flowers.
ByteArray MakeTufts() {
    constexpr PaintColor GREEN = PaintRgb(0x486C34);
    CCanvas canvas({256, 128}, {2, 1});
    canvas.Fill([&](Coord2f) { return PaintTexel{GREEN, 0}; });
    for (uint32_t cell = 0; cell < 2; ++cell)
        for (int32_t blade = 0; blade < 24; ++blade) {
            const auto chance = [&](int32_t what) { return NoiseHash(blade, what, cell); };
            const float root = chance(0) - 0.5f, length = 0.9f + 0.9f * chance(1),
                        lean = 0.6f * root + 0.3f * chance(2) - 0.15f;
            CBrush brush = canvas.Brush(cell);
            brush.Each([&](Coord2f at, PaintTexel& texel) {
                const float up = (1 - at.y) / length;
                if (up < 1 && std::abs(at.x - root - lean * up * up) < 0.055f * (1.15f - up))
                    texel = {GREEN * (0.55f + 0.6f * up + 0.25f * chance(3))};
            });
            if (cell && blade % 4 == 0)
                brush.Mark(
                    SdfPlaced(SdfGrown(SdfStar(5, 0.8f, 0.4f), 0.25f), {root + lean, 1.05f - length}, 0.1f),
                    PaintRgb(blade % 8 ? 0xB8B4A8 : 0x8078C0));
        }
    return TextureFileMakeCutOut(canvas.Finish(), GR_FORMAT_DXT5);
}

// The soft shadow at a character's feet.
ModelDesc DescribeShadow() {
    ModelLook look = LookGlow(VISTA_FILE_DOT, {{0, 0xC8080810}});
    look.layers[0].op = GR_TEXOP_BLEND;
    return {.meshes = {{PieceDisc(34, 0.5f), look}}};
}

// A rotating ring of light around the character's feet.
ByteArray MakeRing() {
    constexpr float SECONDS = 60;
    ModelDesc ring = DescribeShadow();
    ring.bones.Add({0});
    const auto turn = [](float phase) { return TurnAbout(AXIS_UP, 2 * MATH_PI * phase); };
    ring.sequences = {{.seconds = SECONDS, .motions = {{1, ModelKeysOf(SECONDS, 12, turn)}}}};
    ring.meshes.Add({PieceDisc(40, 0.9f).OnBones({1}),
                     LookGlow(THINGS_RUNES, {{0, 0x40FFC070}, {2, 0x78FFC070}, {4, 0x40FFC070}})});
    return ModelWrite(ring);
}

// Shimmering air above the left brazier's flame. It removes the bloom of what is behind it, which would look
// like a blot in front of the bright sky behind the right brazier.
ByteArray MakeHeat(float height, float radius) {
    CProp air;
    PartHeat(air, FITTING_FLAMES[0] + AXIS_UP * height, {radius, radius, 1.4f * radius});
    return ModelWrite(air.model);
}

// A bird with a span of 60 units, and the circles in which ten of them fly.
ByteArray MakeFlock(EPropTint tint) {
    enum EBone : uint32_t { BODY, LEFT, LEFT_TIP, RIGHT, RIGHT_TIP };
    constexpr float FLAP_SECONDS = 2.6f, FLIGHT_SECONDS = 120;
    ModelDesc bird = {
        .bones = {{}, {BODY, {2, 0, 0}}, {LEFT, {15, 0, 0}}, {BODY, {-2, 0, 0}}, {RIGHT, {-15, 0, 0}}}};
    const auto makeWing = [](uint32_t arm, uint32_t tip) {
        return ShapeLoft({{At(1, 1, 0), {5, 0.8f}, {BODY}},
                          {At(15, 4, 3), {4.5f, 0.6f}, {arm}},
                          {At(32, -5, 1), 0, {tip}}},
                         {.section = OutlineCircle(4), .across = AXIS_FORWARD});
    };
    const Mesh body = ShapeLoft({{At(0, -16, 0), {4, 0.3f}},
                                 {At(0, -8, 0), 1.5f},
                                 {At(0, 2, 0), 3},
                                 {At(0, 9, 1), 1.9f},
                                 {At(0, 15, 0), 0}},
                                {.section = OutlineCircle(5)});
    const Mesh whole = body + makeWing(LEFT, LEFT_TIP) + makeWing(RIGHT, RIGHT_TIP).Mirrored();
    bird.meshes.Add({whole.Changed([&](MeshVertex& vertex) {
                         vertex.normal = AXIS_UP;
                         vertex.secondUv = StuffGetPaletteUv(tint, 1);
                     }),
                     StuffGetLook(PATTERN_PLAIN)});

    // Three beats, and then a glide.
    const auto beat = [](uint32_t bone, float radians, float lag) {
        return ModelMotion{
            bone, ModelKeysOf(FLAP_SECONDS, 40, [=](float phase) {
                const float strength = PaintStep(0, 0.06f, phase) * PaintStep(0.65f, 0.5f, phase);
                return TurnAbout(AXIS_FORWARD, radians * strength * std::sin(10 * MATH_PI * phase - lag));
            })};
    };
    bird.sequences.Add(
        {PRE_SEQUENCE_FLAP,
         FLAP_SECONDS,
         {beat(LEFT, 0.65f, 0), beat(LEFT_TIP, 0.5f, 1), beat(RIGHT, -0.65f, 0), beat(RIGHT_TIP, -0.5f, 1)}});

    ModelSequenceDesc flight = {PRE_SEQUENCE_FLIGHT, FLIGHT_SECONDS};
    for (int32_t i = 0; i < int32_t(PRE_BIRDS); ++i) {
        const auto chance = [&](int32_t what) { return NoiseHash(i, what, 4); };
        const bool isAhead = i < 7;
        const Coord3f pivot =
            VistaPlace(isAhead ? 50 * chance(0) - 20 : 120 + 120 * chance(0), 1150, 330 + 330 * chance(1));
        const auto bone = uint32_t(bird.bones.Add({BODY, pivot}));
        bird.points.Add({isAhead ? PRE_POINT_MOVING : PRE_POINT_MORE_MOVING,
                         {pivot + AXIS_X * (380 + 300 * chance(2)), bone}});
        const float rounds = float(4 + i % 2), start = chance(3);
        flight.motions.Add({bone, ModelKeysOf(FLIGHT_SECONDS, 80, [&](float phase) {
                                return TurnAbout(-AXIS_UP, 2 * MATH_PI * (start + rounds * phase));
                            })});
    }
    bird.sequences.Add(std::move(flight));
    return ModelWrite(bird);
}

}  // namespace

void VistasListFiles(CCatalog& catalog) {
    catalog.Add(VISTA_FILE_GRAIN, "Vistas/Grain", [] { return MakeSprite(256, PaintGrain); });
    catalog.Add(VISTA_FILE_DOT, "Vistas/Dot", [] { return MakeSprite(64, PaintDot); });
    catalog.Add(VISTA_FILE_MOON, "Vistas/Moon", [] { return MakeSprite(512, PaintMoon); });
    catalog.Add(VISTA_FILE_LANTERN, "Vistas/Lantern", [] { return MakeSprite(64, PaintLantern); });
    catalog.Add(VISTA_FILE_TUFT, "Vistas/Tufts", MakeTufts);
    for (const auto& [file, name, same] :
         {std::tuple{PRE_FILE_WATER_PATTERN, "Vistas/WaterPattern", SCENERY_FILE_WATER_PATTERN},
          {PRE_FILE_WATER_RIPPLES, "Vistas/Ripples", SCENERY_FILE_RIPPLES}})
        catalog.Add(file, name, [&catalog, same = same] { return *catalog.Read(same); });

    catalog.Add(PRE_FILE_PLATFORM, "Vistas/Dais", [] { return ModelWrite(FittingMakeDais()); });
    catalog.Add(PRE_FILE_2_COMPANION, "Vistas/Shadow", [] { return ModelWrite(DescribeShadow()); });
    catalog.Add(PRE_FILE_COMPANION, "Vistas/Ring", MakeRing);
    catalog.Add(PRE_FILE_OVERLAY, "Vistas/Heat", [] { return MakeHeat(38, 10); });
    catalog.Add(PRE_FILE_3_OVERLAY, "Vistas/HighHeat", [] { return MakeHeat(58, 7); });
    catalog.Add(PRE_FILE_1_FLOCK, "Vistas/Choughs", [] { return MakeFlock(TINT_IRON); });
    catalog.Add(PRE_FILE_FLOCK, "Vistas/Gulls", [] { return MakeFlock(TINT_WHITE); });

    PastureListFiles(catalog);
    LagoonListFiles(catalog);
    HarbourListFiles(catalog);
    TerraceListFiles(catalog);
}
