// The files that are wanted: how urgently, how far each has come, and which waits for which. It knows neither
// the network nor the archive.
//
// A file is queued, asked for, waits for its dependencies, is ready, is being stored, and then is gone from
// here. One that the archive has already only waits for its dependencies.
#pragma once

#include <deque>
#include <map>

#include "Net/FileCli/FileMsg.h"
#include "Net/FileCli/FileStore.h"

enum EFileState : uint8_t {
    FILE_STATE_QUEUED,
    FILE_STATE_ASKED,
    FILE_STATE_WAITING,
    FILE_STATE_READY,
    FILE_STATE_STORING,
    FILE_STATES,
};

struct FileWish {
    FileDelivery file;  // filled as it arrives
    uint32_t failedTries = 0;

    // The rest is the queue's.
    EFileState state = FILE_STATE_QUEUED;
    EFilePriority priority = FILE_PRIORITY_NONE;  // none: cancelled, but the server still owes its answer
    bool isCancelable = true;                     // everybody who wants it said so
    bool needsStoring = false;
    size_t countedBytes = 0;
    size_t settledDependencies = 0;  // the first so many needn't be waited for
    TArray<FileId> waiters;
};

class CFileQueue {
public:
    // Called when a file that has been asked for changes its priority.
    explicit CFileQueue(std::function<void(const FileWish&)> onPriority)
        : m_onPriority(std::move(onPriority)) {}

    // Of two wishes for a file the more urgent counts. It holds for the file's dependencies too.
    void Want(FileId fileId, EFilePriority priority, bool isCancelable);
    // Raises all that are wanted less urgently.
    void Promote(EFilePriority priority);
    void CancelAll();

    FileWish* Find(FileId fileId);
    // The most urgent of those that are queued, or of those that are ready. It stays until it is moved.
    FileWish* GetNext(EFileState state);
    template <class Visit>
    void ForEach(EFileState state, Visit&& visit) {
        TArray<FileId> fileIds;
        for (const auto& [fileId, wish] : m_wishes)
            if (wish.state == state) fileIds.Add(fileId);
        for (const FileId fileId : fileIds)
            if (FileWish* wish = Find(fileId)) visit(*wish);
    }
    size_t GetCount(EFileState state) const { return m_stateCounts[state]; }
    size_t GetBytes(EFileState state) const { return m_stateBytes[state]; }
    size_t GetWantedCount(EFilePriority priority) const { return m_priorityCounts[priority]; }

    // After each of these the wish may be gone.
    void Move(FileWish& wish, EFileState state);
    void Requeue(FileWish& wish);  // forgets what has arrived
    void SetDependencies(FileWish& wish, TArray<FileId> dependencies);
    void AwaitDependencies(FileWish& wish, bool needsStoring);
    void Finish(FileWish& wish);

private:
    void WantAll(TArray<FileId> fileIds, EFilePriority priority, bool isCancelable, bool goFirst);
    void SetPriority(FileWish& wish, EFilePriority priority);
    void Count(FileWish& wish);
    void Uncount(const FileWish& wish);
    std::deque<FileId>* GetLine(EFileState state, EFilePriority priority);
    void Erase(FileWish& wish);
    FileWish* GetAwaited(const FileWish& wish);
    bool WaitsFor(const FileWish& wish, const FileWish& other);
    bool GoOnWaiting(FileWish& wish);

    const std::function<void(const FileWish&)> m_onPriority;
    std::map<FileId, FileWish> m_wishes;
    // By priority. An id whose file has moved on is dropped when its turn comes.
    std::deque<FileId> m_queued[FILE_PRIORITIES], m_ready[FILE_PRIORITIES];
    size_t m_stateCounts[FILE_STATES] = {}, m_stateBytes[FILE_STATES] = {};
    size_t m_priorityCounts[FILE_PRIORITIES] = {};
};
