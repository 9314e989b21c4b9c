#include "Base/File/File.h"

#include <atomic>
#include <thread>

#include "Base/File/FileLoad.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr int REPAIRS_MAX = 3;  // of one file, should it come damaged again and again
// A thread that can't go on without a damaged file waits for its download, as long as damaged files keep
// coming anew. Once that is in vain, nobody waits until one comes.
constexpr uint32_t DOWNLOAD_WAIT_MS = 5000;
constexpr auto DOWNLOAD_LOOK = std::chrono::milliseconds(2);
std::atomic<uint32_t> s_lastArrivalMs = 0;
std::atomic<bool> s_isWaitingInVain = false;

}  // namespace

class CFile : public CHandleObject {
public:
    CFile(const FilePath& path, uint64_t timestamp, bool isReplaceable,
          std::function<Result<ByteArray>()> load)
        : m_path(path), m_timestamp(timestamp), m_isReplaceable(isReplaceable), m_load(std::move(load)) {}

    uint64_t GetTimestamp() const { return m_timestamp; }
    bool IsReady() const { return m_state == READY; }

    // Whoever comes first loads: a thread that needs the data now doesn't wait for a free worker.
    void Load() {
        EState state = WAITING;
        if (!m_state.compare_exchange_strong(state, LOADING)) return;
        Result<ByteArray> bytes = m_load();
        if (!bytes && m_isReplaceable && m_repairs++ < REPAIRS_MAX) {
            const FileId fileId = m_path.GetFileId();
            // What was made from the file needs no download.
            if (m_path.GetStream() && FileRemakeStreams(m_path)) bytes = m_load();
            if (!bytes && FileReplace(fileId)) {
                if (bytes.ErrorCode() != DISK_FILE_MISSING)
                    LogPrintf(LOG_ERROR, "%s, and is downloaded anew", bytes.Error());
                return SetState(FETCHING);
            }
        }
        Finish(std::move(bytes));
    }
    // Looks whether a damaged file has come anew. True when it waits to be loaded again.
    bool Resume() {
        EState state = FETCHING;
        if (m_state != state) return false;
        if (FileExists(ArchiveGetDefault(), m_path.GetFileId()))
            return m_state.compare_exchange_strong(state, WAITING);
        if (!FileIsStillComing(m_path.GetFileId()) && m_state.compare_exchange_strong(state, LOADING))
            Finish(Fail("it is damaged, and can't be downloaded"));
        return false;
    }
    bool WaitForDisk() {
        Load();
        m_state.wait(LOADING);
        return IsReady();
    }
    std::span<const std::byte> GetBytes() {
        for (const uint32_t startMs = TimeGetRealMs(); !WaitForDisk();) {
            if (Resume()) continue;
            if (CFileNoWaitScope::IsOn() || s_isWaitingInVain) return {};
            const uint32_t nowMs = TimeGetRealMs();
            if (std::min(nowMs - startMs, nowMs - s_lastArrivalMs) > DOWNLOAD_WAIT_MS)
                s_isWaitingInVain = true;
            std::this_thread::sleep_for(DOWNLOAD_LOOK);
        }
        return m_bytes;
    }

private:
    enum EState { WAITING, LOADING, FETCHING, READY };

    void SetState(EState state) {
        m_state = state;
        m_state.notify_all();
    }
    void Finish(Result<ByteArray> bytes) {
        if (bytes) {
            m_bytes = std::move(*bytes);
            if (m_repairs) {
                s_lastArrivalMs = TimeGetRealMs();
                s_isWaitingInVain = false;
            }
        } else {
            LogPrintfThrottled(LOG_ERROR, "File %s can't be read: %s", m_path.GetDisplayName(),
                               bytes.Error());
            if (m_isReplaceable && bytes.ErrorCode() != DISK_FILE_MISSING) FileReportDamage(m_path);
        }
        m_load = nullptr;
        SetState(READY);
    }

    const FilePath m_path;
    const uint64_t m_timestamp;
    const bool m_isReplaceable;
    std::function<Result<ByteArray>()> m_load;
    std::atomic<EState> m_state = WAITING;
    std::atomic<int> m_repairs = 0;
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

void PostLoad(const HFile& file) {
    WorkerPost([file] {
        // Nobody else holds the handle any more: nobody wants the data.
        CFile* object = HandleGetObject(file);
        if (object->GetRefCount() > 1) object->Load();
    });
}

}  // namespace

HFile FileStartLoad(const FilePath& path, uint64_t timestamp, bool isReplaceable,
                    std::function<Result<ByteArray>()> load) {
    const HFile file = HandleCreate<CFile>(path, timestamp, isReplaceable, std::move(load));
    PostLoad(file);
    return file;
}

bool FileWaitForDisk(const HFile& file) { return HandleGetObject(file)->WaitForDisk(); }

HFile FileOpen(const FilePath& path) {
    if (path.IsArchive()) {
        const HArchive archive = ArchiveFind(path, ARCHIVE_FIND_TO_OPEN);
        return archive ? FileOpen(archive, path) : nullptr;
    }
    const auto info = DiskFileGetInfo(path.GetDiskPath());
    if (!info) return nullptr;
    return FileStartLoad(path, info->writeTime, false,
                         [diskPath = path.GetDiskPath()] { return ReadDiskFile(diskPath); });
}

// Whoever hears in a playback that it is, waits for the data.
bool FileIsReady(const HFile& file) {
    if (!file) return true;
    if (HandleGetObject(file)->Resume()) PostLoad(file);
    return Recall(HandleGetObject(file)->IsReady());
}

std::span<const std::byte> FileLockData(const HFile& file) {
    if (!file) return {};
    return HandleGetObject(file)->GetBytes();
}

std::u16string FileLockText(const HFile& file) { return StrFromFile(FileLockData(file)); }

uint64_t FileGetTimestamp(const HFile& file) { return file ? HandleGetObject(file)->GetTimestamp() : 0; }

Result<ByteArray> FileRead(const FilePath& path) {
    if (!path.IsArchive()) return ReadDiskFile(path.GetDiskPath());
    const HArchive archive = ArchiveFind(path, ARCHIVE_FIND_TO_OPEN);
    if (!archive) return FailCode(DISK_FILE_MISSING, "there is no file %s", path.GetDisplayName());
    Result<ByteArray> bytes = FileRead(archive, path);
    if (bytes || archive != ArchiveGetDefault()) return bytes;
    // A damaged one may come anew.
    const HFile file = FileOpen(archive, path);
    const std::span<const std::byte> replaced = FileLockData(file);
    return replaced.empty() ? std::move(bytes) : ByteArray(replaced);
}

Result<void> FileWrite(const FilePath& path, std::span<const std::byte> bytes) {
    return path.IsArchive() ? FileWrite(nullptr, path, bytes) : DiskFileReplace(path.GetDiskPath(), bytes);
}

bool FileExists(const FilePath& path) {
    return path.IsArchive() ? bool(ArchiveFind(path, ARCHIVE_FIND_PRESENT))
                            : bool(DiskFileGetInfo(path.GetDiskPath()));
}

Result<void> FileDelete(const FilePath& path) {
    return path.IsArchive() ? FileDelete(nullptr, path) : DiskFileDelete(path.GetDiskPath());
}
