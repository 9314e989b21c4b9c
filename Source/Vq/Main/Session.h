// What a session starts from: the command line, and files of earlier sessions such as preferences and
// templates. An event file has copies of them all, so that a playback starts in the same state.
#pragma once

#include "Engine/Event/EventFile.h"

struct Session {
    std::unique_ptr<EventRecorder> recorder;
    std::unique_ptr<EventPlayer> player;
};

// Loads the preferences, and opens the event files that the command line names. The default archive must
// exist. In a playback that is a new one: the client's own files come from the recording, and the game data
// from the archive of the recorded session, or else from the one at `archivePath`.
Result<Session> SessionOpen(const std::string& archivePath);
// Tells the player if the saved options are damaged or lost. Call it before anything writes to the archive:
// after its first commit, lost files can't be noticed any more.
void SessionTellLostOptions();
