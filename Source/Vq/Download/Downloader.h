// The downloader: a file client on the network's thread, and the way to it from other threads. While it
// exists, it supplies awaited files that no archive has.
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
    uint32_t order;  // the last order that the status includes
    FileClientStatus status;
};
// Posted at once when a list of files is complete, otherwise a few times a second while something changes.
inline constexpr TEventMessage<DownloadReport> DOWNLOAD_EVENT_REPORT{300};
// Game data has proved damaged. The value says whether it is being downloaded again.
inline constexpr TEventMessage<bool> DOWNLOAD_EVENT_DAMAGE{301};

// Any thread except the network's may call.
class CDownloader final : private IFileSupplier {
public:
    // The downloader sets the functions in `desc` itself.
    CDownloader(CNetLoop& loop, FileClientDesc desc);
    // Everything received is in the archive afterwards, though perhaps not committed.
    ~CDownloader();

    // Calls the function on the network's thread. Later reports have this number.
    void Order(uint32_t number, std::function<void(CFileClient&)> order);
    // Like Order, but waits for the function's end.
    void Call(const std::function<void(CFileClient&)>& function);
    void PostReport();
    std::span<const NetHost> GetHosts() const { return m_hosts; }

private:
    bool Request(FileId fileId) override;
    bool IsListed(FileId fileId) override;
    bool Replace(FileId fileId) override;

    void OnIndex();
    void OnChange();
    void Report();

    CNetLoop& m_loop;
    const HArchive m_archive;
    const TArray<NetHost> m_hosts;

    // For the network's thread.
    std::optional<CFileClient> m_client;
    std::optional<CNetTimer> m_reportTimer;
    uint32_t m_order = 0;
    DownloadReport m_reported = {};

    // For the IFileSupplier functions, on any thread.
    std::mutex m_mutex;
    std::optional<CFileIndex> m_index;
    std::unordered_map<FileId, uint32_t> m_requestedMs;
    std::unordered_set<FileId> m_failed;
    std::unordered_map<FileId, uint32_t> m_replacedCounts;
};
