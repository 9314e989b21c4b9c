#include "Net/FileCli/FileIndex.h"

#include "Base/Rtl/ByteCursor.h"

constexpr size_t ENTRIES_MAX = 1 << 20;

Result<CFileIndex> CFileIndex::Read(std::span<const std::byte> bytes) {
    const size_t count = bytes.size() / sizeof(FileIndexEntry);
    if (bytes.size() % sizeof(FileIndexEntry) || count > ENTRIES_MAX)
        return Fail("an index of files can't have %u bytes", bytes.size());
    CFileIndex index;
    index.m_entries = *ByteCursor(bytes).ReadArray<FileIndexEntry>(count);
    FileId last = FILE_ID_SERVED_FIRST - 1;
    for (const FileIndexEntry& entry : index.m_entries) {
        if (entry.fileId <= last || entry.fileId == FILE_ID_INDEX)
            return Fail("file %#x can't stand there in an index of files", entry.fileId);
        last = entry.fileId;
    }
    return index;
}

const FileIndexEntry* CFileIndex::Find(FileId fileId) const {
    const auto found = std::ranges::lower_bound(m_entries, fileId, {}, &FileIndexEntry::fileId);
    return found != m_entries.end() && found->fileId == fileId ? &*found : nullptr;
}

TArray<FileId> CFileIndex::List(std::optional<EFileStage> stage) const {
    TArray<FileId> fileIds;
    for (const FileIndexEntry& entry : m_entries)
        if (!stage || entry.stage == stage) fileIds.Add(entry.fileId);
    return fileIds;
}
