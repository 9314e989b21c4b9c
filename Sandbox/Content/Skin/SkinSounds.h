// The interface's sounds: wood, parchment and glass, short and in one key. Asset tables use them like this:
//
//     sound  SOUND_NAME_TYPED  0x130010  SynthUiClick
#pragma once

#include "Sandbox/Content/Audio/Synth.h"

CSynth SynthUiClick();
CSynth SynthUiTick();
CSynth SynthUiOpen();
CSynth SynthUiClose();
CSynth SynthUiRefuse();
CSynth SynthUiNotice();
