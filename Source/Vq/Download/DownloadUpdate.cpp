#include "Vq/Download/DownloadUpdate.h"

#include "Base/Rtl/Time.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Download/Assets.h"

namespace {

// The pauses between tries add up to some seconds for the first connection, and to some minutes later.
constexpr uint32_t TRIES_AT_FIRST = 5, TRIES_ON_THE_WAY = 12;

void WantFiles(CFileClient& client, bool wantsAll) {
    client.Want(std::array{FILE_SPLASH}, FILE_PRIORITY_HIGH);
    client.Want(client.GetIndex().List(wantsAll ? std::nullopt : std::optional(FILE_STAGE_START)),
                FILE_PRIORITY_NORMAL);
}

Failure DescribeFailure(std::span<const NetHost> hosts, ENetError error) {
    if (error == NET_ERR_SERVER_NOT_TRUSTED)
        return Fail("The file server has another key than this client was given.");
    std::string names;
    for (const NetHost& host : hosts) StrAppendf(names, "%s:%u, ", host.name, host.port);
    return Fail("%s (%sCode=%03u)", ConstTxtEmbGet(TEXTEMB_UNABLE_TO_CONNECT), names, error);
}

}  // namespace

Result<EDownloadUpdate> DownloadUpdate(CDownloader& downloader, const DownloadUpdateOptions& options) {
    FileClientStatus status;
    CDownloadTracker tracker(status, TimeGetMs());
    for (;;) {
        downloader.Call([&](CFileClient& client) {
            if (!status.hasIndex && client.GetStatus().hasIndex) WantFiles(client, options.wantsAll);
            status = client.GetStatus();
        });
        if (status.hasIndex && !status.wantedFiles) break;
        if (!status.link.isConnected && status.link.lastError == NET_ERR_OLD_BUILD)
            return DOWNLOAD_UPDATE_OLD_BUILD;
        if (status.link.failedTries >= (status.hasIndex ? TRIES_ON_THE_WAY : TRIES_AT_FIRST))
            return DescribeFailure(downloader.GetHosts(), status.link.lastError);
        if (!options.wait(tracker.Update(status, TimeGetMs()), status.isDiskFull))
            return DOWNLOAD_UPDATE_ENDED;
    }
    TRY(ArchiveCommit({}));
    if (status.failedFiles)
        return Fail("%s The server didn't deliver %u of its files.", ConstTxtEmbGet(TEXTEMB_DOWNLOAD_FAILED),
                    status.failedFiles);
    return DOWNLOAD_UPDATE_DONE;
}
