#include "Sandbox/Content/Vistas/Fittings.h"

#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Props/Parts.h"
#include "Sandbox/Content/Things/Things.h"

namespace {

constexpr Stuff MARBLE = {PATTERN_ROCK, TINT_MARBLE}, PAVING = {PATTERN_MASONRY, TINT_MARBLE};
// Lamps only light vertices, so floors need many.
constexpr float FLOOR_EDGE = 40;

Mesh MakeRound(const Outline& profile, EPropPattern pattern) {
    return PieceRound(profile, 48, pattern).Changed([](MeshVertex& vertex) { vertex.form *= 2; });
}

ModelDesc MakeBrazier() {
    const float top = -FITTING_FLAMES[0].z - FITTING_COURT_HEIGHT - 12;
    CProp brazier;
    brazier.Add(
        MARBLE,
        ShapeLathe({{19, -5}, {19, 7}, {12, 12}, {9, top - 26}, {14, top - 20}, {0, top - 20}}, 8, 0.3f));
    brazier.Add({PATTERN_PLAIN, TINT_TEAL}, ShapeLathe({{11, top - 38}, {10.3f, top - 31}}, 8, 0.3f));
    brazier.Add(STUFF_GOLD, ShapeLathe({{5, top - 20},
                                        {6, top - 15},
                                        {17, top - 9},
                                        {22, top},
                                        {24, top + 1},
                                        {20, top + 1},
                                        {0, top - 4}},
                                       14));
    PartFire(brazier, At(0, 0, top + 9), 30);
    brazier.model.clouds.Add(
        {.look = LookSparks(VISTA_FILE_DOT, {{0, 0xFFFFD080}, {1.5f, 0xC0FF8030}, {3, 0x00FF4010}}),
         .desc = {.scale = 3, .acceleration = {2, 0, -3}, .lifetime = {2, 3}},
         .emitters = {{{At(0, 0, top + 12)},
                       {.period = 0.2f, .size = {0, 10}, .velocity = AXIS_UP * 26, .random = {4, 12}}}}});
    brazier.model.bones = {{}, {0, At(0, 0, top + 14), MODEL_BONE_BILLBOARD}};
    brazier.model.meshes.Add(
        {ShapeCard(150, 150).Moved(At(0, 28, top - 61)).OnBones({1}),
         LookGlow(THINGS_GLOW, {{0, 0x68FF9040}, {0.3f, 0x54FF9040}, {0.7f, 0x68FF9040}})});
    return brazier.Finish();
}

}  // namespace

ModelDesc FittingMakeDais() {
    constexpr float RADIUS = 112, TREAD = 20, RISE = 12;
    CProp dais;
    dais.groundHeight = -3 * RISE;
    dais.Add(
        STUFF_MOSAIC,
        (ShapeLathe({{RADIUS, 0}, {0, 0}}, 48).Refined(FLOOR_EDGE)).Changed([](MeshVertex& vertex) {
            vertex.uv = Coord2f{vertex.position.x, vertex.position.y} * (0.5f / RADIUS) + Coord2f{0.5f, 0.5f};
        }));
    for (int32_t step = 0; step < 3; ++step) {
        const float inner = RADIUS + TREAD * float(step), top = -RISE * float(step);
        dais.Add(PAVING,
                 MakeRound({{inner + TREAD, top - RISE - 2}, {inner + TREAD, top}, {inner - 0.2f, top}},
                           PATTERN_MASONRY));
    }
    return dais.Finish();
}

void FittingAddCourt(CSet& set) {
    constexpr float R = FITTING_COURT_RADIUS, H = FITTING_COURT_HEIGHT;
    CProp court;
    court.groundHeight = H - 80;
    court.Add({PATTERN_MASONRY, TINT_DRESSED},
              MakeRound({{R, H}, {R - 40, H}, {R - 80, H}, {R - 120, H}, {R - 160, H}}, PATTERN_MASONRY));
    court.AddMossy(PAVING,
                   MakeRound({{R + 22, H - 80}, {R + 16, H + 5}, {R, H + 5}, {R, H}}, PATTERN_MASONRY), 0.3f);
    set.Put(court.Finish());
}

void FittingAddBraziers(CSet& set) {
    const ModelDesc brazier = MakeBrazier();
    for (const Coord3f& flame : FITTING_FLAMES) {
        set.Put(brazier, At(flame.x, flame.y, FITTING_COURT_HEIGHT));
        set.AddLight({flame + AXIS_UP * 25, FITTING_FIRELIGHT, 520}, 1.1f, true);
    }
}

void FittingAddBanner(CSet& set, float bearing, float distance, float groundHeight) {
    constexpr float TOP = 235, HALF = 24, LENGTH = 110;
    const Coord3f foot = VistaPlace(bearing, distance, groundHeight);
    const float turn = VistaTurnInwards({foot.x, foot.y});
    CProp pole;
    pole.Add(STUFF_BEAM, PieceBeam(At(0, -6, -20), At(0, -6, TOP + 12), 4) +
                             PieceBeam(At(-HALF - 5, -2, TOP), At(HALF + 5, -2, TOP), 3));
    pole.Add(STUFF_GOLD, ShapeLathe({{0, TOP + 10}, {5, TOP + 17}, {0, TOP + 34}}, 6).Moved({0, -6, 0}));
    set.Put(pole.Finish(), foot, turn);

    const Mesh cloth = ShapeSurface({4, 8}, [](Coord2f at) {
                           return At(HALF * (1 - 2 * at.x), 0, TOP - LENGTH * at.y);
                       }).Mapped();
    ModelLook look = LookPainted(PROP_CLOTH_TOWN);
    look.bits = MDLEXP_MTL_TWO_SIDED;
    set.model.cloths.Add({cloth.Turned(-AXIS_UP, turn).Moved(foot), look,
                          [](const MeshVertex& vertex) { return vertex.uv.y < 0.01f ? 1.0f : 0.0f; }});
}

ModelCloudDesc FittingMakeMotes(const Coord3f& at, GrRange radii, float period, float size, uint32_t color) {
    const uint32_t lit = 0xFF000000 | color;
    return {.look = LookSparks(VISTA_FILE_DOT,
                               {{0, color}, {1, lit}, {2, 0x50000000 | color}, {3, lit}, {5, color}}),
            .desc = {.scale = size, .acceleration = AXIS_UP * (0.2f * size), .lifetime = {5, 5}},
            .emitters = {{{at}, {.period = period, .size = radii, .random = {0.4f * size, 1.6f * size}}}}};
}

void FittingAddLanterns(CSet& set, uint32_t count, float size,
                        const std::function<Coord3f(const Coord3f&)>& place) {
    constexpr uint32_t GROUPS = 3, SORT_OVER_GLAZE = 15;
    const auto firstBone = uint32_t(set.model.bones.Count());
    for (uint32_t group = 0; group < GROUPS; ++group) {
        const auto wander = [&](float phase) {
            const float radians = 2 * MATH_PI * (phase + float(group) / GROUPS);
            return At(1.2f * std::sin(radians), std::cos(radians), 0.12f * std::sin(4 * radians)) * size;
        };
        set.model.bones.Add({0});
        set.model.sequences[0].motions.Add({firstBone + group, {}, ModelKeysOf(CSet::SECONDS, 32, wander)});
    }
    Mesh lanterns;
    for (int32_t i = 0; i < int32_t(count); ++i)
        lanterns += VistaMakeCard(
                        place({NoiseHash(i, 0, count), NoiseHash(i, 1, count), NoiseHash(i, 2, count)}), size)
                        .OnBones({firstBone + uint32_t(i) % GROUPS});
    ModelLook look = LookGlow(VISTA_FILE_LANTERN);
    look.sortOrder = SORT_OVER_GLAZE;
    set.model.meshes.Add({lanterns, look});
}
