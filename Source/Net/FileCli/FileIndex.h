// A file server's index: which files it has, in which version, and when the client first needs them. As a
// file it is its entries in the order of their ids.
//
// The client keeps the index in its archive, and the files there are always of the versions that it names.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

constexpr FileId FILE_ID_INDEX = 0x500000;
// Those below are the client's own, such as its preferences. No server may name them.
constexpr FileId FILE_ID_SERVED_FIRST = 16;

// What is fetched without being asked for. Stages that a client doesn't know count as the first.
enum EFileStage : uint32_t {
    FILE_STAGE_ON_REQUEST,
    FILE_STAGE_START,  // before the game's window opens
    FILE_STAGE_PREGAME,
    FILE_STAGE_CHARACTER_CREATION,
};

struct FileIndexEntry {
    FileId fileId;
    EFileStage stage;
    uint64_t version;  // any number that changes whenever the file, or what it is expanded from, does
};
static_assert(sizeof(FileIndexEntry) == 16);

class CFileIndex {
public:
    static Result<CFileIndex> Read(std::span<const std::byte> bytes);

    std::span<const FileIndexEntry> GetEntries() const { return m_entries; }
    std::span<const std::byte> GetBytes() const { return std::as_bytes(GetEntries()); }
    const FileIndexEntry* Find(FileId fileId) const;
    TArray<FileId> List(std::optional<EFileStage> stage) const;  // without one: all

private:
    TArray<FileIndexEntry> m_entries;
};
