// The archive's side of downloading. Beside a file it keeps, in further streams, the files that it depends
// on, and the pieces of a download that isn't whole yet. A file's own bytes are written last, so one that is
// there has been checked and expanded; their time is the file's version. Any thread may call.
#pragma once

#include <functional>

#include "Base/Crypt/Crypt.h"
#include "Base/File/Archive.h"
#include "Net/FileCli/FileIndex.h"

// Gets each downloaded file before it is stored, once its dependencies are there, and leaves alone what isn't
// of its kind. It may write further streams of the file, and may change the bytes. Several threads call it at
// once. When it fails, the file is stored all the same.
using FileExpander = std::function<Result<void>(FileId fileId, ByteArray& bytes)>;

// A file as the server delivers it.
struct FileDelivery {
    FileId fileId = 0;
    Sha256Hash hash = {};
    TArray<FileId> dependencies;
    ByteArray bytes;
    uint64_t version = 0;  // as the index has it
};

class CFileStore {
public:
    CFileStore(HArchive archive, TArray<FileExpander> expanders)
        : m_archive(std::move(archive)), m_expanders(std::move(expanders)) {}

    bool Has(FileId fileId) const { return FileExists(m_archive, fileId); }
    // None when they are damaged.
    std::optional<TArray<FileId>> ReadDependencies(FileId fileId) const;
    // Fails, and forgets the file's pieces, when the bytes haven't the hash.
    Result<void> Write(const FileDelivery& file) const;
    Result<void> Commit() const { return ArchiveCommit(m_archive); }

    // The start of a file, as far as pieces hold it without a gap.
    ByteArray ReadPieces(FileId fileId) const;
    Result<void> WritePiece(FileId fileId, size_t offset, std::span<const std::byte> bytes) const;

    // None when it is missing or damaged.
    std::optional<CFileIndex> ReadIndex() const;
    // Deletes the files that are of another version than the new index says, or gone from it, with all their
    // streams. Adds those that are to be fetched again to `outdated`, also when it fails later on.
    Result<void> ReplaceIndex(const CFileIndex& index, TArray<FileId>& outdated) const;

private:
    Result<void> Delete(const FilePath& path) const;
    Result<void> Expand(FileId fileId, ByteArray& bytes) const;

    const HArchive m_archive;
    const TArray<FileExpander> m_expanders;
};
