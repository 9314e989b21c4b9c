// The game view's camera. Other modules switch modes on and off; the most urgent active mode chooses the
// controller, which places the eye in each frame. The camera isn't a frame: the game view passes input and
// messages on to it. There is one camera, on the interactive thread. Up is −z, and angles are radians.
//
//     GmCamReset();                                           // for each map
//     GmCamSetAgent(agent);
//     if (const auto placed = GmCamUpdate(seconds)) m_view = *placed;       // each frame, with a map
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

// The far plane. The near plane is at 1/1024 of it.
constexpr float CAM_FAR_DISTANCE = 48'000;

enum ECamMode {
    CAM_MODE_CINEMATIC,
    CAM_MODE_ORBIT,  // around the player's corpse
    CAM_MODE_FLY,    // a game master's
    CAM_MODE_STICK_WALK,
    CAM_MODE_KEY_WALK,
    CAM_MODE_MOUSE_LOOK,  // has no controller of its own
    CAM_MODE_CURSOR_WALK,
    CAM_MODE_WATCH,     // for observers
    CAM_MODE_DIRECTOR,  // for observers: frames the fight by itself
    CAM_MODE_OUTPOST,   // has no controller of its own
    CAM_MODE_PAIR,
    CAM_MODES,
};

// Drops all modes, the followed agent, buffs and shakes. The player's zoom, pitch and settings stay.
void GmCamReset();
void GmCamSetMode(ECamMode mode, bool isOn);
bool GmCamGetMode(ECamMode mode);

// Nothing if the camera can't be placed, as while the agent has no view. Then the picture stays as it was.
std::optional<UiCameraView> GmCamUpdate(float seconds);
UiCameraView GmCamGetView();
// From the eye to the look-at point; not a unit vector.
Coord3f GmCamGetViewDir(bool useLookBehind = true);
// The usual view behind somebody who stands there. Needs a map.
UiCameraView GmCamGetDefaultView(Coord2f groundPoint, float heading);

// Whom the camera shows

void GmCamSetAgent(AgentId agent);
void GmCamSetMarker(uint32_t marker);
void GmCamAgentRemoved(AgentId agent);
// The camera looks past the followed agent at this one. Setting the same agent again, or none, ends that.
void GmCamSetSubject(AgentId agent);
// The buffs on the player's own character; some change the view.
void GmCamBuffAdded(uint32_t buffId, uint32_t skill);
void GmCamBuffRemoved(uint32_t buffId);

// Input

// The bits of the middle and the right mouse button.
constexpr uint32_t CAM_ROTATE_ZOOM = 0x2, CAM_ROTATE_ANGLES = 0x4;
// `delta` and `viewHeight` are in pixels, with y up.
void GmCamRotate(uint32_t sourceFlags, Coord2f delta, float viewHeight);
// A stick that keeps turning the camera.
void GmCamSetRotateInput(Coord2f input);
// Positive notches zoom in.
void GmCamZoom(int32_t notches);
// For wheels that report parts of a notch, which add up.
void GmCamWheel(float notches);
// The walking stick.
void GmCamSteer(Coord2f stick);
void GmCamSetLookBehind(bool isOn);
// While it is on, turning the camera doesn't turn the character.
void GmCamSetFreeLook(bool isOn);
bool GmCamIsFreeLook();

// The camera swings behind a character that is turned by keys, until the player turns it or picks a target.
void GmCamNoteKeyTurn();
void GmCamNoteSelect();
void GmCamNoteClickSelect();

// The keys of CAM_MODE_FLY. Returns whether the key was one of them.
void GmCamFlyRegisterKeys(FrameId frame);
bool GmCamFlyKeyDown(uint32_t key);
void GmCamFlyKeyUp(uint32_t key);

// Shakes. The values come from the server; infinite ones and NaN are dropped.

void GmCamShake(float amplitude, float seconds);
void GmCamShakeSmooth(float amplitude, float periodSeconds, float seconds);
// Shakes less, the further the controlled character is away.
void GmCamShakeAtAgent(float amplitude, float seconds, AgentId agent);
void GmCamShakeAtPoint(float amplitude, float seconds, Coord2f point);

// Settings

void GmCamSetInvertY(bool isOn);
void GmCamSetFov(float degrees);
void GmCamSetRotationSpeed(float factor);
