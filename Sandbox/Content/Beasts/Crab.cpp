// A crab that lives in a little brick kiln, and spits embers from its stoke hole.
#include "Sandbox/Content/Beasts/BeastMotions.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/Pottery.h"
#include "Sandbox/Content/Spells/Tints.h"

namespace {

// The bones of the left side follow those of the right.
constexpr uint32_t LEGS = 3, SIDE_BONES = 2 + LEGS;
enum ECrabBone : uint32_t { ROOT, SHELL, CLAW, THUMB, LEG, BONES = CLAW + 2 * SIDE_BONES };

constexpr Coord3f MIDDLE = At(0, 0, 14), SHOULDER = At(10, 12, 12), KNUCKLE = At(15, 30, 15.5f),
                  MOUTH = At(0, 18, 18), CHIMNEY = At(0, -2, 46);
constexpr float HIP = 13, LEG_REACH = 23, RUN_SPEED = 0.6f * MOVE_RUN_SPEED;

Turn GetLegHeading(uint32_t leg) { return TurnAbout(AXIS_UP, (34 * float(leg) - 16) * TURN_DEGREE); }

PaintTexel PaintBricks(const SurfacePoint& point) {
    const auto [x, y, z] = point.position;
    const float courses = point.form.y / 4.2f, course = std::floor(courses),
                bricks = 13 * point.fraction.x + 0.5f * course;
    const float joint = std::max(PaintStep(0.17f, 0.08f, courses - course),
                                 PaintStep(0.08f, 0.04f, bricks - std::floor(bricks)));
    PaintTexel texel = {PaintLit(POTTERY_CLAY, 0.55f * NoiseHash(int32_t(bricks), int32_t(course), 2) -
                                                   0.35f + 0.25f * (courses - course))};
    texel.Cover(
        PaintMix(PAINT_INK, POTTERY_EMBER, PaintStep(0.4f, 0.65f, NoiseSolid(point.position * 0.1f, 4, 1))),
        joint);
    texel.Cover(PAINT_INK, 0.75f * PaintStep(34, 46, -z));
    const float hole = y > 0 ? std::hypot(x, std::max(-z - 17, 0.0f)) : 99;
    texel.Cover(PAINT_INK, FinishInside(point, hole - 7.4f));
    texel.Cover(PaintMix(PAINT_LIGHT, PaintRgb(0xF04810), PaintStep(0, 6, std::hypot(x, z + 15))),
                FinishInside(point, hole - 5.8f));
    return texel;
}

// Slate blue, and orange at the tips.
PaintTexel PaintChitin(const SurfacePoint& point) {
    const PaintColor color =
        PaintMix(PaintRgb(0x3C5468), PaintRgb(0xE07830), PaintStep(0.62f, 0.95f, point.fraction.y));
    return {PaintLit(color, 0.3f * -point.normal.z +
                                0.5f * PaintStep(0.62f, 0.72f, NoiseSolid(point.position * 0.7f, 2, 1)))};
}

// Angles are in degrees.
struct CrabPose {
    float seconds = 0;
    Coord3f move = {};  // to the right, forward and up
    Attitude shell = {};
    float raise = 0, spread = 0, pinch = 0;  // of the claws
    float curl = 0;                          // of the legs, under the body
    std::array<Coord2f, 2> tripods = {};     // forward and upward swing of each tripod
};

GaitFrame Solve(const CrabPose& pose) {
    GaitFrame frame = {.turns = {}, .movedBone = SHELL, .move = At(pose.move.x, pose.move.y, pose.move.z)};
    frame.turns.SetCount(BONES);
    const Turn shell = frame.turns[SHELL] = pose.shell.ToTurn();
    for (const uint32_t first : {0u, SIDE_BONES}) {
        const float side = first ? -1 : 1;
        frame.turns[CLAW + first] = Attitude{-pose.raise, 0, side * pose.spread}.ToTurn();
        frame.turns[THUMB + first] = Attitude{-pose.pinch}.ToTurn();
        for (uint32_t leg = 0; leg < LEGS; ++leg) {
            const auto [swing, lift] = pose.tripods[(leg + first) % 2];
            Coord3f out = GetLegHeading(leg).Apply(AXIS_X);
            out.x *= side;
            // Moves a leg on the ground against the shell's tilt and height, so that its tip stays in place.
            const float sunk =
                (frame.move + shell.Apply(out * (HIP + LEG_REACH))).z * PaintStep(15, 0, pose.curl);
            frame.turns[LEG + first + leg] =
                TurnAbout(AXIS_UP, -side * swing * TURN_DEGREE) *
                TurnAbout(MathCross(out, AXIS_UP), (lift - pose.curl) * TURN_DEGREE + sunk / LEG_REACH);
        }
    }
    return frame;
}

CrabPose Resting(float phase) {
    return {.move = {0, 0, 0.6f * GaitWave(phase, 0, 2)},
            .shell = {0, 2 * GaitWave(phase, 0.25f)},
            .raise = 4 * GaitWave(phase, 0.1f, 2),
            .pinch = 22 * PaintStep(0.2f, 1, GaitWave(phase, 0.5f, 3))};
}

CrabPose Threatening(float phase) {
    return {.move = {0, 0, 1.5f + GaitWave(phase)},
            .shell = {-5},
            .raise = 32 + 5 * GaitWave(phase, 0.25f),
            .spread = 14,
            .pinch = 18 + 16 * GaitWave(phase, 0, 2)};
}

CrabPose Scuttling(float phase) {
    const auto tripod = [](float own) {
        return Coord2f{24 * GaitWave(own), 16 * std::max(GaitWave(own, 0.75f), 0.0f)};
    };
    return {.move = {0, 0, 1 + 0.7f * GaitWave(phase, 0.25f, 2)},
            .shell = {3, 4 * GaitWave(phase, 0.25f)},
            .raise = 18,
            .spread = -6,
            .tripods = {tripod(phase), tripod(phase + 0.5f)}};
}

Mesh Both(const Mesh& right) { return right + BeastsMirror(right, CLAW, SIDE_BONES); }

}  // namespace

CSculpture CrabSculpt() {
    const Mesh kiln =
        ShapeLathe({{16, 12},
                    {18.5f, 13},
                    {18.3f, 19},
                    {16.5f, 25},
                    {12.5f, 31},
                    {7.5f, 35},
                    {5, 38},
                    {4.6f, 44},
                    {6, 44.5f},
                    {6, 47},
                    {3.8f, 47},
                    {0, 41}},
                   16)
            .Warped([](const Coord3f& at) { return at - AXIS_FORWARD * (2 * PaintStep(25, 45, -at.z)); });
    Mesh limbs =
        ShapeLoft({{SHOULDER, 2.6f},
                   {At(19, 17, 11), 2.8f},
                   {At(18, 22, 12), 3},
                   {At(16.5f, 27, 13), {4.6f, 6}},
                   {At(14.5f, 33, 11), {3.2f, 3.6f}},
                   {At(11, 42, 13), 0}},
                  BeastsRound(8, 2))
            .OnBones({CLAW}) +
        ShapeLoft({{KNUCKLE + At(0.6f, -2, 0), 2.6f}, {At(13.8f, 35, 18), 2.2f}, {At(11.2f, 41.5f, 14), 0}},
                  BeastsRound(6, 2))
            .OnBones({THUMB});
    for (uint32_t leg = 0; leg < LEGS; ++leg)
        limbs += ShapeLoft({{At(HIP - 2, 0, 10), 2.2f},
                            {At(20, 0, 14), 2.7f},
                            {At(25, 0, 19), 2},
                            {At(27.5f, 0, 18.5f), 2.3f},
                            {At(33, 0, 10), 2.3f},
                            {At(HIP + LEG_REACH, 0, 0), 0}},
                           {.section = OutlineCircle(6),
                            .across = AXIS_FORWARD,
                            .isCapped = false,
                            .creaseRadians = MATH_PI})
                     .Turned(GetLegHeading(leg))
                     .OnBones({LEG + leg});
    const Coord3f eye = At(9, 19, 29);
    const Mesh stalk = ShapeLoft({{At(7, 13, 20), 1.3f}, {At(8.6f, 18, 23), 1}, {eye, 1}}, BeastsRound(5));
    const Finish gaze = [=](const SurfacePoint& point) {
        return PaintTexel{PaintMix(PAINT_GOLD, PAINT_INK, PaintStep(0.75f, 0.82f, point.normal.y))};
    };
    return CSculpture({512, 256})
        .Add(kiln.OnBones({SHELL}), PaintBricks, 1.3f)
        .Add(Both(limbs + stalk.OnBones({SHELL})), PaintChitin, 0.8f)
        .Add(ShapeBall({16, 17, 5}, 10).Moved(At(0, 0, 11)).OnBones({SHELL}), FinishPlain(PaintRgb(0x34485C)),
             0.4f)
        .Add(Both(ShapeBall({2.3f, 2.3f, 2.6f}, 8).Moved(eye).OnBones({SHELL})), gaze, 1.5f);
}

ModelDesc CrabDescribe() {
    constexpr uint32_t FIRE = 1;
    ModelDesc crab = {.bones = {{}, {ROOT, MIDDLE}},
                      .cylinders = {{27, 48, 0}},
                      .geometryClass = BEASTS_OF_SHELL,
                      .skeletonClass = MODEL_CLASS_PITCHES};
    for (const float side : {1.0f, -1.0f}) {
        const auto add = [&](uint32_t parent, const Coord3f& at) {
            return uint32_t(crab.bones.Add({parent, {side * at.x, at.y, at.z}}));
        };
        add(add(SHELL, SHOULDER), KNUCKLE);
        for (uint32_t leg = 0; leg < LEGS; ++leg) add(SHELL, GetLegHeading(leg).Apply(At(HIP, 0, 11)));
    }
    crab.points = BeastsListPoints({At(0, 0, 24), SHELL}, {CHIMNEY, SHELL}, {MOUTH, SHELL}, {MOUTH, SHELL});
    crab.clouds = CEffect(1, TINT_FIRE, CEffect::LASTING).Drift(CHIMNEY, 2.5f, 20, 12).Finish().clouds;
    crab.clouds[0].emitters[0].spot.bone = SHELL;
    crab.clouds[0].visibility = FIRE;

    TBeastMotions<CrabPose> motions(crab, Solve, FOLEY_VOICE_CRAB);
    motions.AddCycle("stdidl", 3.5f, Resting);
    motions.AddCycle("stdalt", 1, Threatening);
    motions.AddCycle("wlkfor", 0.5f, Scuttling, MOVE_STROLL_SPEED);
    motions.AddCycle("runfor", 0.3f, Scuttling, RUN_SPEED);
    const CrabPose ready = Threatening(0);
    motions.AddBlow("attack",
                    {ready,
                     {0.4f, {0, -5, 4}, {-20}, 55, 38, 40},
                     {0.52f, {0, 6, 0}, {9}, 12, 48},
                     {0.7f, {0, -2, 0}, {-3}, 20, 25},
                     BeastAt(ready, 1.1f)},
                    0.5f);
    motions.AddFalls(ready, {0, {1, -4, -2}, {-12, 8}, 50, -15, 35},
                     {0, {3, -3, 8}, {-15, 35}, 20, 30, 30, 16},
                     {0, {8, -4, 3}, {-25, 105}, -20, -20, 20, 42});
    crab.sequences.Top().hidden = {{FIRE, 0.6f}};
    return crab;
}
