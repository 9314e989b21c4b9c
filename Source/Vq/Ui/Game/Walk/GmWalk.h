// Walking: turns keys, mouse and sticks into goals for the player's character, as few as possible, and has
// the camera follow in the mode that suits each. It is no frame: the game view passes the input on to it. On
// the interactive thread. Screen points go from −1 to 1, with y up. Without a player, nothing moves.
//
//     GmWalkSetPlayer(player);                      // for each map, after GmCamReset
//     if (GmWalkKeyDown(key.key)) return;
//     GmWalkSetCamera(camera);                      // each frame
//     GmWalkUpdate(seconds);
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Scene/GrTransform.h"

// Both functions release all keys and buttons. GmWalkShutdown also switches double taps off.
void GmWalkSetPlayer(uint32_t player);
void GmWalkShutdown();
// Tapping forward twice starts auto-run, backward twice turns around.
void GmWalkEnableDoubleTap(bool isOn);
// The camera that drew the last frame. It is used to find screen points on the ground.
void GmWalkSetCamera(HGrCamera camera);
void GmWalkUpdate(float seconds);
// The ground that a click at this point would mean. None in the sky.
std::optional<AgentPoint> GmWalkFindGround(Coord2f screenPoint);

// Keys. GmWalkKeyDown and GmWalkKeyUp return whether the key is one of walking's commands.

void GmWalkRegisterKeys(FrameId frame);
bool GmWalkKeyDown(uint32_t key);
bool GmWalkKeyUp(uint32_t key);
void GmWalkStopAutoRun();

// x is right and y forward, as seen by the camera.
void GmWalkSetStick(Coord2f stick);

// The mouse. While the left button stays down, the character follows the cursor.

void GmWalkClickGround(Coord2f screenPoint);
// The left button was pressed, but not to walk to that point.
void GmWalkPressGround();
void GmWalkReleaseGround();
void GmWalkMouseMove(Coord2f screenPoint);
// The buttons of a mouse message. With `endsOutsideMove` the player takes back control from whatever moves
// his character.
void GmWalkButtons(uint32_t heldButtons, bool endsOutsideMove);

// Something else moves the character. Keys that are held are ignored until the next input.
void GmWalkFlush();
void GmWalkToPoint(const AgentPoint& point);

// Puts a game master's character there at once.
void GmWalkSendScreenPoint(Coord2f screenPoint);
void GmWalkSendStartPoint(size_t index);
