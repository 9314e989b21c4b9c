// The archive as it lies on the disk: enough to write a reader.
//
// An archive is a row of blocks of 4096 bytes; all numbers are little-endian. Checksums and hashes are XXH3
// in its 64-bit form. A run is a row of blocks that belong together: a file's contents, a table, a record.
//
// Header. Two copies stand in blocks 0 and 16. The one that counts has the right checksum and the higher
// checkpoint number. It names the tables, which tell the archive's state when that checkpoint was made.
// Where both are damaged, a third copy counts that stands far from them, in block 256, unless a file or table
// of an older archive has that block.
//
// Tables. Two stand one behind the other, in blocks of their own: the master file table, of contents, and
// then the directory, of files. Each block is a checksum over the rest of the block, whose seed is the
// header's salt plus the block's number within the tables; then as many items as fit; then zeros.
//   - A content is a run with what a file holds, as it is or, when its stored size is smaller, as one
//     frame of Zstandard. Its hash is that of the unpacked bytes. A content without links is free.
//   - A file has an id, a stream number, a time and the index of its content, which others may share. A
//     file id of 0 marks a free slot. To find a file without reading the whole directory: with n slots, start
//     at (id * 2654435761 mod 2^32) * n / 2^32 and go on, around the end, until the id and stream match or a
//     slot is free.
//
// Where there is room, a second copy of both tables lies apart. The run behind the header names it, when its
// checksum (seed: the salt) is right. What is damaged in the one is read from the other.
//
// Records. Changes since the checkpoint stand in a chain of records, one block each. The header names the
// first one's block (0 on a full disk: there is none), each record the next one's. The chain ends at the
// first record that hasn't the right checksum (seed: the salt) or the right number, counted from 1. A commit
// is one record or several, all but the last of which say that more follow; a commit whose last record is
// missing doesn't count. Of a change, the file now has that content; without links it is deleted. The last
// commit may have been cut off: unless it says that its contents were synced, it counts only when all its
// contents are whole. Every earlier one is, since a record is written only after the one before lies on the
// disk with all that it names.
//
// Writing. Nothing that the checkpoint or the chain names is written over before the next checkpoint lies on
// the disk. That one has new tables, written beside the old ones, and a new salt; first one copy of its
// header is written and synced, then the other.
#pragma once

#include "Base/File/BlockTable.h"
#include "Base/File/FilePath.h"

constexpr uint32_t ARCHIVE_SIGNATURE = 0x1A564833;  // "3HV", 0x1A
constexpr uint32_t ARCHIVE_VERSION = 1;
constexpr uint32_t ARCHIVE_HEADER_BLOCKS[] = {0, 16};
constexpr uint32_t ARCHIVE_SPARE_HEADER_BLOCK = 256;

// The last block of a file that was cut off may hold all that somebody needs of it.
constexpr uint64_t ArchiveCountBlocks(uint64_t size) { return (size + ARCHIVE_BLOCK - 1) / ARCHIVE_BLOCK; }

// A row of blocks.
struct ArchiveRun {
    uint32_t first;
    uint32_t count;

    bool IsWithin(uint64_t blockCount) const { return uint64_t(first) + count <= blockCount; }
};

struct ArchiveHeader {
    uint32_t signature;
    uint32_t version;
    uint64_t checkpoint;
    uint64_t salt;  // any number, so that nothing written earlier passes for a part of this state
    ArchiveRun tables;
    uint32_t contentBlockCount;  // the rest is the directory
    uint32_t firstRecord;
    uint64_t checksum;  // of the above
};

struct ArchiveSpareTables {
    ArchiveRun run;
    uint64_t checksum;
};
struct ArchiveHeaderBlock {
    ArchiveHeader header;
    ArchiveSpareTables spare;
};

struct ArchiveContent {
    uint32_t block;
    uint32_t storedSize;
    uint32_t size;
    uint32_t linkCount;
    uint64_t hash;

    ArchiveRun GetRun() const { return {block, static_cast<uint32_t>(ArchiveCountBlocks(storedSize))}; }
};

struct ArchiveFile {
    FileId fileId;
    uint32_t stream;
    uint32_t content;
    std::array<uint32_t, 2> time;  // a file time, low half first
};

struct ArchiveChange {
    FileId fileId;
    uint32_t stream;
    uint64_t time;
    ArchiveContent content;
};

enum EArchiveRecordFlags : uint32_t {
    ARCHIVE_RECORD_MORE = 1,    // the commit goes on in the next record
    ARCHIVE_RECORD_SYNCED = 2,  // the contents lay on the disk before the record was written
};
struct ArchiveRecord {
    static constexpr size_t CHANGES_MAX = 101;

    uint64_t checksum;  // of the rest of the block
    uint32_t number;
    uint32_t next;
    uint32_t flags;
    uint32_t changeCount;
    std::array<ArchiveChange, CHANGES_MAX> changes;
    std::array<uint32_t, 8> unused;
};
static_assert(sizeof(ArchiveContent) == 24 && sizeof(ArchiveFile) == 20 && sizeof(ArchiveChange) == 40);
static_assert(sizeof(ArchiveRecord) == ARCHIVE_BLOCK);
