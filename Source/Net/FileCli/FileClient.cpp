#include "Net/FileCli/FileClient.h"

#include <thread>

#include "Base/Os/DiskFile.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

// Enough to keep a fast, distant server busy. Lower priorities leave room for higher ones.
constexpr size_t ASKED_MAX[FILE_PRIORITIES] = {0, FILE_REQUESTS_MAX / 2, FILE_REQUESTS_MAX * 3 / 4,
                                               FILE_REQUESTS_MAX};
constexpr size_t FILES_PER_STEP = 512;  // lets the loop's other connections have their turn
constexpr size_t READY_BYTES_MAX = 32 << 20;
constexpr size_t BATCH_FILES_MAX = 128;
constexpr uint64_t BATCH_NS = 5'000'000;
constexpr uint32_t TRIES_MAX = 3;
constexpr uint32_t COMMIT_MS = 250;
constexpr size_t PIECE_BYTES_MIN = 256 << 10;
constexpr uint32_t DISK_PAUSE_MS = 3'000;

}  // namespace

size_t FileClientGetThreadCount() { return std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u); }

CFileClient::CFileClient(CNetLoop& loop, FileClientDesc desc)
    : m_store(std::move(desc.archive), std::move(desc.expanders)),
      m_onIndex(std::move(desc.onIndex)),
      m_onChange(std::move(desc.onChange)),
      m_onFailed(std::move(desc.onFailed)),
      m_queue([this](const FileWish& wish) { Tell(wish); }),
      m_link(loop, std::move(desc.hosts), desc.key, m_store, *this),
      m_stepTimer(loop),
      m_commitTimer(loop),
      m_diskTimer(loop),
      m_commits(loop),
      m_storing(loop) {
    if (auto index = m_store.ReadIndex()) {
        m_index = std::move(*index);
        m_indexHash = CptSha256(m_index.GetBytes());
    }
}

void CFileClient::Want(std::span<const FileId> fileIds, EFilePriority priority, bool isCancelable) {
    ASSERT(priority != FILE_PRIORITY_NONE);
    for (const FileId fileId : fileIds)
        if (fileId != FILE_ID_INDEX) m_queue.Want(fileId, priority, isCancelable);
    ScheduleStep();
}

void CFileClient::Promote(EFilePriority priority) {
    m_queue.Promote(priority);
    ScheduleStep();
}

void CFileClient::CancelAll() {
    m_queue.CancelAll();
    m_walked.clear();
    ScheduleStep();
}

void CFileClient::SetLowestPriority(EFilePriority priority) {
    if (std::exchange(m_lowestPriority, priority) == priority) return;
    m_queue.ForEach(FILE_STATE_ASKED, [this](const FileWish& wish) { Tell(wish); });
    ScheduleStep();
}

void CFileClient::SetThreadCount(size_t count) {
    m_threadCount = count;
    ScheduleStep();
}

FileClientStatus CFileClient::GetStatus() const {
    FileClientStatus status = m_status;
    status.link = m_link.GetStatus();
    status.awaitedFiles = static_cast<uint32_t>(m_queue.GetWantedCount(FILE_PRIORITY_HIGH) +
                                                m_queue.GetWantedCount(FILE_PRIORITY_NORMAL));
    status.wantedFiles =
        status.awaitedFiles + static_cast<uint32_t>(m_queue.GetWantedCount(FILE_PRIORITY_LOW));
    status.askedFiles = static_cast<uint32_t>(m_queue.GetCount(FILE_STATE_ASKED) -
                                              m_queue.GetWantedCount(FILE_PRIORITY_NONE));
    return status;
}

// Step does all the work. It runs once after each turn of the loop in which something has happened.

void CFileClient::ScheduleStep() {
    if (!m_stepTimer.IsRunning()) m_stepTimer.Start(0, [this] { Step(); });
}

void CFileClient::Step() {
    const bool mayWrite = !m_diskTimer.IsRunning() && !m_isReplacingIndex;
    if (m_newIndex && mayWrite && !m_storing.GetCount()) StartReplacingIndex();
    if (m_status.hasIndex && m_indexHash == m_serverIndexHash && !m_isReplacingIndex) {
        TakeQueued();
        if (mayWrite) StartStoring();
    }
    const bool needsIndex = m_indexHash != m_serverIndexHash;
    m_link.SetPaused(!needsIndex &&
                     (m_status.isDiskFull || m_queue.GetBytes(FILE_STATE_READY) > READY_BYTES_MAX));
    if (m_link.GetStatus().receivedBytes != m_committedBytes) CommitSoon();
    m_onChange();
}

// Asking

void CFileClient::TakeQueued() {
    for (size_t i = 0; i < FILES_PER_STEP; ++i) {
        FileWish* wish = m_queue.GetNext(FILE_STATE_QUEUED);
        if (!wish || wish->priority < m_lowestPriority) return;
        const FileId fileId = wish->file.fileId;
        if (m_store.Has(fileId) && Walk(*wish)) {
            m_queue.AwaitDependencies(*wish, false);
        } else if (!m_index.Find(fileId)) {
            LogPrintfThrottled(LOG_DEBUG, "The file server has no file %#x", fileId);
            m_queue.Finish(*wish);
        } else if (m_queue.GetCount(FILE_STATE_ASKED) < ASKED_MAX[wish->priority]) {
            m_link.Ask(fileId, wish->priority);
            m_queue.Move(*wish, FILE_STATE_ASKED);
        } else {
            return;
        }
    }
    ScheduleStep();
}

// Queues everything that a file in the archive depends on. Returns false if its dependencies are unknown.
bool CFileClient::Walk(FileWish& wish) {
    const FileId fileId = wish.file.fileId;
    if (m_walked.contains(fileId)) return true;
    auto dependencies = m_store.ReadDependencies(fileId);
    if (!dependencies) return false;
    m_walked.insert(fileId);
    m_queue.SetDependencies(wish, std::move(*dependencies));
    return true;
}

void CFileClient::Tell(const FileWish& wish) {
    m_link.Prioritize(wish.file.fileId,
                      wish.priority < m_lowestPriority ? FILE_PRIORITY_NONE : wish.priority);
}

void CFileClient::OnBegin(FileId fileId, std::span<const FileId> dependencies) {
    if (fileId == FILE_ID_INDEX) return;
    TArray<FileId> known;
    for (const FileId dependency : dependencies)
        if (dependency != fileId && m_index.Find(dependency)) known.Add(dependency);
    m_queue.SetDependencies(*m_queue.Find(fileId), std::move(known));
    ScheduleStep();
}

void CFileClient::OnReceived(FileDelivery file) {
    ScheduleStep();
    if (file.fileId == FILE_ID_INDEX) return OnIndexReceived(file);
    FileWish& wish = *m_queue.Find(file.fileId);
    wish.file.hash = file.hash;
    wish.file.bytes = std::move(file.bytes);
    m_queue.AwaitDependencies(wish, true);
}

void CFileClient::OnRefused(FileId fileId, bool wasWithdrawn) {
    ScheduleStep();
    if (fileId == FILE_ID_INDEX) return m_link.Reject("the file server has no index");
    FileWish& wish = *m_queue.Find(fileId);
    wasWithdrawn ? m_queue.Requeue(wish) : TryAgain(wish, "the server doesn't deliver it");
}

void CFileClient::TryAgain(FileWish& wish, std::string_view reason) {
    if (++wish.failedTries < TRIES_MAX) return m_queue.Requeue(wish);
    LogPrintf(LOG_ERROR, "File %#x can't be downloaded: %s", wish.file.fileId, reason);
    ++m_status.failedFiles;
    m_onFailed(wish.file.fileId);
    m_queue.Finish(wish);
}

// Storing

void CFileClient::StartStoring() {
    while (m_storing.GetCount() < m_threadCount && m_queue.GetCount(FILE_STATE_READY)) {
        const size_t share = (m_queue.GetCount(FILE_STATE_READY) + m_threadCount - 1) / m_threadCount;
        TArray<Stored> batch;
        while (batch.Count() < std::min(share, BATCH_FILES_MAX)) {
            FileWish& wish = *m_queue.GetNext(FILE_STATE_READY);
            m_queue.Move(wish, FILE_STATE_STORING);
            wish.file.version = m_index.Find(wish.file.fileId)->version;
            batch.Add({std::exchange(wish.file, {wish.file.fileId, {}, {}, {}}), {}});
            wish.settledDependencies = 0;
        }
        // If a file takes long to expand, the rest of its batch goes back to the queue.
        auto store = [this, batch = std::move(batch)]() mutable {
            const uint64_t endNs = TimeGetRealNs() + BATCH_NS;
            for (Stored& stored : batch) {
                stored.result = m_store.Write(stored.file);
                if (!*stored.result || TimeGetRealNs() > endNs) break;
            }
            return std::move(batch);
        };
        m_storing.Run(std::move(store), [this](TArray<Stored> done) { OnStored(std::move(done)); });
    }
}

void CFileClient::OnStored(TArray<Stored> batch) {
    for (auto& [file, result] : batch) {
        FileWish& wish = *m_queue.Find(file.fileId);
        if (result && *result) {
            m_status.isDiskFull = m_diskTimer.IsRunning();
            ++m_status.storedFiles;
            m_queue.Finish(wish);
        } else if (result && result->ErrorCode() != DISK_FILE_FULL) {
            TryAgain(wish, result->Error());
        } else {
            if (result) PauseForDisk(result->GetFailure());
            wish.file = std::move(file);
            m_queue.Move(wish, FILE_STATE_READY);
        }
    }
    CommitSoon();
    ScheduleStep();
}

void CFileClient::PauseForDisk(const Failure& failure) {
    if (!std::exchange(m_status.isDiskFull, true))
        LogPrintf(LOG_PLAYER, "The download pauses: %s", failure.text);
    m_diskTimer.Start(DISK_PAUSE_MS, [this] { ScheduleStep(); });
}

void CFileClient::CommitSoon() {
    if (!m_commitTimer.IsRunning()) m_commitTimer.Start(COMMIT_MS, [this] { Commit(); });
}

void CFileClient::Commit() {
    if (m_commits.GetCount()) return CommitSoon();
    m_link.SavePieces(PIECE_BYTES_MIN);
    m_committedBytes = m_link.GetStatus().receivedBytes;
    m_commits.Run([this] { return m_store.Commit(); },
                  [](const Result<void>& committed) {
                      // The changes remain for the next commit.
                      if (!committed) LogPrintfThrottled(LOG_ERROR, "%s", committed.Error());
                  });
}

// The index

void CFileClient::OnWelcome(const Sha256Hash& indexHash) {
    m_queue.ForEach(FILE_STATE_ASKED, [this](FileWish& wish) { m_queue.Requeue(wish); });
    m_serverIndexHash = indexHash;
    m_newIndex.reset();
    if (m_indexHash != indexHash)
        m_link.Ask(FILE_ID_INDEX, FILE_PRIORITY_HIGH);
    else if (!m_status.hasIndex)
        UseIndex();
    ScheduleStep();
}

void CFileClient::OnIndexReceived(const FileDelivery& file) {
    if (CptSha256(file.bytes) != m_serverIndexHash) return m_link.Reject("the index has arrived damaged");
    auto index = CFileIndex::Read(file.bytes);
    if (!index) return m_link.Reject(index.Error());
    m_newIndex = *std::move(index);
}

// No file is stored at the same time, as it could have an old version.
void CFileClient::StartReplacingIndex() {
    struct Replaced {
        CFileIndex index;
        TArray<FileId> outdated = {};
        Result<void> result = {};
    };
    m_isReplacingIndex = true;
    m_indexHash.reset();
    const auto replace = [this, index = *m_newIndex] {
        Replaced replaced = {index};
        replaced.result = m_store.ReplaceIndex(index, replaced.outdated);
        return replaced;
    };
    m_storing.Run(replace, [this, hash = m_serverIndexHash](Replaced replaced) {
        m_isReplacingIndex = false;
        m_walked.clear();
        for (const EFileState state : {FILE_STATE_WAITING, FILE_STATE_READY})
            m_queue.ForEach(state, [this](FileWish& wish) { m_queue.Requeue(wish); });
        Want(replaced.outdated, FILE_PRIORITY_NORMAL);
        if (!replaced.result) return PauseForDisk(replaced.result.GetFailure());

        m_status.isDiskFull = false;
        m_index = std::move(replaced.index);
        m_indexHash = hash;
        if (hash != m_serverIndexHash) return;  // the client is now connected to another server
        m_newIndex.reset();
        UseIndex();
    });
}

void CFileClient::UseIndex() {
    m_status.hasIndex = true;
    m_onIndex();
}
