// The room around the listener, blended out of the places that scripts mark, and the walls between a sound
// and the listener.
#pragma once

#include "Engine/Sound/SndState.h"

class CSound;

// False when the file gives no presets.
bool SndReverbLoadPresets(const FilePath& path);
void SndReverbClear();
// Tells the device the environment, as the player wants it.
void SndReverbApply();
// From the first four sounds that mark a place.
void SndReverbBlend(std::span<CSound* const> zones);

// Per sound: what walls do to it.
struct SndOcclusion {
    float gain = 1;
    float target = 1;
    uint32_t nextTestMs = 0;
    bool isTested = false;
};
// Starts a frame's tests, of which there are few.
void SndReverbBeginFrame();
SndReverbSend SndReverbGetSend(const Coord3f& position, int32_t effects, SndOcclusion& occlusion);
