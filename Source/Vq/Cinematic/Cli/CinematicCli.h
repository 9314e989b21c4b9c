// The cinematic client: the server's cut-scenes, played on the map and the agent views. It tells the
// interface what to show (UiMsgCinematic.h). The state belongs to the current context.
//
//     if (CinematicCliIsRunning()) camera.Show(CinematicCliGetCamera(seconds).view);   // in each frame
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

// Gives every context that is made from now on its record, and the game channel its messages. At start-up,
// with the agents'.
void CinematicCliRegister();
// When the player leaves a game. The interface isn't told.
void CinematicCliReset();

struct CineFrame {
    UiCameraView view;
    bool isMoving;  // between keyframes
    bool isLast;    // the cinematic has ended with it
};
bool CinematicCliIsRunning();
// Moves the script on. Only while one is running.
CineFrame CinematicCliGetCamera(float seconds);
// Asks the server, which may wait for the other players to agree.
void CinematicCliSendSkip();
// The agent of VQ_AGENTDEF_CINEMATIC, which stands where the scene is played; 0 without one.
AgentId CinematicCliGetActor();
