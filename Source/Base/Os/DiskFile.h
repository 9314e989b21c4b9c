// Files on disk as the system gives them: bytes at offsets, written whole or failing with the reason. A test
// can stand in for a disk that fails or loses power by implementing IDiskFile.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "Base/Rtl/Result.h"

// Any thread may call, also several at once.
class IDiskFile {
public:
    virtual ~IDiskFile() = default;

    virtual uint64_t GetSize() const = 0;
    // Bytes past the end are a failure.
    virtual Result<void> Read(uint64_t offset, std::span<std::byte> bytes) = 0;
    // What was there before may be gone in part when this fails, and comes back when power is lost before
    // the next Sync.
    virtual Result<void> Write(uint64_t offset, std::span<const std::byte> bytes) = 0;
    // Returns once all that was written lies on the disk. After a failure nobody knows what does.
    virtual Result<void> Sync() = 0;
    // Makes the file at least so long, with space on the disk behind it, so that later writes find room.
    virtual Result<void> Reserve(uint64_t size) = 0;
    // For a file whose bytes are read again and again in small pieces. Once, before other threads read.
    virtual void SpeedUpRereads() {}
};

enum EDiskFileMode {
    DISK_FILE_READ,
    DISK_FILE_WRITE,   // an existing file, for reading too
    DISK_FILE_CREATE,  // a new file, which must not exist yet
};
// Codes of the system's failures. One without a code is about what stands in the file.
enum EDiskFileError {
    DISK_FILE_MISSING = 1,
    DISK_FILE_IN_USE,  // somebody has it open for writing
    DISK_FILE_FULL,    // the disk has no room for it
    DISK_FILE_OTHER_ERROR,
};
// Who writes has the file locked until it closes it: a second writer fails, readers don't care.
Result<std::unique_ptr<IDiskFile>> DiskFileOpen(const std::string& path, EDiskFileMode mode);

struct DiskFileInfo {
    uint64_t size;
    uint64_t writeTime;  // file time
};
// Fails for folders, devices and all else that isn't a plain file.
Result<DiskFileInfo> DiskFileGetInfo(const std::string& path);
// Puts a new file in the place of the old one, if any. A crash leaves the one or the other. In the place of a
// link, too, since somebody else may have made it: what it names stays as it is.
Result<void> DiskFileReplace(const std::string& path, std::span<const std::byte> bytes);
// Gives a file another path on its disk, unless something has that already. A crash leaves it under one of
// them.
Result<void> DiskFileMove(const std::string& from, const std::string& to);
Result<void> DiskFileDelete(const std::string& path);
// Keeps other users out of the file or folder from now on.
Result<void> DiskFileMakePrivate(const std::string& path);
