// A crested jay, modelled with its wings spread.
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Shape/Finishes.h"

namespace {

constexpr uint32_t WING_BONES = 2;
enum EBirdBone : uint32_t { ROOT, BODY, HEAD, TAIL, LEGS, WING, WING_TIP, BONES = WING + 2 * WING_BONES };

constexpr PaintColor BLUE = PaintRgb(0x2C6CB8), NAVY = PaintRgb(0x1C2C5C), RUST = PaintRgb(0xDC7C34),
                     CREAM = PaintRgb(0xE8DCC0);
constexpr Coord3f SHOULDER = At(2.6f, 2.6f, 9.4f), WRIST = At(8.5f, 3.6f, 9.4f), HIP = At(0, -0.5f, 6);
const LoftStyle ROUND = {
    .section = OutlineCircle(10), .steps = 2, .isCapped = false, .creaseRadians = MATH_PI};
const LoftStyle THIN = {.section = OutlineCircle(4), .isCapped = false, .creaseRadians = MATH_PI};

// Rows of small round feathers.
float Scallops(Coord2f form, float size) {
    const float across = std::remainder(form.x / size + 0.5f * std::floor(form.y / size), 1.0f);
    return 0.22f - 0.45f * (form.y / size - std::floor(form.y / size)) - 0.7f * across * across;
}

PaintTexel PaintBody(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    const float up = -point.normal.z + 0.3f * (NoiseSolid({x * 2, y * 0.6f, z * 2}, 1, 1) - 0.5f);
    const PaintColor under =
        PaintMix(PaintMix(CREAM, RUST, PaintStep(-2, 1.5f, y)), CREAM, PaintStep(10, 11, -z));
    PaintTexel texel = {PaintLit(PaintMix(under, BLUE, PaintStep(0.05f, 0.25f, up)),
                                 Scallops(point.form, 0.9f) * PaintStep(6, 3, y))};
    const auto mark = [&](const PaintColor& color, float distance) {
        texel.color = PaintMix(texel.color, color, FinishInside(point, distance));
    };
    const Coord2f eye = {y - 6.5f, -z - 12.5f};
    mark(NAVY, std::max(std::abs(eye.y + 0.08f * eye.x) - 0.62f - 0.12f * eye.x, -3.2f - eye.x));
    mark(CREAM, MathLength(eye) - 0.56f);
    mark(PAINT_INK, MathLength(eye) - 0.45f);
    mark(PAINT_WHITE, MathLength(eye - Coord2f{0.12f, 0.16f}) - 0.13f);
    return texel;
}

// Barred, with a pale tip and a shaft.
PaintTexel PaintFeather(const SurfacePoint& point) {
    const float aside = std::abs(2 * point.fraction.x - 1), along = point.fraction.y + 0.05f * aside;
    PaintColor color =
        PaintMix(BLUE, NAVY,
                 std::max(0.6f * PaintStep(0.3f, 0.8f, std::sin(along * 30)), PaintStep(0.6f, 0.75f, along)));
    color = PaintMix(color, CREAM, PaintStep(0.86f, 0.9f, along));
    return {PaintLit(color, 0.35f * PaintStep(0.2f, 0, aside) - 0.4f * PaintStep(0.6f, 1, aside))};
}

// A flat feather. 0 degrees is backwards, and 90 to the right.
Mesh Feather(const Coord3f& root, float degrees, float length, float width) {
    return ShapeSurface({2, 3},
                        [&](Coord2f at) {
                            const float along = CurveValue({{0, 0}, {0.66f, 0.88f}, {1, 1}}, at.y),
                                        side = 1 - 2 * at.x;
                            const float half =
                                width * CurveValue({{0, 0.6f}, {0.33f, 1}, {0.66f, 0.85f}, {1, 0.15f}}, at.y);
                            return At(side * half, -length * along, 0.14f * side - 0.5f * along * along);
                        })
        .InsideOut()
        .Turned(AXIS_UP, -degrees * TURN_DEGREE)
        .Moved(root);
}

Mesh WingFeathers() {
    Mesh wing;
    for (float i = 0; i < 5; ++i)
        wing += Feather(PaintMix(SHOULDER, WRIST, i / 4), 4 + 7 * i, 5.6f + 0.3f * i, 1).OnBones({WING});
    for (float i = 0; i < 6; ++i)
        wing += Feather(WRIST + At(0.4f + 0.45f * i, 0, 0), 42 + 9.5f * i,
                        7.4f + 1.9f * std::sqrt(i) - 0.3f * i, 0.95f)
                    .OnBones({WING_TIP});
    return wing;
}

struct BirdPose {
    float lift = 0, pitch = 0;  // angles are in degrees
    Attitude head = {};
    float tail = 0;
    float raise = 0, tip = 0, sweep = 0;  // of the wings
    float flying = 1;                     // 0: wings folded, and legs down
};

GaitFrame Solve(const BirdPose& pose) {
    GaitFrame frame = {.turns = {}, .movedBone = BODY, .move = AXIS_UP * pose.lift};
    frame.turns.SetCount(BONES);
    frame.turns[BODY] = Attitude{pose.pitch}.ToTurn();
    frame.turns[HEAD] = frame.turns[BODY].Inverse() * pose.head.ToTurn();
    frame.turns[TAIL] = Attitude{pose.tail}.ToTurn();
    frame.turns[LEGS] = Attitude{PaintMix(-pose.pitch, 80, pose.flying)}.ToTurn();
    const float folded = 1 - pose.flying;
    for (const uint32_t wing : {WING + 0u, WING + WING_BONES}) {
        const float side = wing == WING ? 1 : -1;
        frame.turns[wing] =
            Attitude{62 * folded, -side * pose.raise, side * (pose.sweep + 88 * folded)}.ToTurn();
        frame.turns[wing + 1] = Attitude{0, -side * pose.tip, side * (pose.sweep - 12 * folded)}.ToTurn();
    }
    return frame;
}

// The bird holds still, and then suddenly looks somewhere else.
BirdPose Perching(float phase) {
    const float look =
        CurveValue({{0.2f, 0}, {0.23f, 45}, {0.45f, 45}, {0.49f, -35}, {0.75f, -35}, {0.78f, 0}}, phase);
    return {.pitch = -20 + GaitWave(phase, 0, 4),
            .head = {0, 0.25f * look, look},
            .tail = CurveValue({{0.58f, 14}, {0.6f, 38}, {0.68f, 14}}, phase),
            .flying = 0};
}

// The wing tips trail behind the beat, and the body rises when the wings push down.
BirdPose Flapping(float phase) {
    return {.lift = 8 + GaitWave(phase, 0.5f),
            .pitch = 6 + 3 * GaitWave(phase, 0.1f),
            .tail = 7 * GaitWave(phase, 0.35f),
            .raise = 10 + 42 * GaitWave(phase),
            .tip = 30 * GaitWave(phase, 0.2f) - 8,
            .sweep = 4 + 12 * GaitWave(phase, 0.75f)};
}

BirdPose Gliding(float phase) {
    return {.lift = 8 + 0.6f * GaitWave(phase),
            .pitch = 6,
            .head = {8, 0, 14 * GaitWave(phase, 0.25f)},
            .raise = 12 + 3 * GaitWave(phase, 0, 2),
            .tip = 3 * GaitWave(phase, 0.1f, 2) - 12};
}

}  // namespace

CSculpture BirdSculpt() {
    const Mesh body = ShapeLoft({{At(0, -7.5f, 8.4f), {1.1f, 0.4f}, {TAIL}},
                                 {At(0, -3.5f, 7.9f), {2.5f, 2.2f}, {BODY}},
                                 {At(0, 0.5f, 8), {3.3f, 3.3f}, {BODY}},
                                 {At(0, 3.8f, 9.8f), {2.7f, 2.8f}, {BODY, HEAD}},
                                 {At(0, 5.7f, 12), {2.25f, 2.3f}, {HEAD}},
                                 {At(0, 7.5f, 12.4f), {1.5f, 1.5f}, {HEAD}},
                                 {At(0, 8.4f, 12.3f), 0, {HEAD}}},
                                ROUND);
    const Mesh beak = ShapeLoft(
        {{At(0, 7.8f, 12.3f), {0.85f, 0.8f}}, {At(0, 9.5f, 12.25f), 0.5f}, {At(0, 11, 11.8f), 0}}, THIN);
    Mesh crest, tail;
    for (float i = 0; i < 3; ++i)
        crest += ShapeLoft({{At(0, 6.8f - i, 13.2f), 0.5f},
                            {At(0, 4.8f - i, 14.6f - 0.6f * i), 0.7f},
                            {At(0, 2.6f - 0.7f * i, 16.4f - 1.4f * i), 0}},
                           THIN);
    for (float i = -2; i <= 2; ++i)
        tail += Feather({}, 7 * i, 12 - 1.3f * std::abs(i), 1)
                    .Turned(AXIS_FORWARD, -0.28f * i)
                    .Moved(At(0.3f * i, -5.5f, 8.9f));

    const Coord3f foot = At(1.3f, 0, 0.25f);
    Mesh leg = ShapeLoft({{HIP + At(1.3f, 0, 0), 0.7f}, {At(1.3f, -1.2f, 3.2f), 0.28f}, {foot, 0.25f}}, THIN);
    for (const float radians : {-0.6f, 0.0f, 0.6f, MATH_PI})
        leg +=
            ShapeLoft({{foot, 0.27f}, {foot + TurnAbout(AXIS_UP, radians).Apply(At(0, 2, -0.2f)), 0}}, THIN);

    const Mesh coverts = ShapeLoft({{SHOULDER + At(-1.5f, -1.4f, 0.1f), {2, 0.8f}, {BODY}},
                                    {SHOULDER + At(2, -0.9f, 0.2f), {2.1f, 0.6f}, {WING}},
                                    {WRIST + At(0, -0.9f, 0.2f), {1.9f, 0.5f}, {WING, WING_TIP}},
                                    {WRIST + At(5.5f, 0, 0.1f), 0, {WING_TIP}}},
                                   {.section = OutlineCircle(6),
                                    .steps = 2,
                                    .across = AXIS_FORWARD,
                                    .isCapped = false,
                                    .creaseRadians = MATH_PI});
    const auto both = [](const Mesh& right) { return right + BeastsMirror(right, WING, WING_BONES); };
    CSculpture bird({256, 256});
    bird.Add(body, PaintBody, 1.7f).Add(both(WingFeathers()) + tail.OnBones({TAIL}), PaintFeather, 0.8f);
    bird.Add(both(coverts), [](const SurfacePoint& point) {
        return PaintTexel{PaintLit(BLUE, 0.15f + Scallops({point.form.y, point.form.x}, 1.1f))};
    });
    bird.Add(crest.OnBones({HEAD}), FinishPlain(BLUE), 0.5f)
        .Add(beak.OnBones({HEAD}), FinishPlain(PAINT_GOLD), 0.5f);
    return bird.Add(both(leg.OnBones({LEGS})), FinishPlain(PAINT_LEATHER), 0.4f);
}

ModelDesc BirdDescribe() {
    ModelDesc bird = {.bones = {{}, {ROOT, HIP}, {BODY, At(0, 4, 10)}, {BODY, At(0, -5, 8.4f)}, {BODY, HIP}},
                      .points = {{GAIT_POINT_BODY, {At(0, 0, 7)}}, {GAIT_POINT_HEAD, {At(0, 6, 12), HEAD}}}};
    for (const float side : {1.0f, -1.0f})
        for (uint32_t parent = BODY; const Coord3f& pivot : {SHOULDER, WRIST})
            parent = static_cast<uint32_t>(bird.bones.Add({parent, {side * pivot.x, pivot.y, pivot.z}}));
    const auto add = [&](const char* name, float seconds, BirdPose (*poseAt)(float)) {
        bird.sequences.Add(
            GaitRecord({GaitSequenceId(name), seconds}, [&](float phase) { return Solve(poseAt(phase)); }));
    };
    add("runfor", 0.36f, Flapping), add("wlkfor", 3, Gliding), add("stdidl", 4, Perching);
    // The feathers of a folded wing slide over each other.
    for (const uint32_t wing : {WING + 0u, WING + WING_BONES})
        bird.sequences.Top().motions[wing].scales = {{0, {0.8f, 0.62f, 1}}};
    return bird;
}
