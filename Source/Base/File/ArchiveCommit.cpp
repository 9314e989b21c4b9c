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
    TRY(m_disk->Reserve((ARCHIVE_SPARE_HEADER_BLOCK + 1) * ARCHIVE_BLOCK));
    {
        std::lock_guard lock(m_writeMutex);
        PrepareWriting();
    }
    std::lock_guard lock(m_commitMutex);
    return WriteCheckpoint();
}

Result<void> CArchive::Commit(ECommit kind) {
    if (!m_isWritable) return Fail("%s is open for reading only", m_path);
    std::lock_guard lock(m_commitMutex);
    return CommitChanges(kind);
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

Result<void> CArchive::CommitChanges(ECommit kind) {
    TArray<FileKey> keys;
    TArray<uint32_t> blocks;
    TArray<ArchiveChange> changes;
    {
        // Keys and values are taken at one moment, or a later write could get in without an earlier one.
        std::lock_guard lock(m_writeMutex);
        if (m_changed.IsEmpty() && kind == COMMIT_CHANGES && !(m_space && m_space->IsHoldingMuch()))
            return {};
        PrepareWriting();
        keys = std::exchange(m_changed, {});
        std::sort(keys.begin(), keys.end());
        keys.SetCount(static_cast<size_t>(std::unique(keys.begin(), keys.end()) - keys.begin()));
        if (kind == COMMIT_CHANGES) blocks = PlaceRecords(keys.Count());
        if (!blocks.IsEmpty()) changes = Describe(keys);
    }
    Result<void> committed = m_isSyncLost ? WriteAgain(keys) : Result<void>();
    if (committed) committed = blocks.IsEmpty() ? WriteCheckpoint() : WriteRecords(changes, blocks);
    if (committed) return committed;

    // Part of the records may be on the disk, so the chain can't go on.
    std::lock_guard lock(m_writeMutex);
    if (m_nextRecord) m_space->Hold({std::exchange(m_nextRecord, 0), 1});
    m_changed.Append(keys);
    return committed;
}

// The blocks of a commit's records and of the one behind them. None when a checkpoint is due instead.
TArray<uint32_t> CArchive::PlaceRecords(size_t changeCount) {
    const size_t count = (changeCount + ArchiveRecord::CHANGES_MAX - 1) / ArchiveRecord::CHANGES_MAX;
    if (!m_nextRecord || count > COMMIT_RECORDS_MAX || m_recordCount + count > CHAIN_RECORDS_MAX) return {};
    if (!KeepRoomForTables() || m_space->IsHoldingMuch()) return {};

    TArray<uint32_t> blocks = {m_nextRecord};
    while (blocks.Count() <= count) {
        const auto next = m_space->AllocateRecord();
        if (!next) {
            while (blocks.Count() > 1) m_space->Free({blocks.Pop(), 1});
            return {};
        }
        blocks.Add(*next);
    }
    for (const uint32_t block : std::span(blocks).first(count)) m_space->Hold({block, 1});
    m_nextRecord = blocks.Top();
    return blocks;
}

// A full disk must still take the checkpoint that saves the last writes and, since the tables that this one
// frees may be smaller, the next, which deletes files.
Result<void> CArchive::KeepRoomForTables() {
    const uint32_t count = m_tables.GetBlockCount(), grownCount = count + count / 8 + 2;
    return m_space->SetAside(2 * grownCount);
}

TArray<ArchiveChange> CArchive::Describe(std::span<const FileKey> keys) const {
    TArray<ArchiveChange> changes;
    changes.Reserve(keys.size());
    for (const FileKey& key : keys) {
        const auto entry = m_tables.Find(key.fileId, key.stream).value_or(CArchiveTables::Entry{});
        changes.Add({key.fileId, key.stream, entry.time, entry.content});
    }
    return changes;
}

Result<void> CArchive::WriteRecords(std::span<const ArchiveChange> changes,
                                    std::span<const uint32_t> blocks) {
    uint64_t storedSize = 0;
    for (const ArchiveChange& change : changes) storedSize += change.content.storedSize;
    const bool isSynced = storedSize > UNSYNCED_SIZE_MAX;
    if (isSynced) TRY(Sync());

    for (size_t i = 0; !changes.empty(); ++i) {
        const auto part = changes.first(std::min(changes.size(), ArchiveRecord::CHANGES_MAX));
        changes = changes.subspan(part.size());
        ArchiveRecord record = {};
        record.number = ++m_recordCount;
        if (!changes.empty()) record.flags |= ARCHIVE_RECORD_MORE;
        if (isSynced) record.flags |= ARCHIVE_RECORD_SYNCED;
        record.changeCount = static_cast<uint32_t>(part.size());
        std::copy(part.begin(), part.end(), record.changes.begin());
        record.next = blocks[i + 1];
        record.checksum = ArchiveGetChecksum(record, m_header.salt);
        TRY(m_disk->Write(uint64_t(blocks[i]) * ARCHIVE_BLOCK, std::as_bytes(std::span(&record, 1))));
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
    ArchiveSpareTables spare = {};
    TArray<ArchiveRun> held;
    Result<void> written;
    {
        std::lock_guard lock(m_writeMutex);
        held = m_space->TakeHeld();
        written = WriteTables(header, spare.run);
    }
    header.checksum = ArchiveGetChecksum(header);
    spare.checksum = ArchiveGetChecksum(spare, header.salt);
    const ArchiveHeaderBlock headerBlock = {header, spare};
    const auto writeHeader = [&](uint32_t block) {
        return m_disk->Write(uint64_t(block) * ARCHIVE_BLOCK, std::as_bytes(std::span(&headerBlock, 1)));
    };
    const uint64_t copy = header.checkpoint % 2;
    if (written) written = Sync();
    if (written) written = writeHeader(ARCHIVE_HEADER_BLOCKS[copy]);
    if (written) written = Sync();

    std::lock_guard lock(m_writeMutex);
    if (!written) {
        // The new header may be on the disk all the same.
        m_space->Hold(held);
        m_space->Hold(header.tables);
        m_space->Hold(spare.run);
        return written;
    }
    for (const ArchiveRun run : held) m_space->Free(run);
    m_space->Free(m_header.tables);
    m_space->Free(std::exchange(m_spareTables, spare.run));
    m_header = header;
    m_recordCount = 0;
    m_isSyncLost = false;
    // The other copies only help when the first gets damaged one day.
    Result<void> copied = writeHeader(ARCHIVE_HEADER_BLOCKS[1 - copy]);
    if (copied && m_hasSpareHeader) copied = writeHeader(ARCHIVE_SPARE_HEADER_BLOCK);
    if (!copied) LogPrintf(LOG_ERROR, "%s", copied.Error());
    return {};
}

// Fills in the header's places, and that of the spare copy, which there may be none of.
Result<void> CArchive::WriteTables(ArchiveHeader& header, ArchiveRun& spare) {
    header.tables = TRY(m_space->AllocateAside(m_tables.GetBlockCount()));
    header.contentBlockCount = static_cast<uint32_t>(m_tables.Contents().Blocks().Count());
    // On a full disk there is no chain, and the next commit is a checkpoint again.
    if (!m_nextRecord && KeepRoomForTables())
        if (const auto next = m_space->AllocateRecord()) m_nextRecord = *next;
    header.firstRecord = m_nextRecord;
    spare = m_space->AllocateApart(header.tables.count);

    uint64_t number = 0;
    const auto write = [&](auto& table) -> Result<void> {
        std::span blocks(table.Blocks());
        while (!blocks.empty()) {
            const auto piece = blocks.first(std::min(blocks.size(), ARCHIVE_PIECE_BLOCKS));
            blocks = blocks.subspan(piece.size());
            const uint64_t first = number;
            for (auto& block : piece) block.checksum = ArchiveGetChecksum(block, header.salt + number++);
            for (const ArchiveRun run : {header.tables, spare})
                if (run.count) TRY(m_disk->Write((run.first + first) * ARCHIVE_BLOCK, std::as_bytes(piece)));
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
