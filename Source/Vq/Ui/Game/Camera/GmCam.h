// The game view's camera. Others ask for modes; the most urgent of these chooses the controller, which places
// the eye in each frame. It needs no frame: the game view feeds it input and messages. There is one, on the
// interactive thread. Up is −z, and angles are radians.
//
//     GmCamReset();                                           // for each map
//     GmCamSetAgent(agent);
//     if (const auto placed = GmCamUpdate(seconds)) m_view = *placed;       // each frame, with a map
#pragma once

#include <optional>
#include <span>

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

// What is further away, or nearer than 1/1024 of it, isn't drawn.
constexpr float CAM_FAR_DISTANCE = 48'000;

enum ECamMode {
    CAM_MODE_CINEMATIC,
    CAM_MODE_ORBIT,  // around the player's corpse
    CAM_MODE_FLY,    // a game master's
    CAM_MODE_STICK_WALK,
    CAM_MODE_KEY_WALK,
    CAM_MODE_MOUSE_LOOK,  // chooses no controller
    CAM_MODE_CURSOR_WALK,
    CAM_MODE_WATCH,     // an observer's
    CAM_MODE_DIRECTOR,  // an observer's that frames the fight by itself
    CAM_MODE_OUTPOST,   // chooses no controller
    CAM_MODE_PAIR,
    CAM_MODES,
};

// Drops all modes, whom it follows, buffs and shakes. The player's zoom and pitch, and the settings, stay.
void GmCamReset();
void GmCamSetMode(ECamMode mode, bool isOn);
bool GmCamGetMode(ECamMode mode);

// Nothing when it can't be placed, as while the agent has no view: the picture stays as it was.
std::optional<UiCameraView> GmCamUpdate(float seconds);
UiCameraView GmCamGetView();
// From the eye to what it looks at; not a unit vector.
Coord3f GmCamGetViewDir(bool useLookBehind = true);
// As it would stand behind someone there. Needs a map.
UiCameraView GmCamGetDefaultView(Coord2f groundPoint, float heading);

// Whom it shows

void GmCamSetAgent(AgentId agent);
void GmCamSetMarker(uint32_t marker);
void GmCamAgentRemoved(AgentId agent);
// It keeps looking past the followed agent at this one. The same again, or none, ends that.
void GmCamSetSubject(AgentId agent);
// The buffs on the player's own character; some change the view.
void GmCamBuffAdded(uint32_t buffId, uint32_t skill);
void GmCamBuffRemoved(uint32_t buffId);

// One whom the player fights or talks to, or 0. Until the player moves the camera himself, it goes round to
// bring him into view.
void GmCamSetCompany(AgentId agent);
// The chests of the one whom it follows, and of his company: nothing should hide them. They hold until the
// next call.
std::span<const Coord3f> GmCamGetFigures();

// Input

// The bits are those of the middle and the right mouse button.
constexpr uint32_t CAM_ROTATE_ZOOM = 0x2, CAM_ROTATE_ANGLES = 0x4;
// The delta and the view's height are pixels; y is up.
void GmCamRotate(uint32_t sourceFlags, Coord2f delta, float viewHeight);
// A stick that keeps turning it.
void GmCamSetRotateInput(Coord2f input);
// Positive comes nearer.
void GmCamZoom(int32_t notches);
// A wheel that turns by parts of a notch: they add up.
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

// The keys of CAM_MODE_FLY. A press returns whether it was one of them.
void GmCamFlyRegisterKeys(FrameId frame);
bool GmCamFlyKeyDown(uint32_t key);
void GmCamFlyKeyUp(uint32_t key);

// Shakes. They come from the server: those that aren't finite are dropped.

void GmCamShake(float amplitude, float seconds);
void GmCamShakeSmooth(float amplitude, float periodSeconds, float seconds);
// Weaker the further the controlled character is from there.
void GmCamShakeAtAgent(float amplitude, float seconds, AgentId agent);
void GmCamShakeAtPoint(float amplitude, float seconds, Coord2f point);

// Settings

void GmCamSetInvertY(bool isOn);
void GmCamSetFov(float degrees);
void GmCamSetRotationSpeed(float factor);
