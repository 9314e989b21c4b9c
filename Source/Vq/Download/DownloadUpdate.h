// Updates the archive before the game's window opens: downloads files without which the client can't start,
// and replaces files whose versions are outdated.
#pragma once

#include "Vq/Download/Downloader.h"

struct DownloadUpdateOptions {
    bool wantsAll = false;  // downloads every file that the server has
    // Called many times a second. Shows the progress, and waits a little. Returns false to end the update.
    std::function<bool(const DownloadStats& stats, bool isDiskFull)> wait;
};

enum EDownloadUpdate {
    DOWNLOAD_UPDATE_DONE,  // and committed
    DOWNLOAD_UPDATE_ENDED,
    DOWNLOAD_UPDATE_OLD_BUILD,  // the server wants a newer client
};

// The error text is for the player.
Result<EDownloadUpdate> DownloadUpdate(CDownloader& downloader, const DownloadUpdateOptions& options);
