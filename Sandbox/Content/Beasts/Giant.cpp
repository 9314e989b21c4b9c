// A giant of stacked pots: a great jar for a chest, urns for limbs, and a bowl with two burning slits for a
// head.
#include "Sandbox/Content/Beasts/BeastMotions.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/Pottery.h"

namespace {

// The bones of the left limb follow those of the right.
constexpr uint32_t ARM_BONES = 2, LEG_BONES = 3;
enum EGiantBone : uint32_t {
    ROOT,
    HIPS,
    CHEST,
    HEAD,
    ARM,
    FOREARM,
    THIGH = ARM + 2 * ARM_BONES,
    SHIN,
    FOOT,
    BONES = THIGH + 2 * LEG_BONES
};

constexpr Coord3f PELVIS = At(0, 0, 52), WAIST = At(0, 0, 62), NECK = At(0, 4, 108);
constexpr Coord3f SHOULDER = At(33, 0, 99), ELBOW = At(38, 0, 70), FIST = At(39, 0, 32);
constexpr Coord3f HIP = At(13, 0, 50), KNEE = At(13, 0, 28), ANKLE = At(13, 0, 7);

// Angles are in degrees.
struct GiantArm {
    float forward = 0, out = 6, elbow = 16;
};
struct GiantPose {
    float seconds = 0;
    Coord3f move = {0, 0, -2};  // to the right, forward and up
    Attitude hips = {}, chest = {8}, head = {};
    std::array<GiantArm, 2> arms = {};  // the right one first
    std::array<Footfall, 2> feet = {};
};

GaitFrame Solve(const GiantPose& pose) {
    GaitFrame frame = {.turns = {}, .movedBone = HIPS, .move = At(pose.move.x, pose.move.y, pose.move.z)};
    frame.turns.SetCount(BONES);
    const Turn hips = frame.turns[HIPS] = pose.hips.ToTurn();
    frame.turns[CHEST] = pose.chest.ToTurn();
    frame.turns[HEAD] = pose.head.ToTurn();
    for (const uint32_t i : {0, 1}) {
        const float side = i ? -1 : 1;
        const auto [forward, out, elbow] = pose.arms[i];
        frame.turns[ARM + i * ARM_BONES] = Attitude{-forward, -side * out}.ToTurn();
        frame.turns[FOREARM + i * ARM_BONES] = Attitude{-elbow}.ToTurn();

        const Footfall& foot = pose.feet[i];
        const Coord3f top = PELVIS + frame.move + hips.Apply(Coord3f{side * HIP.x, HIP.y, HIP.z} - PELVIS);
        const auto [thigh, shin] =
            GaitReach(KNEE - HIP, ANKLE - KNEE,
                      At(side * (ANKLE.x + 3), foot.ahead, foot.lift - ANKLE.z) - top, AXIS_X);
        frame.turns[THIGH + i * LEG_BONES] = hips.Inverse() * thigh;
        frame.turns[SHIN + i * LEG_BONES] = thigh.Inverse() * shin;
        frame.turns[FOOT + i * LEG_BONES] = shin.Inverse() * Attitude{foot.pitch}.ToTurn();
    }
    return frame;
}

GiantPose Looming(float phase) {
    const float breath = GaitWave(phase, 0, 2);
    const GiantArm arm = {4 + 2 * GaitWave(phase, 0.1f, 2)};
    return {.move = {0, 0, 0.6f * breath - 2},
            .chest = {8 - 1.5f * breath},
            .head = {0, 0, 24 * GaitWave(phase, 0.25f)},
            .arms = {arm, arm}};
}

GiantPose Squaring(float phase) {
    const GiantArm arm = {16, 16, 58 + 5 * GaitWave(phase, 0.2f)};
    return {.move = {0, 0, GaitWave(phase) - 7},
            .hips = {6},
            .chest = {14},
            .head = {-14},
            .arms = {arm, arm},
            .feet = {{{0, -9}, {0, 10}}}};
}

const Stride PLOD = {
    MOVE_STROLL_SPEED, 0.85f, 0.5f, 23, {{0, 0}, {0.5f, 0}, {0.64f, -22, 7, 20}, {0.86f, 19, 7, -8}}};
const Stride LUMBER = {0.7f * MOVE_RUN_SPEED,
                       0.68f,
                       0.34f,
                       22,
                       {{0, 0}, {0.34f, 0}, {0.52f, -29, 12, 35}, {0.84f, 21, 11, -10}}};

// The whole weight shifts to each foot in turn.
GiantPose Striding(const Stride& stride, float lean, float phase) {
    const float swing = GaitWave(phase), over = GaitWave(phase, stride.stance / 2);
    return {.move = {3.5f * over, 0, 1.6f * GaitWave(phase, 0.33f, 2) - 9.5f},
            .hips = {lean / 2, -3 * over, -9 * swing},
            .chest = {lean, 8 * over, 22 * swing},
            .head = {-lean, 0, -11 * swing},
            .arms = {{{lean - 26 * swing, 10, 28}, {lean + 26 * swing, 10, 28}}},
            .feet = {GaitStep(stride, phase), GaitStep(stride, phase + 0.5f)}};
}

// Both fists come down from above the head.
TArray<GiantPose> Smashing() {
    const auto key = [](float seconds, const Coord3f& move, float bend, const GiantArm& arm) {
        GiantPose pose = BeastAt(Squaring(0), seconds);
        pose.move = move, pose.hips.bend = 0.4f * bend, pose.chest.bend = 0.6f * bend, pose.arms = {arm, arm};
        return pose;
    };
    return {Squaring(0),
            key(0.55f, {0, -6, -3}, -22, {150, 5, 45}),
            key(0.75f, {0, -5, -2}, -28, {160, 0, 60}),
            key(0.95f, {0, 10, -15}, 58, {105, -16, 10}),
            key(1.05f, {0, 11, -19}, 68, {98, -16, 8}),
            key(1.4f, {0, 9, -16}, 60, {88, -12, 16}),
            BeastAt(Squaring(0), 2)};
}

// A vertical urn between two joints. `belly` is the position of its widest part, from the upper joint.
Mesh Urn(const Coord3f& upper, const Coord3f& lower, float radius, float belly, uint32_t bone) {
    const auto ring = [&](float along, float share) {
        return LoftRing{upper + (lower - upper) * along, radius * share};
    };
    return ShapeLoft({ring(1, 0.72f), ring(0.93f, 0.75f), ring(0.9f, 0.65f), ring(belly, 1),
                      ring(0.12f, 0.62f), ring(0, 0.5f)},
                     {.section = OutlineCircle(10), .steps = 2, .creaseRadians = 1.2f})
        .OnBones({bone});
}

Mesh Ball(const Coord3f& at, float radius, uint32_t bone) {
    return ShapeBall({radius, radius, radius}, 8).Moved(at).OnBones({bone});
}

PaintTexel PaintFace(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    PaintTexel texel = PotteryPaintClay(point);
    if (point.normal.y < 0) return texel;
    const float eye = std::hypot(0.45f * (std::abs(x) - 5), z + 117 + 0.3f * std::abs(x));
    texel.Cover(PAINT_INK, PaintStep(3.2f, 1.8f, eye));
    texel.Cover(PaintMix(PAINT_LIGHT, POTTERY_EMBER, PaintStep(0.2f, 1, eye)),
                FinishInside(point, eye - 1.4f));
    texel.Cover(PAINT_INK, FinishInside(point, std::max({std::abs(x) - 5.6f, std::abs(z + 112) - 1.6f,
                                                         std::abs(std::remainder(x, 2.4f)) - 0.6f})));
    return texel;
}

}  // namespace

CSculpture GiantSculpt() {
    const Mesh jar =
        ShapeLathe(OutlineSmooth({{11, 60}, {18, 68}, {27, 84}, {29, 96}, {22, 106}, {13, 109}}, 2), 16,
                   MATH_PI)
            .Scaled({1, 0.8f, 1}) +
        ShapeTorus(13.5f, 2.4f, 14).Moved(At(0, 2.5f, 108.5f));
    const Mesh basin =
        ShapeLathe({{0, 42}, {12, 44}, {19, 52}, {18, 59}, {20.5f, 60}, {20.5f, 63}, {0, 63}}, 14)
            .Scaled({1, 0.8f, 1});
    const Mesh head = ShapeLathe({{9, 106}, {11.5f, 112}, {11.5f, 120}, {9, 124}}, 12).Moved(At(0, 5, 0));
    const Mesh lid =
        ShapeLathe(
            {{9, 121.5f}, {14, 121.5f}, {13.5f, 123.5f}, {8, 127.5f}, {2, 129}, {3.6f, 132.5f}, {0, 134}}, 12)
            .Moved(At(0, 5, 0));
    const Mesh bowl =
        ShapeLathe({{0, -1}, {14, -3}, {14.5f, -0.5f}, {12, 6}, {6, 11}, {6.5f, 13}, {0, 13}}, 12)
            .Turned(AXIS_FORWARD, -0.45f)
            .Moved(SHOULDER);

    Mesh fist = ShapeBall({10, 11.5f, 10.5f}, 10).Moved(FIST);
    for (const float y : {-7.0f, 0.0f, 7.0f})
        fist += ShapeBall({6.5f, 3.9f, 5}, 6).Moved(FIST + At(-2.5f, y, -8));
    const Mesh arm = Urn(SHOULDER, ELBOW, 9.5f, 0.5f, ARM) +
                     Urn(ELBOW, FIST + AXIS_UP * 8, 12.5f, 0.62f, FOREARM) + fist.OnBones({FOREARM});
    const Mesh foot = ShapeLathe({{0, 0}, {10.5f, 0}, {11, 3}, {8, 8}, {0, 10}}, 10)
                          .Scaled({1, 1.3f, 1})
                          .Moved(At(ANKLE.x, 3, 0));
    const Mesh leg = Urn(HIP + AXIS_UP * 3, KNEE, 10.5f, 0.45f, THIGH) + Urn(KNEE, ANKLE, 10, 0.6f, SHIN) +
                     foot.OnBones({FOOT});
    const auto arms = [](const Mesh& right) { return right + BeastsMirror(right, ARM, ARM_BONES); };
    const auto legs = [](const Mesh& right) { return right + BeastsMirror(right, THIGH, LEG_BONES); };
    return CSculpture({512, 512})
        .Add(jar.OnBones({CHEST}), PotteryGlazed(91, 96, 22))
        .Add(arms(bowl.OnBones({ARM})) + lid.OnBones({HEAD}), FinishMetal(POTTERY_GLAZE), 0.6f)
        .Add(basin.OnBones({HIPS}), PotteryGlazed(59, 61.5f, 16))
        .Add(head.OnBones({HEAD}), PaintFace, 1.8f)
        .Add(arms(arm) + legs(leg), PotteryPaintClay, 0.8f)
        .Add(arms(Ball(ELBOW, 7.6f, ARM)) + legs(Ball(KNEE, 8, THIGH)), FinishPlain(PaintRgb(0xF07820)),
             0.25f);
}

ModelDesc GiantDescribe() {
    ModelDesc giant = {.bones = {{}, {ROOT, PELVIS}, {HIPS, WAIST}, {CHEST, NECK}},
                       .cylinders = {{36, 134, 0}},
                       .geometryClass = BEASTS_OF_STONE};
    const auto addLimbs = [&](uint32_t root, std::initializer_list<Coord3f> pivots) {
        for (const float side : {1.0f, -1.0f})
            for (uint32_t parent = root; const Coord3f& pivot : pivots)
                parent = static_cast<uint32_t>(giant.bones.Add({parent, {side * pivot.x, pivot.y, pivot.z}}));
    };
    addLimbs(CHEST, {SHOULDER, ELBOW});
    addLimbs(HIPS, {HIP, KNEE, ANKLE});
    giant.points = BeastsListPoints({At(0, 0, 92), CHEST}, {At(0, 5, 118), HEAD}, {FIST, FOREARM},
                                    {{-FIST.x, FIST.y, FIST.z}, FOREARM + ARM_BONES});

    TBeastMotions<GiantPose> motions(giant, Solve, FOLEY_VOICE_GIANT);
    motions.AddCycle("stdidl", 7, Looming);
    motions.AddCycle("stdalt", 1.6f, Squaring);
    motions.AddCycle(
        "wlkfor", PLOD.seconds, [](float phase) { return Striding(PLOD, 8, phase); }, PLOD.speed);
    motions.AddCycle(
        "runfor", LUMBER.seconds, [](float phase) { return Striding(LUMBER, 16, phase); }, LUMBER.speed);
    motions.AddBlow("attack", Smashing(), 0.95f);
    GiantPose reeling = Squaring(0), sagging = reeling;
    reeling.move.y = -4, reeling.chest = {-10, 5, 10}, reeling.head = {-16, 10};
    sagging.move = {0, -14, -24}, sagging.hips.bend = -10, sagging.chest.bend = 30, sagging.head.bend = 22;
    motions.AddFalls(Squaring(0), reeling, sagging,
                     {.move = {0, -30, -37},
                      .hips = {-80},
                      .chest = {-2, 6},
                      .head = {-10, 0, 35},
                      .arms = {{{-16, 40, 8}, {-16, 22, 8}}},
                      .feet = {{{0, 12, 2, -70}, {0, 2, 1, -35}}}});
    return giant;
}
