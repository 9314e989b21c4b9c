// Between the file handles, what loads their contents, and who supplies them.
#pragma once

#include <functional>

#include "Base/File/Archive.h"

// The load function runs on a worker or on the thread that waits for the data: once, or again when a damaged
// file has come anew, as only those of the default archive can.
HFile FileStartLoad(const FilePath& path, uint64_t timestamp, bool isReplaceable,
                    std::function<Result<ByteArray>()> load);
// False when the file must be downloaded anew first.
bool FileWaitForDisk(const HFile& file);

// The default archive or else the newest mounted one that has the file, or null. To be opened, a damaged file
// that comes anew is as good as there.
enum EArchiveFind { ARCHIVE_FIND_PRESENT, ARCHIVE_FIND_TO_OPEN };
HArchive ArchiveFind(const FilePath& path, EArchiveFind purpose);
// Whether the supplier has written the file just now.
bool FileSupplyAtOnce(FileId fileId);

// See PendingFile.h.
bool FileReplace(FileId fileId);
bool FileIsBeingReplaced(FileId fileId);
// Makes the file's other streams anew, as this one is damaged. False when it hasn't come back by that.
bool FileRemakeStreams(const FilePath& damaged);
bool FileIsStillComing(FileId fileId);
void FileReportDamage(const FilePath& path);

// While it lives, this thread doesn't wait for downloads: they wait for it.
class CFileNoWaitScope {
public:
    CFileNoWaitScope() : m_outer(std::exchange(t_isOn, true)) {}
    ~CFileNoWaitScope() { t_isOn = m_outer; }
    CFileNoWaitScope(const CFileNoWaitScope&) = delete;
    CFileNoWaitScope& operator=(const CFileNoWaitScope&) = delete;

    static bool IsOn() { return t_isOn; }

private:
    static inline thread_local bool t_isOn = false;
    const bool m_outer;
};
