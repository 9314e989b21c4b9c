// A pose as an animator thinks of it: where the feet stand, how the back is bent, where the arms point. Legs
// are solved from the feet, so what is planted stays planted. Angles are in degrees, and "out" is away from
// the middle on either side.
//
//     Pose bow = PoseAtEase(body);
//     bow.back.bend = 50;
//     const GaitFrame frame = PoseSolve(body, bow);
#pragma once

#include <optional>

#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/People/Body/Body.h"

struct ArmPose {
    float forward = 0, out = 10;  // from hanging
    float elbow = 12;
    float twist = 0;    // outwards, about the upper arm
    float roll = 0;     // outwards, about the forearm: at 0 the palm faces the body
    float dip = 0;      // of the wrist, which takes a blade towards the line of the arm
    float flex = 0;     // of the wrist, towards the back of the hand
    float fist = 0.3f;  // 0 is flat, 1 closed
};

struct FootPose {
    float out = 0, ahead = 0, lift = 0;  // from where it stands at rest
    float pitch = 0;                     // positive on its ball, negative on its heel
    float splay = 8;                     // toes outwards
    float knee = 0;                      // outwards, beyond the toes
};

// Nothing but floats, so that CurveAt goes through poses.
struct Pose {
    float seconds = 0;
    Coord3f hips =
        {};  // to the right, ahead and up from rest. They sink where a planted foot is out of reach
    Attitude pelvis = {}, back = {};
    Attitude head = {};  // in the model's frame, so that the gaze is steady
    ArmPose leftArm = {}, rightArm = {};
    FootPose leftFoot = {}, rightFoot = {};
    Attitude hair = {};  // from hanging straight down; a positive bend blows it back
    float breath = 0;    // from −1 to 1

    Pose At(float when) const {
        Pose pose = *this;
        pose.seconds = when;
        return pose;
    }
};

GaitFrame PoseSolve(const Body& body, const Pose& pose);
// The mesh as its bones then hold it, for a figure that never moves.
Mesh PoseFreeze(const Body& body, const Pose& pose, const Mesh& mesh);

// Through the keys, the last of which ends the sequence. Head, wrists and hair trail behind the rest.
ModelSequenceDesc PoseSequence(const Body& body, uint32_t id, const TArray<Pose>& keys,
                               TArray<ModelActionPoint> events = {});
// From a function of the phase.
ModelSequenceDesc PoseCycle(const Body& body, ModelSequenceDesc sequence,
                            const std::function<Pose(float)>& poseAt);

Pose PoseAtEase(const Body& body);
Pose PoseOnGuard(const Body& body);

// Where a hand's grip is in the model's frame, and where the top and the edge of what it holds point.
struct Hold {
    Coord3f at, top;
    Coord3f edge = {};  // none: wherever the wrist likes it
};
// The pose with those arms brought to their holds by inverse kinematics, as near as the joints allow.
Pose PoseHolding(const Body& body, Pose pose, std::optional<Hold> left, std::optional<Hold> right = {});

// The two ends of a blow: the weight goes from the back foot to the front one.
Pose PoseCoiled(Pose pose);
Pose PoseLunging(Pose pose, float more);
// Loops that keep a pose alive.
Pose PoseBreathing(Pose pose, float phase);
Pose PoseBobbing(Pose pose, float phase);
TArray<Pose> PoseReversed(TArray<Pose> keys);
TArray<Pose> PoseLookingAround(const Pose& standing);

// All sequences.
void PoseAddGaits(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddFighting(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddPastimes(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddWeapons(const Body& body, TArray<ModelSequenceDesc>& sequences);
void PoseAddGestures(const Body& body, TArray<ModelSequenceDesc>& sequences);
