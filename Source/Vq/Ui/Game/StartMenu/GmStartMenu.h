// The start menu: a button on the HUD that lists the game's windows. Its items can be dragged out, and stay
// on the view as icons, whose places are preferences. What it says to the view stands in GmStartMenuMsg.h.
// On the interactive thread.
//
//     panels.startMenu = &GmStartMenuProc;
//     panels.startMenuItems = GmStartMenuGetHooks();
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

extern const TFrameProc<> GmStartMenuProc;

GmPanels::StartMenu GmStartMenuGetHooks();
