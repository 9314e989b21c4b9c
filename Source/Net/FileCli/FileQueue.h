// The wanted files with their priorities, states and dependencies. Independent of the network and the
// archive.
//
// A file is queued, requested, waits for its dependencies, is ready, is being stored, and then is removed. A
// file that is already in the archive only waits for its dependencies.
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
    FileDelivery file;  // filled as the data arrive
    uint32_t failedTries = 0;

    // Only the queue changes the following members.
    EFileState state = FILE_STATE_QUEUED;
    EFilePriority priority = FILE_PRIORITY_NONE;  // NONE: cancelled, but the server has yet to answer
    bool isCancelable = true;                     // all requests for the file allow it
    bool needsStoring = false;
    size_t countedBytes = 0;
    size_t settledDependencies = 0;  // so many at the beginning needn't be waited for
    TArray<FileId> waiters;
};

class CFileQueue {
public:
    // `onPriority` is called when a requested file changes its priority.
    explicit CFileQueue(std::function<void(const FileWish&)> onPriority)
        : m_onPriority(std::move(onPriority)) {}

    // If a file is wanted several times, the highest priority counts. It also applies to the file's
    // dependencies.
    void Want(FileId fileId, EFilePriority priority, bool isCancelable);
    // Raises all wanted files to at least this priority.
    void Promote(EFilePriority priority);
    void CancelAll();

    FileWish* Find(FileId fileId);
    // The file with the highest priority among the queued or the ready ones. It stays there until Move.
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

    // Each of these functions may destroy the wish.
    void Move(FileWish& wish, EFileState state);
    void Requeue(FileWish& wish);  // discards the received data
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
    // Indexed by priority. An id whose file has another state by now is skipped.
    std::deque<FileId> m_queued[FILE_PRIORITIES], m_ready[FILE_PRIORITIES];
    size_t m_stateCounts[FILE_STATES] = {}, m_stateBytes[FILE_STATES] = {};
    size_t m_priorityCounts[FILE_PRIORITIES] = {};
};
