// Which blocks of an archive are free. What a commit frees is held back until a checkpoint no longer needs
// it.
#pragma once

#include <array>

#include "Base/File/ArchiveFormat.h"
#include "Base/Os/DiskFile.h"
#include "Base/Rtl/BitArray.h"

class CArchiveSpace {
public:
    explicit CArchiveSpace(IDiskFile& disk);

    uint32_t GetBlockCount() const { return m_blockCount; }
    bool IsFree(uint32_t block) const { return block < m_blockCount && !m_used.Test(block); }
    void MarkUsed(ArchiveRun run);

    // The file grows when nothing fits, and fails when the disk is full.
    Result<ArchiveRun> Allocate(uint32_t count);
    // A block for the next record. AllocateBehind then gives the blocks that follow, so that a small change
    // and its record reach the disk in one piece.
    Result<uint32_t> AllocateRecord();
    Result<ArchiveRun> AllocateBehind(uint32_t count);
    // Keeps a run of at least this size from everything but AllocateAside. A failure leaves the one before.
    Result<void> SetAside(uint32_t count);
    Result<ArchiveRun> AllocateAside(uint32_t count);

    // A run with other blocks all round it, or none where the disk is full: for a copy that the damage to its
    // original shouldn't reach.
    ArchiveRun AllocateApart(uint32_t count);

    // For blocks that no record and no table ever named.
    void Free(ArchiveRun run);
    // For blocks that the disk may still need after a power cut.
    void Hold(ArchiveRun run);
    void Hold(std::span<const ArchiveRun> runs) {
        for (const ArchiveRun run : runs) Hold(run);
    }
    // Whether so much is held back that a checkpoint pays. On a full disk any block is much.
    bool IsHoldingMuch() const { return m_heldCount > (m_isFull ? 0 : m_blockCount / 8 + 256); }
    // Gives out what is held, for the caller to free after a checkpoint or to hold again.
    TArray<ArchiveRun> TakeHeld();

private:
    Result<void> StartRow();
    ArchiveRun TakeFree(uint32_t count);
    Result<void> GrowFor(uint32_t count);

    IDiskFile& m_disk;
    CBitArray m_used;
    uint32_t m_blockCount;
    uint32_t m_freeCount;
    uint32_t m_writtenEnd = 0;  // the blocks from here on were never written
    // Where a search starts, by the bits of the count: before it nothing so large is free.
    std::array<uint32_t, 33> m_searchStarts = {};
    ArchiveRun m_row = {};  // free blocks set aside for records and what goes with them
    ArchiveRun m_aside = {};
    bool m_isFull = false;  // the last try to grow failed
    TArray<ArchiveRun> m_held;
    uint32_t m_heldCount = 0;
};
