// The chest, the lever and the catapult. Each has one moving part. The resting sequence is the movement back
// after use; the views show only its end unless the gadget was open.
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Rules/Creatures.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

enum EBone : uint32_t { BASE, MOVING, LOAD };
constexpr PaintColor OAK = PaintRgb(0x7C5430), IRON = PaintRgb(0x4C525C), GLAZE = PaintRgb(0x2484A0);

// The moving part turns about x. `angles` has pairs of seconds and degrees.
ModelSequenceDesc Swing(uint32_t id, const TArray<Coord2f>& angles) {
    const float seconds = angles.Top().x;
    const auto turnAt = [&](float phase) {
        return TurnAbout(AXIS_X, CurveAt(angles, phase * seconds, CURVE_EASED).y * TURN_DEGREE);
    };
    return {id, seconds, {{MOVING, ModelKeysOf(seconds, uint32_t(30 * seconds), turnAt)}}};
}

ModelDesc DescribeHinged(const Coord3f& hinge, float degrees, EFoley sound, const ModelCylinder& cylinder) {
    ModelSequenceDesc opening = Swing(
        AV_SEQUENCE_GADGET_ACTIVATE,
        {{0, 0}, {0.2f, 0.08f * degrees}, {0.65f, 1.06f * degrees}, {0.8f, 0.96f * degrees}, {1, degrees}});
    opening.actionPoints = {{AV_EVENT_STRIKE, 0.55f}};
    opening.sounds = {{FoleyGetFile(sound)}};
    return {.bones = {{}, {BASE, hinge}},
            .sequences = {Swing(AV_SEQUENCE_GADGET_IDLE,
                                {{0, degrees}, {0.5f, 0}, {0.6f, 0.04f * degrees}, {0.7f, 0}}),
                          opening},
            .cylinders = {cylinder}};
}

Mesh Both(const Mesh& right) { return right + right.Mirrored(); }

// A square beam, with the grain along its length.
Mesh Beam(const Coord3f& from, const Coord3f& to, float half) {
    return ShapeLoft({{from, half}, {to, half}}, {.section = OutlineCircle(8, 8),
                                                  .across = from.x == to.x ? AXIS_X : AXIS_FORWARD,
                                                  .creaseRadians = 0.5f});
}
Mesh Roller(const Coord3f& right, float radius) {
    return ShapeLoft({{{-right.x, right.y, right.z}, radius}, {right, radius}},
                     {.section = OutlineCircle(10), .across = AXIS_FORWARD});
}

constexpr float CHEST_RIM = 21, CHEST_HALF_DEPTH = 14;

CSculpture SculptChest() {
    const auto vault = [](float radius, float length) {
        Outline arc;
        for (float i = 0; i <= 8; ++i)
            arc.Add(
                {radius * std::cos(MATH_PI * i / 8), CHEST_RIM + 0.8f * radius * std::sin(MATH_PI * i / 8)});
        return ShapeExtrude(arc, length, 0.4f).Turned(AXIS_UP, MATH_PI / 2).OnBones({MOVING});
    };
    const Mesh walls = Both(ShapeBox({2.5f, 27, CHEST_RIM - 2}).Moved(At(20.5f, 0, 2))) +
                       ShapeBox({43, 2.5f, CHEST_RIM - 2}).Moved(At(0, 12.4f, 2)).Around(AXIS_UP, 2);
    // The lid's straps end slightly above its underside, since two surfaces in one plane would flicker.
    const Mesh straps =
        Both((vault(CHEST_HALF_DEPTH + 0.8f, 4).Moved(At(0, 0, 0.4f)) +
              ShapeBox({4, 1.4f, CHEST_RIM}, 0.3f).Moved(At(0, 14, 0)).Around(AXIS_UP, 2))
                 .Moved(At(13, 0, 0))) +
        Both(ShapeBox({4.5f, 4.5f, CHEST_RIM}, 0.7f).Moved(At(20.5f, 12.5f, 0))).Around(AXIS_UP, 2) +
        ShapeBox({45, 29, 3}, 0.6f).Moved(At(0, 0, 1));
    const auto lozenge = [](float half, float y) {
        return ShapeExtrude(OutlineMirrored({{0, -half}, {half, 0}, {0, half}}), 1.6f, 0.5f)
            .Moved(At(0, y, 19))
            .OnBones({MOVING});
    };
    const Finish planks = [wood = FinishWood(OAK, 0.7f, 5.4f)](SurfacePoint point) {
        point.form = {point.position.z + point.position.y * (point.position.z < -CHEST_RIM),
                      point.position.x + point.position.y};
        return wood(point);
    };
    return CSculpture({256, 256})
        .Add(walls + vault(CHEST_HALF_DEPTH, 44), planks)
        .Add(straps + lozenge(5.6f, 14.6f), FinishMetal(PAINT_BRASS * 0.68f), 0.6f)
        .Add(lozenge(3.2f, 15.5f), FinishGem(GLAZE))
        .Add(ShapeBox({39, 23, 12}).Moved(At(0, 0, 2)), FinishPlain(PaintRgb(0x701C28)), 0.3f);
}

constexpr Coord3f LEVER_AXLE = At(0, 0, 20);

CSculpture SculptLever() {
    const auto leaning = [](const Mesh& mesh) {
        return mesh.Turned(AXIS_X, -0.6f).Moved(LEVER_AXLE).OnBones({MOVING});
    };
    Outline cog;
    for (uint32_t i = 0; const Coord2f& point : OutlineCircle(40)) cog.Add(point * (i++ / 2 % 2 ? 8 : 10));
    const Mesh cheek = ShapeExtrude(OutlineMirrored({{11, 11}, {5, 23}, {0, 25.5f}}), 2, 0.5f)
                           .Turned(AXIS_UP, MATH_PI / 2)
                           .Moved(At(6, 0, 0));
    return CSculpture({256, 256})
        .Add(ShapeBox({30, 36, 6}, 1.2f) + ShapeBox({22, 28, 7}, 1.2f).Moved(At(0, 0, 5)),
             FinishStone(PAINT_STONE, 12, 0.2f), 0.7f)
        .Add(Both(cheek) + Roller(LEVER_AXLE + At(9, 0, 0), 2), FinishMetal(IRON))
        .Add(leaning(ShapeExtrude(cog, 5, 0.3f).Turned(AXIS_UP, MATH_PI / 2) +
                     ShapeBall({3.4f, 3.4f, 3.4f}, 8).Moved(At(0, 0, 46))),
             FinishMetal(PAINT_BRASS * 0.68f), 0.7f)
        .Add(leaning(Beam({}, At(0, 0, 34), 1.7f)), FinishWood(OAK))
        .Add(leaning(ShapeLathe({{2.3f, 32}, {2.3f, 44}}, 8)), FinishWrapped(PAINT_RED, 2));
}

constexpr Coord3f CATAPULT_SKEIN = At(0, 8, 24), CATAPULT_CUP = At(0, -86, 44);
constexpr float CATAPULT_THROW_DEGREES = 72;

CSculpture SculptCatapult() {
    Mesh frame = Both(Beam(At(28, -75, 20), At(28, 68, 20), 5) + Beam(At(28, 20, 20), At(28, 20, 88), 4.4f) +
                      Beam(At(28, 62, 22), At(28, 22, 74), 3.4f));
    for (const Coord3f& end : {At(36, -68, 20), At(36, 60, 20), At(38, 20, 80)})
        frame += Beam({-end.x, end.y, end.z}, end, 4.4f);
    Mesh wheels, iron = Roller(At(40, -50, 29), 1.6f);
    for (const float y : {-48.0f, 44.0f}) {
        const auto placed = [&](const Mesh& mesh) {
            return Both(mesh.Turned(AXIS_FORWARD, MATH_PI / 2).Moved(At(38, y, 18)));
        };
        wheels += placed(ShapeLathe({{0, -2.4f}, {17, -2.4f}, {17, 2.4f}, {0, 2.4f}}, 14));
        iron += placed(ShapeLathe({{16, -3}, {18, -3}, {18, 3}, {16, 3}}, 14) +
                       ShapeLathe({{0, -6}, {4.5f, -4}, {4.5f, 4}, {0, 6}}, 8));
    }
    const Mesh cup =
        ShapeLathe({{0, -7}, {9, -5}, {14, 4}, {12, 4}, {8, -2}, {0, -3}}, 12).Moved(CATAPULT_CUP);
    return CSculpture({512, 512})
        .Add(frame + Beam(CATAPULT_SKEIN + At(0, 8, -1), CATAPULT_CUP + At(0, 6, -7), 3.8f).OnBones({MOVING}),
             FinishWood(OAK, 1))
        .Add(
            wheels,
            [wood = FinishWood(PaintLit(OAK, -0.2f), 1, 9)](SurfacePoint point) {
                point.form = {point.position.y, point.position.z};
                return wood(point);
            },
            0.7f)
        .Add(iron + cup.OnBones({MOVING}), FinishMetal(IRON), 0.6f)
        .Add(Roller(CATAPULT_SKEIN + At(24, 0, 0), 8) + Roller(At(16, -50, 29), 5),
             FinishWrapped(PaintRgb(0xB89C64), 3))
        .Add(Roller(At(13, 20, 80), 7), FinishWrapped(PAINT_RED, 6))
        .Add(ShapeBall({11, 11, 11}, 10).Roughened(8, 1.3f).Moved(CATAPULT_CUP + AXIS_UP * 8).OnBones({LOAD}),
             FinishStone(PAINT_STONE, 10));
}

// The arm hits its cushion, shakes, and is wound back. Then there is a new stone in the cup.
ModelDesc DescribeCatapult() {
    constexpr float TOP = CATAPULT_THROW_DEGREES, LOOSE = 0.5f, LOADED = 5.4f;
    constexpr Coord3f WHOLE = {1, 1, 1}, GONE = {0.01f, 0.01f, 0.01f};
    ModelSequenceDesc launch = Swing(AV_SEQUENCE_GADGET_LAUNCH, {{0, 0},
                                                                 {0.3f, -3},
                                                                 {LOOSE, TOP},
                                                                 {0.65f, TOP - 12},
                                                                 {0.8f, TOP},
                                                                 {0.95f, TOP - 4},
                                                                 {1.1f, TOP},
                                                                 {2.2f, TOP},
                                                                 {5.2f, 0},
                                                                 {5.7f, 0}});
    launch.motions.Add(
        {.bone = LOAD,
         .scales = {
             {0, WHOLE}, {LOOSE - 0.02f, WHOLE}, {LOOSE, GONE}, {LOADED, GONE}, {LOADED + 0.2f, WHOLE}}});
    launch.actionPoints = {{AV_EVENT_STRIKE, LOOSE}};
    launch.sounds = {{FoleyGetFile(FOLEY_RATCHET)},
                     {FoleyGetFile(FOLEY_SWING), 0.3f},
                     {FoleyGetFile(FOLEY_RATCHET), 2.6f},
                     {FoleyGetFile(FOLEY_CREAK), 3.9f}};
    return {.bones = {{}, {BASE, CATAPULT_SKEIN}, {MOVING, CATAPULT_CUP}},
            .points = {{AV_POINT_GADGET_MISSILE,
                        {CATAPULT_SKEIN +
                         TurnAbout(AXIS_X, TOP * TURN_DEGREE).Apply(CATAPULT_CUP - CATAPULT_SKEIN)}}},
            .sequences = {{AV_SEQUENCE_GADGET_IDLE}, launch},
            .cylinders = {{85, 110, 0}}};
}

}  // namespace

void GadgetsListFiles(CCatalog& catalog) {
    const auto add = [&](EGadget gadget, const std::string& name, CSculpture (*sculpt)(),
                         ModelDesc (*describe)()) {
        const FileId file = GadgetGetModelFile(gadget);
        catalog.Add(file, "Gadgets/" + name, [=] {
            ModelDesc model = describe();
            model.meshes.Add({sculpt().GetMesh(), LookPainted(file + 1)});
            return ModelWrite(model);
        });
        catalog.Add(file + 1, "Gadgets/" + name + "Texture", [=] {
            return TextureFileMake(sculpt().Bake({.occlusion = 0.6f}).Finish(), GR_FORMAT_DXT1);
        });
    };
    add(GADGET_CHEST, "Chest", SculptChest, [] {
        return DescribeHinged(At(0, -CHEST_HALF_DEPTH, CHEST_RIM), -105, FOLEY_CREAK, {27, 40, 0});
    });
    add(GADGET_LEVER, "Lever", SculptLever, [] {
        return DescribeHinged(LEVER_AXLE, 70, FOLEY_RATCHET, {24, 64, 0});
    });
    add(GADGET_CATAPULT, "Catapult", SculptCatapult, DescribeCatapult);
}
