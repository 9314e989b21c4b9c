#include "Net/FileCli/FileQueue.h"

// With more waiting data than this, files no longer wait for their dependencies, to limit the memory.
constexpr size_t WAITING_BYTES_MAX = 256 << 20;

void CFileQueue::Want(FileId fileId, EFilePriority priority, bool isCancelable) {
    WantAll({fileId}, priority, isCancelable, false);
}

void CFileQueue::WantAll(TArray<FileId> fileIds, EFilePriority priority, bool isCancelable, bool goFirst) {
    while (!fileIds.IsEmpty()) {
        const FileId fileId = fileIds.Pop();
        const auto [place, isNew] = m_wishes.try_emplace(fileId);
        FileWish& wish = place->second;
        wish.file.fileId = fileId;
        if (isNew) Count(wish);
        const bool changes = priority > wish.priority || (wish.isCancelable && !isCancelable);
        wish.isCancelable = wish.isCancelable && isCancelable;
        if (priority > wish.priority) SetPriority(wish, priority);
        if (goFirst && wish.state == FILE_STATE_QUEUED) m_queued[wish.priority].push_front(fileId);
        if (changes) fileIds.Append(std::span(wish.file.dependencies).subspan(wish.settledDependencies));
    }
}

void CFileQueue::Promote(EFilePriority priority) {
    for (auto& [fileId, wish] : m_wishes)
        if (wish.priority != FILE_PRIORITY_NONE && wish.priority < priority) SetPriority(wish, priority);
}

// Files that wait for a cancelable file are cancelable too, so none is left waiting.
void CFileQueue::CancelAll() {
    for (auto next = m_wishes.begin(); next != m_wishes.end();) {
        FileWish& wish = next++->second;
        if (!wish.isCancelable || wish.state >= FILE_STATE_READY) continue;
        if (wish.state == FILE_STATE_ASKED)
            SetPriority(wish, FILE_PRIORITY_NONE);
        else
            Erase(wish);
    }
}

FileWish* CFileQueue::Find(FileId fileId) {
    const auto found = m_wishes.find(fileId);
    return found != m_wishes.end() ? &found->second : nullptr;
}

FileWish* CFileQueue::GetNext(EFileState state) {
    for (const EFilePriority priority : {FILE_PRIORITY_HIGH, FILE_PRIORITY_NORMAL, FILE_PRIORITY_LOW})
        for (std::deque<FileId>& line = *GetLine(state, priority); !line.empty(); line.pop_front())
            if (FileWish* wish = Find(line.front());
                wish && wish->state == state && wish->priority == priority)
                return wish;
    return nullptr;
}

std::deque<FileId>* CFileQueue::GetLine(EFileState state, EFilePriority priority) {
    if (state == FILE_STATE_QUEUED) return &m_queued[priority];
    return state == FILE_STATE_READY ? &m_ready[priority] : nullptr;
}

void CFileQueue::Count(FileWish& wish) {
    wish.countedBytes = wish.file.bytes.Count();
    ++m_stateCounts[wish.state];
    m_stateBytes[wish.state] += wish.countedBytes;
    ++m_priorityCounts[wish.priority];
    if (wish.priority == FILE_PRIORITY_NONE) return;
    if (std::deque<FileId>* line = GetLine(wish.state, wish.priority)) line->push_back(wish.file.fileId);
}

void CFileQueue::Uncount(const FileWish& wish) {
    --m_stateCounts[wish.state];
    m_stateBytes[wish.state] -= wish.countedBytes;
    --m_priorityCounts[wish.priority];
}

void CFileQueue::SetPriority(FileWish& wish, EFilePriority priority) {
    Uncount(wish);
    wish.priority = priority;
    Count(wish);
    if (wish.state == FILE_STATE_ASKED) m_onPriority(wish);
}

void CFileQueue::Move(FileWish& wish, EFileState state) {
    if (wish.priority == FILE_PRIORITY_NONE) return Erase(wish);
    Uncount(wish);
    wish.state = state;
    Count(wish);
}

void CFileQueue::Erase(FileWish& wish) {
    Uncount(wish);
    m_wishes.erase(FileId{wish.file.fileId});
}

void CFileQueue::Requeue(FileWish& wish) {
    wish.file = {wish.file.fileId, {}, {}, {}};
    wish.settledDependencies = 0;
    Move(wish, FILE_STATE_QUEUED);
}

void CFileQueue::SetDependencies(FileWish& wish, TArray<FileId> dependencies) {
    wish.file.dependencies = std::move(dependencies);
    // Dependencies go to the front, since this file stays in memory until they have arrived.
    if (wish.priority != FILE_PRIORITY_NONE)
        WantAll(wish.file.dependencies, wish.priority, wish.isCancelable, true);
}

void CFileQueue::AwaitDependencies(FileWish& wish, bool needsStoring) {
    if (wish.priority == FILE_PRIORITY_NONE) return Erase(wish);
    wish.needsStoring = needsStoring;
    const bool mayWait = !needsStoring || m_stateBytes[FILE_STATE_WAITING] < WAITING_BYTES_MAX;
    if (mayWait && GoOnWaiting(wish)) return Move(wish, FILE_STATE_WAITING);
    needsStoring ? Move(wish, FILE_STATE_READY) : Finish(wish);
}

void CFileQueue::Finish(FileWish& finished) {
    for (TArray<FileWish*> done = {&finished}; !done.IsEmpty();) {
        FileWish& wish = *done.Pop();
        TArray<FileWish*> released;
        for (const FileId fileId : wish.waiters) {
            // The file may have been cancelled or queued again in the meantime.
            FileWish* waiter = Find(fileId);
            if (!waiter || GetAwaited(*waiter) != &wish) continue;
            ++waiter->settledDependencies;
            released.Add(waiter);
        }
        Erase(wish);
        for (FileWish* waiter : released) {
            if (GoOnWaiting(*waiter)) continue;
            waiter->needsStoring ? Move(*waiter, FILE_STATE_READY) : void(done.Add(waiter));
        }
    }
}

// A file waits for one dependency at a time.
FileWish* CFileQueue::GetAwaited(const FileWish& wish) {
    const bool waits =
        wish.state == FILE_STATE_WAITING && wish.settledDependencies < wish.file.dependencies.Count();
    return waits ? Find(wish.file.dependencies[wish.settledDependencies]) : nullptr;
}

bool CFileQueue::WaitsFor(const FileWish& wish, const FileWish& other) {
    const FileWish* link = &wish;
    for (size_t left = m_stateCounts[FILE_STATE_WAITING]; left && link && link != &other; --left)
        link = GetAwaited(*link);
    return link == &other;
}

// Returns false if there is nothing left to wait for. If files depend on each other, the last one to arrive
// doesn't wait.
bool CFileQueue::GoOnWaiting(FileWish& wish) {
    for (; wish.settledDependencies < wish.file.dependencies.Count(); ++wish.settledDependencies) {
        FileWish* dependency = Find(wish.file.dependencies[wish.settledDependencies]);
        if (!dependency || WaitsFor(*dependency, wish)) continue;
        dependency->waiters.Add(wish.file.fileId);
        return true;
    }
    return false;
}
