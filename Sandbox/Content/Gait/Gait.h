// What all creatures' motion is made of: the ids and events that the game knows, legs that reach for a place,
// and feet that stand still on the ground that passes under them.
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

// What a figure holds is its style; one that it lacks a sequence for falls back on the others.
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
// The id spells the style's letter, and then the name of a class of sequences.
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

// The attachment points that every creature has. Portraits look at the first, which is in the chest.
constexpr uint32_t GAIT_POINT_BODY = 0x8EBF, GAIT_POINT_HEAD = 0x9A20;

// Where a foot is at a phase of its cycle, which begins as it lands.
struct Footfall {
    float phase;
    float ahead, lift = 0;
    float pitch = 0;  // in degrees; the heel is up when it is positive
};
struct Stride {
    float speed, seconds;
    float stance;   // the part of the cycle for which the foot is down
    float landing;  // how far ahead it comes down
    // Between the landings. While the foot is down, only their pitch counts.
    TArray<Footfall> path;
};
Footfall GaitStep(const Stride& stride, float phase);

// Two-bone IK. Gives the turns from rest of the upper and the lower bone, both in the model's frame, that
// bring the end as near to the target as it gets. At rest the hinge lies along x; the joint bends the way a
// knee does about `hinge`.
struct GaitLimbTurns {
    Turn upper, lower;
};
GaitLimbTurns GaitReach(const Coord3f& upperAtRest, const Coord3f& lowerAtRest, const Coord3f& toTarget,
                        const Coord3f& hinge);

// For each bone its turn in its parent's frame, and how far the one that carries all others is moved.
struct GaitFrame {
    TArray<Turn> turns;
    uint32_t movedBone;
    Coord3f move = {};
};
// Samples a function of the phase into the sequence's keys.
ModelSequenceDesc GaitRecord(ModelSequenceDesc sequence,
                             const std::function<GaitFrame(float phase)>& frameAt);

// A sine of the phase, which is 1 at `peak`.
inline float GaitWave(float phase, float peak = 0, float cycles = 1) {
    return std::cos(2 * MATH_PI * cycles * (phase - peak));
}
// In degrees: forward, to the right, and round to the right.
struct Attitude {
    float bend = 0, lean = 0, twist = 0;

    Turn ToTurn(float share = 1) const {
        const float radians = share * TURN_DEGREE;
        return TurnAbout(AXIS_UP, twist * radians) * TurnAbout(AXIS_X, bend * radians) *
               TurnAbout(AXIS_FORWARD, -lean * radians);
    }
};
