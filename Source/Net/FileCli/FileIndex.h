// A file server's index: the files that it has, their versions, and when the client first needs them. The
// index file contains the entries, sorted by id.
//
// The client stores the index in its archive. Files in the archive always have the version in that index.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

constexpr FileId FILE_ID_INDEX = 0x500000;
// Lower ids are the client's own files, such as its preferences. Servers must not use them.
constexpr FileId FILE_ID_SERVED_FIRST = 16;

// When a file is downloaded without a request. Unknown stages count as FILE_STAGE_ON_REQUEST.
enum EFileStage : uint32_t {
    FILE_STAGE_ON_REQUEST,
    FILE_STAGE_START,  // before the game's window opens
    FILE_STAGE_PREGAME,
    FILE_STAGE_CHARACTER_CREATION,
};

struct FileIndexEntry {
    FileId fileId;
    EFileStage stage;
    uint64_t version;  // changes whenever the file changes, or the data that it is expanded from
};
static_assert(sizeof(FileIndexEntry) == 16);

class CFileIndex {
public:
    static Result<CFileIndex> Read(std::span<const std::byte> bytes);

    std::span<const FileIndexEntry> GetEntries() const { return m_entries; }
    std::span<const std::byte> GetBytes() const { return std::as_bytes(GetEntries()); }
    const FileIndexEntry* Find(FileId fileId) const;
    TArray<FileId> List(std::optional<EFileStage> stage) const;  // without a stage: all files

private:
    TArray<FileIndexEntry> m_entries;
};
