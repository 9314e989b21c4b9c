// Starts and stops the frame engine. It has no loop of its own: in each step of the current event context it
// takes the input, fires timers, lays the frames out, draws them and ends the graphics frame.
//
//     FrameInit(device);
//     FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, UiRootProc());
//     context.Run();
//     FrameShutdown();
//
// While an event file is played back and the working directory has a folder "Capture", each picture is
// written there. On the interactive thread.
#pragma once

#include "Engine/Gr/Device/GrDevice.h"

// The device is the default one. The event context outlives the engine.
void FrameInit(const HGrDevice& device);
// Destroys all frames, and forgets fonts, text styles, forms and settings. Not from a frame's handler.
void FrameShutdown();
