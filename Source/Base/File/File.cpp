#include "Base/File/File.h"

#include <atomic>

#include "Base/File/FileLoad.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"

class CFile : public CHandleObject {
public:
    CFile(const FilePath& path, uint64_t timestamp, std::function<Result<ByteArray>()> load)
        : m_path(path), m_timestamp(timestamp), m_load(std::move(load)) {}

    uint64_t GetTimestamp() const { return m_timestamp; }
    bool IsReady() const { return m_state == READY; }

    // Whoever comes first loads: a thread that needs the data now doesn't wait for a free worker.
    void Load() {
        EState state = WAITING;
        if (!m_state.compare_exchange_strong(state, LOADING)) return;
        Result<ByteArray> bytes = m_load();
        m_load = nullptr;
        if (bytes)
            m_bytes = std::move(*bytes);
        else
            LogPrintf(LOG_ERROR, "File %s can't be read: %s", m_path.GetDisplayName(), bytes.Error());
        m_state = READY;
        m_state.notify_all();
    }
    std::span<const std::byte> GetBytes() {
        Load();
        m_state.wait(LOADING);
        return m_bytes;
    }

private:
    enum EState { WAITING, LOADING, READY };

    const FilePath m_path;
    const uint64_t m_timestamp;
    std::function<Result<ByteArray>()> m_load;
    std::atomic<EState> m_state = WAITING;
    ByteArray m_bytes;
};

namespace {

Result<ByteArray> ReadDiskFile(const std::string& path) {
    const auto file = TRY(DiskFileOpen(path, DISK_FILE_READ));
    ByteArray bytes;
    bytes.SetCountRaw(file->GetSize());
    TRY(file->Read(0, bytes));
    return bytes;
}

}  // namespace

HFile FileStartLoad(const FilePath& path, uint64_t timestamp, std::function<Result<ByteArray>()> load) {
    const HFile file = HandleCreate<CFile>(path, timestamp, std::move(load));
    WorkerPost([file] {
        // Nobody else holds the handle any more: nobody wants the data.
        CFile* object = HandleGetObject(file);
        if (object->GetRefCount() > 1) object->Load();
    });
    return file;
}

HFile FileOpen(const FilePath& path) {
    if (path.IsArchive()) {
        const HArchive archive = ArchiveFind(path);
        return archive ? FileOpen(archive, path) : nullptr;
    }
    const auto info = DiskFileGetInfo(path.GetDiskPath());
    if (!info) return nullptr;
    return FileStartLoad(path, info->writeTime,
                         [diskPath = path.GetDiskPath()] { return ReadDiskFile(diskPath); });
}

// Whoever hears in a playback that it is, waits for the data.
bool FileIsReady(const HFile& file) { return !file || Recall(HandleGetObject(file)->IsReady()); }

std::span<const std::byte> FileLockData(const HFile& file) {
    if (!file) return {};
    return HandleGetObject(file)->GetBytes();
}

std::u16string FileLockText(const HFile& file) { return StrFromFile(FileLockData(file)); }

uint64_t FileGetTimestamp(const HFile& file) { return file ? HandleGetObject(file)->GetTimestamp() : 0; }

Result<ByteArray> FileRead(const FilePath& path) {
    if (!path.IsArchive()) return ReadDiskFile(path.GetDiskPath());
    const HArchive archive = ArchiveFind(path);
    if (!archive) return FailCode(DISK_FILE_MISSING, "there is no file %s", path.GetDisplayName());
    return FileRead(archive, path);
}

Result<void> FileWrite(const FilePath& path, std::span<const std::byte> bytes) {
    return path.IsArchive() ? FileWrite(nullptr, path, bytes) : DiskFileReplace(path.GetDiskPath(), bytes);
}

bool FileExists(const FilePath& path) {
    return path.IsArchive() ? bool(ArchiveFind(path)) : bool(DiskFileGetInfo(path.GetDiskPath()));
}

Result<void> FileDelete(const FilePath& path) {
    return path.IsArchive() ? FileDelete(nullptr, path) : DiskFileDelete(path.GetDiskPath());
}
