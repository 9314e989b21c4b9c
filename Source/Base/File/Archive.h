// The data archive: all game content in one file, by file id. Most code reads and writes it through File.h,
// which looks into the default archive and then into the mounted ones; this header is for start-up, the
// downloader and tools, which open, commit and check archives.
//
//     const HArchive archive = TRY(ArchiveOpen(path, ARCHIVE_WRITE));
//     ArchiveSetDefault(archive);
//
// This process sees a change at once. Crashes and power cuts can't undo it once the archive has committed,
// and then all changes up to there hold together. Any thread may call.
#pragma once

#include <optional>

#include "Base/File/File.h"

class CArchive;
using HArchive = THandle<CArchive>;

enum EArchiveAccess { ARCHIVE_READ, ARCHIVE_WRITE };

// Failures have the codes of Base/Os/DiskFile.h: DISK_FILE_MISSING, DISK_FILE_IN_USE when another program
// writes the archive.
Result<HArchive> ArchiveCreate(const std::string& path);  // the file must not exist yet
Result<HArchive> ArchiveOpen(const std::string& path, EArchiveAccess access);

// The archive that everything reads and writes. Null at shutdown: the last handle commits and closes it.
void ArchiveSetDefault(HArchive archive);
HArchive ArchiveGetDefault();
// Mounted archives are read only, the newest first, for files that the default one doesn't have.
void ArchiveMount(HArchive archive);
void ArchiveUnmount(const HArchive& archive);

// From here on a null archive means the default one.

// Puts all changes so far on the disk, together. After a failure they stay pending for the next commit.
Result<void> ArchiveCommit(const HArchive& archive);
// Commits now and, while it is on, with each change.
Result<void> FileSetAutoCommit(const HArchive& archive, bool on);

// As in File.h, but in this archive alone.
HFile FileOpen(const HArchive& archive, const FilePath& path);
Result<ByteArray> FileRead(const HArchive& archive, const FilePath& path);
// The file's time is that of the system, or what the caller gives, which may be any number.
Result<void> FileWrite(const HArchive& archive, const FilePath& path, std::span<const std::byte> bytes,
                       std::optional<uint64_t> time = {});
std::optional<uint64_t> FileGetTime(const HArchive& archive, const FilePath& path);
bool FileExists(const HArchive& archive, const FilePath& path);
// Deleting a file (stream 0) takes its other streams along, since they are made from it: so delete a file
// before writing a new version of it. Both reach the disk with the same commit.
Result<void> FileDelete(const HArchive& archive, const FilePath& path);
// Deletes the stream and those with higher numbers.
Result<void> FileDeleteFrom(const HArchive& archive, const FilePath& path);
// Deletes it if it is damaged, and none of its other streams. Returns whether it did.
bool FileDropDamaged(const HArchive& archive, const FilePath& path);

// Files of equal contents share their storage. The lowest and highest id that share this one's, which may be
// itself; none when there is no such file.
struct FileLinkRange {
    FileId lowest, highest;
};
std::optional<FileLinkRange> FileGetLinkRange(const HArchive& archive, FileId fileId);

// Reads everything and returns the files that are damaged.
TArray<FilePath> ArchiveVerify(const HArchive& archive);
// Whether files are missing because the archive's own tables are damaged. Nobody knows which.
bool ArchiveHasLostFiles(const HArchive& archive);
// Removes damaged files, so that they are downloaded again, and writes the tables and headers anew. Returns
// what it removed. An archive that doesn't even open can only be created anew.
Result<TArray<FilePath>> ArchiveRepair(const HArchive& archive);
