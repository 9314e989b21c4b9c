// Music: one piece at a time. What is asked for next waits until the current one has faded out.
#pragma once

#include <memory>

#include "Engine/Sound/SndState.h"

// Three values that a script gives the music plug-in.
struct SndMusicStart {
    int32_t values[3] = {};
};

// A piece that somebody asked for. When the last reference goes, it fades out.
class CSndMusicHandle;
using SndMusic = std::shared_ptr<CSndMusicHandle>;

SndMusic SndMusicPlay(const FilePath& name, const SndPlayInfo& info, const SndMusicStart& start);
bool SndMusicIsActive(const SndMusic& music);
void SndMusicSetVolume(const SndMusic& music, float volume);

void SndMusicUpdate();
void SndMusicUpdateVolume();
void SndMusicFadeAll(uint32_t ms = 1000);
void SndMusicDestroyAll();
uint32_t SndMusicGetStreams();
