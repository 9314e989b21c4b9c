// The update of the game data before the game's window opens.
#pragma once

#include "Vq/Download/Downloader.h"

struct Update {
    std::unique_ptr<CDownloader> downloader;  // null where there is no file server, and in a playback
    bool goesOn = true;                       // false when the player or a switch wants the client to end
};

// Brings the default archive up to date, behind the splash if that takes a while.
Result<Update> UpdateRun();
