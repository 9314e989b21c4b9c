#include "Base/File/ArchiveSpace.h"

#include <bit>

namespace {

// A row holds some commits; when less is left than a usual small file and its record need, the next starts.
constexpr uint32_t ROW_BLOCKS = 256;
constexpr uint32_t ROW_BLOCKS_MIN = 32;
constexpr uint32_t ROW_BLOCKS_LEFT = 18;

constexpr uint32_t GROW_BLOCKS_MAX = 4096;
constexpr uint32_t APART_BLOCKS = 64;

}  // namespace

CArchiveSpace::CArchiveSpace(IDiskFile& disk)
    : m_disk(disk),
      m_blockCount(static_cast<uint32_t>(std::min<uint64_t>(ArchiveCountBlocks(disk.GetSize()), UINT32_MAX))),
      m_freeCount(m_blockCount) {}

void CArchiveSpace::MarkUsed(ArchiveRun run) {
    if (!run.IsWithin(m_blockCount)) return;
    for (uint32_t block = run.first; block < run.first + run.count; ++block) {
        if (m_used.Test(block)) continue;
        m_used.Set(block);
        --m_freeCount;
    }
    m_writtenEnd = std::max(m_writtenEnd, run.first + run.count);
}

void CArchiveSpace::Free(ArchiveRun run) {
    if (!run.IsWithin(m_blockCount)) return;
    for (uint32_t block = run.first; block < run.first + run.count; ++block) {
        if (!m_used.Test(block)) continue;
        m_used.Clear(block);
        ++m_freeCount;
    }
    if (run.count)
        for (uint32_t& start : m_searchStarts) start = std::min(start, run.first);
}

Result<ArchiveRun> CArchiveSpace::Allocate(uint32_t count) {
    if (!count) return ArchiveRun{};
    ArchiveRun run = TakeFree(count);
    if (!run.count) {
        const Result<void> grown = GrowFor(count);
        m_isFull = !grown;
        TRY(grown);
        run = TakeFree(count);
    }
    return run;
}

Result<uint32_t> CArchiveSpace::AllocateRecord() {
    if (m_row.count < ROW_BLOCKS_LEFT) TRY(StartRow());
    --m_row.count;
    return m_row.first++;
}

Result<ArchiveRun> CArchiveSpace::AllocateBehind(uint32_t count) {
    if (count > m_row.count) return Allocate(count);
    m_row.count -= count;
    return ArchiveRun{std::exchange(m_row.first, m_row.first + count), count};
}

Result<void> CArchiveSpace::SetAside(uint32_t count) {
    if (m_aside.count >= count) return {};
    Free(m_aside);
    m_searchStarts.fill(0);  // they skip some runs that would fit
    const Result<ArchiveRun> run = Allocate(count);
    if (!run) MarkUsed(m_aside);
    m_aside = TRY(run);
    return {};
}

Result<ArchiveRun> CArchiveSpace::AllocateAside(uint32_t count) {
    TRY(SetAside(count));
    m_aside.count -= count;
    return ArchiveRun{std::exchange(m_aside.first, m_aside.first + count), count};
}

ArchiveRun CArchiveSpace::AllocateApart(uint32_t count) {
    if (!count) return {};
    const uint32_t wideCount = count + 2 * APART_BLOCKS;
    ArchiveRun wide = TakeFree(wideCount);
    if (!wide.count && GrowFor(wideCount)) wide = TakeFree(wideCount);
    if (!wide.count) return {};
    Free({wide.first, APART_BLOCKS});
    Free({wide.first + APART_BLOCKS + count, APART_BLOCKS});
    return {wide.first + APART_BLOCKS, count};
}

void CArchiveSpace::Hold(ArchiveRun run) {
    if (!run.count || !run.IsWithin(m_blockCount)) return;
    m_held.Add(run);
    m_heldCount += run.count;
}

TArray<ArchiveRun> CArchiveSpace::TakeHeld() {
    m_heldCount = 0;
    return std::exchange(m_held, {});
}

Result<void> CArchiveSpace::StartRow() {
    Free(std::exchange(m_row, {}));
    const uint32_t writtenEnd = m_writtenEnd;
    ArchiveRun row = TakeFree(ROW_BLOCKS);
    if (!row.count) row = TakeFree(ROW_BLOCKS_MIN);
    if (!row.count) {
        // Growing is worth it as long as the holes between files stay few.
        const bool grows = m_freeCount <= m_blockCount / 8;
        const auto allocated =
            TRY(Allocate(grows ? std::clamp(m_blockCount / 8, ROW_BLOCKS_MIN, ROW_BLOCKS) : 1));
        row = allocated;
    }
    m_row = row;
    // The first write to a block costs the disk a change of the file's own tables, so that a commit would
    // take twice as long. This has it done for the whole row at once.
    const uint32_t end = row.first + row.count, fresh = std::max(row.first, writtenEnd);
    if (fresh >= end) return {};
    ByteArray zeros;
    zeros.SetCount(size_t(end - fresh) * ARCHIVE_BLOCK);
    return m_disk.Write(uint64_t(fresh) * ARCHIVE_BLOCK, zeros);
}

// Nothing when there is no such run.
ArchiveRun CArchiveSpace::TakeFree(uint32_t count) {
    uint32_t& start = m_searchStarts[static_cast<size_t>(std::bit_width(count))];
    for (;;) {
        start = static_cast<uint32_t>(std::min<size_t>(m_used.FindFirstClear(start), m_blockCount));
        const auto end = static_cast<uint32_t>(
            std::min<size_t>(m_used.FindFirstSet(start).value_or(m_blockCount), m_blockCount));
        if (end - start >= count) {
            const ArchiveRun run = {start, count};
            MarkUsed(run);
            return run;
        }
        if (end == m_blockCount) return {};
        start = end;
    }
}

Result<void> CArchiveSpace::GrowFor(uint32_t count) {
    // The search has ended at the free blocks before the end, if there are any.
    const uint64_t needed = uint64_t(m_searchStarts[static_cast<size_t>(std::bit_width(count))]) + count;
    const uint64_t ahead = m_blockCount + std::min(m_blockCount / 16, GROW_BLOCKS_MAX);
    if (needed > UINT32_MAX) return Fail("the archive is as large as it can be");
    uint64_t blockCount = std::clamp<uint64_t>(ahead, needed, UINT32_MAX);
    if (!m_disk.Reserve(blockCount * ARCHIVE_BLOCK)) {
        blockCount = needed;
        TRY(m_disk.Reserve(blockCount * ARCHIVE_BLOCK));
    }
    m_freeCount += static_cast<uint32_t>(blockCount) - m_blockCount;
    m_blockCount = static_cast<uint32_t>(blockCount);
    return {};
}
