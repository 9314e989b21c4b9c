// What the camera's controllers share and hand on to each other: where the eye is, where it is to go, and how
// long ago the player did what. Controllers set the targets; GmCamSolve moves the rest towards them.
#pragma once

#include <limits>
#include <optional>

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"

constexpr float CAM_FOREVER = std::numeric_limits<float>::infinity();
constexpr float CAM_DEFAULT_DISTANCE = 400, CAM_DEFAULT_PITCH = 0.224f;
constexpr float CAM_MAX_PITCH = MathRadians(54);
// How fast the camera usually follows, per second. It comes back to this rate only gradually.
constexpr float CAM_USUAL_RATE = 6;
// That of the eye, the look-at point and the field of view, which smooths all else once more.
constexpr float CAM_SMOOTH_RATE = 10;

// How much of the way to its goal a value goes in that time.
constexpr float GmCamFraction(float rate, float seconds) { return std::clamp(rate * seconds, 0.f, 1.f); }

struct CamRange {
    float min, max;
};
constexpr CamRange CAM_USUAL_LIMITS = {25, 900};

// The pitch that goes with a distance: it rises steeply at first.
struct CamPitchCurve {
    CamRange distance = CAM_USUAL_LIMITS;
    CamRange pitch = {MathRadians(-22.5f), MathRadians(30)};

    float GetPitch(float atDistance) const;
};

// A point that follows its goal. The first goal is where it starts.
struct CamPoint {
    Coord3f current{}, goal{};
    bool isSet = false;

    void Set(const Coord3f& point) { *this = {point, point, true}; }
    void Approach(const Coord3f& newGoal, float seconds, float rate, float maxSpeed = CAM_FOREVER);
    // Too far for anything but a teleport, or the first goal.
    bool IsLeapTo(const Coord3f& newGoal) const;
    // These two cut to such a goal, so that there is no swoop.
    void Follow(const Coord3f& newGoal, float seconds);
    void FollowAround(const Coord3f& newGoal, const Coord3f& center, float seconds);
};

// Seconds since each last happened.
struct CamTimers {
    float keyTurn = CAM_FOREVER;  // began
    float input = CAM_FOREVER;    // of any rotating or zooming
    float select = CAM_FOREVER, clickSelect = CAM_FOREVER;
    float company = CAM_FOREVER;  // was chosen
    float reset = 0;
    float zoom = CAM_FOREVER;

    void Advance(float seconds);
    // Whether the player has left the camera alone for so long.
    bool IsIdleFor(float seconds) const { return input >= seconds && reset >= seconds; }
};

struct CCameraState {
    // For a new map. The player's own targets stay, the limits and the curve.
    void Reset();

    // With `isImmediate` the present value jumps too.
    void AddYaw(float delta, bool isImmediate);
    void AddPitch(float delta, bool isImmediate);
    void AddDistance(float delta, bool isImmediate);
    void SetTargetYaw(std::optional<float> heading);
    void SetYawToward(Coord2f direction) { SetTargetYaw(MathHeading(direction)); }
    // For a controller that only looks on: the pitch follows the distance, from where the camera is.
    void TakeFromUser(const CamPitchCurve& newCurve, float newDistance);
    // Goes back to the yaw and distance that the player chose. His pitch comes back with the second
    // controller of his, as when he walks on, or on the next map: the first one still looks from where it
    // finds itself.
    void BecomeUsers();
    void RestoreUserPitch(bool isImmediate);

    // What input does, unless a controller says otherwise. The delta is pixels.
    void Turn(Coord2f delta, bool isImmediate);
    void DragZoom(float viewHeights);
    void Zoom(int32_t notches);

    // From the eye to the look-at point, once there are such.
    std::optional<float> GetViewYaw() const;
    void SmoothFov(float goal, float seconds) {
        fov += (goal - fov) * GmCamFraction(CAM_SMOOTH_RATE, seconds);
    }

    // A yaw that isn't set is taken from the controller's heading. A positive pitch looks down.
    std::optional<float> yaw, targetYaw;
    float pitch = 0, targetPitch = CAM_DEFAULT_PITCH;
    float distance = CAM_DEFAULT_DISTANCE, targetDistance = CAM_DEFAULT_DISTANCE;
    float lookHeight = 0, targetLookHeight = 0;
    CamRange limits = CAM_USUAL_LIMITS;
    CamPitchCurve curve;
    bool isPitchFree = true;  // otherwise the curve gives it
    float rate = CAM_USUAL_RATE;

    // While the camera is the user's, these take every change of their targets.
    bool isUsers = false;
    std::optional<float> persistentYaw;
    float persistentDistance = CAM_DEFAULT_DISTANCE;
    std::optional<float> userPitch;  // while the curve isn't his

    AgentId company = 0;  // to be kept in view

    bool isFreeLook = false;
    std::optional<float> pushedYaw;  // that of the view, while walls keep the eye from where it should be
    bool testsSight = true;          // the eye comes in front of what hides the look-at point
    bool avoidsTerrain = true;       // it rises over hills,
    bool keepsAboveGround = false;   // or else simply stays high

    bool isFirstPerson = false;
    float firstPersonRelease = 0;                  // notches out, which are soon forgotten
    bool hasHighView = false, hasLowView = false;  // by buffs

    CamTimers since;
    CamPoint eye, lookAt;
    CamPoint reverseEye;  // on the far side, looking back
    float fovSetting = MathRadians(75), fov = fovSetting;
    float rotationSpeed = 1;
    TArray<Coord3f> terrainProfile;  // only kept for its memory
};
