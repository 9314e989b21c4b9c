// Walking: turns keys, the mouse and sticks into goals for the player's character, as few as will do, and has
// the camera follow in the way that suits each. It needs no frame: the game view feeds it. On the interactive
// thread. Screen points go from −1 to 1, with y up. Without a player, nothing moves.
//
//     GmWalkSetPlayer(player);                      // for each map, after GmCamReset
//     if (GmWalkKeyDown(key.key)) return;
//     GmWalkSetCamera(camera);                      // each frame
//     GmWalkUpdate(seconds);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Scene/GrTransform.h"

// Both let go of all keys and buttons. The second also switches double taps off.
void GmWalkSetPlayer(uint32_t player);
void GmWalkShutdown();
// Twice forward is auto-run, twice backward turns around.
void GmWalkEnableDoubleTap(bool isOn);
// The one that drew the last frame, by which screen points are found on the ground.
void GmWalkSetCamera(HGrCamera camera);
void GmWalkUpdate(float seconds);
// What a click there would mean. None in the sky.
std::optional<AgentPoint> GmWalkFindGround(Coord2f screenPoint);

// Keys. Both return whether the command is one of walking's.

void GmWalkRegisterKeys(FrameId frame);
bool GmWalkKeyDown(uint32_t key);
bool GmWalkKeyUp(uint32_t key);
void GmWalkStopAutoRun();

// x is right and y forward, as the camera looks.
void GmWalkSetStick(Coord2f stick);

// The mouse. While the left button stays down, the character follows the cursor.

void GmWalkClickGround(Coord2f screenPoint);
// The left button went down, but not to walk there.
void GmWalkPressGround();
void GmWalkReleaseGround();
void GmWalkMouseMove(Coord2f screenPoint);
// The buttons of a mouse message. With `endsOutsideMove` the player takes over again.
void GmWalkButtons(uint32_t heldButtons, bool endsOutsideMove);

// Something else moves the character: keys that are down count for nothing until the next input.
void GmWalkFlush();
void GmWalkToPoint(const AgentPoint& point);

// A game master puts his character there at once.
void GmWalkSendScreenPoint(Coord2f screenPoint);
void GmWalkSendStartPoint(size_t index);
