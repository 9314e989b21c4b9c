// Standing, sitting, waving, dancing and talking.
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

// Sitting on the ground, with one arm over a knee, and leaning on the other.
Pose Seated() {
    return {.hips = {0, -11, 4.8f - BODY_HIP},
            .pelvis = {-32, 0, 0},
            .back = {34, -7, -8},
            .head = {2, 3, 0},
            .leftArm = {.forward = -24, .out = 20, .elbow = 8, .twist = 40, .flex = 62, .fist = 0.1f},
            .rightArm = {.forward = 80, .out = 14, .elbow = 30, .twist = -35, .roll = -45, .flex = -28},
            .leftFoot = {.out = 2.5f, .ahead = 22, .pitch = -55, .splay = 20},
            .rightFoot = {.out = 1.5f, .ahead = 7, .splay = 14}};
}

TArray<Pose> SittingDown(const Body& body) {
    const Pose standing = PoseAtEase(body);
    Pose squatting = standing, landed = Seated();
    squatting.hips = {0, -6, -21};
    squatting.pelvis.bend = 22, squatting.back.bend = 32, squatting.head.bend = 22;
    squatting.leftArm = {.forward = 25, .out = 30, .elbow = 20};
    squatting.rightArm = {.forward = 68, .out = 14, .elbow = 35};
    landed.back.bend = 46, landed.head.bend = 12;
    landed.leftFoot = {.out = 2, .ahead = 9, .lift = 2, .pitch = -15, .splay = 18};
    landed.rightFoot.lift = 1.5f, landed.rightFoot.ahead = 3;
    return {standing, squatting.At(0.45f), landed.At(0.8f), Seated().At(1.3f)};
}

TArray<Pose> Waving(const Body& body) {
    TArray<Pose> keys = {PoseAtEase(body)};
    for (uint32_t beat = 0; beat < 6; ++beat) {
        const float out = beat % 2 ? 1 : -1;
        Pose pose = keys[0].At(0.4f + 0.2f * float(beat));
        pose.back.lean -= 7 + out;
        pose.head = {-4, 6, 4};
        pose.rightArm = {.forward = 25,
                         .out = 108 - 5 * out,
                         .elbow = 58 - 22 * out,
                         .twist = 62,
                         .roll = 0,
                         .dip = 12 * out,
                         .flex = 10,
                         .fist = 0.03f};
        keys.Add(pose);
    }
    keys.Add(keys[0].At(2));
    return keys;
}

// A jig of eight beats: four kicks with the fists on the hips, and four with the arms thrown up.
Pose Dancing(float phase) {
    const float side = GaitWave(phase, 1 / 16.0f, 4), bounce = GaitWave(phase, 1 / 16.0f, 8);
    const float cheer = PaintStep(-0.45f, 0.45f, GaitWave(phase, 0.5f));
    const auto foot = [&](float kick) {
        const float lift = PaintStep(0, 1, kick), reach = PaintStep(0.25f, 1, kick);
        return FootPose{.out = 1.5f - 2.5f * reach,
                        .ahead = 9 * reach,
                        .lift = (6 + 3 * cheer) * lift,
                        .pitch = 28 * lift,
                        .splay = 18};
    };
    const auto arm = [&](float up) {
        return ArmPose{PaintMix(-18, 25, cheer),
                       PaintMix(44, 125 + 22 * up, cheer),
                       PaintMix(98, 42 - 22 * up, cheer),
                       PaintMix(-72, 70, cheer),
                       0,
                       0,
                       20 * up * cheer,
                       1 - 0.8f * cheer};
    };
    return {.hips = {-2.4f * side, 0, 1.5f * bounce - 2.2f},
            .pelvis = {0, 6 * side, -12 * side},
            .back = {-4 - 3 * bounce, -12 * side, 26 * side},
            .head = {-4 + 5 * GaitWave(phase, 0.01f, 8), -7 * GaitWave(phase, 0.08f, 4), 10 * side},
            .leftArm = arm(side),
            .rightArm = arm(-side),
            .leftFoot = foot(-side),
            .rightFoot = foot(side),
            .hair = {14 - 10 * bounce, 22 * GaitWave(phase, 0.12f, 4)}};
}

// The game moves the jaw by the loudness of the voice.
ModelSequenceDesc Talking() {
    const ModelMotion jaw = {BONE_JAW, {{0, {}}, {1, TurnAbout(AXIS_X, 7 * TURN_DEGREE)}}};
    return {.id = GaitSequenceId("xtalk", GAIT_EMOTE), .motions = {jaw}, .isLayer = true};
}

}  // namespace

void PoseAddPastimes(const Body& body, TArray<ModelSequenceDesc>& sequences) {
    constexpr float BREATHS = 6;
    sequences.Append({{PoseCycle(body, {GaitSequenceId("stdidl"), BREATHS},
                                 [&](float phase) { return PoseBreathing(PoseAtEase(body), phase); }),
                       PoseCycle(body, {GaitSequenceId("sitidl"), BREATHS},
                                 [](float phase) { return PoseBreathing(Seated(), phase); }),
                       PoseSequence(body, GaitSequenceId("sit"), SittingDown(body)),
                       PoseSequence(body, GaitSequenceId("stdsit"), PoseReversed(SittingDown(body))),
                       PoseSequence(body, GaitSequenceId("wave", GAIT_EMOTE), Waving(body)),
                       PoseCycle(body, {GaitSequenceId("dance", GAIT_EMOTE), 3.4f}, Dancing), Talking()}});
}
