// The downloader: a file client on the network's thread, and the way to it from the others. While it lives it
// is the supplier of the files that are waited for and that no archive has.
//
//     CDownloader downloader(NetGetLoop(), {.hosts = servers.file, .key = *servers.key, .archive = archive});
//     TRY(DownloadUpdate(downloader, options));                 // see DownloadUpdate.h
//     const CDownloads downloads(&downloader);                  // see Download.h
#pragma once

#include <mutex>
#include <unordered_map>

#include "Base/File/PendingFile.h"
#include "Engine/Event/Event.h"
#include "Vq/Download/DownloadTracker.h"

struct DownloadReport {
    uint32_t order;  // the number of the last one that the status takes into account
    FileClientStatus status;
};
// At once when a list of files is through, and else a few times a second while something changes.
inline constexpr TEventMessage<DownloadReport> DOWNLOAD_EVENT_REPORT{300};
// Game data has proved damaged. Whether it is downloaded anew.
inline constexpr TEventMessage<bool> DOWNLOAD_EVENT_DAMAGE{301};

// Any thread but the loop's may call.
class CDownloader final : private IFileSupplier {
public:
    // The description's functions are the downloader's to set.
    CDownloader(CNetLoop& loop, FileClientDesc desc);
    // What has arrived is in the archive afterwards, though perhaps not committed.
    ~CDownloader();

    // Has the function called on the loop, and the number reported from then on.
    void Order(uint32_t number, std::function<void(CFileClient&)> order);
    // The same, but waits for it.
    void Call(const std::function<void(CFileClient&)>& function);
    void PostReport();

private:
    bool Request(FileId fileId) override;
    bool Replace(FileId fileId) override;

    void OnIndex();
    void OnChange();
    void Report();

    CNetLoop& m_loop;
    const HArchive m_archive;

    // The loop's.
    std::optional<CFileClient> m_client;
    std::optional<CNetTimer> m_reportTimer;
    uint32_t m_order = 0;
    DownloadReport m_reported = {};

    // The supplier's.
    std::mutex m_mutex;
    std::optional<CFileIndex> m_index;
    std::unordered_map<FileId, uint32_t> m_requestedMs;
    std::unordered_set<FileId> m_failed;
    std::unordered_map<FileId, uint32_t> m_replacedCounts;
};
