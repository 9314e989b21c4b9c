// The start: bringing the archive up to date before the game's window opens. That is the files that the
// client can't start without, and those that it had in an older version.
#pragma once

#include "Vq/Download/Downloader.h"

struct DownloadUpdateOptions {
    bool wantsAll = false;  // every file that the server has
    // Is called many times a second, shows the progress and lets a little time pass. False ends the update.
    std::function<bool(const DownloadStats& stats, bool isDiskFull)> wait;
};

enum EDownloadUpdate {
    DOWNLOAD_UPDATE_DONE,  // and committed
    DOWNLOAD_UPDATE_ENDED,
    DOWNLOAD_UPDATE_OLD_BUILD,  // the server wants a newer client
};

// The failure's text is for the player.
Result<EDownloadUpdate> DownloadUpdate(CDownloader& downloader, const DownloadUpdateOptions& options);
