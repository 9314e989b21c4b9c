// Blows and spells, and reactions to them. Each has a few key poses: a wind-up, the fast part, and a
// follow-through that overshoots before it settles.
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

ModelSequenceDesc Slash(const Body& body) {
    const Pose guard = PoseOnGuard(body);
    Pose raised = PoseCoiled(guard), over = PoseLunging(guard, -1), strike = PoseLunging(guard, 0),
         through = PoseLunging(guard, 1);
    raised.rightArm = {.forward = 75, .out = 105, .elbow = 68, .twist = 30, .roll = 70, .dip = 28, .fist = 1};
    Pose held = raised;
    held.back.twist += 7, held.rightArm.elbow += 12, held.rightArm.dip = 18;
    over.rightArm = {.forward = 120, .out = 62, .elbow = 55, .twist = 10, .roll = 25, .dip = 10, .fist = 1};
    strike.rightArm = {.forward = 88, .out = 32, .elbow = 8, .twist = 15, .dip = 52, .fist = 1};
    through.rightArm = {.forward = 52, .out = -6, .elbow = 12, .twist = -5, .dip = 68, .fist = 1};
    Pose spent = PoseLunging(guard, 0.7f);
    spent.rightArm = {.forward = 42, .out = 0, .elbow = 28, .twist = -20, .dip = 52, .fist = 1};
    return PoseSequence(body, GaitSequenceId("attack", GAIT_SWORD),
                        {guard, raised.At(0.28f), held.At(0.38f), over.At(0.45f), strike.At(0.5f),
                         through.At(0.58f), spent.At(0.76f), guard.At(1.15f)},
                        {{GAIT_EVENT_STRIKE, 0.5f}});
}

ModelSequenceDesc Punch(const Body& body) {
    const Pose guard = PoseOnGuard(body);
    Pose drawn = PoseCoiled(guard), strike = PoseLunging(guard, 0), through = PoseLunging(guard, 0.5f);
    drawn.rightArm = {.forward = -35, .out = 42, .elbow = 118, .fist = 1};
    through.rightArm = strike.rightArm = {.forward = 98, .out = 38, .elbow = 6, .roll = -70, .fist = 1};
    through.rightArm.elbow = 22;
    return PoseSequence(body, GaitSequenceId("attack"),
                        {guard, drawn.At(0.28f), strike.At(0.4f), through.At(0.55f), guard.At(0.95f)},
                        {{GAIT_EVENT_STRIKE, 0.4f}});
}

// The spell grows between the hands.
Pose Gathering(const Body& body, float phase) {
    Pose pose = PoseOnGuard(body);
    const float round = GaitWave(phase), up = GaitWave(phase, 0.25f);
    pose.hips = {0.5f * round, -1.5f, -2.6f + 0.4f * up};
    pose.back = {-2, 0, 2 + 4 * round};
    pose.head = {12, 0, 8};
    pose.leftArm = {.forward = 42 + 7 * up,
                    .out = 26,
                    .elbow = 88,
                    .twist = -46 + 7 * round,
                    .roll = -35,
                    .flex = 22,
                    .fist = 0.25f};
    pose.rightArm = {.forward = 14 - 7 * up,
                     .out = 16,
                     .elbow = 76,
                     .twist = -26 - 7 * round,
                     .roll = 55,
                     .flex = 18,
                     .fist = 0.45f};
    pose.hair.bend = 10 + 5 * up;
    return pose;
}

ModelSequenceDesc Cast(const Body& body) {
    const Pose guard = PoseOnGuard(body);
    Pose drawn = PoseCoiled(guard), thrown = PoseLunging(guard, -0.4f);
    drawn.leftArm = {.forward = 50, .out = 10, .elbow = 115, .twist = -50, .flex = 25, .fist = 0.3f};
    drawn.rightArm = {.forward = -15, .out = 50, .elbow = 112, .roll = -40, .flex = 35, .fist = 0.4f};
    thrown.back.twist = -2;
    thrown.leftArm =
        thrown.rightArm = {.forward = 100, .out = 14, .elbow = 10, .roll = -75, .flex = 62, .fist = 0.08f};
    Pose spent = thrown;
    spent.hips.y += 0.8f, spent.leftArm.elbow = spent.rightArm.elbow = 24,
                          spent.leftArm.forward = spent.rightArm.forward = 88;
    return PoseSequence(
        body, GaitSequenceId("spcst"),
        {Gathering(body, 0), drawn.At(0.24f), thrown.At(0.38f), spent.At(0.66f), guard.At(1.05f)},
        {{GAIT_EVENT_STRIKE, 0.38f}});
}

Pose Reeling(const Body& body) {
    Pose pose = PoseOnGuard(body);
    pose.hips = {0.5f, -3, -3};
    pose.pelvis.bend = -4;
    pose.back = {-16, 6, 8};
    pose.head = {-24, 8, 18};
    pose.leftArm = {.forward = 38, .out = 48, .elbow = 55, .flex = 25, .fist = 0.3f};
    pose.rightArm = {.forward = 18, .out = 50, .elbow = 58, .fist = 0.9f};
    pose.leftFoot.pitch = -16;
    return pose;
}

ModelSequenceDesc Struck(const Body& body) {
    const Pose guard = PoseOnGuard(body);
    Pose doubled = guard;
    doubled.hips = {0, -2, -4.8f};
    doubled.back.bend = doubled.head.bend = 18;
    return PoseSequence(body, GaitSequenceId("struck"),
                        {guard, Reeling(body).At(0.09f), doubled.At(0.3f), guard.At(0.6f)});
}

Pose Lying() {
    return {.hips = {0, -24, 4.6f - BODY_HIP},
            .pelvis = {-88, 0, 0},
            .back = {-2, 6, 0},
            .head = {-92, 8, 0},
            .leftArm = {.forward = -8, .out = 48, .elbow = 14, .twist = 70, .fist = 0.35f},
            .rightArm = {.forward = -6, .out = 72, .elbow = 48, .twist = 92, .fist = 0.5f},
            .leftFoot = {.out = 3, .ahead = 12, .pitch = -62, .splay = 18},
            .rightFoot = {.out = 2, .ahead = 3, .pitch = -28, .splay = 24, .knee = 20}};
}

// The knees bend, and the body hits the ground: first the seat, then the back, which bounces once. `stagger`
// is the time before that.
ModelSequenceDesc Fall(const Body& body, uint32_t id, float stagger) {
    const Pose lying = Lying();
    Pose sagging = Reeling(body), seated = lying, flat = lying, bounce = lying;
    sagging.hips = {0, -7, -12};
    sagging.back = {26, 5, 0};
    sagging.head = {28, 10, 8};
    sagging.leftArm = sagging.rightArm = {.forward = 22, .out = 20, .elbow = 30};
    seated.hips = {0, -20, 6 - BODY_HIP};
    seated.pelvis.bend = -48, seated.back.bend = 28, seated.head.bend = 5;
    seated.leftArm = seated.rightArm = {.forward = 62, .out = 36, .elbow = 35};
    seated.leftFoot = sagging.leftFoot, seated.rightFoot = {.out = 3, .ahead = -2, .lift = 1.5f, .splay = 30};
    flat.leftArm.forward = flat.rightArm.forward = 35;
    flat.leftFoot.lift = 5, flat.rightFoot.lift = 3;
    bounce.back.bend = 10, bounce.head.bend = -72, bounce.hips.z += 0.8f;
    return PoseSequence(body, id,
                        {PoseOnGuard(body), Reeling(body).At(0.12f), sagging.At(stagger),
                         seated.At(stagger + 0.24f), flat.At(stagger + 0.42f), bounce.At(stagger + 0.56f),
                         lying.At(stagger + 0.72f), lying.At(stagger + 0.9f)},
                        {{GAIT_EVENT_STRIKE, stagger + 0.42f}});
}

ModelSequenceDesc GetUp(const Body& body) {
    const Pose guard = PoseOnGuard(body);
    Pose propped = Lying(), squatting = guard;
    propped.hips.y = -19;
    propped.pelvis.bend = -38, propped.back.bend = 34, propped.head = {8};
    propped.leftArm = propped.rightArm = {.forward = -32, .out = 24, .elbow = 25, .flex = 50};
    propped.leftFoot = guard.leftFoot, propped.rightFoot = guard.rightFoot;
    squatting.hips = {0, -6, -20};
    squatting.pelvis.bend = 28, squatting.back.bend = 32, squatting.head.bend = 22;
    squatting.leftArm = squatting.rightArm = {.forward = 55, .out = 22, .elbow = 35};
    return PoseSequence(body, GaitSequenceId("stdfal"),
                        {Lying(), propped.At(0.35f), squatting.At(0.7f), guard.At(1.15f)});
}

}  // namespace

void PoseAddFighting(const Body& body, TArray<ModelSequenceDesc>& sequences) {
    sequences.Append(
        {{PoseCycle(body, {GaitSequenceId("stdalt"), 1.8f},
                    [&](float phase) { return PoseBobbing(PoseOnGuard(body), phase); }),
          PoseCycle(body, {GaitSequenceId("spwrm"), 1.2f},
                    [&](float phase) { return Gathering(body, phase); }),
          PoseCycle(body, {GaitSequenceId("falidl"), 2},
                    [](float phase) {
                        Pose pose = Lying();
                        pose.breath = 1 - GaitWave(phase);
                        return pose;
                    }),
          Slash(body), Punch(body), Cast(body), Struck(body), GetUp(body),
          Fall(body, GaitSequenceId("death"), 0.6f), Fall(body, GaitSequenceId("fall"), 0.26f)}});
}
