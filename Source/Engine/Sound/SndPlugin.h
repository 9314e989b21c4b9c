// The music plug-in: a library of the player's choice that makes music by itself, to fit what goes on. Its
// path stands in the settings file under [SongStream] MusicPath. Without one, music comes from files.
#pragma once

#include "Engine/Sound/SndTask.h"

enum ESndPlugin { SND_PLUGIN_NONE, SND_PLUGIN_FAILED, SND_PLUGIN_LOADED, SND_PLUGIN_PLAYING };

void SndPluginLoad();
void SndPluginUnload();
ESndPlugin SndPluginGetStatus();

// What the library is told when it starts.
struct SndPluginStart {
    int32_t version = 1;
    int32_t eventId = 0;
    int32_t mission = 0;
    int32_t values[3] = {};
};
// Null when there is no plug-in, or it plays already or doesn't want to. The source runs dry at the stop.
std::unique_ptr<ISndSource> SndPluginPlay(const SndPluginStart& start);
void SndPluginStop();
int32_t SndPluginGetVolume();  // hundredths of decibels
