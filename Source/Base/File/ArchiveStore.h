// One open archive. ArchiveFormat.h tells what it does on the disk.
#pragma once

#include <atomic>
#include <mutex>
#include <shared_mutex>

#include "Base/File/ArchiveSpace.h"
#include "Base/File/ArchiveTables.h"
#include "Base/Os/DiskFile.h"
#include "Base/Rtl/Handle.h"

// Tables are read and written in pieces that stay in the processor's cache between the hash and the copy.
constexpr size_t ARCHIVE_PIECE_BLOCKS = 64;

class CArchive : public CHandleObject {
public:
    // The disk file is open for writing if `isWritable`; a new one is empty. Nothing else may be called after
    // a failure.
    CArchive(std::string path, std::unique_ptr<IDiskFile> disk, bool isWritable);
    Result<void> Create();
    Result<void> Load();
    // Commits, and leaves nothing for the next Load to go through.
    ~CArchive() override;

    std::optional<CArchiveTables::Entry> Find(const FilePath& path) const;
    Result<ByteArray> Read(const FilePath& path);
    Result<void> Write(const FilePath& path, std::span<const std::byte> bytes,
                       std::optional<uint64_t> time = {});
    enum EDelete { DELETE_STREAM, DELETE_FROM_STREAM };
    Result<void> Delete(const FilePath& path, EDelete kind = DELETE_STREAM);
    bool DropDamaged(const FilePath& path);
    // COMMIT_ALL also writes the tables and headers anew, from memory.
    enum ECommit { COMMIT_CHANGES, COMMIT_ALL };
    Result<void> Commit(ECommit kind = COMMIT_CHANGES);
    Result<void> SetAutoCommit(bool on);
    std::optional<std::pair<FileId, FileId>> GetLinkRange(FileId fileId) const;
    TArray<FilePath> Verify();
    bool HasLostFiles() const { return m_hasLostFiles; }

private:
    struct FileKey {
        FileId fileId;
        uint32_t stream;
        auto operator<=>(const FileKey&) const = default;
    };

    Result<ByteArray> ReadContent(const ArchiveContent& content);
    Result<ArchiveContent> Store(std::span<const std::byte> bytes, uint64_t hash, bool nearRecord);
    std::optional<ArchiveContent> FindEqual(std::span<const std::byte> bytes, uint64_t hash);
    bool SetFile(const FileKey& key, const ArchiveContent& content, uint64_t time, bool mustExist);

    Result<void> ReadHeader(uint32_t block);
    void Replay();
    void PrepareWriting();
    void FindFreeSpace();

    Result<void> Sync();
    Result<void> CommitChanges(ECommit kind = COMMIT_CHANGES);
    // These three need the write mutex.
    Result<void> KeepRoomForTables();
    TArray<uint32_t> PlaceRecords(size_t changeCount);
    TArray<ArchiveChange> Describe(std::span<const FileKey> keys) const;
    Result<void> WriteRecords(std::span<const ArchiveChange> changes, std::span<const uint32_t> blocks);
    Result<void> WriteCheckpoint();
    Result<void> WriteTables(ArchiveHeader& header, ArchiveRun& spare);
    Result<void> WriteAgain(std::span<const FileKey> keys);

    const std::string m_path;
    const std::unique_ptr<IDiskFile> m_disk;
    const bool m_isWritable;
    std::atomic<bool> m_autoCommit = false;
    std::atomic<bool> m_hasLostFiles = false;

    // Held through a whole commit, which waits for the disk.
    std::mutex m_commitMutex;
    ArchiveHeader m_header = {};
    ArchiveRun m_spareTables = {};
    uint32_t m_recordCount = 0;  // since the checkpoint
    uint32_t m_nextRecord = 0;   // its block; 0 when a checkpoint must come first
    bool m_isSyncLost = false;   // the system may have dropped what was written since the last commit

    // Held by who changes the tables, and while they are written.
    std::mutex m_writeMutex;
    std::optional<CArchiveSpace> m_space;  // with the first change
    bool m_hasSpareHeader = false;
    TArray<FileKey> m_changed;  // since the last commit

    // Held for moments only, so that a read hardly ever waits.
    mutable std::shared_mutex m_tableMutex;
    CArchiveTables m_tables;
};
