// Walking and running, in all directions, and turning on the spot.
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

struct Manner {
    Stride stride;
    float crouch, bounce;  // movement of the hips
    float highest;         // the phase at which the hips are highest
    float lean, twist;
    float swing, elbow, pump;  // for the arms; the elbow bends by `pump` as the arm swings forward
    float fist;
};

const Manner WALK = {{MOVE_STROLL_SPEED,
                      0.68f,
                      0.52f,
                      16,
                      {{0, 0, 0, -22},
                       {0.1f, 0},
                       {0.28f, 0},
                       {0.52f, 0, 0, 46},
                       {0.63f, -21, 2.6f, 56},
                       {0.78f, -2, 2.8f, 14},
                       {0.92f, 15.5f, 1.6f, -16}}},
                     1.25f,
                     0.9f,
                     0.26f,
                     3,
                     8,
                     24,
                     22,
                     14,
                     0.45f};
const Manner RUN = {{MOVE_RUN_SPEED,
                     0.6f,
                     0.2f,
                     11,
                     {{0, 0, 0, -6},
                      {0.04f, 0},
                      {0.08f, 0},
                      {0.2f, 0, 0, 54},
                      {0.33f, -36, 9, 100},
                      {0.52f, -19, 16, 108},
                      {0.72f, 8, 11.5f, 38},
                      {0.88f, 20, 5, -8}}},
                    2.2f,
                    1.6f,
                    0.35f,
                    15,
                    13,
                    48,
                    82,
                    20,
                    0.85f};
// Played backwards.
const Manner RETREAT = {{MOVE_BACKWARD_SPEED,
                         0.52f,
                         0.3f,
                         11,
                         {{0, 0, 0, -8},
                          {0.06f, 0},
                          {0.14f, 0},
                          {0.3f, 0, 0, 38},
                          {0.44f, -25, 4, 58},
                          {0.66f, -8, 7, 40},
                          {0.87f, 13, 3, -4}}},
                        2.6f,
                        1.1f,
                        0.4f,
                        5,
                        7,
                        22,
                        70,
                        10,
                        0.8f};

// The legs move in the direction `heading`, in degrees to the right. Chest and head stay turned forward.
Pose Travel(const Body& body, const Manner& manner, float heading, float phase) {
    const Turn way = TurnAbout(AXIS_UP, heading * TURN_DEGREE);
    const float legs = 0.85f * heading;
    const auto foot = [&](float side, float ownPhase) {
        const Footfall fall = GaitStep(manner.stride, ownPhase);
        const Coord3f at = way.Apply({side * body.BySex(2.9f, 2.1f), fall.ahead, 0});
        return FootPose{side * at.x - body.leg.origin.x, at.y, fall.lift, fall.pitch, side * heading + 4};
    };
    const auto arm = [&](float ahead, float late) {
        return ArmPose{.forward = manner.swing * (ahead - 0.2f),
                       .out = body.BySex(15, 17) - 3 * ahead,
                       .elbow = manner.elbow + manner.pump * late,
                       .twist = -12 - 8 * ahead,
                       .dip = 10 - 8 * late,
                       .fist = manner.fist};
    };
    // The left foot lands at phase 0, with the right arm in front.
    const float stride = GaitWave(phase, -0.04f), late = GaitWave(phase, 0.04f),
                bounce = GaitWave(phase, manner.highest, 2);
    const float onLeft = GaitWave(phase, manner.stride.stance / 2), sway = body.BySex(2.5f, 5.5f) * onLeft;
    const Coord3f shift = way.Apply({-body.BySex(0.5f, 0.7f) * onLeft, 0, 0});
    return {.hips = {shift.x, shift.y, manner.bounce * bounce - manner.crouch},
            .pelvis = {0.6f * manner.lean, sway, legs + manner.twist * stride},
            .back = {0.4f * manner.lean - 1.5f * bounce, -1.3f * sway,
                     -0.55f * legs - 2.2f * manner.twist * stride},
            .head = {0.25f * manner.lean + GaitWave(phase, manner.highest + 0.3f, 2), 0, 0.3f * heading},
            .leftArm = arm(-stride, -late),
            .rightArm = arm(stride, late),
            .leftFoot = foot(-1, phase),
            .rightFoot = foot(1, phase + 0.5f),
            .hair = {manner.lean * (2.4f + 0.9f * GaitWave(phase, manner.highest + 0.15f, 2)),
                     10 * GaitWave(phase, 0.3f)}};
}

// Arms with a blade or a shield swing less than empty ones, and stay away from the face.
Pose Armed(Pose pose) {
    for (ArmPose* arm : {&pose.leftArm, &pose.rightArm})
        *arm = {.forward = 0.45f * arm->forward - 4,
                .out = 22,
                .elbow = 0.75f * arm->elbow,
                .roll = 12,
                .dip = 32,
                .fist = 1};
    return pose;
}

TArray<ModelActionPoint> Steps(float left, float right) {
    return {{GAIT_EVENT_LEFT_STEP, left}, {GAIT_EVENT_RIGHT_STEP, right}};
}

// Small steps in place, with the head leading.
Pose TurnOnSpot(const Body& body, float side, float phase) {
    Pose pose = PoseAtEase(body);
    const auto step = [&](FootPose& foot, float own, float peak) {
        foot.lift = 2.2f * PaintStep(0, 1, GaitWave(phase, peak));
        foot.pitch = 5 * foot.lift;
        foot.splay += 6 * side * own * foot.lift;
    };
    step(pose.leftFoot, -1, 0.25f);
    step(pose.rightFoot, 1, 0.75f);
    pose.hips = {0.9f * GaitWave(phase, 0.25f), 0.5f, -0.7f};
    pose.back.twist += 12 * side;
    pose.head.twist = 26 * side;
    return pose;
}

}  // namespace

void PoseAddGaits(const Body& body, TArray<ModelSequenceDesc>& sequences) {
    const struct {
        const char* name;
        const Manner& manner;
        float heading;
    } gaits[] = {{"wlkfor", WALK, 0},    {"runfor", RUN, 0},      {"runflt", RUN, -45},
                 {"runfrt", RUN, 45},    {"runlt", RUN, -90},     {"runrt", RUN, 90},
                 {"wlkbak", RETREAT, 0}, {"wlkblt", RETREAT, 45}, {"wlkbrt", RETREAT, -45}};
    for (const auto& gait : gaits) {
        const Stride& stride = gait.manner.stride;
        const bool isBackward = &gait.manner == &RETREAT;
        const float landing = isBackward ? 0.5f - stride.stance : 0.01f;
        const float first = landing * stride.seconds, second = first + stride.seconds / 2;
        ModelSequenceDesc cycle = {.id = GaitSequenceId(gait.name),
                                   .seconds = stride.seconds,
                                   .value = stride.speed,
                                   .actionPoints = isBackward ? Steps(second, first) : Steps(first, second)};
        const auto poseAt = [&](float phase) {
            return Travel(body, gait.manner, gait.heading, isBackward ? -phase : phase);
        };
        sequences.Add(PoseCycle(body, cycle, poseAt));
        if (&gait.manner != &RUN) continue;
        cycle.id = GaitSequenceId(gait.name, GAIT_SWORD);
        sequences.Add(PoseCycle(body, cycle, [&](float phase) { return Armed(poseAt(phase)); }));
    }

    constexpr float TURN_SECONDS = 0.7f;
    for (const float side : {-1.0f, 1.0f})
        sequences.Add(PoseCycle(body,
                                {.id = GaitSequenceId(side < 0 ? "trnlft" : "trnrt"),
                                 .seconds = TURN_SECONDS,
                                 .actionPoints = Steps(0.48f * TURN_SECONDS, 0.98f * TURN_SECONDS)},
                                [&](float phase) { return TurnOnSpot(body, side, phase); }));
}
