#include "Base/File/Archive.h"

#include <map>
#include <mutex>

#include "Base/File/FileLoad.h"
#include "Base/Os/DiskFile.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr uint32_t SIGNATURE = 0x1A564833;  // "3HV", 0x1A

struct Entry {
    ByteArray bytes;
    uint64_t timestamp;
    uint32_t crc;
};
using Key = std::pair<FileId, uint32_t>;

struct EntryHeader {
    FileId fileId;
    uint32_t stream;
    uint64_t timestamp;
    uint32_t size;
    uint32_t crc;
};

}  // namespace

class CArchive : public CHandleObject {
public:
    CArchive(std::string path, std::unique_ptr<IDiskFile> lock)
        : m_path(std::move(path)), m_lock(std::move(lock)) {}
    ~CArchive() override {
        if (!m_changed) return;
        if (const auto committed = Commit(); !committed) LogPrintf(LOG_ERROR, "%s", committed.Error());
    }

    Result<void> Load(IDiskFile& file) {
        ByteArray bytes;
        bytes.SetCountRaw(file.GetSize());
        if (const auto read = file.Read(0, bytes); !read) return read;
        ByteCursor cursor(bytes);
        if (cursor.Read<uint32_t>() != SIGNATURE) return Fail("%s is not a data archive", m_path);
        while (!cursor.IsAtEnd()) {
            const auto header = cursor.Read<EntryHeader>();
            const auto data = header ? cursor.ReadBytes(header->size) : std::nullopt;
            if (!data) return Fail("%s is damaged", m_path);
            m_entries[{header->fileId, header->stream}] = {ByteArray(*data), header->timestamp, header->crc};
        }
        return {};
    }
    Result<void> Commit() {
        std::lock_guard lock(m_mutex);
        ByteWriter writer;
        writer.Write(SIGNATURE);
        for (const auto& [key, entry] : m_entries) {
            writer.Write(EntryHeader{key.first, key.second, entry.timestamp,
                                     static_cast<uint32_t>(entry.bytes.Count()), entry.crc});
            writer.WriteBytes(entry.bytes);
        }
        const auto written = DiskFileReplace(m_path, writer.Bytes());
        if (written) m_changed = false;
        return written;
    }

    std::mutex m_mutex;
    std::map<Key, Entry> m_entries;
    std::string m_path;
    std::unique_ptr<IDiskFile> m_lock;
    bool m_autoCommit = false;
    bool m_changed = false;
};

namespace {

struct Archives {
    std::mutex mutex;
    HArchive defaultArchive;
    TArray<HArchive> mounted;
};
// Never destroyed: who doesn't close the default archive at shutdown must not have it closed too late.
Archives& Opened() {
    static Archives* const s_opened = new Archives;
    return *s_opened;
}

HArchive OrDefault(const HArchive& archive) { return archive ? archive : ArchiveGetDefault(); }

Result<void> Changed(CArchive& archive) {
    archive.m_changed = true;
    return archive.m_autoCommit ? archive.Commit() : Result<void>();
}

Failure Missing(const FilePath& path) {
    return FailCode(DISK_FILE_MISSING, "there is no file %s", path.GetDisplayName());
}

}  // namespace

Result<HArchive> ArchiveCreate(const std::string& path) {
    auto file = DiskFileOpen(path, DISK_FILE_CREATE);
    if (!file) return file.GetFailure();
    const HArchive archive = HandleCreate<CArchive>(path, std::move(*file));
    if (const auto committed = HandleGetObject(archive)->Commit(); !committed) return committed.GetFailure();
    return archive;
}

Result<HArchive> ArchiveOpen(const std::string& path, EArchiveAccess access) {
    auto file = DiskFileOpen(path, access == ARCHIVE_WRITE ? DISK_FILE_WRITE : DISK_FILE_READ);
    if (!file) return file.GetFailure();
    IDiskFile& disk = **file;
    const HArchive archive = HandleCreate<CArchive>(path, std::move(*file));
    if (const auto loaded = HandleGetObject(archive)->Load(disk); !loaded) return loaded.GetFailure();
    return archive;
}

void ArchiveSetDefault(HArchive archive) {
    std::lock_guard lock(Opened().mutex);
    std::swap(Opened().defaultArchive, archive);
}

HArchive ArchiveGetDefault() {
    std::lock_guard lock(Opened().mutex);
    return Opened().defaultArchive;
}

void ArchiveMount(HArchive archive) {
    std::lock_guard lock(Opened().mutex);
    Opened().mounted.Insert(0, std::move(archive));
}

void ArchiveUnmount(const HArchive& archive) {
    std::lock_guard lock(Opened().mutex);
    TArray<HArchive>& mounted = Opened().mounted;
    for (size_t i = mounted.Count(); i-- > 0;)
        if (mounted[i] == archive) mounted.RemoveAt(i);
}

HArchive ArchiveFindMounted(const FilePath& path) {
    std::lock_guard lock(Opened().mutex);
    for (const HArchive& archive : Opened().mounted)
        if (FileExists(archive, path)) return archive;
    return nullptr;
}

Result<void> ArchiveCommit(const HArchive& archive) {
    const HArchive used = OrDefault(archive);
    return used ? HandleGetObject(used)->Commit() : Fail("no data archive is open");
}

Result<void> FileSetAutoCommit(const HArchive& archive, bool on) {
    const HArchive used = OrDefault(archive);
    if (!used) return Fail("no data archive is open");
    HandleGetObject(used)->m_autoCommit = on;
    return ArchiveCommit(used);
}

HFile FileOpen(const HArchive& archive, const FilePath& path) {
    const HArchive used = OrDefault(archive);
    if (!used || !FileExists(used, path)) return nullptr;
    CArchive& object = *HandleGetObject(used);
    std::lock_guard lock(object.m_mutex);
    return FileStartLoad(path, object.m_entries[{path.GetFileId(), path.GetStream()}].timestamp,
                         [used, path] { return FileRead(used, path); });
}

Result<ByteArray> FileRead(const HArchive& archive, const FilePath& path) {
    const HArchive used = OrDefault(archive);
    if (!used) return Fail("no data archive is open");
    CArchive& object = *HandleGetObject(used);
    std::lock_guard lock(object.m_mutex);
    const auto found = object.m_entries.find({path.GetFileId(), path.GetStream()});
    if (found == object.m_entries.end()) return Missing(path);
    if (CrcCompute(0, found->second.bytes) != found->second.crc) return Fail("it is damaged");
    return found->second.bytes;
}

Result<void> FileWrite(const HArchive& archive, const FilePath& path, std::span<const std::byte> bytes) {
    const HArchive used = OrDefault(archive);
    if (!used) return Fail("no data archive is open");
    if (!path.IsArchive()) return Fail("%s is no archive file", path.GetDisplayName());
    CArchive& object = *HandleGetObject(used);
    {
        std::lock_guard lock(object.m_mutex);
        object.m_entries[{path.GetFileId(), path.GetStream()}] = {ByteArray(bytes), TimeGetFileTime(),
                                                                  CrcCompute(0, bytes)};
    }
    return Changed(object);
}

bool FileExists(const HArchive& archive, const FilePath& path) {
    const HArchive used = OrDefault(archive);
    if (!used) return false;
    CArchive& object = *HandleGetObject(used);
    std::lock_guard lock(object.m_mutex);
    return object.m_entries.count({path.GetFileId(), path.GetStream()}) != 0;
}

Result<void> FileDelete(const HArchive& archive, const FilePath& path) {
    if (!FileExists(archive, path)) return Missing(path);
    CArchive& object = *HandleGetObject(OrDefault(archive));
    {
        std::lock_guard lock(object.m_mutex);
        std::erase_if(object.m_entries, [&](const auto& entry) {
            const auto& [fileId, stream] = entry.first;
            return fileId == path.GetFileId() && (!path.GetStream() || stream == path.GetStream());
        });
    }
    return Changed(object);
}

std::optional<FileLinkRange> FileGetLinkRange(const HArchive& archive, FileId fileId) {
    if (!FileExists(archive, fileId)) return {};
    CArchive& object = *HandleGetObject(OrDefault(archive));
    std::lock_guard lock(object.m_mutex);
    const ByteArray& bytes = object.m_entries[{fileId, 0}].bytes;
    FileLinkRange range = {fileId, fileId};
    for (const auto& [key, entry] : object.m_entries) {
        if (entry.bytes != bytes) continue;
        range.lowest = std::min(range.lowest, key.first);
        range.highest = std::max(range.highest, key.first);
    }
    return range;
}

TArray<FilePath> ArchiveVerify(const HArchive& archive) {
    TArray<FilePath> damaged;
    const HArchive used = OrDefault(archive);
    if (!used) return damaged;
    CArchive& object = *HandleGetObject(used);
    std::lock_guard lock(object.m_mutex);
    for (const auto& [key, entry] : object.m_entries)
        if (CrcCompute(0, entry.bytes) != entry.crc) damaged.Add(FilePath(key.first, key.second));
    return damaged;
}

Result<TArray<FilePath>> ArchiveRepair(const HArchive& archive) {
    const TArray<FilePath> damaged = ArchiveVerify(archive);
    for (const FilePath& path : damaged)
        if (const auto deleted = FileDelete(archive, path); !deleted) return deleted.GetFailure();
    if (const auto committed = ArchiveCommit(archive); !committed) return committed.GetFailure();
    return damaged;
}
