// A pose, described by the position of the feet, the bending of the back, and the direction of the arms. The
// legs are computed from the feet, so planted feet stay in place. Angles are in degrees, and "out" is away
// from the body's centre on both sides.
//
//     Pose bow = PoseAtEase(body);
//     bow.back.bend = 50;
//     const GaitFrame frame = PoseSolve(body, bow);
#pragma once

#include <optional>

#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/People/Body/Body.h"

struct ArmPose {
    float forward = 0, out = 10;  // relative to a hanging arm
    float elbow = 12;
    float twist = 0;    // outwards, around the upper arm
    float roll = 0;     // outwards, around the forearm: at 0 the palm faces the body
    float dip = 0;      // of the wrist, moving a blade towards the line of the arm
    float flex = 0;     // of the wrist, towards the back of the hand
    float fist = 0.3f;  // 0 is a flat hand, 1 a closed fist
};

struct FootPose {
    float out = 0, ahead = 0, lift = 0;  // relative to the resting position
    float pitch = 0;                     // positive on the ball, negative on the heel
    float splay = 8;                     // toes outwards
    float knee = 0;                      // outwards, in addition to the toes
};

// Only floats, so that CurveAt can interpolate poses.
struct Pose {
    float seconds = 0;
    Coord3f hips =
        {};  // to the right, ahead and up from rest. They sink where a planted foot is out of reach
    Attitude pelvis = {}, back = {};
    Attitude head = {};  // in the model's frame, so that the gaze stays steady
    ArmPose leftArm = {}, rightArm = {};
    FootPose leftFoot = {}, rightFoot = {};
    Attitude hair = {};  // relative to hanging straight down; a positive bend blows it back
    float breath = 0;    // from −1 to 1

    Pose At(float when) const {
        Pose pose = *this;
        pose.seconds = when;
        return pose;
    }
};

GaitFrame PoseSolve(const Body& body, const Pose& pose);
// Returns the mesh in this pose, for a figure that never moves.
Mesh PoseFreeze(const Body& body, const Pose& pose, const Mesh& mesh);

// A sequence through the keys, which ends at the last one. Head, wrists and hair lag behind the rest.
ModelSequenceDesc PoseSequence(const Body& body, uint32_t id, const TArray<Pose>& keys,
                               TArray<ModelActionPoint> events = {});
// A sequence from a function of the phase.
ModelSequenceDesc PoseCycle(const Body& body, ModelSequenceDesc sequence,
                            const std::function<Pose(float)>& poseAt);

Pose PoseAtEase(const Body& body);
Pose PoseOnGuard(const Body& body);

// The position of a hand's grip in the model's frame, and the directions of the top and the edge of what it
// holds.
struct Hold {
    Coord3f at, top;
    Coord3f edge = {};  // zero: any direction
};
// Moves the arms to their holds by inverse kinematics, as close as the joints allow.
Pose PoseHolding(const Body& body, Pose pose, std::optional<Hold> left, std::optional<Hold> right = {});

// The beginning and the end of a blow: the weight moves from the back foot to the front one.
Pose PoseCoiled(Pose pose);
Pose PoseLunging(Pose pose, float more);
// Loops for a standing figure.
Pose PoseBreathing(Pose pose, float phase);
Pose PoseBobbing(Pose pose, float phase);
TArray<Pose> PoseReversed(TArray<Pose> keys);
TArray<Pose> PoseLookingAround(const Pose& standing);

// Each adds its sequences.
void PoseAddGaits(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddFighting(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddPastimes(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddWeapons(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddGestures(const Body& body, TArray<ModelSequenceDesc>& sequences);
