// How changes reach the disk for good.
#include <algorithm>
#include <random>

#include "Base/File/ArchivePack.h"
#include "Base/File/ArchiveStore.h"
#include "Base/Rtl/Log.h"

namespace {

// A longer chain would make opening after a crash slow.
constexpr uint32_t CHAIN_RECORDS_MAX = 1024;
constexpr uint32_t COMMIT_RECORDS_MAX = 64;
// Up to here a commit syncs once and leaves it to the next opening to see whether all arrived. More is synced
// before its record is written.
constexpr uint64_t UNSYNCED_SIZE_MAX = 1 << 20;

}  // namespace

CArchive::~CArchive() {
    if (!m_isWritable) return;
    Result<void> committed = CommitChanges();
    if (committed && m_recordCount) committed = WriteCheckpoint();
    if (!committed) LogPrintf(LOG_ERROR, "Changes of %s are lost: %s", m_path, committed.Error());
}

Result<void> CArchive::Create() {
    TRY(m_disk->Reserve((ARCHIVE_HEADER_BLOCKS[1] + 1) * ARCHIVE_BLOCK));
    {
        std::lock_guard lock(m_writeMutex);
        PrepareWriting();
    }
    std::lock_guard lock(m_commitMutex);
    return WriteCheckpoint();
}

Result<void> CArchive::Commit() {
    if (!m_isWritable) return Fail("%s is open for reading only", m_path);
    std::lock_guard lock(m_commitMutex);
    return CommitChanges();
}

Result<void> CArchive::SetAutoCommit(bool on) {
    m_autoCommit = on;
    return Commit();
}

Result<void> CArchive::Sync() {
    Result<void> synced = m_disk->Sync();
    if (!synced) m_isSyncLost = true;
    return synced;
}

Result<void> CArchive::CommitChanges() {
    TArray<FileKey> keys;
    bool needsCheckpoint;
    {
        std::lock_guard lock(m_writeMutex);
        if (m_changed.IsEmpty()) return {};
        keys = std::exchange(m_changed, {});
        needsCheckpoint = m_space->IsHoldingMuch();
    }
    std::sort(keys.begin(), keys.end());
    keys.SetCount(static_cast<size_t>(std::unique(keys.begin(), keys.end()) - keys.begin()));

    const auto recordCount =
        static_cast<uint32_t>((keys.Count() + ArchiveRecord::CHANGES_MAX - 1) / ArchiveRecord::CHANGES_MAX);
    needsCheckpoint = needsCheckpoint || !m_nextRecord || recordCount > COMMIT_RECORDS_MAX ||
                      m_recordCount + recordCount > CHAIN_RECORDS_MAX;
    Result<void> committed = m_isSyncLost ? WriteAgain(keys) : Result<void>();
    if (committed) committed = needsCheckpoint ? WriteCheckpoint() : WriteRecords(Describe(keys));
    if (committed) return committed;

    // Part of the records may be on the disk, so the chain can't go on.
    std::lock_guard lock(m_writeMutex);
    if (m_nextRecord) m_space->Hold({std::exchange(m_nextRecord, 0), 1});
    m_changed.Append(keys);
    return committed;
}

TArray<ArchiveChange> CArchive::Describe(std::span<const FileKey> keys) const {
    TArray<ArchiveChange> changes;
    changes.Reserve(keys.size());
    std::shared_lock lock(m_tableMutex);
    for (const FileKey& key : keys) {
        const auto entry = m_tables.Find(key.fileId, key.stream).value_or(CArchiveTables::Entry{});
        changes.Add({key.fileId, key.stream, entry.time, entry.content});
    }
    return changes;
}

Result<void> CArchive::WriteRecords(std::span<const ArchiveChange> changes) {
    uint64_t storedSize = 0;
    for (const ArchiveChange& change : changes) storedSize += change.content.storedSize;
    const bool isSynced = storedSize > UNSYNCED_SIZE_MAX;
    if (isSynced) TRY(Sync());

    while (!changes.empty()) {
        const auto part = changes.first(std::min(changes.size(), ArchiveRecord::CHANGES_MAX));
        changes = changes.subspan(part.size());
        ArchiveRecord record = {};
        record.number = ++m_recordCount;
        if (!changes.empty()) record.flags |= ARCHIVE_RECORD_MORE;
        if (isSynced) record.flags |= ARCHIVE_RECORD_SYNCED;
        record.changeCount = static_cast<uint32_t>(part.size());
        std::copy(part.begin(), part.end(), record.changes.begin());
        const uint32_t block = m_nextRecord;
        {
            std::lock_guard lock(m_writeMutex);
            // On a full disk this record ends the chain, and the next commit is a checkpoint.
            const auto next = m_space->AllocateRecord();
            if (!next && !changes.empty()) return next.GetFailure();
            record.next = m_nextRecord = next ? *next : 0;
            m_space->Hold({block, 1});
        }
        record.checksum = ArchiveGetChecksum(record, m_header.salt);
        const auto written =
            m_disk->Write(uint64_t(block) * ARCHIVE_BLOCK, std::as_bytes(std::span(&record, 1)));
        if (!written) return written;
    }
    return Sync();
}

Result<void> CArchive::WriteCheckpoint() {
    std::random_device random;
    ArchiveHeader header = {};
    header.signature = ARCHIVE_SIGNATURE;
    header.version = ARCHIVE_VERSION;
    header.checkpoint = m_header.checkpoint + 1;
    header.salt = uint64_t(random()) << 32 | random();
    TArray<ArchiveRun> held;
    Result<void> written;
    {
        std::lock_guard lock(m_writeMutex);
        held = m_space->TakeHeld();
        written = WriteTables(header);
    }
    const auto writeHeader = [&](uint64_t copy) {
        return m_disk->Write(uint64_t(ARCHIVE_HEADER_BLOCKS[copy % 2]) * ARCHIVE_BLOCK,
                             std::as_bytes(std::span(&header, 1)));
    };
    header.checksum = ArchiveGetChecksum(header);
    if (written) written = Sync();
    if (written) written = writeHeader(header.checkpoint);
    if (written) written = Sync();

    std::lock_guard lock(m_writeMutex);
    if (!written) {
        // The new header may be on the disk all the same.
        m_space->Hold(held);
        m_space->Hold(header.tables);
        return written;
    }
    for (const ArchiveRun run : held) m_space->Free(run);
    m_space->Free(m_header.tables);
    m_header = header;
    m_recordCount = 0;
    m_isSyncLost = false;
    // The second copy only helps when the first gets damaged one day.
    if (const auto copied = writeHeader(header.checkpoint + 1); !copied)
        LogPrintf(LOG_ERROR, "%s", copied.Error());
    return {};
}

// Fills in the header's places.
Result<void> CArchive::WriteTables(ArchiveHeader& header) {
    if (!m_nextRecord) {
        const auto next = TRY(m_space->AllocateRecord());
        m_nextRecord = next;
    }
    header.firstRecord = m_nextRecord;
    header.contentBlockCount = static_cast<uint32_t>(m_tables.Contents().Blocks().Count());
    const auto run = TRY(m_space->Allocate(header.contentBlockCount +
                                           static_cast<uint32_t>(m_tables.Files().Blocks().Count())));
    header.tables = run;

    uint64_t number = 0;
    const auto write = [&](auto& table) -> Result<void> {
        std::span blocks(table.Blocks());
        while (!blocks.empty()) {
            const auto piece = blocks.first(std::min(blocks.size(), ARCHIVE_PIECE_BLOCKS));
            blocks = blocks.subspan(piece.size());
            const uint64_t offset = (header.tables.first + number) * ARCHIVE_BLOCK;
            for (auto& block : piece) block.checksum = ArchiveGetChecksum(block, header.salt + number++);
            TRY(m_disk->Write(offset, std::as_bytes(piece)));
        }
        return {};
    };
    const Result<void> written = write(m_tables.Contents());
    return written ? write(m_tables.Files()) : written;
}

// After a failed sync the system may take blocks for written that never reached the disk.
Result<void> CArchive::WriteAgain(std::span<const FileKey> keys) {
    for (const FileKey& key : keys) {
        const FilePath path(key.fileId, key.stream);
        const auto entry = Find(path);
        if (!entry) continue;
        const ArchiveRun run = entry->content.GetRun();
        ByteArray blocks;
        blocks.SetCountRaw(size_t(run.count) * ARCHIVE_BLOCK);
        const uint64_t offset = uint64_t(run.first) * ARCHIVE_BLOCK;
        if (ReadContent(entry->content) && m_disk->Read(offset, blocks)) {
            TRY(m_disk->Write(offset, blocks));
        } else {
            LogPrintf(LOG_ERROR, "The disk lost %s of %s before it was safe", path.GetDisplayName(), m_path);
        }
    }
    return {};
}
