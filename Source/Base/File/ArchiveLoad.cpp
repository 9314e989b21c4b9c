// How an archive is opened, also after a crash.
#include <future>

#include "Base/File/ArchivePack.h"
#include "Base/File/ArchiveStore.h"
#include "Base/Rtl/Log.h"

namespace {

// From here on a second thread is worth starting.
constexpr uint32_t TABLE_BLOCKS_ASYNC = 256;

// Returns the number of damaged blocks, whose items are gone. Fails when the disk can't read any.
template <class T>
Result<size_t> ReadTable(IDiskFile& disk, uint64_t firstBlock, uint64_t firstSpare, uint64_t seed,
                         size_t blockCount, TBlockTable<T>& table) {
    table.Blocks().SetCountRaw(blockCount);
    size_t damagedCount = 0;
    Result<void> lastRead;
    for (size_t at = 0; at < blockCount;) {
        const auto piece =
            std::span(table.Blocks()).subspan(at, std::min(ARCHIVE_PIECE_BLOCKS, blockCount - at));
        const auto read = [&](uint64_t first, size_t i, size_t count) {
            lastRead =
                disk.Read((first + at + i) * ARCHIVE_BLOCK, std::as_writable_bytes(piece.subspan(i, count)));
            return bool(lastRead);
        };
        const auto isWhole = [&](size_t i) {
            return piece[i].checksum == ArchiveGetChecksum(piece[i], seed + at + i);
        };
        const bool isRead = read(firstBlock, 0, piece.size());
        for (size_t i = 0; i < piece.size(); ++i) {
            // A disk that can't read all of them can perhaps read this one.
            if ((isRead || read(firstBlock, i, 1)) && isWhole(i)) continue;
            if (read(firstSpare, i, 1) && isWhole(i)) continue;
            piece[i] = {};
            ++damagedCount;
        }
        at += piece.size();
    }
    if (damagedCount == blockCount && lastRead.ErrorCode()) return lastRead.GetFailure();
    return damagedCount;
}

}  // namespace

// Takes the header if it is sound, and newer than the one that is known.
Result<void> CArchive::ReadHeader(uint32_t block) {
    ArchiveHeaderBlock read;
    const uint64_t offset = uint64_t(block) * ARCHIVE_BLOCK;
    TRY(m_disk->Read(offset, std::as_writable_bytes(std::span(&read, 1))));
    const auto& [header, spare] = read;
    if (header.signature != ARCHIVE_SIGNATURE || header.checksum != ArchiveGetChecksum(header)) return {};
    if (header.checkpoint <= m_header.checkpoint) return {};
    m_header = header;
    const bool hasSpare = spare.checksum == ArchiveGetChecksum(spare, header.salt);
    m_spareTables = hasSpare ? spare.run : ArchiveRun{};
    return {};
}

Result<void> CArchive::Load() {
    Failure unread;
    const auto readHeader = [&](uint32_t block) {
        if (const auto read = ReadHeader(block); read.ErrorCode()) unread = read.GetFailure();
    };
    for (const uint32_t block : ARCHIVE_HEADER_BLOCKS) readHeader(block);
    if (!m_header.checkpoint) readHeader(ARCHIVE_SPARE_HEADER_BLOCK);
    // What can't be read may be whole.
    if (!m_header.checkpoint && unread.code) return unread;
    if (!m_header.checkpoint) return Fail("%s is not a data archive, or it is damaged beyond repair", m_path);
    if (m_header.version != ARCHIVE_VERSION)
        return FailCode(DISK_FILE_OTHER_ERROR, "%s is of another version of the program", m_path);
    const ArchiveRun run = m_header.tables;
    const ArchiveRun spare = m_spareTables.count == run.count ? m_spareTables : run;
    const uint64_t blockCount = ArchiveCountBlocks(m_disk->GetSize());
    if ((!run.IsWithin(blockCount) && !spare.IsWithin(blockCount)) || m_header.contentBlockCount > run.count)
        return Fail("%s is cut off, its tables are missing", m_path);
    // The second header is written in its place, which no other file may take.
    if (constexpr uint32_t NEEDED = ARCHIVE_HEADER_BLOCKS[1] + 1; m_isWritable && blockCount < NEEDED)
        TRY(m_disk->Reserve(NEEDED * ARCHIVE_BLOCK));

    // Copying large tables out of the system's memory takes as long as one processor needs for it, so two do.
    const uint32_t contentCount = m_header.contentBlockCount, fileCount = run.count - contentCount;
    auto lostFiles =
        std::async(fileCount < TABLE_BLOCKS_ASYNC ? std::launch::deferred : std::launch::async, [&] {
            return ReadTable(*m_disk, uint64_t(run.first) + contentCount,
                             uint64_t(spare.first) + contentCount, m_header.salt + contentCount, fileCount,
                             m_tables.Files());
        });
    const size_t lostContents =
        TRY(ReadTable(*m_disk, run.first, spare.first, m_header.salt, contentCount, m_tables.Contents()));
    if (const size_t lostCount = lostContents + TRY(lostFiles.get())) {
        LogPrintf(LOG_ERROR, "%s: %u blocks of its tables are damaged, the files that they name are lost",
                  m_path, lostCount);
        m_tables.CloseGaps();
        m_hasLostFiles = true;
    }
    m_disk->SpeedUpRereads();
    m_nextRecord = m_header.firstRecord;
    Replay();
    return {};
}

// Applies the commits since the checkpoint.
void CArchive::Replay() {
    TArray<ArchiveRecord> records;
    for (uint32_t block = m_header.firstRecord;; block = records.Top().next) {
        ArchiveRecord record;
        if (!m_disk->Read(uint64_t(block) * ARCHIVE_BLOCK, std::as_writable_bytes(std::span(&record, 1))))
            break;
        if (record.checksum != ArchiveGetChecksum(record, m_header.salt)) break;
        if (record.number != records.Count() + 1 || record.changeCount > ArchiveRecord::CHANGES_MAX) break;
        records.Add(record);
    }
    if (records.IsEmpty()) return;

    // Where the last whole commit starts and ends.
    const auto endsCommit = [&](size_t i) { return !(records[i].flags & ARCHIVE_RECORD_MORE); };
    size_t end = records.Count();
    while (end && !endsCommit(end - 1)) --end;
    size_t start = end ? end - 1 : 0;
    while (start && !endsCommit(start - 1)) --start;
    bool isWhole = true;
    for (size_t i = start; i < end && !(records[i].flags & ARCHIVE_RECORD_SYNCED); ++i)
        for (const ArchiveChange& change : std::span(records[i].changes).first(records[i].changeCount))
            isWhole = isWhole && (!change.content.linkCount || ReadContent(change.content));
    if (!isWhole) end = start;

    // Until the next checkpoint nothing here may be written over, not even what doesn't count: it could
    // become whole by it.
    FindFreeSpace();
    TArray<ArchiveContent> gone;
    uint32_t block = m_header.firstRecord;
    for (size_t i = 0; i < records.Count(); block = records[i++].next) {
        m_space->MarkUsed({block, 1});
        m_space->Hold({block, 1});
        for (const ArchiveChange& change : std::span(records[i].changes).first(records[i].changeCount)) {
            const ArchiveRun run = change.content.GetRun();
            m_space->MarkUsed(run);
            if (i >= end)
                gone.Add(change.content);
            else if (change.content.linkCount && run.IsWithin(m_space->GetBlockCount()))
                gone.Add(m_tables.Set(change.fileId, change.stream, change.time, change.content));
            else
                gone.Add(m_tables.Remove(change.fileId, change.stream));
            if (i >= start && i < end) m_changed.Add({change.fileId, change.stream});
        }
    }
    // Another file may have taken over the content of one that lost it.
    for (const ArchiveContent& content : gone)
        if (!m_tables.HasContent(content)) m_space->Hold(content.GetRun());
    // The last commit may be known to the system only, and not yet to the disk.
    m_nextRecord = 0;
    m_isSyncLost = true;
}

void CArchive::PrepareWriting() {
    if (!m_space) FindFreeSpace();
    if (m_hasSpareHeader || !m_space->IsFree(ARCHIVE_SPARE_HEADER_BLOCK)) return;
    m_space->MarkUsed({ARCHIVE_SPARE_HEADER_BLOCK, 1});
    m_hasSpareHeader = true;
}

void CArchive::FindFreeSpace() {
    m_space.emplace(*m_disk);
    for (const uint32_t block : ARCHIVE_HEADER_BLOCKS) m_space->MarkUsed({block, 1});
    for (ArchiveRun* const tables : {&m_header.tables, &m_spareTables}) {
        // New files will stand where a file was cut off, so the next commit writes tables that don't name
        // the place.
        if (!tables->IsWithin(m_space->GetBlockCount())) {
            *tables = {};
            m_nextRecord = 0;
        }
        m_space->MarkUsed(*tables);
    }
    std::lock_guard lock(m_tableMutex);
    if (!m_tables.Prepare(m_space->GetBlockCount())) {
        m_hasLostFiles = true;
        m_nextRecord = 0;
    }
    m_tables.ForEachContent([&](const ArchiveContent& content) { m_space->MarkUsed(content.GetRun()); });
    if (m_space->IsFree(m_nextRecord))
        m_space->MarkUsed({m_nextRecord, 1});
    else
        m_nextRecord = 0;
}
