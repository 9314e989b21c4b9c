#include "Base/File/ArchiveStore.h"

#include <algorithm>
#include <cstring>

#include "Base/File/ArchivePack.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

bool IsSame(const ArchiveContent& a, const ArchiveContent& b) {
    return a.block == b.block && a.hash == b.hash;
}

}  // namespace

CArchive::CArchive(std::string path, std::unique_ptr<IDiskFile> disk, bool isWritable)
    : m_path(std::move(path)), m_disk(std::move(disk)), m_isWritable(isWritable) {}

std::optional<CArchiveTables::Entry> CArchive::Find(const FilePath& path) const {
    std::shared_lock lock(m_tableMutex);
    return m_tables.Find(path.GetFileId(), path.GetStream());
}

Result<ByteArray> CArchive::Read(const FilePath& path) {
    auto entry = Find(path);
    for (;;) {
        if (!entry) return FailCode(DISK_FILE_MISSING, "there is no file %s", path.GetDisplayName());
        Result<ByteArray> bytes = ReadContent(entry->content);
        if (bytes) return bytes;
        // A commit may have given the blocks to another file while they were read; then this one has others.
        const auto now = Find(path);
        if (now && IsSame(now->content, entry->content))
            return Fail("%s in %s: %s", path.GetDisplayName(), m_path, bytes.Error());
        entry = now;
    }
}

Result<ByteArray> CArchive::ReadContent(const ArchiveContent& content) {
    const uint64_t offset = uint64_t(content.block) * ARCHIVE_BLOCK;
    if (offset + content.storedSize > m_disk->GetSize()) return Fail("it lies behind the archive's end");
    ByteArray stored;
    stored.SetCountRaw(content.storedSize);
    TRY(m_disk->Read(offset, stored));
    return ArchiveUnpack(content, std::move(stored));
}

Result<void> CArchive::Write(const FilePath& path, std::span<const std::byte> bytes,
                             std::optional<uint64_t> time) {
    if (!m_isWritable) return Fail("%s is open for reading only", m_path);
    if (!path.IsArchive()) return Fail("%s is not the name of an archive file", path.GetDisplayName());
    if (bytes.size() > ARCHIVE_FILE_SIZE_MAX)
        return Fail("%s is too large for the archive", path.GetDisplayName());
    std::unique_lock commitLock(m_commitMutex, std::defer_lock);
    const bool commits = m_autoCommit;
    if (commits) commitLock.lock();

    {
        std::lock_guard lock(m_writeMutex);
        PrepareWriting();
        TRY(KeepRoomForTables());
    }
    const uint64_t hash = ArchiveHash(bytes);
    const FileKey key = {path.GetFileId(), path.GetStream()};
    if (!time) time = TimeGetFileTime();
    const auto equal = FindEqual(bytes, hash);
    if (!equal || !SetFile(key, *equal, *time, true)) {
        const auto stored = TRY(Store(bytes, hash, commits));
        SetFile(key, stored, *time, false);
    }
    return commits ? CommitChanges() : Result<void>();
}

std::optional<ArchiveContent> CArchive::FindEqual(std::span<const std::byte> bytes, uint64_t hash) {
    ArchiveContent content;
    {
        std::lock_guard lock(m_writeMutex);
        const ArchiveContent* found = m_tables.FindContent(hash, static_cast<uint32_t>(bytes.size()));
        if (!found) return {};
        content = *found;
    }
    const auto stored = ReadContent(content);
    if (!stored || (!bytes.empty() && std::memcmp(bytes.data(), stored->data(), bytes.size()))) return {};
    return content;
}

Result<ArchiveContent> CArchive::Store(std::span<const std::byte> bytes, uint64_t hash, bool nearRecord) {
    const ByteArray packed = ArchivePack(bytes);
    const std::span<const std::byte> stored = packed.IsEmpty() ? bytes : packed;
    ArchiveContent content = {0, static_cast<uint32_t>(stored.size()), static_cast<uint32_t>(bytes.size()), 0,
                              hash};
    {
        std::lock_guard lock(m_writeMutex);
        const uint32_t count = content.GetRun().count;
        const auto run = TRY(nearRecord ? m_space->AllocateBehind(count) : m_space->Allocate(count));
        content.block = run.first;
    }
    // Whole blocks, or the system would have to read what stands behind the last bytes.
    const uint64_t offset = uint64_t(content.block) * ARCHIVE_BLOCK;
    const size_t wholeSize = stored.size() / ARCHIVE_BLOCK * ARCHIVE_BLOCK;
    Result<void> written = m_disk->Write(offset, stored.first(wholeSize));
    if (written && wholeSize < stored.size()) {
        std::array<std::byte, ARCHIVE_BLOCK> last = {};
        std::memcpy(last.data(), stored.data() + wholeSize, stored.size() - wholeSize);
        written = m_disk->Write(offset + wholeSize, last);
    }
    if (!written) {
        std::lock_guard lock(m_writeMutex);
        m_space->Free(content.GetRun());
        return written.GetFailure();
    }
    return content;
}

// False when the content must exist, but has gone meanwhile.
bool CArchive::SetFile(const FileKey& key, const ArchiveContent& content, uint64_t time, bool mustExist) {
    std::lock_guard writeLock(m_writeMutex);
    if (mustExist && !m_tables.HasContent(content)) return false;
    std::lock_guard tableLock(m_tableMutex);
    m_space->Hold(m_tables.Set(key.fileId, key.stream, time, content).GetRun());
    m_changed.Add(key);
    return true;
}

Result<void> CArchive::Delete(const FilePath& path, EDelete kind) {
    if (!m_isWritable) return Fail("%s is open for reading only", m_path);
    std::unique_lock commitLock(m_commitMutex, std::defer_lock);
    const bool commits = m_autoCommit;
    if (commits) commitLock.lock();
    {
        std::lock_guard writeLock(m_writeMutex);
        PrepareWriting();
        TArray<uint32_t> streams = m_tables.FindStreams(path.GetFileId());
        // The other streams are made from stream 0.
        if (const uint32_t first = path.GetStream())
            streams.RemoveIf(
                [&](uint32_t each) { return each < first || (kind == DELETE_STREAM && each > first); });
        if (streams.IsEmpty())
            return FailCode(DISK_FILE_MISSING, "there is no file %s", path.GetDisplayName());
        std::lock_guard tableLock(m_tableMutex);
        for (const uint32_t stream : streams) {
            m_space->Hold(m_tables.Remove(path.GetFileId(), stream).GetRun());
            m_changed.Add({path.GetFileId(), stream});
        }
    }
    return commits ? CommitChanges() : Result<void>();
}

// The blocks stay out of use until the archive is opened again, since the disk may be at fault.
bool CArchive::DropDamaged(const FilePath& path) {
    while (const auto entry = Find(path)) {
        if (!m_isWritable || ReadContent(entry->content)) return false;
        std::lock_guard writeLock(m_writeMutex);
        PrepareWriting();
        std::lock_guard tableLock(m_tableMutex);
        const auto now = m_tables.Find(path.GetFileId(), path.GetStream());
        if (!now || !IsSame(now->content, entry->content)) continue;
        m_tables.Remove(path.GetFileId(), path.GetStream());
        m_changed.Add({path.GetFileId(), path.GetStream()});
        return true;
    }
    return false;
}

std::optional<std::pair<FileId, FileId>> CArchive::GetLinkRange(FileId fileId) const {
    std::shared_lock lock(m_tableMutex);
    return m_tables.GetLinkRange(fileId);
}

TArray<FilePath> CArchive::Verify() {
    struct Item {
        uint32_t block;
        uint64_t hash;
        FileKey key;
    };
    TArray<Item> items;
    {
        std::shared_lock lock(m_tableMutex);
        m_tables.ForEachFile([&](const ArchiveFile& file, const ArchiveContent& content) {
            items.Add({content.block, content.hash, {file.fileId, file.stream}});
        });
    }
    // In the order on the disk; files with the same content come together.
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        return std::tie(a.block, a.hash, a.key) < std::tie(b.block, b.hash, b.key);
    });
    TArray<FilePath> damaged;
    const Item* whole = nullptr;
    for (const Item& item : items) {
        if (whole && whole->block == item.block && whole->hash == item.hash) continue;
        const FilePath path(item.key.fileId, item.key.stream);
        const auto bytes = Read(path);
        if (bytes)
            whole = &item;
        else if (bytes.ErrorCode() != DISK_FILE_MISSING)  // it may have been deleted just now
            damaged.Add(path);
    }
    return damaged;
}
