// The file client fills an archive from the file servers. It first brings the archive's index up to date, and
// then fetches what is wanted, with all that it depends on. Files are checked, expanded and stored beside the
// loop, and committed in batches. It belongs to its loop's thread; the game talks to it through Download.h.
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
    // These are called on the loop: when the archive has the server's index (at first, and when it changes),
    // when the status changes, and when a file is given up.
    std::function<void()> onIndex = [] {};
    std::function<void()> onChange = [] {};
    std::function<void(FileId fileId)> onFailed = [](FileId) {};
};

struct FileClientStatus {
    FileLinkStatus link = {};
    uint32_t wantedFiles = 0;   // those that aren't through yet
    uint32_t awaitedFiles = 0;  // of them, those above the lowest priority
    uint32_t askedFiles = 0;    // those for which a server is needed
    uint32_t storedFiles = 0;   // since the start
    uint32_t failedFiles = 0;   // those that the index names, but which couldn't be had
    bool hasIndex = false;      // before that, nothing gets through
    bool isDiskFull = false;    // the download pauses until there is room

    bool operator==(const FileClientStatus&) const = default;
};

// That check, expand and store at once, unless the client is told otherwise.
size_t FileClientGetThreadCount();

class CFileClient final : private IFileLinkOwner {
public:
    CFileClient(CNetLoop& loop, FileClientDesc desc);

    // A file that the archive has, or that no server has, is through at once.
    void Want(std::span<const FileId> fileIds, EFilePriority priority, bool isCancelable = false);
    void Promote(EFilePriority priority);  // all that are wanted less urgently
    void CancelAll();                      // that are cancelable
    // Files below it wait.
    void SetLowestPriority(EFilePriority priority);
    void SetThreadCount(size_t count);
    // Soon, without waiting for more files.
    void Commit();

    const CFileIndex& GetIndex() const { return m_index; }
    FileClientStatus GetStatus() const;

private:
    struct Stored {
        FileDelivery file;
        std::optional<Result<void>> result;  // none: its turn didn't come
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
    std::optional<Sha256Hash> m_indexHash;  // of the one in the archive
    Sha256Hash m_serverIndexHash = {};
    std::optional<CFileIndex> m_newIndex;  // waits to replace it
    bool m_isReplacingIndex = false;
    std::unordered_set<FileId> m_walked;  // files of the archive whose dependencies are known to be there

    FileClientStatus m_status;
    EFilePriority m_lowestPriority = FILE_PRIORITY_LOW;
    size_t m_threadCount = FileClientGetThreadCount();
    uint64_t m_committedBytes = 0;  // had been received at the last commit
    CNetTimer m_stepTimer, m_commitTimer, m_diskTimer;
    CNetJobs m_commits, m_storing;
};
