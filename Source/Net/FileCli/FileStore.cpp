#include "Net/FileCli/FileStore.h"

#include "Base/File/FileLoad.h"
#include "Base/Os/DiskFile.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"

namespace {

// Far above the streams that expanders write. A piece's stream number contains its offset.
constexpr uint32_t STREAM_DEPENDENCIES = 0x10000;
constexpr uint32_t STREAM_PIECES = 0x20000;

FilePath GetPiecePath(FileId fileId, size_t offset) {
    return {fileId, STREAM_PIECES + static_cast<uint32_t>(offset)};
}

}  // namespace

std::optional<TArray<FileId>> CFileStore::ReadDependencies(FileId fileId) const {
    const FilePath path(fileId, STREAM_DEPENDENCIES);
    if (!FileExists(m_archive, path)) return TArray<FileId>();
    const auto bytes = FileRead(m_archive, path);
    if (!bytes) return {};
    return ByteCursor(*bytes).ReadArray<FileId>(bytes->Count() / sizeof(FileId));
}

Result<void> CFileStore::Write(const FileDelivery& file) const {
    // Existing dependencies or pieces of the file have the same version, so the other kind can stay.
    const bool isWhole = CptSha256(file.bytes) == file.hash;
    TRY(Delete({file.fileId, isWhole ? STREAM_DEPENDENCIES : STREAM_PIECES}));
    if (!isWhole) return Fail("file %#x has arrived damaged", file.fileId);
    if (!file.dependencies.IsEmpty())
        TRY(FileWrite(m_archive, {file.fileId, STREAM_DEPENDENCIES},
                      std::as_bytes(std::span(file.dependencies))));

    // Expanding without all dependencies would give a wrong result for good, so the file is then stored as it
    // is. Its loader expands it later.
    const auto hasAll = [&] {
        return std::ranges::all_of(file.dependencies, [this](FileId other) { return Has(other); });
    };
    if (!hasAll() || m_expanders.IsEmpty())
        return FileWrite(m_archive, file.fileId, file.bytes, file.version);
    ByteArray bytes = file.bytes;  // kept unchanged: if the disk is full, the caller tries again
    TRY(Expand(file.fileId, bytes));
    if (hasAll()) return FileWrite(m_archive, file.fileId, bytes, file.version);
    // A dependency has proved damaged in the meantime.
    TRY(Delete(file.fileId));
    return Write(file);
}

Result<void> CFileStore::Expand(FileId fileId, ByteArray& bytes) const {
    const CFileNoWaitScope noWait;
    for (const FileExpander& expand : m_expanders) {
        const Result<void> expanded = expand(fileId, bytes);
        if (expanded.ErrorCode() == DISK_FILE_FULL) return expanded;
        if (!expanded) LogPrintf(LOG_ERROR, "File %#x can't be expanded: %s", fileId, expanded.Error());
    }
    return {};
}

// Also deletes the file's streams with higher numbers.
Result<void> CFileStore::Delete(const FilePath& path) const {
    const Result<void> deleted = FileDeleteFrom(m_archive, path);
    return deleted.ErrorCode() == DISK_FILE_MISSING ? Result<void>() : deleted;
}

ByteArray CFileStore::ReadPieces(FileId fileId) const {
    ByteArray bytes;
    while (FileExists(m_archive, GetPiecePath(fileId, bytes.Count()))) {
        const auto piece = FileRead(m_archive, GetPiecePath(fileId, bytes.Count()));
        if (!piece || piece->IsEmpty()) break;
        bytes.Append(*piece);
    }
    return bytes;
}

Result<void> CFileStore::WritePiece(FileId fileId, size_t offset, std::span<const std::byte> bytes) const {
    return FileWrite(m_archive, GetPiecePath(fileId, offset), bytes);
}

std::optional<CFileIndex> CFileStore::ReadIndex() const {
    const auto bytes = FileRead(m_archive, FILE_ID_INDEX);
    if (!bytes) return {};
    auto index = CFileIndex::Read(*bytes);
    return index ? std::optional(*std::move(index)) : std::nullopt;
}

// A commit never contains a later change without the earlier ones, so the new index is never stored together
// with old files.
Result<void> CFileStore::ReplaceIndex(const CFileIndex& index, TArray<FileId>& outdated) const {
    const std::optional<CFileIndex> old = ReadIndex();
    const auto isUpToDate = [&](const FileIndexEntry& entry) {
        // The old index may have been damaged. Then the files' own versions decide.
        if (!old) return FileGetTime(m_archive, entry.fileId) == entry.version;
        const FileIndexEntry* before = old->Find(entry.fileId);
        return before && before->version == entry.version;
    };
    for (const FileIndexEntry& entry : old ? old->GetEntries() : std::span<const FileIndexEntry>())
        if (!index.Find(entry.fileId)) TRY(Delete(entry.fileId));
    for (const FileIndexEntry& entry : index.GetEntries()) {
        if (isUpToDate(entry)) continue;
        if (Has(entry.fileId)) outdated.Add(entry.fileId);
        TRY(Delete(entry.fileId));
    }
    TRY(FileWrite(m_archive, FILE_ID_INDEX, index.GetBytes()));
    return Commit();
}
