// The file client downloads files into an archive. It first updates the archive's index, and then fetches the
// wanted files with all their dependencies. Other threads check, expand and store the files, and they are
// committed in batches. Used on its loop's thread; the game uses Download.h.
//
//     CFileClient client(loop, {.hosts = servers.file, .key = *servers.key, .archive = ArchiveGetDefault()});
//     client.Want(fileIds, FILE_PRIORITY_HIGH);
//     ...                                                         // until GetStatus().wantedFiles is 0
#pragma once

#include <unordered_set>

#include "Net/Conn/NetJobs.h"
#include "Net/FileCli/FileLink.h"
#include "Net/FileCli/FileQueue.h"

struct FileClientDesc {
    TArray<NetHost> hosts;
    DhNumber key;
    HArchive archive;
    TArray<FileExpander> expanders = {};
    // Called on the loop: onIndex when the archive has the server's index (at first, and when it changes),
    // onChange when the status changes, and onFailed when a file is given up.
    std::function<void()> onIndex = [] {};
    std::function<void()> onChange = [] {};
    std::function<void(FileId fileId)> onFailed = [](FileId) {};
};

struct FileClientStatus {
    FileLinkStatus link = {};
    uint32_t wantedFiles = 0;   // not finished yet
    uint32_t awaitedFiles = 0;  // wanted files above the lowest priority
    uint32_t askedFiles = 0;    // files that must come from a server
    uint32_t storedFiles = 0;   // since the start
    uint32_t failedFiles = 0;   // in the index, but couldn't be downloaded
    bool hasIndex = false;      // without an index, nothing is downloaded
    bool isDiskFull = false;    // the download pauses until there is room

    bool operator==(const FileClientStatus&) const = default;
};

// The number of threads that check, expand and store files, unless the client is told otherwise.
size_t FileClientGetThreadCount();

class CFileClient final : private IFileLinkOwner {
public:
    CFileClient(CNetLoop& loop, FileClientDesc desc);

    // A file that is in the archive, or on no server, is finished at once.
    void Want(std::span<const FileId> fileIds, EFilePriority priority, bool isCancelable = false);
    void Promote(EFilePriority priority);  // raises all wanted files to at least this priority
    void CancelAll();                      // cancels all files that are cancelable
    // Files with a lower priority wait.
    void SetLowestPriority(EFilePriority priority);
    void SetThreadCount(size_t count);
    // Commits soon, without waiting for more files.
    void Commit();

    const CFileIndex& GetIndex() const { return m_index; }
    FileClientStatus GetStatus() const;

private:
    struct Stored {
        FileDelivery file;
        std::optional<Result<void>> result;  // nothing if it wasn't stored
    };

    void OnWelcome(const Sha256Hash& indexHash) override;
    void OnBegin(FileId fileId, std::span<const FileId> dependencies) override;
    void OnReceived(FileDelivery file) override;
    void OnRefused(FileId fileId, bool wasWithdrawn) override;
    void OnLinkChange() override { ScheduleStep(); }

    void ScheduleStep();
    void Step();
    void TakeQueued();
    bool Walk(FileWish& wish);
    void Tell(const FileWish& wish);
    void StartStoring();
    void OnStored(TArray<Stored> batch);
    void TryAgain(FileWish& wish, std::string_view reason);
    void PauseForDisk(const Failure& failure);
    void CommitSoon();

    void OnIndexReceived(const FileDelivery& file);
    void StartReplacingIndex();
    void UseIndex();

    const CFileStore m_store;
    const std::function<void()> m_onIndex, m_onChange;
    const std::function<void(FileId)> m_onFailed;
    CFileQueue m_queue;
    CFileLink m_link;

    CFileIndex m_index;
    std::optional<Sha256Hash> m_indexHash;  // of the index in the archive
    Sha256Hash m_serverIndexHash = {};
    std::optional<CFileIndex> m_newIndex;  // received, and not yet stored
    bool m_isReplacingIndex = false;
    std::unordered_set<FileId> m_walked;  // archive files whose dependencies have been queued

    FileClientStatus m_status;
    EFilePriority m_lowestPriority = FILE_PRIORITY_LOW;
    size_t m_threadCount = FileClientGetThreadCount();
    uint64_t m_committedBytes = 0;  // received bytes at the last commit
    CNetTimer m_stepTimer, m_commitTimer, m_diskTimer;
    CNetJobs m_commits, m_storing;
};
