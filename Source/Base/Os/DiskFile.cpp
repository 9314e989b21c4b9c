#include "Base/Os/DiskFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <filesystem>
#include <optional>
#include <system_error>

#include "Base/Os/MappedRead.h"
#include "Base/Os/Seal.h"
#include "Base/Rtl/Time.h"

namespace {

Failure SystemFailure(const char* action, const std::string& path, int error = errno) {
    const int code = error == ENOENT                                        ? DISK_FILE_MISSING
                     : error == EWOULDBLOCK                                 ? DISK_FILE_IN_USE
                     : error == ENOSPC || error == EDQUOT || error == EFBIG ? DISK_FILE_FULL
                                                                            : DISK_FILE_OTHER_ERROR;
    return FailCode(code, "can't %s %s: %s", action, path, std::generic_category().message(error));
}

class CDiskFile final : public IDiskFile {
public:
    CDiskFile(int file, std::string path, uint64_t size)
        : m_file(file), m_path(std::move(path)), m_size(size) {}
    ~CDiskFile() override { close(m_file); }

    uint64_t GetSize() const override { return m_size; }

    Result<void> Read(uint64_t offset, std::span<std::byte> bytes) override {
        if (m_mapped && m_mapped->Read(offset, bytes)) return {};
        while (!bytes.empty()) {
            const ssize_t count = pread(m_file, bytes.data(), bytes.size(), static_cast<off_t>(offset));
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) return SystemFailure("read", m_path);
            if (!count) return Fail("can't read %s: it ends too early", m_path);
            offset += static_cast<size_t>(count);
            bytes = bytes.subspan(static_cast<size_t>(count));
        }
        return {};
    }

    Result<void> Write(uint64_t offset, std::span<const std::byte> bytes) override {
        while (!bytes.empty()) {
            const ssize_t count = pwrite(m_file, bytes.data(), bytes.size(), static_cast<off_t>(offset));
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) return SystemFailure("write", m_path);
            offset += static_cast<size_t>(count);
            bytes = bytes.subspan(static_cast<size_t>(count));
            GrowTo(offset);
        }
        return {};
    }

    Result<void> Sync() override {
        if (fdatasync(m_file) < 0) return SystemFailure("write", m_path);
        return {};
    }

    Result<void> Reserve(uint64_t size) override {
        const uint64_t old = m_size;
        if (size <= old) return {};
        int error;
        do {
            error = posix_fallocate(m_file, static_cast<off_t>(old), static_cast<off_t>(size - old));
        } while (error == EINTR);
        if (error) return SystemFailure("make room in", m_path, error);
        GrowTo(size);
        return {};
    }

    void SpeedUpRereads() override { m_mapped.emplace(m_file, m_size); }

private:
    void GrowTo(uint64_t size) {
        uint64_t old = m_size;
        while (old < size && !m_size.compare_exchange_weak(old, size)) {
        }
    }

    int m_file;
    std::string m_path;
    std::atomic<uint64_t> m_size;
    std::optional<CMappedRead> m_mapped;
};

Result<std::unique_ptr<IDiskFile>> Open(const std::string& path, EDiskFileMode mode) {
    constexpr int flags[] = {O_RDONLY, O_RDWR, O_RDWR | O_CREAT | O_EXCL};
    // Without O_NONBLOCK a named pipe would wait for its other end.
    const int file = open(path.c_str(), flags[mode] | O_CLOEXEC | O_NONBLOCK, 0666);
    if (file < 0) return SystemFailure("open", path);
    struct stat info;
    const int error = fstat(file, &info) < 0                                         ? errno
                      : S_ISDIR(info.st_mode)                                        ? EISDIR
                      : !S_ISREG(info.st_mode)                                       ? EINVAL
                      : mode != DISK_FILE_READ && flock(file, LOCK_EX | LOCK_NB) < 0 ? errno
                                                                                     : 0;
    if (error) {
        close(file);
        if (error == EWOULDBLOCK) return FailCode(DISK_FILE_IN_USE, "%s is in use by another program", path);
        return SystemFailure("open", path, error);
    }
    return std::unique_ptr<IDiskFile>(new CDiskFile(file, path, static_cast<uint64_t>(info.st_size)));
}

}  // namespace

Result<std::unique_ptr<IDiskFile>> DiskFileOpen(const std::string& path, EDiskFileMode mode) {
    if (mode != DISK_FILE_READ) TRY(OsCheckChange(path));
    return Open(path, mode);
}

Result<DiskFileInfo> DiskFileGetInfo(const std::string& path) {
    struct stat info;
    if (stat(path.c_str(), &info) < 0) return SystemFailure("open", path);
    if (!S_ISREG(info.st_mode)) return Fail("%s is not a file", path);
    const int64_t ns = info.st_mtim.tv_sec * 1'000'000'000 + info.st_mtim.tv_nsec;
    return DiskFileInfo{static_cast<uint64_t>(info.st_size), TimeUnixToFileTime(ns)};
}

Result<void> DiskFileReplace(const std::string& path, std::span<const std::byte> bytes) {
    TRY(OsCheckChange(path));
    static std::atomic<uint32_t> s_counter;
    const std::string fresh = StrPrintf("%s.%u-%u.new", path, getpid(), s_counter++);
    Result<void> written;
    {
        const auto file = Open(fresh, DISK_FILE_CREATE);
        if (!file) return SystemFailure("write", path);
        written = (*file)->Write(0, bytes);
        if (written) written = (*file)->Sync();
    }
    struct stat old;
    if (written && lstat(path.c_str(), &old) == 0 && S_ISREG(old.st_mode))
        chmod(fresh.c_str(), old.st_mode & 0777);
    if (written && rename(fresh.c_str(), path.c_str()) < 0) written = SystemFailure("write", path);
    if (!written) {
        unlink(fresh.c_str());
        return written;
    }
    // The new name is on the disk once its folder is.
    const std::string folder = std::filesystem::path(path).parent_path();
    const int directory = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (directory >= 0) {
        fsync(directory);
        close(directory);
    }
    return {};
}

Result<void> DiskFileMove(const std::string& from, const std::string& to) {
    for (const std::string& path : {from, to}) TRY(OsCheckChange(path));
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return {};
    // Some file systems can't refuse by themselves.
    if (errno == EINVAL && access(to.c_str(), F_OK) < 0 && rename(from.c_str(), to.c_str()) == 0) return {};
    return SystemFailure("move", from);
}

Result<void> DiskFileDelete(const std::string& path) {
    TRY(OsCheckChange(path));
    if (unlink(path.c_str()) < 0) return SystemFailure("delete", path);
    return {};
}

Result<void> DiskFileMakePrivate(const std::string& path) {
    TRY(OsCheckChange(path));
    struct stat info;
    if (stat(path.c_str(), &info) < 0 || chmod(path.c_str(), info.st_mode & S_IRWXU) < 0)
        return SystemFailure("keep others from", path);
    return {};
}
