// What a session starts from: the switches and the preferences. An event file holds them too, so that a
// playback starts alike, whatever the player has changed since.
#pragma once

#include "Engine/Event/EventFile.h"

struct Session {
    std::unique_ptr<EventRecorder> recorder;
    std::unique_ptr<EventPlayer> player;
};

// Loads the preferences, and opens the event files that the switches name. Needs the archive.
Result<Session> SessionOpen();
