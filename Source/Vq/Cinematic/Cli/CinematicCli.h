// The cinematic client: plays the server's cut-scenes on the map and the agent views. UiMsgCinematic.h has
// its broadcasts. The state belongs to the current context.
//
//     if (CinematicCliIsRunning()) camera.Show(CinematicCliGetCamera(seconds).view);   // in each frame
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

// Gives the state to each context that is made afterwards, and message handlers to the game channel. Call it
// at start-up, where agents are registered.
void CinematicCliRegister();
// Call it when the player leaves a game. Broadcasts nothing.
void CinematicCliReset();

struct CineFrame {
    UiCameraView view;
    bool isMoving;  // between keyframes
    bool isLast;    // the cinematic has ended
};
bool CinematicCliIsRunning();
// Advances the running script, and returns its camera. There must be one.
CineFrame CinematicCliGetCamera(float seconds);
// Asks the server to skip the cinematic. It may wait for the other players' consent.
void CinematicCliSendSkip();
// The agent of VQ_AGENTDEF_CINEMATIC, which marks where the scene is played; 0 if there is none.
AgentId CinematicCliGetActor();
