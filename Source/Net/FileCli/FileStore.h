// The archive as the file client uses it. Further streams of a file contain its dependencies, and pieces of
// an incomplete download. A file's own bytes are written last, so an existing file has been checked and
// expanded. Its time is its version. Any thread may call.
#pragma once

#include <functional>

#include "Base/Crypt/Crypt.h"
#include "Base/File/Archive.h"
#include "Net/FileCli/FileIndex.h"

// Called for each downloaded file before it is stored, once its dependencies are there. Ignores files of
// other kinds. May write further streams of the file, and change the bytes. Several threads call it at the
// same time. If it fails, the file is stored all the same.
using FileExpander = std::function<Result<void>(FileId fileId, ByteArray& bytes)>;

// A file as the server delivers it.
struct FileDelivery {
    FileId fileId = 0;
    Sha256Hash hash = {};
    TArray<FileId> dependencies;
    ByteArray bytes;
    uint64_t version = 0;  // from the index
};

class CFileStore {
public:
    CFileStore(HArchive archive, TArray<FileExpander> expanders)
        : m_archive(std::move(archive)), m_expanders(std::move(expanders)) {}

    bool Has(FileId fileId) const { return FileExists(m_archive, fileId); }
    // Nothing if they are damaged.
    std::optional<TArray<FileId>> ReadDependencies(FileId fileId) const;
    // If the bytes don't match the hash, fails and deletes the file's pieces.
    Result<void> Write(const FileDelivery& file) const;
    Result<void> Commit() const { return ArchiveCommit(m_archive); }

    // The beginning of a file, up to the first gap between its pieces.
    ByteArray ReadPieces(FileId fileId) const;
    Result<void> WritePiece(FileId fileId, size_t offset, std::span<const std::byte> bytes) const;

    // Nothing if the index is missing or damaged.
    std::optional<CFileIndex> ReadIndex() const;
    // Deletes files, with all their streams, that the new index doesn't have, or has in another version. Adds
    // those that must be downloaded again to `outdated`, even if it fails later.
    Result<void> ReplaceIndex(const CFileIndex& index, TArray<FileId>& outdated) const;

private:
    Result<void> Delete(const FilePath& path) const;
    Result<void> Expand(FileId fileId, ByteArray& bytes) const;

    const HArchive m_archive;
    const TArray<FileExpander> m_expanders;
};
