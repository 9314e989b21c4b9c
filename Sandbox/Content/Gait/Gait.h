// Tools for the motion of all creatures: the game's ids and events, legs that reach for a point, and feet
// that stay in place on the ground while walking.
//
//     const Footfall paw = GaitStep(trot, phase);
//     const Coord3f toPaw = ankle - hip + At(0, paw.ahead, paw.lift);
//     const auto [thigh, shin] = GaitReach(knee - hip, ankle - knee, toPaw, AXIS_X);
//     model.sequences.Add(GaitRecord({GaitSequenceId("runfor"), trot.seconds}, Trot));
#pragma once

#include "Engine/Sound/Snd.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Rules/Speeds.h"

// The weapon style. If a figure lacks a sequence for its style, it uses that of another one.
enum EGaitStyle : char {
    GAIT_UNARMED = 'u',
    GAIT_SWORD = 's',
    GAIT_POLE = 'h',
    GAIT_FLAIL = 'y',
    GAIT_BOW = 'b',
    GAIT_THROWN = 't',
    GAIT_JAVELIN = 'a',
    GAIT_CARRYING = 'p',
    GAIT_ROD = 'r',
    GAIT_STAFF = 'c',
    GAIT_KNIVES = 'd',
    GAIT_EMOTE = 'e',
};
// An id consists of the style's letter and the name of a class of sequences.
constexpr uint32_t GaitSequenceId(std::string_view name, EGaitStyle style = GAIT_UNARMED) {
    char letters[8] = {style};
    std::ranges::copy(name.substr(0, 6), letters + 1);
    return SndKeyFromName(letters);
}

enum EGaitEvent : uint32_t {
    GAIT_EVENT_STRIKE = 1,
    GAIT_EVENT_LEFT_STEP = 2,
    GAIT_EVENT_RIGHT_STEP = 6,
    GAIT_EVENT_NOCK = 19,
    GAIT_EVENT_FOLLOW_THROUGH = 21,  // a second blow
};

// The attachment points that every creature has. Portraits look at GAIT_POINT_BODY, in the chest.
constexpr uint32_t GAIT_POINT_BODY = 0x8EBF, GAIT_POINT_HEAD = 0x9A20;

// The position of a foot at a phase of its cycle, which begins when it touches the ground.
struct Footfall {
    float phase;
    float ahead, lift = 0;
    float pitch = 0;  // in degrees; positive with the heel up
};
struct Stride {
    float speed, seconds;
    float stance;   // the share of the cycle in which the foot is on the ground
    float landing;  // how far forward the foot comes down
    // The foot's path while it is lifted. While it is on the ground, only the pitch of these entries counts.
    TArray<Footfall> path;
};
Footfall GaitStep(const Stride& stride, float phase);

// Inverse kinematics for two bones. Returns the rotations of both, in the model's frame, that bring the end
// as close to the target as possible. At rest the hinge is parallel to x; the joint bends like a knee about
// `hinge`.
struct GaitLimbTurns {
    Turn upper, lower;
};
GaitLimbTurns GaitReach(const Coord3f& upperAtRest, const Coord3f& lowerAtRest, const Coord3f& toTarget,
                        const Coord3f& hinge);

// The rotation of each bone in its parent's frame, and the translation of the bone that carries all others.
struct GaitFrame {
    TArray<Turn> turns;
    uint32_t movedBone;
    Coord3f move = {};
};
// Samples a function of the phase, from 0 to 1, for the sequence's keys.
ModelSequenceDesc GaitRecord(ModelSequenceDesc sequence,
                             const std::function<GaitFrame(float phase)>& frameAt);

// A sine wave of the phase, with its maximum of 1 at `peak`.
inline float GaitWave(float phase, float peak = 0, float cycles = 1) {
    return std::cos(2 * MATH_PI * cycles * (phase - peak));
}
// In degrees: bending forward, leaning to the right, and turning to the right.
struct Attitude {
    float bend = 0, lean = 0, twist = 0;

    Turn ToTurn(float share = 1) const {
        const float radians = share * TURN_DEGREE;
        return TurnAbout(AXIS_UP, twist * radians) * TurnAbout(AXIS_X, bend * radians) *
               TurnAbout(AXIS_FORWARD, -lean * radians);
    }
};
