// Reverb and occlusion: the room around the listener, blended out of the places that scripts mark, and the
// walls between a sound and the listener.
#pragma once

#include "Base/Services/Profile.h"
#include "Engine/Sound/SndState.h"

// False when the file gives no presets.
bool SndReverbLoadPresets(const FilePath& path);
bool SndReverbReadPresets(const CProfile& profile);
void SndReverbClear();
// Leaves the room for the one without a zone, or for silence when the player wants no reverb.
void SndReverbApply();
// A sound that gives its place a room: the number of a preset, and how much of it.
struct SndReverbZone {
    int32_t preset;
    float weight;
};
// Out of the first four. Without any, the room stays as it is.
void SndReverbBlend(std::span<const SndReverbZone> zones);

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
