// The state that the camera's controllers share: where the eye is and where it shall be, and how long ago the
// player did what. Controllers set the targets, and GmCamSolve moves the rest towards them.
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
// The rate of the eye, the look-at point and the field of view, which smooth everything once more.
constexpr float CAM_SMOOTH_RATE = 10;

// The share of the way to its goal that a value covers in this time.
constexpr float GmCamFraction(float rate, float seconds) { return std::clamp(rate * seconds, 0.f, 1.f); }

struct CamRange {
    float min, max;
};
constexpr CamRange CAM_USUAL_LIMITS = {25, 900};

// The pitch for each distance. It rises steeply at first.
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
    // Whether the goal is too far away for anything but a teleport. Also true for the first goal.
    bool IsLeapTo(const Coord3f& newGoal) const;
    // Follow and FollowAround jump at once if IsLeapTo says so, so that the camera doesn't swoop.
    void Follow(const Coord3f& newGoal, float seconds);
    void FollowAround(const Coord3f& newGoal, const Coord3f& center, float seconds);
};

// Seconds since each of these happened.
struct CamTimers {
    float keyTurn = CAM_FOREVER;  // since the player began to turn by keys
    float input = CAM_FOREVER;    // since any rotating or zooming
    float select = CAM_FOREVER, clickSelect = CAM_FOREVER;
    float reset = 0;
    float zoom = CAM_FOREVER;

    void Advance(float seconds);
    // Whether the player has left the camera alone for so long.
    bool IsIdleFor(float seconds) const { return input >= seconds && reset >= seconds; }
};

struct CCameraState {
    // For a new map. The player's own targets, the limits and the curve stay.
    void Reset();

    // With `isImmediate` the present value jumps along with the target.
    void AddYaw(float delta, bool isImmediate);
    void AddPitch(float delta, bool isImmediate);
    void AddDistance(float delta, bool isImmediate);
    void SetTargetYaw(std::optional<float> heading);
    void SetYawToward(Coord2f direction) { SetTargetYaw(MathHeading(direction)); }
    // For a controller that only looks on: the pitch follows the distance by the curve, starting from the
    // present view.
    void TakeFromUser(const CamPitchCurve& newCurve, float newDistance);
    // Returns to the yaw and distance that the player chose. The pitch goes on by the last curve until he
    // changes it himself.
    void BecomeUsers();

    // The usual effect of input. `delta` is in pixels.
    void Turn(Coord2f delta, bool isImmediate);
    void DragZoom(float viewHeights);
    void Zoom(int32_t notches);

    // The direction from the eye to the look-at point, once they are set.
    std::optional<float> GetViewYaw() const;
    void SmoothFov(float goal, float seconds) {
        fov += (goal - fov) * GmCamFraction(CAM_SMOOTH_RATE, seconds);
    }

    // A yaw that isn't set comes from the controller's heading. A positive pitch looks down.
    std::optional<float> yaw, targetYaw;
    float pitch = 0, targetPitch = CAM_DEFAULT_PITCH;
    float distance = CAM_DEFAULT_DISTANCE, targetDistance = CAM_DEFAULT_DISTANCE;
    float lookHeight = 0, targetLookHeight = 0;
    CamRange limits = CAM_USUAL_LIMITS;
    CamPitchCurve curve;
    bool isPitchFree = true;  // otherwise the curve sets the pitch
    float rate = CAM_USUAL_RATE;

    // While isUsers is set, changes of the targets are copied to the two values below.
    bool isUsers = false;
    std::optional<float> persistentYaw;
    float persistentDistance = CAM_DEFAULT_DISTANCE;

    bool isFreeLook = false;
    bool testsSight = true;         // the eye moves in front of walls that hide the look-at point
    bool avoidsTerrain = true;      // the eye rises over hills
    bool keepsAboveGround = false;  // the eye only stays above the ground

    bool isFirstPerson = false;
    float firstPersonRelease = 0;                  // notches of zooming out, soon forgotten
    bool hasHighView = false, hasLowView = false;  // set by buffs

    CamTimers since;
    CamPoint eye, lookAt;
    CamPoint reverseEye;  // on the opposite side, for looking behind
    float fovSetting = MathRadians(75), fov = fovSetting;
    float rotationSpeed = 1;
    TArray<Coord3f> terrainProfile;  // a member only to reuse its memory
};
