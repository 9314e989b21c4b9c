#include "Sandbox/Content/People/Motion/Pose.h"

#include "Sandbox/Content/Paint/Color.h"

namespace {

constexpr Coord3f THIGH = At(0, 0, BODY_KNEE - BODY_HIP), CALF = At(0, 0, BODY_ANKLE - BODY_KNEE);

Turn About(const Coord3f& axis, float degrees) { return TurnAbout(axis, degrees * TURN_DEGREE); }
Turn Half(const Turn& turn) { return TurnScaled(turn, 0.5f); }

// Limbs are computed as right ones. For a left one, the input and the resulting rotations are mirrored.
struct Side {
    bool isLeft;

    Coord3f operator()(const Coord3f& v) const { return {isLeft ? -v.x : v.x, v.y, v.z}; }
    Turn operator()(const Turn& turn) const {
        return {isLeft ? -(*this)(turn.axis) : turn.axis, turn.cosine};
    }
    void Set(GaitFrame& frame, uint32_t bone, const Turn& turn) const {
        frame.turns[isLeft ? BoneOnLeft(bone) : bone] = (*this)(turn);
    }
};

void SolveArm(const Body& body, const ArmPose& arm, float breath, Side side, GaitFrame& frame) {
    // Angles are relative to a hanging arm, but the model's arm is spread.
    const Turn rest = body.arm.turn;
    const auto set = [&](uint32_t bone, const Turn& hanging) {
        side.Set(frame, bone, rest * hanging * rest.Inverse());
    };
    const float raised = std::hypot(arm.forward, arm.out);
    const Turn shrug = About(AXIS_FORWARD, 16 * PaintStep(50, 170, raised) + 1.2f * breath - 2) *
                       About(AXIS_UP, -0.1f * arm.forward);
    const auto upper = [&](float twist) {
        return shrug.Inverse() * About({-arm.forward, arm.out, 0}, raised) * About(AXIS_UP, twist) *
               rest.Inverse();
    };
    side.Set(frame, BONE_COLLAR, shrug);
    side.Set(frame, BONE_SHOULDER, Half(upper(arm.twist / 2)));  // else things on it would slip off
    side.Set(frame, BONE_ARM, upper(arm.twist));
    set(BONE_ELBOW, About(AXIS_X, -arm.elbow / 2));
    set(BONE_FOREARM, About(AXIS_X, -arm.elbow) * About(AXIS_UP, 0.4f * arm.roll));
    set(BONE_HAND, About(AXIS_UP, 0.6f * arm.roll) * About(AXIS_X, arm.dip) * About(AXIS_FORWARD, arm.flex));
    set(BONE_FINGERS, About(AXIS_FORWARD, -78 * arm.fist));
    set(BONE_FINGERTIPS, About(AXIS_FORWARD, -100 * arm.fist));
    set(BONE_THUMB, About(AXIS_UP, -38 * arm.fist) * About(AXIS_X, 22 * arm.fist));
    // A held item's top points forward from the fist, and a shield faces outwards.
    side.Set(frame, BONE_GRIP, rest * About(AXIS_X, 90));
    side.Set(frame, BONE_SHIELD, rest * About(AXIS_X, 90) * About(AXIS_UP, 90));
}

struct Leg {
    Coord3f toAnkle;  // relative to the hip
    Turn pelvis, foot;
};

// The foot rolls over its ball or its heel, so that this point stays in place.
Leg PlaceLeg(const Body& body, const Pose& pose, const FootPose& foot, Side side) {
    const Turn pelvis = side(pose.pelvis.ToTurn()), splay = About(AXIS_UP, foot.splay),
               turn = splay * About(AXIS_X, foot.pitch);
    const Coord3f fulcrum = AXIS_FORWARD * (foot.pitch > 0 ? BODY_BALL : BODY_HEEL);
    const Coord3f ankle = body.leg.origin + At(foot.out, foot.ahead, foot.lift) + splay.Apply(fulcrum) +
                          turn.Apply(At(0, 0, BODY_ANKLE) - fulcrum);
    const Coord3f hip =
        side(At(pose.hips.x, pose.hips.y, pose.hips.z + BODY_HIP)) + pelvis.Apply(body.leg.origin);
    return {ankle - hip, pelvis, turn};
}

// How far the hips must be lowered for the leg to reach the foot. The higher a foot is lifted, the less it
// counts.
float GetShortfall(const Leg& leg, const FootPose& foot) {
    constexpr float LENGTH = 0.996f * (BODY_HIP - BODY_ANKLE);
    const auto [x, y, z] = leg.toAnkle;
    return std::max(z - std::sqrt(std::max(LENGTH * LENGTH - x * x - y * y, 0.0f)), 0.0f) *
           PaintStep(3, 0.5f, foot.lift);
}

// A skirt follows the calf up to a limit. Otherwise its front would be torn between the legs in a leap.
Turn Hang(const Turn& calf) {
    constexpr float FORWARD = 14 * TURN_DEGREE, BACK = -6 * TURN_DEGREE;
    const Coord3f down = calf.Apply(-AXIS_UP);
    const float swing = std::atan2(down.y, down.z);
    return TurnAbout(AXIS_X, swing - std::clamp(swing, BACK, FORWARD)) * calf;
}

void SolveLeg(const Leg& leg, const FootPose& foot, Side side, GaitFrame& frame) {
    const auto [thigh, calf] =
        GaitReach(THIGH, CALF, leg.toAnkle, About(AXIS_UP, 0.8f * foot.splay + foot.knee).Apply(AXIS_X));
    side.Set(frame, BONE_HIP, Half(leg.pelvis.Inverse() * thigh));
    side.Set(frame, BONE_THIGH, leg.pelvis.Inverse() * thigh);
    side.Set(frame, BONE_KNEE, Half(thigh.Inverse() * calf));
    side.Set(frame, BONE_CALF, thigh.Inverse() * calf);
    side.Set(frame, BONE_HEM, thigh.Inverse() * Hang(calf));
    side.Set(frame, BONE_FOOT, calf.Inverse() * leg.foot);
    side.Set(frame, BONE_TOES, About(AXIS_X, -std::max(foot.pitch, 0.0f) * PaintStep(5, 0.5f, foot.lift)));
}

// Converts from the bone's frame at rest to the model's.
struct Placement {
    Coord3f pivot;
    Turn turn;
};
Placement Place(const TArray<ModelBoneDesc>& bones, const GaitFrame& frame, uint32_t bone) {
    const auto& [parent, pivot, flags] = bones[bone];
    if (bone == frame.movedBone) return {pivot + frame.move, frame.turns[bone]};
    const Placement above = Place(bones, frame, parent);
    return {above.pivot + above.turn.Apply(pivot - bones[parent].pivot), above.turn * frame.turns[bone]};
}

// A pattern search for the joint angles. Strained joints cost a little, so that it finds the easiest pose.
ArmPose Reach(const Body& body, const Pose& pose, Side side, const Hold& hold) {
    constexpr struct {
        float ArmPose::*angle;
        float least, easiest, most;
    } JOINTS[] = {{&ArmPose::forward, -70, 30, 160}, {&ArmPose::out, -35, 25, 140},
                  {&ArmPose::elbow, 4, 60, 150},     {&ArmPose::twist, -85, -10, 85},
                  {&ArmPose::roll, -100, 0, 100},    {&ArmPose::dip, -25, 15, 75},
                  {&ArmPose::flex, -40, 0, 50}};
    const TArray<ModelBoneDesc> bones = body.GetBones();
    GaitFrame frame = PoseSolve(body, pose);
    const auto getCost = [&](const ArmPose& arm) {
        SolveArm(body, arm, pose.breath, side, frame);
        const auto [at, turn] = Place(bones, frame, side.isLeft ? BoneOnLeft(BONE_GRIP) : BONE_GRIP);
        float cost =
            MathLengthSq(at - hold.at) + 80 * MathLengthSq(turn.Apply(AXIS_UP) - MathNormalize(hold.top));
        if (hold.edge != Coord3f{})
            cost += 25 * MathLengthSq(turn.Apply(AXIS_FORWARD) - MathNormalize(hold.edge));
        for (const auto& joint : JOINTS) cost += std::pow((arm.*joint.angle - joint.easiest) / 55, 2.0f);
        return cost;
    };

    ArmPose best = {.fist = 1};
    for (const auto& joint : JOINTS) best.*joint.angle = joint.easiest;
    float least = getCost(best);
    for (float step = 12; step > 0.7f;) {
        const float before = least;
        for (const auto& joint : JOINTS)
            for (const float change : {step, -step}) {
                ArmPose arm = best;
                arm.*joint.angle = std::clamp(arm.*joint.angle + change, joint.least, joint.most);
                if (const float cost = getCost(arm); cost < least) best = arm, least = cost;
            }
        if (least == before) step /= 2;
    }
    return best;
}

}  // namespace

GaitFrame PoseSolve(const Body& body, const Pose& pose) {
    GaitFrame frame = {.turns = {}, .movedBone = BONE_PELVIS};
    frame.turns.SetCount(BONES);
    const Turn pelvis = pose.pelvis.ToTurn(), waist = pose.back.ToTurn(0.5f),
               chest = waist * About(AXIS_X, -1.5f * pose.breath);
    const Turn neck = Half((pelvis * waist * chest).Inverse() * pose.head.ToTurn());
    frame.turns[BONE_PELVIS] = pelvis;
    frame.turns[BONE_WAIST] = waist;
    frame.turns[BONE_CHEST] = chest;
    frame.turns[BONE_NECK] = frame.turns[BONE_HEAD] = neck;
    // Hair hangs away from a head that is tilted back, but lies on one that is bent forward.
    const Attitude hair = {pose.hair.bend - std::clamp(pose.head.bend, -40.0f, 10.0f),
                           pose.hair.lean - 0.7f * pose.head.lean};
    frame.turns[BONE_HAIR] = hair.ToTurn(0.7f);
    frame.turns[BONE_HAIR_TIP] = hair.ToTurn(0.5f);

    constexpr Side LEFT = {true}, RIGHT = {false};
    SolveArm(body, pose.leftArm, pose.breath, LEFT, frame);
    SolveArm(body, pose.rightArm, pose.breath, RIGHT, frame);

    Leg left = PlaceLeg(body, pose, pose.leftFoot, LEFT), right = PlaceLeg(body, pose, pose.rightFoot, RIGHT);
    const float sink = std::max(GetShortfall(left, pose.leftFoot), GetShortfall(right, pose.rightFoot));
    left.toAnkle.z -= sink, right.toAnkle.z -= sink;
    frame.move = At(pose.hips.x, pose.hips.y, pose.hips.z - sink);
    SolveLeg(left, pose.leftFoot, LEFT, frame);
    SolveLeg(right, pose.rightFoot, RIGHT, frame);
    return frame;
}

Mesh PoseFreeze(const Body& body, const Pose& pose, const Mesh& mesh) {
    const TArray<ModelBoneDesc> bones = body.GetBones();
    const GaitFrame frame = PoseSolve(body, pose);
    TArray<Placement> placements;
    for (uint32_t bone = 0; bone < BONES; ++bone)
        placements.Add(bone ? Place(bones, frame, bone) : Placement{bones[0].pivot, {}});
    return mesh.Changed([&](MeshVertex& vertex) {
        Coord3f position{}, normal{};
        for (const uint8_t bone : vertex.bones.Get()) {
            const auto& [pivot, turn] = placements[bone];
            position += pivot + turn.Apply(vertex.position - bones[bone].pivot);
            normal += turn.Apply(vertex.normal);
        }
        vertex.position = position * (1 / float(vertex.bones.count));
        vertex.normal = MathNormalize(normal);
        vertex.bones = {};
    });
}

ModelSequenceDesc PoseCycle(const Body& body, ModelSequenceDesc sequence,
                            const std::function<Pose(float)>& poseAt) {
    return GaitRecord(std::move(sequence), [&](float phase) { return PoseSolve(body, poseAt(phase)); });
}

ModelSequenceDesc PoseSequence(const Body& body, uint32_t id, const TArray<Pose>& keys,
                               TArray<ModelActionPoint> events) {
    const float length = keys.Top().seconds;
    return PoseCycle(
        body, {.id = id, .seconds = length, .actionPoints = std::move(events)}, [&](float phase) {
            const float now = phase * length, catchUp = PaintStep(length, length - 0.2f, now);
            const auto before = [&](float seconds) {
                return CurveAt(keys, now - seconds * catchUp, CURVE_EASED);
            };
            Pose pose = before(0);
            const Pose lately = before(0.03f), earlier = before(0.12f);
            pose.head = lately.head;
            pose.leftArm.flex = lately.leftArm.flex, pose.rightArm.flex = lately.rightArm.flex;
            pose.hair.bend += std::clamp(
                4 * (pose.hips.y - earlier.hips.y) + pose.back.bend - earlier.back.bend, -5.0f, 40.0f);
            pose.hair.lean += 0.4f * (earlier.back.twist - pose.back.twist);
            return pose;
        });
}

// The weight is on one leg, and the shoulders lean the other way, more so for women.
Pose PoseAtEase(const Body& body) {
    const auto by = [&](float man, float woman) { return body.BySex(man, woman); };
    return {.hips = {by(1.1f, 2), 0.6f, -0.3f},
            .pelvis = {1, by(-3.5f, -7), by(-9, -11)},
            .back = {-4, by(6, 12), by(13, 14)},
            .head = {1, by(-2.5f, -4), 2},
            .leftArm = {.forward = by(-2, 2),
                        .out = by(12, 10),
                        .elbow = by(26, 30),
                        .twist = -16,
                        .flex = by(0, 12),
                        .fist = by(0.45f, 0.25f)},
            .rightArm = {.forward = -9,
                         .out = by(15, 20),
                         .elbow = by(24, 20),
                         .twist = -10,
                         .dip = 12,
                         .fist = by(0.7f, 0.6f)},
            .leftFoot = {.out = by(3.4f, 2.4f), .ahead = by(3.5f, 4.5f), .splay = by(24, 22)},
            .rightFoot = {.out = by(1, -0.6f), .ahead = -1, .splay = by(12, 6)}};
}

Pose PoseOnGuard(const Body& body) {
    return {.hips = {0, 0, -3.2f},
            .pelvis = {6, 0, 26},
            .back = {8, 0, -8},
            .head = {5, 0, 0},
            .leftArm = {.forward = 26, .out = 12, .elbow = 76, .twist = -34, .fist = 1},
            .rightArm = {.forward = 2, .out = 28, .elbow = 72, .twist = -8, .roll = 18, .dip = 22, .fist = 1},
            .leftFoot = {.out = body.BySex(2.4f, 1.6f), .ahead = 7, .splay = 2},
            .rightFoot = {.out = body.BySex(3.6f, 2.8f), .ahead = -7, .splay = 42}};
}

Pose PoseHolding(const Body& body, Pose pose, std::optional<Hold> left, std::optional<Hold> right) {
    if (left) pose.leftArm = Reach(body, pose, {true}, *left);
    if (right) pose.rightArm = Reach(body, pose, {false}, *right);
    return pose;
}

Pose PoseBobbing(Pose pose, float phase) {
    pose.breath = GaitWave(phase, 0.25f);
    pose.hips += {0.4f * GaitWave(phase, 0.25f), 0, 0.45f * (GaitWave(phase, 0, 2) - 1)};
    pose.leftArm.elbow += 3 * GaitWave(phase, 0.125f, 2);
    pose.rightArm.elbow += 4 * GaitWave(phase, 0.125f, 2);
    return pose;
}

Pose PoseCoiled(Pose pose) {
    pose.hips = {1.5f, -3.5f, -2.6f};
    pose.pelvis = {-2, 0, 42};
    pose.back = {-10, 4, 30};
    pose.leftFoot.pitch = -14;
    pose.leftArm = {.forward = 8, .out = 24, .elbow = 66, .twist = 0, .fist = 1};
    return pose;
}

Pose PoseLunging(Pose pose, float more) {
    pose.hips = {-1, 4 + more, -5 - 1.2f * more};
    pose.pelvis = {12 + 3 * more, 0, -8 - 8 * more};
    pose.back = {10 + 9 * more, -4, -20 - 16 * more};
    pose.head = {8 + 5 * more, 0, -4 * more};
    pose.rightFoot.pitch = 32 + 8 * more;
    pose.rightFoot.knee = -28;
    pose.leftArm = {.forward = -25 - 10 * more, .out = 32, .elbow = 88, .fist = 1};
    return pose;
}

// Two breaths, while the weight shifts and the gaze wanders once.
Pose PoseBreathing(Pose pose, float phase) {
    const float shift = GaitWave(phase, 0.25f);
    pose.breath = GaitWave(phase, 0.125f, 2);
    pose.hips.x += 0.3f * shift;
    pose.back.lean -= shift;
    pose.head.twist += 4 * shift;
    pose.head.bend -= 0.8f * pose.breath;
    for (ArmPose* arm : {&pose.leftArm, &pose.rightArm}) arm->elbow += 2 * GaitWave(phase, 0.2f, 2);
    return pose;
}

TArray<Pose> PoseReversed(TArray<Pose> keys) {
    std::ranges::reverse(keys);
    const float length = keys[0].seconds;
    for (Pose& key : keys) key.seconds = length - key.seconds;
    return keys;
}
