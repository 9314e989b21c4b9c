// What a session starts from: the switches, and what earlier ones have left, such as preferences and
// templates. An event file holds it all, so that a playback starts alike, whatever the player has changed
// since.
#pragma once

#include "Engine/Event/EventFile.h"

struct Session {
    std::unique_ptr<EventRecorder> recorder;
    std::unique_ptr<EventPlayer> player;
};

// Loads the preferences, and opens the event files that the switches name. Needs the default archive, which
// in a playback is a new one: it gets the client's own files from the recording. The game data come from the
// archive that the session had, or else from the given one.
Result<Session> SessionOpen(const std::string& archivePath);
// Tells the player when this computer's options are damaged or gone. Comes before anything else writes to the
// archive: from its first commit on, nobody knows that files have been lost.
void SessionTellLostOptions();
